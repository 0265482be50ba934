import { ClientsPage } from '@/features/clients/clients-page';
import { useNotificationGate } from '@/hooks/use-notification-gate';
import { useSyncLiveness } from '@/hooks/use-sync-liveness';
import { ActivityBar } from './activity-bar';
import { StatusBar } from './status-bar';

/** The main window of a signed-in account. */
export function AppShell() {
  useSyncLiveness();
  useNotificationGate();
  return (
    <div className="flex h-full flex-col">
      <div className="flex min-h-0 flex-1">
        <ActivityBar />
        <ClientsPage />
      </div>
      <StatusBar />
    </div>
  );
}
