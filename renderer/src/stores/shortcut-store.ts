/*
 * Keeps a stack of entries for each key combination, so that several bindings can share one and
 * the newest enabled entry counts. Every change copies the map and sets it anew, which lets
 * subscribers notice it.
 */
import { create } from 'zustand';

export interface ShortcutEntry {
  /** In its normalised form. */
  readonly combo: string;
  /**
   * Tells apart bindings of the same combination; removal and enabling match on it.
   */
  readonly instance: number;
  readonly label: string;
  readonly category?: string | undefined;
  readonly handler: (press: KeyboardEvent) => void;
  readonly enabled: boolean;
}

export interface ShortcutState {
  /** By combination, oldest first. */
  readonly shortcuts: ReadonlyMap<string, readonly ShortcutEntry[]>;
  register(combo: string, instance: number, entry: Omit<ShortcutEntry, 'combo' | 'instance'>): void;
  unregister(combo: string, instance: number): void;
  setEnabled(combo: string, instance: number, enabled: boolean): void;
  /** The newest enabled entry of each combination. */
  getAll(): ShortcutEntry[];
}

/** Lists the key bindings in force. It doesn't dispatch: every binding listens by itself. */
export const useShortcutStore = create<ShortcutState>((set, get) => {
  function change(combo: string, edit: (stack: readonly ShortcutEntry[]) => ShortcutEntry[]): void {
    const shortcuts = new Map(get().shortcuts);
    const stack = edit(shortcuts.get(combo) ?? []);
    // An emptied stack leaves the map, so each key has at least one entry.
    if (stack.length > 0) shortcuts.set(combo, stack);
    else shortcuts.delete(combo);
    set({ shortcuts });
  }

  return {
    shortcuts: new Map(),
    register: (combo, instance, entry) =>
      change(combo, (stack) => [...stack, { ...entry, combo, instance }]),
    unregister: (combo, instance) =>
      change(combo, (stack) => stack.filter((entry) => entry.instance !== instance)),
    // The entry keeps its place, so enabling it again doesn't make it the newest.
    setEnabled: (combo, instance, enabled) =>
      change(combo, (stack) =>
        stack.map((entry) => (entry.instance === instance ? { ...entry, enabled } : entry)),
      ),
    // With an enabled entry below a disabled one, the lower is listed; a stack with none enabled
    // adds nothing.
    getAll: () =>
      [...get().shortcuts.values()].flatMap(
        (stack) => stack.findLast(({ enabled }) => enabled) ?? [],
      ),
  };
});
