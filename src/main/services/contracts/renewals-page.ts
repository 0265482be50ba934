import { randomUUID } from 'node:crypto';
import {
  RENEWALS_PAGE_SIZE,
  type RenewalColumn,
  type RenewalFigures,
  type RenewalRow,
  type RenewalsPage,
  type RenewalsRequest,
  renewalFilters,
} from '@shared/contracts/renewal-rows';
import { finiteOrNull, mean } from '@shared/core/numbers';
import { sortRows } from '@shared/core/sort-rows';
import { mainSdkService } from '../sdk/main-sdk-service';
import { parseCsvRows } from './parse-csv';

interface RenewalsExport {
  readonly exportId: string;
  readonly rows: readonly RenewalRow[];
}

/** Keyed by the session's repository, so that the clients' names go with the session. */
const latestExport = new WeakMap<object, RenewalsExport>();

function renewalFigures(rows: readonly RenewalRow[]): RenewalFigures {
  const renewed = rows.filter((row) => row.child_contract_id);
  return {
    ended: rows.length,
    renewed: renewed.length,
    percent: rows.length > 0 ? (renewed.length / rows.length) * 100 : null,
    gap: mean(renewed.flatMap((row) => finiteOrNull(row.gap_days) ?? [])),
  };
}

function sortValueOf(row: RenewalRow, column: RenewalColumn) {
  if (column === 'gap_days') return finiteOrNull(row.gap_days);
  // Numbers sort several times faster than collated text.
  return column.endsWith('_date') ? Date.parse(row[column] ?? '') || null : row[column];
}

/**
 * One page of the renewals export. The rows stay in this process: a large company's export takes
 * longer to cross the bridge than a screen may take to open.
 */
export async function readRenewalsPage(
  { from, to, sort, pageIndex, exportId }: RenewalsRequest,
  fetchCsv: (filters: ReturnType<typeof renewalFilters>) => Promise<{ readonly csv: string }>,
): Promise<RenewalsPage> {
  const session = mainSdkService.getOfflineRepo('client_contracts');
  let held = latestExport.get(session);
  if (!held || held.exportId !== exportId) {
    const { csv } = await fetchCsv(renewalFilters(from, to));
    // An export that was displaced keeps its id, or every further page would fetch it again.
    held = { exportId: exportId ?? randomUUID(), rows: parseCsvRows(csv) };
    latestExport.set(session, held);
  }
  const sortValue = (row: RenewalRow) => sortValueOf(row, sort.columnId);
  const start = pageIndex * RENEWALS_PAGE_SIZE;
  return {
    exportId: held.exportId,
    figures: renewalFigures(held.rows),
    rows: sortRows(held.rows, { sortValue }, sort.direction).slice(
      start,
      start + RENEWALS_PAGE_SIZE,
    ),
  };
}
