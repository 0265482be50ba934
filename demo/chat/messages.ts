/*
 * Stores chat messages and keeps three things in step with them: each recipient's unread counter
 * on the participant row, the read receipts, and the message's own status. Callers first obtain a
 * message through the membership check and then hand the row to the other methods, which do no
 * access check of their own. Posting raises the counters, deleting lowers them, and marking as
 * read sets one back to zero. Delivery and reading both end in the same step, which lifts the
 * status once the last recipient has followed.
 */
import { chatStatusApplies } from '@shared/chat/catalog';
import type { UnknownRecord } from '@shared/core/guards';
import { notFound, Refusal } from '../http/refusal';
import type { Caller } from '../people/caller';
import type { ServerParts } from '../route-family';
import type { Row } from '../tables/stored-table';
import { Conversations, type Membership, PARTICIPANTS } from './conversations';

const RECEIPTS = 'chat_message_read_receipts';

/** Messages, and what follows from them: unread counts, receipts and statuses. */
export class Messages {
  readonly #conversations: Conversations;

  constructor(private readonly parts: Pick<ServerParts, 'database' | 'documents'>) {
    this.#conversations = new Conversations(parts.database);
  }

  /** A live message in one of the caller's conversations. */
  open(caller: Caller, id: unknown): Membership & { readonly message: Row } {
    const message = this.parts.database.live('chat_messages', id);
    if (!message) throw notFound('Message');
    return { message, ...this.#conversations.enter(caller, message.conversation_id) };
  }

  of(conversationId: unknown): Row[] {
    return this.parts.database.find(
      'chat_messages',
      (row) => row.conversation_id === conversationId,
    );
  }

  /** An id that is known returns its message, even a deleted one, and changes nothing. */
  post({ userId }: Caller, conversation: Row, columns: UnknownRecord): Row {
    // The lookup comes first so that a client can repeat a post with the same id without counting
    // the message as unread twice. An id that belongs to another sender is refused.
    const { database } = this.parts;
    const known = database.get('chat_messages', columns.id);
    if (known && known.sender_id !== userId)
      throw new Refusal(409, 'CONFLICT', 'This message id is taken');
    if (known) return known;
    return database.together(() => {
      // The columns are spread first, so the conversation, sender, status and flags set below win
      // over whatever the caller passed under those names.
      const message = database.write('chat_messages', {
        ...columns,
        conversation_id: conversation.id,
        company_id: conversation.company_id,
        sender_id: userId,
        sender_name: database.get('profiles', userId)?.full_name,
        status: 'sent',
        is_edited: false,
        is_pinned: false,
      });
      database.write('chat_conversations', {
        id: conversation.id,
        last_message_at: message.created_at,
      });
      for (const member of this.#recipientsOf(message)) this.#countUnread(member, 1);
      return message;
    });
  }

  delete(message: Row): void {
    const { database } = this.parts;
    const readers = new Set(this.receiptsOf(message).map(({ user_id }) => user_id));
    // Picks the recipients whose counter still includes this message: no receipt from them, and a
    // join no later than the message. Someone who joined afterwards was never counted up for it,
    // so counting down would swallow another unread message.
    const isUnread = ({ user_id, joined_at }: Row) =>
      message.status !== 'read' &&
      !readers.has(user_id) &&
      String(joined_at ?? '') <= String(message.created_at);
    database.together(() => {
      database.delete('chat_messages', String(message.id));
      for (const member of this.#recipientsOf(message).filter(isUnread))
        this.#countUnread(member, -1);
    });
  }

  receiptsOf({ id }: Row): Row[] {
    return this.parts.database.find(RECEIPTS, ({ message_id }) => message_id === id);
  }

  /**
   * The document gathers one key per user who has the message. With recipients A and B, A's call
   * yields only A and changes no status; B's call yields both and can raise it to delivered.
   */
  acknowledge({ userId }: Caller, message: Row): void {
    const devices = this.parts.documents.merge('chat-deliveries', String(message.id), {
      [userId]: true,
    });
    this.#raise(message, 'delivered', Object.keys(devices));
  }

  markRead({ conversation, member }: Membership): void {
    const { database } = this.parts;
    const { user_id } = member;
    const read_at = database.clock.instant();
    const unread = this.of(conversation.id).filter(
      (row) => row.sender_id !== user_id && row.status !== 'read',
    );
    database.together(() => {
      for (const message of unread) {
        // The receipts are read before the new one is written, which is why the user's own id is
        // appended for the unanimity check below.
        const readers = this.receiptsOf(message).map((receipt) => receipt.user_id);
        if (readers.includes(user_id)) continue;
        database.write(RECEIPTS, {
          message_id: message.id,
          user_id,
          company_id: message.company_id,
          read_at,
        });
        this.#raise(message, 'read', [...readers, user_id]);
      }
      // Written even when nothing was unread, so the counter returns to zero and the time of
      // reading moves on.
      database.write(PARTICIPANTS, { id: member.id, unread_count: 0, last_read_at: read_at });
    });
  }

  /** A status counts once it holds for every recipient. */
  #raise(message: Row, status: 'delivered' | 'read', userIds: readonly unknown[]): void {
    const isUnanimous = this.#recipientsOf(message).every(({ user_id }) =>
      userIds.includes(user_id),
    );
    // Unanimity is not enough: the shared rule also decides whether the new status may follow the
    // present one.
    if (!isUnanimous || !chatStatusApplies(message.status, status)) return;
    this.parts.database.write('chat_messages', { id: message.id, status });
  }

  #recipientsOf({ conversation_id, sender_id }: Row): Row[] {
    return this.#conversations
      .members(conversation_id)
      .filter(({ user_id }) => user_id !== sender_id);
  }

  /**
   * Starts from the count in the given row, taking a missing one as 0, and stops at zero: 0 with
   * -1 stays 0.
   */
  #countUnread({ id, unread_count }: Row, by: number): void {
    this.parts.database.write(PARTICIPANTS, {
      id,
      unread_count: Math.max(0, Number(unread_count ?? 0) + by),
    });
  }
}
