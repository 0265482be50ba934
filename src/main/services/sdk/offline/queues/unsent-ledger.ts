import { isRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { logger } from '../../../../logger';
import { broadcast } from '../../../broadcast';
import {
  type MirrorRow,
  type SdkStorageService,
  sdkStorage,
} from '../../../persistence/sdk-storage';
import { UNSENT_CHANGES } from '../../../persistence/store/queue-tables';
import {
  type ChangeOperation,
  type PendingChange,
  type Verdict,
  waitingFields,
} from '../change/pending-change';
import { ROW_MISSING } from '../server/failures';

/** How long a change may keep failing before the user has to decide about it. */
const UNSENT_AFTER_MS = DAY_MS;

/** Fields that every write carries; nobody edits them, so nobody loses them. */
export const CONFLICT_META_FIELDS: ReadonlySet<string> = new Set([
  'id',
  'created_at',
  'updated_at',
  'deleted_at',
  'created_by',
  'company_id',
  'sync_version',
]);

/** A change that left the outbox without reaching the server and waits for the user. */
export interface UnsentEntry {
  readonly id: string;
  readonly table: string;
  readonly row_id: string;
  readonly operation: ChangeOperation;
  readonly change: PendingChange;
  readonly reason_code: string;
  readonly reason_message: string;
  readonly first_failed_at: string;
  readonly parked_at: string;
  readonly attempts: number;
  readonly updated_at: string;
  readonly deleted_at: null;
  readonly permission_reason?: string;
  /** Set when another device's newer version won. */
  readonly kind?: 'conflict';
  readonly conflict_fields?: readonly string[];
  readonly server_updated_at?: string | null;
  /** The whole row, where the change alone would not be enough to create it anew. */
  readonly row?: MirrorRow;
}

const unsentKey = (table: string, rowId: string): string => `${table}::${rowId}`;

export const isConflictEntry = (entry: UnsentEntry): boolean => entry.kind === 'conflict';

/** A workout template that the server no longer has. */
export const isMissingTemplateEntry = (entry: UnsentEntry): boolean =>
  entry.table === 'workout_templates' && entry.reason_code === ROW_MISSING;

export function retryWindowElapsed(change: PendingChange, nowMs: number): boolean {
  const since = Date.parse(change.firstFailedAt ?? '');
  return !Number.isNaN(since) && nowMs - since >= UNSENT_AFTER_MS;
}

export function parkedEntry(
  change: PendingChange,
  verdict: Verdict | undefined,
  parkedAt: string,
): UnsentEntry {
  return {
    id: unsentKey(change.table, change.id),
    table: change.table,
    row_id: change.id,
    operation: change.operation,
    change,
    reason_code: change.lastError?.code || 'unknown',
    reason_message: change.lastError?.message ?? '',
    first_failed_at: change.firstFailedAt ?? parkedAt,
    parked_at: parkedAt,
    attempts: change.retryCount + (change.fkWaitCount ?? 0),
    updated_at: parkedAt,
    deleted_at: null,
    ...(verdict?.permission_reason && { permission_reason: verdict.permission_reason }),
  };
}

/** Not whether a row is on that was lost as a new one: it may have been switched since. */
export const conflictFieldsOf = (change: PendingChange): string[] =>
  Object.keys(waitingFields(change)).filter(
    (field) =>
      !CONFLICT_META_FIELDS.has(field) && !(change.operation === 'insert' && field === 'is_active'),
  );

export function conflictEntry(
  change: PendingChange,
  verdict: Verdict,
  parkedAt: string,
): UnsentEntry {
  return {
    ...parkedEntry(change, undefined, parkedAt),
    reason_code: verdict.code,
    reason_message: verdict.message,
    first_failed_at: parkedAt,
    attempts: 1,
    kind: 'conflict',
    conflict_fields: conflictFieldsOf(change),
    server_updated_at: verdict.server_updated_at ?? null,
  };
}

export const isUnsentEntry = (row: MirrorRow | null): row is MirrorRow & UnsentEntry =>
  row !== null &&
  typeof row.id === 'string' &&
  typeof row.table === 'string' &&
  typeof row.row_id === 'string' &&
  isRecord(row.change);

/** The table of parked changes. It survives restarts, and reads of it never fail. */
export class UnsentLedger {
  constructor(private readonly store: SdkStorageService) {}

  put(entry: UnsentEntry): void {
    this.store.storeRows(UNSENT_CHANGES, [{ ...entry }]);
  }

  get(table: string, rowId: string): UnsentEntry | null {
    return this.getByKey(unsentKey(table, rowId));
  }

  getByKey(key: string): UnsentEntry | null {
    try {
      const row = this.store.getRowById(UNSENT_CHANGES, key);
      return isUnsentEntry(row) ? row : null;
    } catch {
      return null;
    }
  }

  /** For transactions: a removal that fails has to stop what depends on it. */
  take(table: string, rowId: string): void {
    this.store.deleteRows(UNSENT_CHANGES, [unsentKey(table, rowId)], false);
  }

  remove(table: string, rowId: string): void {
    try {
      this.take(table, rowId);
    } catch (error) {
      logger.error('[UnsentChanges] Failed to remove ledger entry:', error);
    }
  }

  /** Oldest first. */
  list(table?: string): UnsentEntry[] {
    try {
      return this.store
        .getRows(UNSENT_CHANGES, false, true)
        .filter(isUnsentEntry)
        .filter((entry) => table === undefined || entry.table === table)
        .sort((a, b) => (a.parked_at < b.parked_at ? -1 : Number(a.parked_at > b.parked_at)));
    } catch {
      return [];
    }
  }
}

export const unsentLedger = new UnsentLedger(sdkStorage);

/** Makes the windows reload the list of parked changes. */
export const notifyUnsentChanged = (): void => broadcast('onSyncUnsentChanged');
