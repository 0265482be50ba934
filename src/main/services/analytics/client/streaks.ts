/** Runs of consecutive active days, on this machine's calendar. */
import type { Streak } from '@shared/analytics/client-analytics';
import { addDays, dateOnly } from '@shared/days/civil-day';
import { instantMs, localDay } from '@shared/days/client-day';
import { doseOutcome } from '@shared/supplements/dose-slots';
import type { ClientData, DiaryEntry } from './client-data';
import { isoInstant, latestOf, type Timed } from './time-spans';

/** An instant, or a stored day that is the same day everywhere. */
type Activity = number | string | null | undefined;

type StreakRows = Pick<
  ClientData,
  'completedSessions' | 'supplementItems' | 'supplementCompletions' | 'now'
> & {
  readonly progressEntries: readonly Timed[];
  readonly nutritionEntries: readonly DiaryEntry[];
};

function streakOf(type: Streak['type'], activities: readonly Activity[], now: number): Streak {
  const days = [...new Set(activities.flatMap((activity) => localDay(activity) ?? []))].sort();
  let [run, longest, previous] = [0, 0, ''];
  for (const day of days) {
    run = addDays(day, -1) === previous ? run + 1 : 1;
    longest = Math.max(longest, run);
    previous = day;
  }
  const today = localDay(now) ?? '';
  const isActive = previous === today || previous === addDays(today, -1);
  const last = latestOf(activities.flatMap((activity) => instantMs(activity) ?? []));
  return {
    type,
    current: isActive ? run : 0,
    longest,
    isActive,
    ...(last !== null && { lastActiveDate: isoInstant(last) }),
  };
}

function takenDoses({ supplementItems, supplementCompletions }: StreakRows): Activity[] {
  const items = new Set<unknown>(supplementItems.map(({ id }) => id));
  return supplementCompletions
    .filter(({ plan_item_id, status, completed_at }) => {
      // A skip is stamped as completed, too.
      const outcome = doseOutcome(status) ?? (completed_at ? 'taken' : null);
      return outcome === 'taken' && items.has(plan_item_id);
    })
    .map(({ completed_at, scheduled_date }) => completed_at ?? dateOnly(scheduled_date));
}

export function calculateStreaks(data: StreakRows): Streak[] {
  const meals = data.nutritionEntries.map((entry) => dateOnly(entry.entry_date));
  return [
    streakOf(
      'workout',
      data.completedSessions.map(({ at }) => at),
      data.now,
    ),
    streakOf(
      'progress-tracking',
      data.progressEntries.map(({ at }) => at),
      data.now,
    ),
    streakOf('plan-adherence', [...meals, ...takenDoses(data)], data.now),
  ];
}
