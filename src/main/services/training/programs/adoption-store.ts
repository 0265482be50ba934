/** The local side of an adoption. Each function is one transaction. */

import type { ProgramAdoptionRecord } from '@shared/programs/program-adoption';
import { materializeProgramRows, PROGRAM_TABLES } from '@shared/programs/program-rows';
import type { ProgramInstance } from '@shared/programs/program-snapshot';
import { logger } from '../../../logger';
import { broadcast } from '../../broadcast';
import { sdkStorage } from '../../persistence/sdk-storage';
import { instantOf } from '../../persistence/store/instants';
import { PROGRAM_ADOPTIONS } from '../../persistence/store/queue-tables';
import { LocalTable } from '../../sdk/local-table';
import { mainSdkService } from '../../sdk/main-sdk-service';
import type { PendingChange } from '../../sdk/offline/change/pending-change';
import { latestStamp } from '../../sdk/offline/change/stamps';
import { belongsToProgram } from '../../sdk/offline/program-guards';
import { storedOutbox } from '../../sdk/offline/queues/stored-outbox';
import { sdkSyncService } from '../../sync/sdk-sync-service';

export const adoptionRecords = new LocalTable<ProgramAdoptionRecord>(PROGRAM_ADOPTIONS);

export function storeRecord(record: ProgramAdoptionRecord): void {
  adoptionRecords.put(record);
  broadcast('onProgramsChanged');
}

/** Stores the record with the rows of its program. `taken` says what to do about existing ones. */
export function storeWithRows(record: ProgramAdoptionRecord, taken: 'refuse' | 'keep'): void {
  const rows = materializeProgramRows(record.program);
  const written = sdkStorage.atomicWrite(() => {
    const tables = PROGRAM_TABLES.map((table) => {
      const missing = rows[table].filter(({ id }) => !sdkStorage.getRawRowById(table, id));
      if (taken === 'refuse' && missing.length < rows[table].length) {
        throw new Error('Programm enthält bereits verwendete IDs.');
      }
      sdkStorage.storeRows(table, missing);
      return { table, missing };
    });
    adoptionRecords.put(record);
    return tables;
  });
  for (const { table, missing } of written) sdkSyncService.announceRows(table, missing);
  broadcast('onProgramsChanged');
}

export const acknowledged = (
  record: Pick<ProgramAdoptionRecord, 'owner_id' | 'request' | 'fingerprint' | 'attempts'>,
  program: ProgramInstance,
): ProgramAdoptionRecord => ({
  ...record,
  id: program.id,
  program,
  status: 'acknowledged',
  error: null,
  error_code: null,
  error_status: null,
  retry_at: 0,
  updated_at: program.created_at,
});

function restamped(change: PendingChange, floorMs: number): PendingChange {
  const { table, id, data } = change;
  const timestamp = latestStamp(instantOf(change.timestamp), floorMs);
  const row = sdkStorage.getRawRowById(table, id);
  if (row) sdkStorage.storeRows(table, [{ ...row, updated_at: timestamp }]);
  const revision = (change.revision ?? 0) + 1;
  return {
    ...change,
    timestamp,
    revision,
    ...(data && { data: { ...data, updated_at: timestamp } }),
  };
}

/**
 * The server created the program's rows only now, so the edits made to them in the meantime look
 * older than the rows and would lose. They are moved past that moment, and then sent.
 */
export function acknowledge(record: ProgramAdoptionRecord, program: ProgramInstance): void {
  const floorMs = instantOf(program.created_at) + 1;
  const moved = sdkStorage.atomicWrite(() => {
    const tables = PROGRAM_TABLES.filter((table) =>
      storedOutbox.rewrite(
        table,
        (change) =>
          belongsToProgram(sdkStorage, record, table, change.id, change.data)
            ? restamped(change, floorMs)
            : change,
        program.created_at,
      ),
    );
    adoptionRecords.put(acknowledged(record, program));
    return tables;
  });
  for (const table of moved) reloadQueue(table, 'acknowledgement');
  broadcast('onProgramsChanged');
}

function reloadQueue(table: string, after: 'acknowledgement' | 'discarding'): void {
  try {
    const repository = mainSdkService.getOfflineRepo(table);
    repository.loadPendingChanges();
    void repository.trySyncPending();
  } catch (error) {
    logger.error(`[Programs] Reload after ${after} failed:`, error);
  }
}

/** Removes an adoption that the server has refused, with its rows and the edits made to them. */
export function discard(record: ProgramAdoptionRecord): void {
  const rows = materializeProgramRows(record.program);
  const now = new Date().toISOString();
  const removed = sdkStorage.atomicWrite(() => {
    // Children first: what was added to the program is known by its parents.
    const tables = PROGRAM_TABLES.toReversed().map((table) => {
      const ids = new Set(rows[table].map(({ id }) => id));
      const dropOwn = (change: PendingChange) => {
        if (!belongsToProgram(sdkStorage, record, table, change.id, change.data)) return change;
        ids.add(change.id);
        return null;
      };
      storedOutbox.rewrite(table, dropOwn, now);
      sdkStorage.deleteRows(table, [...ids], false);
      return { table, ids };
    });
    adoptionRecords.remove(record.id);
    return tables;
  });
  for (const { table, ids } of removed) {
    reloadQueue(table, 'discarding');
    sdkSyncService.announceRows(
      table,
      [...ids].map((id) => ({ id, deleted_at: now })),
    );
    // Brings back what had been moved here from another plan.
    void sdkSyncService.rewindAndResyncTable(table);
  }
  broadcast('onProgramsChanged');
}
