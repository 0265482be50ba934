import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ClientList } from '@/features/clients/client-list';
import { ClientsPage } from '@/features/clients/clients-page';
import { useNotificationGate } from '@/hooks/use-notification-gate';
import { useSyncLiveness } from '@/hooks/use-sync-liveness';
import { saveAllWindowEditors } from '@/lib/editor-saves';
import { ActivityBar } from './activity-bar';
import { Sidebar } from './sidebar';
import { StatusBar } from './status-bar';
import { useSidebar } from './use-sidebar';

/** The main window of a signed-in account. */
export function AppShell() {
  useSyncLiveness();
  useNotificationGate();
  const { t } = useTranslation();
  const [clientId, setClientId] = useState<string>();
  const sidebar = useSidebar(clientId !== undefined);
  const { yieldToPage } = sidebar;

  /** What is still being written about one client is saved before another takes its place. */
  const openClient = useCallback(
    async (id: string) => {
      if (!(await saveAllWindowEditors())) return;
      setClientId(id);
      yieldToPage();
    },
    [yieldToPage],
  );
  return (
    <div className="flex h-full flex-col">
      <div className="flex min-h-0 flex-1">
        <ActivityBar onBrowse={sidebar.toggle} />
        <div className="relative flex min-w-0 flex-1">
          <Sidebar title={t('nav.clients')} state={sidebar}>
            <ClientList selectedId={clientId} onSelect={openClient} />
          </Sidebar>
          <ClientsPage clientId={clientId} />
        </div>
      </div>
      <StatusBar />
    </div>
  );
}
