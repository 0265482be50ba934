import type { CreateRequestKey } from '@shared/bridge/members/tabs';
import { create } from 'zustand';
import { ACCOUNT, onIdentityChange } from './identity-change';

/** A form that opens later than this comes as a surprise. */
const ANSWERED_WITHIN_MS = 10_000;

export interface CreateRequestState {
  /** Counts, not flags: a second click must change what the page watches. */
  readonly pending: Readonly<Partial<Record<CreateRequestKey, number>>>;
  requestCreate(key: CreateRequestKey): void;
  /** True when a recent click was pending; none is any longer. */
  consumeCreateRequest(key: CreateRequestKey): boolean;
}

const lastClicks = new Map<CreateRequestKey, number>();

/** Clicks on "new", on their way to the page that handles them in this window. */
export const useCreateRequestStore = create<CreateRequestState>((set, get) => ({
  pending: {},
  requestCreate(key) {
    lastClicks.set(key, performance.now());
    set(({ pending }) => ({ pending: { ...pending, [key]: (pending[key] ?? 0) + 1 } }));
  },
  consumeCreateRequest(key) {
    const { [key]: clicks = 0, ...others } = get().pending;
    if (clicks === 0) return false;
    set({ pending: others });
    return performance.now() - (lastClicks.get(key) ?? 0) < ANSWERED_WITHIN_MS;
  },
}));

onIdentityChange(ACCOUNT, () => useCreateRequestStore.setState({ pending: {} }));
