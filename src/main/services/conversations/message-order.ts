import type { ChatMessage } from '@shared/chat/records';
import { z } from 'zod';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import type { Where } from '../persistence/reader/query';

/**
 * Times compare as text. Without its "Z", a bound sorts before the same instant however many
 * digits that has: the server writes microseconds, this process milliseconds.
 */
export const lowestSpelling = (instant: string): string =>
  (/\.\d{3,}Z$/.test(instant) ? instant : new Date(instant).toISOString())
    .slice(0, -1)
    .replace(/(\.\d{3})0+$/, '$1');

const timeOf = ({ created_at }: ChatMessage) => created_at ?? '';

/** A stable sort by it leaves messages of the same time in the order in which they were stored. */
export const oldestFirst = (a: ChatMessage, b: ChatMessage): number =>
  Number(timeOf(a) > timeOf(b)) - Number(timeOf(a) < timeOf(b));

export const newestFirst = (a: ChatMessage, b: ChatMessage): number => oldestFirst(b, a);

/** How far back the newest `count` matches reach; undefined when there are fewer. */
export function startOfNewest(where: Where<'chat_messages'>, count: number): string | undefined {
  const [row] = mirrorReader.aggregate({
    from: { chat_messages: where },
    sql: 'SELECT created_at FROM chat_messages ORDER BY created_at DESC LIMIT 1 OFFSET ?',
    values: [count - 1],
    row: z.object({ created_at: z.string().nullable() }),
  });
  return row?.created_at ?? undefined;
}
