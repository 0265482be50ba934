/*
 * Shows the task templates as cards in folders, with search, paging and a button that creates a
 * task from a template and opens it. The parameters can name a template, which is then marked and
 * put first, and a selection request scrolls to the top of the list. Folder moves, copies and
 * dragging come from the folder hook, which the page connects to each card.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { LibraryFolderBar } from '@/components/library/library-folder-bar';
import { useTemplateFolders } from '@/components/library/use-template-folders';
import { Badge, Button } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import type { PageProps } from '@/features/contribution';
import { useAction } from '@/hooks/use-action';
import { useLibrarySelection } from '@/hooks/use-library-selection';
import { useStateFromParams } from '@/hooks/use-state-from-params';
import { useTablePermission } from '@/hooks/use-table-permission';
import { useLibraryNavigation } from '@/stores/library-store';
import { CardPage } from '../components/card-page';
import { TemplateForm } from '../components/template-form';
import { useOpenTask } from '../hooks/use-open-task';
import {
  useCreateTaskFromTemplate,
  useDeleteTaskTemplate,
  useTaskTemplates,
} from '../hooks/use-task-templates';
import { textOf } from '../lib/board-filters';
import { type TaskTemplateListItem, toTaskTemplateListItem } from '../lib/template-library';

export function TaskTemplatesPage({ params }: PageProps) {
  const { templateId, selectionRequest } = params;
  const { t } = useTranslation();
  const [{ search }, change] = useStateFromParams(params, () => ({ search: '' }));
  // Undefined keeps the form closed, null opens it for a new template, and an item opens it with
  // that item's row.
  const [edited, setEdited] = useState<TaskTemplateListItem | null>();
  const { canCreate } = useTablePermission('task_templates');
  // Copying a template creates one, so it depends on the same right as creating.
  const folders = useTemplateFolders('task', { canCopy: canCreate });
  const { templates, paging, ...query } = useTaskTemplates({ search });
  const createTask = useCreateTaskFromTemplate();
  const openTask = useOpenTask();
  const { run, isBusy } = useAction();

  // The selected template comes first, also when it belongs on another page of the list.
  const { data: selected } = useLibrarySelection('taskTemplates', textOf(templateId));
  // The selected template is moved to the front only in the view of all folders and without a
  // search. Elsewhere it could appear in a folder or a result that it does not belong to. A search
  // of spaces counts as none.
  const showsAll = useLibraryNavigation('task').all && search.trim() === '';
  // The selected one is removed from the page before it is put in front, or it would appear twice
  // with the same id. With a, b and c on the page, selecting b gives b, a, c, and selecting d from
  // another page gives d, a, b, c.
  const shown =
    showsAll && selected
      ? [toTaskTemplateListItem(selected), ...templates.filter(({ id }) => id !== selected.id)]
      : templates;
  const top = useRef<HTMLDivElement>(null);
  // Depends on the request and not on the template, so a new request for the same template scrolls
  // again. With nearest, nothing moves if the top is already in view.
  useEffect(() => {
    if (selectionRequest) top.current?.scrollIntoView({ block: 'nearest' });
  }, [selectionRequest]);

  // The task is opened only after it has been created. The busy state is shared by all cards, so
  // while one task is being created no other can be started.
  const body = ({ id, name, category, usageCount }: TaskTemplateListItem) => (
    <>
      {id === templateId && <Badge variant="accent">{t('tasks.templates.selected')}</Badge>}
      {category && <Badge>{category}</Badge>}
      <span className="mr-auto">{t('tasks.templates.used', { times: usageCount })}</span>
      {folders.templateActions(id, name)}
      <Button
        size="sm"
        variant="secondary"
        disabled={isBusy}
        onClick={() => run(() => createTask(id).then(openTask))}
      >
        {t('tasks.templates.use')}
      </Button>
    </>
  );
  // The data state is derived again here: it needs the loading to be over and either no error or
  // some templates. A failed first load therefore does not count as an empty library, while
  // templates that are still there after a later error stay visible.
  return (
    <CardPage
      title={t('tasks.sidebar.templatesTabTitle')}
      table="task_templates"
      createLabel={t('tasks.templates.createTemplate')}
      readOnlyHint={t('tasks.templates.readOnlyHint')}
      emptyText={t('tasks.templates.empty')}
      search={search}
      onSearch={(text) => change({ search: text })}
      folders={folders}
      items={shown}
      query={{ ...query, hasData: !query.isLoading && (!query.error || templates.length > 0) }}
      nameOf={({ name }) => name}
      iconOf={() => 'file-copy'}
      renderBody={body}
      cardProps={({ id, name }) => folders.itemDragProps(id, name)}
      onEdit={setEdited}
      onDelete={useDeleteTaskTemplate()}
      footer={<PageNavigation paging={paging} />}
    >
      <div ref={top}>
        <LibraryFolderBar folders={folders} searchActive={search.trim() !== ''} />
      </div>
      {edited !== undefined && (
        <TemplateForm opened={edited?.row} onClose={() => setEdited(undefined)} />
      )}
    </CardPage>
  );
}
