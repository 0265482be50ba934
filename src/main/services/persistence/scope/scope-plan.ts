/*
 * Says for each table which columns tie a row to a client, and decides by them whether a row
 * belongs to the clients that a walk looks for. The plan is data and its order matters: a child
 * row is recognised by the keys found in its parent table, so those must be known first. The
 * functions at the end only read the walk; whoever runs it has to add the keys found in each table
 * before the tables that depend on it are tested.
 */
import type { MirrorRow } from '../sdk-storage';
import { PROGRAM_ADOPTIONS } from '../store/queue-tables';

/** A column, or a dotted path into nested objects, that leads from a row to its client. */
export type ScopeLink =
  | { readonly column: string; readonly ref: 'client' }
  | { readonly column: string; readonly ref: 'contract' }
  | { readonly column: string; readonly ref: 'parent'; readonly table: string };

/**
 * The links are alternatives: a row belongs to the client as soon as one of them matches.
 */
export interface ScopePlanEntry {
  readonly table: string;
  readonly links: readonly ScopeLink[];
  /** Column that is true on rows which belong to the company, whatever they link to. */
  readonly keepWhen?: string;
}

const client = (column: string): ScopeLink => ({ column, ref: 'client' });
const contract = (column: string): ScopeLink => ({ column, ref: 'contract' });
/**
 * The column holds the id of a row in the given table, which needs an entry of its own earlier in
 * the plan.
 */
const parent = (column: string, table: string): ScopeLink => ({ column, ref: 'parent', table });

const entry = (table: string, ...links: readonly ScopeLink[]): ScopePlanEntry => ({ table, links });
/**
 * For tables whose rows name both the person and the contract. Either is enough, so a row is also
 * found when only its contract is known.
 */
const owned = (table: string): ScopePlanEntry =>
  entry(table, client('user_id'), contract('client_contract_id'));

/** Which rows are one client's. A parent table always comes before the rows that depend on it. */
export const SCOPE_PURGE_PLAN: readonly ScopePlanEntry[] = [
  entry('client_contracts', client('client_id')),
  entry('client_trainer_assignments', contract('client_contract_id')),
  entry('client_group_memberships', client('client_id')),
  owned('client_plan_instances'),
  entry('client_notes', client('user_id')),
  entry('client_goals', client('user_id'), contract('contract_id')),
  entry('goal_milestones', parent('goal_id', 'client_goals')),
  entry('phases', client('user_id')),
  entry('client_recommendations', client('user_id')),
  entry('client_metric_settings', client('client_id')),
  entry('client_dashboard_settings', client('client_id')),
  entry('client_analytics', client('user_id')),
  entry('client_weekly_summaries', client('user_id')),
  entry('client_muscle_volume', client('user_id')),
  { ...entry('workout_plans', contract('client_contract_id')), keepWhen: 'is_template' },
  entry('workouts', parent('workout_plan_id', 'workout_plans')),
  entry('workout_exercises', parent('workout_id', 'workouts')),
  entry('progression_rules', parent('workout_plan_id', 'workout_plans')),
  entry('progression_history', client('user_id')),
  owned('workout_sessions'),
  entry('workout_session_exercises', parent('workout_session_id', 'workout_sessions')),
  entry('workout_session_sets', parent('workout_session_exercise_id', 'workout_session_exercises')),
  entry('exercise_swap_logs', client('user_id'), parent('workout_session_id', 'workout_sessions')),
  owned('nutrition_plans'),
  owned('nutrition_entries'),
  entry('meal_schedules', client('user_id')),
  entry('meal_schedule_completions', client('user_id')),
  entry('pantry_items', client('user_id')),
  owned('habits'),
  entry('habit_completions', client('user_id'), parent('habit_id', 'habits')),
  entry('habit_streaks', client('user_id'), parent('habit_id', 'habits')),
  owned('supplement_plans'),
  entry('supplement_plan_items', parent('plan_id', 'supplement_plans')),
  entry('supplement_completions', client('user_id'), parent('plan_id', 'supplement_plans')),
  entry('surveys', contract('client_contract_id')),
  entry('survey_responses', client('user_id')),
  entry('survey_completions', client('user_id')),
  owned('cycle_periods'),
  owned('cycle_logs'),
  owned('cycle_settings'),
  entry('metric_entries', client('user_id')),
  entry('health_data_consent', client('user_id')),
  entry('external_workouts', client('user_id')),
  owned('day_overrides'),
  entry('kb_progress', client('user_id')),
  entry('kb_assignments', client('assigned_to')),
  { ...entry('file_uploads', client('user_id')), keepWhen: 'is_public' },
  entry('trigger_client_overrides', client('client_id')),
  entry('custom_field_values', client('client_id'), contract('client_contract_id')),
];

/** What the server computes from a client's data goes with the data. */
const COMPUTED = [
  'body_photos',
  'workout_routes',
  'client_personal_records',
  'client_correlation_insights',
  'client_correlation_state',
  'client_muscle_volume_detail',
  'client_recovery_breakdown',
  'metric_daily_rollup',
  'nutrition_adherence_daily',
];

/**
 * The computed tables can stand last, since no entry has one of them as its parent. An adoption
 * holds its client inside the nested program object, hence the dotted paths.
 */
export const COMPLETE_SCOPE_PURGE_PLAN: readonly ScopePlanEntry[] = [
  ...SCOPE_PURGE_PLAN,
  ...COMPUTED.map((table) => entry(table, client('user_id'))),
  entry(PROGRAM_ADOPTIONS, client('program.user_id'), contract('program.client_contract_id')),
];

/** Whose rows a walk looks for, and what it has found so far. */
export interface ScopeWalk {
  readonly clients: ReadonlySet<string>;
  /**
   * Links to a contract are looked up here and not in parentKeys, so the ids of contracts found on
   * the way count only if this set has them.
   */
  readonly contracts: ReadonlySet<string>;
  /**
   * Grows during the walk: from the name of a table to the ids of the rows found in it.
   */
  readonly parentKeys: Map<string, ReadonlySet<string>>;
}

/**
 * Follows a path step by step: program.user_id reads program from the row, then user_id from that
 * object. A plain column is a path of one step, and a step that leads nowhere ends in null.
 */
function valueAt(row: MirrorRow, path: string): string | null {
  let value: unknown = row;
  for (const step of path.split('.')) {
    value = typeof value === 'object' && value !== null ? Reflect.get(value, step) : undefined;
  }
  // Only text that isn't empty can be a key, so a row without a link is never matched by accident.
  return typeof value === 'string' && value !== '' ? value : null;
}

/**
 * A parent table in which nothing was found gives an empty set, so none of its children match
 * through that link.
 */
export function keysOf(link: ScopeLink, walk: ScopeWalk): ReadonlySet<string> {
  if (link.ref === 'client') return walk.clients;
  if (link.ref === 'contract') return walk.contracts;
  return walk.parentKeys.get(link.table) ?? new Set();
}

/**
 * The company's flag is tested before the links. A template plan under the client's contract is
 * therefore not matched, and its workouts aren't either as long as its id stays out of parentKeys.
 */
export function matchesEntry(entry: ScopePlanEntry, row: MirrorRow, walk: ScopeWalk): boolean {
  // Only the boolean true keeps a row; when the flag is missing, null or false, the links decide.
  if (entry.keepWhen && row[entry.keepWhen] === true) return false;
  return entry.links.some((link) => {
    const value = valueAt(row, link.column);
    return value !== null && keysOf(link, walk).has(value);
  });
}
