import type { DayOverrideUpsertInput } from '@shared/bridge/members/day-overrides';
import { dateOnly } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import { withAdjustedTargets } from '@shared/training/workout-occurrence';
import { logger } from '../../../logger';
import { announceChanges } from '../../broadcast';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { type MirrorRow, sdkStorage } from '../../persistence/sdk-storage';
import { isLater } from '../../persistence/store/instants';
import { mainSdkService } from '../../sdk/main-sdk-service';
import type { PendingDayOverrideOp as Op } from './pending-op';

const TABLE = 'day_overrides';

/** Null when it isn't known whose day it is. Columns that the server added survive. */
function writtenRow(op: Op, input: DayOverrideUpsertInput): MirrorRow | null {
  const existing = mirrorReader.get(TABLE, op.id);
  const contractId = input.client_contract_id ?? existing?.client_contract_id ?? null;
  const contract = contractId ? mirrorReader.get('client_contracts', contractId) : null;
  const userId =
    op.ns === 'staff' ? (contract?.client_id ?? existing?.user_id) : mainSdkService.getUserId();
  if (!userId) return null;
  return {
    ...existing,
    id: op.id,
    user_id: userId,
    company_id:
      contract?.company_id ?? existing?.company_id ?? mainSdkService.getEffectiveTenantId(),
    client_contract_id: contractId,
    feature: input.feature,
    override_date: input.override_date,
    mode: input.mode,
    payload: withAdjustedTargets(input.payload, existing?.payload) ?? null,
    note: input.note ?? null,
    created_at: existing?.created_at ?? op.timestamp,
    updated_at: op.timestamp,
    deleted_at: null,
  };
}

export const storedStamp = (id: string) => sdkStorage.getRawRowById(TABLE, id)?.updated_at;

/** Whose days a contract's exceptions are: the client's, whatever contract an earlier one names. */
const ownerOf = (contractId: string | null | undefined) =>
  contractId
    ? (mirrorReader.get('client_contracts', contractId)?.client_id ?? null)
    : mainSdkService.getUserId();

/**
 * The row that the mirror shows for this day already. The server keeps one row for each day, so a
 * second one would vanish as soon as it is sent, and deleting it would delete the first.
 */
export const standingRow = (input: DayOverrideUpsertInput, besideId?: string) =>
  rowsOfDay({ ...input, user_id: ownerOf(input.client_contract_id) }).find(
    ({ id }) => id !== besideId,
  );

/** The exceptions of one day and feature, the latest first: a client's own may stand beside a contract's. */
export function rowsOfDay(row: Partial<TableRow<'day_overrides'>>) {
  const { user_id = null, feature = null, override_date } = row;
  const day = dateOnly(override_date) ?? 'none';
  const where = { user_id, feature, override_date: { gte: day, lt: `${day}~` } };
  return mirrorReader.rows('day_overrides', { where, orderBy: { updated_at: 'desc' } });
}

/** What one transaction does to the mirror's day overrides. */
export class OverrideRows {
  readonly #changed = new Set<string>();

  /** Null removes the row for good: a placeholder's tombstone would have nothing to match. */
  put(id: string, row: MirrorRow | null): void {
    if (row) sdkStorage.storeRows(TABLE, [row]);
    else sdkStorage.deleteRows(TABLE, [id], false);
    this.#changed.add(id);
  }

  /** Makes the mirror show a write. */
  show(op: Op): void {
    const { id, input, timestamp } = op;
    const live = sdkStorage.getRowById(TABLE, id);
    const row = input
      ? writtenRow(op, input)
      : live && { ...live, updated_at: timestamp, deleted_at: timestamp };
    if (row) this.put(id, row);
  }

  /** Rolls a write back. A pull couldn't heal the row, since the server's version never changed. */
  retract(op: Op): void {
    // A later edit or a pull has replaced the optimistic row, and wins.
    if (storedStamp(op.id) !== op.timestamp) return;
    if (op.priorRow !== undefined) this.put(op.id, op.priorRow);
    else if (op.op === 'upsert') {
      // Removing it could hide a row that the server has.
      logger.warn(
        `[DayOverrides] Rejected upsert ${op.id} has no server snapshot; local row left as is`,
      );
    }
  }

  /**
   * Shows what the server has stored for a write, possibly in a row that it already had for that
   * day, unless a pull has brought something newer. Returns the live row that the mirror then has.
   */
  adopt(op: Op, id: string, updatedAt: string, isOwnStamp: (stamp: unknown) => boolean) {
    const stamp = storedStamp(id);
    const isOvertaken = !isOwnStamp(stamp) && isLater(stamp, updatedAt);
    if (!isOvertaken) this.show({ ...op, id, timestamp: updatedAt });
    if (id !== op.id) this.put(op.id, null);
    return sdkStorage.getRowById(TABLE, id);
  }

  announce(): void {
    const ids = [...this.#changed];
    const inserts = ids.map((id) => sdkStorage.getRowById(TABLE, id)).filter((row) => row !== null);
    const live = new Set(inserts.map((row) => row.id));
    const deletes = ids.filter((id) => !live.has(id));
    if (ids.length === 0) return;
    announceChanges(TABLE, { inserts, updates: [], deletes, news: [] });
  }
}

/** Changes rows and queue in one transaction, and tells the windows once it is on disk. */
export function changeOverrides<T>(change: (rows: OverrideRows) => T): T {
  const rows = new OverrideRows();
  const result = sdkStorage.atomicWrite(() => change(rows));
  rows.announce();
  return result;
}
