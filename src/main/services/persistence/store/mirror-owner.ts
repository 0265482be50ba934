import type Database from 'better-sqlite3-multiple-ciphers';
import type { StoreDatabase } from './connection';
import { isMissingTable } from './engine-errors';
import { createOwnerTable } from './layout';

/** The stamp that says whose data the mirror holds. Every admitted query checks it. */
export class MirrorOwner {
  #read: Database.Statement<[], string> | null = null;

  constructor(private readonly db: StoreDatabase) {}

  get(): string | null {
    try {
      this.#read ??= this.db
        .prepare<[], string>('SELECT user_id FROM _mirror_owner WHERE id = 0')
        .pluck();
      return this.#read.get() ?? null;
    } catch (error) {
      if (isMissingTable(error)) return null;
      throw error;
    }
  }

  set(userId: string): void {
    createOwnerTable(this.db);
    this.db.prepare('INSERT OR REPLACE INTO _mirror_owner (id, user_id) VALUES (0, ?)').run(userId);
  }
}
