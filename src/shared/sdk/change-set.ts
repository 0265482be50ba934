export type ServerRow = Readonly<Record<string, unknown>>;

/** Changes of one table. As an announcement, an empty one says: read the table again. */
export interface SyncChangeSet {
  readonly inserts: readonly ServerRow[];
  readonly updates: readonly ServerRow[];
  readonly deletes: readonly string[];
}

export const EMPTY_CHANGE_SET: SyncChangeSet = { inserts: [], updates: [], deletes: [] };
