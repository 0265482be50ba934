import { z } from 'zod';
import { isText, isUuid, parseJson } from '../core/guards';

const id = z.string().refine(isUuid);

/** A caption of the wrong type is dropped: the video can be opened without it. */
const caption = <T extends z.ZodType>(schema: T) => schema.optional().catch(undefined);

const schema = z.object({
  client_id: id,
  session_id: id,
  session_exercise_id: id,
  set_id: id,
  media_id: id,
  exercise_id: z.preprocess((value) => value ?? undefined, id.optional()).optional(),
  session_name: caption(z.string()),
  exercise_name: caption(z.string()),
  set_number: caption(z.int().positive()),
});

/** Points from a chat message to the video of one workout set. */
export type SetVideoReference = Readonly<z.output<typeof schema>>;

/** Reads an object or its JSON text; null when an id is missing or malformed. */
export const parseSetVideoReference = (value: unknown): SetVideoReference | null =>
  schema.safeParse(isText(value) ? parseJson(value) : value).data ?? null;
