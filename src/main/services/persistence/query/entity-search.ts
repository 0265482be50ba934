/*
 * Decides whether a row answers a free-text search. The table's name picks the fields, each
 * present value is turned into searchable text, and one occurrence of the query is enough.
 * Exercises are also matched by the names and ids of their muscles. Callers fold the query's case
 * beforehand, since nothing here does.
 */
import { parseMuscleEngagementEntries } from '@shared/exercises/muscle-entries';
import { isMissing, searchableText } from './text-form';

/** The fields that free text is looked for in. A table that isn't named takes the fallback. */
export const SEARCHABLE_FIELDS: Readonly<Record<string, readonly string[]>> = {
  profiles: ['first_name', 'last_name', 'full_name', 'username', 'email', 'phone'],
  companies: ['name', 'email'],
  client_contracts: ['title', 'contract_number', 'notes'],
  client_groups: ['name', 'abbreviation', 'description'],
  client_notes: ['content', 'category'],
  chat_messages: ['content'],
  notifications: ['title', 'message'],
  invitation_tokens: ['invited_email'],
  audit_log: ['table_name', 'action'],
  file_uploads: ['original_filename', 'filename'],
  task_attachments: ['filename'],
  task_comments: ['content'],
  workout_exercises: ['display_name', 'notes'],
  nutrition_entries: ['food_name', 'notes'],
};

const FALLBACK_SEARCHABLE_FIELDS: readonly string[] = ['name', 'title', 'description'];

const MUSCLE_FIELD = 'j_muscle_engagements';

/**
 * Exercises aren't listed above, so they give name, title, description and j_muscle_engagements.
 */
export const searchedFields = (table: string): readonly string[] => [
  ...(SEARCHABLE_FIELDS[table] ?? FALLBACK_SEARCHABLE_FIELDS),
  ...(table === 'exercises' ? [MUSCLE_FIELD] : []),
];

/**
 * Missing values are ruled out first, so they match no query, whatever text they would be turned
 * into.
 */
const stringMatches = (value: unknown, query: string): boolean =>
  !isMissing(value) && searchableText(value).includes(query);

/**
 * Entries may spell their keys either way, and the id counts too, so 'lats' finds a muscle whose
 * name is in another language.
 */
const MUSCLE_NAMES = ['muscle_name', 'muscleName', 'muscle_id', 'muscleId'];

export const exerciseMuscleMatches = (
  item: Readonly<Record<string, unknown>>,
  query: string,
): boolean =>
  parseMuscleEngagementEntries(item[MUSCLE_FIELD]).some((muscle) =>
    MUSCLE_NAMES.some((name) => stringMatches(muscle[name], query)),
  );

/** Whether the lower-case query occurs in one of the row's searchable fields. */
export function matchesEntitySearch(
  table: string,
  row: Readonly<Record<string, unknown>>,
  query: string,
): boolean {
  const fields = SEARCHABLE_FIELDS[table] ?? FALLBACK_SEARCHABLE_FIELDS;
  // Muscles are parsed only when no plain field has matched.
  return (
    fields.some((field) => stringMatches(row[field], query)) ||
    (table === 'exercises' && exerciseMuscleMatches(row, query))
  );
}
