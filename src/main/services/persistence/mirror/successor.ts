import { existsSync } from 'node:fs';
import { open, rename, rm } from 'node:fs/promises';
import { heavyTurn } from '@main/services/heavy-turn';
import { slices } from '@shared/core/slices';
import { tableNames } from '@shared/sdk/schema/tables';
import Database from 'better-sqlite3-multiple-ciphers';
import type { StoreDatabase } from '../store/connection';
import { createBookkeepingTables, ensureCatalogueTables } from '../store/layout';
import { copySurvivors } from '../store/wipe';
import { deriveFileKey } from './derive-file-key';
import type { MirrorDatabase, Successor } from './mirror-database';
import { openConnection } from './open-connection';

/** Creating them takes a millisecond each, with their indexes. */
const TABLES_PER_TURN = 8;

const successorPath = (path: string): string => `${path}-next`;

async function removeDatabase(path: string): Promise<void> {
  for (const suffix of ['', '-wal', '-shm']) await rm(`${path}${suffix}`, { force: true });
}

/** Also for what a crash has left beside the file at `path`. */
export const removeSuccessor = (path: string): Promise<void> => removeDatabase(successorPath(path));

async function flushToDisk(path: string): Promise<void> {
  const file = await open(path, 'r+');
  try {
    await file.sync();
  } finally {
    await file.close();
  }
}

async function createTables(db: StoreDatabase): Promise<void> {
  createBookkeepingTables(db);
  for (const tables of slices(tableNames, TABLES_PER_TURN)) {
    await heavyTurn();
    ensureCatalogueTables(db, tables);
  }
}

/** An empty mirror for the file at `path`, which is deleted to make room for it. */
export function successorInMemory(path: string, openAgain: () => MirrorDatabase): Successor {
  const db = new Database(':memory:');
  createBookkeepingTables(db);
  return {
    db,
    discard: async () => void db.close(),
    async install() {
      await removeDatabase(path);
      const next = openAgain();
      copySurvivors(db, next.db);
      db.close();
      return next;
    },
  };
}

/** Prepares an empty mirror for the file at `path`, encrypted with the same passphrase. */
export async function prepareSuccessor(
  path: string,
  passphrase: string,
  openAt: (path: string, fileKey: string) => MirrorDatabase,
): Promise<Successor> {
  const ownPath = successorPath(path);
  const fileKey = await deriveFileKey(ownPath, passphrase);
  const db = openConnection(ownPath, fileKey);
  const discard = async () => {
    db.close();
    await removeSuccessor(path);
  };
  try {
    // Until it is installed nobody needs it after a crash, so no step waits for the disk.
    db.pragma('journal_mode = OFF');
    db.pragma('synchronous = OFF');
    await createTables(db);
  } catch (error) {
    await discard();
    throw error;
  }
  return {
    db,
    discard,
    async install() {
      // The engine would apply the old log to the new file.
      if (existsSync(`${path}-wal`)) throw new Error('The database is still open elsewhere');
      db.close();
      await flushToDisk(ownPath);
      await rename(ownPath, path);
      return openAt(path, fileKey);
    },
  };
}
