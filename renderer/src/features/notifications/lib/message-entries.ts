/*
 * Reconciles the local entries that stand for chat messages with the stored messages,
 * conversations and memberships. It collects those entries, reads the related rows in parallel,
 * then rebuilds the list from the store's state at that time and writes it back if something
 * differs.
 */
import type { ChatMessage, ChatParticipant } from '@shared/chat/records';
import { ipc, unwrap } from '@/lib/ipc';
import { whereDeleted, whereEquals, whereIn } from '@/lib/query/filters';
import { replaceEqualDeep } from '@/lib/query/view-query';
import { messageEntry } from './notification-entries';
import { type Notification, useNotificationStore } from './notification-store';

const conversationOf = ({ link }: Notification): string => link?.params.conversationId ?? '';

const entriesOfMessages = () =>
  useNotificationStore.getState().notifications.filter(({ messageId }) => messageId);

/** What the mirror says now about the messages of some entries. */
async function readMessages(entries: readonly Notification[], userId: string) {
  // Enough for messages and conversations, since each entry adds at most one id of either kind.
  const limit = entries.length;
  const messageIds = entries.flatMap(({ messageId }) => messageId ?? []);
  const conversationIds = [...new Set(entries.map(conversationOf))];
  const [messages, deleted, memberships] = await Promise.all([
    ipc.entity('chatMessages').getPageAdvanced({ filters: [whereIn('id', messageIds)], limit }),
    ipc.entity('chatConversations').getPageAdvanced({
      filters: [whereIn('id', conversationIds), whereDeleted],
      limit,
    }),
    ipc.entity('chatConversationParticipants').getPageAdvanced({
      filters: [whereIn('conversation_id', conversationIds), whereEquals('user_id', userId)],
      limit,
    }),
  ]);
  // unwrap throws if a read failed, and the entries then stay as they are. Taking a failed read
  // for an empty one would remove them all.
  return {
    messages: new Map(unwrap(messages).items.map((row) => [row.id, row])),
    deletedConversations: new Set(unwrap(deleted).items.map(({ id }) => id)),
    memberships: new Map(unwrap(memberships).items.map((row) => [row.conversation_id, row])),
  };
}

/**
 * Without a membership or a read date the parse gives NaN, and a comparison with NaN is false, so
 * the entry counts as not read there. A read date equal to the entry's time counts as read.
 */
const isReadIn = (member: ChatParticipant | undefined, { timestamp }: Notification): boolean =>
  Date.parse(member?.last_read_at ?? '') >= timestamp;

/**
 * The fields made from the message win over the old ones; those that messageEntry doesn't set are
 * kept.
 */
const asItReadsNow = (entry: Notification, message: ChatMessage): Notification => ({
  ...entry,
  ...messageEntry(message),
});

/**
 * Brings the entries of messages in line with the mirror: each goes with its message, follows an
 * edit, and is read once its conversation was, on whatever device.
 */
export async function alignMessageEntries(userId: string, isCurrent: () => boolean): Promise<void> {
  const entries = entriesOfMessages();
  if (entries.length === 0) return;
  // Remembers which entries the reads cover. One that is added while they run has no result here,
  // and would otherwise be taken for a deleted message.
  const asked = new Set(entries.map(({ id }) => id));
  const { messages, deletedConversations, memberships } = await readMessages(entries, userId);
  // The caller's situation may have changed during the reads, in which case the result is dropped.
  if (!isCurrent()) return;
  // The list is taken anew after the wait, so entries that were added, removed or read meanwhile
  // are respected.
  const { notifications, change } = useNotificationStore.getState();
  const aligned = notifications.flatMap((entry) => {
    if (!asked.has(entry.id)) return entry;
    const message = messages.get(entry.messageId ?? '');
    if (!message || deletedConversations.has(conversationOf(entry))) return [];
    // Reading goes one way: an entry already read here stays so even if the membership has an
    // older date. It is set after the spread, so the rebuilt fields can't reset it.
    const read = entry.read || isReadIn(memberships.get(conversationOf(entry)), entry);
    return { ...asItReadsNow(entry, message), read };
  });
  // Hands back the old list itself when the contents are equal, so the comparison below saves a
  // store update and the renders it would cause.
  const next = replaceEqualDeep(notifications, aligned);
  if (next !== notifications) change(() => next);
}
