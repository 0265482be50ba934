import { randomUUID } from 'node:crypto';
import type {
  DayOverrideBulkSkipInput,
  DayOverrideBulkSkipResponse,
  DayOverrideResponse,
  DayOverrideUpsertInput,
} from '@shared/bridge/members/day-overrides';
import { MAX_VACATION_DAYS } from '@shared/contracts/day-overrides';
import { failureText } from '@shared/core/failure-text';
import { slices } from '@shared/core/slices';
import { dayCount, eachDay, isDayKey } from '@shared/days/civil-day';
import { siloOf } from '@shared/sdk/silo';
import type { RowFields } from '@shared/sdk/table-row';
import { logger } from '../../../logger';
import { heavyTurn } from '../../heavy-turn';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { sdkStorage } from '../../persistence/sdk-storage';
import { instantOf, isLater } from '../../persistence/store/instants';
import { captureIdentity } from '../../sdk/identity-guard';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { latestStamp } from '../../sdk/offline/change/stamps';
import { CLIENT_LOST } from '../../sdk/offline/server/failures';
import { serverNow } from '../../server-clock';
import type { DrainResult } from './day-overrides-queue';
import { announceDroppedOverride } from './dropped-override';
import { type DeliveryOutcome, OverrideDelivery } from './override-delivery';
import { changeOverrides, rowsOfDay, standingRow, storedStamp } from './override-mirror';
import { isPendingDayOverrideOp, type PendingDayOverrideOp as Op, sharesSlot } from './pending-op';

type Slot = RowFields<'day_overrides', 'id' | 'feature' | 'override_date' | 'client_contract_id'>;

const CONTRACT_REQUIRED = 'Select a client first — staff day overrides need a client contract';
const SESSION_CHANGED = 'Session changed';
/** The windows read the status. */
const KEPT_OTHER = 'API 409: The day has another exception';
/** As many are stored in one transaction; those of a whole year would keep the windows waiting. */
const WRITES_PER_TURN = 30;

const failure = (error: string): DayOverrideResponse => ({ success: false, error });

const namespace = () => siloOf(mainSdkService.getUserRoles()) ?? 'personal';

/**
 * Always after the version being edited, or a slow clock would make the edit look stale, and after
 * every other write of that day.
 */
function stamped(made: Omit<Op, 'timestamp'>, pending: readonly Op[]): Op {
  const op = { ...made, timestamp: '' };
  const ofThatDay = pending.filter((other) => other.id === op.id || sharesSlot(other, op));
  const seen = [storedStamp(op.id), ...ofThatDay.map(({ timestamp }) => timestamp)];
  return { ...op, timestamp: latestStamp(serverNow(), ...seen.map((at) => instantOf(at) + 1)) };
}

function upsertOf(input: DayOverrideUpsertInput, pending: readonly Op[]): Op {
  const { feature, override_date, client_contract_id = null } = input;
  const edited = sdkStorage.getRowById('day_overrides', input.id);
  const id = edited ? input.id : (standingRow(input)?.id ?? input.id);
  const upsert = {
    op: 'upsert',
    id,
    ns: namespace(),
    feature,
    override_date,
    client_contract_id,
    input: { ...input, id },
    priorRow: edited ?? sdkStorage.getRowById('day_overrides', id),
    retryCount: 0,
  } as const;
  return stamped(upsert, pending);
}

function responseFor(outcome: DeliveryOutcome, op: Op | undefined): DayOverrideResponse {
  switch (outcome.kind) {
    case 'success':
      // The server keeps one row a day: this one has taken the place of another.
      return op?.op === 'upsert' && outcome.id !== op.id
        ? { success: true, replacedOther: true }
        : { success: true };
    case 'replaced':
      return { success: true };
    case 'stale':
      return { success: true, superseded: true };
    case 'network':
      return { success: true, queued: true };
    case 'http':
      return failure(outcome.message);
    case 'signedOut':
      return failure(SESSION_CHANGED);
  }
}

/**
 * Writes the per-date exceptions to a client's plans. A write shows in the mirror at once, and its
 * caller learns what the server has made of it, or that it waits for a connection.
 */
export class DayOverridesService {
  readonly #delivery = new OverrideDelivery();

  async upsert(input: DayOverrideUpsertInput): Promise<DayOverrideResponse> {
    const error = this.#objection(input.client_contract_id);
    return error ? failure(error) : this.#write([upsertOf(input, this.getPending())]);
  }

  /** With the older ones of its contract and day, which would come into force again. */
  async delete(id: string): Promise<DayOverrideResponse> {
    if (!mainSdkService.getUserId()) return failure('Not authenticated');
    const prior = mirrorReader.get('day_overrides', id);
    const rows: readonly Slot[] = prior
      ? rowsOfDay(prior).filter((row) => row.client_contract_id === prior.client_contract_id)
      : [{ id }];
    const deletions: Op[] = [];
    for (const row of rows) {
      const { id, feature = null, override_date = null, client_contract_id = null } = row;
      const slot = { feature, override_date, client_contract_id };
      const priorRow = prior && { priorRow: { ...row } };
      const deletion = {
        op: 'delete',
        id,
        ns: namespace(),
        ...slot,
        ...priorRow,
        retryCount: 0,
      } as const;
      // Two writes of one day are told apart by their stamps.
      deletions.push(stamped(deletion, [...this.getPending(), ...deletions]));
    }
    return this.#write(deletions);
  }

  /** Vacation mode: one skip for each day and feature, all stored before the first is sent. */
  async bulkSkip(range: DayOverrideBulkSkipInput): Promise<DayOverrideBulkSkipResponse> {
    const { features, startDate, endDate, note, clientContractId } = range;
    const days = isDayKey(startDate) && isDayKey(endDate) ? dayCount(startDate, endDate) : 0;
    if (days < 1 || days > MAX_VACATION_DAYS) {
      const error = `A vacation must span 1 to ${MAX_VACATION_DAYS} days`;
      return { success: false, created: 0, errors: [error], error };
    }
    const skip = { mode: 'skip', note, client_contract_id: clientContractId } as const;
    const skips = eachDay(startDate, endDate).flatMap((override_date) =>
      features.map((feature) => ({ id: randomUUID(), feature, override_date, ...skip })),
    );
    const objection = this.#objection(clientContractId);
    const responses = objection ? skips.map(() => failure(objection)) : await this.#writeAll(skips);
    // Who is away would still be asked for a day that keeps another exception.
    const errors = skips
      .map((skip, index) => ({ ...skip, ...responses[index] }))
      .filter((each) => !each.success || (each.superseded && standingRow(each)?.mode !== 'skip'))
      .map(
        ({ override_date, feature, error = KEPT_OTHER }) => `${override_date}/${feature}: ${error}`,
      );
    return {
      success: errors.length === 0,
      created: responses.length - errors.length,
      errors,
      ...(responses.some(({ queued }) => queued) && { queued: true }),
      ...(responses.some(({ replacedOther }) => replacedOther) && { replacedOther: true }),
    };
  }

  getPending(): Op[] {
    return this.#delivery.queue.getPending();
  }

  pendingCount(): number {
    return this.#delivery.queue.pendingCount();
  }

  drainPendingOps(): Promise<DrainResult> {
    return this.#delivery.drain();
  }

  /** The mirror was downloaded again, so the kept writes are shown again. The caller drains. */
  adoptKeptOps(kept: readonly unknown[]): number {
    return changeOverrides((rows) => {
      const adopted = this.#delivery.queue.adoptKept(kept);
      for (const op of adopted) if (!isLater(storedStamp(op.id), op.timestamp)) rows.show(op);
      return adopted.length;
    });
  }

  /** `kept` was put aside for its author, and goes as well. */
  forgetContracts(isPurged: (contractId: string) => boolean, kept: readonly unknown[]): void {
    const isLost = ({ client_contract_id: id }: Op) => id !== null && isPurged(id);
    const lost = this.#delivery.queue.getPending().filter(isLost);
    this.#delivery.queue.discard(isLost);
    for (const op of [...lost, ...kept.filter(isPendingDayOverrideOp)])
      if (op.op === 'upsert') announceDroppedOverride(op, CLIENT_LOST);
  }

  clearForLogout(options?: { readonly keepPersisted?: boolean }): void {
    this.#delivery.queue.clearForLogout(options);
  }

  #objection(contractId: string | null | undefined): string | null {
    if (namespace() === 'staff' && !contractId) return CONTRACT_REQUIRED;
    return mainSdkService.getUserId() ? null : 'Not authenticated';
  }

  async #write(ops: readonly Op[]): Promise<DayOverrideResponse> {
    const refusal = this.#accept(ops);
    if (refusal) return refusal;
    const responses = await this.#send(ops);
    return responses.find(({ success }) => !success) ?? responses[0] ?? failure(SESSION_CHANGED);
  }

  /** Where some can't be stored, those before them are, and are sent all the same. */
  async #writeAll(inputs: readonly DayOverrideUpsertInput[]): Promise<DayOverrideResponse[]> {
    const identity = captureIdentity();
    const accepted: Op[] = [];
    let refusal: DayOverrideResponse | null = null;
    for (const slice of slices(inputs, WRITES_PER_TURN)) {
      await heavyTurn();
      if (!identity.isSame()) return inputs.map(() => failure(SESSION_CHANGED));
      const pending = this.getPending();
      const made = slice.map((input) => upsertOf(input, pending));
      refusal = this.#accept(made);
      if (refusal) break;
      accepted.push(...made);
    }
    const responses = await this.#send(accepted);
    return inputs.map((_, index) => responses[index] ?? refusal ?? failure(SESSION_CHANGED));
  }

  /** Shows and queues writes, all or none; returns why they can't be stored. */
  #accept(made: readonly Op[]): DayOverrideResponse | null {
    try {
      this.#delivery.accept(made);
      return null;
    } catch (error) {
      logger.error('[DayOverrides] Failed to store a write:', error);
      return failure(failureText(error));
    }
  }

  async #send(accepted: readonly Op[]): Promise<DayOverrideResponse[]> {
    return (await this.#delivery.sendAll(accepted)).map((outcome, index) =>
      responseFor(outcome, accepted[index]),
    );
  }
}

export const dayOverridesService = new DayOverridesService();
