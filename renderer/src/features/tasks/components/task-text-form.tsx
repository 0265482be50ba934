import { useTranslation } from 'react-i18next';
import { Input, Textarea } from '@/components/ui';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useUpdateTask } from '../hooks/use-task-writes';
import { formProblems, MAX_TITLE_LENGTH, taskFormSchema } from '../lib/task-forms';
import type { TaskDetail } from '../lib/task-models';
import { toastAndRethrow } from '../lib/toast-and-rethrow';
import { FormDialog } from './form-dialog';

export function TaskTextForm({ task, onClose }: { task: TaskDetail; onClose: () => void }) {
  const { t } = useTranslation();
  const update = useUpdateTask();
  const form = useDraftForm({
    initial: { title: task.title, description: task.description },
    shared: ['title', 'description'],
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
