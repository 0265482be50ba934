/** Apart from the schemas: windows read this while they start. */

export const MICRO_EUR_PER_EUR = 1_000_000;
/**
 * In euros. The settings schema multiplies it into 1,000,000,000,000 micro-euros, still an exact
 * integer in JavaScript.
 */
export const MAX_BUDGET_EUR = 1_000_000;
export const MAX_DRAFT_LENGTH = 8000;
/**
 * The turn schema refuses a longer history instead of cutting it, so the sender trims first.
 */
export const MAX_THREAD_MESSAGES = 24;

export const AI_CHAT_VIEW_KINDS = [
  'overview',
  'client',
  'workout_session',
  'workout_occurrence',
  'workout_plan',
  'workout_template',
  'nutrition_plan',
  'nutrition_template',
  'supplement_plan',
  'supplement_template',
  'exercise_library',
  'food_library',
  'recipe',
  'other',
] as const;
export type AiChatViewKind = (typeof AI_CHAT_VIEW_KINDS)[number];
