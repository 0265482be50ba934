/*
 * Draws two heavy charts into one page, a scatter plot of 5,000 points and a band chart of 84
 * buckets. The scrubbed index is held beside the band chart alone, so a change of it doesn't
 * render the scatter plot again. The data follows from indexes and a fixed day, so each load draws
 * the same.
 */
import './page.css';
import { addDays } from '@shared/days/civil-day';
import { buildMetricSeries } from '@shared/metrics/build-series';
import { createRoot } from 'react-dom/client';
import { BandDotChart, ScatterPlot, useChartScrubber } from '@/components/charts';
import { showLanguage } from '@/i18n';
import { formatNumber } from '@/lib/format';

const TODAY = '2026-09-13';

/**
 * The remainder of 1 keeps both coordinates from 0 up to 1: for n = 2, x is 1.509754 % 1 =
 * 0.509754.
 */
const points = Array.from({ length: 5000 }, (_, n) => ({
  id: String(n),
  label: `Client ${n}`,
  x: (n * 0.754877) % 1,
  y: (n * 0.56984) % 1,
}));

const daily = Array.from({ length: 120 }, (_, n) => ({
  day: addDays(TODAY, -n),
  value: 54 + 5 * Math.sin(n),
}));

/** Twelve weeks of days, which no timeframe of a metric's page has. */
const buckets = Array.from({ length: 12 }, (_, week) =>
  buildMetricSeries({
    daily,
    profileId: 'P2',
    timeframeId: 'week',
    offset: 11 - week,
    anchor: TODAY,
  }),
).flatMap((week) => week.buckets);

function Scrubbed() {
  const { activeIndex, setActiveIndex } = useChartScrubber(TODAY);
  return (
    <BandDotChart
      series={{ buckets, rollingAverage: [], periodMean: null }}
      formatValue={formatNumber}
      labelAt={(index) => buckets[index]?.x ?? null}
      activeIndex={activeIndex}
      onScrub={setActiveIndex}
      ariaLabel="Resting pulse"
    />
  );
}

await showLanguage('en');
const root = document.getElementById('root');
if (root) {
  createRoot(root).render(
    <>
      <ScatterPlot points={points} xLabel="Engagement" yLabel="Churn" />
      <Scrubbed />
    </>,
  );
}
