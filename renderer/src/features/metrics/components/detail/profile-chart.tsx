/*
 * Picks a chart by the view's profile id and gives each one the same base props plus the few
 * extras that kind needs. Sleep goes through a component of its own, because it also needs the
 * phases of a reference night and a way to select a night. An id without a case gets a trend line
 * with its usual band and the previous period.
 */
import { metricBandAt } from '@shared/metrics/band';
import { metricDisplayFor, metricScaleBounds } from '@shared/metrics/display';
import { bestBucketIndex } from '@shared/metrics/series-head';
import { metricTimeframe } from '@shared/metrics/timeframes';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import {
  BandDotChart,
  DayBarChart,
  type MetricChartBaseProps,
  RangeBarChart,
  ScaleDotChart,
  type SleepStage,
  StackedNightChart,
  TrendLineChart,
} from '@/components/charts';
import { formatDayShort } from '@/lib/period-captions';
import { useMetricFormat } from '../../hooks/use-metric-format';
import { metricScaleWords } from '../../lib/metric-scale';
import type { MetricView } from '../../lib/metric-view';
import { hasStages, sleepPhaseRowsFrom } from '../../lib/sleep-page';

interface ProfileChartProps {
  view: MetricView;
  base: MetricChartBaseProps;
  highlightStage: SleepStage | null;
  /**
   * Gets the x of the night at the clicked index, or undefined when the list has no night there.
   */
  onSelectNight: (night: string | undefined) => void;
}

export function ProfileChart(props: ProfileChartProps) {
  const { view, base } = props;
  const { language } = useTranslation().i18n;
  const { metricKey } = view.subject;
  // Read before the switch although just the two trend lines use it, since a hook must run in the
  // same order whichever profile is shown.
  const unit = useMetricFormat().unitSize(metricKey);
  switch (view.profileId) {
    case 'P2':
      return <BandDotChart {...base} connector={view.series.timeframeId === 'week'} />;
    case 'P3':
      return <DayBarChart {...base} />;
    case 'P4':
      return <SleepChart {...props} />;
    case 'P5':
      return <RangeBarChart {...base} secondaryPeriodMean={view.secondaryPeriodMean} />;
    case 'P6': {
      const bounds = metricScaleBounds(metricKey);
      // Turns a null from the lookup into undefined, which the optional prop accepts.
      const axisWords = metricScaleWords(metricKey, language) ?? undefined;
      return (
        <ScaleDotChart
          {...base}
          scaleMin={bounds?.min}
          scaleMax={bounds?.max}
          axisWords={axisWords}
        />
      );
    }
    case 'P7':
      return (
        <TrendLineChart
          {...base}
          mode="step"
          bestIndex={bestBucketIndex(view.series.buckets)}
          unit={unit}
        />
      );
    default:
      return (
        <TrendLineChart
          {...base}
          band={view.envelope}
          previous={view.previous}
          minSpan={metricDisplayFor(metricKey)?.axisMinSpan}
          unit={unit}
        />
      );
  }
}

/**
 * A component rather than a branch of the switch, so that its hooks run for sleep alone without
 * upsetting the hook order of ProfileChart.
 */
function SleepChart({ view, base, highlightStage, onSelectNight }: ProfileChartProps) {
  const { t, i18n } = useTranslation();
  const { nights, data } = view;
  const byNight = metricTimeframe(view.series.timeframeId).bucket === 'day';
  // The last night in the list that has stages. If the final night has none but the one before
  // does, that earlier one is the reference, and the caption below names it. Buckets longer than a
  // day have no reference, so they get no phases, no caption and no night selection.
  const reference = byNight ? nights.findLast(hasStages)?.x : undefined;
  // Depends on t as well, so that the labels are rebuilt when the language changes.
  const phases = useMemo(() => {
    if (!reference) return [];
    return sleepPhaseRowsFrom({
      keys: data.keys,
      night: reference,
      bandAt: metricBandAt,
      labelFor: (stage) => t(`clients.metricDetail.sleep.${stage}`),
      counterFor: (count) => t('clients.metricDetail.sleep.counter', { count }),
    });
  }, [data, reference, t]);

  return (
    <>
      <StackedNightChart
        {...base}
        nights={nights}
        mode={byNight ? 'stacked' : 'plain'}
        phases={phases}
        highlightStage={highlightStage}
        onSelectNight={byNight ? (index) => onSelectNight(nights[index]?.x) : undefined}
      />
      {reference && (
        <p className="text-2xs text-foreground-subtle">
          {t('clients.metricDetail.sleep.phasesOf', {
            day: formatDayShort(reference, i18n.language),
          })}
        </p>
      )}
    </>
  );
}
