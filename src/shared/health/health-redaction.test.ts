/*
 * Pins down what redactHealthRow and redactSharedHealthRow leave of a row when a scope is
 * withdrawn. Both tables of cases run through `outcome`, which reduces a redaction to a word or a
 * list of cleared fields and checks on the way that the given row stays as it was. The last two
 * tests cover the search for media references and compare sharingMayDropRows with what the
 * redaction really drops.
 */
import { describe, expect, it } from 'vitest';
import type { ServerRow } from '../sdk/change-set';
import { ALL_HEALTH_SCOPES } from '../sdk/health-consent';
import {
  healthMediaReferences,
  redactHealthRow,
  redactSharedHealthRow,
  sharingMayDropRows,
} from './health-redaction';
import { healthMirrorTables } from './health-tables';

const ME = 'me';
const CLIENT = 'client';
const UNCHANGED = 'unchanged';

/** What was removed: the row, nothing, or the fields that lost their value. */
function outcome(row: ServerRow, redact: (row: ServerRow) => ServerRow | null) {
  // A deep copy, since a shallow one would miss a change made inside a nested list or object.
  const before = structuredClone(row);
  const left = redact(row);
  expect(row).toEqual(before);
  if (!left) return 'dropped';
  // Tests identity, not equality: callers notice a change by `!==`, so an equal copy would count
  // as a change.
  if (left === row) return UNCHANGED;
  // A cleared field stays in the row as null or an empty list; a deleted key would fail here.
  expect(Object.keys(left)).toEqual(Object.keys(row));
  return Object.keys(row).filter((field) => left[field] !== row[field]);
}

const mine = (fields: ServerRow) => ({ id: 'r', user_id: ME, ...fields });

const profile = { id: ME, hr_max: 190, weight_kg: '72.5', photo_url: 'https://a/b', name: 'A' };
/**
 * An empty summary object is still a value and gets cleared, whereas a field that is null already
 * is never reported as lost.
 */
const session = mine({ company_id: 'c', heart_rate_summary: {}, calories_burned: 300, laps: null });
const photo = mine({ media_id: 'm', company_id: 'c', created_by: ME });
/**
 * `session_media` is an empty list already, so a withdrawal of media reports the two filled media
 * fields and leaves this one out.
 */
const diary = mine({ photo_media_id: 'm', media_ids: ['m'], session_media: [], kcal: 500 });

describe("the user's own data after a withdrawn consent", () => {
  // Each case gives the table, the row, the withdrawn scope and the expected outcome.
  // `constructor` is a metric key that plain objects also inherit as a property, so a careless
  // lookup would find something for it. A formula entry goes with any scope that concerns values,
  // such as sleep, but survives media_body.
  it.each<[string, ServerRow, string, string | string[]]>([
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
  const theirs = (fields: ServerRow) => ({
    id: 'r',
    user_id: CLIENT,
    company_id: 'c',
    created_by: 'coach',
    ...fields,
  });

  // The formula entry is dropped here although it has a company, because the shared view treats
  // every row as outside the company. The diary survives `nutrition` but loses its photo under
  // `media_nutrition`. The last row names no user, so there is no client whose sharing could
  // apply.
  it.each<[string, ServerRow, string, string | string[]]>([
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

it('finds media references wherever they are', () => {
  // Upper case, so the test for ids must ignore case.
  const id = '0F8FAD5B-D9CB-469F-A165-70867728950E';
  // Covers a nested object with values that are no text, JSON inside a string, and a string that
  // opens like JSON but can't be parsed, which must yield nothing instead of throwing. The
  // references come back in the order in which they are met.
  const value = [
    { a: id, b: 7, c: null },
    '[{"x":"https://a/1"}]',
    '{no json',
    'http://a/2',
    'text',
  ];
  expect(healthMediaReferences(value)).toEqual([id, 'https://a/1', 'http://a/2']);
});

it('announces every table and scope under which a shared row is dropped', () => {
  // One row carries fields for several tables at once, so that the rules which look at a row's
  // content find something to act on.
  const row = { user_id: CLIENT, metric_key: 'body_weight', avg_hr: 120, photo_media_id: 'photo' };
  const scopes = [ALL_HEALTH_SCOPES, 'body', 'vitals', 'activity', 'nutrition', 'media_nutrition'];
  // Works in one direction only: each drop that happens must be announced, while an announced pair
  // that drops nothing here still passes. The entries read table/scope, so a failure names the
  // pair at fault.
  const unannounced = healthMirrorTables.flatMap((table) =>
    scopes
      .filter((scope) => redactSharedHealthRow(table, row, scope) === null)
      .filter((scope) => !sharingMayDropRows(table, scope))
      .map((scope) => `${table}/${scope}`),
  );
  expect(unannounced).toEqual([]);
});
