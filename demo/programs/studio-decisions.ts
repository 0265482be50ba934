/*
 * Turns performed training into proposals to raise a reference value. It finds the exercises that
 * belong to the program through their planned exercise, then tests them against each rule of the
 * source. Nothing is stored here; `AssignedPrograms` filters out what has been reviewed.
 */
import { asRecord } from '@shared/core/guards';
import type { StudioDecision, StudioInstanceRecord } from '@shared/programs/studio-protocol';
import type { Database } from '../tables/database';
import type { Row } from '../tables/stored-table';
import { idsOf } from './studio-snapshot';

/**
 * Warm-ups are ignored and an unfinished working set counts as 0, so sets of 6, 6, 5 and 6 give 5
 * and miss a target of 6. Without sets the result must be 0, because `Math.min()` of nothing is
 * Infinity and would pass any target.
 */
function fewestReps(database: Database, entry: Row): number {
  const reps = database
    .find('workout_session_sets', (set) => set.workout_session_exercise_id === entry.id)
    .filter((set) => !set.is_warmup)
    .map((set) => (set.status === 'completed' ? Number(set.actual_reps ?? 0) : 0));
  return reps.length === 0 ? 0 : Math.min(...reps);
}

/** One proposal for each performed test entry whose working sets all reached the rule's target. */
export function proposedDecisions(
  database: Database,
  instance: StudioInstanceRecord,
): StudioDecision[] {
  const contextOf = (entry: Row) => {
    const planned = database.get('workout_exercises', entry.planned_exercise_id);
    return asRecord(asRecord(planned?.prescription).program_context);
  };
  const performed = database.find(
    'workout_session_exercises',
    (entry) => contextOf(entry).program_id === instance.id,
  );
  const { rules, references } = instance.source;
  return rules.flatMap(({ id: rule_id, reference_key, test_entry_id, increment, target_reps }) => {
    const reference = references.find(({ key }) => key === reference_key);
    // A rule with an unknown reference, or with a missing or zero increment or target, proposes
    // nothing.
    if (!reference || !increment || !target_reps) return [];
    const from = instance.reference_values[reference.key] ?? reference.example_value;
    // The id is built from the rule and the performed entry, so a later reading finds the verdict
    // stored for it.
    return performed
      .filter((entry) => contextOf(entry).source_entry_key === test_entry_id)
      .filter((entry) => fewestReps(database, entry) >= target_reps)
      .map((entry) => ({
        id: idsOf(instance.id).id('decision', rule_id, String(entry.id)),
        rule_id,
        reference_key: reference.key,
        from,
        to: from + increment,
        status: 'open',
        created_at: entry.updated_at,
      }));
  });
}
