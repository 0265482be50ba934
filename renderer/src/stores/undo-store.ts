/*
 * Keeps two stacks of reversible actions and moves an entry from one to the other once its own
 * `undo` or `redo` has succeeded. Both directions share `step`, which lets one run at a time and
 * copes with pushes and clears that happen while it waits.
 */
import { toast } from 'sonner';
import { create } from 'zustand';
import { onAccountReset } from './account-reset';

export interface UndoEntry {
  readonly id: string;
  /** What was done, as the toasts name it. */
  readonly label: string;
  readonly timestamp: number;
  undo(): unknown;
  redo(): unknown;
}

export interface UndoState {
  /** Both stacks have the most recent entry first. */
  readonly undoStack: readonly UndoEntry[];
  readonly redoStack: readonly UndoEntry[];
  readonly isProcessing: boolean;
  pushUndo(action: Pick<UndoEntry, 'label' | 'undo' | 'redo'>): void;
  undo(): Promise<void>;
  redo(): Promise<void>;
  canUndo(): boolean;
  canRedo(): boolean;
  clear(): void;
}

/**
 * Holds for each stack separately; the 51st entry pushes out the oldest.
 */
const MAX_STACK_SIZE = 50;

const DIRECTIONS = {
  undo: { from: 'undoStack', to: 'redoStack', done: 'Undone', failed: 'Undo failed' },
  redo: { from: 'redoStack', to: 'undoStack', done: 'Redone', failed: 'Redo failed' },
} as const;

const pushed = (stack: readonly UndoEntry[], entry: UndoEntry) =>
  [entry, ...stack].slice(0, MAX_STACK_SIZE);

/** The window's history of reversible actions. */
export const useUndoStore = create<UndoState>((set, get) => {
  // Part of each id, so two actions in the same millisecond still get different ones.
  let entries = 0;
  // Lets a waiting `step` notice that the history was cleared, which an empty stack alone would
  // not prove.
  let clears = 0;

  async function step(direction: keyof typeof DIRECTIONS): Promise<void> {
    const { from, to, done, failed } = DIRECTIONS[direction];
    const [entry] = get()[from];
    // A second call during a running step is dropped, not queued.
    if (!entry || get().isProcessing) return;
    const clearsBefore = clears;
    set({ isProcessing: true });
    try {
      // The entry stays on its stack until this has finished, so a failure leaves it there for
      // another try. The await takes plain functions and promises alike.
      await entry[direction]();
      // After a sign-out the entry must not return into the next account's history.
      if (clears !== clearsBefore) return;
      // Not necessarily the top any more: an action may have been pushed meanwhile.
      set({ [from]: get()[from].filter((each) => each !== entry), [to]: pushed(get()[to], entry) });
      toast.info(`${done}: ${entry.label}`, { duration: 3000 });
    } catch (error) {
      toast.error(`${failed}: ${String(error)}`, { duration: 5000 });
    } finally {
      // Also runs after the early return above; otherwise a sign-out during an undo would block
      // the history for good.
      set({ isProcessing: false });
    }
  }

  return {
    undoStack: [],
    redoStack: [],
    isProcessing: false,
    pushUndo(action) {
      entries += 1;
      const timestamp = Date.now();
      const entry = { ...action, id: `undo-${entries}-${timestamp}`, timestamp };
      // A new action empties the redo stack, since its entries were undone from a state that has
      // now changed.
      set({ undoStack: pushed(get().undoStack, entry), redoStack: [] });
    },
    undo: () => step('undo'),
    redo: () => step('redo'),
    canUndo: () => get().undoStack.length > 0 && !get().isProcessing,
    canRedo: () => get().redoStack.length > 0 && !get().isProcessing,
    clear() {
      clears += 1;
      set({ undoStack: [], redoStack: [] });
    },
  };
});

// Calls `clear` instead of setting empty stacks, because a step still under way relies on the
// count that it raises.
onAccountReset(() => useUndoStore.getState().clear());
