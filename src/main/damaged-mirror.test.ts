/*
 * Damages pages of the open mirror and checks that a new one takes its place without losing unsent
 * edits. Each test first makes the server refuse changes, so that they wait on this machine, then
 * ruins a page, answers the dialogs and signs in again. Both share one application, and the second
 * relies on the trainer whom the first has left signed in.
 */
import { randomUUID } from 'node:crypto';
import { readdirSync } from 'node:fs';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { asRecord } from '@shared/core/guards';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { damagePage, firstPageOf } from './services/persistence/testing/damage-page';

const PUSH = 'POST /api/v1/sync/batch';
/**
 * Two answers for two message boxes: button 1 in the first, button 0 in the second.
 */
const RESET = [1, 0] as const;

let app: RunningMain;
beforeAll(async () => {
  app = await runMain();
}, 60_000);
afterAll(() => app.release());

/** Overwrites the first page of a table in the file that is in use. */
async function damage(table: string): Promise<void> {
  // Takes the connection the application itself is using, so the damage meets an open database and
  // not a file at rest.
  const { connection } = (await import('./services/persistence/sdk-storage')).sdkStorage;
  if (!connection) throw new Error('The mirror is closed');
  await vi.waitFor(() => damagePage(connection, firstPageOf(connection, table)));
}

it('offers a new mirror when a page of the open one is damaged, and loses no edit', async () => {
  await app.signIn('trainer');
  const { server, desktop, ask } = app;
  const trainer = server.account('trainer').userId;
  const [care] = server.database.find(
    'client_trainer_assignments',
    (row) => row.trainer_id === trainer,
  );
  const id = randomUUID();
  // While this answer stands the note can't reach the server and exists on this machine alone.
  const release = server.faults.always(PUSH, { answer: { status: 503 } });
  const note = { id, client_contract_id: care?.client_contract_id, content: 'Unterwegs notiert' };
  expect(await ask('clientNotes:create', note)).toMatchObject({ success: true });

  await damage('client_notes');
  // The answers have to lie ready before the next read, because that read is what finds the
  // damage.
  desktop.dialogs.answers.push(...RESET);
  expect(await ask('clientNotes:getPage', {})).toMatchObject({ success: false });
  expect(desktop.dialogs.messages[1]?.detail).toMatch(/bleiben erhalten.* gesendet/);
  await app.shown('sign-in');
  await vi.waitFor(() => expect(app.windowsOf('window')).toEqual([]));
  // The old file stays under a second name, with the edits that were never sent.
  expect(readdirSync(desktop.app.userData)).toContainEqual(
    expect.stringContaining('quorvandel.db.unreadable-'),
  );

  release();
  await app.signIn('trainer');
  // The note was made in the old mirror, so its arrival shows that it was carried over to the new
  // one and sent from there.
  await vi.waitFor(() => expect(server.database.get('client_notes', id)).toBeDefined(), 10_000);
  const page = asRecord(await ask('clientNotes:getPage', {}));
  expect(asRecord(page.data).items).toContainEqual(expect.objectContaining({ id }));
}, 60_000);

it('replaces a mirror whose queue is damaged as well, and keeps what can still be read', async () => {
  const { desktop, ask, server } = app;
  const [contract] = server.database.find('client_contracts');
  const override_date = '2031-05-05';
  const skip = {
    id: randomUUID(),
    feature: 'workout',
    mode: 'skip',
    override_date,
    client_contract_id: contract?.id,
  };
  // A function, so that each call makes a note with an id of its own.
  const note = () => ({ id: randomUUID(), client_contract_id: contract?.id, content: 'Notiz' });
  server.faults.always(PUSH, { answer: { status: 503 } });
  server.faults.always('POST /api/v2/:ns/day-overrides', { before: 'cut' });
  expect(await ask('day-overrides:upsert', skip)).toMatchObject({ queued: true });
  expect(await ask('clientNotes:create', note())).toMatchObject({ success: true });

  // This time the queue itself is hit, so creating a note fails and sets off the question. It can
  // be asked again in this run because the first replacement succeeded.
  await damage('_pending_changes');
  desktop.dialogs.answers.push(...RESET);
  expect(await ask('clientNotes:create', note())).toMatchObject({ success: false });
  await app.shown('sign-in');
  await vi.waitFor(() => expect(app.windowsOf('window')).toEqual([]));

  server.faults.clear();
  await app.signIn('trainer');
  const stored = () =>
    server.database.find('day_overrides', (row) => row.override_date === override_date);
  // Exactly one: the override has survived the damaged queue and wasn't sent twice as a second
  // row.
  await vi.waitFor(() => expect(stored()).toHaveLength(1), 10_000);
  // The new queue accepts edits again.
  expect(await ask('clientNotes:create', note())).toMatchObject({ success: true });
}, 60_000);
