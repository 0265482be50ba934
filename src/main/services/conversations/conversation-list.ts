/*
 * Assembles the list of a user's conversations from the local mirror, without asking the server.
 * The user's participations decide which conversations count; members, latest messages and failed
 * messages are then gathered for all of them at once and joined to the rows by conversation id.
 * The same participations also serve to find the conversations that two people share.
 */
import type { ChatConversation, ConversationItem } from '@shared/chat/records';
import { groupBy } from '@shared/core/group-by';
import { z } from 'zod';
import { failedMessages } from '../chat/chat-mirror';
import { activeMembersOf, participationsOf, userIdsOf } from '../chat/memberships';
import { mirrorReader } from '../persistence/reader/mirror-reader';

const text = z.string().nullable();

/** Two index lookups a conversation. Of messages with the same time, the first stored wins. */
function latestMessages(conversationIds: readonly string[]) {
  // The ids travel as one JSON array, so a single placeholder takes however many there are. CROSS
  // JOIN keeps SQLite from reordering the tables, so the ids drive the lookups. IS also matches
  // when the latest time is null, where an equals sign would find nothing.
  const rows = mirrorReader.aggregate({
    from: { chat_messages: {} },
    sql: `SELECT message.conversation_id, message.content, message.media_type, message.created_at
      FROM json_each(?) AS wanted CROSS JOIN chat_messages AS message ON message.id = (
        SELECT id FROM chat_messages WHERE conversation_id = +wanted.value AND created_at IS (
          SELECT created_at FROM chat_messages WHERE conversation_id = +wanted.value
          ORDER BY created_at DESC LIMIT 1))`,
    values: [JSON.stringify(conversationIds)],
    row: z.object({
      conversation_id: z.string(),
      content: text,
      media_type: text,
      created_at: text,
    }),
  });
  return new Map(rows.map((row) => [row.conversation_id, row]));
}

export function listConversations(userId: string): ConversationItem[] {
  const participations = participationsOf(userId);
  const ids = [...participations.keys()];
  const members = groupBy(activeMembersOf(ids), (member) => member.conversation_id);
  const latest = latestMessages(ids);
  const withFailed = new Set(failedMessages(userId).map((message) => message.conversation_id));
  return mirrorReader.rows('chat_conversations', { where: { id: { in: ids } } }).map((row) => {
    // A conversation without messages has no entry, so its time falls back to the one in its own
    // row and its preview stays null.
    const message = latest.get(row.id);
    return {
      id: row.id,
      title: row.title ?? '',
      isGroup: row.is_group ?? false,
      isArchived: row.is_archived ?? false,
      lastMessageAt: message?.created_at ?? row.last_message_at ?? null,
      lastMessagePreview: message?.content ?? null,
      lastMessageMediaType: message?.media_type ?? null,
      hasFailed: withFailed.has(row.id),
      unreadCount: participations.get(row.id)?.unread_count ?? 0,
      avatarUrl: row.group_avatar_url ?? null,
      participantIds: userIdsOf(members.get(row.id)),
      createdBy: row.created_by ?? null,
      clientContractId: row.client_contract_id ?? null,
    };
  });
}

/**
 * Others may take part in these as well: createOrGetDirectConversation checks the members itself.
 */
export function directConversationsWith(userId: string, clientId: string): ChatConversation[] {
  const own = participationsOf(userId);
  // If the user is in 1 and 2, and the client in 2 and 3, only 2 remains.
  const shared = [...participationsOf(clientId).keys()].filter((id) => own.has(id));
  return mirrorReader.rows('chat_conversations', {
    where: { id: { in: shared }, is_group: { not: true } },
  });
}
