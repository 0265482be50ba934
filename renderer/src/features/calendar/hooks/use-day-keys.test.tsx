/*
 * Tests keyboard movement through a grid of days with real key presses: the grid takes part in the
 * tab order with one day and its contents, and the arrows change which day that is.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { useDayKeys } from './use-day-keys';

function Grid() {
  const { gridRef, gridProps } = useDayKeys();
  return (
    <>
      <div ref={gridRef} {...gridProps}>
        {[0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10].map((day) => (
          <div key={day} data-day={day}>
            <button type="button" aria-pressed={day === 3}>
              {day}
            </button>
            <button type="button">{`workout ${day}`}</button>
          </div>
        ))}
      </div>
      <button type="button">plans</button>
    </>
  );
}

it('is one stop with what the day holds, and led through by the arrows', async () => {
  render(<Grid />);
  // Tab enters at the pressed day 3, then reaches its workout. Down adds 7 and gives 10, left
  // gives 9, and down again would be 16, past the last cell, so focus stays on 9.
  const keys = ['Tab', 'Tab', 'ArrowDown', 'ArrowLeft', 'ArrowDown', 'Tab', 'Tab'];
  const visited = [];
  for (const key of keys) {
    await userEvent.keyboard(`{${key}}`);
    visited.push(document.activeElement?.textContent);
  }
  expect(visited).toEqual(['3', 'workout 3', '10', '9', '9', 'workout 9', 'plans']);
  await userEvent.tab({ shift: true });
  expect(screen.getByText('workout 9')).toHaveFocus();
});
