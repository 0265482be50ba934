/*
 * Lets a trainer accept or dismiss a suggested change of weight. Both routes load the suggestion
 * through pendingSuggestion, which refuses one that is already settled, and close it through
 * settle. Accepting also rewrites the prescription of the workout entry, provided the entry still
 * has the old weight.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { parsePrescription, serializePrescription } from '@shared/training/prescription';
import { Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';

/**
 * A function, so that each refusal is a new error with its own stack.
 */
const outdated = () => new Refusal(409, 'PROGRESSION_OUTDATED', 'The suggestion no longer applies');

/** The entry's prescription with the suggested weight in every set that still has the old one. */
function progressed(entry: Row, suggestion: Row) {
  const prescription = parsePrescription(entry.prescription);
  const [before, weightKg] = [
    finiteOrNull(suggestion.old_weight),
    finiteOrNull(suggestion.new_weight),
  ];
  // If no set has the old weight any more, the entry was changed since and the suggestion is
  // refused. With an old weight of 60 and a new one of 62.5, sets of 60, 60 and 50 become 62.5,
  // 62.5 and 50.
  if (weightKg === null || !prescription.sets.some((set) => set.weightKg === before))
    throw outdated();
  const sets = prescription.sets.map((set) =>
    set.weightKg === before ? { ...set, weightKg } : set,
  );
  return serializePrescription({ ...prescription, sets });
}

/** A trainer's review of what the progression engine suggests. */
export const routes: RouteFamily = ({ database, reach, syncRows }) => {
  function pendingSuggestion({ params, caller }: Call): Row {
    reach.assert(caller, 'edit', 'workout_exercises');
    const row = reach.row(caller, 'progression_history', params.id);
    // A suggestion to hold changes nothing, so there is nothing to accept or dismiss.
    if (!row.was_automatic || row.was_accepted || row.action === 'hold') throw outdated();
    return row;
  }

  // Clearing was_automatic is what closes the suggestion for both answers: a dismissed one has
  // was_accepted false and would otherwise still look pending.
  const settle = ({ id }: Row, was_accepted: boolean) =>
    database.write('progression_history', { id, was_accepted, was_automatic: false });

  return [
    route('POST /api/v2/staff/progression-history/:id/accept', (call) => {
      const suggestion = pendingSuggestion(call);
      const entry = database.live('workout_exercises', suggestion.workout_exercise_id);
      if (!entry) throw outdated();
      // Worked out before settle runs, so an outdated suggestion is refused without being marked
      // as accepted.
      const prescription = progressed(entry, suggestion);
      const echo = syncRows.of({
        progression_history: [settle(suggestion, true)],
        workout_exercises: [database.write('workout_exercises', { id: entry.id, prescription })],
      });
      return json({ id: suggestion.id, ...echo });
    }),

    route('POST /api/v2/staff/progression-history/:id/dismiss', (call) => {
      const suggestion = pendingSuggestion(call);
      return json({
        id: suggestion.id,
        ...syncRows.of({ progression_history: [settle(suggestion, false)] }),
      });
    }),
  ];
};
