/** The sentences around a metric's chart. */
import { metricDisplayFor } from '@shared/metrics/display';
import { useTranslation } from 'react-i18next';
import { DeltaChip } from '@/components/ui';
import { formatDate } from '@/lib/format';
import { formatDayRange } from '@/lib/period-captions';
import { useMetricFormat } from '../../hooks/use-metric-format';
import type { MetricView } from '../../lib/metric-view';

/**
 * Sets the current window beside the previous one, each as dates with a figure, followed by the
 * change between them.
 */
export function ComparisonCaption({ view }: { view: MetricView }) {
  const { t, i18n } = useTranslation();
  const format = useMetricFormat();
  const { series, summary, subject, profile } = view;
  // A profile that takes the highest value of a bucket has no mean to announce, so its figure
  // stands without the sign.
  const sign = profile.bucketAggregate === 'max' ? '' : 'Ø ';
  const period = (start: string, end: string, value: number | null) => {
    const range = formatDayRange(start, end, i18n.language);
    // Without a value the dates stay and the colon goes, so an empty period is still named.
    return value === null ? range : `${range}: ${sign}${format.value(subject.metricKey, value)}`;
  };
  // A null `previous` sets the baseline to `none`, for which the chip has its own label; a
  // previous figure of 0 counts as present.
  return (
    <p className="figures">
      {t('clients.metricDetail.comparison', {
        current: period(series.windowStart, series.windowEnd, summary.current),
        previous: period(series.prevStart, series.prevEnd, summary.previous),
      })}
      <DeltaChip
        className="ml-2"
        value={{ baseline: summary.previous === null ? 'none' : 'present', delta: summary.delta }}
        emptyLabel={t('clients.metricDetail.noBaseline')}
        format={(size) => format.amount(subject.metricKey, size)}
      />
    </p>
  );
}

export function Explainer({ metricKey }: { metricKey: string }) {
  const { language } = useTranslation().i18n;
  // Matches the start of the tag, so `de` and `de-AT` both get the German text and every other
  // language the English one. A metric without a text renders nothing.
  const text = metricDisplayFor(metricKey)?.[language.startsWith('de') ? 'docDe' : 'docEn'];
  return text ? <p className="max-w-160 text-foreground-muted">{text}</p> : null;
}

/** Where the values came from, and how far back they reach. */
export function ReachNotes({ view: { data, series } }: { view: MetricView }) {
  const { t } = useTranslation();
  const { source, coverageStart, truncated } = data;
  // Up to three sentences, each false when it doesn't apply. The coverage note appears only when
  // the values begin after the first day displayed: a start equal to `displayStart` gives none.
  const notes = [
    source !== 'mirror' && t(`clients.metricDetail.source.${source}`),
    coverageStart !== null &&
      coverageStart > series.displayStart &&
      // Only the server may know of more, and only while it hasn't been asked.
      t(`clients.metricDetail.coverage.${source === 'mirror' && truncated ? 'mirror' : 'server'}`, {
        day: formatDate(coverageStart),
      }),
    truncated && t('clients.metricDetail.truncated'),
  ];
  // With every note false the join leaves an empty paragraph, which `empty:hidden` takes out of
  // the layout and its gap.
  return (
    <p className="text-2xs text-foreground-subtle empty:hidden">
      {notes.filter(Boolean).join(' ')}
    </p>
  );
}
