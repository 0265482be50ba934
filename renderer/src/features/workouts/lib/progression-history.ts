/** What the progression engine decided, in words. */
import { isOneOf } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import type { TableRow } from '@shared/sdk/table-row';
import type { SetPrescription } from '@shared/training/set-prescription';
import type { TFunction } from 'i18next';
import { formatUpTo, loadScale, type UnitSystem, unitScale } from '@/lib/format';
import { hasStatus } from '@/lib/ipc';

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
  sets: readonly Pick<SetPrescription, 'weightKg' | 'isWarmup'>[],
): boolean =>
  oldWeight !== null &&
  !sets.some(
    ({ weightKg, isWarmup }) => !isWarmup && Math.abs((weightKg ?? Infinity) - oldWeight) < 0.01,
  );

const NAMED_ACTIONS = ['increase', 'weight_increase', 'deload', 'hold'] as const;

export function describeProgression(
  view: ProgressionHistoryView,
  t: TFunction,
  system?: UnitSystem,
  loadUnit?: string | null,
): string {
  const changes = (['Weight', 'Reps', 'Sets'] as const).flatMap((what) => {
    const [from, to] = [view[`old${what}`], view[`new${what}`]];
    if (from === null || to === null || from === to) return [];
    const { label: unit, toShown } =
      what === 'Weight' ? loadScale(loadUnit, system) : unitScale('');
    return t(`workouts.progressionRules.change${what}`, {
      from: formatUpTo(toShown(from), 2),
      to: formatUpTo(toShown(to), 2),
      unit,
    });
  });
  const action = isOneOf(NAMED_ACTIONS, view.action)
    ? t(`workouts.progressionRules.action.${view.action}`)
    : view.action;
  return [view.exerciseName, ...(changes.length > 0 ? changes : [action])]
    .filter(Boolean)
    .join(' · ');
}

const HOLD_TEXTS = new Map(
  Object.entries({
    target_not_met: 'holdTargetNotMet',
    missing_reps: 'holdMissingReps',
    no_completed_sets: 'holdNoCompletedSets',
    cannot_evaluate: 'holdCannotEvaluate',
    rpe_in_band: 'holdRpeInBand',
    rpe_missing: 'holdRpeMissing',
    weight_below_target: 'holdWeightBelowTarget',
    sets_incomplete: 'holdSetsIncomplete',
    step_below_rounding: 'holdStepBelowRounding',
    reps_not_logged: 'holdRepsNotLogged',
    rep_range_in_band: 'holdRepRangeInBand',
    time_based_unsupported: 'holdTimeBasedUnsupported',
  } as const),
);

export const hasStructuredHoldReason = (view: ProgressionHistoryView): boolean =>
  view.action === 'hold' && HOLD_TEXTS.has(view.holdReason ?? '');

export function describeHoldReason(view: ProgressionHistoryView, t: TFunction): string | null {
  if (view.action !== 'hold') return null;
  const key = HOLD_TEXTS.get(view.holdReason ?? '') ?? 'holdPlain';
  const { weakestSetReps: weakest, targetReps: target } = view;
  const namesNumbers = key === 'holdTargetNotMet' || key === 'holdRepRangeInBand';
  return namesNumbers && (weakest === null || target === null)
    ? t(`workouts.progressionRules.${key}Plain`)
    : t(`workouts.progressionRules.${key}`, { weakest, target });
}

export type ReviewAction = 'accept' | 'dismiss';

/** The prescription has changed since the suggestion was made. */
export const isSuggestionNotApplied = (error: unknown): boolean => hasStatus(error, 409);

export const reviewErrorMessage = (action: ReviewAction, error: unknown, t: TFunction): string =>
  action === 'accept' && isSuggestionNotApplied(error)
    ? t('workouts.progressionRules.acceptNotApplied')
    : t(`workouts.progressionRules.${action}Failed`);
