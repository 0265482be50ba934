import { create } from 'zustand';

export interface SyncView {
  /** The last verdict on whether the server can be reached. */
  readonly isOnline: boolean;
  readonly initialSyncComplete: boolean;
  /** Changes that the server has not received yet. */
  readonly pendingCount: number;
  readonly isSyncing: boolean;
}

export interface SyncState extends SyncView {
  setOnline(isOnline: boolean): void;
  setInitialSyncComplete(initialSyncComplete: boolean): void;
  setPendingCount(pendingCount: number): void;
  setSyncing(isSyncing: boolean): void;
  setSyncState(state: Partial<SyncView>): void;
}

/** The page's view of synchronisation; the main process knows the truth. */
export const useSyncStore = create<SyncState>((set) => ({
  isOnline: true,
  initialSyncComplete: false,
  pendingCount: 0,
  isSyncing: false,
  setOnline: (isOnline) => set({ isOnline }),
  setInitialSyncComplete: (initialSyncComplete) => set({ initialSyncComplete }),
  setPendingCount: (pendingCount) => set({ pendingCount }),
  setSyncing: (isSyncing) => set({ isSyncing }),
  setSyncState: (state) => set(state),
}));
