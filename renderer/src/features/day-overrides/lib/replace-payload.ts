/*
 * Holds what is known about the payloads that replace a day's plan: how they are checked, built
 * and sampled, and whether the replacement runs on a day. Each feature has its own shape, in
 * tables typed by feature, so a new feature won't compile without an entry in both. The override
 * editor lets a replacement be saved only if it is readable here. For supplements it also compares
 * the key that joins contract and plan.
 */
import type { DayOverrideFeature } from '@shared/contracts/day-overrides';
import { isRecord, isText, isUuid, type UnknownRecord } from '@shared/core/guards';
import { coversDay } from '@shared/days/day-term';
import { readDayTemplate } from '@shared/nutrition/day-template';
import { planCoversDay } from '@shared/nutrition/plan-terms';
import type { RowFields } from '@shared/sdk/table-row';
import { type SupplementPlanFields, storedPlanSpan } from '@shared/supplements/dose-slots';
import { inDayOrder } from '@shared/training/workout-order';

const isAbsent = (value: unknown) => value === undefined || value === null;
/**
 * Blank text doesn't count: " " is refused.
 */
const isFilled = (value: unknown): value is string => isText(value) && value.trim() !== '';

/**
 * Each figure may be missing or null but not text: `{ calories: -300 }` passes, `{ calories: '300'
 * }` doesn't. Other keys are ignored, and an empty record passes.
 */
const isAdjustment = (adjust: unknown) =>
  isRecord(adjust) &&
  ['calories', 'protein_g', 'carbs_g', 'fat_g'].every(
    (key) => isAbsent(adjust[key]) || typeof adjust[key] === 'number',
  );

const READABLE: Record<DayOverrideFeature, (payload: UnknownRecord) => boolean> = {
  // The plan is optional, and an empty string counts as none; any other value must be a UUID.
  workout: ({ workout_id, workout_plan_id: plan }) =>
    isUuid(workout_id) && (isAbsent(plan) || plan === '' || isUuid(plan)),
  // The first three conditions check each field by itself, and the last asks that one of them be
  // given. `adjust` counts as given even when null, so `{ adjust: null }` passes while `{
  // nutrition_plan_id: null }` doesn't. A good plan id doesn't make up for an unreadable template.
  nutrition: ({ nutrition_plan_id: plan, adjust, day_template: template }) =>
    (isAbsent(plan) || isText(plan)) &&
    (isAbsent(adjust) || isAdjustment(adjust)) &&
    (isAbsent(template) || readDayTemplate(template) !== null) &&
    (isText(plan) || adjust !== undefined || !isAbsent(template)),
  supplement: (payload) => isFilled(payload.supplement_plan_id),
  survey: (payload) => isFilled(payload.survey_id),
};

/** Whether the client apps can decode the payload. They silently ignore any other. */
export const isReadableReplacePayload = (feature: DayOverrideFeature, payload: unknown): boolean =>
  isRecord(payload) && READABLE[feature](payload);

export const buildWorkoutReplacePayload = (workoutId: string, workoutPlanId: string) => ({
  workout_id: workoutId,
  workout_plan_id: workoutPlanId,
});

/**
 * Samples to show, not to send: "…" is no UUID, so the workout sample wouldn't pass the check
 * above.
 */
const SHAPES: Record<DayOverrideFeature, UnknownRecord> = {
  workout: buildWorkoutReplacePayload('…', '…'),
  nutrition: { nutrition_plan_id: '…' },
  supplement: { supplement_plan_id: '…' },
  survey: { survey_id: '…' },
};

/**
 * For a survey this gives `{"survey_id":"…"}`.
 */
export const replacePayloadPlaceholder = (feature: DayOverrideFeature): string =>
  JSON.stringify(SHAPES[feature]);

/**
 * The least a row must have to be filtered and sorted. The function below is generic, so callers
 * get their own fuller row type back.
 */
type ReplaceWorkoutOption = RowFields<
  'workouts',
  'id' | 'workout_plan_id' | 'day_index' | 'order_in_day' | 'specific_dates' | 'deleted_at'
>;

/** In the order in which the client apps walk a plan. */
export const orderReplaceWorkouts = <Workout extends ReplaceWorkoutOption>(
  workouts: readonly Workout[],
  planId: string,
): Workout[] =>
  inDayOrder(workouts.filter((day) => day.workout_plan_id === planId && !day.deleted_at));

/** Whether a plan that is to replace others for a day runs on it. Any other replacement does. */
export const runsOn = (
  feature: DayOverrideFeature,
  plan: SupplementPlanFields,
  day: string,
  timeZone: string,
): boolean =>
  feature === 'supplement'
    ? coversDay(storedPlanSpan(plan, { today: day, timeZone }), day)
    : feature !== 'nutrition' || planCoversDay(plan, day);

/** Ties the validation of a supplement plan to both the contract and the choice. */
export const supplementReplacementKey = (
  clientContractId: string | null,
  value: UnknownRecord | null,
): string | null =>
  clientContractId && isFilled(value?.supplement_plan_id)
    ? `${clientContractId}:${value.supplement_plan_id}`
    : null;
