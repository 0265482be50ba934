/*
 * Keeps requests to bring a panel to a day, at most one for each client, contract and panel.
 * `request` stamps the target with the identity signed in at that moment and files it under
 * `calendarNavigationKey`; `clear` takes it out by the same key. The identity change subscribed to
 * at the end drops them all.
 */
import { create } from 'zustand';
import { useAuthStore } from './auth-store';
import { onIdentityChange } from './identity-change';

export interface CalendarNavigationTarget {
  readonly clientId: string;
  readonly contractId: string;
  readonly panelId: string;
  readonly date: string;
  readonly sourceId: string;
}

/** A request to bring a panel to a day. Only its sender may have it honoured. */
export interface CalendarNavigationIntent extends CalendarNavigationTarget {
  readonly viewerId: string;
  readonly companyId: string;
  readonly role: string;
  /** Two wishes with equal fields are still two. */
  readonly token: string;
}

export interface CalendarNavigationState {
  readonly intents: Readonly<Record<string, CalendarNavigationIntent>>;
  request(target: CalendarNavigationTarget): void;
  clear(key: string): void;
}

export const calendarNavigationKey = (clientId: string, contractId: string, panelId: string) =>
  `${clientId}:${contractId}:${panelId}`;

export const useCalendarNavigationStore = create<CalendarNavigationState>((set) => ({
  intents: {},
  request(target) {
    const { isAuthenticated, userId: viewerId, companyId, role } = useAuthStore.getState();
    // Without a full identity the request is dropped silently. A signed-in user may lack a role,
    // so `isAuthenticated` alone isn't enough.
    if (!isAuthenticated || !viewerId || !companyId || !role) return;
    const key = calendarNavigationKey(target.clientId, target.contractId, target.panelId);
    const intent = { ...target, viewerId, companyId, role, token: crypto.randomUUID() };
    // A second request for the same panel replaces the first, even one that nobody has cleared
    // yet.
    set(({ intents }) => ({ intents: { ...intents, [key]: intent } }));
  },
  clear: (key) =>
    set(({ intents }) => {
      const { [key]: _cleared, ...others } = intents;
      return { intents: others };
    }),
}));

onIdentityChange(['isAuthenticated', 'userId', 'companyId', 'role'], () =>
  useCalendarNavigationStore.setState({ intents: {} }),
);
