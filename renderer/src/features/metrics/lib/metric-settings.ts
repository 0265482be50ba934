/** The three switches that a trainer sets for each metric of a client. */
import { compareText } from '@shared/core/compare-text';
import { isOneOf } from '@shared/core/guards';
import { instantMs } from '@shared/days/client-day';
import { SHARING_CATEGORIES } from '@shared/health/health-consent';
import type { EntityRows } from '@shared/sdk/table-row';

export type ProgressMetric = EntityRows['progressMetrics'];
export type MetricSetting = EntityRows['clientMetricSettings'];
export type MetricSettingField = 'is_enabled' | 'client_can_view' | 'client_can_log';

interface StampedRow {
  readonly id: string;
  readonly metric_id?: string | null;
  readonly updated_at?: string | null;
}

/** A company's own metric never needs consent, whatever its category is called. */
export const metricNeedsHealthConsent = (
  metric: Pick<ProgressMetric, 'is_system' | 'category'>,
): boolean => metric.is_system === true && isOneOf(SHARING_CATEGORIES, metric.category);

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
