/*
 * Runs chat requests from the window through the local queue to a test server and checks that
 * messages, changes and reactions survive lost connections, refusals, restarts and changes of
 * account. A test usually sets a fault or goes offline, issues requests, drains the queue and then
 * compares what the server stores, what the window shows and how many entries are still queued.
 * Words that could not be delivered are looked for in the page's 'sync:dead-letter' events. The
 * order matters: a fault has to be set before the request it should hit, and the journal cleared
 * before waiting for an arrival.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { NOT_SENT } from '@shared/chat/broadcast-failure';
import { DAY_MS } from '@shared/days/civil-day';
import { describe, expect, it, vi } from 'vitest';
import { serverNow } from '../../server-clock';
import { eachChat, eventually, SEND } from './testing/running-chat';

const chat = eachChat();

/**
 * Kept without a verb, so that tests can put PUT, DELETE or POST before it and /pin or /reactions
 * behind it. The id stays a placeholder, so one fault can hit whichever message is requested.
 */
const MESSAGE = '/api/v2/chat/messages/:id';
const REACT = `POST ${MESSAGE}/reactions` as const;

/**
 * Keeps the server's order, which many tests compare. Rows with a deleted_at are not filtered
 * here; tests that delete a stored message do that themselves.
 */
const contents = () => chat.onServer().map(({ content }) => content);
const serverReactions = () => chat.app.server.database.find('chat_message_reactions');

const clientId = () => chat.app.server.account('client').userId;
const letters = async () => (await chat.app.shown('window')).page.received('sync:dead-letter');

/** Runs the work while the server is out of reach. */
async function offline<T>(work: () => Promise<T>): Promise<T> {
  await chat.app.server.goOffline();
  const result = await work();
  // Draining before goOnline lets the attempts fail against an unreachable server, so the caller
  // gets the entries still queued. The other way round they would already have left.
  await chat.drain();
  await chat.app.server.goOnline();
  return result;
}

/** Holds the response to the route's next request until it is let go. */
function holdResponse(route: typeof SEND | typeof REACT | `PUT /${string}`) {
  const { server } = chat.app;
  // The Promise executor below runs synchronously, so this placeholder has been replaced by the
  // real resolver before the function returns it.
  let release = () => {};
  // Without clearing, a request made earlier on the same route could satisfy arrived() before the
  // held one is there.
  server.journal.clear();
  // A fault under 'after' strikes once the server has done the work, one under 'before' prevents
  // the work. Here the change is therefore stored while its response waits for release().
  server.faults.next(route, {
    after: new Promise<void>((resolve) => {
      release = resolve;
    }),
  });
  return { arrived: () => server.journal.arrived(route), release };
}

describe('sends', () => {
  // No drain is called here: after the restart the reconnect request alone has to empty the queue.
  // The two edits of the first message end as 'Eins', and 'zwei' must not reach the server at all.
  it('survive a restart and arrive in order, with their edits and without the deleted', async () => {
    await chat.app.server.goOffline();
    const [first, second] = [await chat.send('eins'), await chat.send('zwei')];
    await chat.send('drei');
    await chat.get('updateMessage', first, 'uno');
    await chat.get('updateMessage', first, 'Eins');
    await chat.get('deleteMessage', second);
    expect(await chat.shown()).toMatchObject([
      { content: 'Eins', status: 'sending' },
      { content: 'drei' },
    ]);
    await chat.restart();
    // Four entries come back for two visible messages, so the count is of queued operations and
    // not of messages.
    await eventually(async () => expect(await chat.queued()).toBe(4));
    await chat.app.server.goOnline();
    await chat.get('reconnect');
    await eventually(async () => expect(await chat.queued()).toBe(0));
    expect(contents()).toEqual(['Eins', 'drei']);
  });

  it('are still queued when the application ended before the server responded', async () => {
    const { faults, journal } = chat.app.server;
    journal.clear();
    // With 'silence' the request arrives but is neither carried out nor answered, so the restart
    // below happens while the outcome is still open.
    faults.always(SEND, { before: 'silence' });
    const texts = ['eins', 'zwei'];
    // Not awaited, because these requests get no response before the restart.
    for (const text of texts) void chat.ask('sendMessage', chat.id, text);
    await journal.arrived(SEND);
    await chat.restart();
    await eventually(async () => expect(await chat.queued()).toBe(2));
    expect(await chat.shown()).toMatchObject(
      texts.map((content) => ({ content, status: 'sending' })),
    );
  });

  it('stand below what they answer although this machine’s clock is slow', async () => {
    // The server is 600 seconds ahead, so 'eins' carries a server time ten minutes later than this
    // machine's. Sorted by the bare local time, 'zwei' would stand above the message it answers.
    chat.app.server.clock.offsetMs = 600_000;
    await chat.send('eins');
    const shown = await offline(async () => {
      await chat.send('zwei');
      return chat.shown();
    });
    expect(shown).toMatchObject([{ content: 'eins' }, { content: 'zwei', status: 'sending' }]);
  });

  it('leave in the order of writing although a clock that was ahead is put right meanwhile', async () => {
    await offline(async () => {
      // Without fake timers, setSystemTime moves just the date and leaves timeouts running. 'eins'
      // is written one hour ahead and 'zwei' at the real time, so sorting by timestamp would send
      // 'zwei' first.
      vi.setSystemTime(Date.now() + 3_600_000);
      const id = await chat.send('eins');
      vi.useRealTimers();
      await chat.send('zwei');
      await chat.get('updateMessage', id, 'Eins');
    });
    await chat.drain();
    expect(contents()).toEqual(['Eins', 'zwei']);
  });

  it('leave by themselves for 5 days, and are then handed back with their words', async () => {
    const id = await offline(async () => {
      const now = Date.now();
      // The two ages lie on either side of the 5-day limit: 5.1 days is handed back, 4.9 days
      // still leaves by itself.
      vi.setSystemTime(now - 5.1 * DAY_MS);
      const old = await chat.send('bis morgen um acht');
      vi.setSystemTime(now - 4.9 * DAY_MS);
      await chat.send('zwei');
      // The real date has to be back before draining, since the age of an entry is the distance
      // between its writing and now.
      vi.useRealTimers();
      await chat.drain();
      // The session may have expired, and its end would take a failed message away.
      expect(await chat.queued()).toBe(2);
      return old;
    });
    await chat.drain();
    expect(contents()).toEqual(['zwei']);
    const client = chat.app.server.database.get('profiles', clientId());
    // The letter carries the text itself and says whom it was for, here by the client's first
    // name, so the words can be used again.
    expect(await letters()).toMatchObject([
      { text: 'bis morgen um acht', about: expect.stringContaining(String(client?.first_name)) },
    ]);
    const { countPendingWork } = await import('../../../session/pending-work');
    const state = async () => [
      countPendingWork().total,
      (await chat.get('getAllConversations')) as object,
    ];
    // A message handed back still counts as pending work and marks its conversation as failed
    // until it is retried.
    expect(await state()).toMatchObject([1, [{ id: chat.id, hasFailed: true }]]);
    // An explicit retry sends the message despite its age. It now stands behind 'zwei', because it
    // reaches the server later.
    await chat.get('retryMessage', id);
    expect(contents()).toEqual(['zwei', 'bis morgen um acht']);
    expect(await state()).toMatchObject([0, [{ id: chat.id, hasFailed: false }]]);
  });

  it('that arrived without a response are not handed back however long they have waited', async () => {
    // The first request is stored but its response is lost; the later ones are cut before they
    // reach the server. The message is thus on the server while the queue still holds it.
    chat.app.server.faults.next(SEND, { after: 'cut' });
    chat.app.server.faults.always(SEND, { before: 'cut' });
    await chat.send('eins');
    await chat.drain();
    expect([await chat.queued(), contents()]).toEqual([1, ['eins']]);
    chat.app.server.faults.clear();
    // Six days is past the 5-day limit. The entry must nevertheless be settled without a letter,
    // because handing back a message that was delivered would invite sending it twice.
    vi.setSystemTime(Date.now() + 6 * DAY_MS);
    await chat.drain();
    vi.useRealTimers();
    expect([await chat.queued(), contents(), await letters()]).toEqual([0, ['eins'], []]);
  });

  // With 200 the message leaves on the first drain. With 422 it is refused first and goes out
  // through retryMessage, which must use the mentions of the edit and not those of the original
  // text.
  it.each([200, 422])(
    'mention whom their last text names, also when sent again (%i)',
    async (status) => {
      const [first, second] = [clientId(), chat.app.server.account('owner').userId];
      const id = await offline(async () => {
        const sent = await chat.idFrom('sendMessage', chat.id, '@Emre', null, null, null, [first]);
        await chat.get('updateMessage', sent, '@Sofia', [second]);
        return sent;
      });
      if (status === 422) {
        chat.app.server.faults.next(SEND, { answer: { status } });
        await chat.drain();
        await chat.get('retryMessage', id);
      }
      await chat.drain();
      expect(chat.onServer()).toMatchObject([
        { content: '@Sofia', mentioned_user_ids: [second], is_edited: false },
      ]);
    },
  );

  it('that arrived without a response are edited there', async () => {
    // The server has the message but the client doesn't know it. Folding the edit into a repeated
    // send would lose it, as the server already holds 'eins'; it has to arrive as an edit, which
    // is_edited shows.
    chat.app.server.faults.next(SEND, { after: 'cut' });
    chat.app.server.faults.always(SEND, { before: 'cut' });
    const id = await chat.send('eins');
    await chat.get('updateMessage', id, 'Eins');
    chat.app.server.faults.clear();
    await chat.drain();
    expect(chat.onServer()).toMatchObject([{ content: 'Eins', is_edited: true }]);
  });

  it('are queued also after the queue file was damaged', async () => {
    const { closeChatQueue } = await import('../../chat/outbox/current-queue');
    // Closing the queue first makes the next access open the file again and meet the damage,
    // instead of working on with the open handle.
    closeChatQueue();
    const file = join(chat.app.desktop.app.userData, 'chat-offline-queue.db');
    writeFileSync(file, 'damaged'.repeat(4096));
    await offline(() => chat.send('eins'));
    // The file no longer starts with the junk, so it was replaced by a usable one that holds the
    // new message.
    expect([await chat.queued(), readFileSync(file, 'latin1').startsWith('damaged')]).toEqual([
      1,
      false,
    ]);
  });

  it('leave although the queue file was damaged while they waited in it', async () => {
    const { closeChatQueue } = await import('../../chat/outbox/current-queue');
    await offline(async () => {
      await chat.send('eins');
      // 'eins' is already queued when its file is overwritten, and 'zwei' is written afterwards.
      // Both must arrive in that order, so the loss of the file may not mean the loss of a
      // message.
      closeChatQueue();
      const file = join(chat.app.desktop.app.userData, 'chat-offline-queue.db');
      writeFileSync(file, 'damaged'.repeat(4096));
      await chat.send('zwei');
    });
    await chat.drain();
    expect(contents()).toEqual(['eins', 'zwei']);
    expect(await chat.shown()).toMatchObject([{ status: 'sent' }, { status: 'sent' }]);
  });

  it('leave with the next edit after a passing failure of the server', async () => {
    // 'always' returns a function that lifts the fault, unlike 'next', which is used up by the
    // requests it hits.
    const recover = chat.app.server.faults.always(SEND, { answer: { status: 502 } });
    await chat.send('eins');
    await chat.drain();
    recover();
    const note = { user_id: chat.app.server.account('client').userId, content: 'Angerufen' };
    // Nothing drains the chat queue after recover(); a successful edit elsewhere in the
    // application has to set it going.
    expect(await chat.app.ask('clientNotes:create', note)).toMatchObject({ success: true });
    await eventually(() => expect(contents()).toEqual(['eins']));
  });

  it('to many clients are known not to have left without a connection', async () => {
    const { userId } = chat.app.server.account('client');
    const broadcast = () => chat.ask('broadcast', [userId], 'eins');
    const refused = await offline(async () => {
      // Uses up the connection that is just being closed.
      await broadcast();
      return broadcast();
    });
    // NOT_SENT is a promise that nobody got the message, so it may be given when there was no
    // connection at all. Below, the server did the work and just the response was cut, so the
    // outcome is unknown and the detail has to be absent.
    expect(refused).toMatchObject({ success: false, details: NOT_SENT });
    chat.app.server.faults.next('POST /api/v2/chat/broadcast', { after: 'cut' });
    expect(await broadcast()).not.toHaveProperty('details');
  });

  it('are shown as sent although no broker reports it', async () => {
    await offline(() => chat.send('eins'));
    // With the broker paused no event can confirm the message, so the status must follow from the
    // server's response to the send.
    await chat.app.server.broker.pause();
    await chat.drain();
    expect(await chat.shown()).toMatchObject([{ status: 'sent' }]);
  });

  it('arrive once when the response is lost, and are not overtaken', async () => {
    // The message is stored, its response lost, and the drain sends it again. The repetition must
    // not make a second row.
    chat.app.server.faults.next(SEND, { after: 'cut' });
    await chat.send('eins');
    await chat.drain();
    // The 2 makes the fault hit two requests in a row, so both new messages meet a cut connection
    // and still have to leave in the order of writing.
    chat.app.server.faults.next(SEND, { before: 'cut' }, 2);
    await Promise.all([chat.send('zwei'), chat.send('drei')]);
    await chat.drain();
    expect(contents()).toEqual(['eins', 'zwei', 'drei']);
  });

  const picture = { mediaUrl: 'https://media.example/a.png', mediaType: 'image' };
  // Pictures and forwards are not queued as text is, but they share its order: while an earlier
  // text of the conversation is stuck, they fail instead of passing it.
  it.each([
    ['a picture', () => chat.ask('sendMessage', chat.id, 'zwei', null, null, picture)],
    ['a forward', () => chat.ask('forwardMessage', 'zwei', [chat.id])],
  ])('are not overtaken by %s, which fails while they are stuck', async (_, sendSecond) => {
    chat.app.server.faults.next(SEND, { before: 'cut' }, 3);
    await chat.send('eins');
    await chat.drain();
    chat.app.server.faults.next(SEND, { answer: { status: 503 } });
    // Neither message is stored: the second one reports a failure to its sender and does not go
    // ahead of 'eins'.
    expect([(await sendSecond()).success, contents()]).toEqual([false, []]);
    // Once the server accepts requests again, the same call gets 'eins' out first and then its own
    // content.
    await sendSecond();
    expect(contents()).toEqual(['eins', 'zwei']);
  });

  it("let a picture follow them while another conversation's message hangs", async () => {
    const owner = chat.app.server.account('owner').userId;
    const other = await chat.idFrom('createOrGetDirectConversation', owner, true);
    // Set before the other conversation's send, so that this request and not one of the later ones
    // is held.
    const hanging = holdResponse(SEND);
    void chat.ask('sendMessage', other, 'null');
    await hanging.arrived();
    chat.app.server.faults.next(SEND, { answer: { status: 503 } });
    await chat.send('eins');
    // The 503 has left 'eins' in the queue. The picture has to wait for it but not for the hanging
    // message, since order is kept within a conversation and not across them.
    await chat.get('sendMessage', chat.id, 'zwei', null, null, picture);
    expect(contents()).toEqual(['eins', 'zwei']);
    hanging.release();
  });

  it.each([
    ['pictures', () => chat.ask('sendMessage', chat.id, 'eins', null, null, picture)],
    ['forwards', () => chat.ask('forwardMessage', 'eins', [chat.id])],
  ])('arrive once as %s too, without a failure', async (_, send) => {
    chat.app.server.faults.next(SEND, { after: 'cut' });
    // Although the first response is cut, the caller sees a success and the server has one row.
    // Reporting a failure would lead the user to send the same thing again.
    expect([(await send()).success, contents()]).toEqual([true, ['eins']]);
  });

  it('are not overtaken by the retry of a later one', async () => {
    const [, id] = await offline(async () => [await chat.send('eins'), await chat.send('zwei')]);
    // 'eins' is still queued here. Retrying 'zwei' must let it go first, or the retry would
    // reverse the two.
    await chat.get('retryMessage', id);
    await chat.drain();
    expect(contents()).toEqual(['eins', 'zwei']);
  });

  it('stay deleted when the delete comes during a retry', async () => {
    const id = await offline(() => chat.send('eins'));
    // The refusal turns the message into a failed one, which is the state from which the retry
    // below starts.
    chat.app.server.faults.next(SEND, { answer: { status: 422 } });
    await chat.drain();
    chat.app.server.faults.next(SEND, { before: 'cut' });
    // Both run at once, and the retry's request is cut. A retry that put the message back into the
    // queue after the delete would bring it to life again.
    await Promise.all([chat.get('retryMessage', id), chat.get('deleteMessage', id)]);
    await chat.drain();
    expect([contents(), await chat.shown()]).toEqual([[], []]);
  });

  it('keep their queued edit for the retry when they are refused', async () => {
    const id = await offline(() => chat.send('eins'));
    // The second offline phase queues the edit behind a send that is itself still waiting.
    await offline(() => chat.get('updateMessage', id, 'Eins'));
    chat.app.server.faults.next(SEND, { answer: { status: 422 } });
    await chat.drain();
    // The letter shows the latest text, 'Eins', and not the one first written; the retry then
    // sends the same.
    expect(await letters()).toMatchObject([{ text: 'Eins' }]);
    await chat.get('retryMessage', id);
    expect(contents()).toEqual(['Eins']);
  });

  it('turn failed when refused, let the next one pass, and can be retried', async () => {
    const [id] = await offline(async () => [await chat.send('eins'), await chat.send('zwei')]);
    // The queue leaves in order, so the single 422 hits 'eins'. A refusal is final for that entry
    // and doesn't block 'zwei', which explains the order 'zwei', 'eins' after the retry.
    chat.app.server.faults.next(SEND, { answer: { status: 422 } });
    await chat.drain();
    expect((await chat.shown())[0]).toMatchObject({ id, status: 'failed' });
    expect(await chat.get('retryMessage', id)).toMatchObject({ status: 'sent' });
    expect(contents()).toEqual(['zwei', 'eins']);
    // Once sent, the message can't be retried, which keeps a second click from sending it twice.
    expect(await chat.ask('retryMessage', id)).toMatchObject({ error: 'Message is not retryable' });
  });

  it('are handed back when their conversation has been deleted meanwhile', async () => {
    const deleted_at = new Date().toISOString();
    await offline(async () => {
      await chat.send('eins');
      // Written straight into the server's database while the client is offline, so the client
      // learns of the deletion from the 404 to its send.
      chat.app.server.database.write('chat_conversations', { id: chat.id, deleted_at });
    });
    await chat.drain();
    const { page } = await chat.app.shown('window');
    expect(page.received('sync:dead-letter')).toMatchObject([{ text: 'eins', code: 'http_404' }]);
  });

  it('turn failed when the retry of a queued one is refused', async () => {
    const id = await offline(() => chat.send('eins'));
    chat.app.server.faults.always(SEND, { answer: { status: 422 } });
    // The retry takes over an entry that is still queued. After the refusal it must be gone from
    // the queue and shown as failed, otherwise it would be sent again in the background.
    expect(await chat.ask('retryMessage', id)).toMatchObject({ success: false, status: 422 });
    expect(await chat.shown()).toMatchObject([{ status: 'failed' }]);
    expect(await chat.queued()).toBe(0);
  });

  // These statuses say nothing against the message itself, unlike 403 or 422, so it stays queued
  // and no letter is expected.
  it.each([401, 429, 503])('wait over status %i for the next background pass', async (status) => {
    const lift = chat.app.server.faults.always(SEND, { answer: { status } });
    await chat.send('eins');
    await chat.drain();
    lift();
    expect(await chat.queued()).toBe(1);
    const { sdkSyncService } = await import('../../sync/sdk-sync-service');
    // Stands for the regular background pass, which has to take the chat queue along without a
    // drain from the test.
    await sdkSyncService.runBackgroundSync();
    await eventually(() => expect(contents()).toEqual(['eins']));
  });

  it('wait as long as the server asks, then resume by themselves', async () => {
    await offline(() => chat.send('eins'));
    // Retry-After is given in seconds. During that one second neither the refused message nor the
    // newer 'zwei' may leave, even if the queue is drained.
    chat.app.server.faults.next(SEND, { answer: { status: 429, headers: { 'Retry-After': '1' } } });
    await chat.drain();
    await chat.send('zwei');
    await chat.drain();
    expect(contents()).toEqual([]);
    // No drain follows, so the queue has to wake up by itself when the time is over.
    await eventually(() => expect(contents()).toEqual(['eins', 'zwei']));
  });

  it('store nothing when refused outright, or when they have media and no connection', async () => {
    // A blank text is answered with 400 and leaves no trace. Media without a connection is
    // likewise refused and not queued, so no message may remain in view in either case.
    expect(await chat.ask('sendMessage', chat.id, ' ')).toMatchObject({
      success: false,
      status: 400,
    });
    const media = { mediaId: chat.id, mediaType: 'image' };
    const response = await offline(() =>
      chat.ask('sendMessage', chat.id, '', null, 'temp-1', media),
    );
    expect([response.success, await chat.shown(), await chat.queued()]).toEqual([false, [], 0]);
  });
});

describe('changes', () => {
  it('give way to what their author has written on the phone since, and are handed back', async () => {
    const id = await chat.send('um fünf');
    await offline(async () => {
      await chat.get('updateMessage', id, 'um sechs');
      // Stands for an edit made on another device while this one is offline. The queued 'um sechs'
      // was based on 'um fünf', so sending it would overwrite newer words.
      chat.app.server.database.write('chat_messages', { id, content: 'um sieben' });
    });
    await chat.drain();
    expect([contents(), await letters()]).toMatchObject([['um sieben'], [{ text: 'um sechs' }]]);
    await eventually(async () =>
      expect(await chat.shown()).toMatchObject([{ content: 'um sieben' }]),
    );
  });

  it('are not taken for those of the phone when their responses are lost', async () => {
    const id = await chat.send('um fünf');
    await offline(() => chat.get('updateMessage', id, 'um sechs'));
    // The edit is stored but the client isn't told, so its entry stays in the queue.
    const lose = chat.app.server.faults.always(`PUT ${MESSAGE}`, { after: 'cut' });
    await chat.drain();
    expect(contents()).toEqual(['um sechs']);
    await offline(async () => {
      // The server now holds 'um sechs', which is this client's own edit. Compared with 'um fünf'
      // alone it would look like a change from the phone, and 'um acht' would be handed back
      // instead of sent.
      lose();
      await chat.get('updateMessage', id, 'um sieben');
      await chat.get('updateMessage', id, 'um acht');
    });
    await chat.drain();
    expect([contents(), await letters(), await chat.queued()]).toEqual([['um acht'], [], 0]);
  });

  it('are sent although the application ended before the server responded', async () => {
    const { faults, journal } = chat.app.server;
    const [edited, deleted, pinned] = [
      await chat.send('eins'),
      await chat.send('zwei'),
      await chat.send('drei'),
    ];
    const routes = [`PUT ${MESSAGE}`, `DELETE ${MESSAGE}`, `POST ${MESSAGE}/pin`] as const;
    journal.clear();
    // All three changes arrive without being carried out, so after the restart the server still
    // has the old state and the queue alone knows what was wanted.
    for (const route of routes) faults.always(route, { before: 'silence' });
    void chat.ask('updateMessage', edited, 'Eins');
    void chat.ask('deleteMessage', deleted);
    void chat.ask('togglePinMessage', pinned);
    await Promise.all(routes.map((route) => journal.arrived(route)));
    await chat.restart();
    const changed = [{ content: 'Eins' }, { content: 'drei', is_pinned: true }];
    // Checked while the faults are still active: the window must show the changes from local
    // storage before the server has accepted one.
    await eventually(async () => expect(await chat.shown()).toMatchObject(changed));
    faults.clear();
    await chat.drain();
    expect(chat.onServer().filter((row) => !row.deleted_at)).toMatchObject(changed);
  });

  it('of a message whose earlier change hangs are stored at once, and end as last chosen', async () => {
    const { faults, journal } = chat.app.server;
    const ids = [await chat.send('eins'), await chat.send('zwei'), await chat.send('drei')];
    const [edited, deleted, pinned] = ids;
    const first = holdResponse(`PUT ${MESSAGE}`);
    void chat.ask('updateMessage', edited, 'Eins');
    await first.arrived();
    // Awaited although the first edit still has no response, so a change must be stored without
    // waiting for the one before it.
    await chat.get('updateMessage', edited, 'uno');
    first.release();
    await eventually(() => expect(contents()).toContain('uno'));
    expect((await chat.shown())[0]).toMatchObject({ content: 'uno' });

    // The PUT from the first half is still in the journal and would make arrived() return too
    // early.
    journal.clear();
    const routes = [`PUT ${MESSAGE}`, `POST ${MESSAGE}/pin`] as const;
    for (const route of routes) faults.always(route, { before: 'silence' });
    void chat.ask('updateMessage', deleted, 'Zwei');
    void chat.ask('togglePinMessage', pinned);
    await Promise.all(routes.map((route) => journal.arrived(route)));
    await chat.get('deleteMessage', deleted);
    // The second toggle takes back the first, which got no response. Counting from the wrong state
    // would leave 'drei' pinned.
    await chat.get('togglePinMessage', pinned);
    await chat.restart();
    faults.clear();
    await chat.drain();
    const left = [{ content: 'uno' }, { content: 'drei', is_pinned: false }];
    expect(chat.onServer().filter((row) => !row.deleted_at)).toMatchObject(left);
    expect(await chat.shown()).toMatchObject(left);
  });

  // A sign-in page can come with status 200, so success can't be told from the status alone.
  // Treating it as the server's answer would drop the three queued changes as done.
  it.each([200, 511])(
    'wait while a hotspot shows its sign-in page (%i), whose clock is not believed',
    async (status) => {
      const { faults } = chat.app.server;
      const [edited, deleted] = [await chat.send('eins'), await chat.send('zwei')];
      const headers = { 'Content-Type': 'text/html', Date: 'Sat, 01 Jan 2022 00:00:00 GMT' };
      const body = '<!doctype html><title>Welcome</title>';
      const accept = faults.everywhere({ answer: { status, headers, body } });
      await chat.get('updateMessage', edited, 'Eins');
      await chat.get('deleteMessage', deleted);
      await chat.send('drei');
      expect([await chat.queued(), await chat.app.ask('sync:checkConnectivity')]).toMatchObject([
        3,
        { data: false },
      ]);
      // The page's Date header lies years back. Had it been used to set the server clock, this
      // difference would be far more than a minute.
      expect(Math.abs(serverNow() - Date.now())).toBeLessThan(60_000);
      accept();
      // The connectivity check is what notices that the server is back; the queue then empties
      // without a drain.
      expect(await chat.app.ask('sync:checkConnectivity')).toMatchObject({ data: true });
      await eventually(() =>
        expect(chat.onServer().filter((row) => !row.deleted_at)).toMatchObject([
          { content: 'Eins' },
          { content: 'drei' },
        ]),
      );
    },
  );

  it('keep what arrived while they waited for the server', async () => {
    const id = await chat.send('eins');
    const edit = holdResponse(`PUT ${MESSAGE}`);
    const editing = chat.get('updateMessage', id, 'Eins');
    await edit.arrived();
    // The message is read while the edit's response is held back. Applying that response as a
    // whole could set the status back, so the result must join the new content with the newer
    // status.
    chat.app.server.database.write('chat_messages', { id, status: 'read' });
    await eventually(async () => expect(await chat.shown()).toMatchObject([{ status: 'read' }]));
    edit.release();
    expect(await editing).toMatchObject({ content: 'Eins', status: 'read' });
  });

  it('stay in view when newer versions of their messages arrive before they are sent', async () => {
    const [first, second] = [await chat.send('eins'), await chat.send('zwei')];
    chat.app.server.faults.always(`PUT ${MESSAGE}`, { answer: { status: 503 } });
    await offline(async () => {
      await chat.get('updateMessage', first, 'Eins');
      await chat.get('deleteMessage', second);
    });
    // Gives both messages newer versions on the server while their changes are still waiting, so
    // the sync below brings rows that know nothing of the edit or the delete.
    for (const id of [first, second])
      chat.app.server.database.write('chat_messages', { id, status: 'read' });
    await (await import('../../sync/sdk-sync-service')).sdkSyncService.syncSingleTable(
      'chat_messages',
    );
    // A pass that runs at the same time announces its rows a little later.
    await eventually(async () =>
      expect(await chat.shown()).toMatchObject([{ content: 'Eins', status: 'read' }]),
    );
  });

  it('send an edit that replaces the one in flight', async () => {
    const id = await chat.send('eins');
    await offline(() => chat.get('updateMessage', id, 'alt'));
    const edit = holdResponse(`PUT ${MESSAGE}`);
    const draining = chat.drain();
    await edit.arrived();
    // 'alt' is already on its way and can't be replaced any more. Its response must not settle the
    // entry that now holds 'neu', or the newer text would never be sent.
    await chat.get('updateMessage', id, 'neu');
    edit.release();
    await draining;
    expect(contents()).toEqual(['neu']);
  });

  it('are reported and rolled back when the server refuses them later', async () => {
    const id = await chat.send('eins');
    await offline(() => chat.get('updateMessage', id, 'verboten'));
    // A 403 is final, so the edit is not repeated: it is reported with its operation and code, and
    // the window returns to the server's text.
    chat.app.server.faults.next(`PUT ${MESSAGE}`, { answer: { status: 403 } });
    await chat.drain();
    const { page } = await chat.app.shown('window');
    expect(page.received('sync:dead-letter')).toMatchObject([
      { id, operation: 'update', code: 'http_403' },
    ]);
    await eventually(async () => expect(await chat.shown()).toMatchObject([{ content: 'eins' }]));
  });

  it('on which the server fails again and again let the others pass, and are handed back', async () => {
    const id = await chat.send('eins');
    chat.app.server.faults.always(`PUT ${MESSAGE}`, { answer: { status: 500 } });
    await offline(async () => {
      await chat.get('updateMessage', id, 'Eins');
      await chat.send('zwei');
    });
    // Repeated passes are needed because a 500 may be temporary and doesn't end an entry at once.
    // Within these six the edit is given up, while 'zwei' gets through.
    for (let pass = 0; pass < 6; pass += 1) await chat.drain();
    expect(contents()).toEqual(['eins', 'zwei']);
    expect(await letters()).toMatchObject([{ id, text: 'Eins', code: 'http_500' }]);
  });

  // Unlike a new message, which is kept over a 503, a change made while the server answers is
  // reported as failed right away and leaves nothing behind.
  it('fail, and are not queued, when the server responds with 503', async () => {
    const id = await chat.send('eins');
    chat.app.server.faults.next(`PUT ${MESSAGE}`, { answer: { status: 503 } });
    expect(await chat.ask('updateMessage', id, 'x')).toEqual({
      success: false,
      error: 'Edit message failed: 503',
    });
    expect(await chat.queued()).toBe(0);
  });

  it('pin once when the first toggle got through, and pin what was itself queued', async () => {
    const id = await chat.send('eins');
    // The server has pinned the message but the response is lost. Simply repeating a toggle would
    // unpin it again.
    chat.app.server.faults.next(`POST ${MESSAGE}/pin`, { after: 'cut' });
    await chat.get('togglePinMessage', id);
    // The inner send is evaluated first, so the pin is queued for a message that the server
    // doesn't know yet.
    await offline(async () => chat.get('togglePinMessage', await chat.send('zwei')));
    await chat.drain();
    expect(chat.onServer()).toMatchObject([{ is_pinned: true }, { is_pinned: true }]);
  });
});

describe('reactions', () => {
  it('cancel each other out offline, and stay removable', async () => {
    const id = await chat.send('eins');
    await chat.get('addReaction', id, '👍');
    // Every step runs in its own offline phase, so each entry has to find its opposite in the
    // stored queue. Adding and removing 🔥 leaves nothing, and removing and re-adding 👍 leaves the
    // reaction that is already on the server.
    await offline(() => chat.get('addReaction', id, '🔥'));
    await offline(() => chat.get('removeReaction', id, '🔥'));
    await offline(() => chat.get('removeReaction', id, '👍'));
    await offline(() => chat.get('addReaction', id, '👍'));
    expect(await chat.queued()).toBe(0);
    await chat.get('removeReaction', id, '👍');
    expect(serverReactions()).toEqual([]);
  });

  it("are removed by the server's id when the removal comes during the replay", async () => {
    const id = await chat.send('eins');
    await offline(() => chat.get('addReaction', id, '👍'));
    const reaction = holdResponse(REACT);
    const draining = chat.drain();
    await reaction.arrived();
    // The server has created the reaction, but its id comes with the response that is still held.
    // The removal has to wait for that id, since the one given locally means nothing to the
    // server.
    await chat.get('removeReaction', id, '👍');
    reaction.release();
    await draining;
    expect(serverReactions()).toEqual([]);
  });

  it('end as last chosen when they change faster than the server responds', async () => {
    const id = await chat.send('eins');
    const reaction = holdResponse(REACT);
    const change = (verb: 'addReaction' | 'removeReaction') => chat.get(verb, id, '👍');
    // Started together without awaiting, so the later changes come before the first has its
    // response. Add, remove, add must end with exactly one reaction.
    const changes = [change('addReaction'), change('removeReaction'), change('addReaction')];
    await reaction.arrived();
    reaction.release();
    await Promise.all(changes);
    expect(serverReactions()).toHaveLength(1);
  });

  it.each([
    ['stand once after a lost response', { after: 'cut' }, 1],
    ['vanish when refused', { answer: { status: 403 } }, 0],
  ] as const)('%s', async (_, fault, count) => {
    const id = await chat.send('eins');
    await offline(() => chat.get('addReaction', id, '👍'));
    chat.app.server.faults.next(REACT, fault);
    await chat.drain();
    // The second drain would reveal an entry that survived the first and is sent twice, or one
    // that is tried again after its refusal.
    await chat.drain();
    // Comparing ids checks that the window has exchanged its provisional reaction for the server's
    // row. After the 403 the list is empty, so the window must show none.
    const expected = serverReactions().map((row) => ({ id: row.id }));
    expect(expected).toHaveLength(count);
    await eventually(async () =>
      expect(await chat.shown()).toMatchObject([{ _reactions: expected }]),
    );
  });
});

describe('the end of a session', () => {
  // Returns with the fault still active, so the message stays queued through the end of the
  // session until the caller lifts it.
  const queueOne = async () => {
    const lift = chat.app.server.faults.always(SEND, { before: 'cut' });
    await chat.send('eins');
    await chat.drain();
    return lift;
  };

  it('counts what is unsent, and a sign-out discards it', async () => {
    const lift = await queueOne();
    const { flushPendingWork } = await import('../../../session/pending-work');
    expect((await flushPendingWork()).bySource.chat).toBe(1);
    // The user leaves on purpose here, so unsent messages go too. The fault is lifted afterwards,
    // which rules out that the message was sent before the sign-out.
    await chat.app.signOut();
    lift();
    await chat.app.signIn('trainer');
    await chat.drain();
    expect([await chat.queued(), contents()]).toEqual([0, []]);
  });

  it('waits for a message under way, and counts one without a response', async () => {
    const { arrived, release } = holdResponse(SEND);
    void chat.ask('sendMessage', chat.id, 'eins');
    await arrived();
    const { flushPendingWork } = await import('../../../session/pending-work');
    // This call returns while the response is still held, so the message counts as unsent. After
    // release() the next one waits until it is settled and finds 0.
    expect((await flushPendingWork(20)).bySource.chat).toBe(1);
    release();
    expect((await flushPendingWork()).bySource.chat).toBe(0);
  });

  it('keeps it for the same account when the server ends the session', async () => {
    const lift = await queueOne();
    // Unlike a sign-out, this end isn't the user's choice, so the message must be there when the
    // same account signs in again. It then leaves without a drain.
    await (await import('../../../session/sign-out')).handleAuthenticationFailure();
    lift();
    await chat.app.signIn('trainer');
    await eventually(() => expect(contents()).toEqual(['eins']));
  });

  it('leaves it where it is when a full disk has no room to put it aside', async () => {
    const lift = await queueOne();
    const { sdkStorage } = await import('../../persistence/sdk-storage');
    // Makes putting the rows aside fail as a full disk would. The teardown must then leave the
    // queue alone, because clearing it would destroy the sole copy.
    const full = vi.spyOn(sdkStorage, 'keepRowsFor').mockImplementation(() => {
      throw new Error('database or disk is full');
    });
    await (await import('../../../session/sign-out')).handleAuthenticationFailure();
    full.mockRestore();
    lift();
    await chat.app.signIn('trainer');
    await eventually(() => expect(contents()).toEqual(['eins']));
  });

  it('shows what it has kept also when the server then refuses it', async () => {
    const lift = await queueOne();
    await (await import('../../../session/sign-out')).handleAuthenticationFailure();
    lift();
    // The message was kept from the earlier session and is refused in the new one. It must appear
    // as failed and not vanish unseen.
    chat.app.server.faults.always(SEND, { answer: { status: 403 } });
    await chat.app.signIn('trainer');
    await eventually(async () =>
      expect(await chat.shown()).toMatchObject([{ content: 'eins', status: 'failed' }]),
    );
  });

  it("never sends it in another person's name, even without a teardown", async () => {
    const lift = await queueOne();
    // Logs out at the service directly, past the teardown that would clear or put aside the queue.
    // The message is therefore still there when another account signs in.
    await (await import('../../sdk/auth/sdk-auth-service')).sdkAuthService.logout();
    await chat.restart();
    lift();
    chat.app.server.journal.clear();
    await chat.app.signIn('owner');
    await chat.drain();
    // Both are needed: an empty queue alone could also mean that the message had been sent as the
    // owner.
    expect([await chat.queued(), chat.app.server.journal.of(SEND)]).toEqual([0, []]);
  });

  it('queues nothing for a request that outlives it', async () => {
    const held = holdResponse(SEND);
    const sending = chat.ask('sendMessage', chat.id, 'eins');
    await held.arrived();
    await chat.app.signOut();
    // The response comes after the account is gone. The request must end with an error and not
    // store its message for whoever signs in next.
    held.release();
    expect((await sending).error).toBe('Identity changed');
    expect(await chat.queued()).toBeNull();
  });
});
