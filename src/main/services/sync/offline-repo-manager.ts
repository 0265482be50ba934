import { slices } from '@shared/core/slices';
import { PermissionChecker } from '@shared/sdk/permission-checker';
import { tableConfigs } from '@shared/sdk/schema/tables';
import { logger } from '../../logger';
import { sdkStorage } from '../persistence/sdk-storage';
import { captureIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';
import { syncBackoff } from '../sdk/offline/server/backoff';
import { isAuthFailure, logFailure } from '../sdk/offline/server/failures';

const CONCURRENCY = 6;

export interface PassResult {
  readonly synced: readonly string[];
  /** Also the tables that are backing off, without a failure of their own. */
  readonly failed: readonly string[];
}

/**
 * A table is skipped only while the server's last change is certainly older than our cursor, or
 * while it lists the table as one without rows and has never sent us any.
 */
export function needsPull(
  cursor: string | undefined,
  lastModified: string | null | undefined,
): boolean {
  if (lastModified === null && cursor?.endsWith('|0')) return false;
  if (!cursor || cursor.endsWith('|0') || !lastModified) return true;
  const pulledUpTo = Date.parse(cursor.split('|', 1)[0] ?? '');
  const changedAt = Date.parse(lastModified);
  return !(changedAt < pulledUpTo);
}

/** The tables that the signed-in roles may read and that are mirrored whole. */
export function viewableTables(): string[] {
  if (!mainSdkService.isInitialized()) return [];
  const roles = mainSdkService.getUserRoles();
  return tableConfigs
    .filter(({ fullMirror }) => fullMirror)
    .map(({ table }) => table)
    .filter((table) => PermissionChecker.hasPermissionMultiRole(table, roles, 'view'));
}

/** The pull half of a background pass. */
export class OfflineRepoManager {
  private static instance: OfflineRepoManager | null = null;

  static getInstance(): OfflineRepoManager {
    OfflineRepoManager.instance ??= new OfflineRepoManager();
    return OfflineRepoManager.instance;
  }

  /** Fails when the server no longer accepts the session, which every table would find out alone. */
  async syncAllCommonTables(
    onFailure: (table: string, error: unknown) => void = () => {},
  ): Promise<PassResult> {
    const identity = captureIdentity();
    const candidates = viewableTables();
    const metadata = await mainSdkService.fetchSyncMetadata().catch((error) => {
      if (isAuthFailure(error)) throw error;
      return null;
    });
    const cursors = sdkStorage.getAllSyncCursors();
    const stale = candidates.filter(
      (table) => !metadata || needsPull(cursors.get(table), metadata.get(table)),
    );
    logger.info(
      `[OfflineRepoManager] Background sync: ${stale.length}/${candidates.length} tables need sync`,
    );
    const synced: string[] = [];
    const failed: string[] = [];
    const backingOff = new Set<string>();
    await inGroups(
      stale,
      CONCURRENCY,
      async (table) => {
        if (!identity.isSame()) return;
        // Its sync then succeeds without asking the server.
        if (syncBackoff.retryInMs(table) > 0) backingOff.add(table);
        await mainSdkService.getOfflineRepo(table).sync();
      },
      (table, error) => {
        if (!identity.isSame()) return;
        if (error === null) {
          (backingOff.has(table) ? failed : synced).push(table);
          return;
        }
        logFailure(`[OfflineRepoManager] Failed to sync ${table}:`, error);
        onFailure(table, error);
        failed.push(table);
      },
    );
    return { synced, failed };
  }
}

/** Starts a group, waits until all of it has settled, then reports the outcomes in order. */
async function inGroups<T>(
  items: readonly T[],
  size: number,
  work: (item: T) => Promise<void>,
  settled: (item: T, error: unknown) => void,
): Promise<void> {
  for (const group of slices(items, size)) {
    const outcomes = await Promise.allSettled(group.map(work));
    outcomes.forEach((outcome, index) => {
      const item = group[index];
      if (item !== undefined) settled(item, outcome.status === 'rejected' ? outcome.reason : null);
    });
  }
}

export const offlineRepoManager = OfflineRepoManager.getInstance();
