import { forgetOldest } from '@shared/core/forget-oldest';
import type Database from 'better-sqlite3-multiple-ciphers';
import type { StoreDatabase } from './connection';

/** Prepared statements by their text; the least recently used is evicted first. */
export class PreparedStatements<Statement> {
  readonly #statements = new Map<string, Statement>();

  constructor(
    private readonly prepare: (sql: string) => Statement,
    // A client's workspace alone runs more than a hundred different queries.
    private readonly limit = 500,
  ) {}

  get(sql: string): Statement {
    const statement = this.#statements.get(sql) ?? this.prepare(sql);
    this.#statements.delete(sql);
    this.#statements.set(sql, statement);
    forgetOldest(this.#statements, this.limit);
    return statement;
  }
}

const byConnection = new WeakMap<StoreDatabase, PreparedStatements<Database.Statement>>();

/**
 * `db.prepare` for what runs with every write: compiling an upsert takes longer than running it
 * a dozen times. Callers with the same text share the statement, and so its `raw` or `pluck`.
 */
export function prepareOnce<Parameters extends unknown[] = unknown[], Result = unknown>(
  db: StoreDatabase,
  sql: string,
): Database.Statement<Parameters, Result> {
  const statements = byConnection.get(db) ?? new PreparedStatements((text) => db.prepare(text));
  byConnection.set(db, statements);
  return statements.get(sql) as Database.Statement<Parameters, Result>;
}
