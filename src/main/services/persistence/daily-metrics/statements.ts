import type { SqlValue, StoreDatabase } from '../store/connection';

type Statement = ReturnType<typeof prepare>;

const prepare = (db: StoreDatabase, sql: string) => db.prepare<SqlValue[]>(sql);

const prepared = new WeakMap<StoreDatabase, Map<string, Statement>>();

/** Prepares a statement once per connection; for constant texts only, which are few. */
function statement(db: StoreDatabase, sql: string): Statement {
  const known = prepared.get(db) ?? new Map<string, Statement>();
  prepared.set(db, known);
  const held = known.get(sql) ?? prepare(db, sql);
  known.set(sql, held);
  return held;
}

export const exists = (db: StoreDatabase, sql: string, ...values: readonly SqlValue[]): boolean =>
  statement(db, sql).get(...values) !== undefined;

export function run(db: StoreDatabase, sql: string, ...values: readonly SqlValue[]): void {
  statement(db, sql).run(...values);
}
