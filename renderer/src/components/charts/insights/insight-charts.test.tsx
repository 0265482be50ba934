/*
 * Checks the insight charts by the geometry they render, not by snapshots. Helpers read text and
 * attributes from elements by their data-mark, so the marks in the components are part of what
 * these tests rely on. The expected numbers follow from the fixed sizes and paddings of the charts
 * and change with them. Where a case mixes good and bad input, the shorter result also shows which
 * entries were left out.
 */
import { render } from '@testing-library/react';
import { describe, expect, it } from 'vitest';
import { attributesOf, marks, numbersOf, textsOf } from '@/test/chart-marks';
import { INK } from '../drawing/ink';
import { DivergingBars } from './diverging-bars';
import { medianOf } from './load-recovery';
import { LoadRecoveryScatter } from './load-recovery-scatter';
import { LoadRecoverySeries } from './load-recovery-series';
import { ScoreArc, scoreArcPath } from './score-arc';
import { TrackBar } from './track-bar';

// A point of score is 3 degrees, so 50 sweeps 150 and a full score 300. A score above 100 is cut
// in both text and arc, and null leaves a dash and no arc.
it.each([
  [50, undefined, '50', [150]],
  [140, undefined, '100', [300]],
  [0, undefined, '0', [0]],
  [97, '0,97', '0,97', [291]],
  [null, '0,97', '—', []],
])('ScoreArc shows %s (%s) as %s', (score, displayValue, text, sweeps) => {
  render(<ScoreArc score={score} displayValue={displayValue} label="Load" />);
  expect(textsOf('score-arc-value')).toEqual([text]);
  expect(attributesOf('score-arc-fill', 'd')).toEqual(sweeps.map(scoreArcPath));
});

// The circle has its centre at 32,32 and a radius of 29.5. Half the sweep, 150 degrees, ends at
// the very top, and the full one ends level with its start. Beyond 180 degrees the large-arc flag
// must turn to 1.
it('ScoreArc runs clockwise from the left of its gap, over the top', () => {
  expect(scoreArcPath(150)).toBe('M17.25,57.55 A29.5,29.5 0 0 1 32.00,2.50');
  expect(scoreArcPath(300)).toBe('M17.25,57.55 A29.5,29.5 0 1 1 46.75,57.55');
});

// The fill is clamped to 0 to 100, and the marker sits half a unit to the left of the same place.
// Null and NaN draw neither.
it.each([
  [0.4, ['40.00'], ['39.50']],
  [2.5, ['100.00'], ['99.50']],
  [-1, ['0.00'], ['-0.50']],
  [null, [], []],
  [Number.NaN, [], []],
])('TrackBar draws %s as a fill of %j and a marker at %j', (share, fill, marker) => {
  render(<TrackBar fraction={share} marker={share} />);
  expect(attributesOf('track-bar-fill', 'width')).toEqual(fill);
  expect(attributesOf('track-bar-marker', 'x')).toEqual(marker);
});

describe('DivergingBars', () => {
  // Only the first row is new, so a single badge is expected when newLabel is given.
  const rows = (...values: number[]) =>
    values.map((value, n) => ({
      id: String(n),
      label: 'Walk',
      value,
      valueLabel: '',
      isNew: n === 0,
    }));

  it('reads both sides against one ruler and hatches what is left of it', () => {
    render(
      <DivergingBars rows={rows(6, -4.5, Number.POSITIVE_INFINITY)} idPrefix="a" newLabel="new" />,
    );
    expect(attributesOf('diverging-bars-row', 'data-sign')).toEqual([
      'positive',
      'negative',
      'zero',
    ]);
    // The infinite row has no fill, hence two numbers for three rows. The bar for -4.5 starts at
    // its outer end, 50 - 18.9 = 31.1.
    expect(numbersOf('diverging-bars-fill', 'x')).toEqual([50, 31.1]);
    expect(numbersOf('diverging-bars-fill', 'width')).toEqual([25.2, 18.9]);
    expect(attributesOf('diverging-bars-fill', 'fill')).toEqual([INK.success, INK.warning]);
    // Two hatches for each row, left then right: 28 and 2.8 beside the bar for 6, 9.1 and 28 for
    // -4.5, and two full halves for zero.
    expect(numbersOf('diverging-bars-hatch', 'width')).toEqual([28, 2.8, 9.1, 28, 28, 28]);
    expect(textsOf('diverging-bars-new')).toEqual(['new']);
  });

  it('gives equal markup for equal props, and divides by no zero', () => {
    const [a, again, b] = ['a', 'a', 'b'].map(
      (prefix) => render(<DivergingBars rows={rows(0)} idPrefix={prefix} />).container.innerHTML,
    );
    expect(again).toBe(a);
    expect(b).not.toBe(a);
    // The row is flagged as new, but without a newLabel there is no badge either.
    expect(a).not.toMatch(/NaN|diverging-bars-(fill|new)/);
  });
});

describe('load and recovery', () => {
  // The day is built with one digit after the zero, so a list may hold nine pairs at most.
  const days = (...pairs: [au: number, score: number | null][]) =>
    pairs.map(([au, score], n) => ({ day: `2026-09-0${n + 1}`, au, score }));

  // NaN is ignored, and an even count gives the mean of the middle two. The values 9, 10 and 100
  // also catch a sort by text, which would put 100 in the middle.
  it.each([
    [[], null],
    [[10, Number.NaN, 9, 100], 10],
    [[4, 1, 3, 2], 2.5],
  ])('has the median of %j at %s', (values, median) => {
    expect(medianOf(values)).toBe(median);
  });

  it('draws no bar for a rest day and no point for a missing score', () => {
    render(<LoadRecoverySeries days={days([400, 150], [0, 0], [200, null], [Number.NaN, 50])} />);
    // The plot is 138 high and the top load 400, so 200 gives 69. The loads of 0 and NaN have no
    // bar, yet both days keep their score point.
    expect(numbersOf('load-recovery-bar', 'height')).toEqual([138, 69]);
    expect(numbersOf('load-recovery-score-point', 'cy')).toEqual([10, 148, 79]);
  });

  it('crosses the medians of the plotted days only, and counts recent days over the gaps', () => {
    render(
      <LoadRecoveryScatter
        days={days([0, 20], [100, 50], [200, 90], [900, null])}
        recentDays={2}
      />,
    );
    // The load of 900 has no score, so the axis ends at 200 and 100 lies halfway, at 170. The
    // unplotted day still uses up one of the two recent places, which leaves a single recent
    // point.
    expect(numbersOf('load-recovery-point', 'cx')).toEqual([32, 170]);
    expect(numbersOf('load-recovery-point-recent', 'cx')).toEqual([308]);
    expect(numbersOf('load-recovery-median-x', 'x1')).toEqual([170]);
    expect(numbersOf('load-recovery-median-y', 'y1')).toEqual([93]);
  });

  it("respects a day's own recent flag", () => {
    const flagged = days([1, 20], [2, 50]).map((day, n) => ({ ...day, isRecent: n === 0 }));
    render(<LoadRecoveryScatter days={flagged} />);
    // The first day is flagged and the second explicitly not, so the position in the list does not
    // matter. A load of 1 out of 2 lies halfway.
    expect(numbersOf('load-recovery-point-recent', 'cx')).toEqual([170]);
  });

  it('shows the notice when no day has a score', () => {
    const { container } = render(
      <LoadRecoveryScatter days={days([300, null])} emptyLabel="None" />,
    );
    expect(container.textContent).toBe('None');
    expect(marks('load-recovery-scatter-empty')).toHaveLength(1);
  });
});
