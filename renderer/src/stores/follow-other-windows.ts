interface PersistedStore {
  setState(changes: object): void;
  readonly persist: {
    getOptions(): { name?: string };
    rehydrate(): unknown;
    onFinishHydration(listener: () => void): unknown;
  };
}

/**
 * A popped-out window writes to the same storage: without this, each would overwrite the other. What
 * was read is not written back, since the other window may have stored its next change meanwhile.
 */
export function followOtherWindows({ persist }: PersistedStore): void {
  window.addEventListener('storage', ({ key }) => {
    if (key === persist.getOptions().name) void persist.rehydrate();
  });
}

/**
 * For a store whose `merge` joins the changes of both windows. What was joined is stored, which does
 * nothing where that is what the other window wrote.
 */
export function joinOtherWindows(store: PersistedStore): void {
  followOtherWindows(store);
  store.persist.onFinishHydration(() => store.setState({}));
}
