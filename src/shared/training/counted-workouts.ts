/** For which planned day a workout counts. */
import { compareText } from '../core/compare-text';
import { groupBy } from '../core/group-by';
import { addDays, dateOnly, isoMonday } from '../days/civil-day';
import { isSameRow } from '../days/past-rows';
import { isDueWorkout, plannedWorkouts, type TrainingPlans } from './planned-days';

interface DoneWorkout {
  readonly workout_id?: string | null | undefined;
  readonly day: string;
}

export interface CountedWorkout<Workout> {
  readonly workout: Workout;
  readonly day: string;
}

/** From the day of a workout to that for which it may count: the nearest first, late before early. */
const OFFSETS = [-1, 1, -2, 2, -3, 3, -4, -5, -6] as const;

/** Workouts so many days before or after a range may change what counts for its days. */
export const DAYS_AROUND = 6;

/**
 * A workout counts for its own day if it was planned for that. Otherwise it makes up for the nearest
 * day of its week on which it was due and not done, up to three days early. Without such a day it is
 * an extra one of its own day. So each week has as many as were done in it.
 */
export function countedWorkouts<Workout extends DoneWorkout>(
  plans: TrainingPlans,
  done: readonly Workout[],
): readonly CountedWorkout<Workout>[] {
  const inOrder = [...done].sort((a, b) => compareText(a.day, b.day));
  const [first, last] = [inOrder[0]?.day, inOrder.at(-1)?.day];
  if (!first || !last) return [];
  const plannedOn = groupBy(
    plannedWorkouts(
      plans,
      addDays(first, Math.min(...OFFSETS)),
      addDays(last, Math.max(...OFFSETS)),
    ),
    ({ day }) => day,
  );
  const isPlannedOn = (day: string, { workout_id: id }: Workout) =>
    (plannedOn.get(day) ?? []).some((planned) => isDueWorkout(planned, id));

  const skipped = new Set(Array.from(plans.skipDates ?? [], dateOnly));
  const counted = inOrder
    .filter((workout) => isPlannedOn(workout.day, workout))
    .map((workout) => ({ workout, day: workout.day }));
  for (const workout of inOrder) {
    if (isPlannedOn(workout.day, workout)) continue;
    const same = counted.filter(
      (other) =>
        workout.workout_id && isSameRow(other.workout.workout_id ?? '', workout.workout_id),
    );
    // A workout that was logged twice on a day is still one.
    const again = same.find((other) => other.workout.day === workout.day);
    const isMissed = (day: string) =>
      isPlannedOn(day, workout) &&
      isoMonday(day) === isoMonday(workout.day) &&
      !skipped.has(day) &&
      !same.some((other) => other.day === day);
    const madeUp = OFFSETS.map((offset) => addDays(workout.day, offset)).find(isMissed);
    counted.push({ workout, day: again?.day ?? madeUp ?? workout.day });
  }
  return counted;
}
