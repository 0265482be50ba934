/*
 * Shows the general charts with made-up data. EveryFill calls its child with a fill, and the
 * helpers turn that fill into items, weekly points or cohorts: complete, with gaps, or empty. The
 * samples are computed from indexes and fixed tables, so the same fill gives the same data on each
 * render.
 */
import { sum } from '@shared/core/numbers';
import {
  BarChart,
  DonutChart,
  FunnelChart,
  MiniLineChart,
  RadarChart,
  type RetentionCell,
  RetentionHeatmap,
  ScatterPlot,
} from '@/components/charts';
import { rampStep, seriesColor, useChartColors } from '@/lib/chart-colors';
import { EveryFill, type Fill, isMissing, wobble } from './samples';

const TRAINERS = {
  'Lena Vogt': 61.5,
  'Marc Adler': 46,
  'Ines Sommer-Hartmann': 38,
  'Tom Brandt': 12,
};
/**
 * These add up to 40, the figure in the middle of the filled donut. With gaps the fourth band, 4,
 * becomes 0 and the figure is 36.
 */
const BANDS = { '80–100': 10, '60–79': 16, '40–59': 8, '20–39': 4, '0–19': 2 };
/**
 * The order matters: the funnel draws the stages as listed, and with gaps the last one is the
 * zero.
 */
const STAGES = { Invited: 1240, 'Signed up': 860, 'First session': 510, Renewed: 190 };
const SKILLS = { Retention: 88, Adherence: 72, Engagement: 64, Goals: 55, Communication: 91 };

/** These charts have no gaps of their own: there a gap is a zero. */
const itemsOf = (fill: Fill, values: Readonly<Record<string, number>>) =>
  fill === 'empty'
    ? []
    : Object.entries(values).map(([label, value], n) => ({
        label,
        value: fill === 'with gaps' && n === 3 ? 0 : value,
      }));

/**
 * A missing week keeps its label and place with a null value, so the points after it do not move
 * up. `n` counts from 0 and the labels from 1.
 */
const weeksOf = (fill: Fill, length: number, value: (n: number) => number) =>
  Array.from({ length }, (_, n) => ({
    label: `Week ${n + 1}`,
    value: isMissing(fill, n) ? null : value(n),
  }));

/**
 * Builds one row of cells for each cohort size, keyed by its starting month.
 */
function cohortsOf(fill: Fill): Record<string, RetentionCell[]> {
  // With gaps the second cohort has 4 clients, fewer than the `minimumClients` of 5 given to the
  // heatmap.
  const sizes = { filled: [20, 18, 24, 15], 'with gaps': [20, 4, 24], empty: [] }[fill];
  // Later cohorts have had less time, so each row is two months shorter: 8, 6, 4 and 2 cells. A
  // fifth size would get no cells at all.
  const cohort = (clientsTotal: number, row: number) =>
    Array.from({ length: 8 - 2 * row }, (_, monthsSinceStart) => {
      // The power is applied before the product. For 20 clients in row 0, month 0 gives 20 and
      // month 1 gives 20 × 0.76 = 15.2, rounded to 15. The rate below uses the rounded count, so
      // it is 0.75 and agrees with the clients shown.
      const clientsRemaining = Math.round(clientsTotal * (0.76 + row * 0.04) ** monthsSinceStart);
      return {
        monthsSinceStart,
        clientsRemaining,
        clientsTotal,
        retentionRate: clientsRemaining / clientsTotal,
      };
    });
  // Rows 0 to 3 become the months 01, 03, 05 and 07. The fixed zero before the number suits single
  // digits only.
  return Object.fromEntries(sizes.map((size, row) => [`2026-0${2 * row + 1}`, cohort(size, row)]));
}

const percent = (value: number) => `${Math.round(value)}%`;

/**
 * The colours are read once here, since a hook may not be called in the render functions below.
 * The retention series get 12, 9 and 6 weeks and all start at 100. The scatter plot has a single
 * point for "with gaps", as its points have no null values.
 */
export function GeneralCharts() {
  const colors = useChartColors();
  return (
    <>
      <EveryFill name="MiniLineChart">
        {(fill) => (
          <MiniLineChart
            label="Adherence"
            points={weeksOf(fill, 12, (n) => 66 + n + wobble(n) * 4)}
            fill
            showXLabels
            showYLabels
            referenceLine={85}
            referenceLabel="Target"
            formatValue={percent}
            animate
          />
        )}
      </EveryFill>
      <EveryFill name="MiniLineChart of several series">
        {(fill) => (
          <MiniLineChart
            label="Retention"
            series={['January', 'March', 'May'].map((label, row) => ({
              label,
              color: seriesColor(colors, row + 1),
              points: weeksOf(fill, 12 - 3 * row, (n) => 100 * (0.9 + row * 0.03) ** n),
            }))}
            height={120}
            showXLabels
            showYLabels
          />
        )}
      </EveryFill>
      <EveryFill name="ScatterPlot">
        {(fill) => (
          <ScatterPlot
            points={Array.from(
              { length: { filled: 60, 'with gaps': 1, empty: 0 }[fill] },
              (_, n) => ({
                id: String(n),
                label: `Client ${n + 1}`,
                x: 50 + wobble(n) * 48,
                y: 45 - wobble(n) * 30 + wobble(n * 3) * 14,
                color: seriesColor(colors, wobble(n) < -0.5 ? 3 : 1),
              }),
            )}
            xLabel="Engagement"
            yLabel="Churn probability"
            formatY={percent}
            height={220}
          />
        )}
      </EveryFill>
      <EveryFill name="BarChart">
        {(fill) => (
          <BarChart
            items={itemsOf(fill, TRAINERS)}
            barSize={8}
            unit="%"
            color={seriesColor(colors, 6)}
          />
        )}
      </EveryFill>
      <EveryFill name="BarChart, vertical">
        {(fill) => <BarChart items={itemsOf(fill, BANDS)} direction="vertical" />}
      </EveryFill>
      <EveryFill name="DonutChart">
        {(fill) => {
          // The ring and the sum in its middle use this same array, so they cannot disagree.
          const segments = itemsOf(fill, BANDS).map((item, n) => ({
            ...item,
            color: rampStep(colors.ramps.engagement, n),
          }));
          return (
            <DonutChart
              segments={segments}
              centerLabel={sum(segments.map(({ value }) => value))}
              centerSub="Total"
            />
          );
        }}
      </EveryFill>
      <EveryFill name="FunnelChart">
        {(fill) => (
          <FunnelChart
            stages={itemsOf(fill, STAGES).map((item, n) => ({
              ...item,
              color: seriesColor(colors, n + 1),
            }))}
            height={240}
          />
        )}
      </EveryFill>
      <EveryFill name="RadarChart">
        {(fill) => <RadarChart axes={itemsOf(fill, SKILLS)} size={160} />}
      </EveryFill>
      <EveryFill name="RetentionHeatmap">
        {(fill) => (
          <RetentionHeatmap
            cohorts={cohortsOf(fill)}
            minimumClients={5}
            smallCohortLabel="Too few clients"
          />
        )}
      </EveryFill>
    </>
  );
}
