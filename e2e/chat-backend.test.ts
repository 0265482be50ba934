/*
 * Tests the chat beneath its views, by calling the desktop bridge from inside the window. Results
 * are compared with the server's rows, with a second window and with what other accounts see
 * through sessions of their own. Requests are cut or refused on purpose to see what is repeated,
 * queued or handed back. One direct conversation, made before the tests, serves those about
 * messages.
 */
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import type { Page } from 'playwright-core';
import { beforeAll, expect, it, vi } from 'vitest';
import { TestClient } from '../demo/testing/client';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

const SEND = 'POST /api/v2/chat/messages';

/** Calls a member of the bridge from inside a window. */
const callFrom = async (page: Page, member: string, ...args: unknown[]): Promise<UnknownRecord> =>
  asRecord(await page.evaluate(`desktopApi.${member}(...${JSON.stringify(args)})`));

/**
 * Arguments travel as JSON inside a piece of source, so only what JSON can carry arrives. The
 * whole answer is returned, since a refusal is told by its code and a success by its data.
 */
const call = (member: string, ...args: unknown[]) => callFrom(trainer.page, member, ...args);
const idFrom = async (member: string, ...args: unknown[]) =>
  String(asRecord((await call(member, ...args)).data).id);

const userId = (role: string) => trainer.server.account(role).userId;
/**
 * Signs in to the server without a window, to act as someone else.
 */
const sessionOf = (role: string) => TestClient.signIn(trainer.server, trainer.server.account(role));

let conversation: string;

const send = (content: string) => idFrom('chatSendMessage', conversation, content);

const newest = async (limit: number, page = trainer.page) =>
  (await callFrom(page, 'chatGetMessages', conversation, { limit })).data;

/**
 * The contents come in the order of the server's table, not in that of the ids passed.
 */
const onServer = (...ids: string[]) =>
  trainer.server.database
    .find('chat_messages', ({ id }) => ids.includes(String(id)))
    .map(({ content }) => content);

beforeAll(async () => {
  conversation = await idFrom('chatCreateOrGetDirect', userId('client'), true);
});

it('sends a message once, shows it in a second window, and learns that it was read', async () => {
  // Listening starts before the call that opens the window; afterwards the event might already be
  // gone.
  const opening = trainer.page.context().waitForEvent('page');
  await call('detachTab', 'chat-inbox', 'chat-inbox', {});
  const second = await opening;
  await second.waitForFunction('window.desktopApi !== undefined');
  // Gathers the contents in a variable of the second window. The void keeps evaluate from handing
  // back what the subscription returns.
  await second.evaluate(`window.heard = []; void desktopApi.onSyncChanges('chat_messages',
    ({ updates }) => heard.push(...updates.map((row) => row.content)))`);

  // The server takes the message but its answer is lost, so the sender can't know and has to try
  // again. The retry must not make a second row.
  trainer.server.faults.next(SEND, { after: 'cut' });
  const id = await send('Bis Montag!');
  await expect.poll(() => newest(1, second)).toMatchObject([{ id, status: 'sent' }]);
  await expect.poll(() => second.evaluate('heard')).toContain('Bis Montag!');
  expect(
    trainer.server.database.find('chat_messages', (row) => row.content === 'Bis Montag!'),
  ).toHaveLength(1);

  await (await sessionOf('client')).send('POST', `/api/v2/chat/conversations/${conversation}/read`);
  await expect.poll(() => newest(1)).toMatchObject([{ id, status: 'read' }]);
  await second.close();
});

it('sends what was written offline, and lets a refused message be retried', async () => {
  await trainer.server.goOffline();
  const ids = [await send('eins'), await send('zwei'), await send('drei'), await send('vier')];
  // The third is deleted and the second edited before anything is sent. The refusal then hits the
  // first in the queue, "eins", which leaves "Zwei" and "vier" on the server.
  await call('chatDeleteMessage', ids[2]);
  await call('chatUpdateMessage', ids[1], 'Zwei');
  trainer.server.faults.next(SEND, { answer: { status: 422 } });
  await trainer.server.goOnline();
  await expect.poll(() => onServer(...ids)).toEqual(['Zwei', 'vier']);
  expect(await newest(3)).toContainEqual(expect.objectContaining({ id: ids[0], status: 'failed' }));
  await call('chatRetryMessage', ids[0]);
  // Read once, without polling: the retry has delivered by the time its call returns. "eins" comes
  // last now, as it arrived last.
  expect(onServer(...ids)).toEqual(['Zwei', 'vier', 'eins']);
});

it('creates a group, adds a member, and keeps its last admin from leaving', async () => {
  const group = await idFrom('chatCreateGroup', 'Wettkampf', [userId('manager')]);
  await call('chatAddParticipant', group, userId('owner'));
  // The creator, the manager and the owner make three.
  expect((await call('chatGetParticipants', group)).data).toHaveLength(3);
  expect(await call('chatLeaveGroup', group)).toMatchObject({
    code: 'chat/last_admin_cannot_leave',
  });
});

it('lowers the badge when a conversation is read, and is away while minimised', async () => {
  const { desktop } = trainer.app;
  const setBadge = vi.spyOn(desktop.notifications, 'setBadge');
  const badge = () => setBadge.mock.lastCall?.[0];
  // Adds up the unread messages of all the trainer's conversations, as the badge stands for their
  // sum. The tests compare with the sum beforehand, not with zero.
  const unread = () =>
    trainer.server.database
      .find('chat_conversation_participants', (row) => row.user_id === userId('trainer'))
      .reduce((sum, row) => sum + Number(row.unread_count), 0);
  const owner = await sessionOf('owner');
  const direct = await idFrom('chatCreateOrGetDirect', userId('owner'));
  const before = unread();
  await owner.send('POST', '/api/v2/chat/messages', {
    id: crypto.randomUUID(),
    conversation_id: direct,
    content: 'Kurz Zeit?',
  });
  await expect.poll(badge).toBe(before + 1);
  await call('chatMarkConversationAsRead', direct);
  await expect.poll(badge).toBe(before);

  const presence = async () =>
    (await owner.get(`/api/v2/chat/presence?user_ids=${userId('trainer')}`)).text;
  await expect.poll(presence).toContain('online');
  // Minimising takes a window manager, and the virtual display has none.
  for (const window of desktop.windows.all())
    vi.spyOn(window, 'minimized', 'get').mockReturnValue(true);
  // The page claims to be online, yet with every window minimised the server must be told
  // otherwise.
  await call('chatUpdatePresence', 'online');
  await expect.poll(presence).toContain('away');
});
