import { isText, textOrNull } from '@shared/core/guards';
import { logger } from '../../../logger';
import { desktop } from '../../../platform/current';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { CoalescingRunner } from '../../sdk/offline/queues/coalescing-runner';
import { API_BASE_URL } from '../../server-address';
import {
  chatErrorRetryAfterMs,
  chatErrorStatus,
  isTransientChatError,
} from '../rest/chat-rest-error';
import { reportDropped } from './dropped';
import { openQueueFile } from './queue-file';
import {
  messageIdOf,
  mutationKey,
  payloadOf,
  type QueuedChatMessage,
  type QueuedChatMutation,
  type QueueRow,
  queueRowSchema,
  rowOfMutation,
  rowOfSend,
} from './queue-row';
import { QueueTable } from './queue-table';
import { isStumblingBlock, replayRow } from './replay';
import { bringBackIntoView, shownAsSending } from './waiting-changes';

const OPPOSITES: Readonly<Record<string, string>> = { react: 'unreact', unreact: 'react' };
const MOOT_AFTER_DELETE = ['send', 'edit', 'pin'];

const inSeconds = (ms: number) => Math.ceil(ms / 1000);
const forLog = ({ id, op, temp_id, conversation_id }: QueueRow) => ({
  id,
  op,
  temp_id,
  conversation_id,
});

/**
 * One account's chat operations that haven't reached the server, replayed one at a time, oldest
 * first. It never polls: a replay that fails for now waits, first in line, for the next trigger.
 */
export class OfflineMessageQueue {
  /** Resolves when the opening has ended, successfully or not. */
  readonly ready: Promise<void>;
  readonly #drains = new CoalescingRunner<void>();
  #opened: QueueTable | null = null;
  #isClosed = false;
  #inFlightId: string | null = null;
  /** Rows that their callers deliver, and the message of each. */
  readonly #held = new Map<string, string | null>();
  #retryNotBefore = 0;
  #resumeTimer: NodeJS.Timeout | undefined;

  constructor(readonly owner: string | null) {
    this.ready = this.#initialize().catch((error) =>
      logger.error('[OfflineQueue] SQLite init failed:', error),
    );
  }

  async #initialize(): Promise<void> {
    const db = await openQueueFile();
    if (this.#isClosed) return void db.close();
    this.#opened = new QueueTable(db, this.owner);
    logger.info('[OfflineQueue] SQLite initialized');
    // Opened only to be put aside: the mirror may be another account's by now.
    if (!this.#isCurrent()) return;
    if (this.#opened.isNew) this.#queueAgain();
    bringBackIntoView(this.getQueue(), this.owner);
    if (this.pendingCount() === 0 || !desktop().networkOnline(API_BASE_URL)) return;
    logger.info('[OfflineQueue] Draining persisted queue on init');
    void this.processQueue();
  }

  /** The server recognises those that it has already. */
  #queueAgain(): void {
    for (const row of shownAsSending(this.owner)) this.#table.insertUnlessQueued(row);
  }

  get #table(): QueueTable {
    if (!this.#opened) throw new Error('OfflineMessageQueue not initialized');
    return this.#opened;
  }

  pendingCount(): number {
    return this.diagnosticPendingCount() ?? 0;
  }

  diagnosticPendingCount(): number | null {
    return this.#opened?.count() ?? null;
  }

  /** Oldest first; none while the outbox isn't open. */
  getQueue(): QueueRow[] {
    return this.#opened?.all() ?? [];
  }

  /** While true, a direct request about the message would overtake what waits here. */
  holdsMessage(messageId: string): boolean {
    return this.getQueue().some((row) => messageIdOf(row) === messageId);
  }

  isDeliveringChangeOf(messageId: string): boolean {
    return [...this.#held].some(([id, message]) => message === messageId && id !== messageId);
  }

  enqueue(message: QueuedChatMessage): void {
    this.#table.insert(this.#table.atEnd(rowOfSend(message)));
    logger.info('[OfflineQueue] Message queued:', message.tempId, this.pendingCount());
    void this.processQueue();
  }

  /** Stores what the caller is about to deliver, which the end of the process may prevent. */
  hold(row: QueueRow): void {
    try {
      this.#table.insertUnlessQueued(this.#table.atEnd(row));
      this.#held.set(row.id, messageIdOf(row));
    } catch (error) {
      // A full disk is no reason not to send it.
      logger.error('[OfflineQueue] Could not queue before the request:', forLog(row), error);
    }
  }

  /** The caller has given up or is done: what is still queued is replayed. */
  release(id: string): void {
    if (this.#held.delete(id) && this.#opened) void this.processQueue();
  }

  /** What nobody is delivering, oldest first. */
  waiting(): QueueRow[] {
    return this.getQueue().filter(({ id }) => !this.#held.has(id));
  }

  firstWaitingSend(conversationId: string): QueueRow | undefined {
    return this.waiting().find(
      ({ op, conversation_id }) => op === 'send' && conversation_id === conversationId,
    );
  }

  /** Returns the opposite reaction if the two cancelled each other out and nothing was queued. */
  enqueueMutation(mutation: QueuedChatMutation): QueueRow | undefined {
    const { op, messageId, payload } = mutation;
    const table = this.#table;
    const undoes = OPPOSITES[op];
    const opposite = undoes && table.byKey(mutationKey(undoes, messageId, payload.emoji));
    // One that is on its way can't be called back.
    if (opposite && opposite.id !== this.#inFlightId) {
      table.delete(opposite.id);
      logger.info('[OfflineQueue] Reaction op cancelled its pending opposite:', op, messageId);
      return opposite;
    }
    table.together(() => {
      // The delete itself is still sent: an earlier attempt of the send may have got through.
      for (const row of op === 'delete' ? table.all() : []) {
        if (MOOT_AFTER_DELETE.includes(row.op) && messageIdOf(row) === messageId)
          table.delete(row.id);
      }
      if (op === 'edit' && isText(payload.content))
        table.amendSend(messageId, payload.content, textOrNull(payload.mentioned_user_ids));
      table.replace(table.atEnd(rowOfMutation(mutation)));
    });
    logger.info('[OfflineQueue] Mutation queued:', op, messageId, this.pendingCount());
    void this.processQueue();
  }

  remove(id: string): void {
    if (this.#opened?.delete(id)) logger.info('[OfflineQueue] Message removed from queue:', id);
  }

  clear(): void {
    logger.info('[OfflineQueue] Clearing queue:', this.#table.clear(), 'messages');
  }

  /** Kept rows keep their timestamps, and lose to a queued row with the same id or key. */
  async adoptKeptRows(rows: readonly unknown[]): Promise<number> {
    await this.ready;
    const table = this.#table;
    const usable = rows.flatMap((row) => queueRowSchema.safeParse(row).data ?? []);
    const adopted = table.together(() =>
      usable.filter((row) => table.insertUnlessQueued({ ...row, retry_count: 0 })),
    );
    if (adopted.length === 0) return 0;
    logger.info(
      '[OfflineQueue] Restored kept operation(s) from the last forced sign-out:',
      adopted.length,
    );
    bringBackIntoView(adopted, this.owner);
    void this.processQueue();
    return adopted.length;
  }

  /** Holds every replay, then resumes by itself. A hold is never shortened. */
  holdFor(delayMs: number): void {
    const end = Date.now() + delayMs;
    if (end <= this.#retryNotBefore) return;
    this.#retryNotBefore = end;
    logger.info(
      `[OfflineQueue] Server asked to wait ${inSeconds(delayMs)}s before the next replay`,
    );
    clearTimeout(this.#resumeTimer);
    this.#resumeTimer = setTimeout(() => {
      // A timer may fire a moment before the clock agrees.
      this.#retryNotBefore = 0;
      void this.processQueue();
    }, delayMs).unref();
  }

  /** Never rejects. A call during a drain waits for it and then tries what is left. */
  processQueue(): Promise<void> {
    return this.#drains
      .take(() => this.#drain())
      .catch((error) => logger.error('[OfflineQueue] Process error:', error));
  }

  close(): void {
    const table = this.#opened;
    this.#opened = null;
    this.#isClosed = true;
    clearTimeout(this.#resumeTimer);
    try {
      table?.close();
    } catch (error) {
      logger.warn('[OfflineQueue] Could not close the queue database:', error);
    }
  }

  /** Checked after every wait: nothing is sent or written once the owner has gone. */
  #isCurrent(): boolean {
    return (
      this.#opened !== null && this.owner !== null && this.owner === mainSdkService.getUserId()
    );
  }

  async #drain(): Promise<void> {
    if (!this.#isCurrent() || this.pendingCount() === 0) return;
    logger.info('[OfflineQueue] Processing queue:', this.pendingCount(), 'messages');
    while (this.#isCurrent() && !this.#isHeld()) {
      const row = this.#next();
      if (!row || !(await this.#replay(row))) break;
    }
    const left = this.pendingCount();
    if (left > 0) logger.info('[OfflineQueue] Queue processing paused, remaining:', left);
    else logger.info('[OfflineQueue] Queue empty');
  }

  /**
   * The oldest row that overtakes nothing which a caller is delivering: a change waits for its
   * message, a send for the earlier ones of its conversation.
   */
  #next(): QueueRow | undefined {
    const busy = new Set(this.#held.values());
    return this.getQueue().find((row) => {
      const line = row.op === 'send' ? row.conversation_id : null;
      const message = messageIdOf(row);
      if (!busy.has(message) && !(line && busy.has(line))) return true;
      busy.add(message);
      if (line) busy.add(line);
      return false;
    });
  }

  #isHeld(): boolean {
    const wait = this.#retryNotBefore - Date.now();
    if (wait <= 0) return false;
    logger.info(
      `[OfflineQueue] Holding ${this.pendingCount()} queued operation(s) — server asked for ${inSeconds(wait)}s more`,
    );
    return true;
  }

  /** Returns whether the row is out of the way. */
  async #replay(row: QueueRow): Promise<boolean> {
    const assertCurrent = () => {
      if (!this.#isCurrent()) throw new Error('Identity changed');
    };
    this.#inFlightId = row.id;
    try {
      await replayRow(row, {
        assertCurrent,
        redirectRemoval: (id) => this.#redirectRemoval(row, id),
        dropEdit: (content) => this.#dropEdit(row.id, content),
      });
      assertCurrent();
      this.#table.delete(row.id);
      logger.info('[OfflineQueue] Operation replayed successfully:', forLog(row));
      return true;
    } catch (error) {
      const isPassing = isTransientChatError(error) && !(await isStumblingBlock(row, error));
      return this.#isCurrent() && this.#settleFailure(row, error, isPassing);
    } finally {
      this.#inFlightId = null;
    }
  }

  /** A removal queued while its reaction was in flight knows only the optimistic id. */
  #redirectRemoval(reaction: QueueRow, reactionId: string): boolean {
    const { messageId, emoji, optimisticId } = payloadOf(reaction);
    const removal = this.#table.byKey(mutationKey('unreact', String(messageId), emoji));
    if (!removal || payloadOf(removal).reactionId !== optimisticId) return false;
    this.#table.setPayload(removal.id, { messageId, emoji, reactionId });
    return true;
  }

  /** The message has left with what was to be changed; an earlier attempt may have had other words. */
  #dropEdit(messageId: string, content: unknown): void {
    const edit = this.#table.byKey(mutationKey('edit', messageId));
    if (edit && payloadOf(edit).content === content) this.#table.delete(edit.id);
  }

  #settleFailure(row: QueueRow, error: unknown, isPassing: boolean): boolean {
    const status = chatErrorStatus(error);
    if (status === undefined) {
      logger.warn('[OfflineQueue] Network failure, will retry on reconnect:', forLog(row));
      return false;
    }
    logger.warn('[OfflineQueue] Server rejected queued operation:', forLog(row), status);
    const wait = chatErrorRetryAfterMs(error);
    if (wait) this.holdFor(wait);
    if (isPassing) {
      this.#table.countRetry(row.id);
      logger.info('[OfflineQueue] Will retry operation:', forLog(row), row.retry_count + 1);
      return false;
    }
    // A row that was replaced or withdrawn meanwhile must not be sent any more.
    if (this.#table.delete(row.id)) {
      logger.warn('[OfflineQueue] Dropping rejected operation:', forLog(row), status);
      // The failed message holds the edited text for its retry; the server has nothing to edit.
      const edit = row.op === 'send' && this.#table.byKey(mutationKey('edit', row.id));
      if (edit) this.#table.delete(edit.id);
      reportDropped(row, error);
    }
    return true;
  }
}
