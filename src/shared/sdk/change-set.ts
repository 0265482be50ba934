export type ServerRow = Readonly<Record<string, unknown>>;

/** Changes of one table. As an announcement, an empty one means: refetch the table. */
export interface SyncChangeSet {
  readonly inserts: readonly ServerRow[];
  readonly updates: readonly ServerRow[];
  readonly deletes: readonly string[];
  /**
   * Which of the rows somebody else has just made or finished, by id, so that the user hears of them.
   * Left out: all of them.
   */
  readonly news?: readonly string[];
  /** Set if only what sensors recorded has changed, which few screens show. */
  readonly sensorsOnly?: true;
}

export const EMPTY_CHANGE_SET: SyncChangeSet = { inserts: [], updates: [], deletes: [] };

/** Tables whose rows are too many or too large for the windows: they are told to refetch. */
export const ROWLESS_SYNC_TABLES: ReadonlySet<string> = new Set([
  'audit_log',
  'client_analytics',
  'workout_session_sets',
  'workout_session_exercises',
]);

export function rendererSyncPayload(table: string, changes: SyncChangeSet): SyncChangeSet {
  return ROWLESS_SYNC_TABLES.has(table) ? EMPTY_CHANGE_SET : changes;
}
