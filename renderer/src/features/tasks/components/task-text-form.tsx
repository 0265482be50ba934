/*
 * Edits the title and the description of an existing task in a dialog. The draft starts from the
 * task's values, is checked against the task schema, and is written as a pair of the edited and
 * the earlier columns.
 */
import { useTranslation } from 'react-i18next';
import { Input, Textarea } from '@/components/ui';
import { useDraftForm } from '@/hooks/use-draft-form';
import { writeEdit } from '@/lib/query/latest-row';
import { useUpdateTask } from '../hooks/use-task-writes';
import { formProblems, MAX_TITLE_LENGTH, taskFormSchema } from '../lib/task-forms';
import type { TaskDetail } from '../lib/task-models';
import { toastAndRethrow } from '../lib/toast-and-rethrow';
import { FormDialog } from './form-dialog';

/**
 * Gives the draft, its earlier values and a stored row one shape: ' Call ' becomes 'Call', and a
 * null description becomes ''. The description keeps its outer blanks.
 */
const columnsOf = ({
  title,
  description,
}: {
  title?: string | null;
  description?: string | null;
}) => ({
  title: title?.trim() ?? '',
  description: description ?? '',
});

export function TaskTextForm({ task, onClose }: { task: TaskDetail; onClose: () => void }) {
  const { t } = useTranslation();
  const update = useUpdateTask();
  // The dialog closes only once the write has succeeded; a rejected write goes to
  // `toastAndRethrow` and leaves `onClose` uncalled.
  const form = useDraftForm({
    initial: { title: task.title, description: task.description },
    shared: ['title', 'description'],
    validate: (values) => formProblems(taskFormSchema, values),
    save: (own, before) =>
      writeEdit('tasks', task.id, [columnsOf(own), columnsOf(before)], columnsOf, update).then(
        onClose,
        toastAndRethrow,
      ),
    discard: onClose,
    savesOnClose: true,
  });
  return (
    <FormDialog form={form} onClose={onClose}>
      <Input label={t('common.title')} maxLength={MAX_TITLE_LENGTH} {...form.field('title')} />
      <Textarea label={t('common.description')} rows={6} {...form.field('description')} />
    </FormDialog>
  );
}
