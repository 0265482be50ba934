/** A page of one client's stored measurements, newest first. */
import type { PagedResult } from '../mirror/page-query';
import type { TableRow } from '../sdk/table-row';

export interface MetricEntriesArgs {
  readonly clientUserId: string;
  /** In any spelling; each finds the rows under all of its spellings. */
  readonly metricKeys: readonly string[];
  /** Keeps only rows that name a source type, and none of these. */
  readonly exceptSourceTypes?: readonly string[];
  readonly offset?: number;
  /** With a limit of 1, `total` only tells whether there is a match. */
  readonly limit: number;
}

export type MetricEntriesResult = PagedResult<TableRow<'metric_entries'>>;
