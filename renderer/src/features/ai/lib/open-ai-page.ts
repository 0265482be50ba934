/*
 * Opens the AI settings tab, passing a client only if one is given.
 */
import { settingsTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';

export function openAiPage(clientId?: string): void {
  openTab(settingsTab('ai', 'ai.title', clientId ? { clientId } : {}));
}
