import type { TableName } from '../sdk/schema/tables';

/** What ties a row to the granted client and contract. */
export type SourceLink =
  | { readonly kind: 'client' | 'contract'; readonly column: string }
  | {
      readonly kind: 'parent';
      readonly column: string;
      /** An earlier source of the domain. `definitions` are the ones that its field values name. */
      readonly parent: TableName | 'definitions';
    };

export interface DomainSource {
  readonly table: TableName;
  /** One of them must match. */
  readonly links: readonly SourceLink[];
}

const client = (column = 'user_id'): SourceLink => ({ kind: 'client', column });
const CONTRACT: SourceLink = { kind: 'contract', column: 'client_contract_id' };

const source = (table: TableName, ...links: SourceLink[]): DomainSource => ({ table, links });
const ofClient = (...tables: TableName[]) => tables.map((table) => source(table, client()));
/** Each plan names its contract, its client or both, depending on where it was made. */
const given = (...tables: TableName[]) => tables.map((table) => source(table, CONTRACT, client()));
const childrenOf = (parent: TableName, column: string, ...tables: TableName[]) =>
  tables.map((table) => source(table, { kind: 'parent', column, parent }));

/**
 * The kinds of a client's data that a trainer can grant; every query stays within one. Each has its
 * mirrored tables, parents first. One without tables is read through the service of its screen.
 */
export const DOMAIN_SOURCES = {
  profile: [source('profiles', client('id'))],
  contracts: [
    source('client_contracts', client('client_id')),
    ...childrenOf('client_contracts', 'client_contract_id', 'client_trainer_assignments'),
  ],
  custom_fields: [
    source('custom_field_values', client('client_id'), CONTRACT),
    source('custom_field_definitions', { kind: 'parent', column: 'id', parent: 'definitions' }),
  ],
  notes: ofClient('client_notes'),
  goals: [...ofClient('client_goals'), ...childrenOf('client_goals', 'goal_id', 'goal_milestones')],
  phases: ofClient('phases'),
  workout_plans: [
    ...given('client_plan_instances', 'workout_plans'),
    ...childrenOf('workout_plans', 'workout_plan_id', 'workouts'),
    ...childrenOf('workouts', 'workout_id', 'workout_exercises'),
    ...childrenOf('workout_plans', 'workout_plan_id', 'progression_rules'),
    ...ofClient('progression_history'),
  ],
  workout_sessions: [
    ...ofClient('workout_sessions'),
    ...childrenOf('workout_sessions', 'workout_session_id', 'workout_session_exercises'),
    ...childrenOf(
      'workout_session_exercises',
      'workout_session_exercise_id',
      'workout_session_sets',
    ),
    ...ofClient('exercise_swap_logs'),
  ],
  external_activities: ofClient('external_workouts'),
  schedules: ofClient('day_overrides', 'meal_schedules'),
  nutrition_plans: [...given('nutrition_plans'), ...ofClient('meal_schedules')],
  nutrition_log: ofClient('nutrition_entries', 'meal_schedule_completions', 'pantry_items'),
  supplements: [
    ...given('supplement_plans'),
    ...childrenOf('supplement_plans', 'plan_id', 'supplement_plan_items'),
    ...ofClient('supplement_completions'),
  ],
  habits: [
    ...ofClient('habits'),
    ...childrenOf('habits', 'habit_id', 'habit_completions', 'habit_streaks'),
  ],
  tasks: [
    source('tasks', client('client_id')),
    ...childrenOf('tasks', 'task_id', 'task_assignments', 'task_comments'),
    ...childrenOf('tasks', 'task_id', 'task_attachments', 'task_dependencies'),
  ],
  surveys: [source('surveys', CONTRACT), ...ofClient('survey_responses', 'survey_completions')],
  intake: [],
  metrics: ofClient('metric_entries'),
  cycle: ofClient('cycle_periods', 'cycle_logs', 'cycle_settings'),
  messages: [],
  files: ofClient('file_uploads'),
  video_feedback: [],
  knowledge: [source('kb_assignments', client('assigned_to')), ...ofClient('kb_progress')],
  insights: [],
  finance: [],
  permissions: ofClient('health_data_consent'),
  activity_feed: [],
} satisfies Record<string, readonly DomainSource[]>;

export type AiDomain = keyof typeof DOMAIN_SOURCES;
export const AI_DOMAINS = Object.keys(DOMAIN_SOURCES) as readonly AiDomain[];

/** The domain in which a client's rows of a table are read. */
export function domainOf(table: string): AiDomain {
  const domain = AI_DOMAINS.find((each) => DOMAIN_SOURCES[each].some((s) => s.table === table));
  if (!domain) throw new Error(`No domain holds ${table}`);
  return domain;
}
