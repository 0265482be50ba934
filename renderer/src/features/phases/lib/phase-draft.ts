/*
 * Checks and tidies a phase form before it is saved. `phaseProblem` returns the first problem it
 * finds, or null. `finishPhaseDraft` drops outcomes without a number, so it should run only after
 * that check has passed.
 */
import type { PhaseFormData } from './phase-records';

/** The form while it is typed: an outcome may still lack its number. */
export interface PhaseDraft extends Omit<PhaseFormData, 'targetOutcomes'> {
  readonly targetOutcomes: readonly { readonly key: string; readonly value: number | null }[];
}

export function phaseProblem({ name, startDate, endDate, targetOutcomes }: PhaseDraft) {
  const keys = targetOutcomes.map(({ key }) => key.trim());
  if (!name.trim()) return 'nameRequired';
  if (!startDate) return 'startRequired';
  // The dates compare as text, year first. An end on the start day passes.
  if (endDate && endDate < startDate) return 'endBeforeStart';
  if (keys.includes('') || targetOutcomes.some(({ value }) => value === null))
    return 'outcomeIncomplete';
  // Compared after trimming, because both names would become one key when stored.
  return new Set(keys).size < keys.length ? 'outcomeRepeated' : null;
}

export const finishPhaseDraft = (draft: PhaseDraft): PhaseFormData => ({
  ...draft,
  name: draft.name.trim(),
  targetOutcomes: draft.targetOutcomes.flatMap(({ key, value }) =>
    value === null ? [] : { key: key.trim(), value },
  ),
});
