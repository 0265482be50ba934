/** The one definition of a habit's doses due and adherence. Windows are day keys, both included. */
import { percentOf } from '@shared/core/numbers';
import {
  addDays,
  dateOnly,
  eachDay,
  earlierDay,
  isoWeekday,
  laterDay,
} from '@shared/days/civil-day';
import { ruleDaysBetween } from '@shared/rrule/rule-days';
import { todayLocalKey } from '@shared/text/format-date';
import { isHabitPauseActive } from '@/features/habits/lib/habit-pause';

/**
 * Columns may arrive as null or be left out altogether, and the code below treats both alike.
 */
type Maybe<T> = T | null | undefined;

export interface HabitSchedule {
  /**
   * Only 'rrule', 'weekdays' and 'weekly_target' are told apart; a habit with any other kind is
   * due on each day that is not paused.
   */
  readonly scheduleKind: string;
  /** ISO weekdays. */
  readonly weekdays?: Maybe<readonly number[]>;
  readonly weeklyTargetCount?: Maybe<number>;
  readonly rruleString?: Maybe<string>;
  readonly scheduledTimes?: Maybe<readonly string[]>;
  readonly startDate?: Maybe<string>;
  readonly endDate?: Maybe<string>;
  readonly pausedFrom?: Maybe<string>;
  readonly pausedUntil?: Maybe<string>;
}

export interface HabitDose {
  readonly scheduledDate: string;
  readonly status: string;
}

/**
 * The `today` passed here is the day being asked about, not the current date, so one pause can be
 * tested against each day of a past window.
 */
export const isPausedOn = ({ pausedFrom, pausedUntil }: HabitSchedule, today: string): boolean =>
  isHabitPauseActive(pausedUntil, { pausedFrom, today });

/** For a weekly target: the expected completions, which may be a fraction. */
export function scheduledHabitDaysInWindow(habit: HabitSchedule, from: string, to: string): number {
  // The window is clipped to the habit's own life. A missing start or end leaves that side of the
  // window as it was asked for.
  const start = dateOnly(habit.startDate);
  const first = laterDay(from, start ?? from);
  const last = earlierDay(to, dateOnly(habit.endDate) ?? to);
  // No overlap, such as a habit that starts after the window ends, means that nothing is due.
  if (first > last) return 0;
  const kind = habit.scheduleKind;
  // The rule is given the habit's own start and not the clipped first day, so that a rule like
  // every second day does not shift with the window.
  const days = (
    kind === 'rrule'
      ? ruleDaysBetween(habit.rruleString, start ?? first, first, last)
      : eachDay(first, last)
  ).filter((day) => !isPausedOn(habit, day));
  // Without a list of weekdays no day matches, and the count is 0.
  if (kind === 'weekdays')
    return days.filter((day) => habit.weekdays?.includes(isoWeekday(day))).length;
  // A target of 3 over 28 unpaused days gives 3 * 28 / 7 = 12. Paused days lower the target in
  // proportion, and a missing or negative target counts as 0.
  if (kind === 'weekly_target')
    return (Math.max(0, habit.weeklyTargetCount ?? 0) * days.length) / 7;
  // The set counts a day once, even if the rule should yield it twice.
  return new Set(days).size;
}

/**
 * Ten due days with two times each make 20 doses. Without times a due day counts as one dose, and
 * a weekly target ignores the times, since it already counts completions.
 */
export const scheduledDosesInWindow = (habit: HabitSchedule, from: string, to: string): number =>
  scheduledHabitDaysInWindow(habit, from, to) *
  ((habit.scheduleKind !== 'weekly_target' && habit.scheduledTimes?.length) || 1);

/** Counts on any day of the window, due or not. */
export const completedScheduledDosesInWindow = (
  completions: readonly HabitDose[],
  from: string,
  to: string,
): number =>
  completions.filter(({ scheduledDate, status }) => {
    // Only the day part is compared, so a dose with a time of day still falls within the last day
    // of the window.
    const day = scheduledDate.slice(0, 10);
    return (status === 'completed' || status === 'frozen') && from <= day && day <= to;
  }).length;

/** Whole percent, at most 100; 0 when nothing is due. */
export const computeAdherenceInWindow = (
  habit: HabitSchedule,
  completions: readonly HabitDose[],
  from: string,
  to: string,
): number =>
  Math.min(
    100,
    percentOf(
      completedScheduledDosesInWindow(completions, from, to),
      scheduledDosesInWindow(habit, from, to),
    ) ?? 0,
  );

/** Over the last 30 days of this machine's calendar. */
export const computeAdherence = (
  habit: HabitSchedule,
  completions: readonly HabitDose[],
  today = todayLocalKey(),
): number => computeAdherenceInWindow(habit, completions, addDays(today, -29), today);
