/*
 * Reports how complete and how fresh the local mirror is, and starts the passes that fill it. It
 * also probes the server on behalf of the windows; the result of the last connectivity check is
 * remembered here, so that the first success after a failure can restore the connections. The sync
 * service does the actual work, and pending changes are counted separately.
 */
import type { SyncPassOutcome, SyncStatus } from '@shared/mirror/sync-status';
import { countPendingWork } from '../../../session/pending-work';
import { refusePage } from '../../foreign-page';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { recoverConnections } from '../../realtime/connection-recovery';
import { sdkAuthService } from '../../sdk/auth/sdk-auth-service';
import { API_BASE_URL } from '../../server-address';
import { sdkSyncService } from '../../sync/sdk-sync-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse } from '../failure';
import type { RequestTable } from '../request-table';

const PROBE_TIMEOUT_MS = 5_000;

/** Null when the server itself didn't respond. */
const probeLiveness = (): Promise<Response | null> =>
  fetch(`${API_BASE_URL}/health/liveness`, {
    method: 'HEAD',
    signal: AbortSignal.timeout(PROBE_TIMEOUT_MS),
  })
    .then(refusePage)
    .catch(() => null);

/**
 * Starts as true, so a first check that succeeds isn't taken for the end of an outage.
 */
let wasReachable = true;

/** The windows ask every few seconds while offline, so this notices the end of an outage first. */
async function isReachable(): Promise<boolean> {
  // No response gives null, and the comparison turns that into false, just like a response with a
  // bad status.
  const reachable = (await probeLiveness())?.ok === true;
  // With answers of yes, no, no, yes, only the fourth check sets this: the server is there now and
  // wasn't the last time.
  const isBack = reachable && !wasReachable;
  wasReachable = reachable;
  if (isBack) recoverConnections();
  return reachable;
}

/**
 * Uses the same probe but leaves wasReachable alone, so a health check neither starts nor ends an
 * outage.
 */
async function checkHealth(): Promise<void> {
  const response = await probeLiveness();
  // Refusing has to leave the function here, as the next line reads a property of the response.
  if (!response) refuse({ success: false, error: 'Server unreachable' });
  if (!response.ok) refuse({ success: false });
}

function syncStatus(): SyncStatus {
  const isAuthenticated = sdkAuthService.isAuthenticated();
  // Either is enough: a mirror that is whole counts as synced even when the service doesn't report
  // its initial sync as complete.
  const initialSyncComplete =
    sdkSyncService.isInitialSyncComplete() || sdkSyncService.isMirrorWhole();
  return {
    isInitialized: true,
    isAuthenticated,
    connectivity: isAuthenticated ? 'online' : 'idle',
    initialSyncComplete,
    missingTables: sdkSyncService.missingTables(),
    isSyncing: sdkSyncService.isSyncing(),
    mirrorEmpty: isAuthenticated && initialSyncComplete && sdkSyncService.isMirrorEmpty(),
    mirrorAsOf: sdkSyncService.mirrorAsOf(),
    recordsFetchedAt: mirrorReader.recordsFetchedAt(),
  };
}

/** Finished only once the user's own changes have arrived, too. */
async function syncNow(): Promise<SyncPassOutcome> {
  // The count has to follow the pass, or changes that the pass itself delivers would still be
  // included.
  const outcome = await sdkSyncService.runBackgroundSync();
  const { outbox = 0 } = countPendingWork().bySource;
  // A complete pass with two changes left in the outbox is reported as failed; with none left it
  // stays complete. Other outcomes are passed on as they are, whatever is still waiting.
  return outcome === 'complete' && outbox > 0 ? 'failed' : outcome;
}

/** The state of the mirror, and the ways to fill it. */
export class SyncIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getSyncStatus: { label: 'Failed to get sync status', open: true, run: syncStatus },
    checkConnectivity: { label: 'Failed to check connectivity', open: true, run: isReachable },
    healthCheck: { label: 'Health check failed', open: true, run: checkHealth },
    startInitialSync: { label: 'Initial sync failed', run: () => sdkSyncService.awaitMirror() },
    forceReinitSync: {
      label: 'Initial sync failed',
      run: () => {
        // The reset has to come first, so that the sync starts from cleared data.
        sdkSyncService.reset({ clearData: true });
        return sdkSyncService.performInitialSync(true);
      },
    },
    syncNow: { label: 'Sync failed', run: syncNow },
    rehydrateLocal: {
      label: 'Failed to re-read local data',
      // Awaited inside the object, as the answer must hold the counts themselves and not a
      // promise.
      run: async () => ({ counts: await sdkSyncService.rehydrateLocal() }),
    },
    getMutationQueueCount: { label: 'Failed to count pending work', run: countPendingWork },
  };
}
