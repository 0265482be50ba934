/*
 * Loads the metrics and their translations, and joins them into one map from bare metric key to
 * name and unit. Lookups try that map first and fall back to the catalogue label. Until the rows
 * have arrived the map is empty, so every name comes from the fallback.
 */
import { bareMetricKey, METRIC_CUSTOM_KEY_PREFIX } from '@shared/metrics/keys';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { metricDisplayName } from '@/lib/labels/metric-label';
import { useQuery } from '@/lib/query/view-query';
import { entityPageQuery } from './use-entity';

export interface MetricName {
  readonly name: string;
  readonly unit: string | null;
}

const BY_ID = { orderBy: 'id', limit: 1000 };

/** The company's own names. */
export const metricNameQueries = {
  metrics: entityPageQuery('progressMetrics', BY_ID, true),
  translations: entityPageQuery('progressMetricTranslations', BY_ID, true),
};

/**
 * `DE-at` and `de_CH` both become `de`, so regional variants match their language.
 */
const baseLanguage = (tag: unknown): string => String(tag).toLowerCase().split(/[-_]/, 1)[0] ?? '';

/** What metrics are called here: by the company first, then by the catalogue, never by their key. */
export function useMetricDisplayNames() {
  const { i18n } = useTranslation();
  const language = baseLanguage(i18n.language);
  const { data: metrics } = useQuery(metricNameQueries.metrics);
  const { data: translations } = useQuery(metricNameQueries.translations);

  // The map and both functions keep their identity until rows or language change, so callers can
  // depend on them.
  return useMemo(() => {
    // Where two translations of a metric share a base language, the later row wins.
    const translated = new Map(
      translations?.items
        .filter(({ language_code }) => baseLanguage(language_code) === language)
        .map(({ metric_id, name }) => [metric_id, String(name ?? '').trim()]),
    );
    const map: ReadonlyMap<string, MetricName> = new Map(
      metrics?.items.flatMap(({ id, metric_key: key, name, unit = null }) =>
        key && name?.trim()
          ? [[bareMetricKey(key), { name: translated.get(id) || name, unit }] as const]
          : [],
      ),
    );
    // Keys are stored and looked up in bare form, so a key finds its entry with or without what
    // `bareMetricKey` strips.
    const entryFor = (key: string) => map.get(bareMetricKey(key));
    const withoutPrefix = (key: string) =>
      bareMetricKey(key).startsWith(METRIC_CUSTOM_KEY_PREFIX)
        ? key.replace(METRIC_CUSTOM_KEY_PREFIX, '')
        : key;
    const nameFor = (key: string): string =>
      entryFor(key)?.name ?? metricDisplayName(withoutPrefix(key), language);
    return { map, nameFor, entryFor };
  }, [metrics, translations, language]);
}
