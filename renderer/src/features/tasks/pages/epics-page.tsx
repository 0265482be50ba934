import { groupBy } from '@shared/core/group-by';
import { isOneOf } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import { EPIC_STATUSES } from '@shared/tasks/vocabulary';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Input, Select, Textarea } from '@/components/ui';
import { ProgressBar } from '@/components/ui/progress-bar';
import { CustomFieldEditor } from '@/features/contracts/components/custom-field-editor';
import { useDraftForm } from '@/hooks/use-draft-form';
import { formatCalendarDate } from '@/lib/format';
import { useAuthStore } from '@/stores/auth-store';
import { CardPage } from '../components/card-page';
import { FormDialog } from '../components/form-dialog';
import { useCompanyRows } from '../hooks/use-company-rows';
import { useRowWrites } from '../hooks/use-row-writes';
import { useTasks } from '../hooks/use-tasks';
import { MAX_TITLE_LENGTH } from '../lib/task-forms';
import { wholePercent } from '../lib/task-models';
import { toastAndRethrow } from '../lib/toast-and-rethrow';

type Epic = TableRow<'epics'>;

const statusOf = (epic: Epic | null) => {
  const status = epic?.status;
  return isOneOf(EPIC_STATUSES, status) ? status : 'active';
};

export function EpicsPage() {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const [edited, setEdited] = useState<Epic | null>();
  const byEpic = groupBy(useTasks().tasks, ({ epicId }) => epicId);
  function body(epic: Epic) {
    const tasks = byEpic.get(epic.id) ?? [];
    const done = tasks.filter(({ status }) => status === 'done').length;
    const percent = wholePercent(done, tasks.length);
    return (
      <>
        <Badge>{t(`tasks.epics.status.${statusOf(epic)}`)}</Badge>
        {t('tasks.epics.progress', { done, total: tasks.length, percent })}
        {(epic.start_date || epic.end_date) && (
          <span className="ml-auto">
            {formatCalendarDate(epic.start_date)} – {formatCalendarDate(epic.end_date)}
          </span>
        )}
        <ProgressBar percent={percent} aria-label={epic.title ?? ''} className="w-full" />
      </>
    );
  }
  return (
    <CardPage<Epic>
      title={t('tasks.sidebar.epics')}
      table="epics"
      createLabel={t('tasks.epics.createEpic')}
      search={search}
      onSearch={setSearch}
      read={useCompanyRows('epics', 'title')}
      nameOf={({ title }) => title ?? ''}
      renderBody={body}
      onEdit={setEdited}
      onDelete={useRowWrites('epics').remove}
    >
      {edited !== undefined && <EpicForm epic={edited} onClose={() => setEdited(undefined)} />}
    </CardPage>
  );
}

function EpicForm({ epic, onClose }: { epic: Epic | null; onClose: () => void }) {
  const { t } = useTranslation();
  const userId = useAuthStore((auth) => auth.userId);
  const { save } = useRowWrites('epics');
  const form = useDraftForm({
    initial: {
      title: epic?.title ?? '',
      description: epic?.description ?? '',
      status: String(statusOf(epic)),
      start: dateOnly(epic?.start_date) ?? '',
      end: dateOnly(epic?.end_date) ?? '',
    },
    validate: ({ title, start, end }) => ({
      title: !title.trim() && t('tasks.form.titleRequired'),
      end: end !== '' && end < start && t('tasks.epics.endBeforeStart'),
    }),
    save: ({ start, end, ...rest }) =>
      save(
        epic?.id,
        { ...rest, start_date: start || null, end_date: end || null },
        { creator_id: userId },
      ).then(onClose, toastAndRethrow),
    discard: onClose,
  });
  return (
    <FormDialog
      title={t(epic ? 'common.edit' : 'tasks.epics.createEpic')}
      form={form}
      onClose={onClose}
    >
      <Input label={t('tasks.form.title')} maxLength={MAX_TITLE_LENGTH} {...form.field('title')} />
      <Textarea label={t('tasks.form.description')} rows={2} {...form.field('description')} />
      <Select
        label={t('tasks.detail.status')}
        options={EPIC_STATUSES.map((value) => ({ value, label: t(`tasks.epics.status.${value}`) }))}
        {...form.field('status')}
      />
      <Input type="date" label={t('tasks.detail.startDate')} {...form.field('start')} />
      <Input type="date" label={t('tasks.epics.endDate')} {...form.field('end')} />
      {epic && <CustomFieldEditor entityType="epic" entityId={epic.id} compact />}
    </FormDialog>
  );
}
