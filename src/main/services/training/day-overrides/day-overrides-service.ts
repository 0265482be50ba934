import { randomUUID } from 'node:crypto';
import { setImmediate as nextLoopTurn } from 'node:timers/promises';
import type {
  DayOverrideBulkSkipInput,
  DayOverrideBulkSkipResponse,
  DayOverrideResponse,
  DayOverrideUpsertInput,
} from '@shared/bridge/members/day-overrides';
import { failureText } from '@shared/core/failure-text';
import { dayCount, eachDay, isDayKey } from '@shared/days/civil-day';
import { siloOf } from '@shared/sdk/silo';
import { MAX_VACATION_DAYS } from '@shared/training/day-overrides';
import { logger } from '../../../logger';
import { broadcast } from '../../broadcast';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { sdkStorage } from '../../persistence/sdk-storage';
import { captureIdentity } from '../../sdk/identity-guard';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { stampAfter } from '../../sdk/offline/stamps';
import { sdkSyncService } from '../../sync/sdk-sync-service';
import { isOwnMirror } from '../own-mirror';
import { DayOverridesQueue, type DrainResult, type ReplayOutcome } from './day-overrides-queue';
import { adoptCommitted, retractWrite, showWrite } from './override-mirror';
import { isLaterEdit, isSameWrite, type PendingDayOverrideOp as Op, rebased } from './pending-op';
import { type PushOutcome, pushOverride } from './push-override';

const CONTRACT_REQUIRED = 'Select a client first — staff day overrides need a client contract';
const SESSION_CHANGED = 'Session changed';

const failure = (error: string): DayOverrideResponse => ({ success: false, error });

const namespace = () => siloOf(mainSdkService.getUserRoles()) ?? 'personal';

/** Always after the version being edited, or a slow clock would make the edit look stale. */
const stampFor = (id: string) =>
  stampAfter(new Date().toISOString(), sdkStorage.getRawRowById('day_overrides', id)?.updated_at);

/** A write whose outcome has not been dealt with yet. */
interface RunningWrite {
  op: Op;
  readonly ended: Promise<void>;
}

/** Replaces the server once a write has shown that it can't be reached. */
async function unreachable(): Promise<PushOutcome> {
  await nextLoopTurn();
  return { kind: 'network', message: 'The server is unreachable' };
}

/**
 * Writes the per-date exceptions to a client's plans. A write shows in the mirror at once and goes
 * straight to the server; only one that meets no network is queued.
 */
export class DayOverridesService {
  readonly #queue = new DayOverridesQueue({
    store: sdkStorage,
    isReady: isOwnMirror,
    replay: (op) => this.#replay(op),
    onTerminalFailure: (op, reason) => this.#reject(op, reason),
    onDisplaced: (op) => this.#undo(op),
  });
  readonly #running = new Set<RunningWrite>();

  upsert(input: DayOverrideUpsertInput): Promise<DayOverrideResponse> {
    return this.#upsert(input, pushOverride);
  }

  async delete(id: string): Promise<DayOverrideResponse> {
    if (!mainSdkService.getUserId()) return failure('Not authenticated');
    const prior = mirrorReader.get('day_overrides', id);
    const op: Op = {
      op: 'delete',
      id,
      ns: namespace(),
      feature: prior?.feature ?? null,
      override_date: prior?.override_date ?? null,
      client_contract_id: prior?.client_contract_id ?? null,
      ...(prior && { priorRow: { ...prior } }),
      timestamp: stampFor(id),
      retryCount: 0,
    };
    return this.#write(op, pushOverride);
  }

  /** Vacation mode: one skip for each day and feature, one after the other. */
  async bulkSkip(range: DayOverrideBulkSkipInput): Promise<DayOverrideBulkSkipResponse> {
    const { features, startDate, endDate, note, clientContractId } = range;
    const days = isDayKey(startDate) && isDayKey(endDate) ? dayCount(startDate, endDate) : 0;
    if (days < 1 || days > MAX_VACATION_DAYS) {
      const error = `A vacation must span 1 to ${MAX_VACATION_DAYS} days`;
      return { success: false, created: 0, errors: [error], error };
    }
    const identity = captureIdentity();
    const skip = { mode: 'skip', note, client_contract_id: clientContractId } as const;
    const errors: string[] = [];
    let created = 0;
    let queued = false;
    for (const override_date of eachDay(startDate, endDate)) {
      for (const feature of features) {
        const input = { id: randomUUID(), feature, override_date, ...skip };
        // Without this, a connection that swallows requests would cost a time-out for every day.
        const push: typeof pushOverride = queued ? unreachable : pushOverride;
        const result = identity.isSame()
          ? await this.#upsert(input, push)
          : failure(SESSION_CHANGED);
        if (result.success) created += 1;
        else errors.push(`${override_date}/${feature}: ${result.error}`);
        queued ||= result.queued === true;
      }
    }
    return { success: errors.length === 0, created, errors, ...(queued && { queued }) };
  }

  getPending(): Op[] {
    return this.#queue.getPending();
  }

  pendingCount(): number {
    return this.#queue.pendingCount();
  }

  drainPendingOps(): Promise<DrainResult> {
    return this.#queue.flush();
  }

  /** The mirror was downloaded again, so the kept writes are shown again. The caller drains. */
  adoptKeptOps(kept: readonly unknown[]): number {
    const adopted = this.#queue.adoptKept(kept);
    for (const op of adopted) showWrite(op);
    return adopted.length;
  }

  forgetContracts(isPurged: (contractId: string) => boolean): void {
    this.#queue.discard(({ client_contract_id: id }) => id !== null && isPurged(id));
  }

  clearForLogout(options?: { readonly keepPersisted?: boolean }): void {
    this.#queue.clearForLogout(options);
  }

  async #upsert(input: DayOverrideUpsertInput, push: typeof pushOverride) {
    const { id, feature, override_date, client_contract_id = null } = input;
    const ns = namespace();
    if (ns === 'staff' && !client_contract_id) return failure(CONTRACT_REQUIRED);
    if (!mainSdkService.getUserId()) return failure('Not authenticated');
    const op: Op = {
      op: 'upsert',
      id,
      ns,
      feature,
      override_date,
      client_contract_id,
      input,
      priorRow: sdkStorage.getRowById('day_overrides', id),
      timestamp: stampFor(id),
      retryCount: 0,
    };
    return this.#write(op, push);
  }

  #write(made: Op, push: typeof pushOverride): Promise<DayOverrideResponse> {
    const identity = captureIdentity();
    showWrite(made);
    return this.#inTurn(made, async (write) => {
      if (!identity.isSame()) return failure(SESSION_CHANGED);
      const outcome = await push(made);
      if (!identity.isSame()) return failure(SESSION_CHANGED);
      const { op } = write;
      switch (outcome.kind) {
        case 'success':
          this.#adopt(op, outcome);
          void this.#catchUpAfter(op);
          return { success: true };
        case 'stale':
          this.#supersede(op);
          return { success: true, superseded: true };
        case 'http':
          this.#undo(op);
          return failure(outcome.message);
        case 'network':
          return this.#enqueue(op);
      }
    });
  }

  /**
   * The server orders the edits of a row by their stamps. But a delete that arrived before the
   * row's creation would find nothing to delete, and the row would come back.
   */
  async #inTurn<T>(op: Op, send: (write: RunningWrite) => Promise<T>): Promise<T> {
    const earlier = [...this.#running].filter(
      (write) => write.op.id === op.id && [write.op.op, op.op].includes('delete'),
    );
    let end = () => {};
    const ended = new Promise<void>((resolve) => {
      end = resolve;
    });
    const write = { op, ended };
    this.#running.add(write);
    try {
      await Promise.all(earlier.map((other) => other.ended));
      return await send(write);
    } finally {
      this.#running.delete(write);
      end();
    }
  }

  /** The server can be reached again. The committed write doesn't depend on how this ends. */
  async #catchUpAfter(committed: Op): Promise<void> {
    try {
      this.#queue.discardSuperseded(committed);
      await this.#queue.drain();
    } catch (error) {
      logger.warn('[DayOverrides] Drain after a direct write failed:', error);
    }
  }

  #enqueue(op: Op): DayOverrideResponse {
    try {
      this.#queue.enqueue(op);
      return { success: true, queued: true };
    } catch (error) {
      logger.error('[DayOverridesQueue] Failed to persist pending ops:', error);
      this.#undo(op);
      return failure(failureText(error));
    }
  }

  #adopt(op: Op, { id, updatedAt }: { readonly id: string; readonly updatedAt: string }): void {
    const unsent = [...Array.from(this.#running, ({ op }) => op), ...this.#queue.getPending()];
    const isLatest = !unsent.some((other) => isLaterEdit(other, op));
    adoptCommitted(op, id, updatedAt, isLatest);
    if (id === op.id) return;
    // The server has that day in another row, and an older write of that row must not follow.
    this.#rebaseLaterEdits({ ...op, priorRow: null });
    this.#queue.discard((older) => isLaterEdit({ ...op, id }, older));
  }

  #undo(op: Op): void {
    retractWrite(op);
    this.#rebaseLaterEdits(op);
  }

  /** An edit that is rolled back must not restore the optimistic row of one that ended before it. */
  #rebaseLaterEdits(ended: Op): void {
    for (const write of this.#running) write.op = rebased(write.op, ended);
    this.#queue.rebase(ended);
  }

  /** Nothing was rejected, so there is no dead letter: the newer edit is pulled instead. */
  #supersede(op: Op): void {
    this.#undo(op);
    sdkSyncService.requestCanonicalResync('day_overrides');
  }

  async #replay(op: Op): Promise<ReplayOutcome> {
    if (op.op === 'upsert' && !op.input) {
      return { kind: 'drop', reason: 'malformed pending op (missing input)' };
    }
    const identity = captureIdentity();
    return this.#inTurn(op, async () => {
      // The write that it waited for has made it obsolete.
      if (!this.getPending().some((queued) => isSameWrite(queued, op))) return { kind: 'success' };
      const outcome = await pushOverride(op);
      if (!identity.isSame()) return { kind: 'retry', reason: SESSION_CHANGED };
      switch (outcome.kind) {
        case 'success':
          this.#adopt(op, outcome);
          return { kind: 'success' };
        case 'stale':
          this.#supersede(op);
          return { kind: 'success' };
        case 'http':
          return outcome.isFinal
            ? { kind: 'drop', reason: outcome.message }
            : { kind: 'retry', reason: outcome.message, retryAfterMs: outcome.retryAfterMs };
        case 'network':
          return { kind: 'retry', reason: outcome.message };
      }
    });
  }

  #reject(op: Op, reason: string): void {
    this.#undo(op);
    const upsert = op.priorRow ? 'update' : 'insert';
    broadcast('onSyncDeadLetter', {
      table: 'day_overrides',
      id: op.id,
      operation: op.op === 'delete' ? 'delete' : upsert,
      code: 'rejected',
      permissionReason: null,
      message: reason,
    });
  }
}

export const dayOverridesService = new DayOverridesService();
