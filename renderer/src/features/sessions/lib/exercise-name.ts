/*
 * Chooses the name by precedence: the prescription's custom name, the row's display name, the
 * localized name of the activity type or catalogue exercise, and last a generic translated word.
 */
import { toExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import {
  activityTypeLabel,
  canonicalActivityType,
  catalogLanguage,
} from '@shared/training/activity-catalogue';
import type { ExercisePrescription } from '@shared/training/prescription';
import type { WorkoutOccurrenceTarget } from '@shared/training/workout-occurrence';
import type { TFunction } from 'i18next';

type Planned = WorkoutOccurrenceTarget['exercises'][number];

/** What a planned exercise is called on its day. */
export function exerciseName(
  t: TFunction,
  { row, catalog }: Planned,
  { customName }: ExercisePrescription,
  language: string,
): string {
  // Without a catalogue row an exercise gets no name here and falls through to the generic word.
  const ownName =
    row.kind === 'activity'
      ? activityTypeLabel(canonicalActivityType(row.activity_type), catalogLanguage(language))
      : catalog && exerciseDisplayName(toExerciseListItem(catalog), language);
  // With || an empty string counts as no name, which ?? would let through.
  return customName || row.display_name || ownName || t('workouts.occurrence.exercise');
}
