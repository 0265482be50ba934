/** Writes to the mirror's chat tables. Each is announced to the windows at once. */
import { CHAT_STATUS_FAILED, chatStatusApplies } from '@shared/chat/catalog';
import type { ChatMessage, ChatReaction } from '@shared/chat/records';
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import { announceChanges } from '../broadcast';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { sdkStorage } from '../persistence/sdk-storage';
import { participationsOf } from './memberships';

const MESSAGES = 'chat_messages';
const REACTIONS = 'chat_message_reactions';

/** Tombstones included. */
export const storedMessage = (id: string): ChatMessage | undefined =>
  mirrorReader.byIds(MESSAGES, [id], { includeDeleted: true }).get(id);

/** The user's own that the server has refused, in the conversations that are still open to them. */
export function failedMessages(userId: string): ChatMessage[] {
  const failed = mirrorReader.rows(MESSAGES, {
    where: { sender_id: userId, status: CHAT_STATUS_FAILED },
  });
  if (failed.length === 0) return failed;
  const ids = participationsOf(userId).keys();
  const open = mirrorReader.byIds('chat_conversations', ids);
  return failed.filter(({ conversation_id }) => open.has(conversation_id ?? ''));
}

/** One of the user's own that the server doesn't have yet. */
export function unsentMessage(
  fields: Partial<ChatMessage> & { readonly id: string; readonly created_at: string },
): ChatMessage {
  const conversation = mirrorReader.get('chat_conversations', fields.conversation_id ?? '');
  return {
    company_id: conversation?.company_id ?? null,
    status: 'sending',
    is_edited: false,
    is_pinned: false,
    updated_at: fields.created_at,
    deleted_at: null,
    ...fields,
  };
}

/**
 * Changes only these fields of the row as it is now, since realtime may have moved it on while the
 * caller waited for the server. `base` is used for a row that the mirror doesn't hold.
 */
export function patchMessage(base: ChatMessage, changes: Partial<ChatMessage>): ChatMessage {
  const current = storedMessage(base.id) ?? base;
  const status = chatStatusApplies(current.status, changes.status)
    ? changes.status
    : current.status;
  const row = { ...current, ...changes, status };
  sdkStorage.storeRows(MESSAGES, [row]);
  announceChanges(MESSAGES, { ...EMPTY_CHANGE_SET, updates: [row] });
  return row;
}

export const liveReactions = (messageId: string, userId: string, emoji: string): ChatReaction[] =>
  mirrorReader.rows(REACTIONS, { where: { message_id: messageId, user_id: userId, emoji } });

/** A row with `deleted_at` stays as a tombstone and is announced as deleted. */
export function mirrorReaction(row: ChatReaction): ChatReaction {
  sdkStorage.storeRows(REACTIONS, [{ ...row }]);
  const change = row.deleted_at ? { deletes: [row.id] } : { inserts: [{ ...row }] };
  announceChanges(REACTIONS, { ...EMPTY_CHANGE_SET, ...change });
  return row;
}

/** Removes rows without a tombstone, and without telling the server. */
export function forgetRows(
  table: typeof REACTIONS | 'chat_conversation_participants',
  ids: readonly string[],
): void {
  if (ids.length === 0) return;
  sdkStorage.deleteRows(table, ids, false);
  announceChanges(table, { ...EMPTY_CHANGE_SET, deletes: ids });
}
