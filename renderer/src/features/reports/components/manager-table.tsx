/*
 * Lists the managers' figures in a table, one row per manager, or an empty state when there are
 * none. The rows go to the table as they came, and each column derives its cell from the row, with
 * names and headers resolved on render.
 */
import type { ManagerKPI } from '@shared/analytics/staff-reports';
import { useTranslation } from 'react-i18next';
import { CardRow, CutText } from '@/components/report/report-layout';
import { type ReportColumn, ReportTable } from '@/components/report/report-table';
import { EmptyState } from '@/components/ui/empty-state';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { ratePercent } from '@/lib/figures';

const PREFIX = { keyPrefix: 'analytics.staffPerformance' } as const;

export function ManagerTable({ managers }: { managers: readonly ManagerKPI[] }) {
  // Both hooks have to stay above the early return, since React needs the same hooks on each
  // render.
  const { t } = useTranslation(undefined, PREFIX);
  const nameOf = usePersonNameResolver();
  if (managers.length === 0)
    return (
      <EmptyState
        icon="user-group-2"
        title={t('noManagerData')}
        description={t('noDataHint')}
        className="py-12"
      />
    );
  const columns: ReportColumn<ManagerKPI>[] = [
    {
      header: t('managerTable.manager'),
      // The row carries just an id, so the name comes from the resolver and is cut to the column's
      // width.
      cell: (row) => <CutText text={nameOf(row.managerId)} className="max-w-30" />,
    },
    { header: t('managerTable.trainers'), cell: (row) => row.trainerCount },
    { header: t('managerTable.totalClients'), cell: (row) => row.totalClients },
    { header: t('managerTable.active'), cell: (row) => row.activeClients },
    { header: t('managerTable.sessions'), cell: (row) => row.totalSessions },
    { header: t('managerTable.avgRetention'), cell: (row) => ratePercent(row.avgTrainerRetention) },
    { header: t('managerTable.messages'), cell: (row) => row.totalMessages },
  ];
  return (
    <CardRow>
      <ReportTable columns={columns} rows={managers} rowKey={(row) => row.managerId} />
    </CardRow>
  );
}
