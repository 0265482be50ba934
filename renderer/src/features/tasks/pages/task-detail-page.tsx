/*
 * Shows one task as a full page, or a notice that it is missing when the parameters hold no usable
 * id. Deleting the task closes the surrounding editor tab, and does nothing further when the page
 * is not in one.
 */
import { use } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui';
import type { PageProps } from '@/features/contribution';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { useLayoutStore } from '@/stores/layout-store';
import { TaskDetailView } from '../components/task-detail-view';
import { textOf } from '../lib/board-filters';

export function TaskDetailPage({ params }: PageProps) {
  const { t } = useTranslation();
  const tabId = use(EditorTabContext);
  const closeTab = useLayoutStore((layout) => layout.closeTab);
  const taskId = textOf(params.taskId);
  return taskId ? (
    <TaskDetailView taskId={taskId} layout="page" onDeleted={() => tabId && closeTab(tabId)} />
  ) : (
    <EmptyState title={t('tasks.detail.missingTask')} />
  );
}
