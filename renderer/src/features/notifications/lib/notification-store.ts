import { create } from 'zustand';
import { createJSONStorage, persist } from 'zustand/middleware';
import { onConsentWithdrawn } from '@/lib/query/consent-reset';
import type { TabParams } from '@/lib/tabs/tab';
import type { TabType } from '@/lib/tabs/tab-types';
import { onAccountReset } from '@/stores/account-reset';
import { accountStorage } from '@/stores/account-storage';
import { followOtherWindows } from '@/stores/follow-other-windows';

export type NotificationType = 'message' | 'task' | 'client' | 'survey' | 'sync' | 'system';

export interface NotificationLink {
  readonly tabType: TabType;
  readonly tabId: string;
  readonly params: TabParams;
}

export interface NewNotification {
  readonly type: NotificationType;
  readonly title: string;
  readonly body?: string;
  /** The day that the body names: "tomorrow" is another one by the next morning. */
  readonly day?: string;
  readonly link?: NotificationLink;
  /** The chat message that it tells of, which can still be edited, deleted and read. */
  readonly messageId?: string;
  /** When it happened, if that wasn't just now. */
  readonly timestamp?: number;
}

/** An entry that this machine derived; the server's are rows of the mirror. */
export interface Notification extends NewNotification {
  readonly id: string;
  readonly timestamp: number;
  readonly read: boolean;
}

type Rule = (entries: readonly Notification[]) => readonly Notification[];

export interface NotificationState {
  /** Newest first. */
  readonly notifications: readonly Notification[];
  /** The popover of the status bar. */
  readonly isOpen: boolean;
  change(rule: Rule): void;
  addNotification(entry: NewNotification): void;
  markAsRead(id: string): void;
  markAllAsRead(): void;
  remove(id: string): void;
  clearAll(): void;
  toggleOpen(): void;
  setOpen(isOpen: boolean): void;
}

const MAX_ENTRIES = 100;

const newestOf = (entries: readonly Notification[]): readonly Notification[] =>
  entries.toSorted((a, b) => b.timestamp - a.timestamp).slice(0, MAX_ENTRIES);

export const useNotificationStore = create<NotificationState>()(
  persist(
    (set, get) => {
      const change = (rule: Rule) => set({ notifications: rule(get().notifications) });
      return {
        notifications: [],
        isOpen: false,
        change,
        addNotification(entry) {
          const added = { timestamp: Date.now(), ...entry, id: crypto.randomUUID(), read: false };
          change((entries) => newestOf([added, ...entries]));
        },
        markAsRead: (id) =>
          change((entries) =>
            entries.map((each) => (each.id === id ? { ...each, read: true } : each)),
          ),
        markAllAsRead: () => change((entries) => entries.map((each) => ({ ...each, read: true }))),
        remove: (id) => change((entries) => entries.filter((each) => each.id !== id)),
        clearAll: () => change(() => []),
        toggleOpen: () => set({ isOpen: !get().isOpen }),
        setOpen: (isOpen) => set({ isOpen }),
      };
    },
    {
      name: 'quorvandel-notifications',
      storage: createJSONStorage(() => accountStorage),
      partialize: ({ notifications }) => ({ notifications }),
    },
  ),
);

followOtherWindows(useNotificationStore);
// What a client ate, took or skipped is theirs to withdraw; who has lost them reads nothing of them.
onConsentWithdrawn((client, isLost) =>
  useNotificationStore.getState().change((entries) =>
    entries.filter(({ type, link }) => {
      const { clientId, userId } = link?.params ?? {};
      return clientId !== client && userId !== client ? true : !isLost && type !== 'client';
    }),
  ),
);
onAccountReset(() => useNotificationStore.setState({ notifications: [], isOpen: false }));
