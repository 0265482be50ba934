/*
 * Gives the second client sessions that ended oddly or are still under way. `fill` first writes
 * two sessions from 92 and 94 days ago, then a swap log and a day override for those days, and
 * last a session that is running now. `addEntries` writes the exercises and sets of that running
 * session and hands back their volume, so it has to run before the session row is built. Rows
 * refer to each other by deriving the same id from the same words, without any lookup.
 */
import { sum } from '@shared/core/numbers';
import { MINUTE_MS } from '@shared/days/civil-day';
import { instantOf } from '../clock';
import type { Client, DataContext } from './demo-data';
import { EXERCISES, exerciseId } from './exercises.data';
import { loadOn, type PlannedDay, plannedId, SETS, WEEK, workoutId } from './plans.data';

const DONE_SETS = 2;

/** Sessions that didn't simply run to their end, for the second featured client. */
export function fill(context: DataContext): void {
  const { seed, add } = context;
  const client = context.people.clients[1];
  const [planned] = WEEK;
  if (!client || !planned) return;
  const owner = { user_id: client.id, client_contract_id: client.contractId };

  // Both days lie before the 90 days that sessions.data.ts fills, so neither can meet a regular
  // session. Status and completion vary separately: the abandoned session has no end, the other is
  // still in progress but has one.
  for (const [day, status, isCompleted] of [
    [-92, 'abandoned', false],
    [-94, 'in_progress', true],
  ] as const) {
    const id = seed.id('odd-session', day);
    const completed_at = isCompleted ? seed.instant(day, 11) : null;
    add(
      'workout_sessions',
      {
        id,
        ...owner,
        name: 'Probetraining',
        status,
        started_at: seed.instant(day, 10),
        completed_at,
      },
      seed.instant(day, 11),
    );
  }

  // Twenty minutes after the abandoned session began. The log points to it by repeating the words
  // 'odd-session' and -92, so a changed day has to change here too.
  const at = seed.instant(-92, 10, 20);
  add(
    'exercise_swap_logs',
    {
      id: seed.id('swap-log'),
      user_id: client.id,
      workout_session_id: seed.id('odd-session', -92),
      previous_exercise_id: exerciseId(seed, 'squat'),
      new_exercise_id: exerciseId(seed, 'lunge'),
      swapped_at: at,
      reason_note: 'Das Rack war besetzt.',
    },
    at,
  );
  const payload = { workout_id: workoutId(context, client, planned) };
  add(
    'day_overrides',
    {
      id: seed.id('replaced-day'),
      ...owner,
      feature: 'workout',
      mode: 'replace',
      override_date: seed.day(-94),
      payload,
    },
    at,
  );

  const id = seed.id('running-session');
  // Every time below counts from this start. The latest, after(16), is 19 minutes ago; anything
  // above 35 would lie in the future.
  const start = seed.now.getTime() - 35 * MINUTE_MS;
  const after = (minutes: number) => instantOf(start + minutes * MINUTE_MS);
  const total_volume_kg = addEntries(context, client, planned, id, after(10));
  add(
    'workout_sessions',
    {
      id,
      ...owner,
      workout_id: workoutId(context, client, planned),
      status: 'in_progress',
      scheduled_date: seed.day(0),
      started_at: after(0),
      pause_periods: [{ paused_at: after(12), resumed_at: after(16) }],
      total_volume_kg,
    },
    after(16),
  );
}

/** Returns the volume of the sets that are done. */
function addEntries(
  context: DataContext,
  client: Client,
  planned: PlannedDay,
  sessionId: string,
  at: ReturnType<typeof instantOf>,
): number {
  const { seed, add } = context;
  const volumes = planned.exercises.map((exercise, order_index) => {
    const { key, reps } = exercise;
    const id = seed.id('running-entry', key);
    const weight = loadOn(0, client, exercise);
    // DONE_SETS must not exceed SETS: the volume multiplies by it, while the loop below writes no
    // more than SETS rows.
    const done = order_index === 0 ? DONE_SETS : 0;
    // With 8 reps at 50 kg a set has 400, so the first exercise totals 800 and the others 0. An
    // exercise without a weight counts as 0.
    const volume_kg = reps * (weight ?? 0);
    add(
      'workout_session_exercises',
      {
        id,
        workout_session_id: sessionId,
        user_id: client.id,
        exercise_id: exerciseId(seed, key),
        planned_exercise_id: plannedId(context, client, planned, key),
        exercise_snapshot: { name: EXERCISES[key].en },
        order_index,
        status: done ? 'in_progress' : 'pending',
        total_volume_kg: done * volume_kg,
      },
      at,
    );
    const logged = {
      status: 'completed',
      actual_reps: reps,
      actual_weight_kg: weight,
      volume_kg,
      completed_at: at,
    };
    for (let set_number = 1; set_number <= SETS; set_number += 1) {
      // Later spreads win: a leg curl plans level 9 instead of its kilograms, while its logged
      // weight remains `weight`.
      add(
        'workout_session_sets',
        {
          id: seed.id('running-set', key, set_number),
          workout_session_exercise_id: id,
          user_id: client.id,
          set_number,
          planned_reps: reps,
          planned_weight_kg: weight,
          planned_rest_seconds: 120,
          ...(key === 'legCurl' && { load_display_unit: 'level', planned_weight_kg: 9 }),
          ...(set_number <= done && { effective_load_kg: weight, load_basis: 'lower_bound' }),
          ...(set_number <= done ? logged : { status: 'pending' }),
        },
        at,
      );
    }
    return done * volume_kg;
  });
  return sum(volumes);
}
