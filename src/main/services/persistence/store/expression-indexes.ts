import type { ClientScope } from '@shared/sdk/generated/table-definition';
import { TABLES, tableNames } from '@shared/sdk/generated/tables';

type FieldLists = readonly (readonly string[])[];

/** Tables that are read by more, or by other fields, than the links to their client. */
const CURATED: Readonly<Record<string, FieldLists>> = {
  metric_entries: [['user_id'], ['user_id', 'metric_key']],
  nutrition_plans: [['user_id', 'client_contract_id'], ['client_contract_id']],
  supplement_plans: [['user_id', 'client_contract_id'], ['client_contract_id']],
  workout_plans: [['user_id', 'client_contract_id'], ['client_contract_id']],
  workouts: [['workout_plan_id', 'user_id']],
  chat_messages: [['conversation_id', 'created_at']],
  chat_message_reactions: [['message_id']],
  chat_conversation_participants: [['conversation_id'], ['user_id']],
  notifications: [['recipient_id']],
};

const linkFields = ({ client, contract, parent }: ClientScope): FieldLists =>
  [client, contract, parent?.[0]].flatMap((field) => (field ? [[field]] : []));

/** JSON fields that are indexed, in index order: by default the links to the row's client. */
export const EXPRESSION_INDEXES: Readonly<Record<string, FieldLists>> = {
  ...Object.fromEntries(tableNames.map((table) => [table, linkFields(TABLES[table].scope ?? {})])),
  ...CURATED,
};

export const expressionIndexName = (table: string, fields: readonly string[]): string =>
  `idx_${table}_je_${fields.join('_')}`;

/** Indexes that begin with a column: live children of one parent stand side by side. */
export const EXPRESSION_INDEX_COLUMN_PREFIXES: Readonly<Record<string, 'deleted_at'>> = {
  idx_workout_session_exercises_je_workout_session_id: 'deleted_at',
  idx_workout_session_sets_je_workout_session_exercise_id: 'deleted_at',
};

/** Indexes that hold some rows only. */
export const EXPRESSION_INDEX_PREDICATES: Readonly<Record<string, string>> = {
  idx_notifications_je_recipient_id: 'deleted_at IS NULL',
  // The index on client and metric finds a client's live rows too. To keep both for a million
  // entries costs a first synchronisation a third of its time.
  idx_metric_entries_je_user_id: "deleted_at > ''",
};

/** Complete statements for reads that group by one field over a span of another. */
export const AGGREGATE_JOIN_INDEXES: Readonly<Record<string, string>> = {
  workout_sessions: `CREATE INDEX IF NOT EXISTS idx_workout_sessions_contract_started
    ON workout_sessions (json_extract(data, '$.client_contract_id'), json_extract(data, '$.started_at'))
    WHERE deleted_at IS NULL`,
  chat_messages: `CREATE INDEX IF NOT EXISTS idx_chat_messages_sender_created
    ON chat_messages (json_extract(data, '$.sender_id'), json_extract(data, '$.created_at'))
    WHERE deleted_at IS NULL`,
};
