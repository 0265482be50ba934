/*
 * Checks which consents a row depends on, which time counts for an erasure, and when a write is
 * refused. The first table feeds computed cardio days through scope and timestamp together, since
 * both rest on the same reading of `value_text`; the second combines ownership, pauses and epochs.
 */
import { expect, it } from 'vitest';
import type { ServerRow } from '../sdk/change-set';
import { healthErasureTimestamp, healthScopesForRow, staleHealthIntent } from './health-scopes';

const ME = 'me';
const CLIENT = 'client';

const mine = (fields: ServerRow) => ({ id: 'r', user_id: ME, ...fields });
const cardio = (value: unknown) =>
  mine({ metric_key: 'cardiovascular_day_input', source_type: 'formula', value_text: value });

it.each([
  [
    '{"import_source":"health_connect","sample_start":"S","start":"T"}',
    'import_health_connect',
    'S',
  ],
  ['{"import_source":"apple_health","start":"T"}', 'import_apple_health', 'T'],
  ['{"import_source":"device"}', undefined, 'C'],
  ['null', undefined, 'C'],
  ['5', undefined, 'C'],
  ['{', undefined, 'C'],
])('a computed cardio day with %s', (value, scope, time) => {
  // C marks the fallback: seeing it means that the value was not recognised as an import.
  const row = { ...cardio(value), created_at: 'C' };
  expect(healthScopesForRow('metric_entries', row).find((name) => name.startsWith('import'))).toBe(
    scope,
  );
  expect(healthErasureTimestamp('metric_entries', row)).toBe(time);
});

// The client's row stays writable during an erasure, because ownership is decided before pauses
// are looked at.
it.each<[string, string, ServerRow, string[], boolean]>([
  ['an erasure runs', 'body_photos', mine({}), ['*'], true],
  ['an erasure runs, no scope', 'workout_sessions', mine({}), ['*'], false],
  ['the scope is paused', 'body_photos', mine({}), ['media_body'], true],
  ['another scope is paused', 'cycle_logs', mine({}), ['sleep'], false],
  ['a client is concerned', 'body_photos', { user_id: CLIENT }, ['*'], false],
  ['the consent moved since', 'nutrition_entries', mine({}), [], true],
])('refuses a write when %s', (_, table, row, paused, stale) => {
  // Equal epochs for the other scopes leave their cases to `paused` alone.
  const [captured, current] = [{ nutrition: 1 }, { nutrition: 2 }];
  expect(staleHealthIntent(table, row, ME, captured, current, paused)).toBe(stale);
});
