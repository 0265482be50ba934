/**
 * Which entry of a metric is the newest. All that people type for one day is stored under the same
 * instant, so of these the one that was entered last counts: it corrects the others.
 */
import { compareMetricInstantsDescending } from './metric-window';

export interface DatedEntry {
  readonly measured_at?: string | null | undefined;
  readonly created_at?: string | null | undefined;
}

/** The order as a query of the mirror takes it. */
export const NEWEST_ENTRY_FIRST = { measured_at: 'desc', created_at: 'desc' } as const;

export const compareNewestEntryFirst = (a: DatedEntry, b: DatedEntry): number =>
  compareMetricInstantsDescending(a.measured_at, b.measured_at) ||
  compareMetricInstantsDescending(a.created_at, b.created_at);
