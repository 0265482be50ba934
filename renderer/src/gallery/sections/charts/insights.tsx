/*
 * Shows the charts for scores, habits, load and recovery with made-up data. Scores come from a
 * fixed table, habits from a slice of a fixed list, and days from a formula. ScoreArc and TrackBar
 * share the same scores, as the two load charts share the same days, so each pair can be compared.
 */
import {
  type DivergingBarRow,
  DivergingBars,
  type LoadRecoveryDay,
  LoadRecoveryScatter,
  LoadRecoverySeries,
  ScoreArc,
  TrackBar,
} from '@/components/charts';
import { Badge } from '@/components/ui/badge';
import { EveryFill, type Fill, isMissing, lastDays, wobble } from './samples';

/**
 * The 0 is a real score, unlike null, which means there is none. The 68 is also tested for below:
 * it alone brings the badge and the marker, so changing it here removes both.
 */
const SCORES = { filled: [68, 97, 100], 'with gaps': [0, null, 41], empty: [null, null, null] };
const PILLARS = ['Recovery', 'Load', 'Consistency'];

/**
 * The order counts, because the chart takes the first two rows when filled and all three with
 * gaps. The third, with the value 0, therefore appears only in the latter.
 */
const HABITS: readonly DivergingBarRow[] = [
  { id: 'walk', label: 'Evening walk', value: 6, valueLabel: '+6 · n 12/15' },
  { id: 'alcohol', label: 'Alcohol', value: -4.5, valueLabel: '−4,5 · n 9/18', isNew: true },
  { id: 'reading', label: 'Reading in bed', value: 0, valueLabel: '±0 · n 14/13' },
];

/**
 * Each seventh day, from index 5 on (5, 12, 19, 26), has a load of 0. Otherwise a wobble of 0
 * gives 400 when filled and 700 with gaps. A missing score is null, but its day and load stay.
 */
const daysOf = (fill: Fill): LoadRecoveryDay[] =>
  lastDays(fill === 'empty' ? 0 : 28).map((day, n) => ({
    day,
    au: n % 7 === 5 ? 0 : Math.round((1 + wobble(n)) * (fill === 'filled' ? 400 : 700)),
    score: isMissing(fill, n) ? null : 66 + wobble(n * 3) * 24,
  }));

/**
 * A label without an entry in the table gets null, so a fourth pillar would show as having no
 * score.
 */
const pillarsOf = (fill: Fill) =>
  PILLARS.map((label, n) => ({ label, score: SCORES[fill][n] ?? null }));

/**
 * In TrackBar, `score && score / 100` passes 0 and null through unchanged, so a zero stays
 * distinct from no score; 41 becomes 0.41.
 */
export function InsightCharts() {
  return (
    <>
      <EveryFill name="ScoreArc">
        {(fill) => (
          <div className="flex flex-wrap gap-6">
            {pillarsOf(fill).map((pillar) => (
              <ScoreArc key={pillar.label} {...pillar}>
                {pillar.score === 68 && <Badge>within the usual range</Badge>}
              </ScoreArc>
            ))}
          </div>
        )}
      </EveryFill>
      <EveryFill name="TrackBar">
        {(fill) => (
          <div className="flex max-w-80 flex-col gap-3">
            {pillarsOf(fill).map(({ label, score }) => (
              <TrackBar
                key={label}
                fraction={score && score / 100}
                marker={score === 68 ? 0.8 : null}
                ariaLabel={label}
              />
            ))}
          </div>
        )}
      </EveryFill>
      <EveryFill name="DivergingBars">
        {(fill) => (
          <DivergingBars
            rows={HABITS.slice(0, { filled: 2, 'with gaps': 3, empty: 0 }[fill])}
            idPrefix={fill.replace(' ', '-')}
            newLabel="new"
            emptyLabel="No habit has enough days yet"
            ariaLabel="Effects on recovery"
          />
        )}
      </EveryFill>
      <EveryFill name="LoadRecoverySeries">
        {(fill) => (
          <LoadRecoverySeries
            days={daysOf(fill)}
            loadLabel="Load (AU)"
            scoreLabel="Recovery"
            emptyLabel="No days yet"
            ariaLabel="Load and recovery"
            className="max-w-80"
          />
        )}
      </EveryFill>
      <EveryFill name="LoadRecoveryScatter">
        {(fill) => (
          <LoadRecoveryScatter
            days={daysOf(fill)}
            xLabel="Load (AU)"
            yLabel="Recovery"
            emptyLabel="No day has a recovery score yet"
            ariaLabel="Recovery by the day's load"
            className="max-w-80"
          />
        )}
      </EveryFill>
    </>
  );
}
