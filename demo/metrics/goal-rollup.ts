/*
 * Recomputes a goal's current value from the metric readings that it is linked to. Commits are
 * first narrowed to the goals they can affect, then each goal is reduced afresh from its stored
 * entries, so the result does not depend on the value it held before. A goal without usable
 * readings keeps what it has.
 */
import { isOneOf, textOrNull } from '@shared/core/guards';
import { finiteOrNull, roundTo, sum } from '@shared/core/numbers';
import { DAY_MS } from '@shared/days/civil-day';
import { resolveClientZone } from '@shared/days/client-day';
import { parseLinkedKeys } from '@shared/goals/progress';
import { GOAL_REDUCERS, type GoalReducer } from '@shared/goals/reducers';
import { dailyAggFor } from '@shared/metrics/catalogue';
import { aggregateDailyHealth } from '@shared/metrics/daily-fold';
import { allKeysFor } from '@shared/metrics/keys';
import type { Commit, Database } from '../tables/database';
import type { Row } from '../tables/stored-table';
import { sampleOf } from './shared-readings';

/** Each gets at least one reading, the newest last. */
const REDUCE: Readonly<Record<GoalReducer, (values: readonly number[]) => number | undefined>> = {
  latest: (values) => values.at(-1),
  average: (values) => sum(values) / values.length,
  sum,
  min: (values) => Math.min(...values),
  max: (values) => Math.max(...values),
};

/**
 * A change to one of these can alter the result. `current_value` must stay out, or the write of a
 * roll-up would itself call for another.
 */
const RULE_COLUMNS = [
  'status',
  'linked_metric_keys',
  'reducer',
  'reducer_window_days',
  'consent_state',
];

export const linkedKeysOf = (goal: Row) =>
  parseLinkedKeys(textOrNull(goal.linked_metric_keys)).flatMap(allKeysFor);

/** Keeps the current value of a goal in step with the metrics that it is linked to. */
export function rollUpGoals(database: Database, commits: readonly Commit[]): void {
  // A set, so that a goal reached by several commits is worked out once.
  const goalIds = new Set(commits.flatMap((commit) => goalsReachedBy(database, commit)));
  for (const id of goalIds) {
    const goal = database.live('client_goals', id);
    // A locked goal must keep its zeros, and one that is no longer active the value it ended with.
    if (goal?.status !== 'active' || goal.consent_state === 'consent_missing') continue;
    const value = rolledUp(database, goal);
    if (value !== undefined && value !== goal.current_value) {
      database.write('client_goals', { id, current_value: value });
    }
  }
}

/** For the demo's first data, which are laid down without a commit. */
export function rollUpSeededGoals(database: Database): void {
  for (const goal of database.find('client_goals', ({ status }) => status === 'active')) {
    const current_value = rolledUp(database, goal);
    if (current_value !== undefined) database.seed('client_goals', { ...goal, current_value });
  }
}

function goalsReachedBy(database: Database, { table, row, before }: Commit): unknown[] {
  if (table === 'client_goals') {
    // For a new goal `before` is undefined, so a rule column with a value counts as changed.
    return RULE_COLUMNS.some((column) => row[column] !== before?.[column]) ? [row.id] : [];
  }
  if (table !== 'metric_entries') return [];
  const follows = (goal: Row) =>
    goal.user_id === row.user_id && isOneOf(linkedKeysOf(goal), row.metric_key);
  return database.find('client_goals', follows).map(({ id }) => id);
}

function rolledUp(database: Database, goal: Row): number | undefined {
  const keys = linkedKeysOf(goal);
  // The first linked key decides for all the entries whether they are totalled by day.
  const [key] = keys;
  if (!key) return undefined;
  const days = finiteOrNull(goal.reducer_window_days);
  // Null and 0 both mean no window. A window of 7 reaches back 7 * DAY_MS from this moment, not to
  // the start of a day. An entry whose time cannot be parsed fails the comparison below and drops
  // out either way.
  const since = days ? database.clock.now() - days * DAY_MS : -Infinity;
  const timeOf = (entry: Row) => Date.parse(String(entry.measured_at));
  const entries = database
    .findOfUser('metric_entries', goal.user_id, (row) => isOneOf(keys, row.metric_key))
    .filter((entry) => timeOf(entry) >= since)
    .sort((a, b) => timeOf(a) - timeOf(b));
  const { timezone } = resolveClientZone(database.live('profiles', goal.user_id)?.timezone);
  // Watch and phone count the same steps, so only a day's total is a reading.
  const readings =
    dailyAggFor(key) === 'sum'
      ? aggregateDailyHealth(entries.map(sampleOf), key, timezone).map((day) => day.value)
      : entries.flatMap(({ value_number }) => finiteOrNull(value_number) ?? []);
  const reduce = REDUCE[isOneOf(GOAL_REDUCERS, goal.reducer) ? goal.reducer : 'latest'];
  // The reducers need a reading: an empty average would be NaN and an empty minimum Infinity.
  const value = readings.length > 0 ? reduce(readings) : undefined;
  return value === undefined ? undefined : roundTo(value, 2);
}
