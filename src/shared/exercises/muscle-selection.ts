import { countEach } from '../core/count-each';
import {
  MUSCLE_GROUPS,
  type MuscleGroup,
  muscleFullName,
  muscleGroupOfMuscleId,
  muscleIdsOverlap,
  UNKNOWN_MUSCLE_GROUP,
} from '../training/muscle-taxonomy';

export interface MuscleFilterSelection {
  /** A muscle group, or "unknown" for the ids outside the taxonomy. */
  readonly group: string | null;
  readonly muscleIds: readonly string[];
}

export const EMPTY_MUSCLE_SELECTION: MuscleFilterSelection = { group: null, muscleIds: [] };

export interface MuscleOption {
  readonly id: string;
  readonly label: string;
  readonly count: number;
}

export interface MuscleFilterOptions {
  readonly groups: readonly {
    readonly group: MuscleGroup;
    readonly muscles: readonly MuscleOption[];
    readonly count: number;
  }[];
  readonly unknown: readonly MuscleOption[];
}

export const isEmptyMuscleSelection = ({ group, muscleIds }: MuscleFilterSelection): boolean =>
  !group && muscleIds.length === 0;

const groupKeyOf = (id: string): string => muscleGroupOfMuscleId(id)?.key ?? UNKNOWN_MUSCLE_GROUP;

/** Single muscles, once chosen, decide alone: the map can select them across groups. */
export function matchesMuscleSelection(
  muscleIds: readonly string[],
  selection: MuscleFilterSelection,
): boolean {
  if (selection.muscleIds.length > 0) {
    return muscleIds.some((id) =>
      selection.muscleIds.some((chosen) => muscleIdsOverlap(id, chosen)),
    );
  }
  return !selection.group || muscleIds.some((id) => groupKeyOf(id) === selection.group);
}

/** Takes one list of muscle ids for each exercise, and counts exercises. */
export function deriveMuscleFilterOptions(
  exercises: readonly (readonly string[])[],
): MuscleFilterOptions {
  const groupCounts = countEach(exercises.flatMap((ids) => [...new Set(ids.map(groupKeyOf))]));
  // Counted as it is matched: a whole muscle also counts for its heads, and the reverse.
  const known = [...new Set(exercises.flat())];
  const related = new Map(
    known.map((id) => [id, known.filter((other) => muscleIdsOverlap(id, other))]),
  );
  const reachedBy = (ids: readonly string[]) => [
    ...new Set(ids.flatMap((id) => related.get(id) ?? [])),
  ];
  const options = [...countEach(exercises.flatMap(reachedBy))]
    .map(([id, count]) => ({ id, label: muscleFullName(id), count }))
    .sort((a, b) => a.label.localeCompare(b.label));
  const optionsOf = (groupKey: string) => options.filter(({ id }) => groupKeyOf(id) === groupKey);
  return {
    groups: MUSCLE_GROUPS.map((group) => ({
      group,
      muscles: optionsOf(group.key),
      count: groupCounts.get(group.key) ?? 0,
    })).filter(({ count }) => count > 0),
    unknown: optionsOf(UNKNOWN_MUSCLE_GROUP),
  };
}
