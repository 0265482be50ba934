/*
 * Joins the head, the chart, its legend and the detail of a chosen night. The chart reports the
 * pointer's bucket through `onScrub`, and the index comes back down to both head and chart, so
 * they show the same bucket. A selected night opens its detail below until that is closed.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useChartScrubber } from '@/components/charts';
import { useMetricFormat } from '../../hooks/use-metric-format';
import { bucketLabels, type MetricView } from '../../lib/metric-view';
import { stageOf } from '../../lib/sleep-page';
import { ChartLegend } from './chart-legend';
import { MetricHead } from './metric-head';
import { ComparisonCaption } from './metric-notes';
import { NightDetail } from './night-detail';
import { ProfileChart } from './profile-chart';

interface MetricChartProps {
  clientId: string;
  view: MetricView;
  metricKey: string;
}

/** Head, chart and legend. The scrub position lives here, so a move never rebuilds the view. */
export function MetricChart({ clientId, view, metricKey }: MetricChartProps) {
  const { series, subject } = view;
  const { t, i18n } = useTranslation();
  const format = useMetricFormat();
  const { activeIndex, setActiveIndex } = useChartScrubber(series.displayStart);
  const [night, setNight] = useState<string>();
  // Each scrub move renders this component again; the memo keeps the labels until the series or
  // the language changes.
  const labels = useMemo(
    () => bucketLabels(series.buckets, series.timeframeId, i18n.language),
    [series, i18n.language],
  );

  // Values and the chart's name follow the view's subject, while the highlighted stage follows the
  // `metricKey` prop. Keep the two apart: the key asked for need not be the one that is charted.
  return (
    <section className="flex flex-col gap-2">
      <MetricHead view={view} activeIndex={activeIndex} />
      <ProfileChart
        view={view}
        highlightStage={stageOf(metricKey)}
        onSelectNight={setNight}
        base={{
          series,
          todayIndex: view.todayIndex,
          valueLabels: series.timeframeId === 'week',
          formatValue: (value) => format.value(subject.metricKey, value),
          // `labels` runs parallel to `series.buckets`, so an index outside it yields null.
          labelAt: (index) => labels[index] ?? null,
          activeIndex,
          onScrub: setActiveIndex,
          ariaLabel: t('clients.metricDetail.chartLabel', { name: format.name(subject.metricKey) }),
        }}
      />
      <div className="flex flex-wrap justify-between gap-x-6 gap-y-1 text-2xs text-foreground-muted">
        <ChartLegend view={view} />
        <ComparisonCaption view={view} />
      </div>
      {night && (
        <NightDetail
          clientId={clientId}
          data={view.data}
          night={night}
          onClose={() => setNight(undefined)}
        />
      )}
    </section>
  );
}
