import type { Release } from '@shared/core/release';
import type { SyncStatus } from '@shared/mirror/sync-status';
import { create } from 'zustand';

export interface SyncView
  extends Pick<
    SyncStatus,
    'initialSyncComplete' | 'missingTables' | 'isSyncing' | 'mirrorAsOf' | 'recordsFetchedAt'
  > {
  /** The last verdict on whether the server can be reached. */
  readonly isOnline: boolean;
  /** Changes that the server has not received yet. */
  readonly pendingCount: number;
  /** Those among them that only the user can get any further. */
  readonly unsentCount: number;
}

export interface SyncState extends SyncView {
  setOnline(isOnline: boolean): void;
  setInitialSyncComplete(initialSyncComplete: boolean): void;
  setPendingCount(pendingCount: number, unsentCount?: number): void;
  setSyncing(isSyncing: boolean): void;
  setSyncState(state: Partial<SyncView>): void;
}

/** The page's view of synchronisation; the main process knows the truth. */
export const useSyncStore = create<SyncState>((set) => ({
  isOnline: true,
  initialSyncComplete: false,
  missingTables: [],
  pendingCount: 0,
  unsentCount: 0,
  isSyncing: false,
  mirrorAsOf: null,
  recordsFetchedAt: null,
  setOnline: (isOnline) => set({ isOnline }),
  setInitialSyncComplete: (initialSyncComplete) => set({ initialSyncComplete }),
  setPendingCount: (pendingCount, unsentCount = 0) => set({ pendingCount, unsentCount }),
  setSyncing: (isSyncing) => set({ isSyncing }),
  setSyncState: (state) => set(state),
}));

/** Whether the first synchronisation is complete. */
export const useIsMirrorWhole = (): boolean => useSyncStore((sync) => sync.initialSyncComplete);

/** Calls the listener each time that the server can be reached again. */
export const onServerBack = (listener: () => unknown): Release =>
  useSyncStore.subscribe((now, before) => {
    if (now.isOnline && !before.isOnline) listener();
  });
