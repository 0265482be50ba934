/** The outbox's own encrypted file, and its key. */
import { randomBytes } from 'node:crypto';
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { logger } from '../../../logger';
import { desktop } from '../../../platform/current';
import { heavyTurn } from '../../heavy-turn';
import { deriveFileKey } from '../../persistence/mirror/derive-file-key';
import { openConnection } from '../../persistence/mirror/open-connection';
import type { StoreDatabase } from '../../persistence/sdk-storage';
import {
  deletePassword,
  getPassword,
  KEYCHAIN_SERVICE_NAME,
  QUEUE_KEY_ACCOUNT,
  setPassword,
} from '../../persistence/secrets/credential-store';
import {
  accessAfterFailure,
  integrityCheck,
  setAsideUnreadableDatabases,
} from '../../persistence/secrets/database-key';

const QUEUE_FILE = 'chat-offline-queue.db';

const queuePath = (): string => join(desktop().app.userData, QUEUE_FILE);

export function discardQueueFiles(): void {
  for (const suffix of ['', '-wal', '-shm']) rmSync(queuePath() + suffix, { force: true });
}

export const deleteQueueKey = (): Promise<boolean> =>
  deletePassword(KEYCHAIN_SERVICE_NAME, QUEUE_KEY_ACCOUNT);

async function getOrCreateQueueKey(): Promise<string> {
  const stored = await getPassword(KEYCHAIN_SERVICE_NAME, QUEUE_KEY_ACCOUNT);
  if (stored) return stored;
  const key = randomBytes(32).toString('hex');
  // Stored first: a credential store that refuses may still hold the old file's key.
  await setPassword(KEYCHAIN_SERVICE_NAME, QUEUE_KEY_ACCOUNT, key);
  discardQueueFiles();
  logger.info('[OfflineQueue] Created new encryption key; discarded any queue file it cannot open');
  return key;
}

/** The file is small enough to be checked whole. */
function openSound(key: string): StoreDatabase {
  const db = openConnection(queuePath(), key);
  try {
    integrityCheck(db);
    return db;
  } catch (error) {
    db.close();
    throw error;
  }
}

/** A damaged file would refuse every message at every start: a new one takes its place. */
function openOrReplace(key: string): StoreDatabase {
  try {
    return openSound(key);
  } catch (error) {
    if (accessAfterFailure(error) !== 'unreadable') throw error;
    logger.error('[OfflineQueue] The queue file is damaged; it is set aside:', error);
    setAsideUnreadableDatabases(desktop().app.userData, { names: [QUEUE_FILE] });
    return openSound(key);
  }
}

export async function openQueueFile(): Promise<StoreDatabase> {
  const key = await getOrCreateQueueKey();
  const fileKey = await deriveFileKey(queuePath(), key);
  // A sign-in has enough else to do in its turn.
  await heavyTurn();
  try {
    return openSound(fileKey);
  } catch {
    // Meanwhile another account's queue may have created the file, with a salt of its own.
    return openOrReplace(key);
  }
}
