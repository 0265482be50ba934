/*
 * Builds the legend under a metric's chart from the same view that the chart is given. A list of
 * conditions yields the ids to name, and each id picks both a swatch and a label; sleep stages
 * take the place of the plain series when nights are stacked.
 */
import { metricTimeframe } from '@shared/metrics/timeframes';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { SLEEP_STAGE_COLOR, SLEEP_STAGES } from '@/components/charts';
import type { MetricView } from '../../lib/metric-view';
import { hasStages } from '../../lib/sleep-page';

const line = (color: string, dashes?: string) => (
  <svg aria-hidden="true" width={14} height={6}>
    <path d="M0 3h14" stroke={`var(--color-${color})`} strokeWidth={1.5} strokeDasharray={dashes} />
  </svg>
);

const square = (background: string) => <span className="size-2" style={{ background }} />;

/**
 * Keyed by the ids in `painted`, which also end the translation keys: a new id needs a swatch here
 * and a text there.
 */
const SWATCHES = {
  series: line('foreground'),
  band: <span className="h-2 w-3.5 bg-chart-band ring ring-hairline" />,
  outside: square('var(--color-accent)'),
  rollingMean: line('foreground-muted', '4,3'),
  periodMean: line('foreground-muted', '4,3'),
  goal: line('accent', '6,4'),
  previous: line('foreground-muted', '2,4'),
} as const;

/** Names only what the chart paints. */
export function ChartLegend({ view }: { view: MetricView }) {
  const { t } = useTranslation();
  const { profile, profileId, series, previous, nights } = view;
  // Stages need day buckets and at least one night that has them; any longer bucket falls back to
  // the plain series.
  const isStacked = metricTimeframe(series.timeframeId).bucket === 'day' && nights.some(hasStages);
  // A condition that fails leaves `false`, which the render skips. Values are tested against null,
  // so a goal or an earlier value of 0 still gets its entry.
  const painted = [
    !isStacked && 'series',
    profile.band && 'band',
    profile.band && 'outside',
    series.rollingAverage.length > 0 && 'rollingMean',
    (profile.periodMeanLine || profileId === 'P5') && series.periodMean !== null && 'periodMean',
    ['P0', 'P1', 'P3', 'P7'].includes(profileId) &&
      series.buckets.some(({ goal }) => goal !== null) &&
      'goal',
    previous.some((value) => value !== null) && 'previous',
  ] as const;

  const item = (swatch: ReactNode, label: string) => (
    <li key={label} className="flex items-center gap-1.5">
      {swatch}
      {label}
    </li>
  );
  return (
    <ul className="flex flex-wrap gap-x-3">
      {isStacked &&
        SLEEP_STAGES.map((stage) =>
          item(square(SLEEP_STAGE_COLOR[stage]), t(`clients.metricDetail.sleep.${stage}`)),
        )}
      {painted.map((id) => id && item(SWATCHES[id], t(`clients.metricDetail.legend.${id}`)))}
    </ul>
  );
}
