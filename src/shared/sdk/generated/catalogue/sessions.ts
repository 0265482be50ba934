import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** What clients have trained. */
export const sessions = {
  workout_sessions: {
    access: access.recorded,
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
    embeds: { exercises: ['workout_session_exercises', 'workout_session_id'] },
  },
  workout_session_exercises: {
    access: access.recorded,
    scope: { parent: ['workout_session_id', 'workout_sessions'] },
    embeds: { sets: ['workout_session_sets', 'workout_session_exercise_id'] },
  },
  workout_session_sets: {
    access: access.recorded,
    scope: { parent: ['workout_session_exercise_id', 'workout_session_exercises'] },
  },
  exercise_swap_logs: {
    access: access.recorded,
    scope: { client: 'user_id', parent: ['workout_session_id', 'workout_sessions'] },
  },
  external_workouts: { access: access.recorded, scope: { client: 'user_id' } },
  client_personal_records: { access: access.computed, scope: { client: 'user_id' } },
} as const satisfies Record<string, TableDefinition>;
