/*
 * Starts a writing session in a child process, kills it at a random moment and checks that the
 * next start finds consistent data. The session program is bundled once, and all runs share one
 * user-data folder, so each start also inherits what earlier runs left behind.
 */
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, readdirSync, rmSync, symlinkSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { type CapturedLog, captureLog } from '@main/testing/captured-log';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { build } from 'vite';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { aliases, flavorDefine } from '../../../../scripts/bundles';
import type { SdkStorageService } from './sdk-storage';
import { startIn } from './testing/restless-session';

/** A few kills catch the obvious bugs; `QUORVANDEL_CRASH_RUNS=1000` looks for the rare ones. */
const RUNS = Number(process.env.QUORVANDEL_CRASH_RUNS ?? 6);

let workshop: string;
let log: CapturedLog;

beforeAll(async () => {
  log = captureLog();
  workshop = temporaryFolder();
  // Node looks for packages in the folders above a module, and the bundle runs from the temporary
  // folder.
  symlinkSync(resolve('node_modules'), join(workshop, 'node_modules'));
  await build({
    configFile: false,
    logLevel: 'error',
    define: flavorDefine,
    resolve: { alias: aliases },
    build: {
      ssr: join(import.meta.dirname, 'testing/restless-program.ts'),
      outDir: join(workshop, 'program'),
      rollupOptions: { output: { entryFileNames: 'session.mjs' } },
    },
  });
});

afterAll(() => {
  log.release();
});

async function killedSession(folder: string, afterMs: number): Promise<void> {
  const session: ChildProcess = fork(join(workshop, 'program/session.mjs'), [folder], {
    stdio: ['ignore', 'ignore', 'pipe', 'ipc'],
  });
  let failure = '';
  session.stderr?.on('data', (text) => {
    failure += text;
  });
  // Listening begins before the waits below; an exit during them would otherwise go unnoticed and
  // the last await would hang.
  const ended = once(session, 'exit');
  // The random delay counts from the child's first message, so its startup time doesn't use it up.
  await once(session, 'message');
  await wait(afterMs);
  session.kill('SIGKILL');
  const [, signal] = await ended;
  // A session that ended by itself has no signal and fails here, with its error output as the
  // message.
  expect(signal, failure).toBe('SIGKILL');
}

/** What a restart must find, wherever the last session ended. */
function expectWhole(storage: SdkStorageService): void {
  expect(storage.connection?.pragma('integrity_check', { simple: true })).toBe('ok');
  const owner = storage.getMirrorOwner();
  const notes = storage.getRows('client_notes', true, true);
  const queue = storage.getRawRowById('_pending_changes', 'client_notes');
  // Two different batches among the notes would mean that a write was applied halfway.
  expect(new Set(notes.map(({ batch }) => batch)).size).toBeLessThanOrEqual(1);
  // Notes and queue entry must come from the same write; with neither present, both sides are
  // undefined and match.
  expect(queue?.batch).toBe(notes[0]?.batch);
  for (const row of [...notes, ...storage.getRows('tasks', true, true)]) {
    expect(row.owner).toBe(owner);
  }
  if (storage.hasTable('_kept_outbox')) {
    const kept = storage.rawSelect("SELECT owner, json_extract(data, '$.owner') FROM _kept_outbox");
    for (const [keptFor, writtenBy] of kept) expect(keptFor).toBe(writtenBy);
  }
}

it(
  `finds a whole database of one account after each of ${RUNS} sudden ends`,
  async () => {
    const folder = join(workshop, 'user-data');
    mkdirSync(folder);
    for (let run = 0; run < RUNS; run += 1) {
      await killedSession(folder, Math.random() * 250);
      const storage = await startIn(folder);
      expectWhole(storage);
      storage.close();
      // The folder is reused, so files with this mark would pile up over many runs.
      for (const name of readdirSync(folder)) {
        if (name.includes('.unreadable-')) rmSync(join(folder, name));
      }
    }
  },
  30_000 + RUNS * 2_000,
);
