import { type EntityName, entityNameOf, tableOfEntity } from '@shared/sdk/entity-channels';
import { isTableName, type TableName } from '@shared/sdk/generated/tables';
import { type QueryKey, queryKeys } from './keys';

/** The prefix of a key: `clients/notes` reaches every query of a client's notes. */
type Prefix =
  | 'ai'
  | 'activity-energy'
  | 'analytics/portfolio/rollup'
  | 'analytics/goal-progress'
  | 'analytics/goals'
  | 'analytics/staff'
  | 'analytics/survey-metrics'
  | 'audit/log'
  | 'calendar'
  | 'clientFeatureSettings'
  | `calendar/${string}`
  | 'catalogCapabilities'
  | 'chat/clients'
  | 'clientActivity'
  | `clientActivity/${string}`
  | 'clientTrainerAssignments'
  | 'clients'
  | `clients/${string}`
  | 'contract-goal-completion'
  | 'contract-renewals'
  | 'contracts'
  | 'engagement-chain'
  | 'intake'
  | 'invitations'
  | `entity/${EntityName}`
  | 'entity/tasks/model'
  | 'managerTrainerAssignments'
  | 'notifications'
  | 'privacy'
  | 'profiles'
  | 'programs/adoptions'
  | 'programs/preview'
  | 'programStudio/targets'
  | 'roles'
  | 'surveys'
  | 'workouts';

const MEASUREMENT_FIGURES = [
  'clients/progress',
  'clients/healthPanel',
  'clients/insightsTraining',
  'clients/insightsSummary',
  'clients/insightsNutrition',
  'clients/insightsAdherence',
  'clients/insightsCrossDomain',
  'clients/insightsErholung',
  'clients/insightsBehaviour',
  'clients/insightsFitnessAge',
  'clients/insightsPillars',
  'analytics/goal-progress',
  'activity-energy',
] as const satisfies readonly Prefix[];

/** Every view of a client's measurements, and nothing of their plans, notes or contracts. */
const MEASUREMENT_VIEWS = [
  ...MEASUREMENT_FIGURES,
  'calendar/facts',
  'clientActivity',
  'analytics/survey-metrics',
] as const satisfies readonly Prefix[];

/** The feed and the calendar leave out what sensors recorded, but a plan may credit the activity. */
const SENSOR_VIEWS = [
  ...MEASUREMENT_FIGURES,
  'entity/metricEntries',
  'calendar/facts',
  'clientActivity/comparisonRail',
  'clientActivity/periodGroups',
  'clientActivity/metricBands',
  'clientActivity/metricDetail',
] as const satisfies readonly Prefix[];

const WORKOUT_EDITORS = [
  'entity/workoutTemplates',
  'entity/workoutPlans',
  'entity/workouts',
  'entity/workoutExercises',
] as const satisfies readonly Prefix[];

/** Every screen that names exercises. */
const EXERCISE_NAMES = [
  ...WORKOUT_EDITORS,
  'calendar/facts',
  'calendar/occurrence',
  'clientActivity',
] as const;

const TRAINING_VIEWS = ['calendar', 'clientActivity', 'workouts'] as const;

/** What the server counts for each trainer and manager. */
const TEAM_FIGURES = ['analytics/goals', 'analytics/staff', 'contract-renewals'] as const;

/**
 * The queries that show rows of a table beside the table's own entity, as narrowly as they allow:
 * whatever is listed here is refetched on every change.
 */
const DOMAIN_FANOUT: { readonly [T in TableName]?: readonly Prefix[] } = {
  // people
  // A client's days follow the time zone of their profile.
  profiles: [
    'profiles',
    'clients/roster',
    'chat/clients',
    'calendar/facts',
    'clientActivity',
    // A search finds a task by its client's name.
    'entity/tasks/model',
  ],
  companies: ['privacy'],
  // The server tells nobody of an accepted invitation, but whoever accepts one joins with such a row.
  user_company_roles: [
    'invitations',
    'roles',
    'profiles',
    'clients/roster',
    'clients/coaching',
    'clients/adminOverview',
    'clients/insightsPillars',
    'chat/clients',
    ...TEAM_FIGURES,
  ],
  notifications: ['notifications'],
  manager_trainer_assignments: [
    'managerTrainerAssignments',
    'clients/roster',
    ...TEAM_FIGURES,
    'analytics/survey-metrics',
  ],
  client_trainer_assignments: [
    'clients',
    'roles',
    'clientTrainerAssignments',
    ...TEAM_FIGURES,
    'analytics/survey-metrics',
  ],
  trainer_substitutions: ['clients/roster'],
  client_contracts: [
    'clients',
    'contracts',
    'invitations',
    // Whoever has a contract is recognised in the inbox.
    'intake',
    'calendar',
    'clientActivity',
    'engagement-chain',
    ...TEAM_FIGURES,
    'analytics/survey-metrics',
    'programs/adoptions',
    'programs/preview',
    'programStudio/targets',
  ],
  client_groups: ['clientFeatureSettings', 'clients/roster', 'clients/rosterGroups'],
  client_group_memberships: [
    'clientFeatureSettings',
    'entity/clientGroups',
    'clients/roster',
    'clients/rosterGroupMemberships',
  ],

  // care
  client_notes: ['clients/notes', 'calendar', 'clientActivity/feed', 'clients/insightsPillars'],
  client_goals: [
    'clients/goals',
    'clients/insightsPillars',
    'analytics/goal-progress',
    'analytics/goals',
    'clientActivity',
    'contract-goal-completion',
    'engagement-chain',
  ],
  goal_milestones: ['clients/goals', 'clientActivity', 'clients/insightsPillars'],
  client_dashboard_settings: ['clients/dashboardPreset'],
  file_uploads: ['clients/files'],
  phases: ['calendar', 'clientActivity'],
  day_overrides: [
    'calendar',
    'clientActivity',
    'analytics/survey-metrics',
    'clients/insightsPillars',
  ],

  // training
  workout_plans: [...TRAINING_VIEWS, 'clients/insightsPillars'],
  workouts: [...TRAINING_VIEWS, 'clients/insightsPillars'],
  workout_exercises: [...TRAINING_VIEWS, 'clients/insightsPillars'],
  workout_sessions: [...TRAINING_VIEWS, 'clients/insightsTraining', 'clients/insightsPillars'],
  workout_session_exercises: [
    ...TRAINING_VIEWS,
    'entity/workoutSessions',
    'clients/insightsPillars',
  ],
  workout_session_sets: [...TRAINING_VIEWS, 'entity/workoutSessions'],
  exercise_swap_logs: ['clientActivity/detail', 'entity/workoutSessions'],
  external_workouts: [
    'calendar',
    'clientActivity',
    'clients/insightsTraining',
    'clients/insightsPillars',
  ],
  client_personal_records: [
    'clientActivity',
    'clients/insightsPillars',
    'analytics/portfolio/rollup',
  ],
  client_muscle_volume: ['analytics/portfolio/rollup'],
  client_weekly_summaries: ['clientActivity'],
  progression_rules: ['workouts'],
  progression_history: ['workouts'],
  exercises: [...EXERCISE_NAMES, 'programs/preview'],
  exercise_translations: ['entity/exercises', ...EXERCISE_NAMES],
  exercise_alternatives: ['entity/exercises'],
  exercise_equipment: ['entity/exercises'],
  exercise_brands: ['entity/exercises'],
  equipment_variants: ['entity/exercises'],
  company_exercise_library: ['entity/exercises'],
  entity_media: ['entity/exercises'],
  media_items: ['entity/exercises'],
  muscles: ['catalogCapabilities'],
  equipment: ['catalogCapabilities', 'entity/exercises'],
  brands: ['catalogCapabilities', 'entity/exercises'],

  // nutrition, supplements, habits
  nutrition_plans: ['calendar', 'clientActivity', 'clients/insightsPillars'],
  nutrition_entries: [
    'calendar',
    'clientActivity',
    'clients/insightsNutrition',
    'clients/insightsPillars',
  ],
  meal_schedules: ['clientActivity'],
  meal_schedule_completions: ['clientActivity'],
  supplement_templates: ['entity/supplementTemplateItems'],
  supplement_template_items: ['entity/supplementTemplates'],
  supplement_plans: ['calendar', 'clientActivity', 'clients/insightsPillars'],
  supplement_plan_items: [
    'entity/supplementPlans',
    'calendar',
    'clientActivity',
    'clients/insightsPillars',
  ],
  supplement_completions: ['calendar', 'clientActivity', 'clients/insightsPillars'],
  cycle_periods: ['clientActivity'],
  cycle_logs: ['clientActivity'],
  habits: ['entity/habitCompletions', 'calendar', 'clientActivity'],
  habit_completions: ['entity/habitStreaks', 'calendar', 'clientActivity'],

  // measurements
  metric_entries: MEASUREMENT_VIEWS,
  health_data_consent: [
    ...MEASUREMENT_VIEWS,
    'entity/metricEntries',
    'entity/habitCompletions',
    'clients/goals',
    'audit/log',
    'ai',
  ],
  progress_metrics: [
    'clients/progress',
    'clientActivity',
    'analytics/goal-progress',
    'analytics/survey-metrics',
  ],
  progress_metric_translations: ['entity/progressMetrics', 'clients/progress'],
  client_metric_settings: ['clients/progress'],
  client_correlation_insights: ['clients/insightsCrossDomain', 'analytics/portfolio/rollup'],

  // surveys, tasks, lessons
  surveys: ['surveys', 'calendar', 'clientActivity', 'analytics/survey-metrics'],
  survey_responses: [
    'surveys',
    // The server tells nobody that a colleague has adopted a submission, but its answers arrive so.
    'intake',
    'clientActivity',
    'analytics/portfolio/rollup',
    'analytics/survey-metrics',
  ],
  survey_completions: [
    'surveys',
    'calendar',
    'clientActivity',
    'clients/insightsPillars',
    'analytics/survey-metrics',
  ],
  tasks: ['clientActivity'],
  custom_field_definitions: ['entity/customFieldValues'],
  task_assignments: ['entity/tasks'],
  task_comments: ['entity/tasks'],
  // Modules have no table of their own on the server: they arrive inside their courses.
  kb_courses: ['entity/kbModules', 'clients/courseProgress'],
  kb_modules: ['clients/courseProgress'],
  kb_lessons: ['clients/courseProgress'],
  kb_assignments: ['clients/courseProgress'],
  kb_progress: ['clients/courseProgress'],
};

/** What the figures of a client and of a trainer's portfolio are computed from. */
const CLIENT_ANALYTICS_SOURCE_TABLES: ReadonlySet<string> = new Set<TableName>([
  'companies',
  'user_company_roles',
  'manager_trainer_assignments',
  'profiles',
  'client_contracts',
  'client_trainer_assignments',
  'client_notes',
  'client_goals',
  'goal_milestones',
  'client_plan_instances',
  'workout_plans',
  'workouts',
  'workout_exercises',
  'workout_sessions',
  'workout_session_exercises',
  'workout_session_sets',
  'client_personal_records',
  'exercises',
  'exercise_translations',
  'day_overrides',
  'nutrition_plans',
  'nutrition_entries',
  'supplement_plans',
  'supplement_plan_items',
  'supplement_completions',
  'metric_entries',
  'progress_metrics',
  'external_workouts',
  'health_data_consent',
  'client_metric_settings',
  'client_weekly_summaries',
]);

/** What the exercise lists of a portfolio are computed from. */
const EXERCISE_ANALYTICS_SOURCE_TABLES: ReadonlySet<string> = new Set<TableName>([
  'profiles',
  'user_company_roles',
  'client_contracts',
  'client_trainer_assignments',
  'manager_trainer_assignments',
  'workout_sessions',
  'workout_session_exercises',
  'workout_session_sets',
  'exercises',
  'exercise_translations',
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

const keysOf = (prefixes: readonly Prefix[]): readonly QueryKey[] =>
  prefixes.map((prefix) => prefix.split('/'));

/** The queries of rows that a change of the table concerns; computed figures are apart. */
export const rowReadsOf = (table: string): readonly QueryKey[] => [
  ['entity', entityNameOf(table)],
  // Whoever decides about an unsent change sees the row of any table as it is now.
  queryKeys.sync.unsent(),
  ...keysOf((isTableName(table) && DOMAIN_FANOUT[table]) || []),
];

/** The queries that show rows of the table, or figures computed from them. */
export const readsOf = (table: string): readonly QueryKey[] => [
  ...rowReadsOf(table),
  ...analyticsRoots(analyticsReachOf(table)),
];

export const isAmong = (reads: readonly QueryKey[], key: readonly unknown[]): boolean =>
  reads.some((prefix) => prefix.every((part, index) => part === key[index]));

/** Those of them that a sensor's new values concern. */
export const sensorReads = keysOf(SENSOR_VIEWS);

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
