import { expect, it } from 'vitest';
import { eachTestStore } from '../testing/each-test-store';
import { EXPRESSION_INDEXES } from './expression-indexes';

const test = eachTestStore();

it('creates every curated index and lets reads of one client find their rows by it', () => {
  for (const table of Object.keys(EXPRESSION_INDEXES)) test.store.createTableFromData(table);
  expect(test.log.lines('error')).toEqual([]);
  const plan = (sql: string) =>
    test.db
      .prepare<[], { detail: string }>(`EXPLAIN QUERY PLAN ${sql}`)
      .all()
      .map(({ detail }) => detail)
      .join();
  const client = (table: string, test: string) =>
    plan(`SELECT data FROM "${table}" WHERE deleted_at IS NULL AND ${test} ORDER BY _rowid_`);
  expect(client('metric_entries', "json_extract(data, '$.user_id') IN ('a', 'b', 'c')")).toContain(
    'je_user_id',
  );
  expect(
    client('workout_session_sets', "json_extract(data, '$.workout_session_exercise_id') = 'a'"),
  ).toContain('je_workout_session_exercise_id');
  expect(plan('SELECT data FROM tasks WHERE deleted_at IS NULL ORDER BY _rowid_ LIMIT 50')).toBe(
    'SCAN tasks',
  );
});
