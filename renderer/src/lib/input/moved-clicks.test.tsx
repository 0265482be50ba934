/*
 * Presses a button and releases over the row around it: after 2 px, within REST_PX, the button
 * gets the click, after 30 px the row keeps it.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { followMovedClicks } from './moved-clicks';

followMovedClicks();

it.each([
  ['the pointer rests while the button moves away', 2, ['video']],
  ['the pointer moves off the button', 30, ['row']],
])('when %s, clicks %j px further on %j', (_, way, clicked) => {
  const heard = vi.fn();
  render(
    // biome-ignore lint/a11y: what surrounds a button may be clicked as well
    <div
      data-testid="row"
      onClick={({ target, currentTarget }) => target === currentTarget && heard('row')}
    >
      <button type="button" onClick={() => heard('video')}>
        <i>Video</i>
      </button>
    </div>,
  );
  // The pressed target is the inner text element, from which the new click bubbles up to the
  // button.
  fireEvent.mouseDown(screen.getByText('Video'), { detail: 1, clientX: 10 });
  fireEvent.click(screen.getByTestId('row'), { detail: 1, clientX: 10 + way });
  expect(heard.mock.calls.flat()).toEqual(clicked);
});
