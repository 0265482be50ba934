import { addDays, earlierDay } from '@shared/days/civil-day';
import { localDay } from '@shared/days/client-day';
import { TASK_PRIORITIES, TASK_STATUSES } from '@shared/tasks/vocabulary';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { MiniLineChart } from '@/components/charts';
import { ErrorState, PageHeader, StatTable } from '@/components/ui';
import { KpiTile } from '@/components/ui/kpi-tile';
import { LoadingState } from '@/components/ui/loading-state';
import { ProgressBar } from '@/components/ui/progress-bar';
import { Segments } from '@/components/ui/segments';
import { useLocalToday } from '@/hooks/use-client-day';
import { formatDayMonth, formatFixed } from '@/lib/format';
import { useStaffRoster } from '../hooks/use-staff-roster';
import { useTasks } from '../hooks/use-tasks';
import { wholePercent } from '../lib/task-models';
import {
  computeBurndownData,
  computeReportSummary,
  computeTrendData,
  type DateRange,
  filterTasksByDateRange,
  RANGE_DAYS,
} from '../lib/task-report';

const RANGES = ['7d', '30d', '90d', 'all'] as const;
const FIGURES = ['totalTasks', 'completedTasks', 'overdueTasks', 'completionRate'] as const;

export function TaskReportsPage() {
  const { t } = useTranslation();
  const [range, setRange] = useState<DateRange>('30d');
  const list = useTasks();
  const roster = useStaffRoster();
  const today = useLocalToday();
  if (!list.hasData)
    return list.error ? <ErrorState error={list.error} onRetry={list.refetch} /> : <LoadingState />;

  const tasks = filterTasksByDateRange(list.tasks, range, Date.now());
  const summary = computeReportSummary(tasks);
  // The list is sorted newest first.
  const start =
    range === 'all'
      ? earlierDay(localDay(tasks.at(-1)?.createdAt) ?? today, today)
      : addDays(today, -RANGE_DAYS[range]);
  const burndown = computeBurndownData(tasks, start, today);
  const staff = roster.map((member) => ({
    ...member,
    ...computeReportSummary(tasks.filter(({ assigneeIds }) => assigneeIds.includes(member.id))),
  }));
  const bar = (label: string, count: number) => (
    <div key={label} className="figures grid h-7 grid-cols-[6rem_1fr_5rem] items-center gap-3">
      {label}
      <ProgressBar aria-label={label} percent={wholePercent(count, tasks.length)} />
      <span className="text-right text-foreground-muted">
        {count} · {wholePercent(count, tasks.length)} %
      </span>
    </div>
  );
  return (
    <div className="flex flex-col gap-6 p-6">
      <PageHeader
        variant="compact"
        title={t('tasks.sidebar.reports')}
        actions={
          <Segments
            aria-label={t('tasks.timeline.zoom')}
            value={range}
            onChange={setRange}
            options={RANGES.map((value) => ({
              value,
              label:
                value === 'all'
                  ? t('tasks.daily.all')
                  : t('tasks.timeline.days', { days: RANGE_DAYS[value] }),
            }))}
          />
        }
      />
      <div className="grid grid-cols-5 gap-3">
        {FIGURES.map((key) => (
          <KpiTile key={key} label={t(`tasks.reports.${key}`)} value={summary[key]} />
        ))}
        <KpiTile
          label={t('tasks.reports.avgCompletionDays')}
          value={formatFixed(summary.avgCompletionDays, 1)}
        />
      </div>
      <div className="grid grid-cols-2 gap-8">
        <div>
          {TASK_STATUSES.map((status) =>
            bar(t(`tasks.status.${status}`), tasks.filter((task) => task.status === status).length),
          )}
        </div>
        <div>
          {[...TASK_PRIORITIES, null].map((priority) =>
            bar(
              t(`tasks.priority.${priority ?? 'none'}`),
              tasks.filter((task) => task.priority === priority).length,
            ),
          )}
        </div>
      </div>
      <ReportChart points={burndown} keys={['remaining', 'ideal']} />
      <ReportChart
        points={computeTrendData(tasks, start, today)}
        keys={['created', 'completedTasks']}
      />
      <StatTable
        rows={staff}
        rowKey={({ id }) => id}
        empty={t('tasks.staffPicker.noStaff')}
        columns={[
          {
            id: 'name',
            header: t('tasks.reports.teamMember'),
            cell: ({ displayName }) => displayName,
          },
          ...FIGURES.map((id) => ({
            id,
            header: t(`tasks.reports.${id}`),
            align: 'right' as const,
            cell: (row: (typeof staff)[number]) => row[id],
          })),
        ]}
      />
    </div>
  );
}

interface ReportChartProps<Key extends string> {
  points: readonly (Record<Key, number> & { date: string })[];
  keys: readonly [Key, Key];
}

function ReportChart<Key extends 'remaining' | 'ideal' | 'created' | 'completedTasks'>({
  points,
  keys,
}: ReportChartProps<Key>) {
  const { t } = useTranslation();
  const labels = {
    remaining: t('tasks.reports.remaining'),
    ideal: t('tasks.reports.ideal'),
    created: t('tasks.reports.created'),
    completedTasks: t('tasks.reports.completedTasks'),
  };
  const series = keys.map((key, index) => ({
    label: labels[key],
    color: index === 0 ? 'var(--color-accent)' : 'var(--color-foreground-subtle)',
    points: points.map((point) => ({ label: formatDayMonth(point.date), value: point[key] })),
  }));
  return (
    <figure>
      <MiniLineChart height={200} showXLabels showYLabels series={series} />
      <figcaption className="flex gap-4 text-2xs text-foreground-muted">
        {series.map(({ label, color }) => (
          <span key={label} className="flex items-center gap-2">
            <span className="h-0.5 w-4" style={{ background: color }} />
            {label}
          </span>
        ))}
      </figcaption>
    </figure>
  );
}
