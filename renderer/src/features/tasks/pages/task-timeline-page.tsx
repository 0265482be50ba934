import { addDays, utcMidnight } from '@shared/days/civil-day';
import { containsText } from '@shared/text/contains-text';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { ReadView } from '@/components/read-view';
import { Button, EmptyState, SearchInput, Select, UIcon } from '@/components/ui';
import { useLocalToday } from '@/hooks/use-client-day';
import { cn } from '@/lib/cn';
import { OverdueMark, StatusBadge } from '../components/task-marks';
import { TaskVisibleList } from '../components/task-visible-list';
import { useCompanyRows } from '../hooks/use-company-rows';
import { useOpenTask } from '../hooks/use-open-task';
import { getPriorityColor, statusOptions } from '../lib/task-look';
import {
  computeBarPosition,
  DEFAULT_DAYS_VISIBLE,
  getWeekLabels,
  type TimelineItem,
  toTimelineItems,
  ZOOM_STEPS,
} from '../lib/timeline';

export function TaskTimelinePage() {
  const { t } = useTranslation();
  const [weeks, setWeeks] = useState(0);
  const [days, setDays] = useState(DEFAULT_DAYS_VISIBLE);
  const [search, setSearch] = useState('');
  const [status, setStatus] = useState('');
  const today = useLocalToday();
  const start = utcMidnight(addDays(today, weeks * 7 - Math.floor(days / 4)));
  const rows = useCompanyRows('tasks');
  const { data: links } = useCompanyRows('taskDependencies');
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is overdue changes with the day
  const tasks = useMemo(
    () => rows.data && toTimelineItems(rows.data, links ?? []),
    [rows.data, links, today],
  );

  function list(all: readonly TimelineItem[]) {
    if (all.length === 0) {
      return (
        <EmptyState
          icon="calendar"
          title={t('tasks.board.emptyTitle')}
          description={t('tasks.timeline.emptyHint')}
        />
      );
    }
    const items = all
      .filter((task) => containsText(search, task.title) && (!status || task.status === status))
      .map((task) => ({
        id: task.id,
        task,
        bar: computeBarPosition(task.startDate, task.endDate, start, days),
      }))
      .sort((a, b) => (a.bar?.left ?? 100) - (b.bar?.left ?? 100));
    if (items.length === 0) return <EmptyState icon="calendar" title={t('common.nothingFound')} />;
    return (
      <div>
        <div className="ml-[min(40%,384px)] flex pb-1 text-2xs text-foreground-subtle">
          {getWeekLabels(start, days).map((label, week) => (
            <span
              key={label}
              // The last week may be cut short, but its date has the page's inset as well.
              className="shrink-0 truncate border-hairline border-l pl-1 last:overflow-visible"
              style={{ width: `${(Math.min(7, days - week * 7) / days) * 100}%` }}
            >
              {label}
            </span>
          ))}
        </div>
        <TaskVisibleList
          items={items}
          scope={`${status} ${search}`}
          initialCount={100}
          renderItem={(item) => <TimelineRow {...item} />}
        />
      </div>
    );
  }
  return (
    <PageFrame title={t('tasks.sidebar.timeline')}>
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
          options={ZOOM_STEPS.map((each) => ({
            value: String(each),
            label: t('tasks.timeline.days', { days: each }),
          }))}
          onChange={({ target }) => setDays(Number(target.value))}
          className="w-28"
        />
      </div>
      <ReadView read={{ ...rows, data: tasks }}>{list}</ReadView>
    </PageFrame>
  );
}

interface TimelineRowProps {
  task: TimelineItem;
  bar: ReturnType<typeof computeBarPosition>;
}

function TimelineRow({ task, bar }: TimelineRowProps) {
  const { t } = useTranslation();
  const openTask = useOpenTask();
  return (
    <div className="flex h-8 items-center border-hairline border-t">
      <div className="flex w-[min(40%,384px)] shrink-0 items-center gap-2 pr-3">
        <span className="flex w-24 shrink-0">
          <StatusBadge status={task.status} />
        </span>
        <button
          type="button"
          title={task.title}
          onClick={() => openTask(task)}
          className="truncate hover:underline"
        >
          {task.title}
        </button>
        {task.dependencies.length > 0 && (
          <UIcon
            name="link"
            size={14}
            label={t('tasks.detail.dependencies')}
            className="shrink-0 text-foreground-muted"
          />
        )}
        {task.isOverdue && <OverdueMark className="ml-auto" />}
      </div>
      <div className="relative flex h-6 flex-1 items-center overflow-hidden text-2xs">
        <TimelineBar task={task} bar={bar} onOpen={() => openTask(task)} />
      </div>
    </div>
  );
}

function TimelineBar({ task, bar, onOpen }: TimelineRowProps & { onOpen: () => void }) {
  const { t } = useTranslation();
  if (!bar) {
    const hasDates = task.startDate || task.endDate;
    return (
      <i className="text-foreground-subtle">
        {t(hasDates ? 'tasks.timeline.outsideRange' : 'tasks.timeline.noDatesSet')}
      </i>
    );
  }
  return (
    <button
      type="button"
      title={task.title}
      onClick={onOpen}
      style={{
        left: `${bar.left}%`,
        width: `${bar.width}%`,
        borderColor: getPriorityColor(task.priority),
      }}
      className={cn(
        '@container absolute h-5 overflow-hidden rounded-inner border-l-3 px-1 text-left',
        task.status === 'done' ? 'bg-success-surface-strong' : 'bg-accent-surface-strong',
      )}
    >
      {task.progressPercent < 100 && (
        <span
          className="absolute inset-y-0 left-0 bg-success/50"
          style={{ width: `${task.progressPercent}%` }}
        />
      )}
      <span className="relative flex gap-1">
        {task.isOverdue && <b>!</b>}
        <span className="hidden truncate @min-[40px]:inline">{task.title}</span>
      </span>
    </button>
  );
}
