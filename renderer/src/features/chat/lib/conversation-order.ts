/*
 * Sorts conversations by a team flag and a time that are computed once for each before sorting. A
 * missing or unreadable date counts as 0 and so sinks to the end of its block.
 */
import type { ConversationItem } from '@shared/chat/records';
import { othersIn } from './conversation-name';

export function isTeamConversation(
  conversation: ConversationItem,
  userId: string | undefined,
  staffIds: ReadonlySet<string>,
): boolean {
  const others = othersIn(conversation, userId);
  // `every` is true for an empty list, so without the length check a conversation with no other
  // participants would pass as a team one.
  return others.length > 0 && others.every((id) => staffIds.has(id));
}

/** The team first, then by the last message, newest first. */
export const sortConversations = (
  conversations: readonly ConversationItem[],
  userId: string | undefined,
  staffIds: ReadonlySet<string>,
): ConversationItem[] =>
  conversations
    .map((conversation) => ({
      conversation,
      team: Number(isTeamConversation(conversation, userId, staffIds)),
      time: Date.parse(conversation.lastMessageAt ?? '') || 0,
    }))
    .sort((a, b) => b.team - a.team || b.time - a.time)
    .map(({ conversation }) => conversation);
