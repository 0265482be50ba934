/*
 * Reuses compiled single-row SELECTs, kept in a map whose insertion order doubles as the order of
 * use: a read builds its SQL from the table and the tombstone flag, finds or prepares that
 * statement, moves it to the end and runs it with the id.
 */
import type Database from 'better-sqlite3-multiple-ciphers';
import type { StoreDatabase } from './connection';
import { quoteTable } from './layout';

type PointRead = Database.Statement<[string], string>;

/** Prepared reads of one row by its key, the least recently used dropped first. */
export class PointReads {
  readonly #statements = new Map<string, PointRead>();

  constructor(
    private readonly db: StoreDatabase,
    private readonly limit = 64,
  ) {}

  get size(): number {
    return this.#statements.size;
  }

  /** Answers the stored text of the row, or undefined. */
  read(table: string, id: string, includeSoftDeleted: boolean): string | undefined {
    return this.#statement(table, includeSoftDeleted).get(id);
  }

  #statement(table: string, includeSoftDeleted: boolean): PointRead {
    const sql = `SELECT data FROM ${quoteTable(table)} WHERE id = ?${
      includeSoftDeleted ? '' : ' AND deleted_at IS NULL'
    }`;
    const known = this.#statements.get(sql);
    const statement = known ?? this.db.prepare<[string], string>(sql).pluck();
    // Setting a key that is already present keeps its old place, so without this delete a busy
    // statement would be evicted as the oldest.
    this.#statements.delete(sql);
    this.#statements.set(sql, statement);
    if (this.#statements.size > this.limit) {
      const [oldest] = this.#statements.keys();
      if (oldest !== undefined) this.#statements.delete(oldest);
    }
    return statement;
  }
}
