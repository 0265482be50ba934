/*
 * Runs the whole main process against a test server and follows unsent notes and typed words
 * through every kind of ending tried here: a session revoked by the server, a switch of account, a
 * sign-out and a deleted account. The tests share one `app` and run in order, so the account that
 * one leaves signed in can be where the next begins. Stored page items and log lines carry over as
 * well, which is why several tests clear what they stored or compare only what was added.
 */
import { randomUUID } from 'node:crypto';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { TYPED_WORDS, UNSAVED_WORDS } from '@shared/bridge/members/page-storage';
import { afterAll, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';

const PUSH = 'POST /api/v1/sync/batch';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
});
afterAll(() => app.release());
// Some tests leave a lasting fault in place. Without this the next one would start with a server
// that still refuses every push.
beforeEach(() => app.server.faults.clear());

/**
 * Compares the text as well as the id, so a note whose content was edited later no longer counts.
 */
const isOnServer = (note: string) =>
  app.server.database.get('client_notes', note)?.content === 'Unterwegs notiert';

/**
 * The create succeeds even while the server answers each push with 503. A returned id therefore
 * says nothing about the server; `isOnServer` does.
 */
async function writeNote(): Promise<string> {
  const { server, ask } = app;
  const id = randomUUID();
  const trainer = server.account('trainer').userId;
  const [care] = server.database.find(
    'client_trainer_assignments',
    ({ trainer_id }) => trainer_id === trainer,
  );
  const note = {
    id,
    client_contract_id: care?.client_contract_id,
    content: 'Unterwegs notiert',
  };
  expect(await ask('clientNotes:create', note)).toMatchObject({ success: true });
  return id;
}

/** A note that can't reach the server before it ends the trainer's session. */
async function noteAndLoseSession(): Promise<string> {
  // The order matters. Pushes are refused before the note is written, and the session ends before
  // they are let through again, so no retry can deliver the note in between. The sync afterwards
  // makes a request that runs into the ended session.
  const { server, ask } = app;
  const release = server.faults.always(PUSH, { answer: { status: 503 } });
  const id = await writeNote();
  server.sessions.endAllOf(server.account('trainer').userId);
  release();
  await ask('clientNotes:sync');
  await app.shown('sign-in');
  // The sign-in window being shown does not mean that the old windows are gone, and callers go on
  // to count windows or sign in again.
  await vi.waitFor(() => expect(app.windowsOf('window')).toEqual([]));
  return id;
}

describe('a session that the server has ended', () => {
  it('leads to the sign-in page, which says why, and leaves nothing to read', async () => {
    await app.signIn('trainer');
    await noteAndLoseSession();
    const [signIn, ...others] = app.windowsOf('sign-in');
    expect(others).toEqual([]);
    // The page reports that it is listening, and the reason for the lost session is expected only
    // after that.
    app.desktop.requests.tell('auth:loginReady');
    await vi.waitFor(() =>
      expect(signIn?.page.received('auth:magic-link-error')).toEqual([
        { error: 'AUTH_SESSION_REVOKED', code: 'AUTH_SESSION_REVOKED' },
      ]),
    );
    // Holds for an empty page and for a refused request alike; what counts is that no note comes
    // back.
    expect(await app.ask('clientNotes:getPage', {})).not.toHaveProperty('data.items.0');
  });

  it('raises no error report when a background pass finds it out', async () => {
    await app.signIn('trainer');
    // The log spans the whole run, so only the lines added from here on are compared.
    const before = app.log.lines('error').length;
    app.server.sessions.endAllOf(app.server.account('trainer').userId);
    await app.ask('sync:now');
    await app.shown('sign-in');
    await vi.waitFor(() => expect(app.windowsOf('window')).toEqual([]));
    expect(app.log.lines('error').slice(before)).toEqual([]);
  });

  it('gives the unsent work back to the same account, which sends it', async () => {
    await app.signIn('trainer');
    const note = await noteAndLoseSession();
    await app.signIn('trainer');
    // The sign-in does not wait for the note to be sent, so its arrival is polled for up to five
    // seconds.
    await vi.waitFor(() => expect(isOnServer(note)).toBe(true), 5_000);
    expect(await app.ask('clientNotes:get', note)).toMatchObject({
      data: { content: 'Unterwegs notiert' },
    });
  });

  it.each([
    ['the comments on videos', 'video_review_v2_', '{"outbox":[{}]}'],
    ['what was being typed as the computer went off', TYPED_WORDS, '{"Halb":""}'],
  ])('gives %s back to the pages', async (_, kind, value) => {
    await app.signIn('trainer');
    const account = app.server.account('trainer').userId;
    const unsent = { account, name: `${kind}${account}_clip`, value };
    // The counterpart: stored in the same way, but it holds no unsent work and must be missing
    // from the exact answer below.
    const layout = { account, name: 'layout', value: '{}' };
    for (const item of [unsent, layout]) await app.ask('page-storage:set', item);
    await noteAndLoseSession();
    await app.signIn('trainer');
    const own = { success: true, data: { [unsent.name]: unsent.value } };
    expect(await app.ask('page-storage:get')).toEqual(own);
    // Writing null removes the item. Left in place, it would break later tests that expect an
    // exact set of items.
    await app.ask('page-storage:set', { ...unsent, value: null });
    expect(await app.ask('page-storage:get')).toEqual({ success: true, data: {} });
  });

  // Both endings have to ask the open editors for their words. The second calls the teardown
  // directly, without opening a link.
  it.each([
    ['the server', noteAndLoseSession],
    [
      'a sign-in link for another account',
      async () => (await import('./sign-out')).teardownForAccountSwitch(),
    ],
  ])('offers the user what was being typed as %s ended it', async (_, end) => {
    await app.signIn('trainer');
    const { windows, requests } = app.desktop;
    // The desktop is shared by all tests, so the former handler has to come back even when an
    // expectation fails.
    const { onEvent } = windows;
    onTestFinished(() => {
      windows.onEvent = onEvent;
    });
    // Stands in for an editor that can't save: it answers the request with false and hands over
    // its two drafts by title. The payload goes back unchanged with the answer.
    windows.onEvent = (window, { event, payload }) => {
      if (event === 'editor-save:request')
        void requests.invokeFrom(window, 'editor-save:complete', payload, false, {
          Halb: '',
          Ganz: '',
        });
    };
    await end();
    await app.signIn('trainer');
    // Each draft returns under its title with the prefix for unsaved words in front.
    const data = { [`${UNSAVED_WORDS}Halb`]: '', [`${UNSAVED_WORDS}Ganz`]: '' };
    expect(await app.ask('page-storage:get')).toEqual({ success: true, data });
    const account = app.server.account('trainer').userId;
    for (const name of Object.keys(data))
      await app.ask('page-storage:set', { account, name, value: null });
  });

  it('gives it to nobody else who signs in meanwhile', async () => {
    // Relies on the trainer whom the previous test left signed in.
    const note = await noteAndLoseSession();
    await app.signIn('manager');
    expect(await app.ask('clientNotes:get', note)).toMatchObject({ data: null });
    // Work kept for the trainer is not counted for the manager, who would otherwise be warned
    // about changes of somebody else.
    expect(await app.ask('mutations:getQueueCount')).toMatchObject({ data: { total: 0 } });
    await app.signOut();
    // The manager's sign-out must not send the trainer's note either; it goes out only once its
    // author is back.
    expect(isOnServer(note)).toBe(false);
    await app.signIn('trainer');
    await vi.waitFor(() => expect(isOnServer(note)).toBe(true), 5_000);
  });
});

it('keeps words that could not be saved for their author alone, until they are put away', async () => {
  const account = app.server.account('trainer').userId;
  const words = { account, name: `${UNSAVED_WORDS}Halb`, value: 'Removed' };
  const kept = () => app.ask('page-storage:get');
  // Signs out whoever is there first, so the test does not depend on the account left by the one
  // before.
  const signInAgain = async (role: 'trainer' | 'manager' = 'trainer') => {
    await app.signOut();
    await app.signIn(role);
  };
  const nothing = { success: true, data: {} };
  await signInAgain();
  await app.ask('page-storage:set', words);
  await signInAgain('manager');
  expect(await kept()).toEqual(nothing);
  await signInAgain();
  expect(await kept()).toEqual({ success: true, data: { [words.name]: 'Removed' } });
  // Until this write the words outlast any number of sign-outs; after it they are gone for their
  // author too.
  await app.ask('page-storage:set', { ...words, value: null });
  await signInAgain();
  expect(await kept()).toEqual(nothing);
});

it('keeps the words of a refused change although no window has heard of it yet', async () => {
  await app.signIn('trainer');
  // Refuses the next change to a note for good, unlike a 503, after which the change stays in the
  // queue.
  app.server.mutations.next('client_notes', { code: 'validation_error', message: 'Too long' });
  await writeNote();
  // A refused change leaves the queue, so a total of 0 shows that the server's answer has been
  // dealt with. Signing out earlier could end the session before the refusal came.
  await vi.waitFor(async () =>
    expect(await app.ask('mutations:getQueueCount')).toMatchObject({ data: { total: 0 } }),
  );
  await app.signOut();
  await app.signIn('trainer');
  // The refused note's text becomes part of the item's name, behind the prefix for unsaved words.
  const name = `${UNSAVED_WORDS}Unterwegs notiert`;
  const kept = { success: true, data: { [name]: 'Felix Seidel' } };
  expect(await app.ask('page-storage:get')).toEqual(kept);
  const account = app.server.account('trainer').userId;
  await app.ask('page-storage:set', { account, name, value: null });
});

it('leaves nobody signed in whose sign-in has failed', async () => {
  await app.signOut();
  const { sdkStorage } = await import('../services/persistence/sdk-storage');
  // Fails one call only, so the sign-in at the end of the test works again.
  vi.spyOn(sdkStorage, 'bindOwner').mockImplementationOnce(() => {
    throw new Error('database or disk is full');
  });
  await expect(app.signIn('owner')).rejects.toThrow('disk is full');
  // Starts the process anew from the state of the old one. A session left behind by the failed
  // sign-in would be restored here and open a window. The result replaces `app`, since the later
  // tests and the final release need the running one.
  app = await runMain(app);
  await app.shown('sign-in');
  expect(app.windowsOf('window')).toEqual([]);
  await app.signIn('trainer');
});

describe('a sign-out', () => {
  /** An editor saves a note at the sign-out, after its user was told that nothing is unsent. */
  async function noteAtSignOut(): Promise<string[]> {
    // Returns an array that is still empty. It is filled when the sign-out asks the editors to
    // save, so callers may read it only after `app.signOut()`.
    await app.signOut();
    await app.signIn('trainer');
    expect(await app.ask('auth:prepareLogout')).toMatchObject({ data: { total: 0 } });
    const { windows, requests } = app.desktop;
    const { onEvent } = windows;
    const notes: string[] = [];
    windows.onEvent = async (window, { event, payload }) => {
      if (event !== 'editor-save:request') return;
      // Put back before the first await, so a second request to save can't write a second note.
      windows.onEvent = onEvent;
      notes.push(await writeNote());
      await requests.invokeFrom(window, 'editor-save:complete', payload, true);
    };
    return notes;
  }

  it('sends an edit that a colleague was ahead of', async () => {
    await app.signIn('trainer');
    const { database, faults } = app.server;
    const id = await writeNote();
    await vi.waitFor(() => expect(isOnServer(id)).toBe(true), 5_000);
    // Holds the edit back until the colleague's change is in the database. Both touch the same
    // note but different fields, so the merged row must carry the new content and the new
    // category.
    const release = faults.always(PUSH, { answer: { status: 503 } });
    await app.ask('clientNotes:update', id, { content: 'Im Zug notiert' });
    database.write('client_notes', { id, category: 'Schlaf' });
    release();
    expect(await app.ask('auth:prepareLogout')).toMatchObject({ data: { total: 0 } });
    const merged = { content: 'Im Zug notiert', category: 'Schlaf' };
    expect(database.get('client_notes', id)).toMatchObject(merged);
  });

  it('sends what was written since it was prepared', async () => {
    const notes = await noteAtSignOut();
    // Only one push is refused, so the note arrives only if the sign-out tries again.
    app.server.faults.next(PUSH, { answer: { status: 503 } });
    expect(await app.signOut()).toMatchObject({ success: true });
    // One entry that is true: the editor was asked once, and its note arrived.
    expect(notes.map(isOnServer)).toEqual([true]);
  });

  it('does not begin while it would lose more than its user was told', async () => {
    await noteAtSignOut();
    // With every push failing, the note stays unsent. The user was told 0 but 1 would be lost, so
    // the first sign-out is refused. Preparing again reports 1, and the next sign-out may then go
    // ahead with that loss.
    app.server.faults.always(PUSH, { before: 'cut' });
    expect(await app.signOut()).toMatchObject({ success: false, code: 'EDITOR_SAVE_REFUSED' });
    expect(await app.ask('auth:prepareLogout')).toMatchObject({ data: { total: 1 } });
    expect(await app.signOut()).toMatchObject({ success: true });
  });
});

describe('an account that its user deletes', () => {
  it('leaves nothing behind when the server ends its session before the page does', async () => {
    await app.signOut();
    await app.signIn('owner');
    const owner = app.server.account('owner').userId;
    // Keeps one change waiting, so that there is something which an ordinary end of session would
    // keep for its owner.
    const release = app.server.faults.always(PUSH, { answer: { status: 503 } });
    const [client] = app.server.database.find('profiles', ({ id }) => id !== owner);
    await app.ask('profiles:update', owner, { bio: String(client?.id) });
    expect(await app.ask('mutations:getQueueCount')).toMatchObject({ data: { total: 1 } });
    const words = { account: owner, name: `${UNSAVED_WORDS}Halb`, value: '' };
    await app.ask('page-storage:set', words);
    expect(await app.ask('gdpr:deleteMyAccount')).toMatchObject({ success: true });
    // From here the server is reachable again, and the sync finds that the session is over before
    // any page has signed out.
    release();
    await app.ask('profiles:sync');
    const signIn = await app.shown('sign-in');
    await vi.waitFor(() => expect(app.windowsOf('window')).toEqual([]));
    app.desktop.requests.tellFrom(signIn, 'auth:loginReady');
    // The user asked for this ending, so the sign-in page must not explain it as a lost session.
    expect(signIn.page.received('auth:magic-link-error')).toEqual([]);
    // Storage is read directly, because nobody is signed in any more on whose behalf a page could
    // ask.
    const { sdkStorage } = await import('../services/persistence/sdk-storage');
    expect(sdkStorage.countKeptWorkFor(owner)).toBe(0);
    expect(sdkStorage.pageItems.read(owner)).toEqual({});
  });

  it('stays signed in when the server refuses', async () => {
    await app.signOut();
    await app.signIn('manager');
    // A refused deletion must leave the session and its window alone. The next test goes on with
    // this manager.
    app.server.faults.next('DELETE /api/v2/me', { answer: { status: 409 } });
    expect(await app.ask('deleteAccount')).toEqual({
      success: false,
      error: 'Server error: 409',
    });
    expect(app.windowsOf('window')).toHaveLength(1);
  });

  it('ends quietly, whatever else the server refuses it or fails on the way', async () => {
    // Taken before the deletion, since the messages this window received are checked after it has
    // closed.
    const main = await app.shown('window');
    let answer = () => {};
    const after = new Promise<void>((resolve) => {
      answer = resolve;
    });
    // Holds back the answer to the deletion until `answer()` is called, which leaves time for
    // other requests to fail meanwhile.
    app.server.faults.next('DELETE /api/v2/me', { after });
    // Clearing the pages' storage fails too, and the deletion still has to report success.
    app.desktop.pageStorage.failure = new Error('The pages keep their storage');
    const deleted = app.ask('deleteAccount');
    await app.server.journal.arrived('DELETE /api/v2/me', 2);
    // Repeats the sync until the log shows that a failed authentication was met and skipped. Only
    // then is it certain that the deletion and the lost session overlapped.
    await vi.waitFor(async () => {
      await app.ask('profiles:sync');
      expect(app.log.lines()).toContain('[Auth] Auth failure already being handled, skipping');
    });
    answer();
    expect(await deleted).toEqual({ success: true });
    const signIn = await app.shown('sign-in');
    app.desktop.requests.tellFrom(signIn, 'auth:loginReady');
    expect(signIn.page.received('auth:magic-link-error')).toEqual([]);
    expect(main.page.received('auth:session-expired')).toEqual([]);
    expect(app.desktop.windows.all()).toHaveLength(1);
  });
});
