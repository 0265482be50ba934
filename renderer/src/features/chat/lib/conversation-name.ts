/*
 * Works out who else is in a conversation and what it is called. Name resolution and the direct
 * peer lookup share one filter for the other participants, and the two title functions turn a
 * missing name into a translated fallback.
 */
import { i18n } from '@/i18n';

export interface ConversationNameSource {
  readonly title?: string | null;
  readonly isGroup?: boolean | null;
  readonly participantIds?: readonly string[] | null;
}

type UserId = string | null | undefined;

/**
 * While the current user's id is unknown, only empty ids are dropped, so the user may be among the
 * others.
 */
export const othersIn = ({ participantIds }: ConversationNameSource, currentUserId: UserId) =>
  (participantIds ?? []).filter((id) => id && id !== currentUserId);

/** The stored title, else the counterpart's name; null while neither is known. */
export function resolveConversationName(
  conversation: ConversationNameSource | null | undefined,
  currentUserId: UserId,
  getDisplayName: (userId: string) => string | null | undefined,
): string | null {
  if (!conversation) return null;
  const title = conversation.title?.trim();
  // An untitled group ends here with null and never borrows a member's name.
  if (title || conversation.isGroup) return title || null;
  const [counterpart] = othersIn(conversation, currentUserId);
  const name = counterpart && getDisplayName(counterpart)?.trim();
  // A display name that merely repeats the id counts as unknown.
  return name && name !== counterpart ? name : null;
}

export function directPeerId(
  conversation: ConversationNameSource,
  currentUserId: UserId,
): string | null {
  const [peer, ...more] = othersIn(conversation, currentUserId);
  return peer && more.length === 0 && !conversation.isGroup ? peer : null;
}

export const chatTabTitle = (name: string | null | undefined): string =>
  name?.trim() ? i18n.t('chat.tabTitle', { name: name.trim() }) : i18n.t('chat.tabTitleFallback');

export const chatDisplayTitle = (name: string | null | undefined): string =>
  name?.trim() || i18n.t('chat.conversationFallback');
