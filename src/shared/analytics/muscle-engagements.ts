import {
  muscleEngagementId,
  muscleEngagementName,
  muscleEngagementPercent,
  parseMuscleEngagementEntries,
} from '../exercises/muscle-entries';

export interface GroupEngagement {
  readonly group: string;
  readonly percent: number;
}

/** `chest.pectoralis_major` is in "Chest". */
export function normaliseMuscleGroup(muscle: string): string {
  const [group = ''] = muscle.split('.', 1);
  return group.charAt(0).toUpperCase() + group.slice(1);
}

/** By top-level group. Only the id tells the group; a name serves for entries without one. */
export const parseMuscleEngagements = (raw: unknown): GroupEngagement[] =>
  parseMuscleEngagementEntries(raw).flatMap((entry) => {
    const muscle = muscleEngagementId(entry) ?? muscleEngagementName(entry);
    return muscle
      ? [{ group: normaliseMuscleGroup(muscle), percent: muscleEngagementPercent(entry) }]
      : [];
  });
