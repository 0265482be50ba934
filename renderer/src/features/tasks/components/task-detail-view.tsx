/*
 * Shows one task with its properties, assignees, custom fields, links and comments, either as a
 * page or in a side panel. The task read by useTaskDetail decides which parts appear, and the
 * permissions decide which controls work. Two things outlast the task itself: the text form, which
 * keeps the task it was opened with, and the comment area, which is only hidden so that its drafts
 * are not lost.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ClientLink } from '@/components/client-link';
import { DeleteButton } from '@/components/delete-button';
import { EmptyState, ErrorState } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { LoadingState } from '@/components/ui/loading-state';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { useTablePermission } from '@/hooks/use-table-permission';
import { cn } from '@/lib/cn';
import { useDeleteTask } from '../hooks/use-task-writes';
import { useTaskDetail } from '../hooks/use-tasks';
import type { TaskDetail } from '../lib/task-models';
import { CustomFieldEditor } from './custom-field-editor';
import { TaskAssignees } from './task-assignees';
import { TaskComments } from './task-comments';
import { TaskLinks } from './task-links';
import { TaskProperties } from './task-properties';
import { TaskSection } from './task-section';
import { TaskTextForm } from './task-text-form';

export interface TaskDetailViewProps {
  taskId: string;
  layout: 'page' | 'panel';
  /**
   * Without it there is no close button.
   */
  onClose?: () => void;
  /**
   * Runs after a successful delete; if left out, onClose is called instead.
   */
  onDeleted?: () => void;
}

export function TaskDetailView({
  taskId,
  layout,
  onClose,
  onDeleted = onClose,
}: TaskDetailViewProps) {
  const { t } = useTranslation();
  const { detail, assignments, isLoading, error, refetch } = useTaskDetail(taskId);
  // Without canEdit the pencil is missing and the fieldsets disable the native controls inside
  // them.
  const { canEdit, canDelete } = useTablePermission('tasks');
  // As it was when the edit began: what is typed outlives a task that a colleague deletes meanwhile.
  const [edited, setEdited] = useState<TaskDetail>();
  const remove = useDeleteTask();
  // Only null means that the task is missing. An undefined detail has not been read yet, and after
  // an error nothing is known, so neither may count as gone: TaskComments would give up its draft.
  const isGone = detail === null && !error;
  // A panel passes undefined, as the tab it sits in is not the task's own.
  useEditorTabTitle(layout === 'page' ? detail?.title : undefined);

  // TaskProperties and TaskAssignees are keyed by task, so pending writes of one task never show
  // on the next. TaskComments has no key on purpose, since it keeps drafts for several tasks, and
  // it stands outside the detail branch so that it stays mounted while detail is empty. The text
  // form gets the fresh task as long as the ids match, and otherwise the one saved when the edit
  // began.
  return (
    <article className={cn('flex flex-col gap-4', layout === 'page' ? 'max-w-3xl p-6' : 'p-4')}>
      <header className="flex items-start gap-1">
        <h2 className="min-w-0 flex-1 break-words font-semibold text-base">{detail?.title}</h2>
        {detail && canEdit && (
          <GlyphButton icon="pencil" label={t('common.edit')} onClick={() => setEdited(detail)} />
        )}
        {detail && canDelete && (
          <DeleteButton
            name={detail.title}
            message={t('common.recycled', { name: detail.title })}
            onDelete={() => remove(taskId).then(onDeleted)}
          />
        )}
        {onClose && <GlyphButton icon="close" label={t('common.close')} onClick={onClose} />}
      </header>
      {error && <ErrorState error={error} onRetry={refetch} />}
      {!detail && !error && isLoading && <LoadingState />}
      {isGone && <EmptyState title={t('tasks.detail.missingTask')} />}
      {detail && (
        <>
          {detail.clientId && (
            <p className="text-foreground-muted">
              <ClientLink clientId={detail.clientId} />
            </p>
          )}
          {detail.description && (
            <p className="whitespace-break-spaces break-words">{detail.description}</p>
          )}
          <TaskProperties key={taskId} task={detail} disabled={!canEdit} />
          <TaskSection title={t('tasks.detail.assignees')}>
            <fieldset disabled={!canEdit} className="min-w-0">
              <TaskAssignees key={taskId} taskId={taskId} assignments={assignments} />
            </fieldset>
          </TaskSection>
          <fieldset
            disabled={!canEdit}
            className="min-w-0 border-hairline border-t pt-4 empty:hidden"
          >
            <CustomFieldEditor entityType="task" entityId={taskId} compact />
          </fieldset>
          <TaskLinks taskId={taskId} />
        </>
      )}
      {edited && (
        <TaskTextForm
          task={detail?.id === edited.id ? detail : edited}
          onClose={() => setEdited(undefined)}
        />
      )}
      <div hidden={!detail}>
        <TaskSection title={t('tasks.detail.comments')}>
          <TaskComments taskId={taskId} isGone={isGone} />
        </TaskSection>
      </div>
    </article>
  );
}
