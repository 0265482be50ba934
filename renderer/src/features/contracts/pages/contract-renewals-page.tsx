/*
 * Lists ended contracts with their renewals for a range of days, with summary tiles above and a
 * download of the same range. The range is the page's state, started from its params; it drives
 * both `useRenewalRows`, which supplies figures, rows, sorting and paging, and the filters of the
 * export. The states of the contracts come from a second source and only refine the status column,
 * so the table doesn't wait for them.
 */
import {
  RENEWAL_COLUMNS,
  type RenewalColumn,
  type RenewalFigures,
  type RenewalRow,
  renewalFilters,
} from '@shared/contracts/renewal-rows';
import type { TFunction } from 'i18next';
import { useDeferredValue } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { DateRangePicker } from '@/components/ui/date-range-picker';
import { KpiRow } from '@/components/ui/kpi-row';
import { KpiTile } from '@/components/ui/kpi-tile';
import {
  type AdminColumn,
  AdminPageShell,
  AdminTablePage,
  personLabelFromName,
} from '@/features/admin/components/admin-kit';
import { useCompanyCoaching } from '@/features/admin/hooks/use-company-coaching';
import type { PageProps } from '@/features/contribution';
import { useAction } from '@/hooks/use-action';
import { useStateFromParams } from '@/hooks/use-state-from-params';
import {
  formatCalendarDate,
  formatFixed,
  formatNumber,
  formatPercent,
  NO_VALUE,
} from '@/lib/format';
import { contractTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { StatusBadge } from '../components/status-badge';
import { useRenewalRows } from '../hooks/use-renewal-rows';
import { downloadCsvExport } from '../lib/download-csv-export';

/** About what fits on a screen. */
const FIRST_ROWS = 20;

/**
 * Brings the params and the picker's value to one shape, in which an empty string means that side
 * of the range is open. The picker gets such a side back as an absent one.
 */
const rangeOf = ({ from = '', to = '' }: { from?: string; to?: string }) => ({ from, to });

/** Who renewed and who did not. The server has these rows only as its CSV export. */
export function ContractRenewalsPage({ params }: PageProps) {
  const { t } = useTranslation();
  const [{ from, to }, setRange] = useStateFromParams(params, rangeOf);
  // With only a start the export gets `{ from }`; with neither side it gets `{ all_time: true }`.
  const filters = renewalFilters(from, to);
  const { read, sort, setSort, paging } = useRenewalRows(from, to);
  // The rows below the fold follow in a background render.
  const hasAppeared = useDeferredValue(read.data !== undefined);
  const download = useAction();
  // Undefined until it has loaded; the status column shows the report's own word meanwhile.
  const states = useCompanyCoaching().data?.contractStates;

  // When the data arrives in an open page, `hasAppeared` is still false for one render, which
  // draws at most 20 rows; the deferred render adds the others. The row key joins both contract
  // ids, so one ended contract can appear with different renewals without a clash.
  return (
    <AdminPageShell
      title={t('contracts.renewals.title')}
      subtitle={t('contracts.renewals.subtitle')}
      icon="refresh"
      primaryAction={{
        label: t('contracts.renewals.download'),
        icon: 'download',
        loading: download.isBusy,
        // Only the range is passed on: the table's sorting and page have no influence on the
        // downloaded file.
        onClick: () => download.run(() => downloadCsvExport('contract-renewals', filters)),
      }}
      filters={
        <DateRangePicker
          value={{ ...(from && { from }), ...(to && { to }) }}
          onChange={(range) => setRange(rangeOf(range))}
        />
      }
    >
      <ReadView read={read}>
        {({ figures, rows }) => (
          <>
            <RenewalTiles {...figures} />
            <AdminTablePage
              columns={renewalColumns(t, states)}
              rows={hasAppeared ? rows : rows.slice(0, FIRST_ROWS)}
              rowKey={(row) => `${row.parent_contract_id}:${row.child_contract_id}`}
              sort={sort}
              onSort={({ columnId, direction }) => {
                // The table reports a column id that isn't typed as one of the renewal columns.
                // Looking it up narrows the type, and an id that isn't in the list leaves the
                // sorting as it is.
                const column = RENEWAL_COLUMNS.find((id) => id === columnId);
                if (column) setSort({ columnId: column, direction });
              }}
              paging={paging}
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

/**
 * Only formats figures that were worked out with the rows; the average gap gets one decimal, so
 * that pauses of 1 and 2 days read as 1.5 and not as a whole day.
 */
function RenewalTiles({ ended, renewed, percent, gap }: RenewalFigures) {
  const { t } = useTranslation();
  return (
    <KpiRow className="mt-2 mb-1">
      <KpiTile label={t('contracts.renewals.ended')} value={formatNumber(ended)} />
      <KpiTile label={t('contracts.renewals.renewed')} value={formatNumber(renewed)} />
      <KpiTile label={t('contracts.renewals.rate')} value={formatPercent(percent)} />
      <KpiTile label={t('contracts.renewals.averageGap')} value={formatFixed(gap, 1)} />
    </KpiRow>
  );
}

/**
 * `states` maps the id of a contract to its state today. A contract that it doesn't hold, or holds
 * without a state, falls back to the stored status.
 */
function renewalColumns(
  t: TFunction,
  states: ReadonlyMap<unknown, string | null | undefined> | undefined,
): AdminColumn<RenewalRow>[] {
  // The id does double duty as the sort key and as the end of the header's translation key, so
  // each renewal column needs a text under `contracts.renewals.columns`.
  const column = (id: RenewalColumn) => ({
    id,
    header: t(`contracts.renewals.columns.${id}`),
    sortable: true,
  });
  // Limited to the two columns that hold a day, because the id also picks the field of the row to
  // format.
  const dayColumn = (id: 'end_date' | 'child_start_date'): AdminColumn<RenewalRow> => ({
    ...column(id),
    align: 'right',
    cell: (row) => formatCalendarDate(row[id]),
  });
  return [
    {
      ...column('client_name'),
      // The client's id goes along with the name, so the label can still be chosen when the name
      // is missing.
      cell: (row) =>
        personLabelFromName(row.client_name, row.client_id, t('common.unknownPerson')).label,
    },
    {
      ...column('parent_title'),
      className: 'max-w-56 truncate',
      // `||` and not `??`, so that an empty title gets the substitute as well. Opening the row
      // applies the same rule, which keeps the new tab's name in line with the cell.
      cell: (row) => row.parent_title || t('contracts.detail.untitled'),
    },
    {
      ...column('parent_status'),
      // The report has the stored word, which doesn't tell what has expired or still runs.
      cell: (row) => (
        <StatusBadge status={states?.get(row.parent_contract_id) ?? row.parent_status} />
      ),
    },
    dayColumn('end_date'),
    dayColumn('child_start_date'),
    {
      ...column('gap_days'),
      align: 'right',
      // This relies on the gap being text: "0" is truthy and is shown, as a renewal without a
      // pause should be, while an empty or absent gap gets the placeholder.
      cell: (row) => row.gap_days || NO_VALUE,
    },
  ];
}
