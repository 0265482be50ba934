/*
 * Answers questions about who is on the other side of a conversation: names, avatar, client id and
 * online state, read from the auth, lookup and chat stores. The one-to-one answers start from the
 * peer id, which is null in a group, so each of them settles on a fallback for that case. The
 * values are selected inside hooks, so a component renders again when the selected value changes.
 */
import type { ConversationItem } from '@shared/chat/records';
import { displayNameOf } from '@shared/people/display-name';
import { teamMemberUserIds } from '@shared/sdk/staff-roles';
import { useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { MessageItem } from '@/lib/chat/view-models';
import { useAuthStore } from '@/stores/auth-store';
import { useChatStore } from '@/stores/chat-store';
import { useLookupStore } from '@/stores/lookup-store';
import {
  type ConversationNameSource,
  directPeerId,
  resolveConversationName,
} from '../lib/conversation-name';
import type { MentionCandidate } from '../lib/mentions';

export const useUserId = () => useAuthStore((auth) => auth.userId);

/** With whom the user writes alone; null in groups. */
export const usePeerId = (conversation: ConversationNameSource) =>
  directPeerId(conversation, useUserId());

export function useConversationNames() {
  const userId = useUserId();
  const profiles = useLookupStore((lookup) => lookup.profiles);
  // The callback gets a new identity when the user or the profiles change, so whatever memoizes on
  // it recomputes its names then.
  return useCallback(
    (conversation: ConversationNameSource | undefined) =>
      resolveConversationName(conversation, userId, (id) => displayNameOf(profiles.get(id))),
    [userId, profiles],
  );
}

export function useSenderName({ senderId, senderName }: MessageItem): string {
  const { t } = useTranslation();
  const isOwn = useUserId() === senderId;
  const name = useLookupStore((lookup) => lookup.getDisplayName(senderId ?? ''));
  // The looked-up name goes before the one stored with the message, so a rename also shows on old
  // messages. The stored one serves for senders whom the lookup can't name.
  return isOwn ? t('chat.you') : (name ?? senderName ?? t('common.unknownPerson'));
}

/** The named members of a group. They come from the mirror, so mentions work offline. */
export function useMentionCandidates({
  isGroup,
  participantIds,
}: ConversationItem): readonly MentionCandidate[] {
  const profiles = useLookupStore((lookup) => lookup.profiles);
  return useMemo(
    () =>
      (isGroup ? participantIds : [])
        .map((userId) => ({ userId, name: displayNameOf(profiles.get(userId)) ?? '' }))
        .filter(({ name }) => name),
    [isGroup, participantIds, profiles],
  );
}

export type ConversationAvatarSource = ConversationNameSource & {
  readonly avatarUrl?: string | null;
};

export function useConversationAvatarUrl(conversation: ConversationAvatarSource): string | null {
  const peerId = usePeerId(conversation);
  const portrait = useLookupStore(({ profiles }) => profiles.get(peerId ?? '')?.avatar_url);
  // With `||` instead of `??`, an empty avatar string also falls through to the next source, and
  // in the end to null.
  return portrait || conversation.avatarUrl || null;
}

/** The client whom the user writes with; null among colleagues and in groups. */
export function usePeerClientId(conversation: ConversationNameSource): string | null {
  const peerId = usePeerId(conversation);
  const roles = useLookupStore((lookup) => lookup.roles);
  // Whoever is not among the team's user ids counts as a client; there is no positive check for
  // it.
  return peerId && !teamMemberUserIds(roles).has(peerId) ? peerId : null;
}

export function usePeerOnline(conversation: ConversationNameSource): boolean {
  const peerId = usePeerId(conversation);
  // The selector yields a boolean, so the component doesn't render again when only somebody else
  // comes or goes.
  return useChatStore((chat) => peerId !== null && chat.isUserOnline(peerId));
}
