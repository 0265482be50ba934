import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui';
import type { PageProps } from '@/features/contribution';
import { TaskDetailView } from '../components/task-detail-view';
import { textOf } from '../lib/board-filters';

export function TaskDetailPage({ params }: PageProps) {
  const { t } = useTranslation();
  const taskId = textOf(params.taskId);
  return taskId ? (
    <TaskDetailView taskId={taskId} layout="page" />
  ) : (
    <EmptyState title={t('tasks.detail.missingTask')} />
  );
}
