import { z } from 'zod';
import type { Contract } from '../portfolio/portfolio-clients';
import type { SlicedReader } from '../sliced-reader';

/** One trainer's clients, and the reader through which a report queries their rows. */
export interface Caseload {
  readonly trainerId: string;
  readonly now: number;
  readonly contracts: readonly Contract[];
  /** By client id, in the order of the names. */
  readonly names: ReadonlyMap<string, string>;
  /** The clients in each conversation. */
  readonly conversations: ReadonlyMap<string, readonly string[]>;
  readonly read: SlicedReader;
}

/** What the trainer wrote to clients from `since` on. */
export const sentMessages = ({ trainerId, conversations, read }: Caseload, since = '') =>
  read.over(conversations.keys(), (conversation_id, reader) =>
    reader.aggregate({
      from: { chat_messages: { conversation_id, created_at: { gte: since } } },
      // Here and with a plus, so that the conversation's index is used and not the sender's.
      sql: 'SELECT conversation_id, created_at FROM chat_messages WHERE +sender_id = ?',
      values: [trainerId],
      row: z.object({ conversation_id: z.string(), created_at: z.string() }).transform((row) => ({
        conversationId: row.conversation_id,
        at: Date.parse(row.created_at),
      })),
    }),
  );
