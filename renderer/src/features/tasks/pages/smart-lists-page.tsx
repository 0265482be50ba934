/*
 * Shows saved task filters as searchable cards and lets the user apply, create, edit or delete
 * them. Applying one opens the board with the list's id; creating and editing share one dialog,
 * where a null item means a new list. In that dialog the stored row becomes flat form values, and
 * saving turns those values back into columns. An edit hands over the new columns together with
 * those from before the change, so that it can be compared with the row as it is stored by then.
 */
import { TASK_STATUSES } from '@shared/tasks/vocabulary';
import { containsText } from '@shared/text/contains-text';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button, Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useOpened } from '@/hooks/use-entity';
import { writeEdit } from '@/lib/query/latest-row';
import { toggled } from '@/lib/toggled';
import { AssigneeSelect } from '../components/assignee-select';
import { CardPage } from '../components/card-page';
import { EpicSelect } from '../components/epic-select';
import { FormDialog } from '../components/form-dialog';
import {
  useCreateSmartList,
  useDeleteSmartList,
  useSmartLists,
  useUpdateSmartList,
} from '../hooks/use-smart-lists';
import { parseTaskFilterCriteria, toStoredCriteria } from '../lib/board-filters';
import { openBoard } from '../lib/open-board';
import { formProblems, MAX_TITLE_LENGTH, smartListFormSchema } from '../lib/task-forms';
import { priorityOptions } from '../lib/task-look';
import { type SmartListItem, toSmartListItem } from '../lib/task-models';
import { toastAndRethrow } from '../lib/toast-and-rethrow';

export function SmartListsPage() {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  // Three states in one value: undefined keeps the dialog closed, null opens it empty for a new
  // list, and an item opens it for editing. The check below must therefore compare with undefined,
  // as a plain truth test would never show the form for null.
  const [edited, setEdited] = useState<SmartListItem | null>();
  const { smartLists, ...query } = useSmartLists();
  const body = (list: SmartListItem) => (
    <>
      {list.isShared && <Badge variant="info">{t('tasks.smartLists.shared')}</Badge>}
      <Button
        size="sm"
        variant="secondary"
        className="ml-auto"
        onClick={() => openBoard({ smartListId: list.id })}
      >
        {t('tasks.smartLists.apply')}
      </Button>
    </>
  );
  return (
    <CardPage
      title={t('tasks.sidebar.smartLists')}
      table="smart_lists"
      createLabel={t('tasks.smartLists.create')}
      search={search}
      onSearch={setSearch}
      emptyText={t('tasks.smartLists.empty')}
      items={smartLists.filter(({ name, description }) => containsText(search, name, description))}
      query={query}
      nameOf={({ name }) => name}
      iconOf={() => 'filter'}
      deleteTexts={({ name }) => ({
        label: t('tasks.smartLists.deleteAriaLabel', { name }),
        title: t('tasks.smartLists.deleteConfirmTitle'),
        message: t('tasks.smartLists.deleteConfirmMessage', { name }),
      })}
      renderBody={body}
      onEdit={setEdited}
      onDelete={useDeleteSmartList()}
    >
      {edited !== undefined && (
        <SmartListForm opened={edited} onClose={() => setEdited(undefined)} />
      )}
    </CardPage>
  );
}

/**
 * Gives the form's starting values, and is used again on save to bring a stored row into the same
 * shape. For null the name and description are empty and sharing is off. The criteria are spread
 * last, so their keys sit beside the name instead of in a nested object, and the form can change
 * each of them alone.
 */
const smartListFormOf = (list: SmartListItem | null) => ({
  name: list?.name ?? '',
  description: list?.description ?? '',
  is_shared: list?.isShared ?? false,
  ...parseTaskFilterCriteria(list?.filterCriteria),
});

function SmartListForm({ opened, onClose }: { opened: SmartListItem | null; onClose: () => void }) {
  const { t } = useTranslation();
  // The rest of the form reads this value and not the prop. Whether it is null decides between
  // creating and updating, the label for creation, and whether closing saves.
  const list = useOpened('smartLists', opened, toSmartListItem);
  const create = useCreateSmartList();
  const update = useUpdateSmartList();
  // Turns form values into table columns. Only the name is trimmed: " Urgent " is written as
  // "Urgent", while a description keeps its spaces. The criteria are built with the stored ones at
  // hand, by default those of the opened list; a caller that holds a newer row must pass it as the
  // second argument.
  const toColumns = (values: ReturnType<typeof smartListFormOf>, stored = list) => ({
    name: values.name.trim(),
    description: values.description,
    is_shared: values.is_shared,
    filter_criteria: toStoredCriteria(values, stored?.filterCriteria),
  });
  const form = useDraftForm({
    initial: smartListFormOf(list),
    shared: ['name', 'description'],
    validate: (values) => formProblems(smartListFormSchema, values),
    // The values before the change go through the same conversion as the new ones. Differences
    // that the conversion removes, such as a space after the name, thus do not look like an edit.
    save(values, before) {
      const columns = toColumns(values);
      const written = list
        ? writeEdit(
            'smartLists',
            list.id,
            [columns, toColumns(before)],
            (row) => {
              // The row that arrives here may be newer than the opened list. It is passed along as
              // the stored item too, since the default would mix its values with the older
              // criteria.
              const stored = toSmartListItem(row);
              return toColumns(smartListFormOf(stored), stored);
            },
            update,
          )
        : create(columns);
      // The dialog closes only once the write has succeeded. A failed write goes to the second
      // handler instead, so the form stays open with what was typed.
      return written.then(onClose, toastAndRethrow);
    },
    discard: onClose,
    savesOnClose: list !== null,
  });
  // These values belong to controls that are not bound through form.field. Each of them hands only
  // its own key to form.change.
  const { statuses, assigneeId, epicId, overdue, is_shared } = form.values;
  return (
    <FormDialog createLabel={!list && t('tasks.smartLists.create')} form={form} onClose={onClose}>
      <Input label={t('common.name')} maxLength={MAX_TITLE_LENGTH} {...form.field('name')} />
      <Textarea label={t('common.description')} rows={2} {...form.field('description')} />
      <Select
        label={t('tasks.detail.priority')}
        options={priorityOptions(t, t('tasks.board.allPriorities'))}
        {...form.field('priority')}
      />
      <AssigneeSelect
        label={t('tasks.detail.assignees')}
        value={assigneeId}
        onChange={(id) => form.change({ assigneeId: id })}
      />
      <EpicSelect
        label={t('tasks.detail.epic')}
        none={t('tasks.board.allEpics')}
        value={epicId}
        onChange={(id) => form.change({ epicId: id })}
      />
      <FilterChips className="mx-0">
        {TASK_STATUSES.map((status) => (
          <FilterChip
            key={status}
            pressed={statuses.includes(status)}
            onClick={() =>
              form.change({
                statuses: toggled(statuses, status),
              })
            }
          >
            {t(`tasks.status.${status}`)}
          </FilterChip>
        ))}
      </FilterChips>
      <Checkbox
        label={t('tasks.smartLists.onlyOverdue')}
        checked={overdue}
        onChange={({ target }) => form.change({ overdue: target.checked })}
      />
      <Checkbox
        label={t('tasks.smartLists.shared')}
        checked={is_shared}
        onChange={({ target }) => form.change({ is_shared: target.checked })}
      />
    </FormDialog>
  );
}
