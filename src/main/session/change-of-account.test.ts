import { randomUUID } from 'node:crypto';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

const PUSH = 'POST /api/v1/sync/batch';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
});
afterAll(() => app.release());

async function signInByCode(): Promise<void> {
  const { email } = app.server.account('owner');
  app.server.codes.send(email);
  await app.ask('sync:verifyMagicLink', email, app.server.codes.sentTo(email));
  await app.ask('auth:completeLogin');
}

async function restartWithoutSession(): Promise<void> {
  const { removeSessionSecrets } = await import('../services/sdk/auth/session-secrets');
  await removeSessionSecrets();
  app = await runMain(app);
}

async function loseSession(): Promise<void> {
  app.server.sessions.endAllOf(app.server.account('trainer').userId);
  await app.ask('auth:refreshToken');
  await vi.waitFor(() => expect(app.windowsOf('window')).toEqual([]), 10_000);
}

const signInByPassword = () => app.signIn('owner');

it.each([
  ['signs out', () => app.signOut(), signInByPassword],
  ['is signed out by the server', loseSession, signInByCode],
  ['is not restored at the start', restartWithoutSession, signInByPassword],
  ['is not restored, and a typed code follows', restartWithoutSession, signInByCode],
  ['is still signed in', async () => {}, signInByPassword],
])('leaves nothing to the next account when one %s', async (_how, leave, come) => {
  const former = await app.signIn('trainer');
  const [care] = app.server.database.find(
    'client_trainer_assignments',
    ({ trainer_id }) => trainer_id === app.server.account('trainer').userId,
  );
  const note = { id: randomUUID(), client_contract_id: care?.client_contract_id, content: 'Mine' };
  const releasePush = app.server.faults.always(PUSH, { answer: { status: 503 } });
  expect(await app.ask('clientNotes:create', note)).toMatchObject({ success: true });
  const revert = { table: 'client_notes', entityId: note.id, beforeState: note };
  expect(await app.ask('mutations:recordForUndo', revert)).toEqual({ success: true });
  app.desktop.pageStorage.cleared = 0;

  await leave();
  await come();
  releasePush();

  expect(await app.shown('window')).not.toBe(former);
  expect(app.desktop.windows.all()).toHaveLength(1);
  expect(app.desktop.pageStorage.cleared).toBe(1);
  expect(await app.ask('clientNotes:get', note.id)).toMatchObject({ data: null });
  expect(await app.ask('mutations:getQueueCount')).toMatchObject({ data: { total: 0 } });
  expect(await app.ask('mutations:undo')).toEqual({ success: false, error: 'Nothing to undo' });
  await app.signOut();
  expect(app.server.database.get('client_notes', note.id)).toBeFalsy();
});
