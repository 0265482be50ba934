import { existsSync } from 'node:fs';
import { open, rename, rm } from 'node:fs/promises';
import { heavyTurn } from '@main/services/heavy-turn';
import { slices } from '@shared/core/slices';
import { tableNames } from '@shared/sdk/generated/tables';
import type { StoreDatabase } from '../store/connection';
import { createBookkeepingTables, ensureCatalogueTables } from '../store/layout';
import { deriveFileKey } from './derive-file-key';
import type { MirrorDatabase, Successor } from './mirror-database';
import { openConnection } from './open-connection';

/** Creating them takes a millisecond each, with their indexes. */
const TABLES_PER_TURN = 8;

const successorPath = (path: string): string => `${path}-next`;

/** Also for what a crash has left beside the file at `path`. */
export async function removeSuccessor(path: string): Promise<void> {
  for (const suffix of ['', '-wal', '-shm']) {
    await rm(`${successorPath(path)}${suffix}`, { force: true });
  }
}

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
