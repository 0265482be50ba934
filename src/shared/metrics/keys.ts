import { METRICS } from './definitions';

/** The part after the last point: what rows of `metric_entries` store. */
export const bareMetricKey = (key: string): string => key.slice(key.lastIndexOf('.') + 1);

/** The spellings that name a metric by themselves, the canonical key first. */
function explicitSpellings({ key, aliases }: (typeof METRICS)[number]): readonly string[] {
  const others = aliases.split(' ').filter(Boolean);
  return [key, ...others, ...(isHealthKey(key) ? others.map((alias) => `health.${alias}`) : [])];
}

const isHealthKey = (key: string): boolean => key.startsWith('health.');

/**
 * The later claim on a spelling holds: first the bare keys, of which one that several domains
 * share belongs to `health`, then what is spelled out.
 */
const CANONICAL: ReadonlyMap<string, string> = new Map([
  ...METRICS.map(({ key }) => [bareMetricKey(key), key] as const),
  ...METRICS.filter(({ key }) => isHealthKey(key)).map(
    ({ key }) => [bareMetricKey(key), key] as const,
  ),
  ...METRICS.flatMap((metric) =>
    explicitSpellings(metric).map((spelling) => [spelling, metric.key] as const),
  ),
]);

const SPELLINGS: ReadonlyMap<string, readonly string[]> = new Map(
  METRICS.map((metric) => [
    metric.key,
    [...new Set([...explicitSpellings(metric), bareMetricKey(metric.key)])],
  ]),
);

/** The catalogue's key for any spelling; an unknown one comes back unchanged. */
export const canonicalMetricKey = (key: string): string => CANONICAL.get(key) ?? key;

/**
 * The spelling that is stored for the server and other programs: that of `metric_entries`, unless it
 * would name the metric of another domain.
 */
export function storedMetricKey(key: string): string {
  const bare = bareMetricKey(key);
  return canonicalMetricKey(bare) === key ? bare : key;
}

/** Every spelling under which a metric may be stored or asked for. */
export const allKeysFor = (key: string): readonly string[] =>
  SPELLINGS.get(canonicalMetricKey(key)) ?? [key];

/** Begins the key of a metric that a company or a trainer invented. */
export const METRIC_CUSTOM_KEY_PREFIX = 'metric_';

const COACHING_DOMAINS: ReadonlySet<string> = new Set(['workout', 'exercise', 'engagement']);

/** Whether the key belongs to a domain that describes the coaching and not the body. */
export const isCoachingDomainMetricKey = (key: string): boolean =>
  COACHING_DOMAINS.has(canonicalMetricKey(key).split('.', 1)[0] ?? '');

/** Bare keys that are known to be no health data. */
const METRIC_NON_HEALTH_KEYS: ReadonlySet<string> = new Set(
  METRICS.map(({ key }) => bareMetricKey(key)).filter(isCoachingDomainMetricKey),
);

export function isKnownNonHealthMetricKey(key: string): boolean {
  return [key, bareMetricKey(key)].some(
    (form) => form.startsWith(METRIC_CUSTOM_KEY_PREFIX) || METRIC_NON_HEALTH_KEYS.has(form),
  );
}

const BOOLEAN_KPI_KEYS = ['calorie_goal_hit', 'protein_goal_hit', 'nutrition_logged'].map(
  canonicalMetricKey,
);

/** No other metric is read as yes or no, whatever its entries look like. */
export const isBooleanMetric = (key: string): boolean =>
  BOOLEAN_KPI_KEYS.includes(canonicalMetricKey(key));
