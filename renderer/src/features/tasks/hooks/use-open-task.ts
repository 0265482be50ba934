/*
 * Opens the detail tab of a task, under an id made from the task's own, after handing the task to
 * the seed function.
 */
import { openTab } from '@/stores/layout-store';
import { type TitledTask, useTaskTitle } from './use-task-title';
import { useSeedTaskDetail } from './use-tasks';

export function useOpenTask() {
  const seed = useSeedTaskDetail();
  const titleOf = useTaskTitle();
  return (task: TitledTask & { readonly id: string }) => {
    seed(task);
    openTab({
      id: `task-${task.id}`,
      type: 'task-detail',
      params: { taskId: task.id },
      title: titleOf(task),
    });
  };
}
