/*
 * Spies on `warnIfScanning` to collect the SQL and values the store hands it while `work` runs,
 * then asks SQLite for the plan of each, after `rewrite` has changed its text.
 */
import { vi } from 'vitest';
import type { eachTestStore } from './each-test-store';

/** How the engine carries out every query that `work` makes. */
export async function queryStepsOf(
  { store, db }: Pick<ReturnType<typeof eachTestStore>, 'store' | 'db'>,
  work: () => unknown,
  rewrite = (sql: string) => sql,
): Promise<string[]> {
  const announced = vi.spyOn(store, 'warnIfScanning');
  await work();
  return announced.mock.calls.flatMap(([sql, values]) =>
    db
      .prepare<unknown[], { detail: string }>(`EXPLAIN QUERY PLAN ${rewrite(sql)}`)
      .all(...values)
      .map(({ detail }) => detail),
  );
}
