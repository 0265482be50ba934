/*
 * Checks chat requests that depend on the server: paging, read receipts, presence, message status,
 * set-video references and attachment metadata. The tests act as the trainer through chat; where
 * the other side has to do something, a second session signed in as the client posts straight to
 * the server. get is used where a request must succeed, ask where its error or status is what
 * counts.
 */
import { randomUUID } from 'node:crypto';
import { expect, it } from 'vitest';
import { TestClient } from '../../../../../demo/testing/client';
import { eachChat } from './testing/running-chat';

const chat = eachChat();

const client = () => chat.app.server.account('client');
const clientSession = () => TestClient.signIn(chat.app.server, client());

it('pages through the messages on the server, and names who has read one', async () => {
  await chat.send('eins');
  const id = await chat.send('zwei');
  // Two messages and a page size of 1: the page holds zwei, the newer one, and has_more stands for
  // eins.
  expect(await chat.get('getMessagesPaginated', chat.id, null, 1)).toMatchObject({
    messages: [{ id }],
    has_more: true,
  });
  expect(await chat.get('getReadReceipts', id)).toEqual([]);
  await (await clientSession()).send('POST', `/api/v2/chat/conversations/${chat.id}/read`);
  expect(await chat.get('getReadReceipts', id)).toMatchObject([{ user_id: client().userId }]);
});

it('lists the peers who are online, and nobody while the server is out of reach', async () => {
  expect(await chat.get('getOnlineUsers')).toEqual([]);
  // A peer who is away still counts as online.
  const presence = { status: 'away', platform: 'desktop' };
  await (await clientSession()).send('POST', '/api/v2/chat/presence', presence);
  expect(await chat.get('getOnlineUsers')).toEqual([client().userId]);
  await chat.app.server.goOffline();
  // get fails on an error, so being offline has to yield a successful answer with an empty list.
  expect(await chat.get('getOnlineUsers')).toEqual([]);
});

it('sets a status on the server, but only one that the server can confirm', async () => {
  const id = await chat.send('eins');
  expect((await chat.ask('updateMessageStatus', id, 'sending')).error).toBe(
    'Invalid status: sending. Allowed: sent, delivered, read',
  );
  expect(await chat.get('updateMessageStatus', id, 'read')).toMatchObject({ id, status: 'read' });
  expect(chat.onServer()).toMatchObject([{ status: 'read' }]);
});

it('passes on a set-video reference only when it is whole', async () => {
  const reference = {
    client_id: client().userId,
    session_id: randomUUID(),
    session_exercise_id: randomUUID(),
    set_id: randomUUID(),
    media_id: randomUUID(),
  };
  const id = await chat.send('eins');
  const { database } = chat.app.server;
  database.write('workout_sessions', {
    id: reference.session_id,
    user_id: reference.client_id,
    company_id: chat.onServer()[0]?.company_id,
  });
  // Written straight into the server's database, since send takes nothing but text.
  database.write('chat_messages', { id, set_video_reference: reference });
  expect(await chat.get('getSetVideoReference', id)).toEqual(reference);
  // A message without a reference fails the request, and a malformed id gets an error of its own.
  expect((await chat.ask('getSetVideoReference', await chat.send('zwei'))).success).toBe(false);
  expect((await chat.ask('getSetVideoReference', 'x')).error).toBe('Invalid message reference');
});

it("recognises a missing attachment by the server's status", async () => {
  expect((await chat.ask('getMediaMetadata', '../me')).error).toBe('Invalid media ID');
  // Well-formed but unknown, so the server's 404 has to come through as status.
  expect(await chat.ask('getMediaMetadata', randomUUID())).toMatchObject({
    error: 'Could not load attachment metadata',
    status: 404,
  });
});
