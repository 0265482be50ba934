import { metricDefinition } from './catalogue';
import { METRICS } from './definitions';
import { METRIC_EXPLAINERS } from './explainers';
import { METRIC_CUSTOM_KEY_PREFIX } from './keys';
import type { MetricDefinition, MetricProfileId, MetricScale } from './metric-definition';
import { type MetricPageId, metricPageFor } from './pages';
import type { MetricHeadReference } from './series';

/** How a metric is shown on its trend page. */
export interface MetricDisplay {
  readonly key: string;
  readonly profile: MetricProfileId;
  /** The page of several metrics that owns the key. */
  readonly page: MetricPageId | null;
  /** Where a goal for the metric is read from, and the factor that brings it to the metric's unit. */
  readonly goalSource: string | null;
  readonly goalField: string | null;
  readonly goalFactor: number;
  readonly docDe: string | null;
  readonly docEn: string | null;
  /** People type the values, so the page lists entries; else it lists days. */
  readonly handLogged: boolean;
  /** The value axis spans at least this much. */
  readonly axisMinSpan: number;
  /** Outranks the list mode of the profile unless empty. */
  readonly valuesList: '' | 'entries';
  readonly scale: MetricScale | null;
}

export interface MetricDisplayProfile {
  /** Draws the personal band. */
  readonly band: boolean;
  /** Draws the mean of the last seven days. */
  readonly rollingAverage: boolean;
  readonly periodMeanLine: boolean;
  /** `by_class` leaves the choice between entries and days to the metric. */
  readonly valuesList: 'entries' | 'day_values' | 'by_class';
  readonly headReference: MetricHeadReference;
  /** How a week or a month combines its days. */
  readonly bucketAggregate: 'mean' | 'sum' | 'max';
  /** A daily goal is multiplied by the days that a bucket covers. */
  readonly goalScales: boolean;
  /** In which timeframes a line joins the dots. */
  readonly connector: 'always' | 'week_only' | 'none';
}

/** A profile that has a chart. */
export type DrawnProfileId = Exclude<MetricProfileId, 'none'>;

const PLAIN: MetricDisplayProfile = {
  band: false,
  rollingAverage: false,
  periodMeanLine: false,
  valuesList: 'by_class',
  headReference: 'period_mean',
  bucketAggregate: 'mean',
  goalScales: false,
  connector: 'none',
};

export const METRIC_DISPLAY_PROFILES: Readonly<Record<DrawnProfileId, MetricDisplayProfile>> = {
  P0: { ...PLAIN, connector: 'always' },
  P1: {
    ...PLAIN,
    rollingAverage: true,
    valuesList: 'entries',
    headReference: 'first',
    connector: 'always',
  },
  P2: { ...PLAIN, band: true, headReference: 'band_centre', connector: 'week_only' },
  P3: { ...PLAIN, periodMeanLine: true, bucketAggregate: 'sum', goalScales: true },
  P4: { ...PLAIN, valuesList: 'day_values' },
  P5: { ...PLAIN, valuesList: 'entries' },
  P6: PLAIN,
  P7: {
    ...PLAIN,
    valuesList: 'entries',
    headReference: 'best',
    bucketAggregate: 'max',
    connector: 'always',
  },
};

const METRIC_CUSTOM_PROFILE = 'P0';

/** Nothing but people writes a metric that somebody invented, and nothing prunes it. */
const customDisplay = (key: string): MetricDisplay => ({
  key,
  profile: METRIC_CUSTOM_PROFILE,
  page: null,
  goalSource: null,
  goalField: null,
  goalFactor: 1,
  docDe: null,
  docEn: null,
  handLogged: true,
  axisMinSpan: 0,
  valuesList: '',
  scale: null,
});

function displayOf(metric: MetricDefinition): MetricDisplay {
  const { key, profile, metricClass, listsEntries, axisMinSpan, scale } = metric;
  const [docDe = null, docEn = null] = METRIC_EXPLAINERS[key] ?? [];
  const hasGoal = profile !== 'none';
  return {
    key,
    profile,
    page: metricPageFor(key)?.id ?? null,
    goalSource: hasGoal ? 'client_goals' : null,
    goalField: hasGoal ? 'target_value' : null,
    goalFactor: 1,
    docDe,
    docEn,
    handLogged: metricClass === 'D',
    axisMinSpan,
    valuesList: listsEntries ? 'entries' : '',
    scale,
  };
}

/** The display record of every named metric, by canonical key. */
const METRIC_DISPLAYS: Readonly<Record<string, MetricDisplay>> = Object.fromEntries(
  METRICS.map((metric) => [metric.key, displayOf(metric)]),
);

/** The display record of a key in any spelling; null for one that nobody knows. */
export function metricDisplayFor(key: string): MetricDisplay | null {
  const metric = metricDefinition(key);
  if (metric) return METRIC_DISPLAYS[metric.key] ?? null;
  return key.startsWith(METRIC_CUSTOM_KEY_PREFIX) ? customDisplay(key) : null;
}

/** The picture that a key is drawn in; null for a key without a trend page. */
export function metricDisplayProfileFor(key: string): MetricDisplayProfile | null {
  const profile = metricDisplayFor(key)?.profile ?? 'none';
  return profile === 'none' ? null : METRIC_DISPLAY_PROFILES[profile];
}

export interface MetricDetailPage {
  readonly pageId: MetricPageId | null;
  readonly profileId: MetricProfileId;
  /** The key that was asked for. */
  readonly highlightKey: string;
  readonly primaryKey: string;
  readonly secondaryKey: string | null;
  /** The primary key first, then the others in page order. */
  readonly keys: readonly string[];
}

/** The trend page that a key opens, or null. */
export function resolveMetricDetailPage(key: string): MetricDetailPage | null {
  const display = metricDisplayFor(key);
  if (!display || display.profile === 'none') return null;
  const highlightKey = display.key;
  const page = metricPageFor(key);
  if (!page) {
    return {
      pageId: null,
      profileId: display.profile,
      highlightKey,
      primaryKey: highlightKey,
      secondaryKey: null,
      keys: [highlightKey],
    };
  }
  const { id, profile, primaryKey, secondaryKey, keys } = page;
  return {
    pageId: id,
    profileId: profile,
    highlightKey,
    primaryKey,
    secondaryKey,
    keys: [primaryKey, ...keys.filter((other) => other !== primaryKey)],
  };
}

export function metricScaleBounds(key: string): { min: number; max: number } | null {
  const { min = null, max = null } = metricDisplayFor(key)?.scale ?? {};
  return min === null || max === null ? null : { min, max };
}
