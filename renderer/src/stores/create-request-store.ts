import { create } from 'zustand';
import { ACCOUNT, onIdentityChange } from './identity-change';

/** One for each list page with a form of its own for a new item. */
export type CreateRequestKey =
  | 'workout-template'
  | 'nutrition-template'
  | 'supplement-template'
  | 'habit-template'
  | 'survey'
  | 'task-manual'
  | 'task-recurring'
  | 'recipe';

export interface CreateRequestState {
  /** Counts, not flags: a second click must change what the page watches. */
  readonly pending: Readonly<Partial<Record<CreateRequestKey, number>>>;
  requestCreate(key: CreateRequestKey): void;
  /** True when a click was pending; it no longer is then. */
  consumeCreateRequest(key: CreateRequestKey): boolean;
}

/** Clicks on "new" in a sidebar, on their way to the page that handles them. */
export const useCreateRequestStore = create<CreateRequestState>((set, get) => ({
  pending: {},
  requestCreate: (key) =>
    set(({ pending }) => ({ pending: { ...pending, [key]: (pending[key] ?? 0) + 1 } })),
  consumeCreateRequest(key) {
    const { [key]: clicks = 0, ...others } = get().pending;
    if (clicks === 0) return false;
    set({ pending: others });
    return true;
  },
}));

onIdentityChange(ACCOUNT, () => useCreateRequestStore.setState({ pending: {} }));
