/*
 * Edits, deletes and pins chat messages, and sets a message's status. The first three each
 * describe themselves as a Change: changeMessage decides whether it must wait its turn, and
 * applyChange checks it, hands it to serverFirst together with the outbox, and patches the mirror
 * with the outcome. A status takes none of these steps, but is pushed as a table row.
 */
import type { ChatMessage } from '@shared/chat/records';
import { asRecord, isOneOf, type UnknownRecord } from '@shared/core/guards';
import { patchMessage } from '../chat/chat-mirror';
import type { OfflineMessageQueue } from '../chat/outbox/offline-message-queue';
import { listText, messageIdOf, textsOf } from '../chat/outbox/queue-row';
import { waitingFor } from '../chat/outbox/waiting-changes';
import { getChatRestService } from '../chat/rest/chat-rest-service';
import { checked, messageSchema } from '../chat/rest/responses';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import type { Account } from './account';
import { inTurn } from './in-turn';
import { outboxOf } from './outbox-of';
import { pushRows } from './push-rows';
import { serverFirst } from './server-first';

const SETTABLE_STATUSES = ['sent', 'delivered', 'read'];

const chat = getChatRestService();

interface Change {
  readonly op: 'edit' | 'delete' | 'pin';
  readonly request: () => Promise<unknown>;
  /** The columns to write. `response` is empty until the server has responded. */
  readonly fields: (
    now: string,
    message: ChatMessage,
    response: UnknownRecord,
  ) => Partial<ChatMessage>;
}

/** While an earlier change waits for its response, a later one goes to the outbox at once. */
async function changeMessage(account: Account, id: string, change: Change): Promise<ChatMessage> {
  const queue = await outboxOf(account);
  const apply = () => applyChange(account, queue, id, change);
  return queue.isDeliveringChangeOf(id) ? apply() : inTurn(`message:${id}`, apply);
}

async function applyChange(
  account: Account,
  queue: OfflineMessageQueue,
  id: string,
  { op, request, fields }: Change,
): Promise<ChatMessage> {
  // Waiting for the outbox or for a turn takes time, in which the account may have changed.
  account.assertSame();
  const stored = mirrorReader.get('chat_messages', id);
  if (!stored) throw new Error('Message not found');
  // Only the sender may edit or delete a message, but a pin is open to others too.
  if (op !== 'pin' && stored.sender_id !== account.userId)
    throw new Error(`Not authorized to ${op} this message`);
  const earlier = queue.getQueue().filter((row) => messageIdOf(row) === id);
  // Queued changes are laid over the stored row, so that a toggle starts from the latest state.
  // With a stored is_pinned of false and a queued pin, the next toggle unpins.
  const message = { ...stored, ...waitingFor(stored, earlier) };
  const changesAfter = (response: unknown) => {
    const now = new Date().toISOString();
    return { ...fields(now, message, asRecord(response)), updated_at: now };
  };
  // Worked out before the request, because the mutation must carry the columns in case it has to
  // be queued.
  const wanted = changesAfter(null);
  const texts = [...earlier.flatMap((row) => textsOf(row) ?? []), stored.content, wanted.content];
  const mutation = {
    op,
    conversationId: message.conversation_id ?? '',
    messageId: id,
    payload: op === 'delete' ? { id } : { id, ...wanted, texts },
  };
  const outcome = await serverFirst(account, queue, mutation, request);
  // Once the server has responded, the columns are worked out again, so that its response can
  // decide them and the times are those of the response.
  const changes = outcome.isSent ? changesAfter(outcome.response) : wanted;
  // Further changes may have been queued during the request. They are laid on top, or the outcome
  // of this older change would undo them in the mirror.
  const later = waitingFor({ ...message, ...changes }, queue.waiting());
  return patchMessage(message, { ...changes, ...later });
}

export const editMessage = (
  account: Account,
  id: string,
  content: string,
  mentionedUserIds?: readonly string[],
) =>
  changeMessage(account, id, {
    op: 'edit',
    request: () => chat.editMessage(id, content),
    fields: (now) => ({
      content,
      is_edited: true,
      edited_at: now,
      mentioned_user_ids: listText(mentionedUserIds),
    }),
  });

export const deleteMessage = (account: Account, id: string) =>
  changeMessage(account, id, {
    op: 'delete',
    request: () => chat.deleteMessage(id),
    fields: (now) => ({ deleted_at: now }),
  });

export const togglePinMessage = (account: Account, id: string) =>
  changeMessage(account, id, {
    op: 'pin',
    request: () => chat.togglePinMessage(id),
    // The server's own state wins. Without one the known state is reversed: a pinned message gets
    // is_pinned false, and its time and user are cleared.
    fields: (now, message, { is_pinned }) =>
      (typeof is_pinned === 'boolean' ? is_pinned : !message.is_pinned)
        ? { is_pinned: true, pinned_at: now, pinned_by: account.userId }
        : { is_pinned: false, pinned_at: null, pinned_by: null },
  });

/** Goes through the table push; the mirror follows with the next pull. */
export async function updateMessageStatus(id: string, status: string): Promise<ChatMessage> {
  if (!isOneOf(SETTABLE_STATUSES, status)) {
    throw new Error(`Invalid status: ${status}. Allowed: ${SETTABLE_STATUSES.join(', ')}`);
  }
  const updates = [{ id, status, updated_at: new Date().toISOString() }];
  // A push that yields nothing leaves the row undefined, which the check below then has to judge.
  const [row] = (await pushRows('chat_messages', { updates })) ?? [];
  return checked(messageSchema, row, 'Failed to update message status');
}
