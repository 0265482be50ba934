/*
 * Counts how many exercises stand behind each choice in the filter panel. `panelCounts` filters
 * the list once for each dimension, with that dimension neutral and the others as chosen, and
 * hands the result to the matching counter.
 */
import { countEach } from '../core/count-each';
import {
  type ExerciseFilter,
  type ExerciseViewer,
  effectiveGearClasses,
  exerciseSourceOf,
  type FilterableExercise,
  matchesExerciseFilter,
} from './filter';
import { isMovementPattern } from './movement-patterns';

/** A value without hits has no entry. */
export type Counts = Readonly<Partial<Record<string, number>>>;

export interface PanelCounts {
  readonly gear: Counts;
  readonly movement: Counts;
  readonly source: Counts;
  /** More than the sum of `source` when colleagues have private exercises. */
  readonly sourceTotal: number;
}

type Items = readonly FilterableExercise[];

const toCounts = (values: readonly string[]): Counts => Object.fromEntries(countEach(values));

/**
 * An exercise with two classes counts under both, so the sum can exceed the number of exercises.
 */
export const countGearClasses = (items: Items): Counts =>
  toCounts(items.flatMap(effectiveGearClasses));

export const countMovementPatterns = (items: Items): Counts =>
  toCounts(items.map((item) => item.movementPattern).filter(isMovementPattern));

/**
 * An exercise without a source for this viewer gives an empty list, which `flatMap` drops.
 */
export const countExerciseSources = (items: Items, viewer: ExerciseViewer): Counts =>
  toCounts(
    items.flatMap(
      (item) => exerciseSourceOf(item, viewer.viewerUserId, viewer.viewerCompanyId) ?? [],
    ),
  );

/** Each dimension is counted with its own selection off, so one choice never zeroes its siblings. */
export function panelCounts(
  items: Items,
  filter: ExerciseFilter,
  viewer: ExerciseViewer,
): PanelCounts {
  // `neutral` is spread last so that it overrides the viewer's choice.
  const matching = (neutral: Partial<ExerciseFilter>) => {
    const widened = { ...filter, ...neutral };
    return items.filter((item) => matchesExerciseFilter(item, widened, viewer));
  };
  const ofAnySource = matching({ source: 'all' });
  return {
    gear: countGearClasses(matching({ gear: [] })),
    movement: countMovementPatterns(matching({ movement: [] })),
    source: countExerciseSources(ofAnySource, viewer),
    sourceTotal: ofAnySource.length,
  };
}
