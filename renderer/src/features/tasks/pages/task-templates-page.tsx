import type { TableRow } from '@shared/sdk/table-row';
import { normalizeTaskPriority, normalizeTaskStatus } from '@shared/tasks/vocabulary';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { LibraryFolderBar } from '@/components/library/library-folder-bar';
import { useTemplateFolders } from '@/components/library/use-template-folders';
import { Badge, Button, Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { PageNavigation } from '@/components/ui/page-navigation';
import type { PageProps } from '@/features/contribution';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useLibrarySelection } from '@/hooks/use-library-selection';
import { useLibraryTemplates } from '@/hooks/use-library-templates';
import { useTablePermission } from '@/hooks/use-table-permission';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { CardPage } from '../components/card-page';
import { FormDialog } from '../components/form-dialog';
import { useOpenTask } from '../hooks/use-open-task';
import { useRowWrites } from '../hooks/use-row-writes';
import { textOf } from '../lib/board-filters';
import { MAX_TITLE_LENGTH } from '../lib/task-forms';
import { priorityOptions, statusOptions } from '../lib/task-look';
import {
  TASK_LIBRARY,
  type TaskTemplateListItem,
  toTaskTemplateListItem,
} from '../lib/template-library';
import { toastAndRethrow } from '../lib/toast-and-rethrow';

export function TaskTemplatesPage({ params }: PageProps) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const [edited, setEdited] = useState<TaskTemplateListItem | null>();
  const { canCreate } = useTablePermission('task_templates');
  const folders = useTemplateFolders('task', { canCopy: canCreate });
  const { templates, paging, isLoading, ...read } = useLibraryTemplates(
    TASK_LIBRARY,
    search.trim(),
  );
  const { data: selected } = useLibrarySelection('taskTemplates', textOf(params.templateId));
  const shown =
    selected && !selected.deleted_at
      ? [toTaskTemplateListItem(selected), ...templates.filter(({ id }) => id !== selected.id)]
      : templates;
  const apply = useIpcMutation((id: string) => ipc.taskTemplates.apply(id), {
    invalidate: [queryKeys.tasks.all(), queryKeys.taskTemplates.all()],
    onSuccess: useOpenTask(),
  });
  const body = ({ id, name, row }: TaskTemplateListItem) => (
    <>
      {id === selected?.id && <Badge variant="accent">{t('tasks.templates.selected')}</Badge>}
      {row.category && <Badge>{row.category}</Badge>}
      <span className="mr-auto">{t('tasks.templates.used', { times: row.usage_count ?? 0 })}</span>
      {folders.templateActions(id, name)}
      <Button
        size="sm"
        variant="secondary"
        disabled={apply.isPending}
        onClick={() => apply.mutate(id)}
      >
        {t('tasks.templates.use')}
      </Button>
    </>
  );
  return (
    <CardPage<TaskTemplateListItem>
      title={t('tasks.sidebar.templatesTabTitle')}
      table="task_templates"
      createLabel={t('tasks.templates.createTemplate')}
      search={search}
      onSearch={setSearch}
      read={{ ...read, data: isLoading || read.error ? undefined : shown }}
      nameOf={({ name }) => name}
      renderBody={body}
      cardProps={({ id, name }) => folders.itemDragProps(id, name)}
      onEdit={setEdited}
      onDelete={useRowWrites('taskTemplates').remove}
    >
      <LibraryFolderBar folders={folders} searchActive={search.trim() !== ''} />
      <PageNavigation paging={paging} />
      {edited !== undefined && (
        <TemplateForm row={edited?.row} onClose={() => setEdited(undefined)} />
      )}
    </CardPage>
  );
}

function TemplateForm({
  row,
  onClose,
}: {
  row: TableRow<'task_templates'> | undefined;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  const { userId, companyId } = useAuthStore();
  const { save } = useRowWrites('taskTemplates');
  const form = useDraftForm({
    initial: {
      name: row?.name ?? '',
      description: row?.description ?? '',
      category: row?.category ?? '',
      priority: textOf(normalizeTaskPriority(row?.default_priority)),
      default_status: textOf(normalizeTaskStatus(row?.default_status)),
      is_public: row?.is_public ?? false,
    },
    validate: ({ name }) => ({ name: !name.trim() && t('tasks.form.nameRequired') }),
    save: ({ priority, ...fields }) =>
      save(
        row?.id,
        {
          ...fields,
          default_priority: priority || null,
          ...(row?.title_template === row?.name && { title_template: fields.name }),
        },
        { organization_id: companyId, created_by: userId, tags: [], usage_count: 0, version: 1 },
      ).then(onClose, toastAndRethrow),
    discard: onClose,
  });
  return (
    <FormDialog
      title={t(row ? 'common.edit' : 'tasks.templates.createTemplate')}
      form={form}
      onClose={onClose}
    >
      <Input label={t('tasks.form.name')} maxLength={MAX_TITLE_LENGTH} {...form.field('name')} />
      <Textarea label={t('tasks.form.description')} rows={2} {...form.field('description')} />
      <Input label={t('tasks.templates.category')} {...form.field('category')} />
      <Select
        label={t('tasks.detail.priority')}
        options={priorityOptions(t, t('tasks.priority.none'))}
        {...form.field('priority')}
      />
      <Select
        label={t('tasks.detail.status')}
        options={statusOptions(t)}
        {...form.field('default_status')}
      />
      <Checkbox
        label={t('tasks.templates.public')}
        checked={form.values.is_public}
        onChange={({ target }) => form.change({ is_public: target.checked })}
      />
    </FormDialog>
  );
}
