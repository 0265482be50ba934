/*
 * Checks that opening the store yields the catalogued tables and indexes, and that the planner
 * then uses the intended ones. The first half compares the schema before and after damage and
 * repair. The second half reads query plans, which depend on the assumed statistics written along
 * with the indexes, not on stored rows.
 */
import type { PageFilter } from '@shared/mirror/page-query';
import { TABLES, tableColumns, tableNames } from '@shared/sdk/schema/tables';
import { expect, it } from 'vitest';
import { MetricDailyCache } from '../daily-metrics/daily-cache';
import { DAILY_READ_VIEW } from '../daily-metrics/read-rewrite';
import { buildSqlPage } from '../query/page-query';
import { eachTestStore } from '../testing/each-test-store';
import { ensureCatalogueTables } from './layout';

const test = eachTestStore();

/**
 * Sorted by name, because objects that are created again take another place in `sqlite_master`.
 */
const schema = () => test.store.rawSelect('SELECT name, sql FROM sqlite_master ORDER BY name');

it('has every catalogued table from the opening and after a wipe', () => {
  const missing = () => tableNames.filter((table) => !test.store.hasTable(table));
  expect(missing()).toEqual([]);
  test.store.clearAll();
  expect(missing()).toEqual([]);
  // A failed index is only logged and doesn't stop the opening, so the log is where it would show.
  expect(test.log.lines('error')).toEqual([]);
});

it('declares indexes on catalogued columns only', () => {
  // SQLite accepts an index on a JSON path that no row has and fills it with NULL, so a misspelt
  // field would go unnoticed without this check.
  const unknown = tableNames.flatMap((table) =>
    (TABLES[table].indexes ?? [])
      .flatMap((line) => line.split(' '))
      .filter((field) => !tableColumns.get(table)?.some(({ name }) => name === field))
      .map((field) => `${table}.${field}`),
  );
  expect(unknown).toEqual([]);
});

it('brings missing, changed and retired indexes and the view up to date, and keeps foreign ones', () => {
  const daily = new MetricDailyCache(test.db);
  daily.ensure();
  // The name lacks the prefix `idx_tasks_`, which marks the indexes that the repair may drop.
  test.db.exec('CREATE INDEX idx_of_another_module ON tasks (data)');
  const current = schema();
  test.db.exec(`
    DROP TABLE epics;
    DROP INDEX idx_tasks_je_client_id;
    DROP INDEX idx_tasks_je_status_due_date;
    CREATE INDEX idx_tasks_je_status_due_date ON tasks (id);
    CREATE INDEX idx_tasks_je_retired ON tasks (id);
    DROP VIEW ${DAILY_READ_VIEW};
    CREATE VIEW ${DAILY_READ_VIEW} AS SELECT 1`);
  ensureCatalogueTables(test.db);
  daily.ensure();
  expect(schema()).toEqual(current);

  // `total_changes()` counts written rows and `schema_version` rises with each change of the
  // schema; both standing still proves that a second run writes nothing.
  const changes = () =>
    test.db.prepare('SELECT total_changes(), schema_version FROM pragma_schema_version').get();
  const before = changes();
  ensureCatalogueTables(test.db);
  daily.ensure();
  expect(changes()).toEqual(before);
});

// In the second case both filters have an index. `status` is assumed to leave 1,000,000 / 2 =
// 500,000 rows, so the planner has to prefer the client's index, although the other one would also
// deliver the order by `due_date`.
it.each([
  ['tasks', ['status'], 'due_date', 'je_status_due_date'],
  ['tasks', ['status', 'client_id'], 'due_date', 'je_client_id'],
  ['tasks', [], undefined, 'SCAN tasks'],
  ['task_comments', ['task_id'], 'created_at', 'je_task_id'],
  ['metric_entries', ['user_id'], undefined, 'je_user_id_metric_key_measured_at'],
  ['workout_session_sets', ['workout_session_exercise_id'], undefined, 'je_workout_session_ex'],
])('pages %s by %j and %s through %s', (table, fields, orderBy, expected) => {
  const filters = fields.map(
    (field): PageFilter => ({ field, type: 'text', op: 'eq', value: 'a' }),
  );
  const page = buildSqlPage(table, { filters, orderBy, orderDir: 'ASC' });
  const plan = test.db
    .prepare<unknown[], { detail: string }>(`EXPLAIN QUERY PLAN ${page?.sql}`)
    .get(...(page?.values ?? []), 50, 0);
  expect(plan?.detail).toContain(expected);
});

it('finds the sets of many clients by the clients, not by "not deleted"', () => {
  // The empty list is enough, as the plan is made without looking into it. The index on
  // `deleted_at` is declared to match all 1,000,000 rows per value, which makes it the worse
  // choice.
  const plan = test.db
    .prepare<[], { detail: string }>(
      `EXPLAIN QUERY PLAN SELECT data FROM workout_session_sets WHERE deleted_at IS NULL
        AND json_extract(data, '$.user_id') IN (SELECT value FROM json_each('[]'))`,
    )
    .get();
  expect(plan?.detail).toContain('je_user_id');
});
