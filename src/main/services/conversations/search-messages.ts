/*
 * Searches the mirrored messages of the user's conversations and returns the newest hits with the
 * details needed to show them. Matching runs over all messages in stretches of time, from the
 * newest back, and pauses between stretches so that other work gets its turn. Full rows,
 * conversation titles and members are looked up only around the matches, not for every message
 * scanned.
 */
import { setImmediate as nextLoopTurn } from 'node:timers/promises';
import { CHAT_SEARCH_MIN_CHARS, CHAT_SEARCH_PAGE_SIZE } from '@shared/chat/catalog';
import type { ChatMessage, ChatMessageSearchResult } from '@shared/chat/records';
import { groupBy } from '@shared/core/group-by';
import { z } from 'zod';
import { activeMembersOf, participationsOf, userIdsOf } from '../chat/memberships';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import type { Operators } from '../persistence/reader/query';
import { captureIdentity } from '../sdk/identity-guard';
import { newestFirst, startOfNewest } from './message-order';

const MAX_HITS = 100;
/** A few milliseconds of searching. */
const MESSAGES_PER_TURN = 3000;

/** SQLite's own LIKE would fold ASCII letters only, and take `%` and `_` for wildcards. */
const matchesWithin = (created_at: Operators<string>, needle: string) =>
  mirrorReader.aggregate({
    from: { chat_messages: { created_at } },
    sql: `SELECT id, conversation_id, created_at FROM chat_messages
      WHERE content <> '[media]' AND qvd_text_filter(content, 'text', 'contains', ?)
      ORDER BY created_at DESC`,
    values: [needle],
    row: z.object({
      id: z.string(),
      conversation_id: z.string().nullable(),
      created_at: z.string(),
    }),
  });

/** Walks back in time a stretch a turn, and stops as soon as it has enough. */
async function newestMatches(
  conversationIds: ReadonlySet<unknown>,
  needle: string,
  limit: number,
): Promise<ChatMessage[]> {
  // The user may change during a pause, so the identity is compared after each one and the search
  // then ends with an error.
  const identity = captureIdentity();
  const found: ReturnType<typeof matchesWithin> = [];
  let lt: string | undefined;
  do {
    // The time of the 3000th message before `lt`, or undefined when fewer are left, which makes
    // this the last stretch.
    const gte = startOfNewest({ created_at: { lt } }, MESSAGES_PER_TURN);
    const matches = matchesWithin({ gte: gte ?? '', lt }, needle);
    found.push(...matches.filter((match) => conversationIds.has(match.conversation_id)));
    // The lower bound is inclusive and the upper one exclusive, so messages at the boundary time
    // belong to the newer stretch alone and none is found twice.
    lt = gte;
    await nextLoopTurn();
    identity.assertSame();
  } while (lt && found.length < limit);
  // Hits that tie with the last wanted one are kept for the final sort. With a limit of 2 and
  // times 9, 7, 7, 5 the cutoff is 7, three ids are loaded and the slice leaves two. With too few
  // hits the cutoff is '' and all stay.
  const oldest = found[limit - 1]?.created_at ?? '';
  const ids = found.filter(({ created_at }) => created_at >= oldest).map(({ id }) => id);
  return mirrorReader
    .rows('chat_messages', { where: { id: { in: ids } } })
    .sort(newestFirst)
    .slice(0, limit);
}

/** The newest messages in the user's conversations that contain the query, in any letter case. */
export async function searchMessages(
  userId: string,
  query: string,
  limit = 0,
): Promise<ChatMessageSearchResult[]> {
  const needle = query.trim().toLowerCase();
  if (needle.length < CHAT_SEARCH_MIN_CHARS) return [];
  const conversations = mirrorReader.byIds('chat_conversations', participationsOf(userId).keys());
  // A limit of 250 becomes 100, 2.5 becomes 3, and zero or less gives the default page size.
  const size = limit > 0 ? Math.min(Math.ceil(limit), MAX_HITS) : CHAT_SEARCH_PAGE_SIZE;
  const hits = await newestMatches(new Set(conversations.keys()), needle, size);
  const members = groupBy(
    activeMembersOf(hits.flatMap(({ conversation_id }) => conversation_id ?? [])),
    (member) => member.conversation_id,
  );
  return hits.map((message) => {
    const conversationId = message.conversation_id ?? '';
    const conversation = conversations.get(conversationId);
    return {
      id: message.id,
      conversationId,
      conversationTitle: conversation?.title ?? '',
      isGroup: conversation?.is_group ?? false,
      participantIds: userIdsOf(members.get(conversationId)),
      senderId: message.sender_id ?? null,
      content: message.content ?? '',
      createdAt: message.created_at ?? '',
    };
  });
}
