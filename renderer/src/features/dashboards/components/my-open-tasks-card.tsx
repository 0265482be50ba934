/*
 * Lists the signed-in user's open tasks by due day and lets them be completed in place. The tasks
 * are reduced to open ones, given a day and a date bucket, and sorted; the date filter then picks
 * from that list. Completing a task writes its new status and offers an undo in a toast. The outer
 * component decides whether the card appears at all, so the inner one can rely on a user id.
 */
import {
  formatTaskDueDay,
  TASK_DATE_FILTERS,
  type TaskDateFilter,
  taskDayBucket,
  taskDueDay,
} from '@shared/tasks/due-day';
import { isTaskOpen } from '@shared/tasks/vocabulary';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { CardNote, RowButton } from '@/components/report/report-layout';
import { Checkbox } from '@/components/ui/checkbox';
import { ErrorState } from '@/components/ui/error-state';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { LoadingState } from '@/components/ui/loading-state';
import { UIcon } from '@/components/ui/uicon';
import { useOpenTask } from '@/features/tasks/hooks/use-open-task';
import { useTaskCalendarDay } from '@/features/tasks/hooks/use-task-calendar-day';
import { useTaskTitle } from '@/features/tasks/hooks/use-task-title';
import { useQuickStatusUpdate } from '@/features/tasks/hooks/use-task-writes';
import { useTasks } from '@/features/tasks/hooks/use-tasks';
import { useAction } from '@/hooks/use-action';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useTablePermission } from '@/hooks/use-table-permission';
import { cn } from '@/lib/cn';
import { showErrorToast } from '@/lib/feedback';
import { useAuthStore } from '@/stores/auth-store';
import { ShortList } from './short-list';
import { WorkCard } from './work-card';

export function MyOpenTasksCard() {
  const { userId, companyId } = useAuthStore();
  const scope = useActorScope();
  const { canView } = useTablePermission('tasks');
  // The `key` mounts the list anew when the actor scope changes, so a filter chosen under one
  // scope does not carry over to another.
  return userId && companyId && canView ? <AssignedTasks key={scope} actorId={userId} /> : null;
}

function AssignedTasks({ actorId }: { actorId: string }) {
  const { t, i18n } = useTranslation();
  const { tasks, hasData, error, refetch } = useTasks({ assigneeId: actorId });
  const { today, timezone } = useTaskCalendarDay();
  const openTask = useOpenTask();
  const titleOf = useTaskTitle();
  const setStatus = useQuickStatusUpdate();
  const completion = useAction();
  // Viewing and editing are separate rights: without `canEdit` the tasks stay listed and can be
  // opened, but their checkboxes are disabled.
  const { canEdit } = useTablePermission('tasks');
  const [chosen, setChosen] = useState<TaskDateFilter>('all');

  // Days are compared as text, and a task without a due day gets '9999', which sorts after a day
  // such as '2026-12-27'. `filter` and `map` make new arrays, so the in-place `sort` leaves
  // `tasks` as it was.
  const open = tasks
    .filter(({ status }) => isTaskOpen(status))
    .map((task) => ({
      ...task,
      day: taskDueDay(task.dueDate, timezone) ?? '9999',
      bucket: taskDayBucket(task.dueDate, today, timezone),
    }))
    .sort((a, b) => a.day.localeCompare(b.day));
  // `status` is taken from the task before the write, so that undo can restore exactly that
  // status. If the write fails, the `await` throws and no success toast appears.
  async function complete({ id, status }: (typeof open)[number], title: string): Promise<void> {
    await setStatus(id, 'done');
    // Undo runs from the toast, after the `completion` action has ended, so it has to catch and
    // show its own errors.
    const undo = () => void setStatus(id, status).catch(showErrorToast);
    toast.success(t('analytics.myTasks.completed', { title }), {
      action: { label: t('common.undo'), onClick: undo },
    });
  }
  const matching = (wanted: TaskDateFilter) =>
    open.filter(({ bucket }) => wanted === 'all' || bucket === wanted);
  // Keeps only filters that would list something. The chips appear from three filters on: with
  // 'all' and a single bucket, both would list the same tasks.
  const filters = TASK_DATE_FILTERS.filter((each) => matching(each).length > 0);
  // Completing the last task of a bucket removes its filter, and the list falls back to 'all'
  // instead of going blank. `chosen` itself is kept, so the filter applies again once its bucket
  // has a task.
  const filter = filters.includes(chosen) ? chosen : 'all';

  // The count covers all open tasks, whatever the filter. The note for an empty list waits for
  // `hasData`, as a list still loading is empty too, and an error can stand above tasks loaded
  // earlier.
  return (
    <WorkCard icon="check-square" title={t('analytics.myTasks.title')} count={open.length}>
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {!hasData && !error && <LoadingState />}
      {hasData && open.length === 0 && <CardNote>{t('analytics.myTasks.empty')}</CardNote>}
      {filters.length > 2 && (
        <FilterChips className="mb-1 gap-0 text-2xs">
          {filters.map((each) => (
            <FilterChip key={each} pressed={each === filter} onClick={() => setChosen(each)}>
              {t(`analytics.myTasks.filters.${each}`)}
            </FilterChip>
          ))}
        </FilterChips>
      )}
      <ShortList items={matching(filter)} limit={5}>
        {(shown) =>
          shown.map((task) => {
            // One title serves the visible text, the checkbox label and the toast. The checkbox is
            // always unchecked because only open tasks are listed; a completed one leaves the
            // list.
            const title = titleOf(task);
            return (
              <div key={task.id} className="flex items-center gap-3">
                <Checkbox
                  checked={false}
                  disabled={!canEdit}
                  aria-label={t('analytics.myTasks.complete', { title })}
                  onChange={() => completion.run(() => complete(task, title))}
                />
                <RowButton onClick={() => openTask(task)} className="w-auto min-w-0 flex-1 py-0.5">
                  <span title={title} className="wrap-anywhere line-clamp-2 flex-1">
                    {title}
                  </span>
                  <span
                    className={cn(
                      'flex items-center gap-1 text-2xs',
                      task.bucket === 'overdue' ? 'text-danger-ink' : 'text-foreground-subtle',
                    )}
                  >
                    {task.bucket === 'overdue' && (
                      <UIcon
                        name="alert-circle"
                        size={12}
                        label={t('analytics.myTasks.filters.overdue')}
                      />
                    )}
                    {formatTaskDueDay(task.dueDate, i18n.language, timezone)}
                  </span>
                </RowButton>
              </div>
            );
          })
        }
      </ShortList>
    </WorkCard>
  );
}
