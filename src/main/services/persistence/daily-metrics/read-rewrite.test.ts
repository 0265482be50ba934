/*
 * Compares rewritten SQL with the exact text expected, spaces included, since the rewrite splices
 * tokens into the original string. No database is opened, so the queries need not be runnable.
 */
import { expect, it } from 'vitest';
import { dailyMirrorReadSql } from './read-rewrite';

/**
 * Spelled out here, so renaming the view in the module makes these cases fail.
 */
const VIEW = '_metric_daily_read_view';

// Without an alias the view is named `AS metric_entries`, so that qualified columns still resolve.
// Cutting out `INDEXED BY some_index` leaves the spaces on both sides of it, hence the double
// space before `where`.
it.each([
  ['SELECT data FROM metric_entries', `SELECT data FROM ${VIEW} AS metric_entries`],
  [
    'SELECT COUNT(1) AS cnt FROM "metric_entries" WHERE deleted_at IS NULL',
    `SELECT COUNT(1) AS cnt FROM ${VIEW} AS metric_entries WHERE deleted_at IS NULL`,
  ],
  [
    'select 1 from Metric_Entries AS e INDEXED BY some_index where e.id = ?',
    `select 1 from ${VIEW} AS e  where e.id = ?`,
  ],
  [
    'SELECT 1 FROM metric_entries a JOIN [metric_entries] b ON a.id = b.id',
    `SELECT 1 FROM ${VIEW} a JOIN ${VIEW} b ON a.id = b.id`,
  ],
  [
    'SELECT 1 FROM metric_entries NATURAL JOIN profiles',
    `SELECT 1 FROM ${VIEW} AS metric_entries NATURAL JOIN profiles`,
  ],
  [
    "WITH x AS (SELECT 1) SELECT replace(data, 'a', 'b') FROM metric_entries AS e",
    `WITH x AS (SELECT 1) SELECT replace(data, 'a', 'b') FROM ${VIEW} AS e`,
  ],
  [
    'WITH found AS MATERIALIZED (SELECT _rowid_ AS n FROM metric_entries) SELECT e.data FROM found CROSS JOIN metric_entries AS e',
    `WITH found AS MATERIALIZED (SELECT _rowid_ AS n FROM ${VIEW} AS metric_entries) SELECT e.data FROM found CROSS JOIN ${VIEW} AS e`,
  ],
  [
    'SELECT data /* from metric_entries */ FROM -- the readings\n metric_entries',
    `SELECT data /* from metric_entries */ FROM -- the readings\n ${VIEW} AS metric_entries`,
  ],
])('makes %s read the daily values', (sql, rewritten) => {
  expect(dailyMirrorReadSql(sql)).toBe(rewritten);
});

// A CTE that is itself called `metric_entries` shadows the table, and a statement that writes must
// reach the real table, even behind a WITH.
it.each([
  "SELECT 'from metric_entries' FROM profiles",
  "UPDATE metric_entries SET data = '{}'",
  'WITH metric_entries AS (SELECT 1 AS data) SELECT data FROM metric_entries',
  'WITH x AS (SELECT 1), metric_entries (data) AS (SELECT 1) SELECT data FROM metric_entries',
  'WITH x AS (SELECT id FROM metric_entries) DELETE FROM metric_entries WHERE id IN x',
  'WITH x AS (SELECT 1) REPLACE INTO metric_entries SELECT * FROM metric_entries',
])('leaves %s unchanged', (sql) => {
  expect(dailyMirrorReadSql(sql)).toBe(sql);
});
