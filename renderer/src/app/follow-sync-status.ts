import type { Release } from '@shared/core/release';
import type { SyncStatus } from '@shared/mirror/sync-status';
import { ipc } from '@/lib/ipc';
import { useSyncStore } from '@/stores/sync-store';

export const showSyncStatus = ({
  initialSyncComplete,
  missingTables,
  isSyncing,
  mirrorAsOf,
  recordsFetchedAt,
}: SyncStatus): void =>
  useSyncStore.getState().setSyncState({
    // The first pass may have missed some, which a later one brings.
    initialSyncComplete: initialSyncComplete && missingTables.length === 0,
    missingTables,
    isSyncing,
    mirrorAsOf,
    recordsFetchedAt,
  });

/** Keeps what the page says of synchronisation true for as long as it is open. */
export const followSyncStatus = (): Release =>
  ipc.sync.onStatusChanged(async () => {
    // Asked for instead of sent along: answers come in the order of the questions, so that the
    // last one is the latest, also beside those that the start of the page asks for.
    const answer = await ipc.sync.getStatus();
    if (answer.success && answer.data) showSyncStatus(answer.data);
  });
