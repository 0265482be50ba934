/*
 * Derives one streak row per habit from its completions. Each derivation recounts from the
 * completion rows rather than adjusting a stored number, so a corrected or late entry changes the
 * result like any other.
 */
import { groupBy } from '@shared/core/group-by';
import { dateOnly } from '@shared/days/civil-day';
import type { DerivedRows } from '../tables/derived-rows';
import type { Row } from '../tables/stored-table';

/** A day goes on with a streak, ends it, or bridges it: a frozen or skipped one does neither. */
function streakOf(completions: readonly Row[]) {
  const days = [...groupBy(completions, (row) => dateOnly(row.scheduled_date) ?? '')].sort(
    ([a], [b]) => a.localeCompare(b),
  );
  const streak = {
    current_streak: 0,
    longest_streak: 0,
    last_completion_date: null as string | null,
  };
  // Several completions on one day add only one. If a day has both a missed and a completed dose,
  // the miss resets the streak, yet the day still becomes the last completion date. Days without a
  // row aren't noticed and don't break a streak.
  for (const [day, doses] of days) {
    const has = (status: string) => doses.some((dose) => dose.status === status);
    if (has('missed')) streak.current_streak = 0;
    else if (has('completed')) {
      streak.current_streak += 1;
      streak.longest_streak = Math.max(streak.longest_streak, streak.current_streak);
    }
    if (has('completed')) streak.last_completion_date = day;
  }
  return streak;
}

export const habitStreaks: DerivedRows = {
  table: 'habit_streaks',
  from: ['habit_completions'],
  keys: ['habit_id'],
  // The user and company are taken from the group's first completion.
  derive: (source, isWanted) =>
    [...groupBy(source.find('habit_completions', isWanted), ({ habit_id }) => habit_id)].flatMap(
      ([habit_id, [first, ...others]]) =>
        first
          ? {
              user_id: first.user_id,
              company_id: first.company_id,
              habit_id,
              ...streakOf([first, ...others]),
            }
          : [],
    ),
};
