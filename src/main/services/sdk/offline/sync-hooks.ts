/**
 * Where the sync engine hooks into the repositories, so that nothing here has to know it.
 */
export interface SyncHooks {
  /** Starts a full download of a table whose cursor was cleared. */
  reconcileTable?: (table: string) => void;
  /** Work that must follow a pull, such as the purges that pulled markers order. */
  afterPull?: (table: string) => void | Promise<void>;
}

export const syncHooks: SyncHooks = {};

export function setReconcileTable(hook: SyncHooks['reconcileTable']): void {
  syncHooks.reconcileTable = hook;
}

export function setAfterPull(hook: SyncHooks['afterPull']): void {
  syncHooks.afterPull = hook;
}
