/*
 * Answers who is in which conversation, from the mirror alone. Memberships lead to conversation
 * ids, these to the active members, and these to user ids, from which names and peers are derived.
 */
import type { ChatParticipant } from '@shared/chat/records';
import { displayNameOf } from '@shared/people/display-name';
import { mirrorReader } from '../persistence/reader/mirror-reader';

const PARTICIPANTS = 'chat_conversation_participants';

/** The user's active memberships, by conversation id. */
export function participationsOf(userId: string): Map<string, ChatParticipant> {
  const rows = mirrorReader.rows(PARTICIPANTS, { where: { user_id: userId, is_active: true } });
  // Rows without a conversation id are left out; of two for the same conversation, the later wins.
  return new Map(rows.flatMap((row) => (row.conversation_id ? [[row.conversation_id, row]] : [])));
}

export const activeMembersOf = (conversationIds: Iterable<string>): ChatParticipant[] =>
  mirrorReader.rows(PARTICIPANTS, {
    where: { conversation_id: { in: [...conversationIds] }, is_active: true },
  });

/**
 * Skips members without a user id, and takes a missing list as empty.
 */
export const userIdsOf = (members: readonly ChatParticipant[] = []): string[] =>
  members.flatMap(({ user_id }) => user_id || []);

/** The group's title, or whom the conversation is with. Also of one that has been deleted. */
export function nameOfConversation(id: string, userId: string | null): string {
  const [conversation] = mirrorReader
    .byIds('chat_conversations', [id], { includeDeleted: true })
    .values();
  if (conversation?.title) return conversation.title;
  // With a null `userId` nobody is left out, so all the active members are named.
  const others = userIdsOf(activeMembersOf([id])).filter((each) => each !== userId);
  const names = [...mirrorReader.byIds('profiles', others).values()].map(displayNameOf);
  return names.filter(Boolean).join(', ');
}

/** Everybody who shares a conversation with the user. */
export function peersOf(userId: string): string[] {
  const members = userIdsOf(activeMembersOf(participationsOf(userId).keys()));
  // The set counts a person once, however many conversations they share with the user.
  return [...new Set(members)].filter((id) => id !== userId);
}
