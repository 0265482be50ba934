interface PersistedStore {
  readonly persist: {
    getOptions(): { name?: string };
    rehydrate(): unknown;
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
