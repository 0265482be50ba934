import { ownEntry } from '../core/own-entry';
import type { SharingCategory } from '../sdk/health-consent';
import { DAILY_MIRROR_V2_KEYS } from './daily-mirror';
import { METRICS } from './definitions';
import { allKeysFor, bareMetricKey, canonicalMetricKey } from './keys';
import type { DailyAggregation, MetricClass, MetricDefinition } from './metric-definition';

const byKey: ReadonlyMap<string, MetricDefinition> = new Map(METRICS.map((m) => [m.key, m]));

/** The catalogue's line for any spelling of a key. */
export const metricDefinition = (key: string): MetricDefinition | null =>
  byKey.get(canonicalMetricKey(key)) ?? null;

export interface MetricCatalogEntry {
  readonly nameDe: string;
  readonly nameEn: string;
  readonly shortDe: string | null;
  readonly unit: string;
  readonly aliases: readonly string[];
}

/** Names and units by canonical key. Only own entries count. */
export const METRIC_NAMES: Readonly<Record<string, MetricCatalogEntry>> = Object.fromEntries(
  METRICS.map(({ key, nameDe, nameEn, shortDe, unit }) => [
    key,
    { nameDe, nameEn, shortDe, unit, aliases: allKeysFor(key).slice(1) },
  ]),
);

const healthMetrics = METRICS.filter(({ key }) => key.startsWith('health.'));

/** By bare key, in every spelling that a row may carry. */
export const METRIC_CLASS_BY_KEY: Readonly<Record<string, MetricClass>> = Object.fromEntries(
  healthMetrics.flatMap(({ key, metricClass }) =>
    allKeysFor(key).map((spelling) => [bareMetricKey(spelling), metricClass]),
  ),
);

/**
 * The consent that covers a metric; a key without one isn't health data. Holds the spellings with
 * their domain too: a row that was stored under one must not pass for harmless.
 */
export const HEALTH_CONSENT_MAP: Readonly<Record<string, SharingCategory | undefined>> =
  Object.fromEntries(
    healthMetrics.flatMap(({ key, consent }) =>
      consent ? allKeysFor(key).map((spelling) => [spelling, consent]) : [],
    ),
  );

export const consentCategoryOf = (metricKey: string): SharingCategory | undefined =>
  ownEntry(HEALTH_CONSENT_MAP, metricKey);

/** Devices take the metric's values, in a stream or once a day. */
const isMeasuredClass = (metricClass: MetricClass | undefined): boolean =>
  metricClass === 'A' || metricClass === 'B' || metricClass === 'C';

export const metricIsMeasured = (key: string): boolean =>
  isMeasuredClass(metricDefinition(key)?.metricClass);

/** What sensors deliver in bulk: the server leaves it out of the pull when asked to. */
export const sensorKeys: readonly string[] = [
  ...new Set([
    'heart_rate',
    ...DAILY_MIRROR_V2_KEYS,
    ...Object.keys(METRIC_CLASS_BY_KEY).filter((key) => isMeasuredClass(METRIC_CLASS_BY_KEY[key])),
  ]),
];

/** Whether a continuous sensor feeds the metric, so that nobody types it. */
export const metricIsSensorFed = (key: string): boolean =>
  ['A', 'B'].includes(metricDefinition(key)?.metricClass ?? '');

export const dailyAggFor = (key: string): DailyAggregation =>
  metricDefinition(key)?.daily ?? 'latest';

/** The unit text, or null for a key that the catalogue doesn't name. */
export const metricUnitFor = (key: string): string | null => metricDefinition(key)?.unit ?? null;
