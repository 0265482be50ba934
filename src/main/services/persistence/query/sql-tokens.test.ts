/*
 * Checks that a raw query is labelled by the first mirrored table after FROM or JOIN, past
 * subqueries, comments, string literals and tables that aren't mirrored.
 */
import { expect, it } from 'vitest';
import { rawQueryPerformanceMetadata } from './sql-tokens';

it.each([
  ['SELECT COUNT(*) FROM (SELECT 1 FROM workouts)', 'workouts'],
  ['SELECT 1 FROM /* not tasks */ -- nor\n "Workouts"', 'workouts'],
  ["SELECT 'it''s from tasks' FROM sqlite_master JOIN [profiles]", 'profiles'],
  ['SELECT name FROM sqlite_master', undefined],
])('labels %s by the mirrored table that it reads', (sql, table) => {
  expect(rawQueryPerformanceMetadata(sql)).toEqual(
    table ? { table, phase: 'query' } : { phase: 'query' },
  );
});
