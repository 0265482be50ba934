/** The kinds of a client's data that a trainer can grant. Every query stays within one. */
export const AI_DOMAINS = [
  'profile',
  'contracts',
  'custom_fields',
  'notes',
  'goals',
  'phases',
  'workout_plans',
  'workout_sessions',
  'external_activities',
  'schedules',
  'nutrition_plans',
  'nutrition_log',
  'supplements',
  'habits',
  'tasks',
  'surveys',
  'intake',
  'metrics',
  'cycle',
  'messages',
  'files',
  'video_feedback',
  'knowledge',
  'insights',
  'finance',
  'permissions',
  'activity_feed',
] as const;
export type AiDomain = (typeof AI_DOMAINS)[number];

/** What an assistant can propose. Every proposal is exactly one of these. */
export const AI_ACTIONS = [
  'workout_plan',
  'nutrition_plan',
  'supplement_plan',
  'habits',
  'goals',
  'task',
  'note',
  'message',
  'schedule_change',
  'profile_update',
  'survey_assignment',
  'knowledge_assignment',
  'video_feedback',
  'progression_decision',
  'metric_entry',
  'phase_change',
  'workout_session',
  'workout_entry',
  'progression_rule',
  'supplement_item',
  'plan_lifecycle',
  'record_delete',
  'program_assignment',
  'plan_copy',
  'habit_rollover',
] as const;
export type AiAction = (typeof AI_ACTIONS)[number];

export const AI_PROMPT_NAMES = [
  'connection_check',
  'client_analysis',
  'weekly_review',
  'prepare_changes',
] as const;
export type AiPromptName = (typeof AI_PROMPT_NAMES)[number];
