/*
 * Checks which of five items are mounted, with the last one selected, by reading the paragraphs in
 * order as one string.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { TaskVisibleList } from './task-visible-list';

const ITEMS = [...'abcde'].map((id) => ({ id }));

const list = (scope: string) => (
  <TaskVisibleList
    items={ITEMS}
    scope={scope}
    initialCount={2}
    selectedId="e"
    renderItem={({ id }) => <p>{id}</p>}
  />
);
const mounted = () =>
  screen
    .getAllByRole('paragraph')
    .map((row) => row.textContent)
    .join('');

it('pins the selected item, and starts over with every change of scope', () => {
  const { rerender } = render(list('one'));
  // The first two, and the selected 'e'.
  expect(mounted()).toBe('abe');
  fireEvent.click(screen.getByRole('button'));
  // One click raises the count from 2 to 4, and 'e' is mounted anyway, so nothing is left to show.
  expect(mounted()).toBe('abcde');
  expect(screen.queryByRole('button')).toBeNull();
  rerender(list('two'));
  rerender(list('one'));
  expect(mounted()).toBe('abe');
});
