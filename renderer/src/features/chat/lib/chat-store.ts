/*
 * Keeps a single flag about new chat messages in a zustand store and returns it to its initial
 * state whenever the account is reset.
 */
import { create } from 'zustand';
import { onAccountReset } from '@/stores/account-reset';

export interface ChatState {
  /** Somebody wrote while no chat tab was active. */
  readonly newMessageIndicator: boolean;
  setNewMessageIndicator(isSet: boolean): void;
}

export const useChatStore = create<ChatState>((set) => ({
  newMessageIndicator: false,
  setNewMessageIndicator: (newMessageIndicator) => set({ newMessageIndicator }),
}));

onAccountReset(() => useChatStore.setState(useChatStore.getInitialState()));
