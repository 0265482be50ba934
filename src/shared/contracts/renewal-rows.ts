import type { SortDirection } from '../core/sort-rows';

export const RENEWAL_COLUMNS = [
  'client_name',
  'parent_title',
  'parent_status',
  'end_date',
  'child_start_date',
  'gap_days',
] as const;
export type RenewalColumn = (typeof RENEWAL_COLUMNS)[number];

/** One ended contract of the renewals export. */
export type RenewalRow = {
  readonly [Name in
    | RenewalColumn
    | 'parent_contract_id'
    | 'client_id'
    | 'child_contract_id']?: string;
};

export const RENEWALS_PAGE_SIZE = 50;

export interface RenewalSort {
  readonly columnId: RenewalColumn;
  readonly direction: SortDirection;
}

export interface RenewalsRequest {
  /** Civil dates; an empty one is unbounded. */
  readonly from: string;
  readonly to: string;
  readonly sort: RenewalSort;
  readonly pageIndex: number;
  /** From an earlier page: reuses its export instead of asking the server again. */
  readonly exportId?: string | undefined;
}

export interface RenewalFigures {
  readonly ended: number;
  readonly renewed: number;
  readonly percent: number | null;
  readonly gap: number | null;
}

export interface RenewalsPage {
  readonly exportId: string;
  /** Of the whole export. */
  readonly figures: RenewalFigures;
  readonly rows: readonly RenewalRow[];
}

/** The export's filters. Without `all_time` the server would pick a range of its own. */
export const renewalFilters = (from: string, to: string) =>
  from || to ? { ...(from && { from }), ...(to && { to }) } : { all_time: true };
