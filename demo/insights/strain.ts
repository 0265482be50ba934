/*
 * Converts heart rate readings into a strain figure for each of the last seven days and for the
 * workouts completed in them. `wearableBlock` first gives each reading a length in minutes, then
 * groups these stretches by local day or picks them by session, and `strainOf` turns either
 * selection into a score. The readings must come oldest first, as a length is the gap to the next
 * one.
 */
import { groupBy } from '@shared/core/group-by';
import { sum } from '@shared/core/numbers';
import { localDay } from '@shared/days/client-day';
import type { WearableBlock, WearableEntry } from '@shared/insights/recovery';
import { sleepScore } from './sleep';
import type { Subject } from './subject';
import { completedSessions } from './training-log';

const DAYS = 7;
const DAY_MIN = 24 * 60;
const LEAST_MEASURED_MIN = 8 * 60;
/** A reading covers the time until the next, up to this. */
const READING_MIN = 60;
const PULSE = { rest: 55, max: 190 };
/** The load at which the strain reaches about two thirds of its scale. */
const LOAD_SCALE = 60;

interface Stretch {
  readonly bpm: number;
  readonly minutes: number;
}

/** Time counts by the square of the pulse reserve in use; the scale saturates at 21. */
function strainOf(stretches: readonly Stretch[]): number {
  const reserve = (bpm: number) => Math.max(0, bpm - PULSE.rest) / (PULSE.max - PULSE.rest);
  const load = sum(stretches.map(({ bpm, minutes }) => minutes * reserve(bpm) ** 2));
  // An hour at 122.5 bpm uses half the reserve, so its load is 60 * 0.25 = 15 and its strain about
  // 4.6.
  return 21 * (1 - Math.exp(-load / LOAD_SCALE));
}

/** Null for a client whose pulse is recorded in workouts only, or never. */
export function wearableBlock(subject: Subject): WearableBlock | null {
  const readings = subject.readings('heart_rate').map((row) => ({
    at: Date.parse(String(row.measured_at)),
    bpm: Number(row.value_number),
    sessionId: row.session_id,
  }));
  // `every` holds for an empty list too, so a client without readings leaves here.
  if (readings.every(({ sessionId }) => sessionId)) return null;
  // After a gap of three hours only 60 minutes count, and the rest lowers the day's coverage. The
  // last reading has no successor and counts 0 minutes.
  const stretches = readings.map((reading, index) => ({
    ...reading,
    minutes: Math.min(READING_MIN, ((readings[index + 1]?.at ?? reading.at) - reading.at) / 60_000),
  }));
  // A stretch across midnight belongs wholly to the day on which it starts.
  const byDay = groupBy(stretches, ({ at }) => localDay(at, subject.zone));

  function dayEntry(day: string): WearableEntry {
    const own = byDay.get(day) ?? [];
    const measured = sum(own.map(({ minutes }) => minutes));
    const provisional = day === subject.today;
    const basis = { day, provisional, coverage: Math.min(1, measured / DAY_MIN) };
    if (measured < LEAST_MEASURED_MIN) return { ...basis, reason: 'insufficient_coverage' };
    // Today is still running, so it is marked provisional and never partial.
    return { ...basis, score: strainOf(own), partial: !provisional && basis.coverage < 0.8 };
  }

  // Newest first, so `slice(1)` leaves out today, which has its own entry.
  const days = subject.lastDays(DAYS).reverse();
  return {
    withheld: false,
    today: dayEntry(subject.today),
    days: days.slice(1).map(dayEntry),
    workouts: completedSessions(subject)
      .filter(({ day }) => days.includes(day))
      .reverse()
      .map(({ id, name, workout_id }) => {
        const title = String(
          name ?? subject.parts.database.get('workouts', workout_id)?.name ?? '',
        );
        // The last stretch of a workout reaches to a reading after it, so it is dropped. A workout
        // with a single reading therefore has no score.
        const own = stretches.filter(({ sessionId }) => sessionId === id).slice(0, -1);
        return own.length > 0
          ? { title, score: strainOf(own) }
          : { title, reason: 'no_training_pulse' };
      }),
    sleep: sleepScore(subject),
  };
}
