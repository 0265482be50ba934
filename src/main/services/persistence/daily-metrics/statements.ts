/*
 * Runs SQL with positional values through `prepareOnce`, either to learn whether a row matches or
 * only for its effect.
 */
import type { SqlValue, StoreDatabase } from '../store/connection';
import { prepareOnce } from '../store/prepared-statements';

export const exists = (db: StoreDatabase, sql: string, ...values: readonly SqlValue[]): boolean =>
  prepareOnce(db, sql).get(...values) !== undefined;

export function run(db: StoreDatabase, sql: string, ...values: readonly SqlValue[]): void {
  prepareOnce(db, sql).run(...values);
}
