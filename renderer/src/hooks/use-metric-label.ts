import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { type MetricLabelResolver, resolveMetricLabel } from '@/lib/labels/metric-label';
import { useMetricDisplayNames } from './use-metric-display-names';

/** A key that names a group of texts must come back as that group, and user text unchanged. */
const VERBATIM = { returnObjects: true, nsSeparator: false, skipInterpolation: true } as const;

/** Names metrics in the reader's language, the company's own names first. */
export function useMetricLabel(): MetricLabelResolver {
  const { t, i18n } = useTranslation();
  const { map } = useMetricDisplayNames();
  const { language } = i18n;
  return useMemo(() => {
    const translate = (key: string, defaultValue: string) => t(key, { ...VERBATIM, defaultValue });
    return (ref) => resolveMetricLabel(ref, map, translate, language);
  }, [map, t, language]);
}
