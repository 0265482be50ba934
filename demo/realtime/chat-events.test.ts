/*
 * Runs a demo server with a conversation between a trainer and a client, and checks what the
 * trainer hears live against what can be replayed over HTTP. Messages are written straight to the
 * database as the client. Troubles queued beforehand decide which deliveries are doubled, missed
 * or erased.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { TestClient } from '../testing/client';
import { Subscriber } from '../testing/subscriber';

let server: DemoServer;
let trainer: TestClient;
let conversation_id: unknown;

beforeEach(async () => {
  server = await startDemoServer();
  trainer = await TestClient.signIn(server, server.account('trainer'));
  const { database, companyId: company_id } = server;
  conversation_id = database.write('chat_conversations', { company_id, is_group: false }).id;
  for (const role of ['trainer', 'client']) {
    const member = { conversation_id, company_id, user_id: server.account(role).userId };
    database.write('chat_conversation_participants', { ...member, is_active: true });
  }
  // Drops any events caused by the setup, so a replay from 0 shows only what a test writes. The
  // counts go on, so tests compare numbers with each other and not with fixed values.
  server.chatEvents.forget();
});
afterEach(() => server.close());

const say = (content: string) =>
  server.database.write('chat_messages', {
    conversation_id,
    company_id: server.companyId,
    sender_id: server.account('client').userId,
    content,
    status: 'sent',
  });

const read = async (query: string) =>
  JSON.parse((await trainer.get(`/api/v2/chat/events?${query}`)).text);

test('members receive each event live and replay what they missed, by either count', async () => {
  const link = await Subscriber.start(trainer);
  // Each delivery uses up one trouble, and each message goes to two members. Hence the first
  // message is doubled for both, the second missed by both, and the status change arrives
  // normally.
  server.chatEvents.next('twice', 'twice', 'missed', 'missed');
  const { id } = say('one');
  say('two');
  server.database.write('chat_messages', { id, status: 'read' });
  const live = () =>
    link.heard.flatMap(({ body }) => {
      // Plain row messages arrive on the same link without an `event_type` and are skipped.
      const { event_type } = body as { event_type?: string };
      return event_type ? [event_type] : [];
    });
  await vi.waitFor(() =>
    expect(live()).toEqual(['message.created', 'message.created', 'message.delivered']),
  );
  await link.close();

  const { events, has_more } = await read('after_user_seq=0&limit=100');
  expect(has_more).toBe(false);
  expect(events).toMatchObject([
    { event_type: 'message.created', payload: { message: { id, body_text: 'one' } } },
    { event_type: 'message.created', payload: { message: { body_text: 'two' } } },
    { event_type: 'message.delivered', payload: { delivery: { message_id: id, status: 'read' } } },
  ]);
  const [first, second, third] = events;
  expect(second.user_seq).toBe(first.user_seq + 1);
  // The limit of 1 leaves the third event over, hence `has_more`. Delivery numbers also count the
  // other member's copies, so only `user_seq` rises by one here.
  const page = await read(`after_delivery_seq=${first.delivery_seq}&limit=1`);
  expect(page).toEqual({
    events: [second],
    has_more: true,
    next_delivery_seq: second.delivery_seq,
  });
  expect((await read(`after_user_seq=${second.user_seq}`)).events).toEqual([third]);
});

test('erased events leave holes, and nothing is replayed after 30 days', async () => {
  // One for each member, so that the first message is erased for both.
  server.chatEvents.next('erased', 'erased');
  say('erased');
  say('kept');
  const { events } = await read('after_user_seq=0');
  expect(events).toHaveLength(1);
  expect(events[0].payload.message.body_text).toBe('kept');

  // One day past the 30 for which events are replayed.
  server.clock.offsetMs = 31 * 86_400_000;
  trainer = await TestClient.signIn(server, server.account('trainer'));
  expect((await read('after_user_seq=0')).events).toEqual([]);
});
