import { finiteOrNull } from '@shared/core/numbers';
import type { TFunction } from 'i18next';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { DateRangePicker } from '@/components/ui/date-range-picker';
import { KpiTile } from '@/components/ui/kpi-tile';
import {
  type AdminColumn,
  AdminDataTable,
  AdminPageShell,
  personLabelFromName,
} from '@/features/admin/components/admin-kit';
import { useStateFromParams } from '@/features/admin/hooks/use-state-from-params';
import type { PageProps } from '@/features/contribution';
import { useAction } from '@/hooks/use-action';
import { formatCalendarDate, formatFixed, formatNumber, NO_VALUE } from '@/lib/format';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';
import { contractTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { StatusBadge } from '../components/status-badge';
import { downloadCsvExport } from '../lib/download-csv-export';
import { parseCsvRows } from '../lib/parse-csv';
import { type RenewalRow, renewalFigures, renewalFilters } from '../lib/renewal-rows';

const rangeOf = ({ from = '', to = '' }: { from?: string; to?: string }) => ({ from, to });

/** Who renewed and who did not. The server has these rows only as its CSV export. */
export function ContractRenewalsPage({ params }: PageProps) {
  const { t } = useTranslation();
  const [{ from, to }, setRange] = useStateFromParams(params, rangeOf);
  const filters = renewalFilters(from, to);
  const query = useQuery({
    queryKey: queryKeys.contracts.renewalRows(from, to),
    queryFn: async (): Promise<readonly RenewalRow[]> =>
      parseCsvRows(unwrap(await ipc.contracts.exportCsv('contract-renewals', filters)).csv),
  });
  const columns = useMemo(() => renewalColumns(t), [t]);
  const download = useAction();

  return (
    <AdminPageShell
      title={t('contracts.renewals.title')}
      subtitle={t('contracts.renewals.subtitle')}
      icon="refresh"
      primaryAction={{
        label: t('contracts.renewals.download'),
        icon: 'download',
        loading: download.isBusy,
        onClick: () => download.run(() => downloadCsvExport('contract-renewals', filters)),
      }}
      filters={
        <DateRangePicker
          value={{ ...(from && { from }), ...(to && { to }) }}
          onChange={(range) => setRange(rangeOf(range))}
        />
      }
    >
      <ReadView read={query}>
        {(rows) => (
          <>
            <RenewalTiles rows={rows} />
            <AdminDataTable
              columns={columns}
              rows={rows}
              rowKey={(row) => `${row.parent_contract_id}:${row.child_contract_id}`}
              scope={`${from}:${to}`}
              defaultSort={{ columnId: 'end_date', direction: 'desc' }}
              onOpenRow={({ parent_contract_id: id = '', parent_title }) =>
                openTab(contractTab(id, parent_title || t('contracts.detail.untitled')))
              }
              empty={{
                icon: 'refresh',
                title: t('contracts.renewals.emptyTitle'),
                description: t('contracts.renewals.emptyBody'),
              }}
            />
          </>
        )}
      </ReadView>
    </AdminPageShell>
  );
}

function RenewalTiles({ rows }: { rows: readonly RenewalRow[] }) {
  const { t } = useTranslation();
  const { ended, renewed, percent, gap } = useMemo(() => renewalFigures(rows), [rows]);
  return (
    <div className="grid grid-cols-4 gap-6 pt-2 pb-6">
      <KpiTile label={t('contracts.renewals.ended')} value={formatNumber(ended)} />
      <KpiTile label={t('contracts.renewals.renewed')} value={formatNumber(renewed)} />
      <KpiTile
        label={t('contracts.renewals.rate')}
        value={percent === null ? NO_VALUE : `${formatNumber(percent)} %`}
      />
      <KpiTile label={t('contracts.renewals.averageGap')} value={formatFixed(gap, 1)} />
    </div>
  );
}

function renewalColumns(t: TFunction): AdminColumn<RenewalRow>[] {
  const column = (id: Exclude<keyof RenewalRow, `${string}_id`>) => ({
    id,
    header: t(`contracts.renewals.columns.${id}`),
    sortValue: (row: RenewalRow) => row[id],
  });
  const dayColumn = (id: 'end_date' | 'child_start_date'): AdminColumn<RenewalRow> => ({
    ...column(id),
    align: 'right',
    cell: (row) => formatCalendarDate(row[id]),
    // Numbers sort several times faster than collated text.
    sortValue: (row) => Date.parse(row[id] ?? '') || null,
  });
  return [
    {
      ...column('client_name'),
      cell: (row) =>
        personLabelFromName(row.client_name, row.client_id, t('common.unknownPerson')).label,
    },
    {
      ...column('parent_title'),
      className: 'max-w-56 truncate',
      cell: (row) => row.parent_title || t('contracts.detail.untitled'),
    },
    { ...column('parent_status'), cell: (row) => <StatusBadge status={row.parent_status} /> },
    dayColumn('end_date'),
    dayColumn('child_start_date'),
    {
      ...column('gap_days'),
      align: 'right',
      cell: (row) => row.gap_days || NO_VALUE,
      sortValue: (row) => finiteOrNull(row.gap_days),
    },
  ];
}
