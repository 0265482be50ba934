import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { desktop } from '../../../platform/current';
import { type SdkStorageService, sdkStorage } from '../../persistence/sdk-storage';
import { sessionPremises } from '../read-scope';
import type { PortfolioMember } from './portfolio-member';

export interface Summary<Value> {
  readonly client: string;
  readonly value: Value;
  readonly timeZone: string;
  /** In milliseconds since the epoch. */
  readonly computedAt: number;
}

export interface KnownSummary<Value> extends Summary<Value> {
  readonly bytes: number;
}

/** Summaries of clients that outlive the process, in the mirror's encrypted database. */
export interface StoredSummaries<Value, Totals = unknown> {
  /** With `currentSince`, only those that still hold and were computed after it. */
  read(clients: readonly string[], currentSince?: number): readonly KnownSummary<Value>[];
  store(summaries: readonly Summary<Value>[]): void;
  /** The last figures over the clients of the subject. */
  readTotals(subject: string): Totals | null;
  storeTotals(subject: string, totals: Totals): void;
  clear(): void;
}

type SummaryStore = Pick<
  SdkStorageService,
  | 'readClientSummaries'
  | 'storeClientSummaries'
  | 'clearClientSummaries'
  | 'readClientTotals'
  | 'storeClientTotals'
>;

/** `scope` names what the summaries depend on beside the clients' rows. */
export const summariesIn = <Value, Totals = unknown>(
  store: SummaryStore,
  scope: () => string,
): StoredSummaries<Value, Totals> => ({
  read: (clients, currentSince) =>
    store.readClientSummaries(scope(), clients, currentSince).map((summary) => ({
      ...summary,
      // Written below, under the same scope.
      value: JSON.parse(summary.value) as Value,
      bytes: summary.value.length,
    })),
  store: (summaries) =>
    store.storeClientSummaries(
      scope(),
      summaries.map((summary) => ({ ...summary, value: JSON.stringify(summary.value) })),
    ),
  readTotals(subject) {
    const text = store.readClientTotals(scope(), subject);
    return text === undefined ? null : (JSON.parse(text) as Totals);
  },
  storeTotals: (subject, totals) =>
    store.storeClientTotals(scope(), subject, JSON.stringify(totals)),
  clear: () => store.clearClientSummaries(),
});

/** Another release may compute differently, and another role sees other rows. */
export const storedMembers = summariesIn<PortfolioMember, PortfolioMetrics>(
  sdkStorage,
  () => `${desktop().app.version} ${sessionPremises.identity()}`,
);
