/** The server's responses. Fields that the application reads are checked; the rest pass through. */
import { asRecord } from '@shared/core/guards';
import { serverList } from '@shared/core/lenient';
import { CHAT_PRESENCE_VISIBILITY_VALUES } from '@shared/sdk/schema/vocabulary';
import { z } from 'zod';

/**
 * Accepts a string, null or a missing field, so readers must handle both kinds of absence. A
 * number is refused, not converted.
 */
const text = z.string().nullish();
const flag = z.boolean().nullish();
const rows = z.array(z.looseObject({})).nullish();

/** A list that comes bare, under its own name, or under `data`. */
export const listOf = <Item extends z.ZodType>(name: string, item: Item) =>
  z.preprocess(
    (body) => (Array.isArray(body) ? body : (asRecord(body)[name] ?? asRecord(body).data ?? [])),
    serverList(item),
  );

/**
 * Just `id` is required. The loose object keeps fields that aren't listed, so they reach the
 * caller unchecked.
 */
export const conversationSchema = z.looseObject({
  id: z.string(),
  company_id: text,
  title: text,
  is_group: flag,
  created_at: text,
  sync_rows: z
    .looseObject({ chat_conversations: rows, chat_conversation_participants: rows })
    .nullish(),
});
export type ServerConversation = z.output<typeof conversationSchema>;

export const participantSchema = z.looseObject({ id: z.string(), user_id: text, role: text });

/**
 * `waveform` and `set_video_reference` pass with any content; whoever reads them has to check
 * their shape first.
 */
export const messageSchema = z.looseObject({
  id: z.string(),
  conversation_id: text,
  sender_id: text,
  content: text,
  status: text,
  is_edited: flag,
  is_pinned: flag,
  media_id: text,
  media_url: text,
  media_type: text,
  media_thumbnail_url: text,
  waveform: z.unknown().optional(),
  set_video_reference: z.unknown().optional(),
  created_at: text,
  updated_at: text,
});
export type ServerMessage = z.output<typeof messageSchema>;

/**
 * A plain object, unlike the loose ones around it: fields that aren't listed are removed from the
 * result.
 */
export const reactionSchema = z.object({
  id: z.string(),
  message_id: z.string(),
  user_id: z.string(),
  emoji: z.string(),
});

export const receiptSchema = z.looseObject({
  id: z.string(),
  message_id: z.string(),
  user_id: z.string(),
  user_name: text,
  avatar_url: text,
  read_at: text,
});

/**
 * A `status` outside these three values doesn't fit a recipient's row, so a new one has to be
 * added here.
 */
export const broadcastSchema = z.looseObject({
  recipients: serverList(
    z.looseObject({
      recipient_user_id: z.string(),
      status: z.enum(['sent', 'skipped', 'failed']),
      error_code: text,
    }),
  ),
});

/**
 * `status` is free text, so an unfamiliar one passes here and getOnlineUserIds filters it out.
 */
export const presenceSchema = z.object({ user_id: text, status: text });

/**
 * Serves in both directions: for the setting about to be sent and for the server's answer.
 */
export const privacySchema = z.object({
  presence_visibility: z.enum(CHAT_PRESENCE_VISIBILITY_VALUES),
});

/** The schema's own report would quote the response, and messages reach the log. */
export function checked<T>(
  schema: z.ZodType<T>,
  body: unknown,
  message = 'Invalid chat response',
): T {
  // Returns the parsed data rather than `body`, since schemas such as `listOf` unwrap or reshape
  // what came in.
  const result = schema.safeParse(body);
  if (!result.success) throw new Error(message);
  return result.data;
}
