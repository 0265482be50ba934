/*
 * Looks up the exercises that a plan's days refer to and offers them as two maps by id, one of
 * rows and one of names in the current language. The last non-empty result is kept in state, so an
 * empty one in between doesn't blank the rows already on screen.
 */
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import type { TemplateDayData } from '@shared/training/template-data';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useExerciseDetails } from '@/features/exercises/hooks/use-exercise-catalog';

export interface EntryExercises {
  readonly byId: ReadonlyMap<string, ExerciseListItem>;
  readonly names: ReadonlyMap<string, string>;
  readonly isLoading: boolean;
}

/** The exercises of all days, deleted ones included. While an added one loads, the others stay. */
export function useEntryExercises(days: readonly TemplateDayData[]): EntryExercises {
  const { language } = useTranslation().i18n;
  // An entry without an exercise_id adds nothing, since flatMap drops the empty array.
  const ids = days.flatMap((day) => day.exercises.flatMap((entry) => entry.exercise_id ?? []));
  const { exercises, isLoading } = useExerciseDetails(ids, true);
  const [known, setKnown] = useState(exercises);
  // Set during render, so no frame shows the older list. The identity check ends the repetition,
  // which relies on the query returning the same array until its data changes.
  if (exercises.length > 0 && exercises !== known) setKnown(exercises);
  return useMemo(
    () => ({
      byId: new Map(known.map((exercise) => [exercise.id, exercise])),
      names: new Map(
        known.map(({ id, name, nameI18n }) => [
          id,
          exerciseDisplayName({ name, nameI18n }, language),
        ]),
      ),
      isLoading,
    }),
    [known, language, isLoading],
  );
}
