import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** What a template of the company's library and a client's own habit have in common. */
const prescription = {
  text: `name description icon color identity_statement cue_text kind schedule_kind rrule_string
    metric_key metric_target_direction`,
  decimal: 'weekly_target_count streak_freezes_per_week metric_target_value',
  // Lists travel as lists or as text in braces, the flag as a flag or as its text.
  json: 'weekdays scheduled_times measurable',
} as const;

/** 2000 steps are not 2000 ml of water, whatever names them. */
const target = 'name measurable metric_key metric_target_value metric_target_direction';
const words = 'description identity_statement cue_text';

/** Habits and clients' logs of them. */
export const habits = {
  habits: {
    columns: {
      uuid: 'user_id company_id client_contract_id phase_id created_by',
      text: `${prescription.text} timezone system_slug`,
      day: 'start_date end_date paused_from paused_until',
      instant: 'archived_at',
      decimal: `${prescription.decimal} streak_at_phase_start`,
      boolean: 'is_system is_active',
      json: prescription.json,
    },
    texts: `${words} weekdays rrule_string scheduled_times`,
    together: target,
    since: { archived_at: 'is_active' },
    asks: `schedule_kind weekdays weekly_target_count rrule_string scheduled_times is_active
      archived_at paused_from paused_until start_date end_date metric_key`,
    access: access.recorded,
    scope: { client: 'user_id', contract: 'client_contract_id' },
    indexes: ['user_id created_at'],
  },
  habit_completions: {
    columns: {
      uuid: 'habit_id user_id company_id',
      text: 'scheduled_time status note',
      day: 'scheduled_date',
      instant: 'completed_at',
      decimal: 'value_number',
    },
    access: access.recorded,
    indexes: [
      'user_id completed_at scheduled_date',
      'user_id scheduled_date',
      'habit_id scheduled_date',
    ],
    scope: { client: 'user_id', parent: ['habit_id', 'habits'] },
  },
  habit_streaks: {
    columns: {
      uuid: 'habit_id user_id company_id',
      day: 'last_completion_date',
      decimal: 'current_streak longest_streak freezes_used_iso_year_week',
    },
    access: access.computed,
    scope: { client: 'user_id', parent: ['habit_id', 'habits'] },
  },
  company_habit_templates: {
    columns: { uuid: 'company_id created_by', ...prescription },
    texts: words,
    together: target,
    access: access.staff,
    indexes: ['company_id name'],
  },
} as const satisfies Record<string, TableDefinition>;
