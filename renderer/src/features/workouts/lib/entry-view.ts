/*
 * Brings template entries and stored plan rows into one shape for display. A row is first parsed
 * into a template entry, so both then take the same path through templateExerciseToViewModel. The
 * names of exercises come from a map that the caller passes in, and nothing is fetched or kept
 * here.
 */
import type { TableRow } from '@shared/sdk/table-row';
import type { Language } from '@shared/text/language';
import { activityTypeLabel } from '@shared/training/activity-catalogue';
import type { EntryKind } from '@shared/training/activity-entry';
import { type ExercisePrescription, parsePrescription } from '@shared/training/prescription';
import { parseTemplateEntry, type TemplateExerciseData } from '@shared/training/template-data';

export interface WorkoutExerciseInTemplate {
  readonly id: string;
  readonly exerciseId: string | null;
  readonly exerciseName: string;
  readonly orderIndex: number;
  readonly prescription: ExercisePrescription;
  readonly notes: string | null;
  readonly kind: EntryKind;
  readonly activityType: string | null;
}

type Names = ReadonlyMap<string, string>;

const UNNAMED = {
  en: { unknown: 'Unknown Exercise', custom: 'Custom Exercise' },
  de: { unknown: 'Unbekannte Übung', custom: 'Eigene Übung' },
} as const;

/**
 * Uses || throughout, so an empty name falls through like a missing one. An exercise whose id is
 * not in the map shows its custom name if it has one, and otherwise "Unknown Exercise" in the
 * given language.
 */
function nameOf(
  entry: TemplateExerciseData,
  customName: string | undefined,
  names: Names,
  language: Language,
): string {
  // An activity has no fixed text to fall back on, so its name can end up empty.
  if (entry.kind === 'activity')
    return activityTypeLabel(entry.activity_type, language) || customName || '';
  if (!entry.exercise_id) return customName || UNNAMED[language].custom;
  return names.get(entry.exercise_id) || customName || UNNAMED[language].unknown;
}

export function templateExerciseToViewModel(
  entry: TemplateExerciseData,
  exerciseNameMap: Names,
  language: Language = 'en',
): WorkoutExerciseInTemplate {
  // Parsed before the name is chosen, because the custom name is kept inside the prescription.
  const prescription = parsePrescription(entry.prescription);
  return {
    id: entry.id,
    exerciseId: entry.exercise_id,
    exerciseName: nameOf(entry, prescription.customName, exerciseNameMap, language),
    orderIndex: entry.order_index,
    prescription,
    notes: entry.notes,
    kind: entry.kind,
    activityType: entry.activity_type,
  };
}

/**
 * A language left out arrives as undefined, so the default 'en' applies here too.
 */
export const workoutExerciseToViewModel = (
  row: TableRow<'workout_exercises'>,
  exerciseNameMap: Names,
  language?: Language,
): WorkoutExerciseInTemplate =>
  templateExerciseToViewModel(parseTemplateEntry(row, 0), exerciseNameMap, language);
