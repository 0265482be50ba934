import type { TableRow } from '@shared/sdk/table-row';
import { TASK_STATUSES } from '@shared/tasks/vocabulary';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button, Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { useDraftForm } from '@/hooks/use-draft-form';
import { screenTab } from '@/lib/tabs/tab-requests';
import { useAuthStore } from '@/stores/auth-store';
import { openTab } from '@/stores/layout-store';
import { CardPage } from '../components/card-page';
import { EpicSelect } from '../components/epic-select';
import { FormDialog } from '../components/form-dialog';
import { useRowWrites } from '../hooks/use-row-writes';
import { useSmartLists } from '../hooks/use-smart-lists';
import { asJsonObject, parseTaskFilterCriteria, toStoredCriteria } from '../lib/board-filters';
import { MAX_TITLE_LENGTH } from '../lib/task-forms';
import { priorityOptions } from '../lib/task-look';
import { toastAndRethrow } from '../lib/toast-and-rethrow';

type SmartList = TableRow<'smart_lists'>;

const apply = ({ id, filter_criteria }: SmartList) =>
  openTab(
    screenTab('task-board', 'tasks.sidebar.board', {
      request: crypto.randomUUID(),
      smartListId: id,
      filterCriteria: JSON.stringify(asJsonObject(filter_criteria)),
    }),
  );

export function SmartListsPage() {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const [edited, setEdited] = useState<SmartList | null>();
  const body = (list: SmartList) => (
    <>
      {list.is_shared && <Badge variant="info">{t('tasks.smartLists.shared')}</Badge>}
      <Button size="sm" variant="secondary" className="ml-auto" onClick={() => apply(list)}>
        {t('tasks.smartLists.apply')}
      </Button>
    </>
  );
  return (
    <CardPage<SmartList>
      title={t('tasks.sidebar.smartLists')}
      table="smart_lists"
      createLabel={t('tasks.smartLists.create')}
      search={search}
      onSearch={setSearch}
      read={useSmartLists()}
      nameOf={({ name }) => name ?? ''}
      renderBody={body}
      onEdit={setEdited}
      onDelete={useRowWrites('smartLists').remove}
    >
      {edited !== undefined && <SmartListForm list={edited} onClose={() => setEdited(undefined)} />}
    </CardPage>
  );
}

function SmartListForm({ list, onClose }: { list: SmartList | null; onClose: () => void }) {
  const { t } = useTranslation();
  const userId = useAuthStore((auth) => auth.userId);
  const { save } = useRowWrites('smartLists');
  const form = useDraftForm({
    initial: {
      name: list?.name ?? '',
      description: list?.description ?? '',
      is_shared: list?.is_shared ?? false,
      ...parseTaskFilterCriteria(list?.filter_criteria),
    },
    validate: ({ name }) => ({ name: !name.trim() && t('tasks.form.nameRequired') }),
    save: ({ name, description, is_shared, ...criteria }) =>
      save(
        list?.id,
        {
          name,
          description,
          is_shared,
          filter_criteria: toStoredCriteria(criteria, list?.filter_criteria),
        },
        { creator_id: userId },
      ).then(onClose, toastAndRethrow),
    discard: onClose,
  });
  const { statuses, epicId, overdue, is_shared } = form.values;
  return (
    <FormDialog
      title={t(list ? 'common.edit' : 'tasks.smartLists.create')}
      form={form}
      onClose={onClose}
    >
      <Input label={t('tasks.form.name')} maxLength={MAX_TITLE_LENGTH} {...form.field('name')} />
      <Textarea label={t('tasks.form.description')} rows={2} {...form.field('description')} />
      <Select
        label={t('tasks.detail.priority')}
        options={priorityOptions(t, t('tasks.board.allPriorities'))}
        {...form.field('priority')}
      />
      <EpicSelect
        label={t('tasks.detail.epic')}
        none={t('tasks.board.allEpics')}
        value={epicId}
        onChange={(id) => form.change({ epicId: id })}
      />
      <FilterChips>
        {TASK_STATUSES.map((status) => (
          <FilterChip
            key={status}
            pressed={statuses.includes(status)}
            onClick={() =>
              form.change({
                statuses: statuses.includes(status)
                  ? statuses.filter((other) => other !== status)
                  : [...statuses, status],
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
