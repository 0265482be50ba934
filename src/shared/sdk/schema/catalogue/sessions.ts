import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** What clients have trained. */
export const sessions = {
  workout_sessions: {
    columns: {
      uuid: 'user_id company_id client_contract_id workout_id created_by',
      text: 'name status notes trainer_notes',
      day: 'scheduled_date',
      instant: 'started_at completed_at',
      decimal: `duration_minutes overall_rpe overall_rating total_volume_kg est_active_kcal
        estimated_calories calories_burned`,
      json: 'pause_periods heart_rate_summary session_media',
    },
    texts: 'trainer_notes',
    computed: 'total_volume_kg duration_minutes',
    since: { started_at: 'status', completed_at: 'status' },
    access: access.recorded,
    indexes: [
      'user_id started_at',
      'user_id scheduled_date',
      'client_contract_id started_at',
      'started_at',
    ],
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
    embeds: { exercises: ['workout_session_exercises', 'workout_session_id'] },
  },
  workout_session_exercises: {
    columns: {
      uuid: `workout_session_id exercise_id equipment_variant_id planned_exercise_id user_id
        company_id`,
      text: 'status superset_id notes',
      instant: 'started_at completed_at',
      number: 'order_index',
      decimal: 'average_rpe total_volume_kg',
      json: 'exercise_snapshot heart_rate_summary',
    },
    texts: 'notes',
    computed: 'status completed_at total_volume_kg average_rpe',
    since: { completed_at: 'status' },
    access: access.recorded,
    scope: { parent: ['workout_session_id', 'workout_sessions'] },
    references: { planned_exercise_id: 'workout_exercises' },
    embeds: { sets: ['workout_session_sets', 'workout_session_exercise_id'] },
  },
  workout_session_sets: {
    columns: {
      uuid: 'workout_session_exercise_id planned_set_id video_media_id user_id company_id',
      text: 'status planned_tempo load_basis load_display_unit notes',
      instant: 'started_at completed_at',
      number: 'set_number',
      decimal: `planned_reps planned_weight_kg planned_rest_seconds planned_rpe actual_reps
        actual_weight_kg actual_rest_seconds actual_rpe reps_variance weight_variance_kg volume_kg
        effective_load_kg`,
      boolean: 'is_warmup is_dropset is_failure is_amrap is_rest_pause',
      json: 'planned_metrics actual_metrics heart_rate_summary',
    },
    documents: 'actual_metrics',
    // Nothing else leads to a client's clip.
    texts: 'notes video_media_id',
    together: `actual_reps actual_weight_kg load_display_unit volume_kg effective_load_kg
      reps_variance weight_variance_kg`,
    computed: 'volume_kg effective_load_kg reps_variance weight_variance_kg',
    since: { completed_at: 'status' },
    access: access.recorded,
    scope: { parent: ['workout_session_exercise_id', 'workout_session_exercises'] },
  },
  exercise_swap_logs: {
    columns: {
      uuid: `user_id company_id workout_session_id workout_session_exercise_id alternative_id
        previous_exercise_id new_exercise_id`,
      text: 'reason_note',
      instant: 'swapped_at',
    },
    access: access.recorded,
    indexes: ['user_id swapped_at'],
    scope: { client: 'user_id', parent: ['workout_session_id', 'workout_sessions'] },
  },
  external_workouts: {
    columns: {
      uuid: 'user_id company_id matched_session_id matched_entry_id created_by',
      text: 'title name activity_type source_type source_id source_name external_id notes',
      instant: 'started_at completed_at ended_at',
      decimal: `duration_s distance_m elevation_gain_m active_energy_kcal calories_burned avg_hr
        max_hr`,
      boolean: 'has_route',
      json: 'hr_summary j_laps laps raw',
    },
    access: access.recorded,
    indexes: ['user_id started_at', 'matched_session_id'],
    scope: { client: 'user_id' },
  },
  client_personal_records: {
    columns: {
      uuid: 'user_id company_id exercise_id equipment_variant_id',
      instant: 'achieved_at',
      decimal: 'max_weight_kg reps_at_max',
    },
    access: access.computed,
    scope: { client: 'user_id' },
  },
} as const satisfies Record<string, TableDefinition>;
