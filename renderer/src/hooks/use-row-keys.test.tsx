/*
 * Renders a list that mixes rows, a button between them, form fields and a search field, and
 * checks where each key moves the focus and when Enter takes a row.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { Select } from '@/components/ui/select';
import { useRowKeys } from './use-row-keys';

function List({ take }: { take?: (row: HTMLElement) => void }) {
  const { rowProps, listProps } = useRowKeys(['a', 'b', 'c'], undefined, take);
  return (
    <div {...listProps}>
      <input aria-label="search" />
      <button type="button" {...rowProps('a')} aria-label="a" />
      <button type="button" {...rowProps('b')} aria-label="b" />
      <button type="button" aria-label="details of b" />
      <input aria-label="weight" />
      <Select aria-label="unit" options={[{ value: 'kg', label: 'kg' }]} />
      <input type="checkbox" {...rowProps('c')} aria-label="c" />
    </div>
  );
}

// From the search field the arrow down goes to index 0, while End does nothing because it works
// only from a row. The details button lies behind `b`, so the arrow leads on to `c`. The weight
// field and the select keep their keys.
it.each([
  ['search', 'ArrowDown', 'a'],
  ['search', 'Enter', 'a'],
  ['search', 'End', 'search'],
  ['a', 'ArrowDown', 'b'],
  ['b', 'ArrowDown', 'c'],
  ['details of b', 'ArrowDown', 'c'],
  ['weight', 'ArrowDown', 'weight'],
  ['weight', 'Enter', 'weight'],
  ['unit', 'ArrowDown', 'unit'],
  ['c', 'ArrowDown', 'c'],
  ['c', 'ArrowUp', 'b'],
  ['c', 'Home', 'a'],
])('leads from %s by %s to %s', async (from, key, to) => {
  render(<List />);
  screen.getByLabelText(from).focus();
  await userEvent.keyboard(`{${key}}`);
  // The list of a select bears its name, too.
  expect(screen.getAllByLabelText(to)[0]).toHaveFocus();
});

it.each([
  ['c', 'ArrowDown'],
  ['a', 'ArrowUp'],
])('does not scroll the page away from %s by %s', (at, key) => {
  render(<List />);
  // `fireEvent` returns false when the default action was prevented.
  expect(fireEvent.keyDown(screen.getByLabelText(at), { key })).toBe(false);
});

it('takes the first row by Enter, and is ready for the next name', async () => {
  const take = vi.fn();
  render(<List take={take} />);
  const search = screen.getByLabelText('search');
  await userEvent.type(search, 'Konst{Enter}');
  // Enter hands over the row's element, not its id.
  expect(take.mock.calls).toEqual([[screen.getByLabelText('a')]]);
  // The field's text was selected after the take, so typing replaces `Konst`.
  await userEvent.keyboard('Ayl');
  expect(search).toHaveValue('Ayl');
  // `c` is an input as well, but Enter takes the first row only from a field above the rows.
  screen.getByLabelText('c').focus();
  await userEvent.keyboard('{Enter}');
  expect(take).toHaveBeenCalledTimes(1);
});
