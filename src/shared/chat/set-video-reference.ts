import { z } from 'zod';
import { isUuid } from '../core/guards';
import { jsonValue } from '../core/json-column';
import { ifValid, orNull } from '../core/lenient';

const id = z.string().refine(isUuid);

const schema = z.object({
  client_id: id,
  session_id: id,
  session_exercise_id: id,
  set_id: id,
  media_id: id,
  exercise_id: orNull(id.optional()),
  // The video can be opened without its captions.
  session_name: ifValid(z.string()),
  exercise_name: ifValid(z.string()),
  set_number: ifValid(z.int().positive()),
});

/** Points from a chat message to the video of one workout set. */
export type SetVideoReference = Readonly<z.output<typeof schema>>;

/** Reads an object or its JSON text; null when an id is missing or malformed. */
export const parseSetVideoReference = (value: unknown): SetVideoReference | null =>
  schema.safeParse(jsonValue(value)).data ?? null;
