import type { RevertEntry } from '@shared/bridge/members/unexposed';
import { logger } from '../../logger';
import { localPersistence } from './local-persistence';

const MAX_REVERT_LOG = 50;

/** Newest first. It holds whole rows, so it ends with the account. */
let revertLog: RevertEntry[] = [];

export function recordForUndo(entry: RevertEntry): void {
  revertLog = [{ ...entry, timestamp: Date.now() }, ...revertLog].slice(0, MAX_REVERT_LOG);
}

/** Reverts the newest entry, which leaves the log even when that fails. */
export function undoLatest(): RevertEntry {
  const entry = revertLog.shift();
  if (!entry) throw new Error('Nothing to undo');
  const { table, entityId, beforeState, label } = entry;
  const repository = localPersistence.getRepository(table);
  if (!repository) throw new Error(`Unknown table: ${table}`);
  if (beforeState === null) repository.delete(entityId);
  else if (beforeState.id) repository.update(entityId, beforeState);
  logger.info('[mutations:undo] Reverted:', label);
  return entry;
}

export function clearRevertLog(): void {
  revertLog = [];
}
