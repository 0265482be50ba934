/*
 * Renders the frame around a single mark and reads positions and texts back from the drawing; the
 * scrubber's hook is tried on its own.
 */
import { act, fireEvent, render, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { marks, numbersOf, textsOf } from '@/test/chart-marks';
import { ChartFrame, type ChartFrameProps } from './chart-frame';
import { useChartScrubber } from './use-chart-scrubber';

const draw = (props: Partial<ChartFrameProps>) =>
  render(
    <ChartFrame
      height={220}
      count={8}
      domainValues={[1, 9]}
      todayIndex={null}
      activeIndex={null}
      xLabelAt={() => null}
      ariaLabel="Chart"
      {...props}
    >
      {() => <rect data-mark="own" />}
    </ChartFrame>,
  );

it('reports the bucket under the pointer, also over a mark and past an edge, until it leaves', () => {
  const onScrub = vi.fn();
  draw({ onScrub });
  const [overlay = document.body] = marks('chart-scrubber');
  const [mark = document.body] = marks('own');
  // Without y labels the plot starts at 4, and at the default width of 600 each of the 8 slots is
  // 74 wide: 100 falls into slot 1, 310 into slot 4.
  fireEvent.pointerDown(overlay, { clientX: 100 });
  fireEvent.pointerMove(mark, { clientX: 310 });
  fireEvent.pointerMove(overlay, { clientX: -50 });
  fireEvent.pointerMove(overlay, { clientX: 9999 });
  fireEvent.pointerUp(overlay);
  fireEvent.pointerLeave(overlay);
  fireEvent.pointerCancel(overlay);
  expect(onScrub.mock.calls.flat()).toEqual([1, 4, 0, 7, null, null]);
});

it('has nothing to scrub and no today without buckets', () => {
  draw({ count: 0, todayIndex: 0, onScrub: vi.fn() });
  expect([...marks('chart-scrubber'), ...marks('today-column')]).toEqual([]);
});

it('thins out x labels evenly where they would collide', () => {
  // Slots are just under 20 wide. Every second label would leave 39 for a text of 34 and a gap of
  // 8; every third leaves 59.
  draw({ count: 30, xLabelAt: (index) => `Day ${index}` });
  expect(textsOf('x-label').slice(0, 4)).toEqual(['Day 0', 'Day 3', 'Day 6', 'Day 9']);
});

it('widens the gutter for long y labels', () => {
  // The widest label, `10.000.000`, is estimated at 68, so the gutter grows from 28 to 74 and the
  // labels end at 68.
  draw({ formatY: (value) => `${value}.000.000` });
  expect(Math.min(...numbersOf('y-label', 'x'))).toBeGreaterThan(60);
});

it('forgets the scrubbed bucket with its series, also when that series comes back', () => {
  const { result, rerender } = renderHook(useChartScrubber, { initialProps: 'week' });
  act(() => result.current.setActiveIndex(5));
  // The first pass keeps the key, which shows that a mere render does not lose the bucket.
  const seen = ['week', 'year', 'week'].map((key) => {
    rerender(key);
    return result.current.activeIndex;
  });
  expect(seen).toEqual([5, null, null]);
});
