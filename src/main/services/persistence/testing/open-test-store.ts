import Database from 'better-sqlite3-multiple-ciphers';
import { registerSqlFunctions } from '../mirror/sql-functions';
import { SdkStorageService } from '../sdk-storage';

/** An open store in memory, the same as on disk but for the encryption. */
export async function openTestStore(): Promise<SdkStorageService> {
  const storage = new SdkStorageService(async () => {
    const db = new Database(':memory:');
    registerSqlFunctions(db);
    db.pragma('foreign_keys = ON');
    return { db };
  });
  await storage.initialize();
  return storage;
}
