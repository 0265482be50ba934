import { useTranslation } from 'react-i18next';
import { Avatar, Badge, StatTable } from '@/components/ui';
import { ProgressBar } from '@/components/ui/progress-bar';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { openBoard } from '../../lib/open-board';
import type { GeneratorMetric, StaffTaskMetric } from '../../lib/task-report';

const rateTone = (rate: number) => (rate >= 80 ? 'success' : rate >= 50 ? 'warning' : 'danger');

export function StaffTable({ staff }: { staff: readonly StaffTaskMetric[] }) {
  const { t } = useTranslation();
  const nameOf = useColleagueNameResolver();
  return (
    <StatTable
      rows={staff}
      rowKey={({ userId }) => userId}
      empty={t('tasks.reports.noStaffData')}
      columns={[
        {
          id: 'name',
          header: t('tasks.reports.teamMember'),
          cell: ({ userId, avatarUrl, displayName }) => (
            <button
              type="button"
              onClick={() => openBoard({ filterCriteria: JSON.stringify({ assignee_id: userId }) })}
              className="flex items-center gap-2 rounded-control hover:underline"
            >
              <Avatar src={avatarUrl} name={displayName} size="sm" />
              {nameOf(userId)}
            </button>
          ),
        },
        {
          id: 'assigned',
          header: t('tasks.reports.assigned'),
          align: 'right',
          cell: (row) => row.assigned,
        },
        {
          id: 'completed',
          header: t('tasks.reports.completed'),
          align: 'right',
          cell: (row) => <span className="text-success-ink">{row.completed}</span>,
        },
        {
          id: 'overdue',
          header: t('tasks.reports.overdue'),
          align: 'right',
          cell: ({ overdue }) => (
            <span
              className={overdue > 0 ? 'font-semibold text-danger-ink' : 'text-foreground-muted'}
            >
              {overdue}
            </span>
          ),
        },
        {
          id: 'rate',
          header: t('tasks.reports.rate'),
          align: 'right',
          cell: ({ completionRate: rate }) => (
            <div className="flex items-center justify-end">
              <ProgressBar
                aria-label={t('tasks.reports.rate')}
                percent={rate}
                tone={rateTone(rate)}
                className="w-16"
              />
              <span className="w-12">{rate}%</span>
            </div>
          ),
        },
      ]}
    />
  );
}

export function GeneratorTable({ generators }: { generators: readonly GeneratorMetric[] }) {
  const { t } = useTranslation();
  return (
    <StatTable
      rows={generators}
      rowKey={({ id }) => id}
      empty={t('tasks.reports.noGenerators')}
      columns={[
        {
          id: 'name',
          header: t('tasks.reports.generator'),
          cell: ({ name }) => (
            <span className="block max-w-50 truncate" title={name}>
              {name}
            </span>
          ),
        },
        {
          id: 'status',
          header: t('tasks.reports.status'),
          cell: ({ isActive }) => (
            <Badge variant={isActive ? 'success' : 'default'}>
              {t(isActive ? 'tasks.reports.active' : 'tasks.reports.inactive')}
            </Badge>
          ),
        },
        {
          id: 'generated',
          header: t('tasks.reports.generated'),
          align: 'right',
          cell: (row) => row.tasksGenerated,
        },
        {
          id: 'completed',
          header: t('tasks.reports.completed'),
          align: 'right',
          cell: (row) => row.tasksCompleted,
        },
        {
          id: 'rate',
          header: t('tasks.reports.rate'),
          align: 'right',
          cell: (row) => row.tasksGenerated > 0 && `${row.completionRate}%`,
        },
      ]}
    />
  );
}
