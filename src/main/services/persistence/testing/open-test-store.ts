import Database from 'better-sqlite3-multiple-ciphers';
import { registerSqlFunctions } from '../mirror/sql-functions';
import { SdkStorageService } from '../sdk-storage';

/** Creating every table takes several times as long as loading a copy of them. */
let emptyMirror: Buffer | undefined;

/** An open store in memory, the same as on disk but for the encryption. */
export async function openTestStore(): Promise<SdkStorageService> {
  const storage = new SdkStorageService(async () => {
    const db = new Database(emptyMirror ?? ':memory:');
    registerSqlFunctions(db);
    db.pragma('foreign_keys = ON');
    return { db };
  });
  await storage.initialize();
  emptyMirror ??= storage.connection?.serialize();
  return storage;
}
