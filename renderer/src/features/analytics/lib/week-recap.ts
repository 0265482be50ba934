/*
 * Folds a client's sessions and metric entries into one cell per requested day, with days reckoned
 * in the given zone. All cells are created first, so a day without data still has one, and records
 * outside the requested days are ignored.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { addDays, eachDay, isoMonday } from '@shared/days/civil-day';
import { dayKeyInZone, todayInZone, workoutDayBy } from '@shared/days/client-day';
import { allKeysFor } from '@shared/metrics/keys';
import { compareNewestEntryFirst } from '@shared/metrics/newest-entry';
import type { RowFields } from '@shared/sdk/table-row';
import { isSessionCompleted } from '@shared/training/session-status';

type Session = RowFields<
  'workout_sessions',
  'name' | 'status' | 'scheduled_date' | 'started_at' | 'completed_at'
>;
type Entry = RowFields<
  'metric_entries',
  'metric_key' | 'value_number' | 'measured_at' | 'created_at'
>;

export interface WeekRecapCell {
  session: Session | null;
  metricCount: number;
  moodSum: number;
  moodCount: number;
  /** Kilograms, as measured last that day. */
  weight: number | null;
}

/** Monday to Sunday. */
export const getWeekDayKeys = (day: string): string[] =>
  eachDay(isoMonday(day), addDays(isoMonday(day), 6));

export function foldWeekRecap(
  days: readonly string[],
  sessions: readonly Session[],
  entries: readonly Entry[],
  zone: string,
): ReadonlyMap<string, WeekRecapCell> {
  const cells = new Map<string, WeekRecapCell>(
    days.map((day) => [
      day,
      { session: null, metricCount: 0, moodSum: 0, moodCount: 0, weight: null },
    ]),
  );
  for (const session of sessions) {
    const day = workoutDayBy(todayInZone(zone), session.scheduled_date, session.started_at, zone);
    const cell = cells.get(day ?? '');
    // With several completed sessions on one day, the last in input order stays.
    if (cell && isSessionCompleted(session)) cell.session = session;
  }
  // The swapped arguments turn newest first into oldest first, so that a later weight overwrites
  // an earlier one.
  for (const entry of entries.toSorted((a, b) => compareNewestEntryFirst(b, a))) {
    const cell = cells.get(dayKeyInZone(entry.measured_at, zone) ?? '');
    if (!cell) continue;
    // Counted before the value is checked: an entry without a finite number still raises this
    // count, but leaves weight and mood alone.
    cell.metricCount += 1;
    const value = finiteOrNull(entry.value_number);
    const isOf = (key: string) => allKeysFor(key).includes(entry.metric_key ?? '');
    if (value === null) continue;
    if (isOf('body_weight')) cell.weight = value;
    if (isOf('mood')) {
      // Moods of 6 and 8 leave a sum of 14 and a count of 2.
      cell.moodSum += value;
      cell.moodCount += 1;
    }
  }
  return cells;
}
