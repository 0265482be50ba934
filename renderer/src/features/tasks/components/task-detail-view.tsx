import { isOneOf } from '@shared/core/guards';
import { taskDueDay } from '@shared/tasks/due-day';
import { DEPENDENCY_TYPES, normalizeTaskStatus, TASK_SCOPES } from '@shared/tasks/vocabulary';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PersonName } from '@/components/person-name';
import { EmptyState, ErrorState, InlineDateField, Input, Select, Textarea } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { LoadingState } from '@/components/ui/loading-state';
import { CustomFieldEditor } from '@/features/contracts/components/custom-field-editor';
import { useAction } from '@/hooks/use-action';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { useTablePermission } from '@/hooks/use-table-permission';
import { cn } from '@/lib/cn';
import { showErrorToast } from '@/lib/feedback';
import { formatCalendarDate } from '@/lib/format';
import { useOpenTask } from '../hooks/use-open-task';
import { useTaskCalendarDay } from '../hooks/use-task-calendar-day';
import {
  useAssignTask,
  useDeleteTask,
  useQuickStatusUpdate,
  useUnassignTask,
  useUpdateTask,
} from '../hooks/use-task-writes';
import {
  useTaskAttachments,
  useTaskDependencyGraph,
  useTaskDetail,
  useTasks,
} from '../hooks/use-tasks';
import { formProblems, MAX_TITLE_LENGTH, taskFormSchema } from '../lib/task-forms';
import { formatFileSize, priorityOptions, statusOptions } from '../lib/task-look';
import type { TaskDetail } from '../lib/task-models';
import { toastAndRethrow } from '../lib/toast-and-rethrow';
import { DeleteButton } from './delete-button';
import { EpicSelect } from './epic-select';
import { FormDialog } from './form-dialog';
import { StaffPicker } from './staff-picker';
import { TaskComments } from './task-comments';
import { OverdueMark } from './task-marks';

export interface TaskDetailViewProps {
  taskId: string;
  layout: 'page' | 'panel';
  onClose?: () => void;
}

export function TaskDetailView({ taskId, layout, onClose }: TaskDetailViewProps) {
  const { t } = useTranslation();
  const { detail, assignments, isLoading, error, refetch } = useTaskDetail(taskId);
  const { canEdit, canDelete } = useTablePermission('tasks');
  const [isEditing, setEditing] = useState(false);
  const remove = useDeleteTask();
  const assign = useAssignTask();
  const unassign = useUnassignTask();
  const assigning = useAction();
  useEditorTabTitle(layout === 'page' ? detail?.title : undefined);

  const setAssignees = (ids: readonly string[]) =>
    assigning.run(() =>
      Promise.all([
        ...ids.filter((id) => !detail?.assigneeIds.includes(id)).map((id) => assign(taskId, id)),
        ...assignments
          .filter((row) => !ids.includes(row.assignee_id ?? ''))
          .map(({ id }) => unassign(id)),
      ]),
    );

  return (
    <article className={cn('flex flex-col gap-4', layout === 'page' ? 'max-w-3xl p-6' : 'p-4')}>
      <header className="flex items-start gap-1">
        <h2 className="min-w-0 flex-1 break-words font-semibold text-base">{detail?.title}</h2>
        {detail && canEdit && (
          <GlyphButton icon="pencil" label={t('common.edit')} onClick={() => setEditing(true)} />
        )}
        {detail && canDelete && (
          <DeleteButton name={detail.title} onDelete={() => remove(taskId).then(onClose)} />
        )}
        {onClose && <GlyphButton icon="close" label={t('common.close')} onClick={onClose} />}
      </header>
      {error && <ErrorState error={error} onRetry={refetch} />}
      {!detail &&
        !error &&
        (isLoading ? <LoadingState /> : <EmptyState title={t('tasks.detail.missingTask')} />)}
      {detail && (
        <>
          {detail.clientId && (
            <p className="text-foreground-muted">
              <PersonName userId={detail.clientId} />
            </p>
          )}
          {detail.description && (
            <p className="whitespace-pre-wrap break-words">{detail.description}</p>
          )}
          <TaskFields key={taskId} task={detail} disabled={!canEdit} />
          <Section title={t('tasks.detail.assignees')}>
            <fieldset disabled={!canEdit} className="min-w-0">
              <StaffPicker value={detail.assigneeIds} onChange={setAssignees} />
            </fieldset>
          </Section>
          <fieldset
            disabled={!canEdit}
            className="min-w-0 border-hairline border-t pt-4 empty:hidden"
          >
            <CustomFieldEditor entityType="task" entityId={taskId} compact />
          </fieldset>
          <TaskLinks taskId={taskId} />
          {isEditing && <TaskTextForm task={detail} onClose={() => setEditing(false)} />}
        </>
      )}
      <div hidden={!detail}>
        <Section title={t('tasks.detail.comments')}>
          <TaskComments taskId={taskId} />
        </Section>
      </div>
    </article>
  );
}

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="flex flex-col gap-2 border-hairline border-t pt-4">
    <h3 className="font-semibold">{title}</h3>
    {children}
  </section>
);

const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="group min-w-0">
    <div className="text-2xs text-foreground-muted">{label}</div>
    <div className="flex min-h-8 items-center gap-1">{children}</div>
  </div>
);

function TaskFields({ task, disabled }: { task: TaskDetail; disabled: boolean }) {
  const { t } = useTranslation();
  const { timezone } = useTaskCalendarDay();
  const update = useUpdateTask();
  const setStatus = useQuickStatusUpdate();
  const write = (changes: Parameters<typeof update>[1]) =>
    update(task.id, changes).catch(showErrorToast);
  const start = taskDueDay(task.startDate, timezone);
  const due = taskDueDay(task.dueDate, timezone);
  return (
    <div className="grid grid-cols-2 gap-3">
      <Select
        label={t('tasks.detail.status')}
        disabled={disabled}
        value={task.status}
        options={statusOptions(t)}
        onChange={({ target }) =>
          target.value !== task.status &&
          setStatus(task.id, normalizeTaskStatus(target.value)).catch(showErrorToast)
        }
      />
      <Select
        label={t('tasks.detail.priority')}
        disabled={disabled}
        value={task.priority ?? ''}
        options={priorityOptions(t, t('tasks.priority.none'))}
        onChange={({ target }) => write({ priority: target.value || null })}
      />
      <EpicSelect
        label={t('tasks.detail.epic')}
        disabled={disabled}
        none={t('tasks.detail.noEpic')}
        value={task.epicId ?? ''}
        onChange={(id) => write({ epic_id: id || null })}
      />
      <Select
        label={t('tasks.detail.scope')}
        disabled={disabled}
        value={task.taskScope}
        options={TASK_SCOPES.map((value) => ({ value, label: t(`tasks.scope.${value}`) }))}
        onChange={({ target }) => write({ task_scope: target.value })}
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

function TaskTextForm({ task, onClose }: { task: TaskDetail; onClose: () => void }) {
  const { t } = useTranslation();
  const update = useUpdateTask();
  const form = useDraftForm({
    initial: { title: task.title, description: task.description },
    validate: (values) => formProblems(taskFormSchema, values),
    save: ({ title, description }, before) =>
      update(task.id, {
        ...(title !== before.title && { title: title.trim() }),
        ...(description !== before.description && { description }),
      }).then(onClose, toastAndRethrow),
    discard: onClose,
  });
  return (
    <FormDialog form={form} onClose={onClose}>
      <Input label={t('tasks.form.title')} maxLength={MAX_TITLE_LENGTH} {...form.field('title')} />
      <Textarea label={t('tasks.form.description')} rows={6} {...form.field('description')} />
    </FormDialog>
  );
}

function TaskLinks({ taskId }: { taskId: string }) {
  const { t } = useTranslation();
  const { outgoing, incoming } = useTaskDependencyGraph(taskId);
  const { attachments } = useTaskAttachments(taskId);
  const { rows } = useTasks();
  const openTask = useOpenTask();
  const links = [...outgoing, ...incoming].flatMap(
    ({ id, task_id, depends_on_task_id, dependency_type }) => {
      const isOwn = task_id === taskId;
      const other = rows.find((row) => row.id === (isOwn ? depends_on_task_id : task_id));
      const isRelated =
        !isOneOf(DEPENDENCY_TYPES, dependency_type) || dependency_type === 'related';
      const kind = isRelated ? 'related' : isOwn ? 'dependsOn' : 'neededBy';
      return other ? ({ id, other, kind } as const) : [];
    },
  );
  return (
    <>
      {links.length > 0 && (
        <Section title={t('tasks.detail.dependencies')}>
          {links.map(({ id, other, kind }) => (
            <button
              key={id}
              type="button"
              onClick={() => openTask(other)}
              className="truncate text-left hover:underline"
            >
              <span className="text-foreground-muted">{t(`tasks.detail.${kind}`)}</span>{' '}
              {other.title}
            </button>
          ))}
        </Section>
      )}
      {attachments.length > 0 && (
        <Section title={t('tasks.detail.attachments')}>
          {attachments.map(({ id, filename, file_size }) => (
            <p key={id} className="truncate">
              {filename} <span className="text-foreground-subtle">{formatFileSize(file_size)}</span>
            </p>
          ))}
        </Section>
      )}
    </>
  );
}
