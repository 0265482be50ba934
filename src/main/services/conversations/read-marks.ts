/**
 * Up to where conversations were read without the server knowing. What it is told covers everything
 * up to the present, so it is told only while nothing newer waits.
 */
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import { announceChanges } from '../broadcast';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { sdkStorage } from '../persistence/sdk-storage';
import { READ_MARKS } from '../persistence/store/queue-tables';
import { LocalTable } from '../sdk/local-table';
import { lowestSpelling } from './message-order';

const PARTICIPANTS = 'chat_conversation_participants';

interface ReadMark {
  /** Of the conversation. */
  readonly id: string;
  /** When the newest message that was read is from, by the server's clock. */
  readonly read_until: string;
}

const marks = new LocalTable<ReadMark>(READ_MARKS);

const timeOf = (instant: string | null | undefined): number => Date.parse(instant ?? '');

function arrivedSince({ id, read_until }: ReadMark, userId: string): number {
  const received = { conversation_id: id, sender_id: { not: userId } };
  return mirrorReader
    .columns('chat_messages', ['created_at'], {
      where: { ...received, created_at: { gte: lowestSpelling(read_until) } },
    })
    .filter(({ created_at }) => timeOf(String(created_at)) > timeOf(read_until)).length;
}

function keepRead(mark: ReadMark, userId: string): void {
  const where = { conversation_id: mark.id, user_id: userId };
  const member = mirrorReader.first(PARTICIPANTS, { where });
  if (!member || timeOf(member.last_read_at) > timeOf(mark.read_until)) {
    // Read again on another device, or no longer the user's.
    marks.remove(mark.id);
    return;
  }
  const unread_count = arrivedSince(mark, userId);
  if (member.unread_count === unread_count && member.last_read_at === mark.read_until) return;
  const row = { ...member, unread_count, last_read_at: mark.read_until };
  sdkStorage.storeRows(PARTICIPANTS, [row]);
  announceChanges(PARTICIPANTS, { ...EMPTY_CHANGE_SET, updates: [row] });
}

/** Counts what is in the mirror as read, until the server has been told. */
export function markReadHere(conversation_id: string, userId: string): void {
  const newest = mirrorReader.first('chat_messages', {
    where: { conversation_id, sender_id: { not: userId } },
    orderBy: { created_at: 'desc' },
  });
  if (!newest?.created_at) return;
  const mark = { id: conversation_id, read_until: newest.created_at };
  marks.put(mark);
  keepRead(mark, userId);
}

export const forgetReadMark = (conversationId: string): void => marks.remove(conversationId);

/** Rows that arrive from the server don't know what was read here meanwhile. */
export function keepReadsInView(userId: string | null): void {
  if (userId) for (const mark of marks.all()) keepRead(mark, userId);
}

/** The conversations in which nothing newer waits, each checked when its turn comes. */
export function* readsToReport(userId: string): Generator<string> {
  for (const mark of marks.all()) if (arrivedSince(mark, userId) === 0) yield mark.id;
}
