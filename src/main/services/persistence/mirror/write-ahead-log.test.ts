/*
 * Runs the log against a real encrypted file in a temporary folder, because the copying thread
 * opens the same path with a connection of its own. The tests commit blobs of zeros, report the
 * commits to the log, and then look at the engine's page counts or the size of the `-wal` file.
 * Captured warnings tell whether the thread could do its work.
 */
import { mkdtempSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type CapturedLog, captureLog } from '@main/testing/captured-log';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { StoreDatabase } from '../store/connection';
import { openConnection } from './open-connection';
import { WriteAheadLog } from './write-ahead-log';

const LONGEST = 4_000;

let folder: string;
let db: StoreDatabase;
let messages: CapturedLog;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'log-'));
  messages = captureLog();
  db = openConnection(join(folder, 'mirror.db'), 'key');
  db.exec('CREATE TABLE texts (text)');
});
afterEach(() => {
  db.close();
  messages.release();
  rmSync(folder, { recursive: true, maxRetries: 5 });
});

const write = (megabytes: number) =>
  db.prepare('INSERT INTO texts VALUES (zeroblob(?))').run(megabytes * 1_000_000);
/**
 * `NOOP` reports the counts without copying a page, so measuring doesn't help the log along.
 */
const extent = () =>
  db.prepare<[], { log: number; checkpointed: number }>('PRAGMA wal_checkpoint(NOOP)').get() ?? {
    log: 0,
    checkpointed: 0,
  };

it('is checkpointed alongside the writes, and restarts before it grows long', async () => {
  const log = new WriteAheadLog(db, 'key', LONGEST);
  for (let round = 0; round < 12; round += 1) {
    await log.nextTurn();
    // Twelve writes of 5 MB come to some 14,600 pages of 4 KB, so a log that never restarted would
    // pass these 8,000.
    expect(extent().log).toBeLessThan(2 * LONGEST);
    write(5);
    log.committed();
  }
  await vi.waitFor(() => expect(extent().checkpointed).toBe(extent().log));
  log.close();
  expect(messages.lines('warn')).toEqual([]);
});

it('shrinks a long log in steps', async () => {
  const log = new WriteAheadLog(db, 'key');
  const sizes: number[] = [];
  for (const megabytes of [40, 5, 5, 5, 5, 5, 5]) {
    // The small commit restarts the log.
    for (const each of [0, megabytes]) {
      write(each);
      log.committed();
    }
    // The next commit can restart the log only once all of it is copied, so this has to be
    // awaited.
    await log.copyNow();
    sizes.push(statSync(`${db.name}-wal`).size / 1e6);
  }
  log.close();
  const steps = sizes.slice(1).map((size, index) => Number(sizes[index]) - size);
  // One step is 2,000 frames of 4,120 bytes, or 8.24 MB.
  expect(Math.max(...steps)).toBeLessThan(9);
  // The log keeps room for at least 4,000 frames, which is 16.48 MB.
  expect(sizes.at(-1)).toBeLessThan(17);
});

it('is left to SQLite when no thread can checkpoint it', async () => {
  const log = new WriteAheadLog(db, 'another', LONGEST);
  write(20);
  log.committed();
  // The 20 MB exceed `LONGEST`, so this waits for the round that the wrong key ends, and the
  // warning is there afterwards.
  await log.nextTurn();
  expect(messages.lines('warn')).toHaveLength(1);
  write(1);
  expect(extent().checkpointed).toBe(extent().log);
});
