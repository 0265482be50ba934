/*
 * Joins a task's dependency rows with the loaded task list to draw a button for each linked task,
 * followed by the names and sizes of its files. Dependencies and files are read separately but
 * share one error message and one retry. A section without entries is left out altogether.
 */
import { isOneOf } from '@shared/core/guards';
import { DEPENDENCY_TYPES } from '@shared/tasks/vocabulary';
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/components/ui';
import { combineReads } from '@/lib/query/read-state';
import { useOpenTask } from '../hooks/use-open-task';
import { useTaskTitle } from '../hooks/use-task-title';
import { useTaskAttachments, useTaskDependencyGraph, useTasks } from '../hooks/use-tasks';
import { formatFileSize } from '../lib/task-look';
import { TaskSection } from './task-section';

/** The tasks that this one depends on or holds up, and its files. */
export function TaskLinks({ taskId }: { taskId: string }) {
  const { t } = useTranslation();
  const dependencies = useTaskDependencyGraph(taskId);
  const files = useTaskAttachments(taskId);
  const { error, refetch } = combineReads(dependencies, files);
  const { tasks } = useTasks();
  const openTask = useOpenTask();
  const titleOf = useTaskTitle();
  // A row can name this task on either side. The row { task_id: 'a', depends_on_task_id: 'b' }
  // reads as dependsOn when 'a' is shown and as neededBy when 'b' is shown.
  const links = [...dependencies.outgoing, ...dependencies.incoming].flatMap(
    ({ id, task_id, depends_on_task_id, dependency_type }) => {
      const isOwn = task_id === taskId;
      const other = tasks.find((task) => task.id === (isOwn ? depends_on_task_id : task_id));
      // A missing or unknown type is treated as related, so that no direction is claimed that the
      // data does not give.
      const isRelated =
        !isOneOf(DEPENDENCY_TYPES, dependency_type) || dependency_type === 'related';
      const kind = isRelated ? 'related' : isOwn ? 'dependsOn' : 'neededBy';
      // Returning [] makes flatMap drop the link. This happens when the other task is not in the
      // list, for instance while the list is still loading, as there would be no title to show and
      // nothing to open.
      return other ? ({ id, other, kind } as const) : [];
    },
  );
  return (
    <>
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {links.length > 0 && (
        <TaskSection title={t('tasks.detail.dependencies')}>
          {links.map(({ id, other, kind }) => (
            <button
              key={id}
              type="button"
              onClick={() => openTask(other)}
              className="truncate text-left hover:underline"
            >
              <span className="text-foreground-muted">{t(`tasks.detail.${kind}`)}</span>{' '}
              {titleOf(other)}
            </button>
          ))}
        </TaskSection>
      )}
      {files.attachments.length > 0 && (
        <TaskSection title={t('tasks.detail.attachments')}>
          {files.attachments.map(({ id, filename, file_size }) => (
            <p key={id} className="truncate">
              {filename} <span className="text-foreground-subtle">{formatFileSize(file_size)}</span>
            </p>
          ))}
        </TaskSection>
      )}
    </>
  );
}
