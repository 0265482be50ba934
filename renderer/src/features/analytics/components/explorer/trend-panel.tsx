/*
 * Shows trend series as a grid of cards, each with a name, unit, day count and a small line. The
 * panel resolves the label of a metric and the card works out the values and units. Values stay in
 * their stored unit until they are formatted for the reader's unit system.
 */
import type { MetricTimeSeries } from '@shared/analytics/job-results';
import { useTranslation } from 'react-i18next';
import { EmptyState, UIcon } from '@/components/ui';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { formatMetricValue, NO_VALUE, unitScale } from '@/lib/format';
import { seriesUnit, seriesValues } from '../../lib/job-labels';
import { HelpMark } from '../parts';
import { SeriesLine } from '../series-line';

function TrendCard({ series, label }: { series: MetricTimeSeries; label: string }) {
  const { t } = useTranslation();
  const values = seriesValues(series);
  const system = useUnitSystem();
  // Two units are in play: the stored one, which the raw values are in, and the label for the
  // reader's system. The formatter therefore gets the stored unit and the system, not the label.
  const stored = seriesUnit(t, series);
  const unit = unitScale(stored, system).label;
  // The last value of the series, with one decimal. For an empty series at(-1) gives undefined,
  // and NO_VALUE is handed over for that case.
  const value = formatMetricValue(values.at(-1), stored, 1, NO_VALUE, system);
  // A metric without a unit gets only its key in the help text, with no dangling separator.
  const help = [
    t('analytics.explorer.metricKeyTitle', { key: series.metricKey }),
    ...(unit ? [t('analytics.explorer.unitLabel', { unit })] : []),
  ];
  // The figure beside the line needs at least two values. With one value the card still counts 1
  // day but leaves the figure out.
  return (
    <li className="flex min-w-0 flex-col gap-2">
      <div className="flex items-center gap-2 whitespace-nowrap">
        <UIcon name="chart-line" size={14} className="shrink-0 text-foreground-muted" />
        <span title={label} className="truncate font-medium">
          {label}
        </span>
        {unit && <span className="text-foreground-muted">({unit})</span>}
        <HelpMark text={help.join(' · ')} />
        <span className="ml-auto text-2xs text-foreground-subtle">
          {t('analytics.explorer.daysCount', { count: values.length })}
        </span>
      </div>
      <div className="flex h-9 items-center gap-4">
        <SeriesLine
          values={values}
          width={280}
          height={36}
          emptyText={t('analytics.explorer.noData')}
          label={t('analytics.explorer.sparklineAria', { label, value })}
        />
        {values.length > 1 && <span className="figures whitespace-nowrap">{value}</span>}
      </div>
    </li>
  );
}

export function TrendPanel({ series }: { series: readonly MetricTimeSeries[] }) {
  const { t } = useTranslation();
  const metricLabel = useMetricLabel();
  if (series.length === 0) {
    return (
      <EmptyState
        icon="chart-line"
        title={t('analytics.explorer.noTrendsTitle')}
        description={t('analytics.explorer.noTrendsDesc')}
      />
    );
  }
  // Fills each row with as many columns of at least 380 px as fit: a panel 900 px wide gets two,
  // as three would need 1140 px before the gaps.
  return (
    <ul
      aria-label={t('analytics.explorer.trendMetricsAria')}
      className="grid grid-cols-[repeat(auto-fill,minmax(380px,1fr))] gap-x-10 gap-y-5"
    >
      {series.map((each) => (
        <TrendCard
          key={each.metricKey}
          series={each}
          label={metricLabel({ key: each.metricKey, fallback: each.label })}
        />
      ))}
    </ul>
  );
}
