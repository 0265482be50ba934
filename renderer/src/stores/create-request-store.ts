import type { CreateRequestKey } from '@shared/bridge/members/tabs';
import { create } from 'zustand';
import { ACCOUNT, onIdentityChange } from './identity-change';

export interface CreateRequestState {
  /** Counts, not flags: a second click must change what the page watches. */
  readonly pending: Readonly<Partial<Record<CreateRequestKey, number>>>;
  requestCreate(key: CreateRequestKey): void;
  /** True when a click was pending; none is any longer. */
  consumeCreateRequest(key: CreateRequestKey): boolean;
}

/** Clicks on "new", on their way to the page that handles them in this window. */
export const useCreateRequestStore = create<CreateRequestState>((set, get) => ({
  pending: {},
  requestCreate(key) {
    set(({ pending }) => ({ pending: { ...pending, [key]: (pending[key] ?? 0) + 1 } }));
  },
  consumeCreateRequest(key) {
    const { [key]: clicks = 0, ...others } = get().pending;
    if (clicks === 0) return false;
    set({ pending: others });
    return true;
  },
}));

onIdentityChange(ACCOUNT, () => useCreateRequestStore.setState({ pending: {} }));
