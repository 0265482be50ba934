/*
 * Drives a running main process through a test server: the tests write rows to its database or
 * publish frames on its broker, then check what reached the windows, the desktop notifications and
 * the local mirror. Nearly all share one signed-in trainer, one client and one direct
 * conversation, so their order counts. The restart test puts new values into app and main, and the
 * one after it deletes the conversation, so a test that needs the conversation belongs before
 * that. The last test starts an application of its own.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { StandInWindow } from '@main/platform/testing/stand-in-windows';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { asRecord } from '@shared/core/guards';
import { DEFAULT_NOTIFICATION_GATE } from '@shared/notifications/notification-gate';
import { afterAll, beforeAll, beforeEach, expect, it, onTestFinished, vi } from 'vitest';

const ACK = 'POST /api/v2/chat/messages/:id/delivered';
const CATCH_UP = 'GET /api/v2/chat/events';

let app: RunningMain;
let main: StandInWindow;
let trainer: string;
let client: string;
let conversationId: string;

/**
 * Needed for what heardAll doesn't cover: piled-up messages are announced only after a quiet spell
 * of 500 ms and a pull of two tables.
 */
const eventually = <T>(check: () => T) => vi.waitFor(check, { timeout: 10_000, interval: 10 });
const fromMain = (channel: string, ...args: unknown[]) =>
  app.desktop.requests.invokeFrom(main, channel, ...args);
const banners = () => app.desktop.notifications.shown;
/**
 * Filters by id because the page keeps what it received in earlier tests; beforeEach empties only
 * the journal and the banners.
 */
const announced = (id: string) =>
  main.page.received('chat:message:new').filter((message) => asRecord(message).id === id);
const mirrored = async (id: string) =>
  (await import('../../persistence/sdk-storage')).sdkStorage.getRawRowById('chat_messages', id);

function write(content: string, sender_id = client, created_at?: string): string {
  const id = randomUUID();
  const message = {
    id,
    conversation_id: conversationId,
    sender_id,
    content,
    status: 'sent',
    ...(created_at && { created_at }),
  };
  app.server.database.write('chat_messages', { ...message, company_id: app.server.companyId });
  return id;
}

/** The broker keeps the order, so everything published before has been handled by then. */
async function heardAll(): Promise<void> {
  // A fresh id for each call, so that the mark of an earlier call can't satisfy the wait.
  const mark = { mark: randomUUID() };
  app.server.broker.publish(trainer, 'clock', mark);
  await eventually(() => expect(main.page.received('realtime:clock')).toContainEqual(mark));
  // Handling a message may have started requests, such as the delivery ack, which the journal
  // assertions count.
  await app.server.journal.idle();
}

beforeAll(async () => {
  app = await runMain();
  trainer = app.server.account('trainer').userId;
  client = app.server.account('client').userId;
  main = await app.signIn('trainer');
  // While a catch-up is running, each new message goes to the backlog instead of being announced
  // at once.
  await app.server.journal.ended(CATCH_UP);
  const created = await app.ask('chat:createOrGetDirectConversation', client, true);
  conversationId = String(asRecord(asRecord(created).data).id);
  await heardAll();
});
afterAll(() => app.release());
beforeEach(() => {
  app.server.journal.clear();
  // Emptied in place, since the application goes on adding to the same array.
  banners().length = 0;
});

it('announces, shows and acknowledges a message once, although it comes on two paths', async () => {
  const id = write('x'.repeat(201));
  // The ack follows the first announcement. heardAll then lets the other copy through, so that a
  // second announcement would show in the counts.
  await app.server.journal.ended(ACK);
  await heardAll();
  expect(announced(id)).toHaveLength(1);
  expect(app.server.journal.of(ACK)).toHaveLength(1);
  expect(banners()).toMatchObject([{ body: `${'x'.repeat(197)}…`, silent: false }]);
  expect(banners()[0]?.title).toContain(app.server.database.get('profiles', client)?.last_name);
  expect(await mirrored(id)).toMatchObject({ status: 'delivered' });
});

it('announces what piled up only if it was not read on another device, with one banner a chat', async () => {
  const { database, clock } = app.server;
  const since = (ms: number) => new Date(clock.now() - ms).toISOString();
  const [member = expect.unreachable()] = database.find(
    'chat_conversation_participants',
    (row) => row.conversation_id === conversationId && row.user_id === trainer,
  );
  // The read mark lies between the messages: written 600 s ago is before it and counts as read,
  // 200 s ago is after it and is still news. Both ages exceed a minute, so the backlog takes them
  // even without a catch-up.
  database.write('chat_conversation_participants', { id: member.id, last_read_at: since(300_000) });
  const read = write('Read on the phone', client, since(600_000));
  const unread = ['Hallo?', 'Bist du da?'].map((text) => write(text, client, since(200_000)));
  await eventually(() => expect(unread.flatMap(announced)).toHaveLength(2));
  expect(announced(read)).toEqual([]);
  // The later message wins the banner even if both carry the same millisecond, because
  // newestOfEach replaces on equal times.
  expect(banners()).toMatchObject([{ body: 'Bist du da?' }]);
  // The lists get the message before it is known whether it was read, so it arrives as an update
  // although it is never announced.
  expect(main.page.received('chat:message:updated')).toContainEqual(
    expect.objectContaining({ id: read }),
  );
});

it('announces what is left of the messages of an outage, as they read now', async () => {
  const { broker, database } = app.server;
  await broker.pause();
  const [, first = '', edited = '', last = ''] = ['Nacht 0', 'Nacht 1', 'Nacht 2', 'Nacht 3'].map(
    (text) => write(text),
  );
  // The newest message is among the deleted ones, so the banner has to fall to the newest that is
  // left, the edited one.
  for (const id of [first, last]) database.delete('chat_messages', id);
  database.write('chat_messages', { id: edited, content: 'Nacht 2 korrigiert' });
  // Messages of earlier tests stay in the list, so only what comes after this count is compared.
  const before = main.page.received('chat:message:new').length;
  await broker.open();
  await (await import('../mqtt-realtime-service')).getMqttRealtimeService().reconnect();
  await eventually(() => expect(banners()).toMatchObject([{ body: 'Nacht 2 korrigiert' }]));
  expect(main.page.received('chat:message:new').slice(before)).toMatchObject([
    { content: 'Nacht 0' },
    { content: 'Nacht 2 korrigiert' },
  ]);
});

it('names somebody whose profile is still to come as the message does', async () => {
  const sender = { sender_id: randomUUID(), sender_name: 'Nadja Neuhaus' };
  // Without created_at its age is NaN, which is never more than a minute. The message therefore
  // skips the backlog, and heardAll is enough to wait for the banner.
  const message = { id: randomUUID(), conversation_id: conversationId, content: 'Hallo' };
  app.server.broker.publish(trainer, 'chat', { op: 'created', data: { ...message, ...sender } });
  await heardAll();
  expect(banners()).toMatchObject([{ title: 'Nadja Neuhaus' }]);
});

it('opens the conversation of a clicked banner as soon as the page listens', async () => {
  const messageId = write('');
  await heardAll();
  expect(banners()).toMatchObject([{ body: 'Sent a message' }]);
  app.desktop.notifications.click();
  // The click is held back until a page has registered. The first registration takes it and the
  // second gets nothing, hence exactly one entry below.
  expect(main.page.received('chat:notification:navigate')).toEqual([]);
  await fromMain('chat:registerRuntime', 'first', trainer);
  await fromMain('chat:registerRuntime', 'second', trainer);
  expect(main.page.received('chat:notification:navigate')).toEqual([{ conversationId, messageId }]);
});

it('prefers the popped-out window that shows the conversation', async () => {
  const { openTabWindow } = await import('../../../windows/tab-windows');
  const tab = { tabId: 'chat', tabType: 'chat', tabParams: { conversationId } };
  const { id } = await openTabWindow(tab, () => {});
  const poppedOut =
    app.desktop.windows.all().find((each) => each.id === id) ?? expect.unreachable();
  await app.desktop.requests.invokeFrom(poppedOut, 'chat:registerRuntime', 'lease', trainer);
  // The main window has already received a navigation in the test before, so the count has to stay
  // the same rather than be zero.
  const toMain = main.page.received('chat:notification:navigate').length;
  const messageId = write('Over here');
  await heardAll();
  app.desktop.notifications.click();
  expect(poppedOut.page.received('chat:notification:navigate')).toEqual([
    { conversationId, messageId },
  ]);
  expect(main.page.received('chat:notification:navigate')).toHaveLength(toMain);
  poppedOut.destroy();
});

it('shows no banner for an own message, with a chat in view or with notifications off', async () => {
  const { setNotificationGate } = await import('@main/windows/desktop-notifications');
  const { windows } = (await import('../mqtt-realtime-service')).getMqttRealtimeService();
  // An own message still goes to the windows, but #announce returns before the banner and the ack.
  const own = write('From my phone', trainer);
  await heardAll();
  expect(announced(own)).toHaveLength(1);
  // An earlier message's may still arrive.
  expect(app.server.journal.of(ACK).filter(({ target }) => target.includes(own))).toEqual([]);

  await main.focus();
  windows.setChatTabActive(main, true);
  write('In view');
  await heardAll();
  // Taken back so that the next two messages are silenced by the gate alone.
  windows.setChatTabActive(main, false);

  setNotificationGate({ ...DEFAULT_NOTIFICATION_GATE, enabled: false });
  write('Switched off');
  await heardAll();
  setNotificationGate({ ...DEFAULT_NOTIFICATION_GATE, messages: false });
  write('No messages wanted');
  await heardAll();
  // Restored before the expectation, so that a failure there doesn't leave the later tests without
  // banners.
  setNotificationGate(DEFAULT_NOTIFICATION_GATE);
  expect(banners()).toEqual([]);
});

it('merges partial rows, never lowers a status and keeps a tombstone', async () => {
  const id = randomUUID();
  const frame = (body: object) => app.server.broker.publish(trainer, 'chat', body);
  const status = (status: string) =>
    frame({ table: 'chat_message_status', data: { message_id: id, status } });
  // Sent again after the edit, this is a late copy: is_edited false against a stored true marks
  // its text as older, so "Kept" stays, and "sent" doesn't replace "read".
  const created = { id, content: 'Tpyo', is_edited: false, status: 'sent' };
  frame({ op: 'created', data: { ...created, waveform: [1] } });
  frame({ op: 'updated', data: { id, content: 'Kept', is_edited: true } });
  // Null and an empty array count as not stated, so of this frame only is_pinned changes the row.
  frame({ op: 'updated', data: { id, content: null, waveform: [], is_pinned: true } });
  status('read');
  status('delivered');
  frame({ op: 'created', data: created });
  // Carries no deleted_at, so the tombstone gets the local time; the test can only ask for some
  // string.
  frame({ op: 'deleted', data: { id } });
  await heardAll();
  expect(await mirrored(id)).toMatchObject({
    content: 'Kept',
    is_edited: true,
    waveform: [1],
    is_pinned: true,
    status: 'read',
    deleted_at: expect.any(String),
  });
  expect(main.page.received('chat:message:deleted')).toContainEqual({ id });
});

it('reads the cursor file of an earlier version, and keeps the other users in it', async () => {
  const { loadPersistedChatCursors, persistChatCursors } = await import('./cursor-file');
  const file = join(app.desktop.app.userData, 'chat-event-state.json');
  // A bare number is the older form and is read as the delivery cursor. This also overwrites the
  // running application's file, so the trainer's entry is gone until the next save.
  writeFileSync(file, '{"anna":7,"ben":9}');
  expect(loadPersistedChatCursors('anna')).toEqual({ delivery: 7, user: null });
  persistChatCursors('anna', { delivery: 8, user: 2 });
  // Only the saved user is converted; the other entry keeps its bare number.
  expect(readFileSync(file, 'utf8')).toBe('{"anna":{"delivery":8,"user":2},"ben":9}');
});

it('passes typing and presence on', async () => {
  // The blank name comes out as null, not as a space.
  app.server.broker.publish(trainer, 'typing', { a: 'start', cid: 'c', uid: 'u', n: ' ' });
  app.server.broker.publish(trainer, 'presence', { uid: 'u', status: 'away' });
  await heardAll();
  expect(main.page.received('chat:typing:start')).toEqual([
    { userId: 'u', conversationId: 'c', legacyName: null },
  ]);
  expect(main.page.received('chat:presence:leave')).toContainEqual({ userId: 'u' });
});

it('fetches what was written while the application was closed, and only that', async () => {
  await app.desktop.app.quit();
  const file = readFileSync(join(app.desktop.app.userData, 'chat-event-state.json'), 'utf8');
  const { user } = JSON.parse(file)[trainer];
  // With a user cursor, the fetch after the restart asks for what follows it instead of going by
  // the delivery cursor.
  expect(user).toBeGreaterThan(0);
  const id = write('While you were away');
  // Keeps the broker from handing over the message itself, so that it has to come from the fetch.
  await app.server.broker.forgetSessions();
  app = await runMain(app);
  main = await app.shown('window');
  expect(await fromMain('chat:registerRuntime', 'early', trainer)).toMatchObject({
    data: { status: 'starting' },
  });
  await eventually(() => expect(announced(id)).toHaveLength(1));
  // The window is new and its list began empty, so a single entry shows that nothing from before
  // the quit was announced again.
  expect(main.page.received('chat:message:new')).toHaveLength(1);
});

it('notifies the windows of a deleted conversation', async () => {
  const deleted_at = new Date().toISOString();
  await heardAll();
  app.server.database.write('chat_conversations', { id: conversationId, deleted_at });
  await heardAll();
  expect(main.page.received('chat:conversation:deleted')).toEqual([{ id: conversationId }]);
  expect(JSON.stringify(await app.ask('chat:getAllConversations'))).not.toContain(conversationId);
});

it('announces to a new user what somebody writes before the first connection is there', async () => {
  const first = await runMain();
  // afterAll releases only the shared application.
  onTestFinished(() => first.release());
  const { server } = first;
  const credentials = 'GET /api/v2/mqtt/credentials';
  server.faults.next(credentials, { before: 1000 });
  await first.signIn('trainer');
  // Waits for the request to arrive, not to end: the rows below must be written while the
  // connection is still being held up.
  await server.journal.arrived(credentials);
  const conversation = { company_id: server.companyId, is_group: false };
  const conversation_id = server.database.write('chat_conversations', conversation).id;
  const member = { conversation_id, company_id: server.companyId, is_active: true };
  const user_id = server.account('trainer').userId;
  server.database.write('chat_conversation_participants', { ...member, user_id });
  const sender_id = server.account('client').userId;
  // LiveMessages drops history only if it was written before it opened, so this message is
  // announced even when it comes as history.
  server.database.write('chat_messages', { ...member, sender_id, content: 'Willkommen!' });
  await eventually(() =>
    expect(first.desktop.notifications.shown).toMatchObject([{ body: 'Willkommen!' }]),
  );
});
