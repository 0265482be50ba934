import { finiteOrNull, roundTo } from '@shared/core/numbers';
import { dateOnly, isDayKey } from '@shared/days/civil-day';
import { goalUnitMatchesMetric } from '@shared/goals/day-target';
import { followedKeys, isGoalConsentLocked, isRaceGoal } from '@shared/goals/progress';
import {
  formatRaceTime,
  isRaceTimeOdd,
  parseRaceTime,
  UNREADABLE_RACE_TIME,
} from '@shared/goals/race-time';
import { dailyAggFor } from '@shared/metrics/catalogue';
import type { TableRow } from '@shared/sdk/table-row';
import type { TFunction } from 'i18next';
import type { FormErrors } from '@/hooks/use-draft-form';
import { changedFields } from '@/lib/changed-fields';
import { metricStepFor, type UnitSystem, unitScale } from '@/lib/format';

export type Goal = TableRow<'client_goals'>;

export type GoalValues = ReturnType<typeof goalValues>;

const textOf = (value: unknown): string => String(finiteOrNull(value) ?? '');

/** A blank means no value, never 0. */
const numberOf = (text: string): number | null => (text.trim() ? finiteOrNull(text) : null);

export function goalValues(goal: Partial<Goal> = {}) {
  const metres = finiteOrNull(goal.race_distance_m);
  const seconds = finiteOrNull(goal.race_target_seconds);
  const isLocked = isGoalConsentLocked(goal);
  const measured = isRaceGoal(goal) ? {} : goal;
  return {
    title: goal.title ?? '',
    category: goal.category ?? '',
    status: goal.status ?? 'active',
    start_value: isLocked ? '' : textOf(measured.start_value),
    current_value: isLocked ? '' : textOf(measured.current_value),
    target_value: textOf(measured.target_value),
    unit: measured.unit ?? '',
    deadline: dateOnly(goal.deadline) ?? '',
    phase_id: goal.phase_id ?? '',
    linked_metric_keys: followedKeys(goal),
    reducer: measured.reducer ?? 'latest',
    reducer_window_days: textOf(measured.reducer_window_days),
    goal_kind: goal.goal_kind ?? 'standard',
    race_sport: goal.race_sport ?? '',
    race_distance_km: metres === null ? '' : String(roundTo(metres / 1000, 6)),
    race_target_time: seconds === null ? '' : formatRaceTime(seconds),
    is_primary_race: goal.is_primary_race ?? false,
  };
}

function withUnit(
  values: GoalValues,
  unit: string,
  convert: (value: number) => number,
): GoalValues {
  const textIn = (text: string) => {
    const value = numberOf(text);
    return value === null ? text : String(convert(value));
  };
  return {
    ...values,
    unit,
    start_value: textIn(values.start_value),
    current_value: textIn(values.current_value),
    target_value: textIn(values.target_value),
  };
}

/** A stored weight or length as its viewer reads and types it. */
export function shownGoalValues(stored: GoalValues, units: UnitSystem): GoalValues {
  const { label, toShown } = unitScale(stored.unit, units);
  return withUnit(stored, label, toShown);
}

/**
 * The way back to `unit`: that of the goal, as its viewer reads it, or of the metric that it begins to
 * follow. Readings arrive in kilograms and centimetres, so for these pounds and inches never stay.
 */
export function storedGoalValues(
  shown: GoalValues,
  unit: string | null | undefined,
  system: UnitSystem = 'imperial',
): GoalValues {
  const { label, toStored } = unitScale(unit, system);
  const typed = shown.unit.trim().toLowerCase();
  const isMeant = typed.replace(/^(lbs|pounds)$/, 'lb').replace(/^inches$/, 'in') === label;
  return unit && isMeant ? withUnit(shown, unit, toStored) : shown;
}

export const followsMetrics = (values: GoalValues): boolean =>
  !isRaceGoal(values) && values.linked_metric_keys.length > 0;

/** The step of its number fields: "10,000" are ten thousand of what is counted in whole numbers. */
export const goalStep = ({ linked_metric_keys: [key = ''], unit }: GoalValues): 1 | 'any' =>
  metricStepFor(key, unit);

/** The latest reading needs no window. */
export const hasWindow = (values: GoalValues): boolean =>
  followsMetrics(values) && values.reducer !== 'latest';

export function goalErrors(
  t: TFunction,
  values: GoalValues,
  isLocked: boolean,
): FormErrors<GoalValues> {
  const isRace = isRaceGoal(values);
  const required = (text: string) =>
    !isRace && numberOf(text) === null && t('clients.goals.form.valueRequired');
  return {
    title: !values.title.trim() && t('clients.goals.titleRequired'),
    deadline:
      !isDayKey(values.deadline) &&
      t(isRace ? 'clients.goals.form.raceDateRequired' : 'clients.goals.form.deadlineRequired'),
    current_value: !isLocked && required(values.current_value),
    target_value: required(values.target_value),
    reducer_window_days:
      hasWindow(values) &&
      !/^([1-9]\d{0,3})?$/.test(values.reducer_window_days) &&
      t('clients.goals.form.windowInvalid'),
    race_sport: isRace && !values.race_sport && t('clients.goals.form.raceSportRequired'),
    race_target_time:
      isRace &&
      isRaceTimeOdd(
        values.race_target_time,
        numberOf(values.race_distance_km),
        values.race_sport,
      ) &&
      t('clients.goals.form.raceTargetTimeInvalid'),
  };
}

/** Always all five: the server refuses race columns that linger on a standard goal. */
export function raceColumns(values: GoalValues) {
  const isRace = isRaceGoal(values);
  const km = isRace ? numberOf(values.race_distance_km) : null;
  const seconds = isRace ? parseRaceTime(values.race_target_time) : null;
  return {
    goal_kind: values.goal_kind || 'standard',
    race_sport: (isRace && values.race_sport) || null,
    race_distance_m: km === null ? null : roundTo(km * 1000, 3),
    race_target_seconds: seconds === UNREADABLE_RACE_TIME ? null : seconds,
    is_primary_race: isRace && values.is_primary_race,
  };
}

/** What a race has in place of figures. */
const UNMEASURED = {
  start_value: '0',
  current_value: '0',
  target_value: '0',
  unit: '',
  linked_metric_keys: [],
};

function figureColumns(typed: GoalValues, saved?: Partial<Goal>): Partial<Goal> {
  const values = isRaceGoal(typed) ? { ...typed, ...UNMEASURED } : typed;
  const current = numberOf(values.current_value);
  const keys = values.linked_metric_keys;
  return {
    ...(!isGoalConsentLocked(saved) && {
      // A start of 0 would turn every descending goal into an ascending one.
      start_value: numberOf(values.start_value) ?? current ?? saved?.start_value ?? 0,
      current_value: current ?? saved?.current_value ?? 0,
    }),
    target_value: numberOf(values.target_value) ?? saved?.target_value ?? 0,
    unit: values.unit.trim(),
    linked_metric_keys: keys.length > 0 ? JSON.stringify(keys) : null,
    reducer: (followsMetrics(values) && values.reducer) || 'latest',
    reducer_window_days: hasWindow(values) ? numberOf(values.reducer_window_days) : null,
  };
}

/** A cleared field is sent as null: left out, it would come back with the next pull. */
export const goalColumns = (values: GoalValues, saved?: Partial<Goal>): Partial<Goal> => ({
  title: values.title.trim(),
  status: values.status,
  category: values.category || 'personal',
  deadline: values.deadline,
  phase_id: values.phase_id || null,
  ...figureColumns(values, saved),
  ...raceColumns(values),
});

/** Reaching a goal is dated by the change of status, and leaving that status takes the date back. */
export function completionColumns(status: Goal['status'], before?: Goal['status']): Partial<Goal> {
  const isCompleted = status === 'completed';
  if (isCompleted === (before === 'completed')) return {};
  return { completed_at: isCompleted ? new Date().toISOString() : null };
}

/**
 * Only what was edited: the server may have stored a newer reading since the form was opened, which
 * only another unit or kind replaces. The race columns always go together, those that weren't edited as
 * they are now.
 */
export function goalChanges(
  values: GoalValues,
  initial: GoalValues,
  saved: Partial<Goal>,
): Partial<Goal> {
  const columns = goalColumns(values, saved);
  const { current_value } = columns;
  const edited = changedFields(columns, goalColumns(initial, saved));
  const current = { ...goalValues(saved), ...changedFields(values, initial) };
  return {
    ...edited,
    ...(isRaceGoal(values) !== isRaceGoal(initial) && figureColumns(values, saved)),
    ...('unit' in edited && current_value !== undefined && { current_value }),
    ...completionColumns(edited.status ?? saved.status, saved.status),
    ...raceColumns(current),
  };
}

const METRIC_CATEGORY_TO_GOAL_CATEGORY: Readonly<Record<string, string>> = {
  // The system's own metrics are filed under their consent category.
  body: 'progress',
  body_weight: 'progress',
  body_composition: 'progress',
  body_measurements: 'progress',
  performance: 'training',
  activity: 'training',
  nutrition: 'nutrition',
};

export interface LinkedMetric {
  readonly unit?: string | null | undefined;
  readonly category?: string | null | undefined;
  readonly metric_key?: string | null | undefined;
  /** The client's newest reading, or the total of the last whole day. */
  readonly latest: number | null;
}

export type Derived = Partial<
  Pick<
    GoalValues,
    'unit' | 'category' | 'start_value' | 'current_value' | 'reducer' | 'reducer_window_days'
  >
>;

const LATEST = { reducer: 'latest', reducer_window_days: '' };
const DAY_TOTAL = { reducer: 'sum', reducer_window_days: '1' };

/** What linking a metric fills in: blank fields, and those that still hold what was `derived` before. */
export function prefillFromMetric(
  values: GoalValues,
  derived: Derived,
  metric: LinkedMetric,
  isLocked: boolean,
): Derived {
  const isFree = (name: keyof Derived) => !values[name].trim() || values[name] === derived[name];
  const category = METRIC_CATEGORY_TO_GOAL_CATEGORY[metric.category ?? ''] ?? '';
  const unitFits = isFree('unit') || goalUnitMatchesMetric(values.unit, metric.unit);
  // A goal for a day's total would never be reached by its last glass of water.
  const addsUp = dailyAggFor(metric.metric_key ?? '') === 'sum';
  // A stored goal doesn't tell which metric its own came from.
  const defaults = derived.reducer ? [derived] : [LATEST, DAY_TOTAL];
  const isReducedByDefault = defaults.some(
    ({ reducer, reducer_window_days }) =>
      values.reducer === reducer && values.reducer_window_days === reducer_window_days,
  );
  const reading = !isLocked && unitFits && textOf(metric.latest);
  // Each day begins without steps. From yesterday's 11,000, a target of 10,000 would be one for fewer.
  const start = addsUp && metric.category === 'activity' ? '0' : reading;
  return {
    ...(isReducedByDefault && (addsUp ? DAY_TOTAL : LATEST)),
    ...(isFree('unit') && { unit: metric.unit ?? '' }),
    ...(isFree('category') && { category }),
    ...(!isLocked && unitFits && isFree('start_value') && { start_value: start || '' }),
    ...(!isLocked && unitFits && isFree('current_value') && { current_value: reading || '' }),
  };
}
