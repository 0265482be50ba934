import type { ChatMessage } from '@shared/chat/records';
import { isText, textOrNull } from '@shared/core/guards';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { patchMessage, storedMessage, unsentMessage } from '../chat-mirror';
import {
  messageIdOf,
  outgoingOf,
  payloadOf,
  type QueueRow,
  queuedForm,
  rowOfSend,
  sendOfRow,
} from './queue-row';

/** What a waiting change has yet to do to its message as it is stored; null for nothing. */
function missingIn(message: ChatMessage, row: QueueRow): Partial<ChatMessage> | null {
  const { content, pinned_at, pinned_by, ...payload } = payloadOf(row);
  const is_pinned = payload.is_pinned === true;
  if (row.op === 'edit' && isText(content) && message.content !== content) {
    return { content, is_edited: true };
  }
  if (row.op === 'pin' && Boolean(message.is_pinned) !== is_pinned) {
    return { is_pinned, pinned_at: textOrNull(pinned_at), pinned_by: textOrNull(pinned_by) };
  }
  if (row.op === 'delete' && !message.deleted_at) {
    return { deleted_at: new Date(row.timestamp).toISOString() };
  }
  return null;
}

/** What the waiting changes of a message have yet to do to it. */
export function waitingFor(message: ChatMessage, rows: readonly QueueRow[]): Partial<ChatMessage> {
  const changes: Partial<ChatMessage> = {};
  for (const row of rows) {
    if (messageIdOf(row) === message.id) Object.assign(changes, missingIn(message, row));
  }
  return changes;
}

/** Rows that arrive from the server don't know the changes that wait here. */
export function keepInView(rows: readonly QueueRow[]): void {
  for (const row of rows) {
    const message = storedMessage(messageIdOf(row) ?? '');
    const changes = message && missingIn(message, row);
    if (changes) patchMessage(message, changes);
  }
}

/** What the mirror says is waiting here, as far as it knows it. */
export const shownAsSending = (sender_id: string | null): QueueRow[] =>
  mirrorReader
    .rows('chat_messages', { where: { sender_id, status: 'sending', media_id: null } })
    .map((message) =>
      rowOfSend(queuedForm(outgoingOf(message), Date.parse(message.created_at ?? ''))),
    );

/**
 * For a mirror that was emptied after these were written, or never learned of them because the
 * process ended before the server had responded.
 */
export function bringBackIntoView(rows: readonly QueueRow[], sender_id: string | null): void {
  const missing = rows.filter(({ op, id }) => op === 'send' && !storedMessage(id));
  for (const row of missing) {
    const { id, conversation_id, content, temp_id, reply_to_id, waveform, mentioned_user_ids } =
      row;
    const texts = { content, temp_id, reply_to_id, waveform, mentioned_user_ids };
    const fields = { id, conversation_id, ...texts };
    const set_video_reference = sendOfRow(row).setVideoReference ?? null;
    const created_at = new Date(row.timestamp).toISOString();
    patchMessage(unsentMessage({ ...fields, sender_id, set_video_reference, created_at }), {});
  }
  keepInView(rows);
}
