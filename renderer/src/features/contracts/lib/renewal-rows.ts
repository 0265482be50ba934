/*
 * Types the rows of the renewals export, turns a date range into its filters and sums the rows up.
 */
import type { CsvExportFilters } from '@shared/bridge/members/contracts';
import { finiteOrNull, mean } from '@shared/core/numbers';

/** One ended contract of the renewals export. */
export type RenewalRow = {
  /**
   * Numbers are text here too, and any column may be absent.
   */
  readonly [Column in
    | 'parent_contract_id'
    | 'client_id'
    | 'client_name'
    | 'parent_title'
    | 'end_date'
    | 'parent_status'
    | 'child_contract_id'
    | 'child_start_date'
    | 'gap_days']?: string;
};

/** Without `all_time` the server would pick a range of its own. */
export const renewalFilters = (from: string, to: string): CsvExportFilters =>
  from || to ? { ...(from && { from }), ...(to && { to }) } : { all_time: true };

/**
 * With 4 rows, 1 of them renewed, `percent` is 25; without rows it is null, not 0 / 0. Null gaps
 * are left out of the average.
 */
export function renewalFigures(rows: readonly RenewalRow[]) {
  const renewed = rows.filter((row) => row.child_contract_id);
  return {
    ended: rows.length,
    renewed: renewed.length,
    percent: rows.length > 0 ? (renewed.length / rows.length) * 100 : null,
    gap: mean(renewed.flatMap((row) => finiteOrNull(row.gap_days) ?? [])),
  };
}
