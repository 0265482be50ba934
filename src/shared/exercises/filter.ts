/*
 * Decides whether an exercise passes the chosen filter for one viewer. `matchesExerciseFilter`
 * joins four tests, for gear, movement, source and muscles, and a test whose part of the filter is
 * empty, or 'all' for the source, lets everything through. The gear classes, source and muscle ids
 * of an exercise come from exported helpers, so that counts beside the list can read an exercise
 * just as the filter does.
 */
import type { EquipmentClass } from './equipment-classes';
import type { ExerciseListItem } from './list-item';
import { isMovementPattern } from './movement-patterns';
import {
  EMPTY_MUSCLE_SELECTION,
  isEmptyMuscleSelection,
  type MuscleFilterSelection,
  matchesMuscleSelection,
} from './muscle-selection';

export const EXERCISE_SOURCES = [
  { key: 'own', en: 'My own', de: 'Eigene' },
  { key: 'company', en: 'Company', de: 'Unternehmen' },
  { key: 'catalog', en: 'Catalogue', de: 'Katalog' },
  { key: 'all', en: 'All', de: 'Alle' },
] as const;

export type ExerciseSource = (typeof EXERCISE_SOURCES)[number]['key'];

/**
 * An unknown, missing or outdated value becomes 'all', so it widens the list instead of emptying
 * it.
 */
export const normalizeExerciseSource = (value: unknown): ExerciseSource =>
  EXERCISE_SOURCES.find(({ key }) => key === value)?.key ?? 'all';

/** The one filter of every exercise list. */
export interface ExerciseFilter {
  readonly gear: readonly string[];
  readonly movement: readonly string[];
  readonly muscleSelection: MuscleFilterSelection;
  /** Ranks the list; `matchesExerciseFilter` ignores it. */
  readonly search: string;
  readonly source: ExerciseSource;
}

export const EMPTY_EXERCISE_FILTER: ExerciseFilter = {
  gear: [],
  movement: [],
  muscleSelection: EMPTY_MUSCLE_SELECTION,
  search: '',
  source: 'all',
};

/**
 * The keys come from the empty filter, which the compiler forces to have every field of
 * `ExerciseFilter`, so a new field can't be left out here.
 */
export const EXERCISE_FILTER_FIELDS = Object.keys(
  EMPTY_EXERCISE_FILTER,
) as readonly (keyof ExerciseFilter)[];

export interface ExerciseViewer {
  readonly viewerUserId: string | null;
  readonly viewerCompanyId: string | null;
}

export type FilterableExercise = Pick<
  ExerciseListItem,
  | 'muscleEngagements'
  | 'equipmentClasses'
  | 'equipmentIds'
  | 'movementPattern'
  | 'scope'
  | 'ownerUserId'
  | 'companyId'
>;

/** An exercise that links nothing needs nothing. Linked equipment without a class is a data gap. */
export const effectiveGearClasses = ({
  equipmentClasses,
  equipmentIds,
}: Pick<FilterableExercise, 'equipmentClasses' | 'equipmentIds'>): readonly EquipmentClass[] =>
  equipmentClasses.length === 0 && equipmentIds.length === 0 ? ['BODYWEIGHT'] : equipmentClasses;

/** Null for a colleague's private exercise and for another company's. */
export function exerciseSourceOf(
  item: Pick<FilterableExercise, 'scope' | 'ownerUserId' | 'companyId'>,
  viewerUserId: string | null,
  viewerCompanyId: string | null,
): Exclude<ExerciseSource, 'all'> | null {
  // Ownership goes first: an owned exercise never reaches the company test, whatever its scope. A
  // viewer without an id owns nothing.
  if (item.ownerUserId) return item.ownerUserId === viewerUserId ? 'own' : null;
  if (item.scope !== 'company') return 'catalog';
  // Only two known, differing company ids make an exercise foreign. If either is missing, it
  // counts as 'company'.
  const isForeign = viewerCompanyId && item.companyId && item.companyId !== viewerCompanyId;
  return isForeign ? null : 'company';
}

export const muscleIdsOf = (item: Pick<FilterableExercise, 'muscleEngagements'>): string[] =>
  item.muscleEngagements.map((engagement) => engagement.muscleId);

/** Every dimension must hold; within one, any value does. */
export function matchesExerciseFilter(
  item: FilterableExercise,
  { muscleSelection, gear, movement, ...filter }: ExerciseFilter,
  { viewerUserId, viewerCompanyId }: ExerciseViewer,
): boolean {
  const source = normalizeExerciseSource(filter.source);
  const pattern = item.movementPattern;
  // An exercise without a known pattern fails once any movement is chosen. One without equipment
  // passes for gear ['BODYWEIGHT'] but not for ['CABLE']. Under 'all' the source isn't worked out,
  // so exercises whose source is null pass too.
  return (
    (gear.length === 0 || effectiveGearClasses(item).some((key) => gear.includes(key))) &&
    (movement.length === 0 || (isMovementPattern(pattern) && movement.includes(pattern))) &&
    (source === 'all' || source === exerciseSourceOf(item, viewerUserId, viewerCompanyId)) &&
    (isEmptyMuscleSelection(muscleSelection) ||
      matchesMuscleSelection(muscleIdsOf(item), muscleSelection))
  );
}
