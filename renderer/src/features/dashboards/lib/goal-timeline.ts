/*
 * Files completed goals under date headings and words their age. Each completion becomes a day key
 * of this machine's calendar, groupIdOf turns that into a group id, and the id decides the
 * heading.
 */
import type { GoalCompletionEvent } from '@shared/analytics/goal-rollups';
import { groupBy } from '@shared/core/group-by';
import { addDays, isoMonday } from '@shared/days/civil-day';
import type { TFunction } from 'i18next';
import { formatMonthYear, formatPastDay, machineDayKey } from '@/lib/format/dates';

export interface DateGroup {
  readonly id: string;
  readonly label: string;
  readonly events: readonly GoalCompletionEvent[];
}

const NAMED: Readonly<Record<string, 'groupToday' | 'groupYesterday' | 'groupThisWeek'>> = {
  today: 'groupToday',
  yesterday: 'groupYesterday',
  week: 'groupThisWeek',
};

/** Compares calendar days, so that a day of 23 or 25 hours is still one day. */
function groupIdOf(day: string, today: string): string {
  // Day keys compare correctly as text because year, month and day stand in that order. A day
  // ahead of this clock counts as today.
  if (day >= today) return 'today';
  // Has to come before the week: on a Monday, yesterday lies in the week before.
  if (day >= addDays(today, -1)) return 'yesterday';
  return day >= isoMonday(today) ? 'week' : `m:${day.slice(0, 7)}`;
}

export function groupByDate(
  all: readonly GoalCompletionEvent[],
  now: Date,
  t: TFunction,
): DateGroup[] {
  const today = machineDayKey(now);
  const groups = groupBy(all, (event) => groupIdOf(machineDayKey(event.completed_at), today));
  return [...groups].map(([id, events]) => {
    const named = NAMED[id];
    // All events of a month group share the month, so the first one is enough to name it.
    const label = named
      ? t(`analytics.goalsTimeline.${named}`)
      : formatMonthYear(events[0]?.completed_at);
    return { id, label, events };
  });
}

export function relativeCompletion(completedAt: string, now: Date, t: TFunction): string {
  // Rounding down at each step means that 239 minutes are 3 hours, and that a time in the future
  // stays below one minute.
  const minutes = Math.floor((now.getTime() - Date.parse(completedAt)) / 60_000);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (minutes < 1) return t('analytics.goalsTimeline.justNow');
  if (hours < 1) return t('analytics.goalsTimeline.minutesAgo', { count: minutes });
  if (days < 1) return t('analytics.goalsTimeline.hoursAgo', { count: hours });
  return days < 7
    ? t('analytics.goalsTimeline.daysAgo', { count: days })
    : formatPastDay(completedAt);
}
