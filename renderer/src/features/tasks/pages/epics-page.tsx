/*
 * Lists epics as cards with period, status and progress, and holds the form that creates or edits
 * one. Search text and status go to the query hook, so the page shows the epics as they come back.
 * The `edited` state links the two parts: a card or the create button sets it, and the form clears
 * it on closing. Values pass between list item, form fields and columns through epicFormOf and
 * toEpicColumns.
 */
import { EPIC_STATUSES } from '@shared/tasks/vocabulary';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Input, Select, Textarea } from '@/components/ui';
import { FilterChip } from '@/components/ui/filter-chips';
import { ProgressBar } from '@/components/ui/progress-bar';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useOpened } from '@/hooks/use-entity';
import { formatCalendarDate } from '@/lib/format';
import { writeEdit } from '@/lib/query/latest-row';
import { CardPage } from '../components/card-page';
import { CustomFieldEditor } from '../components/custom-field-editor';
import { FormDialog } from '../components/form-dialog';
import {
  toEpicColumns,
  useCreateEpic,
  useDeleteEpic,
  useEpics,
  useUpdateEpic,
} from '../hooks/use-epics';
import { epicFormSchema, formProblems, MAX_TITLE_LENGTH } from '../lib/task-forms';
import { type EpicListItem, toEpicListItem } from '../lib/task-models';
import { toastAndRethrow } from '../lib/toast-and-rethrow';

export function EpicsPage() {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const [status, setStatus] = useState('');
  // Undefined keeps the form closed, null opens it for a new epic, and an item opens it for that
  // epic.
  const [edited, setEdited] = useState<EpicListItem | null>();
  // An empty status stands for no filter; the chips set it back to that when the active one is
  // pressed again.
  const { epics, ...query } = useEpics({ search, status });
  // The period's text depends on which dates exist: both dates give `both`, a start alone `from`,
  // an end alone `until`. Without either, the line is left out.
  const body = (epic: EpicListItem) => (
    <>
      {(epic.startDate || epic.endDate) && (
        <span className="w-full">
          {t(`tasks.epics.period.${epic.startDate ? (epic.endDate ? 'both' : 'from') : 'until'}`, {
            start: formatCalendarDate(epic.startDate),
            end: formatCalendarDate(epic.endDate),
          })}
        </span>
      )}
      <Badge>{t(`tasks.epics.status.${epic.status}`)}</Badge>
      {t('tasks.epics.progress', {
        done: epic.completedTaskCount,
        total: epic.taskCount,
        percent: epic.progressPercent,
      })}
      <ProgressBar percent={epic.progressPercent} tone="success" aria-label={epic.title} />
    </>
  );
  return (
    <CardPage
      title={t('tasks.sidebar.epics')}
      table="epics"
      createLabel={t('tasks.epics.createEpic')}
      emptyText={t('tasks.epics.empty')}
      search={search}
      onSearch={setSearch}
      isFiltered={status !== ''}
      filters={EPIC_STATUSES.map((each) => (
        <FilterChip
          key={each}
          pressed={status === each}
          onClick={() => setStatus(status === each ? '' : each)}
        >
          {t(`tasks.epics.status.${each}`)}
        </FilterChip>
      ))}
      items={epics}
      query={query}
      nameOf={({ title }) => title}
      iconOf={() => 'flag'}
      renderBody={body}
      onEdit={setEdited}
      deleteTexts={({ title }) => ({
        message: t('tasks.smartLists.deleteConfirmMessage', { name: title }),
      })}
      onDelete={useDeleteEpic()}
    >
      {edited !== undefined && <EpicForm opened={edited} onClose={() => setEdited(undefined)} />}
    </CardPage>
  );
}

/**
 * Gives the form its values, with blanks and the status `active` for a new epic. The save below
 * also runs fresh rows through it, so a field added here must be known to toEpicColumns as well if
 * it is to be stored.
 */
const epicFormOf = (epic: EpicListItem | null) => ({
  title: epic?.title ?? '',
  description: epic?.description ?? '',
  status: epic?.status ?? 'active',
  start_date: epic?.startDate ?? '',
  end_date: epic?.endDate ?? '',
});

function EpicForm({ opened, onClose }: { opened: EpicListItem | null; onClose: () => void }) {
  const { t } = useTranslation();
  // Follows the stored epic by way of useOpened and not just the item that was clicked, so that a
  // colleague's change reaches the open form even when the list no longer shows the epic.
  const epic = useOpened('epics', opened, toEpicListItem);
  const create = useCreateEpic();
  const update = useUpdateEpic();
  // The initial values are derived anew on each render, so they follow `epic` when its row
  // changes.
  const form = useDraftForm({
    initial: epicFormOf(epic),
    shared: ['title', 'description'],
    validate: (values) => formProblems(epicFormSchema, values),
    save(values, before) {
      // Parsing gives the data in the schema's output form; it is the same schema that `validate`
      // uses, so both agree on what is valid.
      const data = epicFormSchema.parse(values);
      // An existing epic is written as an edit: writeEdit gets the new and the earlier columns and
      // a function that brings a row into the same shape. All three must go through toEpicColumns,
      // or a mere difference in form would look like a change. A new epic has nothing to compare
      // with and is created outright.
      const written = epic
        ? writeEdit(
            'epics',
            epic.id,
            [toEpicColumns(data), toEpicColumns(before)],
            (row) => toEpicColumns(epicFormOf(toEpicListItem(row))),
            update,
          )
        : create(data);
      // The form closes only after a successful write. On failure the handler shows the error and
      // throws it again, so the returned promise still rejects and the caller does not take the
      // save for done.
      return written.then(onClose, toastAndRethrow);
    },
    discard: onClose,
    savesOnClose: epic !== null,
  });
  // Custom fields hang on the id of a stored epic, so their editor is missing until the epic
  // exists. For a stored epic createLabel is false.
  return (
    <FormDialog
      createLabel={!epic && t('tasks.epics.createEpic')}
      form={form}
      onClose={onClose}
      below={epic && <CustomFieldEditor entityType="epic" entityId={epic.id} compact />}
    >
      <Input
        label={t('common.title')}
        placeholder={t('tasks.epics.titlePlaceholder')}
        maxLength={MAX_TITLE_LENGTH}
        {...form.field('title')}
      />
      <Textarea
        label={t('common.description')}
        placeholder={t('tasks.epics.descriptionPlaceholder')}
        rows={2}
        {...form.field('description')}
      />
      <Select
        label={t('tasks.detail.status')}
        options={EPIC_STATUSES.map((value) => ({ value, label: t(`tasks.epics.status.${value}`) }))}
        {...form.field('status')}
      />
      <div className="grid grid-cols-2 gap-3">
        <Input type="date" label={t('tasks.detail.startDate')} {...form.field('start_date')} />
        <Input type="date" label={t('tasks.epics.endDate')} {...form.field('end_date')} />
      </div>
    </FormDialog>
  );
}
