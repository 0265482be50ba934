import type { MessageItem } from '@/lib/chat/view-models';

/**
 * What a change that is still on its way makes of its message; null takes it out of the list. It is
 * also applied to the row that has the change already, and must leave that alone.
 */
export class MessagePreview {
  constructor(
    readonly messageId: string,
    readonly apply: (message: MessageItem) => MessageItem | null,
  ) {}
}

export const previewDeletion = (id: string) => new MessagePreview(id, () => null);

export const previewPin = (id: string, isPinned: boolean) =>
  new MessagePreview(id, (message) => ({ ...message, isPinned }));

export const previewReaction = (id: string, emoji: string, userId: string | null, isSet: boolean) =>
  new MessagePreview(id, (message) => {
    const others = message.reactions.filter(
      (reaction) => reaction.userId !== userId || reaction.emoji !== emoji,
    );
    const hasIt = others.length < message.reactions.length;
    if (hasIt === isSet) return message;
    return { ...message, reactions: isSet ? [...others, { emoji, userId }] : others };
  });

export function withPreviews(
  messages: readonly MessageItem[],
  previews: readonly MessagePreview[],
): readonly MessageItem[] {
  if (previews.length === 0) return messages;
  const changed = (message: MessageItem) =>
    previews.reduce<MessageItem | null>(
      (current, preview) =>
        current && preview.messageId === current.id ? preview.apply(current) : current,
      message,
    );
  return messages.flatMap((message) => changed(message) ?? []);
}
