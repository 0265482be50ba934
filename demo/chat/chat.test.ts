/*
 * Exercises the demo's chat over HTTP as the owner, the manager and the trainer of one company.
 * The sessions are opened once; small helpers send requests under a role and set up conversations
 * and messages in the trainer's name. Where a reply would not show the effect, the tests look into
 * the server's tables directly. Server and data are shared, so what one test writes is still there
 * for the next.
 */
import { randomUUID } from 'node:crypto';
import { parseSetVideoReference } from '@shared/chat/set-video-reference';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { TestClient } from '../testing/client';

let server: DemoServer;
const sessions = new Map<string, TestClient>();

beforeAll(async () => {
  server = await startDemoServer({ size: 'company' });
  for (const role of ['owner', 'manager', 'trainer']) {
    sessions.set(role, await TestClient.signIn(server, server.account(role)));
  }
});
afterAll(() => server.close());

const idOf = (role: string) => server.account(role).userId;

async function as(role: string, request: string, body?: object) {
  // A request is written as 'POST /messages', with the path relative to the chat's root.
  const [method = '', path] = request.split(' ');
  const session = sessions.get(role);
  if (!session) throw new Error(`No ${role}`);
  return session.send(method, `/api/v2/chat${path}`, body);
}

async function create(is_group: boolean, ...roles: string[]) {
  // The roles are those who join the trainer. The title is sent for a direct conversation too,
  // where the route ignores it.
  const wanted = { company_id: server.companyId, participant_ids: roles.map(idOf), title: 'Team' };
  return (await as('trainer', 'POST /conversations', { ...wanted, is_group })).body.id;
}

/**
 * Passing an id that was used before imitates a client that sends the same message again.
 */
async function say(conversation_id: unknown, id: string = randomUUID()) {
  await as('trainer', 'POST /messages', { id, conversation_id, content: 'Hallo' });
  return id;
}

test('a repeated id counts once, and a status rises when it holds for everybody', async () => {
  const group = await create(true, 'owner', 'manager');
  // The inner call posts under a new id, the outer one posts once more under the same id.
  const id = await say(group, await say(group));
  // The status comes first, then the unread counts in the order in which the participants were
  // added: trainer, owner, manager.
  const state = () => [
    server.database.get('chat_messages', id)?.status,
    ...server.database
      .find('chat_conversation_participants', (row) => row.conversation_id === group)
      .map((row) => row.unread_count),
  ];
  await as('owner', `POST /messages/${id}/delivered`);
  // Two posts under one id raised each recipient's count by 1, not 2, and the sender's not at all.
  // With only one of two deliveries confirmed, the status stays 'sent'.
  expect(state()).toEqual(['sent', 0, 1, 1]);
  await as('manager', `POST /messages/${id}/delivered`);
  await as('owner', `POST /conversations/${group}/read`);
  // Reading clears the owner's own count, but the status cannot become 'read' while the manager
  // has not read.
  expect(state()).toEqual(['delivered', 0, 0, 1]);
  await as('manager', `POST /conversations/${group}/read`);
  expect(state()).toEqual(['read', 0, 0, 0]);
});

test('refuses what the rules of a conversation forbid', async () => {
  const [group, direct] = [await create(true, 'owner', 'manager'), await create(false, 'owner')];
  // Asking for the same pair again must give back the existing conversation.
  expect(await create(false, 'owner')).toBe(direct);
  const message = await say(group);
  const creator = `/conversations/${group}/participants/${idOf('trainer')}`;
  // The order matters, as the steps change the group. The trainer is at first its only admin and
  // may not leave; once the owner is promoted, leaving works, and from then on the trainer is
  // refused as an outsider. In between, even the new admin cannot remove the creator.
  const steps = [
    ['manager', `GET /conversations/${direct}/messages`, 403, 'Not a participant'],
    ['owner', `DELETE /messages/${message}`, 403, 'Only its sender'],
    ['owner', `POST /messages/${message}/pin`, 403, 'chat/pin_requires_group_admin'],
    ['owner', `DELETE /conversations/${group}`, 403, 'chat/conversation_delete_requires_admin'],
    ['owner', `DELETE /conversations/${direct}`, 403, 'chat/conversation_delete_requires_group'],
    ['trainer', `DELETE ${creator}`, 409, 'chat/last_admin_cannot_leave'],
    ['trainer', `POST /conversations/${group}/participants/${idOf('owner')}/promote`, 204, ''],
    ['owner', `DELETE ${creator}`, 409, 'chat/creator_cannot_be_removed'],
    ['trainer', `DELETE ${creator}`, 204, ''],
    ['trainer', `POST /conversations/${group}/read`, 403, 'Not a participant'],
  ] as const;
  for (const [role, request, status, text] of steps) {
    // The request is passed as the message of the assertion, so that a failure names its step.
    expect(await as(role, request), request).toMatchObject({
      status,
      text: expect.stringContaining(text),
    });
  }
});

test('archives a conversation for the one member who asked for it', async () => {
  const group = await create(true, 'owner', 'manager');
  const archivers = async () => {
    const roles: string[] = [];
    // The roles are asked one by one in a fixed order, which the expected lists follow.
    for (const role of ['trainer', 'owner', 'manager'])
      if ((await as(role, `GET /conversations/${group}`)).body.is_archived) roles.push(role);
    return roles;
  };
  await as('trainer', `POST /conversations/${group}/archive`);
  await as('owner', `POST /conversations/${group}/archive`);
  expect(await archivers()).toEqual(['trainer', 'owner']);
  const mutation = { table: 'chat_conversations', operation: 'update' };
  // The sync protocol sends the plain flag, as the client's own table has it. It must end only the
  // trainer's archiving and leave the owner's alone.
  const payload = { id: group, is_archived: false, updated_at: new Date().toISOString() };
  await sessions.get('trainer')?.send('POST', '/api/v1/sync/batch', {
    mutations: [{ ...mutation, id: randomUUID(), payload }],
  });
  expect(await archivers()).toEqual(['owner']);
});

test('shows presence to contacts, unless it is hidden', async () => {
  const seen = async () => (await as('owner', `GET /presence?user_ids=${idOf('trainer')}`)).text;
  await as('trainer', 'POST /presence', { status: 'away' });
  expect(await seen()).toContain('away');
  // The trainer's status is still 'away' here; only its visibility changes, and the owner is then
  // told 'offline'.
  await as('trainer', 'PUT /presence-privacy', { presence_visibility: 'nobody' });
  expect(await seen()).toContain('offline');
});

test("a trainer's broadcast reaches her own clients only, five times an hour", async () => {
  // The way to a client of the trainer leads from the assignment to the contract and from there to
  // the user.
  const [own] = server.database.find(
    'client_trainer_assignments',
    (row) => row.trainer_id === idOf('trainer'),
  );
  const client = server.database.get('client_contracts', own?.client_contract_id)?.client_id;
  const broadcast = (client_broadcast_id: string) =>
    as('trainer', 'POST /broadcast', {
      client_broadcast_id,
      recipient_user_ids: [client, idOf('owner')],
      body_text: 'Feiertag',
    });
  // Six requests with five different ids: the second 'a' is answered from the record. So five
  // messages exist afterwards, and 'f' is the first to exceed the limit. The owner is skipped each
  // time, being no client of the trainer.
  for (const id of 'aabcde') {
    expect((await broadcast(id)).body.recipients).toMatchObject([
      { status: 'sent' },
      { status: 'skipped' },
    ]);
  }
  expect(server.database.find('chat_messages', (row) => row.content === 'Feiertag')).toHaveLength(
    5,
  );
  expect((await broadcast('f')).status).toBe(429);
});

test("the demo's set video is that of a real set, and its special cases are the trainer's", async () => {
  const [message] = server.database.find('chat_messages', (row) =>
    Boolean(row.set_video_reference),
  );
  const reference = parseSetVideoReference(
    (await as('trainer', `GET /messages/${message?.id}/set-video`)).body,
  );
  expect(server.database.get('workout_session_sets', reference?.set_id)).toMatchObject({
    video_media_id: reference?.media_id,
    workout_session_exercise_id: reference?.session_exercise_id,
  });
  const own: { id: string; is_archived: boolean }[] = JSON.parse(
    (await as('trainer', 'GET /conversations')).text,
  );
  // The archiving test above has withdrawn the trainer's own archiving, so the one left comes from
  // the demo's data.
  expect(own.filter((row) => row.is_archived)).toHaveLength(1);
  const pages = await Promise.all(
    own.map(({ id }) => as('trainer', `GET /conversations/${id}/messages`)),
  );
  // `total` counts the whole conversation, not the page, so the default limit of 50 does not hide
  // a long one.
  expect(Math.max(...pages.map(({ body }) => Number(body.total)))).toBeGreaterThanOrEqual(300);
});
