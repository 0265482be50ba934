/** The one place where a metric key becomes a name. A raw key never reaches the screen. */
import { METRIC_NAMES, type MetricCatalogEntry, metricDefinition } from '@shared/metrics/catalogue';
import { canonicalMetricKey } from '@shared/metrics/keys';
import { humanizeEnumValue } from '../enum-label';

export interface InsightMetricRef {
  readonly key?: string | null | undefined;
  /** The name that the main process found in user data, else the key again. */
  readonly fallback: string;
}

export type MetricLabelResolver = (ref: InsightMetricRef) => string;

/** The company's own names by bare key, already in the reader's language. */
type CompanyCatalog = ReadonlyMap<string, { readonly name: string }>;

/** Domains whose metrics the company names. */
const CATALOG_SOURCES = ['progress', 'survey'];
const BARE_KEY_DOMAIN_ORDER = ['health', 'nutrition', 'workout', 'cycle', 'supplement'];
const WELLNESS_KEYS = ['mood', 'sleep', 'energy', 'motivation', 'stress', 'soreness'];

const domainOf = (key: string): string => key.slice(0, Math.max(0, key.indexOf('.')));
const withoutDomain = (key: string): string => key.slice(key.indexOf('.') + 1);

const nameIn = (
  language: string,
  entry: Pick<MetricCatalogEntry, 'nameDe' | 'nameEn'> | null | undefined,
) => (language.startsWith('de') ? entry?.nameDe : entry?.nameEn);

function rescueRank(key: string): number {
  const rank = BARE_KEY_DOMAIN_ORDER.indexOf(domainOf(key));
  return rank < 0 ? BARE_KEY_DOMAIN_ORDER.length : rank;
}

/** Which entry lends its name to a bare key. The best claim comes last, and so holds. */
const RESCUES: ReadonlyMap<string, MetricCatalogEntry> = new Map(
  Object.entries(METRIC_NAMES)
    .sort(([a], [b]) => rescueRank(b) - rescueRank(a) || (a < b ? 1 : -1))
    .flatMap(([key, entry]) =>
      [key, ...entry.aliases].map((spelling) => [withoutDomain(spelling), entry] as const),
    ),
);

const reportedKeys = new Set<string>();

/** For a key that nobody names: the name of its namesake in another domain, else a readable key. */
function guessName(key: string, language: string, spelling = key): string {
  if (!reportedKeys.has(key)) console.warn(`[Metrics] The shared catalogue has no name for ${key}`);
  reportedKeys.add(key);
  const namesake = RESCUES.get(withoutDomain(canonicalMetricKey(key)));
  return nameIn(language, namesake) ?? humanizeMetricKey(spelling);
}

/** "health.grip_strength_kg" reads "Grip strength kg". */
export function humanizeMetricKey(key: string): string {
  const words = (withoutDomain(key) || key).replace(/[_.\-\s]+/g, ' ').trim();
  return words.charAt(0).toUpperCase() + words.slice(1);
}

function lastResort(key: string, fallback: string, language: string): string {
  const looksRaw = !/\s/.test(fallback) && /[_.]/.test(fallback);
  const isRaw = looksRaw || ['', key, withoutDomain(key)].includes(fallback);
  return isRaw ? guessName(key, language, fallback || key) : fallback;
}

export function resolveMetricLabel(
  ref: InsightMetricRef,
  catalog: CompanyCatalog,
  translate: (key: string, fallback: string) => unknown,
  language = 'en',
): string {
  const { fallback } = ref;
  const key = ref.key?.trim();
  if (!key) return fallback;
  if (CATALOG_SOURCES.includes(domainOf(key)) && withoutDomain(key)) {
    return catalog.get(withoutDomain(key))?.name ?? lastResort(key, fallback, language);
  }
  const name = catalog.get(key)?.name ?? nameIn(language, metricDefinition(key));
  if (name) return name;
  const text = translate(`analytics.metricNames.${key}`, fallback);
  const isTranslated = typeof text === 'string' && text !== '' && text !== fallback;
  return isTranslated ? text : lastResort(key, fallback, language);
}

/** The shared catalogue's name, unless `overrides` holds one under any form of the key. */
export function metricDisplayName(
  metricKey: string,
  language = 'en',
  overrides?: ReadonlyMap<string, string>,
): string {
  const key = metricKey.trim();
  if (!key) return '';
  const override = [canonicalMetricKey(key), key, withoutDomain(key)]
    .map((form) => overrides?.get(form)?.trim())
    .find(Boolean);
  return override ?? nameIn(language, metricDefinition(key)) ?? guessName(key, language);
}

export const progressTrendLabel = (
  { metricKey, metricName }: { readonly metricKey?: string; readonly metricName?: string },
  resolve: MetricLabelResolver,
): string =>
  resolve({ key: metricKey, fallback: humanizeEnumValue(metricName || metricKey || '') });

/** Decided by the key, since a company may give its metrics any name. */
export const isWellnessMetricKey = (metricKey: string | null | undefined): boolean =>
  WELLNESS_KEYS.some((word) => metricKey?.toLowerCase().includes(word));
