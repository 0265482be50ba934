import { setTimeout as wait } from 'node:timers/promises';
import { failureText } from '@shared/core/failure-text';
import { isSameDocument } from '@shared/sdk/merge-documents';
import type { TableRow } from '@shared/sdk/table-row';
import { withAdjustedTargets } from '@shared/training/workout-occurrence';
import { logger } from '../../../logger';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { sdkStorage } from '../../persistence/sdk-storage';
import { type CapturedIdentity, captureIdentity } from '../../sdk/identity-guard';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { isOwnMirror } from '../../sdk/own-mirror';
import { sdkSyncService } from '../../sync/sdk-sync-service';
import { DayOverridesQueue, type DrainResult, type ReplayOutcome } from './day-overrides-queue';
import { announceDroppedOverride } from './dropped-override';
import { changeOverrides, standingRow, storedStamp } from './override-mirror';
import {
  afterCommit,
  competes,
  isSameWrite,
  type PendingDayOverrideOp as Op,
  sharesSlot,
} from './pending-op';
import { type PushOutcome, pushOverride } from './push-override';

export type DeliveryOutcome =
  | PushOutcome
  /** A later write has taken its place. */
  | { readonly kind: 'replaced' }
  | { readonly kind: 'signedOut' };

/** Whoever saves a day waits no longer for what others have written; the write then waits queued. */
const PULL_PATIENCE_MS = 3_000;

/** A request under way. */
interface Request {
  readonly op: Op;
  readonly ended: Promise<PushOutcome>;
}

/** Whether the write stays queued. Who waits for a result is told of a refusal that may pass. */
const isUnsettled = (outcome: PushOutcome, isAwaited: boolean): boolean =>
  outcome.kind === 'network' || (outcome.kind === 'http' && !outcome.isFinal && !isAwaited);

const reasonOf = (outcome: PushOutcome): string =>
  'message' in outcome ? outcome.message : outcome.kind;

const isCreation = ({ op, priorRow }: Op): boolean => op === 'upsert' && priorRow === null;

/**
 * Brings day overrides to the server. A write is queued in the transaction that shows it, and stays
 * there until the server has responded, so nothing that ends the process can lose it.
 */
export class OverrideDelivery {
  readonly queue = new DayOverridesQueue({
    store: sdkStorage,
    isReady: isOwnMirror,
    isHeld: (op) => [...this.#awaited.keys()].some((held) => isSameWrite(held, op)),
    catchUp: pullOverrides,
    replay: (op) => this.#replay(op),
  });
  /** Writes whose callers wait for the result, and when each of them has it. */
  readonly #awaited = new Map<Op, Promise<unknown>>();
  readonly #requests = new Set<Request>();

  /** Shows and queues writes, all or none. Throws when they can't be stored. */
  accept(made: readonly Op[]): void {
    changeOverrides((rows) => {
      for (const op of this.queue.enqueue(...made)) rows.retract(op);
      for (const op of made) rows.show(op);
    });
  }

  /** Sends accepted writes one after the other, for a caller who waits for the results. */
  async sendAll(made: readonly Op[]): Promise<DeliveryOutcome[]> {
    const identity = captureIdentity();
    const outcomes: DeliveryOutcome[] = [];
    const sending = this.#sendInTurn(made, identity, outcomes);
    for (const op of made) this.#awaited.set(op, sending);
    try {
      await sending;
    } finally {
      for (const op of made) this.#awaited.delete(op);
    }
    if (identity.isSame()) this.#catchUp(outcomes);
    return outcomes;
  }

  /** Completes once every write that was queued at the call has been tried. */
  async drain(): Promise<DrainResult> {
    const drained = await this.queue.flush();
    if (this.#awaited.size === 0) return drained;
    await Promise.allSettled(this.#awaited.values());
    return this.queue.flush();
  }

  async #sendInTurn(made: readonly Op[], identity: CapturedIdentity, outcomes: DeliveryOutcome[]) {
    const unread = { kind: 'network', message: 'The server has not answered yet' } as const;
    const patience = wait(PULL_PATIENCE_MS, unread, { ref: false });
    const late = await Promise.race([pullOverrides(), patience]);
    for (const op of made) {
      const last = outcomes.at(-1) ?? late;
      // A connection that swallows requests would cost a time-out for every write.
      const outcome = last?.kind === 'network' ? last : await this.#deliver(op, identity, true);
      outcomes.push(outcome);
    }
  }

  /** What else waits goes out as soon as the server can be reached. */
  #catchUp(outcomes: readonly DeliveryOutcome[]): void {
    const hasAny = (kind: DeliveryOutcome['kind']) => outcomes.some((each) => each.kind === kind);
    if (hasAny('network')) this.queue.scheduleRetry();
    else if (hasAny('success') && this.queue.pendingCount() > 0) {
      this.queue
        .drain()
        .catch((error) => logger.warn('[DayOverrides] Drain after a direct write failed:', error));
    }
  }

  /**
   * Sends what is queued for the write's row, up to the write itself. Before a deletion that can
   * only be the creation to which no response came: the server may hold it in another row.
   */
  async #deliver(
    made: Op,
    identity: CapturedIdentity,
    isAwaited: boolean,
  ): Promise<DeliveryOutcome> {
    for (;;) {
      if (!identity.isSame()) return { kind: 'signedOut' };
      const pending = this.queue.getPending();
      const live = pending.find((op) => isSameWrite(op, made));
      if (!live) return { kind: 'replaced' };
      const earlier = this.#requestsBefore(live);
      if (earlier.length > 0) {
        await Promise.all(earlier);
        continue;
      }
      const [next = live, ...later] = pending.filter(({ id }) => id === live.id);
      // Of a creation that is deleted since, the deletion shows.
      const shown = this.#shownAgain(later.at(-1) ?? next);
      const sent = later.length > 0 ? next : shown;
      const unseen = next === live ? unseenRow(sent, pending) : undefined;
      const author = unseen?.created_by ?? mainSdkService.getUserId();
      if (author !== mainSdkService.getUserId()) {
        this.#withdraw(sent, { kind: 'stale' }, isAwaited);
        return { kind: saysSame(sent, unseen) ? 'replaced' : 'stale' };
      }
      const whole = withTargets(sent, unseen);
      const outcome = await this.#send(whole, identity, isAwaited && next === live);
      if (next === live) return outcome;
      // The deletion waits with the creation.
      if (isUnsettled(outcome, false)) return { kind: 'network', message: reasonOf(outcome) };
    }
  }

  /** A pull may have brought another version in its place: a colleague's, or one from before. */
  #shownAgain(op: Op): Op {
    if (storedStamp(op.id) === op.timestamp) return op;
    return changeOverrides((rows) => {
      const priorRow = sdkStorage.getRowById('day_overrides', op.id);
      this.queue.revise(op, { priorRow });
      rows.show(op);
      return { ...op, priorRow };
    });
  }

  /**
   * The server orders the edits of a day by their stamps. But a delete that arrived before the
   * row's creation would find nothing to delete, and the row would come back.
   */
  #requestsBefore(op: Op): Promise<unknown>[] {
    const isDelete = (request: Request) => [request.op.op, op.op].includes('delete');
    const isItsDay = (request: Request) => request.op.id === op.id || sharesSlot(request.op, op);
    return [...this.#requests]
      .filter((request) => isSameWrite(request.op, op) || (isDelete(request) && isItsDay(request)))
      .map(({ ended }) => ended);
  }

  #send(op: Op, identity: CapturedIdentity, isAwaited: boolean): Promise<PushOutcome> {
    const ended = this.#exchange(op, identity, isAwaited).finally(() =>
      this.#requests.delete(request),
    );
    const request: Request = { op, ended };
    this.#requests.add(request);
    return ended;
  }

  async #exchange(op: Op, identity: CapturedIdentity, isAwaited: boolean): Promise<PushOutcome> {
    try {
      if (isCreation(op) && !op.inDoubt) this.queue.revise(op, { inDoubt: true });
      const outcome = await pushOverride(op);
      if (identity.isSame()) this.#settle(op, outcome, isAwaited);
      return outcome;
    } catch (error) {
      // Whatever couldn't be stored is sent again, which the server recognises by its stamp.
      logger.error(`[DayOverrides] Could not settle ${op.op} ${op.id}, it stays queued:`, error);
      return { kind: 'network', message: failureText(error) };
    }
  }

  #settle(op: Op, outcome: PushOutcome, isAwaited: boolean): void {
    if (isUnsettled(outcome, isAwaited)) this.#noteFailure(op, outcome);
    else if (outcome.kind === 'success') this.#adopt(op, outcome);
    else this.#withdraw(op, outcome, isAwaited);
  }

  #noteFailure(op: Op, outcome: PushOutcome): void {
    const at = new Date().toISOString();
    const neverArrived = outcome.kind === 'network' && outcome.leftNoTrace === true;
    this.queue.revise(op, {
      firstFailedAt: op.firstFailedAt ?? at,
      lastError: { reason: reasonOf(outcome), retryable: true, at },
      ...(neverArrived && { inDoubt: op.inDoubt }),
    });
  }

  #adopt(op: Op, { id, updatedAt }: { readonly id: string; readonly updatedAt: string }): void {
    changeOverrides((rows) => {
      const pending = this.queue.getPending();
      const isOwnStamp = (stamp: unknown) =>
        [op, ...pending].some(({ timestamp }) => timestamp === stamp);
      const row = rows.adopt(op, id, updatedAt, isOwnStamp);
      const left = afterCommit(pending, { op, id, row });
      this.queue.save(left.map((each) => each.op));
      for (const { before, op: later } of left) {
        if (later === before) continue;
        if (later.id !== before.id) rows.put(before.id, null);
        rows.show(later);
      }
    });
  }

  /** The server keeps what it has, and so does the mirror. */
  #withdraw(op: Op, outcome: PushOutcome, isAwaited: boolean): void {
    const isObsolete = changeOverrides((rows) => {
      this.queue.discard((other) => isSameWrite(other, op));
      rows.retract(op);
      return this.queue.getPending().some((later) => competes(later, op));
    });
    if (outcome.kind === 'stale') sdkSyncService.requestCanonicalResync('day_overrides');
    if (isAwaited || isObsolete) return;
    logger.warn(`[DayOverridesQueue] Dropped ${op.op} ${op.id}: ${reasonOf(outcome)}`);
    void announceLoss(op, outcome);
  }

  async #replay(op: Op): Promise<ReplayOutcome> {
    const outcome = await this.#deliver(op, captureIdentity(), false);
    if (outcome.kind === 'signedOut') return { kind: 'retry', reason: 'Session changed' };
    if (outcome.kind === 'network') return { kind: 'retry', reason: outcome.message };
    if (outcome.kind !== 'http') return { kind: 'success' };
    const { isFinal, message: reason, retryAfterMs } = outcome;
    return isFinal ? { kind: 'drop' } : { kind: 'retry', reason, retryAfterMs };
  }
}

const saysSame = ({ input }: Op, standing: TableRow<'day_overrides'> | undefined): boolean =>
  input?.mode === standing?.mode &&
  isSameDocument(input?.payload ?? null, standing?.payload ?? null) &&
  (input?.note ?? null) === (standing?.note ?? null);

const pullOverrides = () =>
  sdkSyncService.syncSingleTable('day_overrides').then(
    () => undefined,
    () => undefined,
  );

/** What stands on the day of a new exception, though its author could not see it. */
function unseenRow(op: Op, pending: readonly Op[]) {
  const standing = isCreation(op) && op.input ? standingRow(op.input, op.id) : undefined;
  return pending.some(({ id }) => id === standing?.id) ? undefined : standing;
}

/** A write replaces the whole row, so the sets that were adjusted for its day travel along. */
function withTargets(op: Op, row = mirrorReader.get('day_overrides', op.id)): Op {
  const payload = withAdjustedTargets(op.input?.payload, row?.payload);
  return op.input ? { ...op, input: { ...op.input, payload } } : op;
}

/**
 * Nobody waits for a replay, so its author has to be told that it came to nothing. Where a colleague has
 * said the same of that day, as of a holiday, nothing has been lost.
 */
async function announceLoss(op: Op, outcome: PushOutcome): Promise<void> {
  const { isSame } = captureIdentity();
  const isStale = outcome.kind === 'stale';
  if (isStale) await pullOverrides();
  if (!isSame() || (isStale && op.input && saysSame(op, standingRow(op.input)))) return;
  const code = isStale ? 'conflict_stale' : 'rejected';
  announceDroppedOverride(op, { code, message: reasonOf(outcome) });
}
