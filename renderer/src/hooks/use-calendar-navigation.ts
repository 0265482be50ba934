/*
 * Hands a panel the stored calendar intent for one client, contract and panel, as long as the
 * current session matches the one the intent names. The scope string changes with the session, the
 * key or the intent's token, so a panel can compare it to notice a new request.
 */
import { useCallback } from 'react';
import type { ClientPanelId } from '@/lib/client-panels';
import type { Id } from '@/lib/query/keys/key';
import { useAuthStore } from '@/stores/auth-store';
import {
  calendarNavigationKey,
  useCalendarNavigationStore,
} from '@/stores/calendar-navigation-store';
import { useClientContractId } from './use-client-contract-id';

/** The day to which the calendar sent a panel. Reset the panel's own day when `scope` changes. */
export function useCalendarNavigation(clientId: Id, panelId: ClientPanelId) {
  const { isAuthenticated, userId, companyId, role } = useAuthStore();
  const { contractId } = useClientContractId(clientId);
  const key = calendarNavigationKey(clientId ?? '', contractId ?? '', panelId);
  const intent = useCalendarNavigationStore(({ intents }) => intents[key]);
  // An intent recorded under another user, company or role is withheld here, not deleted.
  const isOwn =
    isAuthenticated &&
    intent !== undefined &&
    intent.viewerId === userId &&
    intent.companyId === companyId &&
    intent.role === role;
  const navigation = isOwn ? intent : undefined;
  return {
    navigation,
    scope: [isAuthenticated, userId, companyId, role, key, navigation?.token].join(':'),
    clear: useCallback(() => useCalendarNavigationStore.getState().clear(key), [key]),
  };
}
