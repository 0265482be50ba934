/*
 * Creates a task template, or edits the one that was opened, in the same dialog. The row is turned
 * into form values that the inputs can hold, and on saving the values are turned back into
 * columns. Whether there is a row decides everything that differs: the create label, the kind of
 * write and whether closing saves.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { normalizeTaskPriority, normalizeTaskStatus } from '@shared/tasks/vocabulary';
import { useTranslation } from 'react-i18next';
import { Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useOpened } from '@/hooks/use-entity';
import { writeEdit } from '@/lib/query/latest-row';
import { useCreateTaskTemplate, useUpdateTaskTemplate } from '../hooks/use-task-templates';
import { textOf } from '../lib/board-filters';
import { formProblems, MAX_TITLE_LENGTH, taskTemplateFormSchema } from '../lib/task-forms';
import { priorityOptions, statusOptions } from '../lib/task-look';
import { toastAndRethrow } from '../lib/toast-and-rethrow';
import { FormDialog } from './form-dialog';

type Row = TableRow<'task_templates'>;

/**
 * Without a row this gives the blank form for a new template. Nulls become '' because the inputs
 * hold text, while priority and status are normalized first so that they fit the options of the
 * selects.
 */
const templateFormOf = (row: Row | undefined) => ({
  name: row?.name ?? '',
  description: row?.description ?? '',
  category: row?.category ?? '',
  default_priority: textOf(normalizeTaskPriority(row?.default_priority)),
  default_status: normalizeTaskStatus(row?.default_status),
  is_public: row?.is_public ?? false,
});

/**
 * Turns form values into columns, the reverse of `templateFormOf`. It needs the stored row as
 * well, since the title is not in the form and has to be derived from what is stored.
 */
function toColumns(values: ReturnType<typeof templateFormOf>, stored: Row) {
  const name = values.name.trim();
  // The title follows the name only while the two are equal. With both stored as 'Intake',
  // renaming to 'Welcome' changes both; with a stored title of 'First call', only the name
  // changes. An empty priority is written as null.
  return {
    ...values,
    name,
    default_priority: values.default_priority || null,
    // A title that somebody worded differently is not the name's to replace.
    title_template: stored.title_template === stored.name ? name : stored.title_template,
  };
}

interface TemplateFormProps {
  opened: Row | undefined;
  onClose: () => void;
}

/**
 * Expects `opened` to be undefined for a new template. The id to write to comes from `row`, which
 * `useOpened` derives from it.
 */
export function TemplateForm({ opened, onClose }: TemplateFormProps) {
  const { t } = useTranslation();
  const row = useOpened('taskTemplates', opened, (stored) => stored);
  const create = useCreateTaskTemplate();
  const update = useUpdateTaskTemplate();
  const form = useDraftForm({
    initial: templateFormOf(row),
    shared: ['name', 'description'],
    validate: (values) => formProblems(taskTemplateFormSchema, values),
    // An edit passes the new and the earlier values through `toColumns` with the same row, so
    // trimming and the title rule apply to both sides alike. A stored row goes through the same
    // two conversions. A new template has nothing to compare with and is parsed by the schema
    // instead.
    save(values, before) {
      const written = row
        ? writeEdit(
            'taskTemplates',
            row.id,
            [toColumns(values, row), toColumns(before, row)],
            (stored) => toColumns(templateFormOf(stored), stored),
            update,
          )
        : create(taskTemplateFormSchema.parse(values));
      // A failed write does not close the dialog, since `onClose` is only the success handler.
      return written.then(onClose, toastAndRethrow);
    },
    discard: onClose,
    savesOnClose: row !== undefined,
  });
  return (
    <FormDialog
      createLabel={!row && t('tasks.templates.createTemplate')}
      form={form}
      onClose={onClose}
    >
      <Input
        label={t('common.name')}
        placeholder={t('tasks.templates.namePlaceholder')}
        maxLength={MAX_TITLE_LENGTH}
        {...form.field('name')}
      />
      <Textarea
        label={t('common.description')}
        placeholder={t('tasks.templates.descriptionPlaceholder')}
        rows={2}
        {...form.field('description')}
      />
      <Input
        label={t('tasks.templates.category')}
        placeholder={t('tasks.templates.categoryPlaceholder')}
        {...form.field('category')}
      />
      <div className="grid grid-cols-2 gap-3">
        <Select
          label={t('tasks.detail.priority')}
          options={priorityOptions(t, t('tasks.templates.noPriority'))}
          {...form.field('default_priority')}
        />
        <Select
          label={t('tasks.detail.status')}
          options={statusOptions(t)}
          {...form.field('default_status')}
        />
      </div>
      <div className="flex flex-col gap-1">
        <Checkbox
          label={t('tasks.templates.public')}
          checked={form.values.is_public}
          onChange={({ target }) => form.change({ is_public: target.checked })}
        />
        <p className="text-2xs text-foreground-subtle">{t('tasks.templates.publicHint')}</p>
      </div>
    </FormDialog>
  );
}
