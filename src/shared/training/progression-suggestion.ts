/** What the progression engine suggests, and whether its trainer is still asked about it. */
import { finiteOrNull } from '../core/numbers';
import type { TableRow } from '../sdk/table-row';
import { getSetFieldValue } from './set-metrics';
import type { SetPrescription } from './set-prescription';

export const toProgressionHistoryView = (row: TableRow<'progression_history'>) => ({
  id: row.id,
  ruleId: row.rule_id ?? null,
  ruleName: row.rule_name ?? null,
  exerciseId: row.exercise_id ?? null,
  exerciseName: row.exercise_name ?? null,
  action: row.action ?? 'unknown',
  date: row.date ?? null,
  oldWeight: finiteOrNull(row.old_weight),
  newWeight: finiteOrNull(row.new_weight),
  oldReps: finiteOrNull(row.old_reps),
  newReps: finiteOrNull(row.new_reps),
  oldSets: finiteOrNull(row.old_sets),
  newSets: finiteOrNull(row.new_sets),
  reasoning: row.reasoning ?? null,
  holdReason: row.hold_reason ?? null,
  weakestSetReps: finiteOrNull(row.weakest_set_reps),
  targetReps: finiteOrNull(row.target_reps),
  wasAccepted: row.was_accepted ?? false,
  wasAutomatic: row.was_automatic ?? false,
  createdAt: row.created_at,
});

export type ProgressionHistoryView = ReturnType<typeof toProgressionHistoryView>;

/** Never a hold: dismissing one would reset the engine's count of failures. */
export const isPendingSuggestion = (view: ProgressionHistoryView): boolean =>
  view.wasAutomatic && !view.wasAccepted && view.action !== 'hold';

/** The plan no longer holds the weight that was to change. The server would refuse it. */
export const isOutdatedSuggestion = (
  { oldWeight }: ProgressionHistoryView,
  sets: readonly SetPrescription[],
): boolean =>
  oldWeight !== null &&
  !sets.some(
    (set) =>
      !set.isWarmup && Math.abs((getSetFieldValue(set, 'weight') ?? Infinity) - oldWeight) < 0.01,
  );

/** What is for this exercise, or for every entry: rules, and what came of them. */
export const forExercise = <Each extends { readonly exerciseId: string | null }>(
  list: readonly Each[],
  exerciseId: string | null | undefined,
) => list.filter((each) => !exerciseId || !each.exerciseId || each.exerciseId === exerciseId);
