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

type SummaryStore = Pick<SdkStorageService, 'summaries' | 'atomicWrite'>;

/** `scope` names what the summaries depend on beside the clients' rows. */
export const summariesIn = <Value, Totals = unknown>(
  store: SummaryStore,
  scope: () => string,
): StoredSummaries<Value, Totals> => ({
  read: (clients, currentSince) =>
    (store.summaries?.read(scope(), clients, currentSince) ?? []).map((summary) => ({
      ...summary,
      // Written below, under the same scope.
      value: JSON.parse(summary.value) as Value,
      bytes: summary.value.length,
    })),
  store(summaries) {
    const within = scope();
    const texts = summaries.map((summary) => ({
      ...summary,
      value: JSON.stringify(summary.value),
    }));
    store.atomicWrite(() => store.summaries?.store(within, texts), { isRepeatable: true });
  },
  readTotals(subject) {
    const text = store.summaries?.readTotals(scope(), subject);
    return text === undefined ? null : (JSON.parse(text) as Totals);
  },
  storeTotals(subject, totals) {
    const within = scope();
    const text = JSON.stringify(totals);
    store.atomicWrite(() => store.summaries?.storeTotals(within, subject, text), {
      isRepeatable: true,
    });
  },
  clear: () => store.summaries?.clear(),
});

/** Another release may compute differently, and another role sees other rows. */
export const storedMembers = summariesIn<PortfolioMember, PortfolioMetrics>(
  sdkStorage,
  () => `${desktop().app.version} ${sessionPremises.identity()}`,
);
