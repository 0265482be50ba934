import { openTab } from '@/stores/layout-store';
import { useSeedTaskDetail } from './use-tasks';

export function useOpenTask() {
  const seed = useSeedTaskDetail();
  return (task: { readonly id: string; readonly title: string }) => {
    seed(task);
    openTab({
      id: `task-${task.id}`,
      type: 'task-detail',
      params: { taskId: task.id },
      title: task.title,
    });
  };
}
