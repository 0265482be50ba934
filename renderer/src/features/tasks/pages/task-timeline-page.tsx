/*
 * Shows the tasks on a timeline whose window of days can be moved by weeks and resized. The page
 * reads tasks and their dependencies, turns them into timeline items with overdue marks, and gives
 * them to the timeline together with the window's start and length. Search text and status are
 * only held here and passed on, so the items are not rebuilt when a filter changes.
 */
import { addDays, utcMidnight } from '@shared/days/civil-day';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { ReadView } from '@/components/read-view';
import { Button, SearchInput, Select } from '@/components/ui';
import { TaskTimeline } from '../components/task-timeline';
import { useCompanyRows } from '../hooks/use-company-rows';
import { useTaskCalendarDay } from '../hooks/use-task-calendar-day';
import { useOverdueMarks } from '../hooks/use-tasks';
import { statusOptions } from '../lib/task-look';
import { DEFAULT_DAYS_VISIBLE, toTimelineItems, ZOOM_STEPS } from '../lib/timeline';

export function TaskTimelinePage() {
  const { t } = useTranslation();
  // Offset from today in whole weeks: negative is earlier, and 0 is what the today button
  // restores.
  const [weeks, setWeeks] = useState(0);
  const [days, setDays] = useState(DEFAULT_DAYS_VISIBLE);
  const [search, setSearch] = useState('');
  // An empty string is the value of the "all" option, so it stands for no status filter.
  const [status, setStatus] = useState('');
  const { today } = useTaskCalendarDay();
  const marked = useOverdueMarks();
  // A quarter of the window lies before today. With 28 days and weeks at 0, the start is 7 days
  // back; at weeks 1 it is 7 - 7 = 0, so today itself. A change of zoom therefore moves the start
  // as well.
  const start = utcMidnight(addDays(today, weeks * 7 - Math.floor(days / 4)));
  const rows = useCompanyRows('tasks');
  const { data: links } = useCompanyRows('taskDependencies');
  // Stays undefined until the tasks have arrived, which leaves the waiting state to ReadView.
  // Missing links count as none, so tasks can show before their dependencies are loaded.
  const tasks = useMemo(
    () => rows.data && toTimelineItems(rows.data, links ?? []).map(marked),
    [rows.data, links, marked],
  );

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
          aria-label={t('common.period')}
          value={String(days)}
          options={ZOOM_STEPS.map((each) => ({
            value: String(each),
            label: t('tasks.timeline.days', { days: each }),
          }))}
          onChange={({ target }) => setDays(Number(target.value))}
          className="w-28"
        />
      </div>
      <ReadView read={{ ...rows, data: tasks }}>
        {(all) => (
          <TaskTimeline tasks={all} start={start} days={days} search={search} status={status} />
        )}
      </ReadView>
    </PageFrame>
  );
}
