import { addDays, utcMidnight } from '@shared/days/civil-day';
import { containsText } from '@shared/text/contains-text';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { ReadView } from '@/components/read-view';
import { Button, EmptyState, SearchInput, Select } from '@/components/ui';
import { useLocalToday } from '@/hooks/use-client-day';
import { TaskVisibleList } from '../components/task-visible-list';
import { TimelineRow } from '../components/timeline-row';
import { useCompanyRows } from '../hooks/use-company-rows';
import { statusOptions } from '../lib/task-look';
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
