/*
 * Drives the sortable list with simulated pointer and key events and checks which moves it
 * reports. The DOM of the tests has no layout, so a mocked `getBoundingClientRect` stacks the rows
 * by their order in the document, starting at the shared `top`. Changing `top` during a drag
 * therefore shifts the whole list at the next measurement.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { SortableList, useSortableRow } from './sortable-list';

const HEIGHT = 10;
const onMove = vi.fn();
let top = 0;

/**
 * The button sits inside the row, so the mocked layout gives both the same rectangle.
 */
function Row({ id }: { id: string }) {
  const { rowProps, handleProps } = useSortableRow({ id });
  return (
    <li {...rowProps}>
      <button type="button" {...handleProps}>
        {id}
      </button>
    </li>
  );
}

/**
 * One row for each letter, which is its id and the button's name too: 'abcd' makes four.
 */
const list = (names: string) => (
  <SortableList ids={[...names]} onMove={onMove}>
    {[...names].map((id) => (
      <Row key={id} id={id} />
    ))}
  </SortableList>
);

beforeEach(() => {
  onMove.mockClear();
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (
    this: HTMLElement,
  ) {
    const place = [...document.querySelectorAll<Element>('li')].findIndex((row) =>
      row.contains(this),
    );
    // With `top` at 0, row b of 'abcd' has place 1 and spans 10 to 20. An element outside the rows
    // has place -1 and lies above the first.
    return new DOMRect(0, top + place * HEIGHT, 100, HEIGHT);
  });
});

it.each([
  ['nothing changes', 'abcd', 0, ['d', 'b']],
  ['a notice pushes the list down', 'abcd', 20, ['d', 'b']],
  ['a colleague deletes the dragged row', 'abc', 0, undefined],
])('drops a row on the one under the pointer while %s', async (_, now, above, moved) => {
  top = 0;
  const { rerender } = render(list('abcd'));
  const moveTo = (clientY: number) => act(async () => fireEvent.pointerMove(document, { clientY }));
  // 35 is the middle of row d, which spans 30 to 40. Going on to 25 exceeds the 4 pixels from
  // which a press counts as a drag.
  const press = { clientY: 35, isPrimary: true, button: 0 };
  fireEvent.pointerDown(screen.getByRole('button', { name: 'd' }), press);
  await moveTo(25);
  rerender(list(now));
  top = above;
  // The middle of row b, wherever the list has been pushed: 15, or 35 when it has moved down by
  // 20.
  await moveTo(above + 15);
  await act(async () => fireEvent.pointerUp(document));
  // The deleted row still ends its drag, but its id has left `ids`, so no move may be reported.
  expect(onMove.mock.calls).toEqual(moved ? [moved] : []);
});

/**
 * Lets work that waits for the next frame finish, with React's updates applied, before the test
 * goes on.
 */
const frame = () => act(() => new Promise((resolve) => requestAnimationFrame(resolve)));

it('drags a row with the mouse right after the keys have put another one down', async () => {
  top = 0;
  render(list('ab'));
  const [other, handle] = screen.getAllByRole('button');
  other?.focus();
  // Space picks row a up and Escape puts it back, so this first drag must report nothing.
  for (const code of ['Space', 'Escape']) {
    fireEvent.keyDown(document.activeElement ?? document, { code });
    await frame();
  }
  fireEvent.pointerDown(handle ?? document, { clientY: 15, isPrimary: true, button: 0 });
  handle?.focus();
  // Row b is pressed at 15; 10 starts the drag and 5 is the middle of row a.
  for (const clientY of [10, 5])
    await act(async () => fireEvent.pointerMove(document, { clientY }));
  await act(async () => fireEvent.pointerUp(document));
  expect(onMove.mock.calls).toEqual([['b', 'a']]);
});

it('puts back what the keys hold as soon as somebody goes on in a field', async () => {
  render(
    <>
      {list('ab')}
      <input />
    </>,
  );
  const [handle, field] = [screen.getByRole('button', { name: 'a' }), screen.getByRole('textbox')];
  handle.focus();
  fireEvent.keyDown(handle, { code: 'Space' });
  await frame();
  fireEvent.keyDown(handle, { code: 'ArrowDown' });
  act(() => field.focus());
  await frame();
  expect(field).toHaveFocus();
  // `fireEvent` returns false when a listener prevents the default, so true means that the space
  // still reaches the field.
  expect(fireEvent.keyDown(field, { code: 'Space' })).toBe(true);
  expect(onMove).not.toHaveBeenCalled();
});
