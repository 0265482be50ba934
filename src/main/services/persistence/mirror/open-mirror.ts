/*
 * Opens the mirror's file and ties its connection to a log and to a way of making its successor.
 * The secret is fetched and checked first, leftovers of a successor are removed, and the file's
 * own key is derived before the adoption step opens and verifies the database. The passphrase
 * travels on beside the connection, because a derived key contains the salt of one particular
 * file.
 */
import { join } from 'node:path';
import { openAdoptedDatabase } from '../secrets/adopted-database';
import { integrityCheck } from '../secrets/database-key';
import type { StoreDatabase } from '../store/connection';
import { SDK_DB_FILE_NAME } from '../store/layout';
import { deriveFileKey } from './derive-file-key';
import { getOrCreateEncryptionKey } from './encryption-key';
import type { MirrorDatabase } from './mirror-database';
import { assertDatabaseKey, openConnection } from './open-connection';
import { prepareSuccessor, removeSuccessor, successorInMemory } from './successor';
import { WriteAheadLog } from './write-ahead-log';

function closeQuietly(db: StoreDatabase): void {
  try {
    db.close();
  } catch {
    // It is being discarded because it is unusable.
  }
}

export async function openMirrorDatabase(userDataPath: string): Promise<MirrorDatabase> {
  const key = await getOrCreateEncryptionKey(userDataPath);
  // Before any file is touched: an adopted copy that doesn't open is taken for broken and deleted.
  assertDatabaseKey(key);
  const dbPath = join(userDataPath, SDK_DB_FILE_NAME);
  await removeSuccessor(dbPath);
  // Derived ahead, off the main loop: `open` below is synchronous and would otherwise block while
  // the engine did it.
  const fileKey = await deriveFileKey(dbPath, key);
  const db = await openAdoptedDatabase({
    userDataDir: userDataPath,
    dbFileName: SDK_DB_FILE_NAME,
    open: () => openConnection(dbPath, fileKey),
    verify: integrityCheck,
    close: closeQuietly,
  });
  return withLog(db, key);
}

/**
 * Calls itself through `openAt`, so a successor that has been installed can be replaced in its
 * turn.
 */
function withLog(db: StoreDatabase, key: string): MirrorDatabase {
  const openAt = (path: string, fileKey: string) => withLog(openConnection(path, fileKey), key);
  return {
    db,
    log: new WriteAheadLog(db, key),
    // `db.name` is the path that the connection was opened with; both kinds of successor end up
    // there.
    prepareSuccessor: async (place) =>
      place === 'disk'
        ? prepareSuccessor(db.name, key, openAt)
        : successorInMemory(db.name, () => openAt(db.name, key)),
  };
}
