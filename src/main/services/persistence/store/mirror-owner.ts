import type Database from 'better-sqlite3-multiple-ciphers';
import type { StoreDatabase } from './connection';
import { isMissingTable } from './engine-errors';
import { createOwnerTable, hasTable } from './layout';

const RIGHTS_TABLE = '_mirror_rights';

/** The stamp that says whose data the mirror holds. Every admitted query checks it. */
export class MirrorOwner {
  #read: Database.Statement<[], string> | null = null;
  /** The last one, since every check of a long computation compares it. */
  #known: string | null = null;

  constructor(private readonly db: StoreDatabase) {}

  get(): string | null {
    if (this.#known !== null) return this.#known;
    try {
      this.#read ??= this.db
        .prepare<[], string>('SELECT user_id FROM _mirror_owner WHERE id = 0')
        .pluck();
      this.#known = this.#read.get() ?? null;
      return this.#known;
    } catch (error) {
      if (isMissingTable(error)) return null;
      throw error;
    }
  }

  /** For when the mirror has been wiped. */
  forget(): void {
    this.#known = null;
  }

  set(userId: string): void {
    this.forget();
    createOwnerTable(this.db);
    this.db.prepare('INSERT OR REPLACE INTO _mirror_owner (id, user_id) VALUES (0, ?)').run(userId);
  }

  /** The rights under which the rows were fetched; null while nobody has noted any. */
  rights(): string | null {
    if (!hasTable(this.db, RIGHTS_TABLE)) return null;
    const select = this.db.prepare<[], string>(`SELECT rights FROM ${RIGHTS_TABLE}`);
    return select.pluck().get() ?? null;
  }

  /** They go with the rows when the mirror is wiped. */
  setRights(rights: string): void {
    if (rights === this.rights()) return;
    this.db.exec(`CREATE TABLE IF NOT EXISTS ${RIGHTS_TABLE} (
      id INTEGER PRIMARY KEY CHECK (id = 0), rights TEXT NOT NULL)`);
    this.db.prepare(`REPLACE INTO ${RIGHTS_TABLE} VALUES (0, ?)`).run(rights);
  }
}
