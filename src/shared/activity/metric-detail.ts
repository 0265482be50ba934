/** Everything that one trend page of a metric shows. */

import type { MetricConsentDecision } from '../metrics/consent';
import type { DailyPoint } from '../metrics/daily-fold';
import type { MetricProfileId } from '../metrics/metric-definition';
import type { MetricPageId } from '../metrics/pages';
import type { SharingCategory } from '../sdk/health-consent';

export const METRIC_DETAIL_DEFAULT_DAYS = 90;
export const METRIC_DETAIL_MAX_DAYS = 760;
export const METRIC_DETAIL_ENTRY_LIMIT = 1000;

/**
 * The identity that a page believes it has. The main process takes all three from its session, and
 * fails a request that names another viewer or company.
 */
export interface MetricViewer {
  readonly viewerUserId?: string | null;
  readonly companyId?: string | null;
  readonly viewerRole?: string | null;
}

export interface MetricDetailArgs extends MetricViewer {
  readonly clientUserId: string;
  /** In any spelling. */
  readonly metricKey: string;
  /** Counted back from today. */
  readonly days?: number;
  /**
   * Leaves out the single readings, and the other metrics of the page. The latest value is there,
   * however old it is.
   */
  readonly dailyOnly?: boolean;
}

export interface NightStagesArgs extends MetricViewer {
  readonly clientUserId: string;
  /** The day of waking. */
  readonly night: string;
}

export interface MetricDetailEntry {
  readonly id: string;
  readonly metricKey: string;
  readonly measuredAt: string;
  /** By the key's own rule: a night belongs to the day of waking. */
  readonly day: string;
  readonly value: number | null;
  readonly valueBoolean: boolean | null;
  readonly sourceType: string;
  readonly sourceId: string | null;
  readonly notes: string | null;
}

export interface MetricDetailKeySeries {
  readonly metricKey: string;
  /** Oldest first. A day that came from the server has a sample count of 0. */
  readonly daily: readonly DailyPoint[];
  /** Newest first. */
  readonly entries: readonly MetricDetailEntry[];
  /** The name of each writing app, or the source type where it has none. */
  readonly sources: readonly string[];
  readonly latestAt: string | null;
  readonly latestSourceId: string | null;
}

export interface MetricDetailResult {
  readonly primaryKey: string;
  readonly secondaryKey: string | null;
  readonly pageId: MetricPageId | null;
  /** Null for a key without a trend page. */
  readonly profileId: MetricProfileId | null;
  /** The primary key first; empty when the page is withheld. */
  readonly keys: readonly MetricDetailKeySeries[];
  readonly withheld: boolean;
  readonly consent: MetricConsentDecision['verdict'];
  readonly consentCategory: SharingCategory | null;
  readonly today: string;
  readonly timeZone: string;
  readonly coverageStart: string | null;
  /** Readings are missing because of a row limit or a failed server request. */
  readonly truncated: boolean;
  readonly source: 'mirror' | 'server' | 'mixed';
}
