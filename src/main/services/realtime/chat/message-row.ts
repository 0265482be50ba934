/*
 * Turns the message inside a chat event into a row for the mirror. Ids, times and media columns
 * become null when missing, while text, sender, status and the like get no key at all. Neither
 * erases a stored value, as storeIncomingChatMessage skips blank values for a row it already has.
 */
import type { ChatMessage } from '@shared/chat/records';
import { parseSetVideoReference } from '@shared/chat/set-video-reference';
import { asRecord, isRecord, isText, textOrNull } from '@shared/core/guards';

/** Renames an event's message to the mirror's columns. What it doesn't state is left out. */
export function toRealtimeMessageRow(message: unknown): ChatMessage | null {
  if (!isRecord(message)) return null;
  const { body_text, sender_id, sender_name, is_edited, status, attachments } = message;
  // Only the first attachment counts, as a row has one set of media columns.
  const attachment = asRecord(Array.isArray(attachments) ? attachments[0] : null);
  const { waveform } = attachment;
  const setVideo = parseSetVideoReference(message.set_video_reference);
  // A false is_edited is kept, because the mirror recognises a text from before an edit by it.
  return {
    id: textOrNull(message.id) ?? '',
    conversation_id: textOrNull(message.conversation_id),
    created_at: textOrNull(message.created_at),
    updated_at: textOrNull(message.updated_at),
    edited_at: textOrNull(message.edited_at),
    deleted_at: textOrNull(message.deleted_at),
    reply_to_id: textOrNull(message.quoted_message_id),
    temp_id: textOrNull(message.client_message_id),
    media_id: textOrNull(attachment.media_id),
    media_url: textOrNull(attachment.url),
    media_thumbnail_url: textOrNull(attachment.thumbnail_url),
    media_type: textOrNull(attachment.kind),
    ...(isText(body_text) && { content: body_text }),
    ...(isText(sender_id) && { sender_id }),
    ...(isText(sender_name) && { sender_name }),
    ...(isText(status) && { status }),
    ...(typeof is_edited === 'boolean' && { is_edited }),
    ...(Array.isArray(waveform) && waveform.length > 0 && { waveform }),
    ...(setVideo && { set_video_reference: setVideo }),
  };
}
