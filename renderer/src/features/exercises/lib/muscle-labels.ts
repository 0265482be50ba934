import { groupBy } from '@shared/core/group-by';
import type { MuscleEngagement } from '@shared/exercises/exercise-columns';
import { muscleIdLabel, muscleName } from '@shared/training/muscle-names';
import { ROLE_RANK } from '@shared/training/muscle-roles';
import { muscleFullName, wholeMuscleOf } from '@shared/training/muscle-taxonomy';

type Engagement = Pick<MuscleEngagement, 'muscleId' | 'muscleName' | 'role'>;

export interface CompactEngagement extends Engagement {
  /** It covers several heads of its muscle. */
  readonly merged?: true;
}

/** One entry for each muscle, in the strongest role of its heads. */
export const compactMuscleEngagements = (list: readonly Engagement[]): CompactEngagement[] =>
  [...groupBy(list, ({ muscleId }) => wholeMuscleOf(muscleId)).values()].flatMap((heads) => {
    const strongest = Math.max(...heads.map(({ role }) => ROLE_RANK[role]));
    const [first, ...others] = heads.filter(({ role }) => ROLE_RANK[role] === strongest);
    if (!first) return [];
    return others.length > 0 ? { ...first, merged: true as const } : first;
  });

/** Without a name of its own, an engagement has been stored with its id or the English one. */
export function shownMuscleName(muscleId: string, stored: string, language: string): string {
  const isNamed = stored !== muscleId && stored !== muscleFullName(muscleId);
  return isNamed ? stored : muscleName(muscleId, language);
}

/** What to store for a name that was typed over the shown one. */
export const storedMuscleName = (muscleId: string, typed: string, language: string): string =>
  typed === muscleName(muscleId, language) ? muscleFullName(muscleId) : typed;

export const muscleEngagementLabel = (entry: CompactEngagement, language: string): string =>
  entry.merged
    ? muscleIdLabel(entry.muscleId, language)
    : shownMuscleName(entry.muscleId, entry.muscleName, language);
