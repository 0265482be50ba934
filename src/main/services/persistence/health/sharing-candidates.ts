/*
 * Narrows a table to the rows that denied sharing keys may affect, so that redaction needn't go
 * through all of it. Keys that can't touch the table are dropped first, and the clients of the
 * others are grouped by scope and become SQL conditions. The result may hold rows that redaction
 * leaves alone, so the caller still has to redact each one. Rows come in batches, and the store
 * may change between two of them.
 */
import { groupBy } from '@shared/core/group-by';
import { slices } from '@shared/core/slices';
import { concernsValues } from '@shared/health/health-redaction';
import { metricKeysUnder } from '@shared/health/health-scopes';
import {
  HEALTH_CONSENT_CATEGORIES,
  type HealthScope,
  type SharingCategory,
} from '@shared/sdk/health-consent';
import type { SdkStorageService } from '../sdk-storage';
import type { MirrorRow } from '../store/rows';
import { type KeysBySubject, scopeOfKey, subjectOfKey } from './sharing';
import { selectStoredRows, subjectColumn } from './stored-rows';

/** Categories whose effect is limited by table, and in `metric_entries` by key. */
const sharingScopes: ReadonlySet<string> = new Set(HEALTH_CONSENT_CATEGORIES);

/** Tables where only some categories can take anything away; the others know all of them. */
const sharingTableScopes: Readonly<Record<string, readonly SharingCategory[]>> = {
  profiles: ['body', 'vitals'],
  workout_sessions: ['body', 'vitals'],
  workout_session_exercises: ['body', 'vitals'],
  workout_session_sets: ['body', 'vitals'],
  external_workouts: ['activity', 'vitals'],
  workout_routes: ['activity', 'vitals'],
  nutrition_entries: [],
  cycle_periods: ['reproductive'],
  cycle_logs: ['reproductive'],
  cycle_settings: ['reproductive'],
  body_photos: ['body'],
};

const sharingMetricKeys: ReadonlyMap<string, readonly string[]> = new Map(
  HEALTH_CONSENT_CATEGORIES.map((category) => [category, metricKeysUnder(category)]),
);

/**
 * Errs on the side of searching: a table that isn't listed, or a scope that isn't a category,
 * counts as touching. An empty list, as for `nutrition_entries`, rules out every category.
 */
const canTouch = (table: string, scope: HealthScope) => {
  const categories: readonly string[] | undefined = sharingTableScopes[table];
  return !sharingScopes.has(scope) || !categories || categories.includes(scope);
};

interface Condition {
  readonly sql: string;
  /** Lists are bound as JSON texts, one for each placeholder. */
  readonly values: readonly string[];
}

/**
 * The whole list takes one placeholder, however long it is. An empty list matches no row.
 */
const oneOf = (column: string, members: readonly unknown[]): Condition => ({
  sql: `${column} IN (SELECT value FROM json_each(?))`,
  values: [JSON.stringify(members)],
});

/**
 * Values are joined in the order of the conditions, which is the order of their placeholders.
 */
const allOf = (conditions: readonly Condition[]): Condition => ({
  sql: conditions.map(({ sql }) => `(${sql})`).join(' AND '),
  values: conditions.flatMap(({ values }) => values),
});

/**
 * The stored rows that the denials may affect; no other rows matter. They come some at a time, read
 * when they are asked for.
 */
export function* sharingCandidates(
  store: SdkStorageService,
  table: string,
  deniedBySubject: KeysBySubject,
  rowsAtOnce: number,
): Generator<MirrorRow[], void> {
  const keys = [...deniedBySubject.values()].flat();
  const touching = keys.filter((key) => canTouch(table, scopeOfKey(key)));
  // With a/body, a/vitals and b/body denied, `profiles` gets body: [a, b] and vitals: [a], and the
  // subjects below become [a, b].
  const subjectsByScope = new Map(
    [...groupBy(touching, scopeOfKey)].map(([scope, some]) => [scope, some.map(subjectOfKey)]),
  );
  const subjects = [...new Set([...subjectsByScope.values()].flat())];
  if (subjects.length === 0 || !store.hasTable(table)) return;
  // One query each: joined by OR they would read every measurement of these clients, not an index.
  const conditions =
    table === 'metric_entries'
      ? metricConditions(subjectsByScope)
      : [oneOf(subjectColumn(table), subjects)];
  for (const { sql, values } of conditions) {
    // Only row numbers are read up front; the data follows batch by batch. The next condition is
    // queried after the batches of this one are used up, so it sees what the caller has written by
    // then.
    const found = store.rawSelect(
      `SELECT _rowid_ FROM ${table} WHERE deleted_at IS NULL AND (${sql})`,
      values,
      true,
    );
    for (const numbers of slices(found.flat(), rowsAtOnce)) {
      const some = oneOf('_rowid_', numbers);
      // `deleted_at` is tested again because a row may have been deleted since its number was
      // read. A batch can therefore be shorter than `rowsAtOnce`, or empty.
      yield selectStoredRows(store, table, `deleted_at IS NULL AND ${some.sql}`, some.values);
    }
  }
}

function metricConditions(subjectsByScope: ReadonlyMap<HealthScope, readonly string[]>) {
  const subject = subjectColumn('metric_entries');
  const conditions: Condition[] = [];
  // For these scopes a client's formula rows are candidates whatever their metric key, so the key
  // lists below wouldn't find them all. A row that matches both conditions can come up twice.
  const computedFor = [...subjectsByScope].flatMap(([scope, subjects]) =>
    concernsValues(scope) ? subjects : [],
  );
  if (computedFor.length > 0) {
    conditions.push(
      allOf([
        oneOf(subject, [...new Set(computedFor)]),
        { sql: "json_extract(data, '$.source_type') = 'formula'", values: [] },
      ]),
    );
  }
  for (const [scope, subjects] of subjectsByScope) {
    const ofSubjects = oneOf(subject, subjects);
    const keys = sharingMetricKeys.get(scope);
    // A scope without a key list takes all rows of its clients, while an empty key list takes
    // none.
    conditions.push(
      keys ? allOf([ofSubjects, oneOf("json_extract(data, '$.metric_key')", keys)]) : ofSubjects,
    );
  }
  return conditions;
}
