/*
 * Holds the catalogue of task triggers with their default thresholds, pauses, placeholders and
 * input limits. Each entry of TRIGGER_TYPES is built by one helper, which works out the form
 * fields and the `implemented` flag from the lists above it. A lookup by key and a clamp for
 * entered thresholds complete it.
 */
import { clamp } from '@shared/core/numbers';

export const TRIGGER_CATEGORIES = [
  'training',
  'nutrition',
  'health',
  'communication',
  'contracts',
  'goals',
  'team',
] as const;
export type TriggerCategory = (typeof TRIGGER_CATEGORIES)[number];

/** The only types that the server evaluates; any other would never produce a task. */
export const IMPLEMENTED_TRIGGER_KEYS: readonly string[] = [
  'no_workout',
  'nutrition_not_logged',
  'chat_no_response',
  'contract_ending',
  'client_inactive',
];

/**
 * The order here is the order of the fields of a trigger, whatever the order of its defaults:
 * high_rpe names level before count, yet its fields are count, then level.
 */
const THRESHOLD_FIELDS = [
  { name: 'days', unit: 'days', min: 1, max: 90, step: 1 },
  { name: 'days_before', unit: 'days', min: 1, max: 180, step: 1 },
  { name: 'hours', unit: 'hours', min: 1, max: 168, step: 1 },
  { name: 'sleep_hours', unit: 'hours', min: 3, max: 10, step: 0.5 },
  { name: 'count', unit: 'times', min: 1, max: 100, step: 1 },
  { name: 'percent', unit: 'percent', min: 1, max: 100, step: 1 },
  { name: 'level', unit: 'points', min: 1, max: 10, step: 1 },
  { name: 'bpm', unit: 'bpm', min: 40, max: 220, step: 1 },
] as const;
export type TriggerThresholdField = (typeof THRESHOLD_FIELDS)[number];

type Placeholder = 'client_name' | 'trainer_name' | 'days' | 'hours' | 'end_date' | 'value';

/**
 * The const type parameter keeps the key as a literal type, so the entries' keys form a union and
 * not plain string. The names in `defaults` decide which threshold fields the trigger has, so a
 * threshold without a default gets no field.
 */
function trigger<const Key extends string>(
  key: Key,
  category: TriggerCategory,
  defaults: Partial<Record<TriggerThresholdField['name'], number>>,
  cooldownDays: number,
  measured: Placeholder,
) {
  // Widened to one record type, so that entries with different thresholds can be read alike by
  // field name.
  const defaultThreshold: Readonly<Record<string, number>> = defaults;
  const subject: Placeholder = category === 'team' ? 'trainer_name' : 'client_name';
  // The pause is given in days and stored in minutes: 3 days become 3 * 24 * 60 = 4320, and the 0
  // of onboarding stays 0.
  return {
    key,
    category,
    defaultThreshold,
    defaultCooldownMinutes: cooldownDays * 24 * 60,
    thresholdFields: THRESHOLD_FIELDS.filter(({ name }) => name in defaults),
    placeholders: [subject, measured],
    implemented: IMPLEMENTED_TRIGGER_KEYS.includes(key),
  };
}

/** A copy of the server's registry, in its order. */
export const TRIGGER_TYPES = [
  trigger('no_workout', 'training', { days: 3 }, 3, 'days'),
  trigger('workout_plan_done', 'training', { percent: 100 }, 7, 'value'),
  trigger('workout_streak', 'training', { count: 5 }, 7, 'value'),
  trigger('high_rpe', 'training', { level: 9, count: 2 }, 3, 'value'),
  trigger('low_workout_rating', 'training', { level: 2, count: 2 }, 3, 'value'),
  trigger('nutrition_not_logged', 'nutrition', { days: 3 }, 3, 'days'),
  trigger('supplement_low', 'nutrition', { percent: 50, days: 7 }, 7, 'value'),
  trigger('calorie_target_missed', 'nutrition', { percent: 20, days: 3 }, 3, 'days'),
  trigger('protein_target_missed', 'nutrition', { percent: 20, days: 3 }, 3, 'days'),
  trigger('heart_rate_high', 'health', { bpm: 90 }, 1, 'value'),
  trigger('wearable_no_sync', 'health', { days: 3 }, 3, 'days'),
  trigger('sleep_low', 'health', { sleep_hours: 6, days: 3 }, 3, 'hours'),
  trigger('weight_change', 'health', { percent: 3, days: 14 }, 7, 'value'),
  trigger('chat_no_response', 'communication', { hours: 24 }, 2, 'hours'),
  trigger('client_no_reply', 'communication', { days: 5 }, 3, 'days'),
  trigger('contract_ending', 'contracts', { days_before: 30 }, 14, 'end_date'),
  trigger('client_inactive', 'contracts', { days: 14 }, 7, 'days'),
  trigger('new_client_no_workout', 'contracts', { days: 7 }, 7, 'days'),
  trigger('habit_streak_broken', 'goals', { days: 7 }, 3, 'days'),
  trigger('goal_at_risk', 'goals', { percent: 50, days_before: 14 }, 7, 'end_date'),
  trigger('survey_not_completed', 'goals', { days: 3 }, 3, 'days'),
  trigger('check_in_due', 'goals', { days: 7 }, 7, 'days'),
  trigger('onboarding', 'contracts', { days: 1 }, 0, 'days'),
  trigger('trainer_capacity', 'team', { percent: 90 }, 7, 'value'),
  trigger('overdue_tasks', 'team', { count: 5 }, 1, 'value'),
];
export type TriggerTypeDef = (typeof TRIGGER_TYPES)[number];

/**
 * Accepts a missing key, too; that and an unknown key both give undefined, which callers must
 * handle.
 */
export const getTriggerType = (key: string | null | undefined): TriggerTypeDef | undefined =>
  TRIGGER_TYPES.find((type) => type.key === key);

/**
 * A value that is not finite, such as NaN from unreadable input, falls back to the minimum.
 * Otherwise only the limits apply: 120 for `days` becomes 90, while 6.3 for `sleep_hours` stays
 * 6.3, as `step` is not enforced here.
 */
export const clampThreshold = ({ min, max }: TriggerThresholdField, value: number): number =>
  Number.isFinite(value) ? clamp(value, min, max) : min;
