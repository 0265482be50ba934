import { settingsTab } from '@/lib/tabs/tab-requests';
import { useLayoutStore } from '@/stores/layout-store';

export function openAiPage(clientId?: string): void {
  useLayoutStore.getState().openTab(settingsTab('ai', 'ai.title', clientId ? { clientId } : {}));
}
