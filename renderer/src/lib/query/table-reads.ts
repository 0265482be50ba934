import { type EntityName, entityNameOf, tableOfEntity } from '@shared/sdk/entity-channels';
import type { TableName } from '@shared/sdk/schema/tables';
import { type QueryKey, queryKeys } from './keys';

const MEASUREMENTS = ['metric_entries', 'health_data_consent'] as const;
const EXERCISE_NAMES = ['exercises', 'exercise_translations'] as const;
const TRAINING = [
  'workout_plans',
  'workouts',
  'workout_exercises',
  'workout_sessions',
  'workout_session_exercises',
  'workout_session_sets',
] as const;

/** What a client's days consist of. */
const DAYS = [
  ...TRAINING,
  'client_contracts',
  'phases',
  'day_overrides',
  'external_workouts',
  'nutrition_plans',
  'nutrition_entries',
  'supplement_plans',
  'supplement_plan_items',
  'supplement_completions',
  'habits',
  'habit_completions',
  'surveys',
  'survey_completions',
] as const;

/** Who works with whom. */
const TEAM = [
  'user_company_roles',
  'manager_trainer_assignments',
  'client_trainer_assignments',
  'client_contracts',
] as const;

/**
 * The tables whose rows a query shows, beside those of its own entity. A key reaches every query that
 * begins with it: `clients/notes` is all notes of all clients. Each is as narrow as it can be, since
 * whatever is listed here is read again on every change.
 */
const SHOWN_TABLES: Readonly<Record<string, readonly TableName[]>> = {
  // people
  clients: ['client_trainer_assignments', 'client_contracts'],
  'clients/roster': [
    'profiles',
    'user_company_roles',
    'manager_trainer_assignments',
    'trainer_substitutions',
    'client_groups',
    'client_group_memberships',
  ],
  'clients/rosterGroups': ['client_groups'],
  'clients/rosterGroupMemberships': ['client_group_memberships'],
  'clients/coaching': ['user_company_roles'],
  'clients/adminOverview': ['user_company_roles'],
  'entity/clientGroups': ['client_group_memberships'],
  clientFeatureSettings: ['client_groups', 'client_group_memberships'],
  clientTrainerAssignments: ['client_trainer_assignments'],
  managerTrainerAssignments: ['manager_trainer_assignments'],
  profiles: ['profiles', 'user_company_roles'],
  'chat/clients': ['profiles', 'user_company_roles'],
  roles: ['user_company_roles', 'client_trainer_assignments'],
  // The server tells nobody of an accepted invitation, but whoever accepts one joins with such a row.
  invitations: ['user_company_roles', 'client_contracts'],
  privacy: ['companies'],
  notifications: ['notifications'],
  contracts: ['client_contracts'],
  'contract-renewals': TEAM,
  'contract-goal-completion': ['client_goals'],
  'engagement-chain': ['client_contracts', 'client_goals'],
  // Whoever has a contract is recognised in the inbox. The server tells nobody that a colleague has
  // adopted a submission, but its answers arrive so.
  intake: ['client_contracts', 'survey_responses'],

  // a client's days
  calendar: [...DAYS, 'client_notes'],
  // A client's days follow the time zone of their profile.
  'calendar/facts': ['profiles', ...EXERCISE_NAMES, ...MEASUREMENTS],
  'calendar/occurrence': EXERCISE_NAMES,
  clientActivity: [
    ...DAYS,
    ...EXERCISE_NAMES,
    ...MEASUREMENTS,
    'profiles',
    'client_goals',
    'goal_milestones',
    'client_personal_records',
    'client_weekly_summaries',
    'meal_schedules',
    'meal_schedule_completions',
    'cycle_periods',
    'cycle_logs',
    'progress_metrics',
    'survey_responses',
    'tasks',
  ],
  'clientActivity/feed': ['client_notes'],
  'clientActivity/detail': ['exercise_swap_logs'],

  // a client's records and figures
  'clients/notes': ['client_notes'],
  'clients/goals': ['client_goals', 'goal_milestones', 'health_data_consent'],
  'clients/files': ['file_uploads'],
  'clients/dashboardPreset': ['client_dashboard_settings'],
  'clients/courseProgress': [
    'kb_courses',
    'kb_modules',
    'kb_lessons',
    'kb_assignments',
    'kb_progress',
  ],
  'clients/progress': [
    ...MEASUREMENTS,
    'progress_metrics',
    'progress_metric_translations',
    'client_metric_settings',
  ],
  'clients/healthPanel': MEASUREMENTS,
  'clients/insightsSummary': MEASUREMENTS,
  'clients/insightsAdherence': MEASUREMENTS,
  'clients/insightsErholung': MEASUREMENTS,
  'clients/insightsBehaviour': MEASUREMENTS,
  'clients/insightsFitnessAge': MEASUREMENTS,
  'clients/insightsTraining': [...MEASUREMENTS, 'workout_sessions', 'external_workouts'],
  'clients/insightsNutrition': [...MEASUREMENTS, 'nutrition_entries'],
  'clients/insightsCrossDomain': [...MEASUREMENTS, 'client_correlation_insights'],
  'clients/insightsPillars': [
    ...MEASUREMENTS,
    'user_company_roles',
    'client_notes',
    'client_goals',
    'goal_milestones',
    'client_personal_records',
    'day_overrides',
    'workout_plans',
    'workouts',
    'workout_exercises',
    'workout_sessions',
    'workout_session_exercises',
    'external_workouts',
    'nutrition_plans',
    'nutrition_entries',
    'supplement_plans',
    'supplement_plan_items',
    'supplement_completions',
    'habit_completions',
    'survey_completions',
  ],
  'activity-energy': MEASUREMENTS,

  // what the server counts
  'analytics/staff': TEAM,
  'analytics/goals': [...TEAM, 'client_goals'],
  'analytics/goal-progress': [...MEASUREMENTS, 'client_goals', 'progress_metrics'],
  'analytics/survey-metrics': [
    ...MEASUREMENTS,
    'manager_trainer_assignments',
    'client_trainer_assignments',
    'client_contracts',
    'day_overrides',
    'progress_metrics',
    'surveys',
    'survey_responses',
    'survey_completions',
  ],
  'analytics/portfolio/rollup': [
    'client_personal_records',
    'client_muscle_volume',
    'client_correlation_insights',
    'survey_responses',
  ],

  // libraries, plans and tasks
  workouts: [...TRAINING, 'progression_rules', 'progression_history'],
  'programs/adoptions': ['client_contracts'],
  'programs/preview': ['client_contracts', 'exercises'],
  'programStudio/targets': ['client_contracts'],
  'programStudio/calendar': ['workout_plans', 'workouts', 'workout_exercises', 'profiles'],
  'entity/workoutTemplates': EXERCISE_NAMES,
  'entity/workoutPlans': EXERCISE_NAMES,
  'entity/workouts': EXERCISE_NAMES,
  'entity/workoutExercises': EXERCISE_NAMES,
  'entity/workoutSessions': [
    'workout_session_exercises',
    'workout_session_sets',
    'exercise_swap_logs',
  ],
  'entity/exercises': [
    'exercise_translations',
    'exercise_alternatives',
    'exercise_equipment',
    'exercise_brands',
    'equipment_variants',
    'equipment',
    'brands',
    'company_exercise_library',
    'entity_media',
    'media_items',
  ],
  catalogCapabilities: ['muscles', 'equipment', 'brands'],
  'entity/supplementTemplates': ['supplement_template_items'],
  'entity/supplementTemplateItems': ['supplement_templates'],
  'entity/supplementPlans': ['supplement_plan_items'],
  'entity/habitCompletions': ['habits', 'health_data_consent'],
  'entity/habitStreaks': ['habit_completions'],
  'entity/metricEntries': ['health_data_consent'],
  'entity/progressMetrics': ['progress_metric_translations'],
  surveys: ['surveys', 'survey_responses', 'survey_completions'],
  'entity/tasks': ['task_assignments', 'task_comments'],
  // A search finds a task by its client's name.
  'entity/tasks/model': ['profiles'],
  'entity/customFieldValues': ['custom_field_definitions'],
  // Modules have no table of their own on the server: they arrive inside their courses.
  'entity/kbModules': ['kb_courses'],
  'audit/log': ['health_data_consent', 'client_goals', 'client_notes', ...TEAM],
  ai: ['health_data_consent'],
};

const shownWith = (table: string): string[] =>
  Object.entries(SHOWN_TABLES).flatMap(([key, tables]) =>
    tables.some((shown) => shown === table) ? key : [],
  );

/** What the figures of a client and of a trainer's portfolio are computed from. */
const CLIENT_ANALYTICS_SOURCE_TABLES: ReadonlySet<string> = new Set<TableName>([
  ...TEAM,
  ...TRAINING,
  ...EXERCISE_NAMES,
  ...MEASUREMENTS,
  'companies',
  'profiles',
  'client_notes',
  'client_goals',
  'goal_milestones',
  'client_plan_instances',
  'client_personal_records',
  'day_overrides',
  'nutrition_plans',
  'nutrition_entries',
  'supplement_plans',
  'supplement_plan_items',
  'supplement_completions',
  'habit_completions',
  'progress_metrics',
  'external_workouts',
  'client_metric_settings',
  'client_weekly_summaries',
]);

/** What the exercise lists of a portfolio are computed from. */
const EXERCISE_ANALYTICS_SOURCE_TABLES: ReadonlySet<string> = new Set<TableName>([
  ...TEAM,
  ...EXERCISE_NAMES,
  'profiles',
  'workout_sessions',
  'workout_session_exercises',
  'workout_session_sets',
  'health_data_consent',
]);

export type AnalyticsReach = 'none' | 'figures' | 'figures-and-exercises';

export function analyticsReachOf(table: string): AnalyticsReach {
  if (EXERCISE_ANALYTICS_SOURCE_TABLES.has(table)) return 'figures-and-exercises';
  return CLIENT_ANALYTICS_SOURCE_TABLES.has(table) ? 'figures' : 'none';
}

export const analyticsRoots = (reach: AnalyticsReach): readonly QueryKey[] => [
  ...(reach === 'none' ? [] : [queryKeys.analytics.clients(), queryKeys.analytics.portfolios()]),
  ...(reach === 'figures-and-exercises' ? [queryKeys.analytics.portfolioExerciseLists()] : []),
];

const keysOf = (keys: readonly string[]): readonly QueryKey[] => keys.map((key) => key.split('/'));

/** The queries of rows that a change of the table concerns; computed figures are apart. */
export const rowReadsOf = (table: string): readonly QueryKey[] => [
  ['entity', entityNameOf(table)],
  // Whoever decides about an unsent change sees the row of any table as it is now.
  queryKeys.sync.unsent(),
  ...keysOf(shownWith(table)),
];

/** The queries that show rows of the table, or figures computed from them. */
export const readsOf = (table: string): readonly QueryKey[] => [
  ...rowReadsOf(table),
  ...analyticsRoots(analyticsReachOf(table)),
];

export const isAmong = (reads: readonly QueryKey[], key: readonly unknown[]): boolean =>
  reads.some((prefix) => prefix.every((part, index) => part === key[index]));

/** The feed and the calendar leave out what sensors recorded, but a plan may credit the activity. */
export const sensorReads = keysOf([
  ...shownWith('metric_entries').filter(
    (key) => key !== 'clientActivity' && key !== 'analytics/survey-metrics',
  ),
  'entity/metricEntries',
  'clientActivity/comparisonRail',
  'clientActivity/periodGroups',
  'clientActivity/metricBands',
  'clientActivity/metricDetail',
]);

/** What counts from today, such as the days left of a contract or since the last workout. */
export const datedReads: readonly QueryKey[] = [
  queryKeys.analytics.all(),
  ...keysOf(['clients', 'contract-renewals']),
];

/** Everything that a write to an entity's rows must refresh, then the caller's own keys. */
export function entityInvalidationKeys(
  entity: EntityName,
  extra: readonly QueryKey[] = [],
): readonly QueryKey[] {
  const table = tableOfEntity(entity);
  const keys = [...readsOf(table), ...extra];
  return [...new Map(keys.map((key) => [JSON.stringify(key), key])).values()];
}
