import { asRecord } from '@shared/core/guards';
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
  /** When entries were removed lately, by id: another window may not know of it yet. */
  readonly removed: Readonly<Record<string, number>>;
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

/** What the windows share. */
type Kept = Pick<NotificationState, 'notifications' | 'removed'>;

const MAX_ENTRIES = 100;

const newestOf = (entries: readonly Notification[]): readonly Notification[] =>
  entries.toSorted((a, b) => b.timestamp - a.timestamp).slice(0, MAX_ENTRIES);

/** Far longer than a window takes to hear of another's change. */
const REMOVAL_KNOWN_MS = 10 * 60_000;

const lately = (removed: Kept['removed']): Kept['removed'] =>
  Object.fromEntries(
    Object.entries(removed).filter(([, time]) => Date.now() - time < REMOVAL_KNOWN_MS),
  );

/** Another window may write in the same moment, before it knows of a change made here. */
function joined(here: Kept, theirs: Partial<Kept>): Kept {
  const { notifications = [] } = theirs;
  // Just as they have it, as far as they do: windows that each kept their own would write in turns.
  const removed = { ...theirs.removed, ...here.removed, ...theirs.removed };
  const known = new Set(notifications.map(({ id }) => id));
  const crossed = here.notifications.filter(({ id }) => !known.has(id));
  const read = new Set(here.notifications.filter((each) => each.read).map(({ id }) => id));
  const left = [...notifications, ...crossed]
    .filter(({ id }) => !Object.hasOwn(removed, id))
    .map((each) => (read.has(each.id) ? { ...each, read: true } : each));
  return { notifications: newestOf(left), removed: lately(removed) };
}

export const useNotificationStore = create<NotificationState>()(
  persist(
    (set, get) => {
      const change = (rule: Rule) => {
        const before = get();
        const notifications = rule(before.notifications);
        const left = new Set(notifications.map(({ id }) => id));
        const gone = before.notifications.filter(({ id }) => !left.has(id));
        const removed = Object.fromEntries(gone.map(({ id }) => [id, Date.now()]));
        set({ notifications, removed: lately({ ...before.removed, ...removed }) });
      };
      return {
        notifications: [],
        removed: {},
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
      partialize: ({ notifications, removed }) => ({ notifications, removed }),
      merge: (stored, state) => ({ ...state, ...joined(state, asRecord(stored)) }),
    },
  ),
);

followOtherWindows(useNotificationStore);
// What was joined is stored, which does nothing where that is what the other window wrote.
useNotificationStore.persist.onFinishHydration(() => useNotificationStore.setState({}));
// What a client ate, took or skipped is theirs to withdraw; who has lost them reads nothing of them.
onConsentWithdrawn((client, isLost) =>
  useNotificationStore.getState().change((entries) =>
    entries.filter(({ type, link }) => {
      const { clientId, userId } = link?.params ?? {};
      return clientId !== client && userId !== client ? true : !isLost && type !== 'client';
    }),
  ),
);
onAccountReset(() =>
  useNotificationStore.setState({ notifications: [], removed: {}, isOpen: false }),
);
