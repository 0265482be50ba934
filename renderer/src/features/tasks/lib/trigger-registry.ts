export const TRIGGER_CATEGORIES = [
  'training',
  'nutrition',
  'health',
  'communication',
  'contracts',
  'goals',
  'team',
] as const;

/** The only types that the server evaluates; any other would never produce a task. */
export const IMPLEMENTED_TRIGGER_KEYS: readonly string[] = [
  'no_workout',
  'nutrition_not_logged',
  'chat_no_response',
  'contract_ending',
  'client_inactive',
];

const RANGES = {
  days: [1, 90],
  hours: [1, 168],
  count: [1, 100],
  percent: [1, 100],
  level: [1, 10],
  bpm: [40, 220],
} as const;

/** Key, category, threshold, its default, cooldown in days; in the server's order. */
const ENTRIES = [
  ['no_workout', 'training', 'days', 3, 3],
  ['workout_plan_done', 'training', 'percent', 100, 7],
  ['workout_streak', 'training', 'count', 5, 7],
  ['high_rpe', 'training', 'level', 9, 3],
  ['low_workout_rating', 'training', 'level', 2, 3],
  ['nutrition_not_logged', 'nutrition', 'days', 3, 3],
  ['supplement_low', 'nutrition', 'percent', 50, 7],
  ['calorie_target_missed', 'nutrition', 'days', 3, 3],
  ['protein_target_missed', 'nutrition', 'days', 3, 3],
  ['heart_rate_high', 'health', 'bpm', 90, 1],
  ['wearable_no_sync', 'health', 'days', 3, 3],
  ['sleep_low', 'health', 'hours', 6, 3],
  ['weight_change', 'health', 'percent', 3, 7],
  ['chat_no_response', 'communication', 'hours', 24, 2],
  ['client_no_reply', 'communication', 'days', 5, 3],
  ['contract_ending', 'contracts', 'days', 30, 14],
  ['client_inactive', 'contracts', 'days', 14, 7],
  ['new_client_no_workout', 'contracts', 'days', 7, 7],
  ['habit_streak_broken', 'goals', 'days', 7, 3],
  ['goal_at_risk', 'goals', 'percent', 50, 7],
  ['survey_not_completed', 'goals', 'days', 3, 3],
  ['check_in_due', 'goals', 'days', 7, 7],
  ['onboarding', 'team', 'days', 1, 0],
  ['trainer_capacity', 'team', 'percent', 90, 7],
  ['overdue_tasks', 'team', 'count', 5, 1],
] as const;

export const TRIGGER_TYPES = ENTRIES.map(([key, category, name, initial, cooldownDays]) => ({
  key,
  category,
  threshold: { name, initial, min: RANGES[name][0], max: RANGES[name][1] },
  defaultCooldownMinutes: cooldownDays * 24 * 60,
  implemented: IMPLEMENTED_TRIGGER_KEYS.includes(key),
}));

export const getTriggerType = (key: string) => TRIGGER_TYPES.find((type) => type.key === key);

export const clampThreshold = (
  { min, max }: { min: number; max: number },
  value: number,
): number => (Number.isFinite(value) ? Math.min(max, Math.max(min, value)) : min);
