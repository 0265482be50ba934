/*
 * Runs the health rules on small literal rows, one case table per rule, without a database or
 * mocks. Redaction cases go through `outcome`, which turns the result into `dropped`, `unchanged`
 * or a list of emptied fields, and checks on the way that the input was not modified. Further
 * cases cover import scopes and erasure times, media references, stale writes and the erasure
 * cutoff. The last test compares two rules with each other: a drop by `redactSharedHealthRow` has
 * to be announced by `sharingMayDropRows`.
 */
import { ALL_HEALTH_SCOPES } from '@shared/health/health-consent';
import { describe, expect, it } from 'vitest';
import { healthIntentAfterCutoff } from '../../main/services/persistence/health/erasure-order';
import type { MirrorRow } from '../../main/services/persistence/store/rows';
import {
  healthErasureTimestamp,
  healthMediaReferences,
  healthScopesForRow,
  redactHealthRow,
  redactSharedHealthRow,
  sharingMayDropRows,
  staleHealthIntent,
} from './health-rules';
import { healthMirrorTables } from './health-tables';

const ME = 'me';
const CLIENT = 'client';
const UNCHANGED = 'unchanged';

/** What was removed: the row, nothing, or the fields that lost their value. */
function outcome(row: MirrorRow, redact: (row: MirrorRow) => MirrorRow | null) {
  // Taken before the call, because comparing the row with itself afterwards could not reveal a
  // change made in place.
  const before = structuredClone(row);
  const left = redact(row);
  expect(row).toEqual(before);
  if (!left) return 'dropped';
  // Identity counts here, not equal content: callers detect a change by `!==`, so a needless copy
  // would come out as an empty list and fail the case.
  if (left === row) return UNCHANGED;
  // A removed value leaves its key behind, in the same position, with null or an empty list in it.
  expect(Object.keys(left)).toEqual(Object.keys(row));
  // Fields come out in the order of the fixture's keys, so the expected lists follow the fixture
  // and not the rule's field lists.
  return Object.keys(row).filter((field) => left[field] !== row[field]);
}

/**
 * `fields` is spread last and may override the defaults. Without a `company_id` the row counts as
 * the actor's own, whatever the table.
 */
const mine = (fields: MirrorRow) => ({ id: 'r', user_id: ME, ...fields });
const cardio = (value: unknown) =>
  mine({ metric_key: 'cardiovascular_day_input', source_type: 'formula', value_text: value });

/**
 * A profile is matched to its person by `id`, hence no `user_id`. The weight is a string because
 * clearing looks for null or undefined, not for a type; `name` is in no field list and survives
 * even a full withdrawal.
 */
const profile = { id: ME, hr_max: 190, weight_kg: '72.5', photo_url: 'https://a/b', name: 'A' };
/**
 * Belongs to the actor despite the company, since the table is in `personalHealthTables`. An empty
 * object still counts as a value and is cleared, while `laps` is null already and so is not
 * reported.
 */
const session = mine({ company_id: 'c', heart_rate_summary: {}, calories_burned: 300, laps: null });
/**
 * `body_photos` is not a personal table, so with a company set it is `created_by` that makes this
 * row the actor's own.
 */
const photo = mine({ media_id: 'm', company_id: 'c', created_by: ME });
/**
 * `session_media` is empty from the start: clearing skips empty lists, so it is missing from the
 * expected fields although it is a media field.
 */
const diary = mine({ photo_media_id: 'm', media_ids: ['m'], session_media: [], kcal: 500 });

describe("the user's own data after a withdrawn consent", () => {
  // Pairs worth comparing: under `vitals` an external workout stays without its heart fields, but
  // a route is dropped whole. A formula metric goes under `sleep` even with the unknown key `x`,
  // yet stays under `media_body`, which does not concern values. `constructor` is a name that
  // plain objects inherit, and must not be taken for a catalogue entry.
  it.each<[string, MirrorRow, string, string | string[]]>([
    ['profiles', profile, ALL_HEALTH_SCOPES, ['hr_max', 'weight_kg', 'photo_url']],
    ['profiles', profile, 'import_device', ['hr_max']],
    ['profiles', profile, 'sleep', UNCHANGED],
    ['workout_sessions', session, 'vitals', ['heart_rate_summary']],
    ['workout_sessions', session, 'body', ['calories_burned']],
    ['workout_sessions', session, 'activity', UNCHANGED],
    ['body_photos', photo, 'media_body', 'dropped'],
    ['nutrition_entries', diary, 'nutrition', 'dropped'],
    ['nutrition_entries', diary, 'media_nutrition', ['photo_media_id', 'media_ids']],
    ['external_workouts', mine({ avg_hr: 120 }), 'vitals', ['avg_hr']],
    ['workout_routes', mine({ avg_hr: 120 }), 'vitals', 'dropped'],
    ['cycle_logs', mine({}), 'reproductive', 'dropped'],
    ['metric_entries', mine({ metric_key: 'body_weight' }), 'body', 'dropped'],
    ['metric_entries', mine({ metric_key: 'body_weight' }), 'vitals', UNCHANGED],
    ['metric_entries', mine({ metric_key: 'constructor' }), 'body', UNCHANGED],
    ['metric_entries', mine({ metric_key: 'recovery_score' }), 'sleep', 'dropped'],
    ['metric_entries', mine({ metric_key: 'x', source_type: 'formula' }), 'sleep', 'dropped'],
    ['metric_entries', mine({ metric_key: 'x', source_type: 'formula' }), 'media_body', UNCHANGED],
    ['metric_entries', mine({ source_type: 'device' }), 'import_device', 'dropped'],
    ['client_analytics', mine({}), 'analysis_meal_photo', UNCHANGED],
    ['client_analytics', mine({}), 'body', 'dropped'],
    // What a colleague recorded for the company is coaching data.
    ['metric_entries', mine({ metric_key: 'body_weight', company_id: 'c' }), 'body', UNCHANGED],
    ['client_analytics', mine({ company_id: 'c', created_by: 'x' }), ALL_HEALTH_SCOPES, UNCHANGED],
    // Tables without rules lose personal rows only when everything goes.
    ['notes', mine({}), 'body', UNCHANGED],
    ['notes', mine({}), ALL_HEALTH_SCOPES, 'dropped'],
    ['body_photos', { id: 'r', user_id: CLIENT }, ALL_HEALTH_SCOPES, UNCHANGED],
  ])('%s %j under %s', (table, row, scope, expected) => {
    expect(outcome(row, (given) => redactHealthRow(table, given, ME, scope))).toEqual(expected);
  });
});

describe("the company's view of a client who shares less", () => {
  // Written by someone other than the client, inside a company. The shared rule does not ask who
  // wrote a row, only whether it has a subject.
  const theirs = (fields: MirrorRow) => ({
    id: 'r',
    user_id: CLIENT,
    company_id: 'c',
    created_by: 'coach',
    ...fields,
  });

  // The formula row is dropped despite its `company_id`, because the shared rule treats each row
  // as outside the company. The last row has no `user_id`, thus no subject, and keeps the calories
  // that the same scope clears three cases earlier.
  it.each<[string, MirrorRow, string, string | string[]]>([
    ['body_photos', theirs({ media_id: 'm' }), 'body', 'dropped'],
    ['nutrition_entries', theirs({ photo_media_id: 'm' }), 'nutrition', UNCHANGED],
    ['nutrition_entries', theirs({ photo_media_id: 'm' }), 'media_nutrition', ['photo_media_id']],
    ['workout_sessions', theirs({ calories_burned: 300 }), 'body', ['calories_burned']],
    ['metric_entries', theirs({ metric_key: 'x', source_type: 'formula' }), 'sleep', 'dropped'],
    ['client_analytics', theirs({}), 'wellness', 'dropped'],
    ['workout_sessions', { id: 'r', calories_burned: 300 }, 'body', UNCHANGED],
  ])('%s %j under %s', (table, row, scope, expected) => {
    expect(outcome(row, (given) => redactSharedHealthRow(table, given, scope))).toEqual(expected);
  });
});

// `sample_start` wins over `start`, so the first case gives S and not T. The other sources and the
// texts that hold no JSON object fall back to `created_at`, C, and must not throw.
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
  const row = { ...cardio(value), created_at: 'C' };
  // Looks for the import scope alone, as the metric key may bring a category of its own.
  expect(healthScopesForRow('metric_entries', row).find((name) => name.startsWith('import'))).toBe(
    scope,
  );
  expect(healthErasureTimestamp('metric_entries', row)).toBe(time);
});

it('finds media references wherever they are', () => {
  // Upper case on purpose: the id has to be recognised and returned as it was written.
  const id = '0F8FAD5B-D9CB-469F-A165-70867728950E';
  const value = [
    { a: id, b: 7, c: null },
    '[{"x":"https://a/1"}]',
    '{no json',
    'http://a/2',
    'text',
  ];
  // References keep the order in which they are met, including the address inside the JSON text.
  expect(healthMediaReferences(value)).toEqual([id, 'https://a/1', 'http://a/2']);
});

// A session without measurements depends on no scope, so even a running erasure does not make its
// write stale.
it.each<[string, string, MirrorRow, string[], boolean]>([
  ['an erasure runs', 'body_photos', mine({}), ['*'], true],
  ['an erasure runs, no scope', 'workout_sessions', mine({}), ['*'], false],
  ['the scope is paused', 'body_photos', mine({}), ['media_body'], true],
  ['another scope is paused', 'cycle_logs', mine({}), ['sleep'], false],
  ['a client is concerned', 'body_photos', { user_id: CLIENT }, ['*'], false],
  ['the consent moved since', 'nutrition_entries', mine({}), [], true],
])('refuses a write when %s', (_, table, row, paused, stale) => {
  // Only the nutrition epoch differs, 1 against 2, so the diary entry is stale without anything
  // being paused.
  const [captured, current] = [{ nutrition: 1 }, { nutrition: 2 }];
  expect(staleHealthIntent(table, row, ME, captured, current, paused)).toBe(stale);
});

// Times are compared as instants: 14:00 at +02:00 equals the 12:00 UTC cutoff and is not after it,
// though its text sorts later. A number is read as milliseconds. An older captured epoch, a
// missing cutoff or an unreadable time gives false.
it.each<[string | number, Record<string, number>, string | undefined, boolean]>([
  ['2024-05-01T12:00:01+00:00', { body: 2 }, '2024-05-01T12:00:00Z', true],
  ['2024-05-01T14:00:00+02:00', { body: 2 }, '2024-05-01T12:00:00Z', false],
  [Date.parse('2024-05-01T12:00:01Z'), { body: 2 }, '2024-05-01T12:00:00Z', true],
  ['2024-05-01T12:00:01Z', { body: 1 }, '2024-05-01T12:00:00Z', false],
  ['2024-05-01T12:00:01Z', { body: 2 }, undefined, false],
  ['no time', { body: 2 }, '2024-05-01T12:00:00Z', false],
])(
  'a change of %s under %j, cutoff %s, came after the erasure: %s',
  (time, captured, cutoff, is) => {
    expect(healthIntentAfterCutoff(time, captured, 'body', 2, cutoff)).toBe(is);
  },
);

it('announces every table and scope under which a shared row is dropped', () => {
  // Holds a value for several rules at once, so that one row can trigger drops in many tables.
  const row = { user_id: CLIENT, metric_key: 'body_weight', avg_hr: 120, photo_media_id: 'photo' };
  const scopes = [ALL_HEALTH_SCOPES, 'body', 'vitals', 'activity', 'nutrition', 'media_nutrition'];
  // Checks one direction: a drop without an announcement is collected, an announcement without a
  // drop is not.
  const unannounced = healthMirrorTables.flatMap((table) =>
    scopes
      .filter((scope) => redactSharedHealthRow(table, row, scope) === null)
      .filter((scope) => !sharingMayDropRows(table, scope))
      .map((scope) => `${table}/${scope}`),
  );
  // Comparing with an empty list makes a failure print the offending table and scope pairs.
  expect(unannounced).toEqual([]);
});
