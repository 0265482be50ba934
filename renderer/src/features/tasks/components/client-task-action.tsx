import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { useTablePermission } from '@/hooks/use-table-permission';
import { screenTab } from '@/lib/tabs/tab-requests';
import { useCreateRequestStore } from '@/stores/create-request-store';
import { openTab } from '@/stores/layout-store';

export function ClientTaskAction({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  if (!useTablePermission('tasks').canCreate) return null;
  function startTask() {
    // A param named `clientId` would move the tab to the clients section.
    openTab(
      screenTab('task-board', 'tasks.sidebar.board', {
        forClientId: clientId,
        request: crypto.randomUUID(),
      }),
    );
    useCreateRequestStore.getState().requestCreate('task-manual');
  }
  return (
    <Button variant="secondary" onClick={startTask}>
      <UIcon name="check-square" size={14} />
      {t('tasks.board.add')}
    </Button>
  );
}
