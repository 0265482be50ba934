/*
 * Turns a filter into removable chips, each carrying the complete filter that remains once it is
 * taken away. Chip keys join a dimension and a value, as in `gear:CABLE`, and they also serve to
 * count and compare filters. The search takes no part in keys or counts; only
 * `hasAnyExerciseFilter` looks at it.
 */
import { languageOf } from '../text/language';
import { muscleName } from '../training/muscle-names';
import { muscleGroupLabel, UNKNOWN_MUSCLE_GROUP } from '../training/muscle-taxonomy';
import { equipmentClassLabel } from './equipment-classes';
import { EXERCISE_SOURCES, type ExerciseFilter } from './filter';
import { movementPatternLabel } from './movement-patterns';
import { EMPTY_MUSCLE_SELECTION } from './muscle-selection';

export interface FilterChip {
  readonly key: string;
  /** Either this or `labelKey` is set. */
  readonly label?: string;
  readonly labelKey?: 'workouts.muscleFilter.unknownGroup';
  /** The filter without this chip. */
  readonly next: ExerciseFilter;
}

const without = (values: readonly string[], value: string) => values.filter((v) => v !== value);

/**
 * Removing the group also clears the muscles picked with it, so one click can take away several
 * chips.
 */
function groupChip(group: string, filter: ExerciseFilter, language: string): FilterChip {
  const chip = {
    key: `muscle-group:${group}`,
    next: { ...filter, muscleSelection: EMPTY_MUSCLE_SELECTION },
  };
  // The unknown group has no name in the taxonomy to show, so its chip carries a translation key
  // instead of a label.
  return group === UNKNOWN_MUSCLE_GROUP
    ? { ...chip, labelKey: 'workouts.muscleFilter.unknownGroup' }
    : { ...chip, label: muscleGroupLabel(group, language) };
}

/** The search has no chip, since it is shown in its field. */
export function activeFilterChips(filter: ExerciseFilter, language: string): FilterChip[] {
  const { gear, movement } = filter;
  const { group, muscleIds } = filter.muscleSelection;
  // Each `next` starts from the filter passed in, not from another chip's result. After one has
  // been applied, the chips must be built again, or a second click would bring the first value
  // back.
  const chip = (key: string, label: string, change: Partial<ExerciseFilter>): FilterChip => ({
    key,
    label,
    next: { ...filter, ...change },
  });
  return [
    ...(group ? [groupChip(group, filter, language)] : []),
    ...muscleIds.map((id) =>
      chip(`muscle:${id}`, muscleName(id, language), {
        muscleSelection: { group, muscleIds: without(muscleIds, id) },
      }),
    ),
    ...gear.map((key) =>
      chip(`gear:${key}`, equipmentClassLabel(key, language), { gear: without(gear, key) }),
    ),
    ...movement.map((key) =>
      chip(`movement:${key}`, movementPatternLabel(key, language), {
        movement: without(movement, key),
      }),
    ),
    ...EXERCISE_SOURCES.filter(({ key }) => key === filter.source && key !== 'all').map((source) =>
      chip(`source:${source.key}`, source[languageOf(language)], { source: 'all' }),
    ),
  ];
}

/** Identifies what a filter selects, whatever the order of its values. */
export const filterChipKeys = (filter: ExerciseFilter): string[] =>
  activeFilterChips(filter, 'en')
    .map((chip) => chip.key)
    .sort();

export const exerciseFilterChipCount = (filter: ExerciseFilter): number =>
  filterChipKeys(filter).length;

/**
 * A search of spaces alone doesn't count as a filter.
 */
export const hasAnyExerciseFilter = (filter: ExerciseFilter): boolean =>
  exerciseFilterChipCount(filter) > 0 || filter.search.trim() !== '';
