/** How far a goal has come, in value and in time. */

import { isOneOf, isText, parseJson } from '../core/guards';
import { clamp, finiteOrNull } from '../core/numbers';
import { dateOnly, daysBetween } from '../days/civil-day';
import { localDay } from '../days/client-day';
import type { TableRow } from '../sdk/table-row';

/**
 * What a value may lose where it is kept with two decimals: 310 lb comes back as 140.61 kg. It is less than
 * a step of them, which a ratio has far to go for.
 */
export const GOAL_EPSILON = 0.006;
export const GOAL_CONSENT_MISSING = 'consent_missing';

export type GoalStatus = NonNullable<TableRow<'client_goals'>['status']>;

/** Older rows say "in_progress", and the first ones nothing. */
export const isGoalInProgress = ({ status }: { readonly status?: GoalStatus | null }): boolean =>
  isOneOf(['active', 'in_progress'], status ?? 'active');

/** The statuses of a goal that nobody pursues any more. */
export const CLOSED_GOAL_STATUSES = [
  'completed',
  'abandoned',
] as const satisfies readonly GoalStatus[];

export type GoalDirection = 'increase' | 'decrease' | 'none';

export interface GoalProximity {
  /** 0 to 1. */
  readonly fraction: number;
  /** Not clamped; null without a range. */
  readonly rawFraction: number | null;
  readonly direction: GoalDirection;
  readonly hasRange: boolean;
  readonly baseline: number | null;
  readonly overshoot: boolean;
  readonly regressed: boolean;
  readonly reached: boolean;
  /** The goal still holds the zeros it was created with: nobody has measured it. */
  readonly defaultBaseline: boolean;
}

const NO_RANGE: GoalProximity = {
  fraction: 0,
  rawFraction: null,
  direction: 'none',
  hasRange: false,
  baseline: null,
  overshoot: false,
  regressed: false,
  reached: false,
  defaultBaseline: false,
};

const isNearZero = (value: number): boolean => Math.abs(value) < GOAL_EPSILON;

/** The way from start to target that a goal has covered, in the goal's own direction. */
export function goalProximity(
  startValue: unknown,
  currentValue: unknown,
  targetValue: unknown,
): GoalProximity {
  const start = finiteOrNull(startValue);
  const current = finiteOrNull(currentValue);
  const target = finiteOrNull(targetValue);
  if (current === null || target === null) return { ...NO_RANGE, baseline: start };
  if (isNearZero(start ?? 0) && isNearZero(current)) {
    return { ...NO_RANGE, baseline: start ?? 0, defaultBaseline: true };
  }

  const baseline = start ?? current;
  const range = target - baseline;
  if (isNearZero(range)) {
    return { ...NO_RANGE, baseline, reached: milestoneReached('none', current, target) };
  }

  // Adding 0 turns the -0 of an unmoved falling goal into 0.
  const raw = (current - baseline) / range + 0;
  const direction = range > 0 ? 'increase' : 'decrease';
  return {
    fraction: clamp(raw, 0, 1),
    rawFraction: raw,
    direction,
    hasRange: true,
    baseline,
    overshoot: raw > 1,
    regressed: raw < 0,
    reached: milestoneReached(direction, current, target),
    defaultBaseline: false,
  };
}

/** Never below 0, but not capped: a goal past its target shows more than 100. */
export function calcProgressPercent(start: unknown, current: unknown, target: unknown): number {
  const { rawFraction, reached } = goalProximity(start, current, target);
  if (rawFraction === null) return reached ? 100 : 0;
  return Math.max(0, rawFraction * 100);
}

/** The same as a whole number, which rounding never makes 100 before the goal is reached. */
export function wholePercent({ rawFraction, reached }: GoalProximity): number {
  const percent = Math.max(0, Math.round((rawFraction ?? 0) * 100));
  return reached ? Math.max(100, percent) : Math.min(99, percent);
}

/** A value exactly on the milestone has reached it. */
export function milestoneReached(
  direction: GoalDirection,
  currentValue: unknown,
  milestoneValue: unknown,
): boolean {
  const [current, milestone] = [finiteOrNull(currentValue), finiteOrNull(milestoneValue)];
  if (current === null || milestone === null) return false;
  if (isNearZero(current - milestone)) return true;
  return direction === (current > milestone ? 'increase' : 'decrease');
}

/** A milestone's place along the goal's bar in percent; null when it doesn't fall on the bar. */
export function milestonePosition(
  { hasRange, baseline }: GoalProximity,
  targetValue: unknown,
  milestoneValue: unknown,
): number | null {
  const [target, milestone] = [finiteOrNull(targetValue), finiteOrNull(milestoneValue)];
  if (!hasRange || baseline === null || target === null || milestone === null) return null;
  const position = ((milestone - baseline) / (target - baseline)) * 100;
  return position > 0 && position <= 100 ? position : null;
}

/** The server zeroes the values of such a goal; they are not readings and must not be shown. */
export const isGoalConsentLocked = (
  goal: { readonly consent_state?: string | null } | null | undefined,
): boolean => goal?.consent_state === GOAL_CONSENT_MISSING;

/** The metric keys of a goal: a JSON list, or in older rows one bare key. */
export function parseLinkedKeys(raw: string | null | undefined): string[] {
  const parsed = parseJson(raw ?? '');
  if (parsed === undefined) return raw?.trim() ? [raw.trim()] : [];
  return Array.isArray(parsed) ? parsed.filter(isText).filter(Boolean) : [];
}

type GoalValues = Pick<
  TableRow<'client_goals'>,
  | 'goal_kind'
  | 'consent_state'
  | 'linked_metric_keys'
  | 'start_value'
  | 'current_value'
  | 'target_value'
>;

/** A race has a day, a distance and a time: it follows no metric, and its other figures mean nothing. */
export const isRaceGoal = ({ goal_kind }: Pick<GoalValues, 'goal_kind'>): boolean =>
  goal_kind === 'race';

export const followedKeys = (goal: Pick<GoalValues, 'goal_kind' | 'linked_metric_keys'>) =>
  isRaceGoal(goal) ? [] : parseLinkedKeys(goal.linked_metric_keys);

/** Without the zeros that a locked goal, or one whose metric was never measured, holds. */
export function goalReadings(goal: GoalValues) {
  if (isRaceGoal(goal)) return { start: null, current: null, target: null };
  const { start_value, current_value, target_value } = goal;
  const isUnread =
    isGoalConsentLocked(goal) ||
    (parseLinkedKeys(goal.linked_metric_keys).length > 0 &&
      goalProximity(start_value, current_value, target_value).defaultBaseline);
  return {
    start: isUnread ? null : finiteOrNull(start_value),
    current: isUnread ? null : finiteOrNull(current_value),
    target: finiteOrNull(target_value),
  };
}

/** How far a stored goal has come. */
export function proximityOf(goal: GoalValues): GoalProximity {
  const { start, current, target } = goalReadings(goal);
  return goalProximity(start, current, target);
}

/** Whether the goal's value has passed one of its milestones, ticked off or not. */
export function hasPassed(goal: GoalValues, milestoneValue: unknown): boolean {
  const { hasRange, direction } = proximityOf(goal);
  return hasRange && milestoneReached(direction, goal.current_value, milestoneValue);
}

/** A day key, a timestamp (read by its written day) or a date on this machine's calendar. */
type GoalDay = string | Date | null | undefined;

const dayOf = (value: GoalDay): string | null =>
  value instanceof Date ? localDay(value) : dateOnly(value);

export interface GoalTimeProgress {
  readonly hasWindow: boolean;
  readonly totalDays: number;
  readonly elapsedDays: number;
  /** Negative after the deadline; null without one. */
  readonly remainingDays: number | null;
  readonly fraction: number;
  readonly overdue: boolean;
}

export const goalStartDay = (goal: {
  readonly entry_date?: GoalDay;
  readonly created_at?: GoalDay;
}): string | null => dateOnly(goal.entry_date) ?? dateOnly(goal.created_at);

export function goalTimeProgress(goal: {
  readonly start?: GoalDay;
  readonly deadline?: GoalDay;
  readonly now?: GoalDay;
}): GoalTimeProgress {
  const [start, deadline] = [dayOf(goal.start), dayOf(goal.deadline)];
  const today = dayOf(goal.now ?? new Date());
  const totalDays = start && deadline ? Math.max(0, daysBetween(start, deadline)) : 0;
  const elapsedDays = start && today ? clamp(daysBetween(start, today), 0, totalDays) : 0;
  const remainingDays = deadline && today ? daysBetween(today, deadline) : null;
  const overdue = remainingDays !== null && remainingDays < 0;
  return {
    hasWindow: totalDays > 0,
    totalDays,
    elapsedDays,
    remainingDays,
    // The deadline may have passed before the goal was set.
    fraction: totalDays > 0 ? elapsedDays / totalDays : Number(overdue),
    overdue,
  };
}

/** Nothing is late about a goal that was reached or given up. */
export const isGoalOverdue = (
  { status }: { readonly status?: GoalStatus | null | undefined },
  time: Pick<GoalTimeProgress, 'overdue'>,
): boolean => time.overdue && !isOneOf(CLOSED_GOAL_STATUSES, status);

/** The share of the way by which a goal may trail its time before it is at risk. */
const SLACK = 0.1;

/** Overdue, or further behind than its time. A goal that nobody has measured yet is neither. */
export const isGoalAtRisk = (
  { hasRange, reached, fraction }: GoalProximity,
  time: GoalTimeProgress,
): boolean => hasRange && !reached && (time.overdue || fraction < time.fraction - SLACK);
