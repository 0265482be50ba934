/*
 * Holds one exercise filter in React state and hands out the operations that change it, with a
 * chip count and a flag derived from the filter on each render. The initial part is laid over the
 * empty filter on the first render only; later values of it have no effect.
 */
import {
  EMPTY_EXERCISE_FILTER,
  type ExerciseFilter,
  type ExerciseSource,
} from '@shared/exercises/filter';
import { exerciseFilterChipCount, hasAnyExerciseFilter } from '@shared/exercises/filter-chips';
import type { MuscleFilterSelection } from '@shared/exercises/muscle-selection';
import { useMemo, useState } from 'react';
import { toggled } from '@/lib/toggled';

/** The filter state that the library and the picker share. */
export function useExerciseFilters(initial: Partial<ExerciseFilter> = {}) {
  const [filter, setFilter] = useState<ExerciseFilter>({ ...EMPTY_EXERCISE_FILTER, ...initial });
  const operations = useMemo(() => {
    // Working from the current state rather than a captured filter lets the operations be built
    // once, and two changes in one event both survive.
    const change = (part: Partial<ExerciseFilter>) => setFilter((now) => ({ ...now, ...part }));
    const toggleIn = (dimension: 'gear' | 'movement') => (key: string) =>
      setFilter((now) => ({ ...now, [dimension]: toggled(now[dimension], key) }));
    return {
      setFilter: (next: ExerciseFilter) => setFilter(next),
      setSearch: (search: string) => change({ search }),
      setMuscleSelection: (muscleSelection: MuscleFilterSelection) => change({ muscleSelection }),
      setSource: (source: ExerciseSource) => change({ source }),
      toggleGear: toggleIn('gear'),
      toggleMovement: toggleIn('movement'),
      // Goes to the empty filter, not back to the initial one.
      clearFilters: () => setFilter(EMPTY_EXERCISE_FILTER),
    };
  }, []);
  return {
    filter,
    ...operations,
    activeFilterCount: exerciseFilterChipCount(filter),
    hasFilters: hasAnyExerciseFilter(filter),
  };
}

export type UseExerciseFiltersResult = ReturnType<typeof useExerciseFilters>;
