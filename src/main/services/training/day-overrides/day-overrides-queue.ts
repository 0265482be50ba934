import { groupBy } from '@shared/core/group-by';
import { isSameList } from '@shared/core/same-list';
import { logger } from '../../../logger';
import type { SdkStorageService } from '../../persistence/sdk-storage';
import { PENDING_DAY_OVERRIDES } from '../../persistence/store/queue-tables';
import { queuedChanges } from '../../persistence/store/queued-changes';
import {
  inReplayOrder,
  isPendingDayOverrideOp,
  isSameWrite,
  type PendingDayOverrideOp as Op,
  sharesSlot,
  withOp,
} from './pending-op';
import { RetryTimer } from './retry-timer';

/**
 * The stored row that holds a write: one for each month. Each step of a write stores its row again,
 * whose length must not grow with a vacation.
 */
const rowIdOf = ({ override_date }: Op): string =>
  ['day_overrides', ...(override_date ? [override_date.slice(0, 7)] : [])].join(':');

function opsIn(text: string): readonly Op[] {
  const changes: readonly unknown[] = queuedChanges(text);
  return changes.filter(isPendingDayOverrideOp);
}

/** `success` and `drop` have taken the write out of the queue, `retry` has left it there. */
export type ReplayOutcome =
  | { readonly kind: 'success' | 'drop' }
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
  /** Whether somebody else is sending this write. */
  isHeld(op: Op): boolean;
  /** Fetches what colleagues have written since. */
  catchUp(): Promise<unknown>;
  replay(op: Op): Promise<ReplayOutcome>;
}

/**
 * Every day-override write to which the server has not responded yet. The stored rows are the only
 * copy, so a failed read or a sign-out can't leave a stale list in memory that would overwrite them.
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
  /** What was made of each stored row, by its text: a vacation is read again for each of its days. */
  #parsed = new Map<string, readonly Op[]>();

  constructor(private readonly options: DayOverridesQueueOptions) {}

  /** In replay order. */
  getPending(): Op[] {
    return inReplayOrder([...this.#stored().values()].flat());
  }

  /** The writes by stored row. A row that is as it was last time is not parsed again. */
  #stored(): ReadonlyMap<string, readonly Op[]> {
    const { store, isReady } = this.options;
    const known = this.#parsed;
    this.#parsed = new Map();
    if (!isReady() || !store.hasTable(PENDING_DAY_OVERRIDES)) return new Map();
    const rows = store.rawSelect(
      `SELECT id, data FROM ${PENDING_DAY_OVERRIDES} WHERE deleted_at IS NULL`,
    );
    return new Map(
      rows.map(([id, data]) => {
        const text = String(data);
        const ops = known.get(text) ?? opsIn(text);
        this.#parsed.set(text, ops);
        return [String(id), ops];
      }),
    );
  }

  pendingCount(): number {
    return this.getPending().length;
  }

  /** The newest writes. Returns those of other rows whose days they take. */
  enqueue(...made: readonly Op[]): Op[] {
    let ops: readonly Op[] = this.getPending();
    const displaced: Op[] = [];
    for (const op of made) {
      const change = withOp(ops, op);
      ops = change.ops;
      displaced.push(...change.displaced);
    }
    this.save(ops);
    return displaced;
  }

  /** Throws when the queue couldn't be stored. */
  save(ops: readonly Op[]): void {
    if (!this.options.isReady()) throw new Error('Local store not ready');
    const { store } = this.options;
    const stored = this.#stored();
    const lists = groupBy(ops, rowIdOf);
    const updated_at = new Date().toISOString();
    const moved = [...lists]
      .filter(([id, list]) => !isSameList(list, stored.get(id) ?? []))
      .map(([id, list]) => ({ id, changes: JSON.stringify(list), updated_at }));
    const emptied = [...stored.keys()].filter((id) => !lists.has(id));
    store.atomicWrite(() => {
      store.storeRows(PENDING_DAY_OVERRIDES, moved);
      store.deleteRows(PENDING_DAY_OVERRIDES, emptied, false);
    });
  }

  /** Replaces a write, unless it has left the queue. */
  revise(op: Op, fields: Partial<Op>): void {
    const ops = this.getPending();
    if (!ops.some((other) => isSameWrite(op, other))) return;
    this.save(ops.map((other) => (isSameWrite(op, other) ? { ...other, ...fields } : other)));
  }

  discard(isGone: (op: Op) => boolean): void {
    const ops = this.getPending();
    if (ops.some(isGone)) this.save(ops.filter((op) => !isGone(op)));
  }

  /** Restores what a forced sign-out kept, except where something newer is queued. */
  adoptKept(kept: readonly unknown[]): Op[] {
    const queued = this.getPending();
    const adopted = inReplayOrder(kept.filter(isPendingDayOverrideOp))
      .filter((op) => !queued.some((newer) => newer.id === op.id || sharesSlot(newer, op)))
      .map((op) => ({ ...op, retryCount: 0 }));
    if (adopted.length > 0) this.save([...adopted, ...queued]);
    return adopted;
  }

  /** For a write that has just met no network. */
  scheduleRetry(): void {
    this.#retry.schedule();
  }

  async drain({ fromRetryTimer = false } = {}): Promise<DrainResult> {
    if (!fromRetryTimer) this.#retry.renewBudget();
    if (this.#draining) return { replayed: 0, dropped: 0, remaining: this.pendingCount() };
    const token = Symbol('drain');
    this.#draining = token;
    const drain = this.#replayAll(() => this.#draining === token).finally(() => {
      if (this.#draining !== token) return;
      this.#draining = null;
      if (this.#unheld().length > 0) this.#retry.schedule();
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

  /** With `keepPersisted` the stored rows stay, for the teardown to move into the kept outbox. */
  clearForLogout({ keepPersisted = false } = {}): void {
    this.#draining = null;
    this.#retry.clear();
    if (!keepPersisted) this.options.store.clearTable(PENDING_DAY_OVERRIDES);
  }

  #unheld(): Op[] {
    return this.getPending().filter((op) => !this.options.isHeld(op));
  }

  async #replayAll(isCurrent: () => boolean): Promise<DrainResult> {
    const counts = { replayed: 0, dropped: 0 };
    if (this.#unheld().length > 0) await this.options.catchUp();
    if (!isCurrent() || !this.options.isReady()) return { ...counts, remaining: 0 };
    for (const op of this.#unheld()) {
      // Read again: another write may have replaced this one during an earlier replay.
      const live = this.getPending().find((other) => isSameWrite(op, other));
      if (!live || this.options.isHeld(live)) continue;
      const outcome = await this.options.replay(op);
      if (!isCurrent() || !this.options.isReady()) return { ...counts, remaining: 0 };
      if (outcome.kind === 'retry') {
        logger.info(`[DayOverridesQueue] Drain paused: ${outcome.reason}`);
        this.#retry.noteServerWait(outcome.retryAfterMs);
        break;
      }
      counts[outcome.kind === 'drop' ? 'dropped' : 'replayed'] += 1;
    }
    const result = { ...counts, remaining: this.pendingCount() };
    if (counts.replayed + counts.dropped > 0) {
      logger.info('[DayOverridesQueue] Drain finished:', result);
    }
    return result;
  }
}
