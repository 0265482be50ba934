import { groupBy } from '@shared/core/group-by';
import { languageOf } from '@shared/text/language';
import { MUSCLE_MAP_REGIONS } from '@shared/training/muscle-regions';
import { type MuscleRole, ROLE_RANK } from '@shared/training/muscle-roles';
import { muscleDisplayName, muscleFullName, wholeMuscleOf } from '@shared/training/muscle-taxonomy';

interface Engagement {
  readonly muscleId: string;
  readonly muscleName: string;
  readonly role: MuscleRole;
}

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

/** Names the whole muscle: by its region where the map has it in one piece, else in Latin. */
export function muscleIdLabel(id: string, language: string): string {
  const whole = wholeMuscleOf(id);
  const [region, ...others] = MUSCLE_MAP_REGIONS.filter(({ muscles }) =>
    muscles.some((muscle) => wholeMuscleOf(muscle) === whole),
  );
  const isOnePiece =
    others.length === 0 && region?.muscles.every((muscle) => wholeMuscleOf(muscle) === whole);
  return region && isOnePiece ? region[languageOf(language)] : muscleDisplayName(whole);
}

export function muscleEngagementLabel(entry: CompactEngagement, language: string): string {
  if (entry.merged) return muscleIdLabel(entry.muscleId, language);
  // An engagement that was stored without a name has its id in that place.
  return entry.muscleName === entry.muscleId ? muscleFullName(entry.muscleId) : entry.muscleName;
}
