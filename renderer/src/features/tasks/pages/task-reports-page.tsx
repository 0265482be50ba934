/*
 * Shows figures, breakdowns, charts and tables on the tasks of a chosen period. The page holds
 * only the period; changing it gives the report hook a new argument, and the report is drawn from
 * what the read returns. The report itself has no state and does no sums: it maps each part of the
 * data to a tile, bar, chart or table and adds translated labels and colours.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { ReadView } from '@/components/read-view';
import { KpiRow } from '@/components/ui/kpi-row';
import { KpiTile } from '@/components/ui/kpi-tile';
import { Segments } from '@/components/ui/segments';
import { formatFixed } from '@/lib/format';
import { BreakdownBar } from '../components/reports/breakdown-bar';
import { SimpleBurndownChart, TrendChart } from '../components/reports/report-charts';
import { GeneratorTable, StaffTable } from '../components/reports/report-tables';
import { useTaskReport } from '../hooks/use-task-report';
import { getPriorityColor, getStatusColor } from '../lib/task-look';
import { type DateRange, RANGE_DAYS, type TaskReport } from '../lib/task-report';

/**
 * The order here is the order of the buttons. The constant type keeps each entry a literal, so
 * that it fits the range state. The entry for all has its own label and is not looked up in the
 * table of days.
 */
const RANGES = ['7d', '30d', '90d', 'all'] as const;

export function TaskReportsPage() {
  const { t } = useTranslation();
  // The first report covers 30 days, until the user picks another period.
  const [range, setRange] = useState<DateRange>('30d');
  return (
    <PageFrame
      title={t('tasks.sidebar.reports')}
      actions={
        <Segments
          aria-label={t('common.period')}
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
      className="gap-6"
    >
      <ReadView read={useTaskReport(range)}>{(report) => <Report {...report} />}</ReadView>
    </PageFrame>
  );
}

/**
 * Rendered by the read view once there is a report, so every part is present here, though its
 * lists may be empty.
 */
function Report({ summary, statuses, priorities, burndown, trend, staff, generators }: TaskReport) {
  const { t } = useTranslation();
  // The share of completed tasks appears only when there are tasks: with a total of 0 the
  // condition gives false and the tile has no line below its value. The overdue tile turns red
  // from the first overdue task. In both breakdowns the status or priority is taken out of the
  // item, and the remaining fields pass on unchanged beside the label and colour made from it. A
  // missing priority uses the word for none, while its colour is looked up with the missing value
  // itself.
  return (
    <>
      <KpiRow>
        <KpiTile
          icon="check-square"
          label={t('tasks.reports.totalTasks')}
          value={summary.totalTasks}
          sub={t('tasks.reports.counted')}
        />
        <KpiTile
          icon="check-circle"
          tone="success"
          label={t('tasks.reports.completed')}
          value={summary.completedTasks}
          sub={
            summary.totalTasks > 0 && t('tasks.reports.share', { percent: summary.completionRate })
          }
        />
        <KpiTile
          icon="alert-circle"
          tone={summary.overdueTasks > 0 ? 'danger' : 'default'}
          label={t('tasks.reports.overdue')}
          value={summary.overdueTasks}
          sub={t('tasks.reports.overdueNow')}
        />
        <KpiTile
          icon="clock"
          label={t('tasks.reports.avgCompletionDays')}
          value={formatFixed(summary.avgCompletionDays, 1)}
        />
      </KpiRow>
      <div className="grid grid-cols-2 gap-8">
        <Section title={t('tasks.reports.byStatus')}>
          <BreakdownBar
            items={statuses.map(({ status, ...share }) => ({
              ...share,
              label: t(`tasks.status.${status}`),
              color: getStatusColor(status),
            }))}
          />
        </Section>
        <Section title={t('tasks.reports.byPriority')}>
          <BreakdownBar
            items={priorities.map(({ priority, ...share }) => ({
              ...share,
              label: t(`tasks.priority.${priority ?? 'none'}`),
              color: getPriorityColor(priority),
            }))}
          />
        </Section>
        <Section title={t('tasks.reports.trend')}>
          <TrendChart points={trend} />
        </Section>
        <Section title={t('tasks.reports.burndown')}>
          <SimpleBurndownChart points={burndown} />
        </Section>
      </div>
      <Section title={t('tasks.reports.team')}>
        <StaffTable staff={staff} />
      </Section>
      <Section title={t('tasks.sidebar.generators')}>
        <GeneratorTable generators={generators} />
      </Section>
    </>
  );
}

/**
 * A grid item does not shrink below the width of its content by default. The minimum of 0 lets a
 * wide chart or table stay within its column instead of pushing the other one aside.
 */
const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="min-w-0">
    <h2 className="mb-2 font-semibold">{title}</h2>
    {children}
  </section>
);
