import { failureText } from '@shared/core/failure-text';
import type { Release } from '@shared/core/release';
import type { Mutation } from '../mutations';
import type { BatchResponse } from '../send-batch';
import { mutationIdFor } from './change/change-identity';
import { rebased, stampToSend } from './change/document-edits';
import { asIfNeverSent } from './change/fold-change';
import { isRemoval, isSwitchedOn, type PendingChange, revisionOf } from './change/pending-change';
import { filterPayloadToColumns } from './change/row-defaults';
import type { Merging } from './merging';
import { observeExchange } from './observations';
import { createPendingProgramGuard } from './program-guards';
import { CoalescingRunner } from './queues/coalescing-runner';
import type { Removals } from './removals';
import { trailFailure } from './save-trail';
import { FollowUp, PUSH_RESCHEDULE_MS } from './server/backoff';
import { BatchVerdicts } from './server/batch-verdicts';
import {
  classifySyncFailure,
  leftNoTrace,
  logFailure,
  renewedKey,
  statusOf,
  waitsForParent,
} from './server/failures';
import type { Settlement, Shipment } from './settlement';
import type { TableCore } from './table-core';

export interface PushResult {
  pushed: number;
  failed: number;
}

const MAX_BATCH = 200;
/** Rejections of a whole request that one bad change in it can cause. */
const SPOILT_BY_ONE: ReadonlySet<number | null> = new Set([400, 413, 422]);

const OPERATION = { insert: 'create', update: 'update', delete: 'delete' } as const;

function mutationOf({ change, mutationId }: Shipment): Mutation {
  const { id, table, operation, switchedOff, timestamp } = change;
  // What was made and deleted since arrives deleted: nobody sees it, nor are others switched off.
  const deleted = { deleted_at: timestamp, ...(switchedOff && { is_active: false }) };
  const data = { ...change.data, ...(change.deleteAfterInsert && deleted) };
  const fields = { ...filterPayloadToColumns(table, data), updated_at: stampToSend(change) };
  const payload = operation === 'delete' ? { id } : { ...fields, id };
  return { id: mutationId, table, operation: OPERATION[operation], payload };
}

/** The revision that has to be sent next. A delete wins whatever came before it. */
const nextRevision = (change: PendingChange): PendingChange =>
  change.operation !== 'delete' && change.earlier ? change.earlier : change;

const epochsText = ({ healthConsentEpochs = {} }: PendingChange): string =>
  JSON.stringify(Object.entries(healthConsentEpochs).sort());

/** Sends a table's outbox, one request at a time. */
export class Pusher {
  private readonly followUp: FollowUp;
  private readonly runner = new CoalescingRunner<PushResult>();
  /** Whether somebody waits for the next run. */
  private isAwaited = false;
  private failedAt = Number.NEGATIVE_INFINITY;
  /** After a failure a single change probes whether the server is back. */
  private batchSize = MAX_BATCH;
  private wasUnreachable = false;
  /**
   * Rows whose change alone made the server fail twice: sent last and by themselves, or none gets by.
   * With each, whether the server has taken other changes since.
   */
  private readonly faulting = new Map<string, boolean>();
  /** Sent again in its turn, since a single failure is mostly the server's own. */
  private failedOnce: string | null = null;
  private readonly stopListening: Release;

  constructor(
    private readonly core: TableCore,
    private readonly settlement: Settlement,
    private readonly merging: Merging,
    private readonly removals: Removals,
  ) {
    this.followUp = new FollowUp(core.deps.after, () => void this.tryInBackground());
    this.stopListening = core.deps.backoff.onProgress((table) => {
      if (table !== core.table) this.noteServerWorks();
      this.resumeIfUnblocked();
    });
  }

  /** Completes once everything that was queued at the call has been attempted. */
  push(isAwaited = false): Promise<PushResult> {
    this.isAwaited ||= isAwaited;
    return this.runner.take(() => this.run());
  }

  /** After a local edit and from the timer: respects every backoff and never fails. */
  async tryInBackground(): Promise<void> {
    const { account, deps, outbox, table } = this.core;
    if (this.core.isDisposed() || !account.isAuthenticated() || outbox.size === 0) return;
    const wait = deps.backoff.retryInMs(table);
    const sinceFailure = deps.now() - this.failedAt;
    if (wait > 0) {
      this.scheduleFollowUpPush(wait);
    } else if (sinceFailure >= 0 && sinceFailure < PUSH_RESCHEDULE_MS) {
      this.followUp.hasten();
    } else {
      await this.push().catch((error) =>
        logFailure('[SdkOfflineRepo] Background sync failed:', error),
      );
    }
  }

  scheduleFollowUpPush(delayMs: number): void {
    if (!this.core.isDisposed()) this.followUp.arm(delayMs);
  }

  dispose(): void {
    this.stopListening();
    this.followUp.cancel();
  }

  /**
   * An accepted push shows that the server is back, and may have brought a missing parent row.
   * Changes that waited for either don't sit out the pause that the outage has built up.
   */
  private resumeIfUnblocked(): void {
    const { outbox } = this.core;
    if (outbox.size === 0) return;
    const lacksParent = ({ lastError }: PendingChange) => lastError && waitsForParent(lastError);
    if (!this.wasUnreachable && !outbox.all().some(lacksParent)) return;
    this.followUp.noteSuccess();
    this.followUp.hasten();
  }

  private async run(): Promise<PushResult> {
    const { deps, table } = this.core;
    const result: PushResult = { pushed: 0, failed: 0 };
    const { isAwaited } = this;
    this.isAwaited = false;
    if (this.core.isDisposed()) return result;
    let serverWait: number | null = null;
    let heldBackMs = 0;
    try {
      this.core.ensureLoaded();
      const tried = new Set<string>();
      await this.sendAll(result, tried, null);
      // Where somebody waits, edits are merged at once with what others have made of their rows.
      if (this.core.outbox.all().some((change) => isAwaited || isRemoval(change))) {
        const settled = await this.removals.settle(isAwaited);
        await this.sendAll(result, tried, settled);
        heldBackMs = this.removals.waitAfter(settled);
      }
      this.wasUnreachable = false;
    } catch (error) {
      // A request aborted by the end of a session is not a server failure.
      if (this.core.isDisposed()) return result;
      this.failedAt = deps.now();
      this.batchSize = 1;
      const { kind, retryAfterMs } = classifySyncFailure(error);
      this.wasUnreachable = kind === 'transport';
      serverWait = retryAfterMs;
      deps.backoff.noteFailureOnce(table, error);
      throw error;
    } finally {
      this.armFollowUp(result, serverWait, heldBackMs);
    }
    return result;
  }

  private armFollowUp({ pushed }: PushResult, serverWait: number | null, heldBackMs: number): void {
    if (pushed > 0) {
      // A timer from before the success may still be minutes away.
      this.followUp.cancel();
      this.followUp.noteSuccess();
      this.core.deps.backoff.noteProgress(this.core.table);
    }
    if (this.core.isDisposed() || this.core.outbox.size === 0) return;
    if (heldBackMs > 0) this.followUp.cancel();
    this.scheduleFollowUpPush(heldBackMs || this.followUp.delayAfterFailure(serverWait));
  }

  private async sendAll(
    result: PushResult,
    tried: Set<string>,
    settled: number | null,
  ): Promise<void> {
    const held = createPendingProgramGuard(this.core.store);
    for (;;) {
      const batch = this.nextBatch(tried, held, settled);
      if (batch.length === 0) return;
      await this.send(batch, result);
      if (this.core.isDisposed()) return;
    }
  }

  /** The rows whose oldest changes this push hasn't tried yet and that share their consents. */
  private nextBatch(
    tried: Set<string>,
    held: ReturnType<typeof createPendingProgramGuard>,
    settled: number | null,
  ): string[] {
    const { account, outbox, table } = this.core;
    const userId = account.getUserId();
    const batch: string[] = [];
    let epochs: string | null = null;
    // Another account's work must never be sent in this one's name.
    const waiting = outbox.all().filter(({ healthActorId = userId }) => healthActorId === userId);
    const switchedOff = waiting.filter(isSwitchedOn).flatMap((change) => change.switchedOff ?? []);
    const last = [...this.faulting.keys()];
    for (const live of waiting.toSorted((a, b) => last.indexOf(a.id) - last.indexOf(b.id))) {
      const change = nextRevision(live);
      // It is switched off only once the server has what takes its place.
      const switchesOff = change === live && live.data?.is_active === false;
      if (switchesOff && switchedOff.includes(live.id)) continue;
      const isFaulting = this.faulting.has(live.id);
      if (isFaulting && batch.length > 0) break;
      // What the server fails on comes after the removals, too.
      if (settled === null && isFaulting && waiting.some(isRemoval)) continue;
      if (isRemoval(live) && !this.removals.maySend(live, settled)) continue;
      const key = `${change.id} ${revisionOf(change)} ${change.timestamp}`;
      if (tried.has(key)) continue;
      // The server creates the rows of an adopted program itself and doesn't have them yet.
      if (held(table, live.id, live.data)) continue;
      epochs ??= epochsText(change);
      if (epochsText(change) !== epochs) continue;
      tried.add(key);
      batch.push(live.id);
      if (batch.length === this.batchSize || isFaulting) break;
    }
    return batch;
  }

  private async send(rowIds: readonly string[], result: PushResult): Promise<void> {
    const { outbox, table } = this.core;
    this.bringInStep(rowIds);
    // Read again: edits may have come in while an earlier part of the batch was under way.
    const before = rowIds.flatMap((id) => outbox.get(id) ?? []);
    if (before.length === 0) return;
    const shipments = this.markSent(before);
    const response = await this.request(before, shipments);
    if (this.core.isDisposed()) return;
    if (!response) {
      const half = Math.ceil(rowIds.length / 2);
      await this.send(rowIds.slice(0, half), result);
      if (!this.core.isDisposed()) await this.send(rowIds.slice(half), result);
      return;
    }
    this.batchSize = MAX_BATCH;
    for (const id of rowIds) this.faulting.delete(id);
    this.noteServerWorks();
    const { account } = this.core;
    observeExchange('upload', account.getUserId(), account.getEffectiveTenantId());
    const verdicts = new BatchVerdicts(table, response);
    this.core.commit(() => {
      for (const shipment of shipments) {
        const outcome = this.settlement.settle(shipment, verdicts);
        if (outcome === 'accepted') {
          result.pushed += 1;
          this.removals.noteStored(shipment.change, verdicts.stampOf(shipment.change.id));
        }
        if (outcome === 'refused') result.failed += 1;
      }
    });
  }

  /** What others have stored meanwhile may have come with a pull. */
  private bringInStep(rowIds: readonly string[]): void {
    const outdated = rowIds.filter((id) => rebased(this.core.outbox.get(id)));
    if (outdated.length === 0) return;
    this.core.commit((after) => {
      for (const id of outdated) this.merging.bringInStep(id, after);
    });
  }

  /** Records, before the request is sent, that the server may have these changes afterwards. */
  private markSent(changes: readonly PendingChange[]): Shipment[] {
    const unmarked = changes.filter((live) => nextRevision(live) === live && !live.sent);
    if (unmarked.length > 0) {
      this.core.commit(() => {
        for (const live of unmarked) {
          const attempted = live.operation === 'insert' ? { insertAttempted: true } : {};
          this.core.outbox.put({ ...live, ...attempted, sent: true });
        }
      });
    }
    return changes.map((live) => {
      const next = nextRevision(live);
      // A plan that was replaced since arrives off, and replaces none.
      const isReplaced = next !== live && next.switchedOff && live.data?.is_active === false;
      const change = isReplaced ? { ...next, data: { ...next.data, is_active: false } } : next;
      const attemptedBefore = change.insertAttempted === true;
      const key = isReplaced || change.deleteAfterInsert ? renewedKey(change) : change;
      return { change, mutationId: mutationIdFor(key), attemptedBefore };
    });
  }

  /** Clears those marks when the request cannot have arrived. */
  private unmark(before: readonly PendingChange[]): void {
    if (this.core.isDisposed()) return;
    const { outbox } = this.core;
    this.core.commit(() => {
      for (const change of before) {
        const live = change.sent ? undefined : outbox.get(change.id);
        const unsent = live && asIfNeverSent(live, change);
        if (unsent) outbox.put(unsent);
        else if (live) this.core.withdraw(live);
      }
    });
  }

  /** Null asks for smaller requests: one of several changes has made this one fail. */
  private async request(
    before: readonly PendingChange[],
    shipments: readonly Shipment[],
  ): Promise<BatchResponse | null> {
    const { account, server, table } = this.core;
    const epochs = shipments[0]?.change.healthConsentEpochs;
    try {
      return await account.withAuthRetry(`Push of ${table}`, () =>
        server.pushBatch(shipments.map(mutationOf), epochs),
      );
    } catch (error) {
      if (SPOILT_BY_ONE.has(statusOf(error))) {
        return shipments.length > 1 ? null : refusalOfOne(shipments, error);
      }
      const status = statusOf(error);
      const [only, ...others] = shipments;
      if (only && others.length === 0 && status !== null && status >= 500) {
        this.noteFault(only, error);
      }
      const refusal = status === null ? { code: 'network_error' } : { status };
      for (const { change } of shipments) trailFailure(this.core, change, 'queued', refusal);
      if (leftNoTrace(error)) this.unmark(before);
      throw error;
    }
  }

  private noteServerWorks(): void {
    for (const id of this.faulting.keys()) this.faulting.set(id, true);
  }

  /**
   * A change on which the server fails while it takes others counts as refused, so that the user
   * has to decide about it after a day. In an outage nothing else gets through, and none counts.
   */
  private noteFault(shipment: Shipment, error: unknown): void {
    const { id } = shipment.change;
    if (!this.faulting.has(id) && this.failedOnce !== id) {
      this.failedOnce = id;
      return;
    }
    const isItsOwn = this.faulting.get(id) === true;
    // Behind the others, which may only have met an outage.
    this.faulting.delete(id);
    this.faulting.set(id, false);
    if (!isItsOwn || this.core.isDisposed()) return;
    const verdicts = new BatchVerdicts(this.core.table, refusalOfOne([shipment], error));
    this.core.commit(() => this.settlement.settle(shipment, verdicts));
  }
}

/** A change that the server can't read, or fails on, is refused like any other and blocks nobody. */
const refusalOfOne = (shipments: readonly Shipment[], error: unknown): BatchResponse => ({
  failures: shipments.map(({ mutationId }) => ({
    id: mutationId,
    error: { code: `http_${statusOf(error)}`, message: failureText(error) },
  })),
});
