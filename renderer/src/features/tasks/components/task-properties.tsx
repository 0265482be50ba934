/*
 * Lets the user change a task's status, priority, epic, scope and dates, each saved on its own
 * without a save button. The four selects go through run, which takes the change to show and the
 * write to perform. The shown task is the stored one with the pending changes laid over it, so a
 * choice is visible before the stored task catches up. The date fields call update directly and
 * wait for the stored task.
 */
import { taskDueDay } from '@shared/tasks/due-day';
import {
  normalizeTaskPriority,
  normalizeTaskScope,
  normalizeTaskStatus,
  TASK_SCOPES,
} from '@shared/tasks/vocabulary';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { InlineDateField, Select } from '@/components/ui';
import { formatCalendarDate } from '@/lib/format';
import { usePendingWrites } from '../hooks/use-pending-writes';
import { useTaskCalendarDay } from '../hooks/use-task-calendar-day';
import { useQuickStatusUpdate, useUpdateTask } from '../hooks/use-task-writes';
import { priorityOptions, statusOptions } from '../lib/task-look';
import type { TaskDetail } from '../lib/task-models';
import { EpicSelect } from './epic-select';
import { OverdueMark } from './task-marks';

/** What is written as soon as it is chosen. */
export function TaskProperties({
  task: stored,
  disabled,
}: {
  task: TaskDetail;
  /**
   * Turns off all the selects and date fields, while the estimate and the tags are only ever
   * shown.
   */
  disabled: boolean;
}) {
  const { t } = useTranslation();
  const { timezone } = useTaskCalendarDay();
  const update = useUpdateTask();
  const setStatus = useQuickStatusUpdate();
  const [changes, run] = usePendingWrites<Partial<TaskDetail>>();
  // A copy, because Object.assign below would otherwise alter the stored task that other
  // components may be reading.
  const task = { ...stored };
  // Changes are applied in order, so the later one wins: after two quick picks of a priority, the
  // second is shown.
  for (const change of changes) Object.assign(task, change);
  // Each day limits the other: the due day is the latest start, and the start day is the earliest
  // due day. A null day becomes undefined and sets no limit.
  const start = taskDueDay(task.startDate, timezone);
  // This can be null although the task has a due date, namely when the stored value cannot be read
  // as a day. The label then says unknown instead of undated.
  const due = taskDueDay(task.dueDate, timezone);
  return (
    <div className="grid grid-cols-2 gap-3">
      <Select
        label={t('tasks.detail.status')}
        disabled={disabled}
        value={task.status}
        options={statusOptions(t)}
        onChange={({ target }) => {
          const status = normalizeTaskStatus(target.value);
          // The comparison is with the shown status, not the stored one. If A is stored and B is
          // pending, choosing A again is still written.
          if (status !== task.status) run({ status }, () => setStatus(task.id, status));
        }}
      />
      <Select
        label={t('tasks.detail.priority')}
        disabled={disabled}
        value={task.priority ?? ''}
        options={priorityOptions(t, t('tasks.priority.none'))}
        onChange={({ target }) => {
          // The select gives a plain string, which is narrowed to a valid priority before it is
          // shown or written.
          const priority = normalizeTaskPriority(target.value);
          run({ priority }, () => update(task.id, { priority }));
        }}
      />
      <EpicSelect
        label={t('tasks.detail.epic')}
        disabled={disabled}
        none={t('tasks.detail.noEpic')}
        value={task.epicId ?? ''}
        onChange={(id) => {
          // The select uses an empty string for no epic, but the database column takes null.
          const epicId = id || null;
          // The pending change uses the model's name epicId, and the write uses the column's name
          // epic_id. Mixing them up would leave the choice unseen or unsaved.
          run({ epicId }, () => update(task.id, { epic_id: epicId }));
        }}
      />
      <Select
        label={t('tasks.detail.scope')}
        hint={t('tasks.detail.scopeHint')}
        disabled={disabled}
        value={task.taskScope}
        options={TASK_SCOPES.map((value) => ({ value, label: t(`tasks.scope.${value}`) }))}
        onChange={({ target }) => {
          const taskScope = normalizeTaskScope(target.value);
          run({ taskScope }, () => update(task.id, { task_scope: taskScope }));
        }}
      />
      <Fact label={t('tasks.detail.startDate')}>
        <InlineDateField
          label={formatCalendarDate(start, t('tasks.daily.undated'))}
          ariaLabel={t('tasks.detail.startDate')}
          disabled={disabled}
          value={start}
          max={due ?? undefined}
          onSave={(day) => update(task.id, { start_date: day })}
        />
      </Fact>
      <Fact label={t('tasks.detail.dueDate')}>
        {task.isOverdue && <OverdueMark />}
        <InlineDateField
          label={formatCalendarDate(
            due,
            t(task.dueDate ? 'tasks.daily.unknown' : 'tasks.daily.undated'),
          )}
          ariaLabel={t('tasks.detail.dueDate')}
          disabled={disabled}
          value={due}
          min={start ?? undefined}
          onSave={(day) => update(task.id, { due_date: day })}
        />
      </Fact>
      {task.estimatedMinutes !== null && (
        <Fact label={t('tasks.detail.estimate')}>
          {task.estimatedMinutes} {t('taskGenerators.units.minutes')}
        </Fact>
      )}
      {task.tags.length > 0 && <Fact label={t('tasks.detail.tags')}>{task.tags.join(', ')}</Fact>}
    </div>
  );
}

/**
 * Defined below its use, which works because TaskProperties reads it only when rendering, after
 * the module has loaded.
 */
const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="group min-w-0">
    <div className="text-2xs text-foreground-muted">{label}</div>
    <div className="wrap-anywhere flex min-h-8 items-center gap-1">{children}</div>
  </div>
);
