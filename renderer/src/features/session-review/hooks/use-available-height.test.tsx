/*
 * Checks the height the hook reports inside a clipping box and without one. Sizes are read from
 * data-height attributes through a stubbed clientHeight, and the test itself triggers the resize.
 */
import { act, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { useAvailableHeight } from './use-available-height';

afterEach(() => vi.unstubAllGlobals());

const rendered: number[] = [];

function Chart() {
  const [holder, height] = useAvailableHeight();
  rendered.push(height);
  return <output ref={holder}>{height}</output>;
}

const room = () => screen.getByRole('status').textContent;

it('reports the inner height of the nearest box that clips, and follows it', () => {
  // Takes the observer's callback once it is created, so that calling it stands for a resize.
  let grow = () => {};
  const disconnect = vi.fn();
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(measure: () => void) {
        grow = measure;
      }
      observe() {}
      disconnect = disconnect;
    },
  );
  const heights = vi.spyOn(Element.prototype, 'clientHeight', 'get');
  heights.mockImplementation(function (this: Element) {
    return Number(this.getAttribute('data-height'));
  });
  // Only the middle box may count: the outer one clips too but is further away, and the inner one
  // does not clip. Its 240.4 is rounded to 240.
  const { unmount } = render(
    <div data-height="900" style={{ overflowY: 'hidden' }}>
      <div data-height="240.4" style={{ overflowY: 'auto' }}>
        <div data-height="5000">
          <Chart />
        </div>
      </div>
    </div>,
  );
  expect(room()).toBe('240');

  document.querySelector('[data-height="240.4"]')?.setAttribute('data-height', '400');
  act(grow);
  expect(room()).toBe('400');
  const renders = rendered.length;
  // Repeating an unchanged height may cost one more render at most, as React can render once
  // before it skips equal state.
  for (let i = 0; i < 5; i++) act(grow);
  expect(rendered.length).toBeLessThanOrEqual(renders + 1);
  unmount();
  expect(disconnect).toHaveBeenCalled();
  heights.mockRestore();
});

it('takes the window where nothing clips', () => {
  vi.stubGlobal('innerHeight', 700);
  render(<Chart />);
  expect(room()).toBe('700');
  vi.stubGlobal('innerHeight', 500);
  act(() => void window.dispatchEvent(new Event('resize')));
  expect(room()).toBe('500');
});
