/**
 * Runs of consecutive active days, on the client's calendar. On the trainer's, a client far to the
 * east would lose a run with the first meal after midnight, and one far to the west every morning.
 */

import type { Streak } from '@shared/analytics/client-analytics';
import { addDays, dateOnly } from '@shared/days/civil-day';
import type { ClientDay } from '@shared/days/client-day';
import { dayKeyInZone, instantMs } from '@shared/days/client-day';
import { doseOutcome } from '@shared/supplements/dose-slots';
import type { ClientData, DiaryEntry } from './client-data';
import type { ProgressEntry } from './progress-entries';
import { isoInstant, latestOf } from './time-spans';

/** An instant, or a stored day that is the same day everywhere. */
type Activity = number | string | null | undefined;

type StreakRows = Pick<
  ClientData,
  'completedSessions' | 'supplementItems' | 'supplementCompletions' | keyof ClientDay
> & {
  readonly progressEntries: readonly Pick<ProgressEntry, 'at' | 'sample'>[];
  readonly nutritionEntries: readonly DiaryEntry[];
};

function streakOf(
  type: Streak['type'],
  activities: readonly Activity[],
  { timeZone, today }: ClientDay,
): Streak {
  // A meal can be logged ahead.
  const days = [...new Set(activities.flatMap((each) => dayKeyInZone(each, timeZone) ?? []))]
    .filter((day) => day <= today)
    .sort();
  let [run, longest, previous] = [0, 0, ''];
  for (const day of days) {
    run = addDays(day, -1) === previous ? run + 1 : 1;
    longest = Math.max(longest, run);
    previous = day;
  }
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
      data,
    ),
    streakOf(
      'progress-tracking',
      data.progressEntries
        .filter(({ sample }) => sample?.sourceType !== 'trainer')
        .map(({ at, sample }) => sample?.civilDay ?? at),
      data,
    ),
    streakOf('plan-adherence', [...meals, ...takenDoses(data)], data),
  ];
}
