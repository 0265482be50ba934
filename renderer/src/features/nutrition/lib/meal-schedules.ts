/*
 * Turns stored meal schedules and their completions into items with defaults, and spreads the
 * schedules over calendar days. `scheduleDays` expands each item's recurrence rule within a window
 * around today, makes one copy of the item per day and groups the copies by that day. Completions
 * are separate items; `completionKey` builds the text by which one can be matched to a schedule
 * and day.
 */
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { normalizeMealType } from '@shared/nutrition/meal-types';
import { ruleDaysBetween } from '@shared/rrule/rule-days';
import type { TableRow } from '@shared/sdk/table-row';

const DAYS_BACK = 45;
const DAYS_AHEAD = 70;
/**
 * Stands in for the rule of a schedule that has none, so that single and repeating meals take the
 * same path.
 */
const ONCE = 'FREQ=DAILY;COUNT=1';

export function toListItem(row: TableRow<'meal_schedules'>) {
  // Missing, unreadable, zero and negative servings all end up as 1.
  const servings = finiteOrNull(row.servings) ?? 0;
  return {
    id: row.id,
    name: row.name ?? null,
    mealType: normalizeMealType(row.meal_type),
    scheduledDate: row.scheduled_date ?? '',
    scheduledTime: row.scheduled_time ?? null,
    servings: servings > 0 ? servings : 1,
    isCompleted: row.is_completed ?? false,
    completedAt: row.completed_at ?? null,
    recurrenceRule: row.recurrence_rule ?? null,
    recurrenceGroupId: row.recurrence_group_id ?? null,
    reminderEnabled: row.reminder_enabled ?? false,
    reminderMinutesBefore: row.reminder_minutes_before ?? null,
    notes: row.notes ?? null,
    mealTemplateId: row.meal_template_id ?? null,
  };
}

export type MealScheduleListItem = ReturnType<typeof toListItem>;

export const toCompletionItem = (row: TableRow<'meal_schedule_completions'>) => ({
  id: row.id,
  mealScheduleId: row.meal_schedule_id ?? '',
  scheduledDate: row.scheduled_date?.slice(0, 10) ?? '',
  status: row.status ?? null,
  completedAt: row.completed_at ?? null,
});

export type MealScheduleCompletionItem = ReturnType<typeof toCompletionItem>;

/**
 * Cuts a timestamp to its day, so that `2026-03-10T08:00` and `2026-03-10` give the same key.
 */
export const completionKey = (scheduleId: string, date: string) =>
  `${scheduleId}|${date.slice(0, 10)}`;

export const SCHEDULE_FILTERS = ['upcoming', 'past', 'all'] as const;
export type ScheduleFilter = (typeof SCHEDULE_FILTERS)[number];

export interface MealOccurrence {
  /** Its `scheduledDate` is the day of this occurrence. */
  readonly item: MealScheduleListItem;
  /**
   * The day stored on the schedule itself, kept because the item's own date is overwritten for
   * each occurrence.
   */
  readonly anchorDay: string;
}

/** The scheduled meals around today by day, the earliest day first. */
export function scheduleDays(
  items: readonly MealScheduleListItem[],
  today: string,
  filter: ScheduleFilter,
) {
  // `upcoming` runs from today to 70 days ahead, `past` from 45 days back to yesterday, and `all`
  // covers both.
  const from = filter === 'upcoming' ? today : addDays(today, -DAYS_BACK);
  const to = addDays(today, filter === 'past' ? -1 : DAYS_AHEAD);
  const occurrences = items.flatMap((item): MealOccurrence[] => {
    const anchorDay = item.scheduledDate.slice(0, 10);
    // `||` also replaces an empty rule, which `??` would let through.
    return ruleDaysBetween(item.recurrenceRule || ONCE, anchorDay, from, to).map(
      (scheduledDate) => ({ item: { ...item, scheduledDate }, anchorDay }),
    );
  });
  // Days in year-month-day form sort correctly as text, and grouping leaves no two equal.
  return [...groupBy(occurrences, ({ item }) => item.scheduledDate)]
    .map(([day, meals]) => ({ day, meals }))
    .sort((a, b) => (a.day < b.day ? -1 : 1));
}
