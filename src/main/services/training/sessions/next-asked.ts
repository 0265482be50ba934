/** Where a client is asked again for what they have just trained. */

import { workoutExceptions } from '@shared/contracts/day-overrides';
import { compareText } from '@shared/core/compare-text';
import { groupBy } from '@shared/core/group-by';
import { addDays } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import { parseSpecificDates } from '@shared/supplements/schedule';
import { countedWorkouts, DAYS_AROUND } from '@shared/training/counted-workouts';
import { isCurrentPlan, isDueWorkout, plannedWorkouts } from '@shared/training/planned-days';
import { isSessionFinished } from '@shared/training/session-status';
import type { ClientFrame } from '../../activity/client-frame';
import { sessionsInRange, workoutPlans } from '../../activity/rails/adherence-bundle';
import { storedOverrides } from '../../activity/schedule-reads';
import { isSameExercise } from './plan-rows';

const DAYS_AHEAD = 366;

/** The workouts that a client still has to do, by day. */
function comingWorkouts(client: ClientFrame) {
  const { reader, userId, timeZone, today } = client;
  const [from, to] = [addDays(today, -DAYS_AROUND), addDays(today, DAYS_AHEAD)];
  const plans = workoutPlans(client);
  const workouts = reader.rows('workouts', {
    where: { workout_plan_id: { in: plans.map(({ id }) => id) } },
  });
  const { skipDates, replacements } = workoutExceptions(
    storedOverrides(client, 'workout', from, to),
  );
  const training = { clientId: userId, plans, workouts, timeZone, skipDates, replacements };
  // Also those that were begun ahead of their day.
  const begun = sessionsInRange({ ...client, today: to }, { start: from, end: to }).filter(
    (session) => session.started_at || isSessionFinished(session),
  );
  const counted = countedWorkouts(training, begun);
  return plannedWorkouts(training, today, to)
    .filter(
      (due) =>
        !skipDates.includes(due.day) &&
        !counted.some(
          ({ day, workout }) => day === due.day && isDueWorkout(due, workout.workout_id),
        ),
    )
    .sort((a, b) => compareText(a.day, b.day));
}

/** A planned exercise with the workout and the plan that it belongs to. */
interface Asked {
  readonly exercise: TableRow<'workout_exercises'>;
  readonly workout: TableRow<'workouts'>;
  readonly plan: TableRow<'workout_plans'>;
}

/** By which a workout is known, in another week too. The first counts most. */
const MARKS = ['id', 'day_index', 'name', 'order_in_day'] as const;

/**
 * The same exercise where it is asked for next: in its own workout if that comes again, or in the one
 * most like it. Null if the client isn't asked for it any more.
 */
export function nextAsked(client: ClientFrame, trained: Asked): Asked | null {
  const { workout, plan, exercise } = trained;
  // The client trains it on whatever day they like.
  if (!workout.rrule && parseSpecificDates(workout.specific_dates).size === 0)
    return isCurrentPlan(plan, client) ? trained : null;

  const coming = comingWorkouts(client).filter((due) => due.plan.id === plan.id);
  const workout_id = { in: [workout.id, ...coming.map((due) => due.workout.id)] };
  const entries = client.reader
    .rows('workout_exercises', { where: { workout_id }, orderBy: { order_index: 'asc' } })
    .filter((entry) => isSameExercise(entry, exercise));
  const rounds = groupBy(entries, (entry) => entry.workout_id);
  // A lighter round of it may follow in the same workout.
  const round = rounds.get(workout.id)?.findIndex(({ id }) => id === exercise.id) ?? -1;
  const asking = coming.flatMap((due) => {
    const found = rounds.get(due.workout.id)?.[round];
    return found ? { ...due, exercise: found } : [];
  });
  const likeness = (other: Asked) =>
    MARKS.reduce((sum, mark) => 2 * sum + Number(other.workout[mark] === workout[mark]), 0);
  return asking.sort((a, b) => likeness(b) - likeness(a))[0] ?? null;
}
