/*
 * Counts the chat messages between staff and clients since the scope's lower bound, in total, per
 * day and per conversation. It first maps conversations to clients, leaves out groups when one
 * client is named, and only then reads the messages of the conversations that remain. A single
 * pass over the messages feeds all three tallies, so a message is either in each of them or in
 * none.
 */
import type { MessageCounts, PortfolioRollupResult } from '@shared/analytics/portfolio-rollup';
import { eachDay } from '@shared/days/civil-day';
import { localDay } from '@shared/days/client-day';
import { z } from 'zod';
import { buildConversationClientMap } from '../client-conversations';
import { staffIdsOf } from '../staff-ids';
import type { RollupScope } from './rollup-scope';

const NONE: MessageCounts = { total: 0, fromStaff: 0, fromClients: 0 };

/**
 * A missing tally defaults to NONE, so the first message of a day or conversation needs no special
 * case. Each message raises the total and exactly one side: a staff message turns 2, 1, 1 into 3,
 * 2, 1. The result is a new object, which leaves the shared NONE untouched.
 */
const withMessage = ({ total, fromStaff, fromClients } = NONE, byStaff: boolean) => ({
  total: total + 1,
  fromStaff: fromStaff + Number(byStaff),
  fromClients: fromClients + Number(!byStaff),
});

const message = z.object({
  conversation_id: z.string(),
  sender_id: z.string(),
  created_at: z.string(),
});

export async function communication({
  request: { companyId, clientUserId },
  now,
  since,
  clientIds,
  read,
}: RollupScope): Promise<PortfolioRollupResult<'communication'>> {
  const today = localDay(now) ?? '';
  const clientsOf = await buildConversationClientMap(read, clientIds);
  // What is written to a group is no contact with one client, in the client's own figures either.
  const chats = await read.over(clientsOf.keys(), (id, reader) =>
    reader.fields('chat_conversations', ['title'], {
      where: { id, ...(clientUserId && { is_group: { not: true } }) },
    }),
  );
  // Its keys also decide which conversations are read below: a group that was filtered out has no
  // entry, so its messages are never queried.
  const titles = new Map(chats.map((chat) => [chat.id, chat.title ?? null]));
  const clients = new Set(clientIds);
  const staff = new Set(await read.over([companyId], (_, reader) => staffIdsOf(reader, companyId)));

  let summary = NONE;
  const byDay = new Map<string, MessageCounts>();
  const conversations = await read.over(titles.keys(), (ids, reader) => {
    // A message without a sender belongs to neither side, and the row schema demands a string.
    const messages = reader.aggregate({
      from: {
        chat_messages: {
          conversation_id: ids,
          sender_id: { not: null },
          created_at: { gte: since },
        },
      },
      sql: 'SELECT conversation_id, sender_id, created_at FROM chat_messages',
      row: message,
    });
    const byConversation = new Map<string, MessageCounts>();
    for (const { conversation_id, sender_id, created_at } of messages) {
      const day = localDay(created_at);
      // Being a client wins: someone who is in both sets counts as a client.
      const byStaff = !clients.has(sender_id);
      // In a group, clients outside the scope write too.
      if (!day || (byStaff && !staff.has(sender_id))) continue;
      summary = withMessage(summary, byStaff);
      byDay.set(day, withMessage(byDay.get(day), byStaff));
      byConversation.set(
        conversation_id,
        withMessage(byConversation.get(conversation_id), byStaff),
      );
    }
    return [...byConversation].map(([conversationId, counts]) => ({
      conversationId,
      title: titles.get(conversationId) ?? null,
      clientIds: clientsOf.get(conversationId) ?? [],
      ...counts,
    }));
  });
  // Today closes the range, so quiet days up to now show as zeros. Messages from today and two
  // days ago give three entries, the middle one NONE. Without any message the trend is empty, not
  // a single zero day.
  const days = [...byDay.keys(), today].sort();
  return {
    kind: 'communication',
    summary,
    trend: (byDay.size ? eachDay(days[0] ?? today, today) : []).map((day) => ({
      day,
      ...(byDay.get(day) ?? NONE),
    })),
    conversations: conversations.sort((a, b) => b.total - a.total),
  };
}
