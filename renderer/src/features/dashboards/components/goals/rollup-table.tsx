/*
 * Renders goal rollup rows as a table that the user can sort by column. The sort lives in local
 * state: a header's toggle computes the next sort, the rows are ordered anew, and `ReportTable`
 * draws them. The caller supplies the rows, the header of the name column and what opening a row
 * does.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type ReportColumn, ReportTable } from '@/components/report/report-table';
import { ratePercent } from '@/lib/figures';
import {
  INITIAL_SORT,
  nextSort,
  type RollupRow,
  type SortColumn,
  sortRollup,
} from '../../lib/goal-rollup';

interface RollupTableProps {
  rows: readonly RollupRow[];
  nameHeader: string;
  onOpen: (row: RollupRow) => void;
}

const MUTED = 'text-foreground-muted';

export function RollupTable({ rows, nameHeader, onOpen }: RollupTableProps) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.goalsRollup' });
  const [sort, setSort] = useState(INITIAL_SORT);
  // Sorts again only when `rows` or `sort` changes, so a caller that passes a new array on every
  // render loses the benefit.
  const sorted = useMemo(() => sortRollup(rows, sort), [rows, sort]);
  // Gives a header its sort state. Only the column sorted by has a direction; the others get null.
  const by = (column: SortColumn) => ({
    direction: sort.column === column ? sort.direction : null,
    toggle: () => setSort(nextSort(sort, column)),
  });
  // Rebuilt on each render because the `by` closures must see the current `sort`. Columns without
  // a `sort` entry, here active and completed, offer no sorting.
  const columns: ReportColumn<RollupRow>[] = [
    { header: nameHeader, sort: by('name'), cell: (row) => row.name },
    { header: t('columnTotal'), sort: by('total_goals'), cell: (row) => row.total_goals },
    { header: t('columnActive'), cell: (row) => row.active_goals, className: MUTED },
    { header: t('columnCompleted'), cell: (row) => row.completed_goals, className: MUTED },
    {
      header: t('columnInPeriod'),
      sort: by('period_completed'),
      cell: (row) => row.period_completed,
    },
    {
      header: t('columnRate'),
      sort: by('completion_rate'),
      cell: (row) => ratePercent(row.completion_rate),
      className: 'font-semibold text-accent-ink',
    },
    {
      header: t('columnAtRisk'),
      sort: by('at_risk_goals'),
      cell: ({ at_risk_goals: count }) => (
        <span className={count > 0 ? 'text-warning-ink' : MUTED}>{count}</span>
      ),
    },
  ];
  // `id` identifies a row across sorting, so it must be unique within `rows`.
  return <ReportTable columns={columns} rows={sorted} rowKey={(row) => row.id} onOpen={onOpen} />;
}
