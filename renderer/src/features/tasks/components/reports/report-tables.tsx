/*
 * Lays out the staff and generator figures of the task report as two tables. Both describe their
 * columns through the `text` and `figure` helpers that `FigureTable` passes in, and both leave the
 * rate blank where there is nothing to measure. Counts and rates arrive ready in the rows; nothing
 * is calculated here. A staff name also leads to the board, filtered to that person's tasks.
 */
import { useTranslation } from 'react-i18next';
import { Avatar, Badge } from '@/components/ui';
import { FigureTable } from '@/components/ui/figure-table';
import { ProgressBar } from '@/components/ui/progress-bar';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { openBoard } from '../../lib/open-board';
import type { GeneratorMetric, StaffTaskMetric } from '../../lib/task-report';

/**
 * The limits belong to the better tone: 80 is still success, 79 and 50 are warnings, and 49 is
 * danger.
 */
const rateTone = (rate: number) => (rate >= 80 ? 'success' : rate >= 50 ? 'warning' : 'danger');

/**
 * A person without assigned tasks gets an empty rate cell instead of a red 0%, because the
 * condition yields false and React renders nothing for it.
 */
export function StaffTable({ staff }: { staff: readonly StaffTaskMetric[] }) {
  const { t } = useTranslation();
  // The visible name is resolved from the user id, while the avatar uses the row's own
  // `displayName`, so the two may differ.
  const nameOf = useColleagueNameResolver();
  // The board takes its filter as JSON text, so the name button serializes the `assignee_id`
  // criterion instead of passing an object.
  return (
    <FigureTable
      rows={staff}
      rowKey={({ userId }) => userId}
      empty={t('tasks.reports.noStaffData')}
      columns={({ text, figure }) => [
        text('name', t('tasks.reports.teamMember'), ({ userId, avatarUrl, displayName }) => (
          <button
            type="button"
            onClick={() => openBoard({ filterCriteria: JSON.stringify({ assignee_id: userId }) })}
            className="flex items-center gap-2 rounded-control hover:underline"
          >
            <Avatar src={avatarUrl} name={displayName} size="sm" />
            {nameOf(userId)}
          </button>
        )),
        figure('assigned', t('tasks.reports.assigned'), (row) => row.assigned),
        figure('completed', t('tasks.reports.completed'), (row) => (
          <span className="text-success-ink">{row.completed}</span>
        )),
        figure('overdue', t('tasks.reports.overdueOfAll'), ({ overdue }) => (
          <span className={overdue > 0 ? 'font-semibold text-danger-ink' : 'text-foreground-muted'}>
            {overdue}
          </span>
        )),
        figure(
          'rate',
          t('tasks.reports.rate'),
          ({ assigned, completionRate: rate }) =>
            assigned > 0 && (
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
        ),
      ]}
    />
  );
}

/**
 * Rows are keyed by id, so two generators may share a name. Long names are cut off and remain
 * readable in full through the `title`. The rate depends on `tasksGenerated`: a generator with 4
 * generated and none completed tasks shows its rate, one that has generated nothing shows a blank
 * cell.
 */
export function GeneratorTable({ generators }: { generators: readonly GeneratorMetric[] }) {
  const { t } = useTranslation();
  return (
    <FigureTable
      rows={generators}
      rowKey={({ id }) => id}
      empty={t('tasks.reports.noGenerators')}
      columns={({ text, figure }) => [
        text('name', t('tasks.reports.generator'), ({ name }) => (
          <span className="block max-w-50 truncate" title={name}>
            {name}
          </span>
        )),
        text('status', t('tasks.reports.status'), ({ isActive }) => (
          <Badge variant={isActive ? 'success' : 'default'}>
            {t(isActive ? 'tasks.reports.active' : 'tasks.reports.inactive')}
          </Badge>
        )),
        figure('generated', t('tasks.reports.generated'), (row) => row.tasksGenerated),
        figure('completed', t('tasks.reports.completed'), (row) => row.tasksCompleted),
        figure(
          'rate',
          t('tasks.reports.rate'),
          (row) => row.tasksGenerated > 0 && `${row.completionRate}%`,
        ),
      ]}
    />
  );
}
