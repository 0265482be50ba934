import { addDays, utcMidnight } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import { parseTaskDate } from '@shared/tasks/due-day';
import { toTaskListItem } from '@shared/tasks/task-list';
import { isTaskOpen, normalizeTaskStatus } from '@shared/tasks/vocabulary';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, EmptyState, PageHeader, SearchInput, Select } from '@/components/ui';
import { useLocalToday } from '@/hooks/use-client-day';
import { cn } from '@/lib/cn';
import { DATE_LOCALE } from '@/lib/format';
import { StatusBadge } from '../components/task-marks';
import { TaskVisibleList } from '../components/task-visible-list';
import { useCompanyRows } from '../hooks/use-company-rows';
import { useOpenTask } from '../hooks/use-open-task';
import { getPriorityColor, statusOptions } from '../lib/task-look';
import { computeBarPosition, getWeekLabels } from '../lib/timeline';

const ZOOMS = [7, 14, 30, 60, 90];

export function TaskTimelinePage() {
  const { t } = useTranslation();
  const [weeks, setWeeks] = useState(0);
  const [days, setDays] = useState(30);
  const [search, setSearch] = useState('');
  const [status, setStatus] = useState('');
  const start = utcMidnight(addDays(useLocalToday(), weeks * 7 - Math.floor(days / 4)));
  const needle = search.trim().toLowerCase();
  const barOf = (row: TableRow<'tasks'>) =>
    computeBarPosition(parseTaskDate(row.start_date), parseTaskDate(row.due_date), start, days);

  function list(all: readonly TableRow<'tasks'>[]) {
    const items = all
      .filter(
        (row) =>
          (row.title ?? '').toLowerCase().includes(needle) &&
          (!status || normalizeTaskStatus(row.status) === status),
      )
      .map((row) => ({ id: row.id, row, bar: barOf(row) }))
      .sort((a, b) => (a.bar?.left ?? 100) - (b.bar?.left ?? 100));
    if (items.length === 0) return <EmptyState icon="calendar" title={t('common.nothingFound')} />;
    return (
      <div>
        <div className="ml-80 flex pb-1 text-2xs text-foreground-subtle">
          {getWeekLabels(start, days, DATE_LOCALE).map((label) => (
            <span
              key={label}
              className="shrink-0 truncate border-hairline border-l pl-1 last:shrink"
              style={{ width: `${700 / days}%` }}
            >
              {label}
            </span>
          ))}
        </div>
        <TaskVisibleList
          items={items}
          scope={`${status} ${needle}`}
          initialCount={100}
          renderItem={(item) => <TimelineRow {...item} />}
        />
      </div>
    );
  }
  return (
    <div className="flex flex-col gap-4 p-6">
      <PageHeader variant="compact" title={t('tasks.sidebar.timeline')} />
      <div className="flex flex-wrap gap-2">
        <SearchInput
          value={search}
          onChange={setSearch}
          placeholder={t('common.search')}
          className="w-52"
        />
        <Select
          aria-label={t('tasks.detail.status')}
          value={status}
          options={[{ value: '', label: t('tasks.daily.all') }, ...statusOptions(t)]}
          onChange={({ target }) => setStatus(target.value)}
          className="w-36"
        />
        <Button variant="secondary" className="ml-auto" onClick={() => setWeeks(weeks - 1)}>
          {t('tasks.timeline.earlier')}
        </Button>
        <Button variant="secondary" onClick={() => setWeeks(0)}>
          {t('tasks.daily.today')}
        </Button>
        <Button variant="secondary" onClick={() => setWeeks(weeks + 1)}>
          {t('tasks.timeline.later')}
        </Button>
        <Select
          aria-label={t('tasks.timeline.zoom')}
          value={String(days)}
          options={ZOOMS.map((each) => ({
            value: String(each),
            label: t('tasks.timeline.days', { days: each }),
          }))}
          onChange={({ target }) => setDays(Number(target.value))}
          className="w-28"
        />
      </div>
      <ReadView<readonly TableRow<'tasks'>[]> read={useCompanyRows('tasks')}>{list}</ReadView>
    </div>
  );
}

function TimelineRow({
  row,
  bar,
}: {
  row: TableRow<'tasks'>;
  bar: ReturnType<typeof computeBarPosition>;
}) {
  const { t } = useTranslation();
  const openTask = useOpenTask();
  const task = toTaskListItem(row);
  return (
    <div className="flex h-8 items-center border-hairline border-t">
      <div className="flex w-80 shrink-0 items-center gap-2 pr-2">
        <StatusBadge status={task.status} />
        <button
          type="button"
          title={task.title}
          onClick={() => openTask(task)}
          className="truncate hover:underline"
        >
          {task.title}
        </button>
      </div>
      <div className="relative flex h-6 flex-1 items-center overflow-hidden text-2xs">
        {bar ? (
          <button
            type="button"
            title={task.title}
            onClick={() => openTask(task)}
            style={{
              left: `${bar.left}%`,
              width: `${bar.width}%`,
              borderColor: getPriorityColor(task.priority),
            }}
            className={cn(
              'absolute h-5 truncate rounded-sm border-l-3 px-1 text-left text-on-accent',
              task.status === 'done' ? 'bg-success' : 'bg-accent',
            )}
          >
            {isTaskOpen(task.status) && task.status !== 'todo' && (
              <span className="absolute inset-y-0 left-0 w-1/2 bg-success/50" />
            )}
            <span className="relative">
              {task.isOverdue && <b>! </b>}
              {task.title}
            </span>
          </button>
        ) : (
          <i className="text-foreground-subtle">
            {t(
              row.start_date || row.due_date
                ? 'tasks.timeline.outsideRange'
                : 'tasks.timeline.noDatesSet',
            )}
          </i>
        )}
      </div>
    </div>
  );
}
