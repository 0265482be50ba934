/**
 * What a client's questionnaires show: the metrics they feed, and how reliably they are answered.
 */
import type { TimeSeriesPoint, TrendDirection } from '../analytics/client-analytics';
import type { ClientSurveyRate } from './client-surveys';

export type ProgressTrendDirection = TrendDirection | 'insufficient-data';

export interface SurveyMetricTrend {
  readonly metricKey: string;
  readonly metricName: string;
  readonly category: string;
  readonly unit?: string;
  /** Oldest first. */
  readonly dataPoints: readonly TimeSeriesPoint[];
  readonly trend: ProgressTrendDirection;
  readonly currentValue?: number;
  /** The mean of the older half of the points. */
  readonly previousValue?: number;
  readonly change?: number;
  readonly changePercent?: number;
}

/** Holds no sentence: the windows build it from the key, the variant and the parameters. */
export interface SurveyInsight {
  readonly type: 'declining-trend' | 'improving-trend' | 'stale-metric' | 'missed-checkin';
  readonly severity: 'warning' | 'info' | 'success';
  readonly key: 'decliningTrend' | 'improvingTrend' | 'staleMetric' | 'missedCheckin';
  readonly variant: 'plain' | 'withChange';
  readonly params: Readonly<Record<string, string | number>>;
  readonly metricRefs?: { readonly metric: { readonly key: string; readonly fallback: string } };
  readonly metricKey?: string;
  readonly surveyId?: string;
}

export interface SurveyMetricsResult {
  readonly trends: readonly SurveyMetricTrend[];
  readonly completionRates: readonly ClientSurveyRate[];
  readonly lastCompletedDate: string | null;
  readonly insights: readonly SurveyInsight[];
}
