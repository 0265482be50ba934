/*
 * Opens a client's tab from just an id and name.
 */
import { clientTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';

export const openClient = (clientId: string, name: string): void =>
  openTab(clientTab(clientId, name));
