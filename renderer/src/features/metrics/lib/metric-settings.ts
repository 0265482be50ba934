/** The three switches that a trainer sets for each metric of a client. */
import { compareText } from '@shared/core/compare-text';
import { isOneOf } from '@shared/core/guards';
import { instantMs } from '@shared/days/client-day';
import { HEALTH_CONSENT_CATEGORIES, type SharingCategory } from '@shared/sdk/health-consent';
import type { EntityRows } from '@shared/sdk/table-row';
import { consentVerdict, type HealthConsentState } from './health-consent-state';

export type ProgressMetric = EntityRows['progressMetrics'];
export type MetricSetting = EntityRows['clientMetricSettings'];
export type MetricSettingField = 'is_enabled' | 'client_can_view' | 'client_can_log';

interface StampedRow {
  readonly id: string;
  readonly metric_id?: string | null;
  readonly updated_at?: string | null;
}

/** A company's own metric never needs consent, whatever its category is called. */
export const metricNeedsHealthConsent = <
  Metric extends Pick<ProgressMetric, 'is_system' | 'category'>,
>(
  metric: Metric,
): metric is Metric & { readonly category: SharingCategory } =>
  metric.is_system === true && isOneOf(HEALTH_CONSENT_CATEGORIES, metric.category);

/** Without an entry to see, this tells "not shared" from "never measured". */
export const isMetricWithheld = (metric: ProgressMetric, consent: HealthConsentState): boolean =>
  metricNeedsHealthConsent(metric) && consentVerdict(consent, metric.category) === 'notShared';

/** Sharing a metric with the client also tracks it; taking it back leaves tracking alone. */
export const metricSettingPatch = (
  field: MetricSettingField,
  value: boolean,
): Partial<Record<MetricSettingField, boolean>> => ({
  [field]: value,
  ...(value && { is_enabled: true }),
});

export const newMetricSettingRow = (field: MetricSettingField, value: boolean) => ({
  is_enabled: false,
  client_can_view: false,
  client_can_log: false,
  ...metricSettingPatch(field, value),
});

export function pickNewerMetricSettingRow<Row extends StampedRow>(a: Row, b: Row): Row {
  const stamp = ({ updated_at }: Row) => instantMs(updated_at) ?? Number.MIN_SAFE_INTEGER;
  return (stamp(a) - stamp(b) || compareText(a.id, b.id)) > 0 ? a : b;
}

/** Two devices may each have created a row; the one that is shown is the one that is written. */
export function selectMetricSettingRow<Row extends StampedRow>(
  rows: readonly Row[] | null | undefined,
  metricId: string,
): Row | undefined {
  const own = rows?.filter(({ metric_id }) => metric_id === metricId) ?? [];
  return own.length > 0 ? own.reduce(pickNewerMetricSettingRow) : undefined;
}
