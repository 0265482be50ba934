import { isText, isUuid, isWhole } from '../core/guards';
import { jsonRecord } from '../core/json-column';

/** Points from a chat message to the video of one workout set. */
export interface SetVideoReference {
  readonly client_id: string;
  readonly session_id: string;
  readonly session_exercise_id: string;
  readonly set_id: string;
  readonly media_id: string;
  readonly exercise_id?: string | undefined;
  readonly session_name?: string | undefined;
  readonly exercise_name?: string | undefined;
  readonly set_number?: number | undefined;
}

/** Reads an object or its JSON text; null when an id is missing or malformed. */
export function parseSetVideoReference(value: unknown): SetVideoReference | null {
  const stored = jsonRecord(value);
  const { client_id, session_id, session_exercise_id, set_id, media_id } = stored;
  const { session_name, exercise_name, set_number } = stored;
  const exercise_id = stored.exercise_id ?? undefined;
  if (!isUuid(client_id) || !isUuid(session_id) || !isUuid(session_exercise_id)) return null;
  if (!isUuid(set_id) || !isUuid(media_id)) return null;
  if (exercise_id !== undefined && !isUuid(exercise_id)) return null;
  return {
    client_id,
    session_id,
    session_exercise_id,
    set_id,
    media_id,
    exercise_id,
    // The video can be opened without its captions.
    session_name: isText(session_name) ? session_name : undefined,
    exercise_name: isText(exercise_name) ? exercise_name : undefined,
    set_number: isWhole(set_number, 1) ? set_number : undefined,
  };
}
