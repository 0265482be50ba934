/*
 * Reads one page of a conversation from the mirror and attaches the reactions to each message.
 */
import type { ChatMessageWithReactions } from '@shared/chat/records';
import { groupBy } from '@shared/core/group-by';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { lowestSpelling, newestFirst, oldestFirst, startOfNewest } from './message-order';

const PAGE_SIZE = 100;

/** The newest messages before `before`, oldest first. */
export function getMessages(
  conversation_id: string,
  { before, limit = 0 }: { readonly before?: string; readonly limit?: number } = {},
): ChatMessageWithReactions[] {
  // A limit of zero or less means the default of 100, and 2.5 becomes 3.
  const size = limit > 0 ? Math.ceil(limit) : PAGE_SIZE;
  const lt = before ? lowestSpelling(before) : undefined;
  // Undefined when fewer than a full page remain, which leaves the range open towards the past.
  const gte = startOfNewest({ conversation_id, created_at: { lt } }, size);
  // Messages that share the boundary time can exceed the page, so the surplus is cut newest first
  // before the order is turned round.
  const page = mirrorReader
    .rows('chat_messages', { where: { conversation_id, created_at: { gte, lt } } })
    .sort(newestFirst)
    .slice(0, size)
    .sort(oldestFirst);
  if (page.length === 0) return [];
  const reactions = groupBy(
    mirrorReader.rows('chat_message_reactions', {
      where: { message_id: { in: page.map(({ id }) => id) } },
    }),
    ({ message_id }) => message_id,
  );
  return page.map((message) => ({ ...message, _reactions: reactions.get(message.id) ?? [] }));
}
