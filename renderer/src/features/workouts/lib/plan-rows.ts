/** The rows of a client's plan: how they are read for the screens, and what is written. */

import { groupBy } from '@shared/core/group-by';
import { asRecord, textOrNull } from '@shared/core/guards';
import type { TableRow } from '@shared/sdk/table-row';
import { canonicalActivityType } from '@shared/training/activity-catalogue';
import { normalizeEntryKind } from '@shared/training/activity-entry';
import { type ExercisePrescription, serializePrescription } from '@shared/training/prescription';
import {
  defaultDayName,
  parseTemplateDay,
  parseTemplateEntry,
  type TemplateDayData,
  type TemplateExerciseData,
} from '@shared/training/template-data';
import { inDayOrder, inEntryOrder } from '@shared/training/workout-order';

type Maybe<T> = T | null | undefined;

/**
 * Counts on from the highest index and does not fill gaps: 0, 2 and null give 3. Null counts as
 * -1, so an empty list gives 0.
 */
export const nextIndex = (values: readonly Maybe<number>[]): number =>
  Math.max(-1, ...values.map((value) => value ?? -1)) + 1;

/**
 * The callback makes a new object for every set, so a change to one does not show up in the
 * others.
 */
export const defaultPrescription = (count = 3): ExercisePrescription => ({
  sets: Array.from({ length: count }, () => ({ reps: 10, weightKg: null, restSeconds: 90 })),
});

/**
 * The machine is read from the raw row and laid over the parsed entry, so that
 * buildExpandedPlanEntryPayload can carry it into a copy. A row that has none gets null.
 */
export const planEntry = (row: unknown, position = 0): TemplateExerciseData => ({
  ...parseTemplateEntry(row, position),
  equipment_variant_id: textOrNull(asRecord(row).equipment_variant_id),
});

/** A plan in the shape of a template, so that one editor and one copy serve both. */
export function planDays(
  days: readonly TableRow<'workouts'>[],
  entries: readonly TableRow<'workout_exercises'>[],
): TemplateDayData[] {
  // Grouped once instead of searching all entries for every day. Entries whose day is not in the
  // list are dropped.
  const byDay = groupBy(entries, (entry) => entry.workout_id);
  // Sorted before the map, so the position handed to the parser is the place in the sorted list
  // and not the order in which the rows arrived. A day without entries gets an empty list.
  return inDayOrder(days).map((day, position) => ({
    ...parseTemplateDay(day, position),
    exercises: inEntryOrder(byDay.get(day.id) ?? []).map(planEntry),
  }));
}

/** The plan belongs to its client through the contract, so it names no `user_id`. */
export const buildPlanFromTemplate = (
  templateId: string,
  name: string,
  contractId: string,
  startDate?: Maybe<string>,
  endDate?: Maybe<string>,
  userId?: Maybe<string>,
  description?: Maybe<string>,
  notes?: Maybe<string>,
) => ({
  name,
  template_id: templateId,
  client_contract_id: contractId,
  is_template: false,
  ...(startDate && { start_date: startDate }),
  ...(endDate && { end_date: endDate }),
  ...(userId && { created_by: userId }),
  ...(typeof description === 'string' && { description }),
  ...(typeof notes === 'string' && { notes }),
});

/** `userId` is the client's. Without it, the repository takes it from the parent row. */
export const buildWorkoutPayload = (planId: string, dayIndex: number, userId?: Maybe<string>) => ({
  workout_plan_id: planId,
  name: defaultDayName(dayIndex),
  day_index: dayIndex,
  order_in_day: 0,
  ...(userId && { user_id: userId }),
});

/**
 * Takes the prescription as an object and serializes it here, so callers must not do so
 * beforehand. A missing exercise, empty notes and a missing user are left out of the row rather
 * than written as null.
 */
export const buildExercisePayload = (
  workoutId: string,
  exerciseId: string | null,
  orderIndex: number,
  prescription: ExercisePrescription,
  notes?: Maybe<string>,
  userId?: Maybe<string>,
) => ({
  workout_id: workoutId,
  ...(exerciseId && { exercise_id: exerciseId }),
  order_index: orderIndex,
  kind: 'exercise',
  prescription: serializePrescription(prescription),
  ...(notes && { notes }),
  ...(userId && { user_id: userId }),
});

/**
 * Builds on the exercise row, with null so that no `exercise_id` is set. The fields after the
 * spread have to stay there, since `kind` replaces the 'exercise' that comes with it.
 */
export const buildActivityPayload = (
  workoutId: string,
  activityType: string,
  orderIndex: number,
  prescription: ExercisePrescription,
  notes?: Maybe<string>,
  userId?: Maybe<string>,
) => ({
  ...buildExercisePayload(workoutId, null, orderIndex, prescription, notes, userId),
  kind: 'activity',
  activity_type: activityType,
});

/**
 * Keeps the index, order and schedule of the source day, where buildWorkoutPayload makes up a
 * fresh day. A test compares its keys with copiedColumns, so a column that is added there has to
 * be added here as well.
 */
export const buildExpandedPlanDayPayload = (day: TemplateDayData, planId: string) => ({
  workout_plan_id: planId,
  name: day.name,
  day_index: day.day_index,
  order_in_day: day.order_in_day,
  rrule: day.rrule,
  scheduled_time: day.scheduled_time,
  notes: day.notes,
  // The server's column refuses null.
  specific_dates: day.specific_dates ?? [],
});

/**
 * Unlike buildExercisePayload, this passes the prescription on as it is, and writes null for what
 * the entry lacks.
 */
export function buildExpandedPlanEntryPayload(entry: TemplateExerciseData, workoutId: string) {
  // Normalized first, because the kind decides which reference survives: an activity loses its
  // `exercise_id`, and anything else gets a null `activity_type`.
  const kind = normalizeEntryKind(entry.kind);
  return {
    workout_id: workoutId,
    exercise_id: kind === 'activity' ? null : entry.exercise_id,
    order_index: entry.order_index,
    kind,
    activity_type: kind === 'activity' ? canonicalActivityType(entry.activity_type) : null,
    prescription: entry.prescription,
    notes: entry.notes,
    // Only an entry of another plan has one.
    ...(entry.equipment_variant_id && { equipment_variant_id: entry.equipment_variant_id }),
  };
}
