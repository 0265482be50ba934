import { countEach } from '@shared/core/count-each';
import type { MessageItem, ReactionItem } from '@/lib/chat/view-models';

/** The id that a message has once it is stored; a bubble and its stored row share it. */
export const lastingIdOf = ({ id, clientMessageId }: MessageItem) => clientMessageId ?? id;

/** Whether the message exists only in this window. */
export const isBubble = ({ id, tempId }: MessageItem) => id === tempId;

export const isSuperseded = (bubble: MessageItem, loaded: readonly MessageItem[]) =>
  loaded.some(
    ({ id, tempId }) => id === lastingIdOf(bubble) || (tempId !== null && tempId === bubble.tempId),
  );

/** Loaded messages and pending bubbles in creation order, each message once. */
export function mergeTimeline(
  loaded: readonly MessageItem[],
  pending: readonly MessageItem[],
): readonly MessageItem[] {
  const bubbles = pending.filter((bubble) => !isSuperseded(bubble, loaded));
  if (bubbles.length === 0) return loaded;
  return [...loaded, ...bubbles].sort((a, b) => Date.parse(a.createdAt) - Date.parse(b.createdAt));
}

/** Emoji and count, in the order of first occurrence. */
export const groupReactions = (reactions: readonly ReactionItem[]): [string, number][] => [
  ...countEach(reactions.map(({ emoji }) => emoji)),
];

export const ownEmojis = ({ reactions }: MessageItem, userId: string) =>
  reactions.filter((reaction) => reaction.userId === userId).map(({ emoji }) => emoji);
