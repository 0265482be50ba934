import { failureText } from '@shared/core/failure-text';
import { logger } from '../../../logger';
import type { SdkStorageService } from '../../persistence/sdk-storage';
import { PENDING_DAY_OVERRIDES } from '../../persistence/store/queue-tables';
import { queuedChanges } from '../../persistence/store/queued-changes';
import {
  inReplayOrder,
  isPendingDayOverrideOp,
  isSameWrite,
  type PendingDayOverrideOp as Op,
  type QueueChange,
  rebased,
  sharesSlot,
  withOp,
  withoutSuperseded,
} from './pending-op';
import { RetryTimer } from './retry-timer';

const QUEUE_ROW = 'day_overrides';

export type ReplayOutcome =
  | { readonly kind: 'success' }
  | { readonly kind: 'drop'; readonly reason: string }
  | { readonly kind: 'retry'; readonly reason: string; readonly retryAfterMs?: number };

export interface DrainResult {
  readonly replayed: number;
  readonly dropped: number;
  readonly remaining: number;
}

export interface DayOverridesQueueOptions {
  readonly store: SdkStorageService;
  /** Whether the store is open and the signed-in user's. */
  isReady(): boolean;
  replay(op: Op): Promise<ReplayOutcome>;
  /** The server refused the write for good. */
  onTerminalFailure(op: Op, reason: string): void;
  /** Another row's write took the slot, so this one will never be sent. */
  onDisplaced(op: Op): void;
}

/**
 * The day-override writes that couldn't reach the server. The stored row is the only copy, so a
 * failed read or a sign-out can't leave a stale list in memory that would overwrite it.
 */
export class DayOverridesQueue {
  readonly #retry = new RetryTimer(() => {
    this.drain({ fromRetryTimer: true }).catch((error) =>
      logger.warn('[DayOverridesQueue] Retry drain failed:', error),
    );
  });
  /** The token of the running drain. A sign-out takes it away, which stops that drain. */
  #draining: symbol | null = null;
  #drained: Promise<unknown> = Promise.resolve();

  constructor(private readonly options: DayOverridesQueueOptions) {}

  /** In replay order. */
  getPending(): Op[] {
    const { store, isReady } = this.options;
    if (!isReady() || !store.hasTable(PENDING_DAY_OVERRIDES)) return [];
    const stored: readonly unknown[] = queuedChanges(
      store.getRowById(PENDING_DAY_OVERRIDES, QUEUE_ROW),
    );
    return inReplayOrder(stored.filter(isPendingDayOverrideOp));
  }

  pendingCount(): number {
    return this.getPending().length;
  }

  /** Throws when the write couldn't be stored. */
  enqueue(op: Op): void {
    const change = withOp(this.getPending(), op);
    this.#apply(change);
    const day = `${op.feature ?? '?'} ${op.override_date ?? '?'}`;
    logger.info(
      `[DayOverridesQueue] Queued ${op.op} ${op.id} (${day}), ${change.ops.length} pending`,
    );
    this.#retry.schedule();
  }

  /** After `direct` has reached the server: no older write may replay over it. */
  discardSuperseded(direct: Op): void {
    const ops = this.getPending();
    const change = withoutSuperseded(ops, direct);
    if (change.ops.length < ops.length) this.#apply(change);
  }

  /** The later edits of a row that `ended` wrote go back to what was there before it. */
  rebase(ended: Op): void {
    const ops = this.getPending();
    const next = ops.map((op) => rebased(op, ended));
    if (next.some((op, index) => op !== ops[index])) this.#save(next);
  }

  discard(isGone: (op: Op) => boolean): void {
    const ops = this.getPending();
    if (ops.some(isGone)) this.#save(ops.filter((op) => !isGone(op)));
  }

  /** Restores what a forced sign-out kept, except where something newer is queued. */
  adoptKept(kept: readonly unknown[]): Op[] {
    const queued = this.getPending();
    const adopted = inReplayOrder(kept.filter(isPendingDayOverrideOp))
      .filter((op) => !queued.some((newer) => newer.id === op.id || sharesSlot(newer, op)))
      .map((op) => ({ ...op, retryCount: 0 }));
    if (adopted.length > 0) this.#save([...adopted, ...queued]);
    return adopted;
  }

  async drain({ fromRetryTimer = false } = {}): Promise<DrainResult> {
    if (!fromRetryTimer) this.#retry.renewBudget();
    if (this.#draining) return { replayed: 0, dropped: 0, remaining: this.pendingCount() };
    const token = Symbol('drain');
    this.#draining = token;
    const drain = this.#replayAll(() => this.#draining === token).finally(() => {
      if (this.#draining !== token) return;
      this.#draining = null;
      if (this.pendingCount() > 0) this.#retry.schedule();
      else this.#retry.clear();
    });
    this.#drained = drain.catch(() => undefined);
    return drain;
  }

  /** Unlike `drain`, waits for a running drain and then tries what it has left. */
  async flush(): Promise<DrainResult> {
    while (this.#draining) await this.#drained;
    return this.drain();
  }

  /** With `keepPersisted` the stored row stays, for the teardown to move into the kept outbox. */
  clearForLogout({ keepPersisted = false } = {}): void {
    this.#draining = null;
    this.#retry.clear();
    if (!keepPersisted) this.options.store.deleteRows(PENDING_DAY_OVERRIDES, [QUEUE_ROW], false);
  }

  async #replayAll(isCurrent: () => boolean): Promise<DrainResult> {
    const counts = { replayed: 0, dropped: 0 };
    let queued = this.getPending();
    for (const op of [...queued]) {
      const isIt = (other: Op) => isSameWrite(op, other);
      if (!queued.some(isIt)) continue;
      const outcome = await this.options
        .replay(op)
        .catch((error): ReplayOutcome => ({ kind: 'retry', reason: failureText(error) }));
      if (!isCurrent() || !this.options.isReady()) return { ...counts, remaining: 0 };

      // Read again: a write that replaced this one during its replay stays queued.
      queued = this.getPending();
      if (outcome.kind === 'retry') {
        logger.info(`[DayOverridesQueue] Drain paused: ${outcome.reason}`);
        this.#retry.noteServerWait(outcome.retryAfterMs);
        this.#save(queued.map((other) => (isIt(other) ? failed(other, outcome.reason) : other)));
        break;
      }
      queued = queued.filter((other) => !isIt(other));
      this.#save(queued);
      if (outcome.kind === 'drop') this.#reportDrop(op, outcome.reason);
      counts[outcome.kind === 'drop' ? 'dropped' : 'replayed'] += 1;
    }
    const result = { ...counts, remaining: queued.length };
    if (counts.replayed + counts.dropped > 0) {
      logger.info('[DayOverridesQueue] Drain finished:', result);
    }
    return result;
  }

  #reportDrop(op: Op, reason: string): void {
    logger.warn(`[DayOverridesQueue] Dropped ${op.op} ${op.id}: ${reason}`);
    try {
      this.options.onTerminalFailure(op, reason);
    } catch (error) {
      logger.error('[DayOverridesQueue] onTerminalFailure handler threw:', error);
    }
  }

  #apply({ ops, displaced }: QueueChange): void {
    this.#save(ops);
    for (const op of displaced) this.options.onDisplaced(op);
  }

  #save(ops: readonly Op[]): void {
    if (!this.options.isReady()) throw new Error('Local store not ready');
    this.options.store.storeRows(PENDING_DAY_OVERRIDES, [
      { id: QUEUE_ROW, changes: JSON.stringify(ops), updated_at: new Date().toISOString() },
    ]);
  }
}

function failed(op: Op, reason: string): Op {
  const at = new Date().toISOString();
  return {
    ...op,
    firstFailedAt: op.firstFailedAt ?? at,
    lastError: { reason, retryable: true, at },
  };
}
