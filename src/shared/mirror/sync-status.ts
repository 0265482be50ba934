/** What a window asks when it boots: is there a session, and is there anything to show? */
export interface SyncStatus {
  readonly isInitialized: boolean;
  readonly isAuthenticated: boolean;
  readonly connectivity: 'online' | 'idle';
  readonly initialSyncComplete: boolean;
  /** Tables that the first synchronisation has still to bring. */
  readonly missingTables: readonly string[];
  /** A pass over the tables is running, the first or a later one. */
  readonly isSyncing: boolean;
  readonly mirrorEmpty: boolean;
  /** When all tables were last compared with the server. */
  readonly mirrorAsOf: string | null;
  /** When the server was last asked for all that clients have recorded. */
  readonly recordsFetchedAt: string | null;
}

/** One step of a table in a sync pass, sent as `sync:progress`. */
export interface SyncProgress {
  readonly table: string;
  readonly status: 'pulling' | 'done' | 'failed';
  readonly done: number;
  readonly total: number;
}

/** `skipped`: another pass was running, or the account changed meanwhile. */
export type SyncPassOutcome = 'complete' | 'failed' | 'skipped';
