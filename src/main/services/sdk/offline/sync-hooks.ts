/**
 * Where the sync engine hooks into the repositories, so that nothing here has to know it.
 */
export interface SyncHooks {
  /** Starts a full download of a table whose cursor was cleared. */
  reconcileTable?: (table: string) => void;
  /** Work that must follow a pull, such as the purges that pulled markers order. */
  afterPull?: (table: string) => void | Promise<void>;
  /** Figures that follow from other rows were written here and elsewhere, each from a part of them. */
  recompute?: (table: string, id: string) => void;
}

export const syncHooks: SyncHooks = {};
