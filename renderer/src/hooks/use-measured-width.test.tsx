/*
 * Drives the width hook with a fake observer whose callback the test keeps in `report`, so that it
 * can send any width.
 */
import { act, render } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useMeasuredWidth } from './use-measured-width';

function Measured() {
  const [ref, width] = useMeasuredWidth();
  return <div ref={ref}>{width}</div>;
}

it('follows its element in whole pixels, keeps the width of a hidden one, and cleans up', () => {
  let report: ((entries: unknown[]) => void) | undefined;
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(callback: typeof report) {
        report = callback;
      }
      observe() {}
      /**
       * Dropping the callback lets the last expectation prove that unmounting disconnected the
       * observer.
       */
      disconnect() {
        report = undefined;
      }
    },
  );
  onTestFinished(() => void vi.unstubAllGlobals());
  const { container, unmount } = render(<Measured />);
  // The element measures 0 here, so the initial width stands.
  expect(container.textContent).toBe('600');

  // 799.6 is rounded to 800, 0 is skipped, and 100 is raised to the minimum of 240.
  const widths = [799.6, 0, 100].map((width) => {
    act(() => report?.([{ contentRect: { width } }]));
    return container.textContent;
  });
  expect(widths).toEqual(['800', '800', '240']);

  unmount();
  expect(report).toBeUndefined();
});
