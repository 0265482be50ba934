/*
 * Runs conversation requests through a running app that is wired to a test server and a simulated
 * desktop. State is prepared in one of three places: rows written straight into the local store,
 * rows or faults set on the server, or messages sent by a second signed-in client. Results are
 * then read back through the chat requests, where `chat.get` yields the bare data and `chat.ask`
 * the whole answer, including failures. Effects that follow a request later, such as the badge or
 * a pushed message, are polled with `eventually`, and the rest is asserted directly.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { TestClient } from '../../../../../demo/testing/client';
import { eachChat, eventually } from './testing/running-chat';

const chat = eachChat();

const CREATE = 'POST /api/v2/chat/conversations';
const PARTICIPANTS = 'chat_conversation_participants';

const idOf = (role: string) => chat.app.server.account(role).userId;
/**
 * Months count from zero here, so at(2) is 2026-03-21T10:05:02.000Z. Seconds beyond 59 roll over
 * into minutes and hours, which lets thousands of rows each have an instant of their own.
 */
const at = (second: number) => new Date(Date.UTC(2026, 2, 21, 10, 5, second)).toISOString();

/**
 * Writes to the app's local store only; the server learns nothing of these rows. The random id
 * stands before the spread, so a row that brings its own id keeps it.
 */
async function store(table: string, rows: readonly object[]) {
  const { sdkStorage } = await import('../../persistence/sdk-storage');
  sdkStorage.storeRows(
    table,
    rows.map((row) => ({ id: randomUUID(), ...row })),
  );
}

/**
 * Each row is dated one second after the one before it, so the order in the array is the order in
 * time unless a row sets `created_at` itself. The same goes for the conversation, which a row may
 * replace with a foreign one.
 */
const storeMessages = (rows: readonly object[]) =>
  store(
    'chat_messages',
    rows.map((row, place) => ({ conversation_id: chat.id, created_at: at(place), ...row })),
  );

it('lists the latest live message, and pages back from an instant', async () => {
  // Names the same instant as at(1) with six decimals: 10:05:01.000000Z instead of 10:05:01.000Z.
  // Compared as text the longer form would sort first, because '0' comes before 'Z', so paging has
  // to compare instants.
  const microseconds = at(1).replace('Z', '000Z');
  await storeMessages([
    { content: 'a' },
    { content: 'b', created_at: microseconds },
    { content: 'c', id: 'z' },
    { content: 'd', id: 'a', created_at: at(2) },
    { content: 'gone', deleted_at: at(9) },
  ]);
  // 'gone' has the latest instant of all, second 4, but is deleted. 'c' and 'd' share second 2,
  // and the tie goes to 'c', which has the higher id.
  expect(await chat.get('getAllConversations')).toMatchObject([
    { id: chat.id, lastMessagePreview: 'c', participantIds: [idOf('trainer'), idOf('client')] },
  ]);
  // Each result reads from oldest to newest, but a limit keeps the newest: 3 of 'abcd' gives
  // 'bcd'. A limit of 0 counts as none given. `before` excludes its own instant, so at(2) drops
  // both 'c' and 'd', and at(1) drops 'b' in either spelling.
  const pages = [
    [{ limit: 0 }, 'abcd'],
    [{ limit: 3 }, 'bcd'],
    [{ before: at(2), limit: 1 }, 'b'],
    [{ before: at(1) }, 'a'],
    [{ before: microseconds }, 'a'],
  ] as const;
  for (const [options, expected] of pages) {
    expect(await chat.get('getMessages', chat.id, options)).toMatchObject(
      [...expected].map((content) => ({ content })),
    );
  }
});

it("searches all of the user's messages, folding case and taking wildcards literally", async () => {
  await storeMessages([
    { content: 'ÜBUNG eins' },
    { content: '100% geschafft' },
    ...Array.from({ length: 7000 }, () => ({ content: '1000 Schritte' })),
    { content: 'Übung zwei' },
    { content: '[media]' },
    { content: 'Übung gelöscht', deleted_at: at(0) },
    { content: 'Übung fremd', conversation_id: randomUUID() },
  ]);
  // Hits come newest first, and the 7000 rows between the two matches for ' üB ' show that the
  // search does not stop at recent messages. Read as a wildcard, '0%' would also match '1000
  // Schritte', and '1_0' would match both '100%' and '1000'. The placeholder '[media]' is not
  // searchable text, and a single letter finds nothing although 'ü' occurs.
  const searches = [
    [' üB ', ['Übung zwei', 'ÜBUNG eins']],
    ['0%', ['100% geschafft']],
    ['1_0', []],
    ['media', []],
    ['ü', []],
  ] as const;
  for (const [query, hits] of searches) {
    expect(await chat.get('searchMessages', query), query).toMatchObject(
      hits.map((content) => ({ content })),
    );
  }
  // Without a limit 30 hits are returned; a request for 500 is cut to 100, though 7000 messages
  // match.
  expect(await chat.get('searchMessages', 'schritte')).toHaveLength(30);
  expect(await chat.get('searchMessages', 'schritte', 500)).toHaveLength(100);
});

it('exports a transcript of what was sent', async () => {
  // The second sender is unknown, and its stored English text must give way to the label for
  // audio. The failed message never left the device, so it has no place in the transcript.
  await storeMessages([
    { content: 'Hallo', sender_id: idOf('trainer') },
    { sender_id: randomUUID(), content: '🎤 Voice message', media_type: 'audio' },
    { content: 'Nie angekommen', sender_id: idOf('trainer'), status: 'failed' },
  ]);
  const attachments = {
    image: 'Bild',
    video: 'Video',
    audio: 'Sprachnachricht',
    document: 'Datei',
  };
  const texts = { unknownSender: 'Unbekannt', dialogTitle: 'Export', fileTypeName: 'Text' };
  const labels = { ...texts, attachments };
  // No path has been queued for the save dialog yet, so it ends without a choice and the export
  // answers false instead of failing.
  expect(await chat.get('exportChat', chat.id, labels)).toBe(false);
  const path = join(chat.app.desktop.app.userData, 'chat.txt');
  chat.app.desktop.dialogs.saved.push(path);
  await chat.get('exportChat', chat.id, labels);
  // Times are printed in the local zone, which can shift 10:05 UTC to another hour or to a
  // neighbouring day. The pattern therefore leaves the hour and the last digit of the day open,
  // and relies on the minute ending in 5.
  expect(readFileSync(path, 'utf8').replace(/2\d\.03\.2026, \d\d:\d5/g, 'time')).toBe(
    `[time] ${chat.app.server.account('trainer').name}: Hallo\n[time] Unbekannt: Sprachnachricht`,
  );
});

const badge = (count: number) =>
  eventually(() => expect(chat.app.desktop.notifications.badge).toBe(count));

/**
 * Writes the count of 3 on the server and copies the resulting row into the local store, so that
 * both sides agree before the test goes on. The returned server row lets a caller seed a changed
 * version of the same membership.
 */
async function leaveThreeUnread() {
  const { database } = chat.app.server;
  const [own] = database.find(PARTICIPANTS, (row) => row.user_id === idOf('trainer'));
  await store(PARTICIPANTS, [
    { ...database.write(PARTICIPANTS, { id: own?.id, unread_count: 3 }) },
  ]);
  await chat.get('getAllConversations');
  await badge(3);
  return own;
}

it('counts unread messages on the badge, but not those of archived or lost conversations', async () => {
  const { database } = chat.app.server;
  const own = await leaveThreeUnread();
  await chat.get('archiveConversation', chat.id);
  await badge(0);
  await chat.get('unarchiveConversation', chat.id);
  await badge(3);
  // Membership ends on the server alone while the local store still counts three unread. After the
  // refusal with 403 the conversation has to leave the list, and its count the badge.
  database.seed(PARTICIPANTS, { ...own, updated_at: at(0), is_active: false });
  expect(await chat.ask('markConversationAsRead', chat.id)).toMatchObject({ status: 403 });
  expect(await chat.get('getAllConversations')).toEqual([]);
  await badge(0);
});

/** Messages of the client, and how many are unread in the list. */
async function clientWrites(...texts: readonly string[]): Promise<void> {
  // Signs in as a separate client, so the messages reach the app from outside as another person's
  // would. They are sent one at a time, which keeps them in the given order on the server.
  const client = await TestClient.signIn(chat.app.server, chat.app.server.account('client'));
  for (const content of texts) {
    const message = { id: randomUUID(), conversation_id: chat.id, content };
    await client.send('POST', '/api/v2/chat/messages', message);
  }
}
/**
 * The expected array has one element, so besides the count this demands that the list holds
 * exactly one conversation.
 */
const unreadCount = (count: number) =>
  eventually(async () =>
    expect(await chat.get('getAllConversations')).toMatchObject([{ unreadCount: count }]),
  );

it('counts what was read offline as read, and reports it unless something newer waits', async () => {
  const { server } = chat.app;
  // Looks the row up again on each call, so it shows the count the server holds at that moment,
  // not the app's own.
  const own = () =>
    server.database.find(PARTICIPANTS, (row) => row.user_id === idOf('trainer'))[0]?.unread_count;
  const { getMqttRealtimeService } = await import('../../realtime/mqtt-realtime-service');
  // Waits until the last message is shown, because marking as read can only cover what has
  // arrived. The local count must drop to 0 while still offline. Reconnecting comes last, when the
  // messages written meanwhile are already on the server.
  const readOffline = async (last: string, ...meanwhile: readonly string[]) => {
    // Its row may arrive after the count.
    await eventually(async () =>
      expect((await chat.shown()).map(({ content }) => content)).toContain(last),
    );
    await server.goOffline();
    await chat.get('markConversationAsRead', chat.id);
    await unreadCount(0);
    await server.goOnline();
    // The first request may still take a connection that was cut.
    if (meanwhile.length > 0) await eventually(() => clientWrites(...meanwhile));
    await getMqttRealtimeService().reconnect();
  };
  await clientWrites('Eins', 'Zwei');
  await unreadCount(2);
  await readOffline('Zwei');
  // Nothing newer arrived during the outage, so the reading done offline reaches the server and
  // clears its count.
  await eventually(() => expect(own()).toBe(0));

  await clientWrites('Drei');
  await unreadCount(1);
  // 'Drei' was read offline, but 'Vier' and 'Fünf' came in before the reconnect. The list shows
  // only those two as unread, while the server stays at 3: reporting the conversation as read now
  // would also mark the two that nobody has seen.
  await readOffline('Drei', 'Vier', 'Fünf');
  await unreadCount(2);
  expect(own()).toBe(3);
  // Marking once more while online covers all three, so the count of the server falls to 0 as
  // well.
  await chat.get('markConversationAsRead', chat.id);
  await unreadCount(0);
  expect(own()).toBe(0);
});

it('clears the badge at sign-out', async () => {
  await leaveThreeUnread();
  await chat.app.signOut();
  // Read without polling: the badge has to be cleared by the time the sign-out has finished.
  expect(chat.app.desktop.notifications.badge).toBe(0);
});

it('cancels a presence update before the session ends, so that nobody seems online after it', async () => {
  const { server, desktop } = chat.app;
  const [presence, logout] = ['POST /api/v2/chat/presence', 'POST /api/v2/auth/logout'] as const;
  // The app's first presence update must be over before the journal is cleared, or its end could
  // be mixed up with the update under test.
  await server.journal.ended(presence);
  server.journal.clear();
  // From here on the server leaves presence requests unanswered, so the update caused by locking
  // the screen is still open when the sign-out starts.
  server.faults.always(presence, { before: 'silence' });
  desktop.power.emit('lock');
  await server.journal.arrived(presence);

  let atLogout: unknown;
  // Records how the presence requests stood at the moment the logout is answered; looking after
  // the sign-out could not show which of the two came first.
  server.answers.set(logout, () => {
    atLogout = server.journal.of(presence).map(({ outcome }) => outcome);
  });
  // The server notices a cancelled request late, on a busy machine above all.
  server.faults.next(logout, { before: server.journal.ended(presence) });
  await chat.app.signOut();
  // Exactly one update was open, and it was cut off by the app before the logout went through.
  expect(atLogout).toEqual(['cut']);
});

it('holds group requests to the rules, and passes on the codes of the server', async () => {
  const group = await chat.idFrom('createGroupConversation', 'Team', [idOf('owner')]);
  // Each case gives a request, its arguments and the part of the failure that matters: a text in
  // some, the server's own code in others. All of them are refused, so the group is unchanged for
  // the steps after the loop. An id such as '..', or one with a path and '#' appended, must not be
  // taken as part of an address.
  const refusals = [
    [
      'addParticipant',
      [chat.id, idOf('owner')],
      { error: 'Only group admins can add participants' },
    ],
    ['removeParticipant', [group, idOf('trainer')], { error: 'Use leaveGroup to remove yourself' }],
    [
      'demoteFromAdmin',
      [group, idOf('trainer')],
      { error: 'Cannot demote the last remaining admin' },
    ],
    ['leaveGroup', [group], { code: 'chat/last_admin_cannot_leave', status: 409 }],
    ['deleteConversation', [chat.id], { code: 'chat/conversation_delete_requires_group' }],
    ['deleteConversation', ['..'], { error: 'Invalid id' }],
    ['getParticipants', [`${group}/participants#`], { error: 'Conversation not found' }],
    ['broadcast', [[]], { error: 'No recipients selected' }],
    ['updatePresencePrivacy', ['all'], { error: 'Invalid presence visibility' }],
    ['registerRuntime', ['lease', idOf('owner')], { error: 'Identity changed' }],
  ] as const;
  for (const [verb, args, failure] of refusals)
    expect(await chat.ask(verb, ...args), verb).toMatchObject(failure);

  expect(await chat.get('updateConversation', group, { title: 'Neu' })).toMatchObject({
    title: 'Neu',
  });
  // One of the three targets does not exist; the other two still receive the message, and only
  // they are returned.
  expect(await chat.get('forwardMessage', 'Hallo', [group, randomUUID(), chat.id])).toHaveLength(2);
  await chat.get('deleteConversation', group);
  expect(await chat.get('getAllConversations')).toMatchObject([{ id: chat.id }]);
});

it('falls back to the table push, and reports a conversation without members as failed', async () => {
  const { faults, mutations } = chat.app.server;
  // Creating through the endpoint fails throughout this test, which leaves pushing table rows as
  // the other way.
  faults.always(CREATE, { answer: { status: 503 } });
  const failure = { success: false, error: 'Create conversation failed: 503' };
  // With `true` as the last argument the failure is passed on, even though a conversation with
  // this person exists. Without it the next call finds that conversation.
  expect(await chat.ask('createOrGetDirectConversation', idOf('client'), true)).toEqual(failure);
  expect(await chat.idFrom('createOrGetDirectConversation', idOf('client'))).toBe(chat.id);
  const pushed = await chat.idFrom('createOrGetDirectConversation', idOf('owner'));
  expect(await chat.get('getParticipants', pushed)).toMatchObject([
    { role: 'admin' },
    { role: 'member' },
  ]);
  // The push of the members is refused too. The caller then sees the original 503, not the refusal
  // of the fallback, and gets no conversation that lacks its members.
  mutations.next(PARTICIPANTS, { code: 'permission_denied', message: 'No' });
  expect(await chat.ask('createGroupConversation', 'Team', [idOf('owner')])).toEqual(failure);
});

it('opens a known direct conversation without a connection, unless somebody else reads it', async () => {
  await chat.app.server.goOffline();
  const open = () => chat.ask('createOrGetDirectConversation', idOf('client'));
  expect(await open()).toMatchObject({ data: { id: chat.id } });
  // What is written to one person must not reach a third.
  await store(PARTICIPANTS, [
    { conversation_id: chat.id, user_id: idOf('owner'), is_active: true },
  ]);
  // With a third active reader the known conversation no longer qualifies, and offline there is no
  // server to provide another, so the request fails.
  expect(await open()).toMatchObject({ success: false });
});

it('counts a new message at once, although pulls withhold the newest rows', async () => {
  const { server } = chat.app;
  // Pulls still running from the start have to finish first, or one of them could deliver rows
  // under the old setting.
  await server.journal.idle();
  // Pulls now hold back rows of the last 15 seconds, so the count has to reach the list by another
  // way.
  server.pulls.watermarkMs = 15_000;
  const client = await TestClient.signIn(server, server.account('client'));
  const message = { id: randomUUID(), conversation_id: chat.id, content: 'Hallo' };
  await client.send('POST', '/api/v2/chat/messages', message);
  await eventually(async () =>
    expect(await chat.get('getAllConversations')).toContainEqual(
      expect.objectContaining({ id: chat.id, unreadCount: 1 }),
    ),
  );
});

it('lists members, and no group that was left, as they are although pulls withhold them', async () => {
  const group = await chat.idFrom('createGroupConversation', 'Team', [idOf('owner')]);
  // Sorted, so that only membership is compared and not order. The result is undefined once the
  // group is missing from the list, which the last step relies on.
  const members = async () => {
    const list = (await chat.get('getAllConversations')) as {
      id: string;
      participantIds: string[];
    }[];
    return list.find(({ id }) => id === group)?.participantIds.toSorted();
  };
  const team = (...roles: string[]) => roles.map(idOf).toSorted();
  // Set after the group exists, so that only the changes of membership below have to show without
  // help from a pull.
  chat.app.server.pulls.watermarkMs = 15_000;
  await chat.get('addParticipant', group, idOf('client'));
  expect(await members()).toEqual(team('trainer', 'owner', 'client'));
  await chat.get('removeParticipant', group, idOf('client'));
  expect(await members()).toEqual(team('trainer', 'owner'));
  // The owner has to become an admin first, because the last admin of a group cannot leave it.
  await chat.get('promoteToAdmin', group, idOf('owner'));
  await chat.get('leaveGroup', group);
  expect(await members()).toBeUndefined();
});

it('creates no second conversation after a lost response', async () => {
  const { database, faults, pulls } = chat.app.server;
  pulls.watermarkMs = 15_000;
  // The server carries out the creation and the connection breaks before the answer arrives, so
  // the app cannot know that the conversation exists. The watermark keeps a pull from revealing
  // it.
  faults.next(CREATE, { after: 'cut' });
  const ask = () => chat.ask('createOrGetDirectConversation', idOf('owner'));
  // The elements are evaluated in order, so the second attempt starts only after the first has
  // failed.
  expect([(await ask()).success, (await ask()).success]).toEqual([false, true]);
  // One conversation existed from the start and one was added; a repeated creation would make it
  // three.
  expect(database.find('chat_conversations')).toHaveLength(2);
});

it('refreshes the mirror for the list of contacts, but not for each single one', async () => {
  const { journal } = chat.app.server;
  const refreshes = () =>
    journal.requests.filter(({ target }) => target.startsWith('/api/v1/sync/profiles')).length;
  await journal.idle();
  journal.clear();
  // Asking for one person must not start a refresh. A request it started by mistake would still be
  // counted below, since the journal is not cleared again.
  expect(await chat.get('getClients', idOf('client'))).toHaveLength(1);
  await chat.get('getClients');
  await eventually(() => expect(refreshes()).toBeGreaterThan(0));
  // Waiting for quiet lets late requests arrive, so that 1 is the final number and not just the
  // first one seen.
  await journal.idle();
  expect(refreshes()).toBe(1);
});

it('names contacts by their highest role, and has none once signed out', async () => {
  // Gives the owner a second, lower role, which must not replace 'owner' as the type shown.
  await store('user_company_roles', [
    { user_id: idOf('owner'), company_id: chat.app.server.companyId, role: 'trainer' },
  ]);
  const contacts = await chat.get('getClients');
  expect(contacts).toContainEqual(expect.objectContaining({ id: idOf('owner'), type: 'owner' }));
  expect(contacts).not.toContainEqual(expect.objectContaining({ id: idOf('trainer') }));
  const idsOf = (people: unknown) => (people as { id: string }[]).map(({ id }) => id);
  // The third argument limits the list to its first two entries, in the same order as the full
  // one.
  const ahead = await chat.get('getClients', undefined, 2);
  expect(idsOf(ahead)).toEqual(idsOf(contacts).slice(0, 2));
  const { sdkAuthService } = await import('../../sdk/auth/sdk-auth-service');
  await sdkAuthService.logout();
  (await import('../../sdk/main-sdk-service')).mainSdkService.clear();
  // Signed out, the list is simply empty, whereas sending reports a failure.
  expect(await chat.get('getClients')).toEqual([]);
  expect(await chat.ask('sendMessage', chat.id, 'x')).toEqual({
    success: false,
    error: 'User not authenticated',
  });
});
