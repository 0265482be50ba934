/** The one format in which screens and services ask the local mirror for a page of rows. */

export type FilterType = 'text' | 'number' | 'date' | 'enum' | 'boolean';

export type FilterOp =
  | 'eq'
  | 'neq'
  | 'in'
  | 'notIn'
  | 'contains'
  | 'startsWith'
  | 'endsWith'
  | 'gt'
  | 'gte'
  | 'lt'
  | 'lte'
  | 'between'
  | 'isNull'
  | 'isNotNull';

export interface PageFilter {
  readonly field: string;
  readonly type: FilterType;
  readonly op: FilterOp;
  /** A list for `in`, `notIn` and `between`; not read by the null tests. */
  readonly value?: unknown;
}

export interface PageParams {
  /** Rows to skip; 0 when absent. */
  readonly offset?: number;
  /** Rows to give; 50 when absent or 0. */
  readonly limit?: number;
  readonly search?: string;
  readonly orderBy?: string;
  readonly orderDir?: 'ASC' | 'DESC';
}

export interface PageQuery extends PageParams {
  /** All of them must hold. */
  readonly filters?: readonly PageFilter[];
  /** Also the deleted rows that keep the past of others; see `days/past-rows`. */
  readonly withPast?: boolean;
}

export interface PagedResult<Row = Record<string, unknown>> {
  readonly items: Row[];
  /** Rows that match, before paging. */
  readonly total: number;
}

export const DEFAULT_PAGE_LIMIT = 50;
