import { randomUUID } from 'node:crypto';
import { closeSync, openSync, readdirSync, writeSync } from 'node:fs';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { asRecord } from '@shared/core/guards';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

const PUSH = 'POST /api/v1/sync/batch';
const RESET = [1, 0] as const;

let app: RunningMain;
beforeAll(async () => {
  app = await runMain();
}, 60_000);
afterAll(() => app.release());

/** Overwrites the first page of a table in the file that is in use. */
async function damage(table: string): Promise<void> {
  const { connection } = (await import('./services/persistence/sdk-storage')).sdkStorage;
  if (!connection) throw new Error('The mirror is closed');
  connection.pragma('wal_checkpoint(TRUNCATE)');
  const page = connection
    .prepare<[string], number>('SELECT rootpage FROM sqlite_master WHERE name = ?')
    .pluck()
    .get(table);
  const size = Number(connection.pragma('page_size', { simple: true }));
  const file = openSync(connection.name, 'r+');
  writeSync(file, Buffer.alloc(size, 7), 0, size, (Number(page) - 1) * size);
  closeSync(file);
  connection.pragma('shrink_memory');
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
  const release = server.faults.always(PUSH, { answer: { status: 503 } });
  const note = { id, client_contract_id: care?.client_contract_id, content: 'Unterwegs notiert' };
  expect(await ask('clientNotes:create', note)).toMatchObject({ success: true });

  await damage('client_notes');
  desktop.dialogs.answers.push(...RESET);
  expect(await ask('clientNotes:getPage', {})).toMatchObject({ success: false });
  await app.shown('sign-in');
  await vi.waitFor(() => expect(app.windowsOf('window')).toEqual([]));
  expect(readdirSync(desktop.app.userData)).toContainEqual(
    expect.stringContaining('quorvandel.db.unreadable-'),
  );

  release();
  await app.signIn('trainer');
  await vi.waitFor(() => expect(server.database.get('client_notes', id)).toBeDefined(), 10_000);
  const page = asRecord(await ask('clientNotes:getPage', {}));
  expect(asRecord(page.data).items).toContainEqual(expect.objectContaining({ id }));
}, 60_000);
