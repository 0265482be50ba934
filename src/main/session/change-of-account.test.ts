/*
 * Runs the whole main process against a test server and checks what one account leaves behind when
 * another signs in. The first account puts work everywhere, its session ends in one of several
 * ways, and the next account arrives; then the local data and the requests the server received are
 * searched for that work. Further tests bring the first account back to its queues, or change a
 * role between two sessions. All share one running app, which a restart replaces, so the helpers
 * read `app` anew on each call.
 */
import { type RunningMain, runMain } from '@main/testing/running-main';
import { asRecord } from '@shared/core/guards';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { KEPT_OUTBOX_TABLE } from '../services/persistence/store/kept-outbox';
import { STUDIO_DRAFTS } from '../services/persistence/store/queue-tables';
import { pendingWork, workEverywhere } from './testing/work-everywhere';

let app: RunningMain;

beforeAll(async () => {
  vi.stubGlobal('__AI_SURFACES__', ['mcp', 'chat']);
  app = await runMain();
});
afterAll(() => app.release());
beforeEach(() => app.server.faults.clear());

/** With nothing left of what an earlier test has kept for the account. */
async function signInAfresh() {
  // A sign-out by choice discards kept work, so the second sign-in starts without any.
  await app.signIn('trainer');
  await app.signOut();
  return app.signIn('trainer');
}

async function signInByCode(): Promise<void> {
  const { email } = app.server.account('owner');
  app.server.codes.send(email);
  await app.ask('sync:verifyMagicLink', email, app.server.codes.sentTo(email));
  await app.ask('auth:completeLogin');
}

async function restartWithoutSession(): Promise<void> {
  // The secrets go while the old run is still up, so the next start finds no session although
  // nobody has signed out.
  const { removeSessionSecrets } = await import('../services/sdk/auth/session-secrets');
  await removeSessionSecrets();
  app = await runMain(app);
}

async function loseSession(): Promise<void> {
  app.server.sessions.endAllOf(app.server.account('trainer').userId);
  // The refresh lets the app find out that the server has ended its sessions; its main windows
  // then close.
  await app.ask('auth:refreshToken');
  await vi.waitFor(() => expect(app.windowsOf('window')).toEqual([]), 10_000);
}

const signInByPassword = () => app.signIn('owner');

// The last column names the tables that may still hold the former account's work. Signing out by
// choice leaves none, while the other ways keep it in the outbox table.
it.each([
  ['signs out', () => app.signOut(), signInByPassword, []],
  ['is signed out by the server', loseSession, signInByCode, [KEPT_OUTBOX_TABLE]],
  ['is not restored at the start', restartWithoutSession, signInByPassword, [KEPT_OUTBOX_TABLE]],
  ['is not restored, and a code follows', restartWithoutSession, signInByCode, [KEPT_OUTBOX_TABLE]],
  ['is still signed in', async () => {}, signInByPassword, [KEPT_OUTBOX_TABLE]],
])('leaves nothing to the next account when one %s', async (_how, leave, come, kept) => {
  const former = await signInAfresh();
  const work = await workEverywhere(app);
  // Reset after `signInAfresh`, whose own sign-out would otherwise count below.
  app.desktop.pageStorage.cleared = 0;

  await leave();
  await come();
  // Drops the requests the former account made itself, so the search at the end covers only what
  // was sent after the change.
  app.server.journal.clear();
  app.server.faults.clear();

  expect(await app.shown('window')).not.toBe(former);
  expect(app.desktop.windows.all()).toHaveLength(1);
  expect(app.desktop.pageStorage.cleared).toBe(1);
  // Work that was kept would be restored when the first sync ends, for which this waits.
  expect(await app.ask('sync:now')).toMatchObject({ success: true });
  await expect.poll(() => work.remains(app)).toEqual(kept);
  expect(await pendingWork(app)).toMatchObject({ total: 0 });
  expect(await app.ask('mutations:undo')).toEqual({ success: false, error: 'Nothing to undo' });
  await app.ask('auth:prepareLogout');
  // The sign-out comes before the search, so that anything it sends is searched too.
  await app.signOut();
  expect(app.server.journal.requests.filter(({ body }) => body.includes(work.mark))).toEqual([]);
});

it.each([
  ['is signed out by the server', loseSession],
  ['is not restored at the start', restartWithoutSession],
])('gives every queue its work back after a colleague, when one %s', async (_how, leave) => {
  await signInAfresh();
  const work = await workEverywhere(app);
  const before = await pendingWork(app);
  await leave();
  await app.signIn('owner');
  // The colleague signs out by choice, which must not discard what is kept for the trainer.
  await app.signOut();
  await app.signIn('trainer');
  await expect.poll(() => pendingWork(app)).toEqual(before);
  expect(await work.remains(app)).toContain(STUDIO_DRAFTS);
});

it('shows whoever got another role between two sessions what that one may see', async () => {
  const { server } = app;
  const { userId } = server.account('manager');
  // The whole row is held, so each round can write it back with just the role replaced.
  const [held] = server.database.find('user_company_roles', (row) => row.user_id === userId);
  const contracts = async () =>
    asRecord(asRecord(await app.ask('clientContracts:getPage', {})).data).total;
  await app.signIn('manager');
  const all = await contracts();
  expect(all).toBeGreaterThan(0);
  // Going down to `trainer` must hide rows the manager has already loaded, and going back up must
  // show all of them again.
  for (const [role, visible] of [
    ['trainer', 0],
    ['manager', all],
  ]) {
    await restartWithoutSession();
    server.database.write('user_company_roles', { ...held, role });
    await app.signIn('manager');
    expect(await contracts()).toBe(visible);
  }
});
