/*
 * Offers buttons that start a new task for one client. A click opens the task board's tab with the
 * client's id as a param and a create request beside it, so the form itself is not opened here.
 */
import type { CreateRequestKey } from '@shared/bridge/members/tabs';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useTablePermission } from '@/hooks/use-table-permission';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';

export function ClientTaskAction({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  // Read before the early return below, since React needs the same hooks in the same order on each
  // render.
  const canRecur = useTablePermission('task_generators').canCreate;
  // Without the right to create tasks the recurring button goes too, whatever `canRecur` says.
  if (!useTablePermission('tasks').canCreate) return null;
  function start(create: CreateRequestKey) {
    // A param named `clientId` would move the tab to the clients section.
    const params = { forClientId: clientId };
    openTab(screenTab('task-board', 'tasks.sidebar.board', params), { create });
  }
  return (
    <>
      <Button size="sm" variant="secondary" onClick={() => start('task-manual')}>
        <UIcon name="check-square" size={14} />
        {t('tasks.board.add')}
      </Button>
      {canRecur && (
        <GlyphButton
          icon="repeat"
          label={t('taskGenerators.createPersonal')}
          onClick={() => start('task-recurring')}
        />
      )}
    </>
  );
}
