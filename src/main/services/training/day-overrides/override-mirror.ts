/** The optimistic row of a day-override write. A failure here never fails the write. */

import type { DayOverrideUpsertInput } from '@shared/bridge/members/day-overrides';
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import { logger } from '../../../logger';
import { announceChanges } from '../../broadcast';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { type MirrorRow, sdkStorage } from '../../persistence/sdk-storage';
import { isLater } from '../../persistence/store/instants';
import { mainSdkService } from '../../sdk/main-sdk-service';
import type { PendingDayOverrideOp as Op } from './pending-op';

const TABLE = 'day_overrides';

/** Null removes the row for good: a placeholder's tombstone would have nothing to match. */
function put(id: string, row: MirrorRow | null): void {
  if (row) sdkStorage.storeRows(TABLE, [row]);
  else sdkStorage.deleteRows(TABLE, [id], false);
  const live = sdkStorage.getRowById(TABLE, id);
  const changes = live ? ({ inserts: [live], local: true } as const) : { deletes: [id] };
  announceChanges(TABLE, { ...EMPTY_CHANGE_SET, ...changes });
}

function logged(failure: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    logger.error(`[DayOverrides] ${failure}:`, error);
  }
}

/** Null when it isn't known whose day it is. Columns that the server added survive. */
function writtenRow(op: Op, input: DayOverrideUpsertInput, id: string): MirrorRow | null {
  const existing = mirrorReader.get(TABLE, id);
  const contractId = input.client_contract_id ?? existing?.client_contract_id ?? null;
  const contract = contractId ? mirrorReader.get('client_contracts', contractId) : null;
  const userId =
    op.ns === 'staff' ? (contract?.client_id ?? existing?.user_id) : mainSdkService.getUserId();
  if (!userId) return null;
  return {
    ...existing,
    id,
    user_id: userId,
    company_id:
      contract?.company_id ?? existing?.company_id ?? mainSdkService.getEffectiveTenantId(),
    client_contract_id: contractId,
    feature: input.feature,
    override_date: input.override_date,
    mode: input.mode,
    payload: input.payload ?? null,
    note: input.note ?? null,
    created_at: existing?.created_at ?? op.timestamp,
    updated_at: op.timestamp,
    deleted_at: null,
  };
}

const storedStamp = (id: string) => sdkStorage.getRawRowById(TABLE, id)?.updated_at;

/** Makes the mirror show a write, unless it already holds something newer. */
export function showWrite(op: Op): void {
  const { id, input, timestamp } = op;
  const failure = input ? 'mirror upsert locally' : 'soft-delete local mirror row';
  logged(`Failed to ${failure}`, () => {
    if (isLater(storedStamp(id), timestamp)) return;
    const live = sdkStorage.getRowById(TABLE, id);
    const row = input
      ? writtenRow(op, input, id)
      : live && { ...live, updated_at: timestamp, deleted_at: timestamp };
    if (row) put(id, row);
  });
}

/** Whether a pull has brought, meanwhile, the version that a write then replaced on the server. */
function isReplaced(id: string, updatedAt: string): boolean {
  const stored = sdkStorage.getRowById(TABLE, id);
  return stored !== null && !isLater(stored.updated_at, updatedAt);
}

/**
 * The server stored an upsert, possibly in a row that it already had for that day. `isLatest` says
 * that no later edit of the row is on its way.
 */
export function adoptCommitted(op: Op, id: string, updatedAt: string, isLatest: boolean): void {
  logged('Failed to adopt the committed row', () => {
    if (!op.input) return;
    const isOvertaken = isLater(storedStamp(op.id), op.timestamp);
    if (isOvertaken && !(isLatest && isReplaced(op.id, updatedAt))) return;
    const row = writtenRow(op, op.input, id);
    if (id !== op.id) {
      put(op.id, null);
      if (isLater(storedStamp(id), updatedAt)) return;
    }
    if (row) put(id, { ...row, updated_at: updatedAt });
  });
}

/** Rolls a write back. A pull couldn't heal the row, since the server's version never changed. */
export function retractWrite(op: Op): void {
  logged('Failed to restore local mirror row', () => {
    // A later edit or a pull has replaced the optimistic row, and wins.
    if (storedStamp(op.id) !== op.timestamp) return;
    if (op.priorRow !== undefined) put(op.id, op.priorRow);
    else if (op.op === 'upsert') {
      // Removing it could hide a row that the server has.
      logger.warn(
        `[DayOverrides] Rejected upsert ${op.id} has no server snapshot; local row left as is`,
      );
    }
  });
}
