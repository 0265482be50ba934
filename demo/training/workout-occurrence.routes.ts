/*
 * Stores changed exercise prescriptions for one workout on one day in an override row, and writes
 * to no other table. The handler checks the caller's right first, then that workout, client and
 * exercises belong together, and then that the override the caller saw is still the standing one.
 * The write comes last, so a refused request leaves the day as it was.
 */
import { asRecord, isRecord } from '@shared/core/guards';
import { badRequest, notFound, Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { nonEmptyText, record } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { versionConflict } from './conflict';
import { DAY_OVERRIDES, dayOf, overrideOf, ownerOf } from './day-overrides';

/** Changes the targets of a planned workout on one of its days. */
export const routes: RouteFamily = (parts) => {
  const { database, reach } = parts;

  return [
    route('PUT /api/v2/staff/workouts/:workoutId/occurrence', (call) => {
      reach.assert(call.caller, 'edit', DAY_OVERRIDES);
      const body = call.request.json();
      const workout = reach.row(call.caller, 'workouts', call.params.workoutId);
      const owner = ownerOf(parts, call, nonEmptyText(body, 'client_contract_id'));
      if (database.live('workout_plans', workout.workout_plan_id)?.user_id !== owner.user_id) {
        throw notFound('Workout');
      }
      const prescriptions = record(body, 'exercise_prescriptions');
      for (const [id, prescription] of Object.entries(prescriptions)) {
        if (!isRecord(prescription)) throw badRequest('A prescription must be an object');
        // An exercise that is gone or sits in another workout means the caller edited an outdated
        // workout, so this is a conflict.
        if (database.live('workout_exercises', id)?.workout_id !== workout.id) {
          throw versionConflict('The workout');
        }
      }

      const override_date = dayOf(body);
      const standing = overrideOf(parts, owner.user_id, 'workout', override_date);
      // On a day without an override both values must be absent from the body: a null differs from
      // undefined and counts as a conflict.
      const isExpected =
        standing?.id === body.expected_override_id &&
        standing?.updated_at === body.expected_updated_at;
      if (!isExpected) throw versionConflict('The day');
      if (standing?.mode === 'skip') throw new Refusal(409, 'DAY_SKIPPED', 'The day is skipped');

      const payload = asRecord(standing?.payload);
      // Replaces this workout's prescriptions as a whole and keeps the others: {7: a, 9: b} with c
      // for 9 becomes {7: a, 9: c}.
      const workout_prescriptions = {
        ...asRecord(payload.workout_prescriptions),
        [String(workout.id)]: prescriptions,
      };
      const created = { mode: 'note', note: null, created_by: call.caller.userId };
      return json(
        database.write(DAY_OVERRIDES, {
          ...(standing ? { id: standing.id } : created),
          ...owner,
          feature: 'workout',
          override_date,
          payload: { ...payload, workout_prescriptions },
        }),
      );
    }),
  ];
};
