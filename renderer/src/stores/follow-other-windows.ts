interface PersistedStore {
  readonly persist: { getOptions(): { name?: string }; rehydrate(): unknown };
}

/** A popped-out window writes to the same storage: without this, each would overwrite the other. */
export function followOtherWindows({ persist }: PersistedStore): void {
  window.addEventListener('storage', ({ key }) => {
    if (key === persist.getOptions().name) void persist.rehydrate();
  });
}
