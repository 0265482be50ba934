/** What the progression engine decided, in words. */
import { isOneOf } from '@shared/core/guards';
import type { ProgressionHistoryView } from '@shared/training/progression-suggestion';
import type { TFunction } from 'i18next';
import { formatUpTo, loadScale, type UnitSystem, unitScale } from '@/lib/format';
import { hasStatus } from '@/lib/ipc';

/**
 * The actions that have a translation. Any other is shown as it was stored.
 */
const NAMED_ACTIONS = ['increase', 'weight_increase', 'deload', 'hold'] as const;

/**
 * Joins the exercise's name with what changed. From 40 to 42.5 in weight and 8 to 8 in reps, only
 * the weight is mentioned; the action's name stands in when nothing changed.
 */
export function describeProgression(
  view: ProgressionHistoryView,
  t: TFunction,
  system?: UnitSystem,
  loadUnit?: string | null,
): string {
  const changes = (['Weight', 'Reps', 'Sets'] as const).flatMap((what) => {
    // A value missing on either side counts as no change, as there would be nothing to put in its
    // place in the text.
    const [from, to] = [view[`old${what}`], view[`new${what}`]];
    if (from === null || to === null || from === to) return [];
    // Only a weight is converted to the unit it is shown in. Reps and sets go through with an
    // empty unit.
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

/**
 * Leads from a stored reason to the end of its translation key. As a Map it finds only these
 * entries, where a plain object would also answer to inherited names such as "constructor".
 */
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

/**
 * A missing reason is looked up as an empty text, which is not in the map, so it gives false.
 */
export const hasStructuredHoldReason = (view: ProgressionHistoryView): boolean =>
  view.action === 'hold' && HOLD_TEXTS.has(view.holdReason ?? '');

/**
 * Null for anything but a hold. A hold with a missing or unknown reason still gets a text, from
 * 'holdPlain'.
 */
export function describeHoldReason(view: ProgressionHistoryView, t: TFunction): string | null {
  if (view.action !== 'hold') return null;
  const key = HOLD_TEXTS.get(view.holdReason ?? '') ?? 'holdPlain';
  const { weakestSetReps: weakest, targetReps: target } = view;
  // These two texts have a variant without numbers, such as 'holdTargetNotMetPlain', for when
  // either number is null. The check is against null, so 0 reps are still named.
  const namesNumbers = key === 'holdTargetNotMet' || key === 'holdRepRangeInBand';
  return namesNumbers && (weakest === null || target === null)
    ? t(`workouts.progressionRules.${key}Plain`)
    : t(`workouts.progressionRules.${key}`, { weakest, target });
}

export type ReviewAction = 'accept' | 'dismiss';

/** The prescription has changed since the suggestion was made. */
export const isSuggestionNotApplied = (error: unknown): boolean => hasStatus(error, 409);

/**
 * A conflict has its own message only on accepting. On dismissing, it reads like any other
 * failure.
 */
export const reviewErrorMessage = (action: ReviewAction, error: unknown, t: TFunction): string =>
  action === 'accept' && isSuggestionNotApplied(error)
    ? t('workouts.progressionRules.acceptNotApplied')
    : t(`workouts.progressionRules.${action}Failed`);
