/*
 * Tests how the field for times adds, edits and focuses them. `Field` holds the list as a parent
 * would, so that changes come back as props, while the focus test sets `value` by hand to play
 * another writer. Typing goes to whatever element has the focus, so a new time that isn't focused
 * fails the first test as well.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { refuseStrayPresses } from '@/lib/input/double-click';
import { ScheduledTimesField } from './scheduled-times-field';

function Field({ initial = [] }: { initial?: readonly string[] }) {
  const [times, setTimes] = useState(initial);
  return <ScheduledTimesField value={times} onChange={setTimes} />;
}

/**
 * The digit keeps out the add button, whose label starts with the same word. With no times the
 * list is empty, where a `getAll` query would throw.
 */
const fields = () => screen.queryAllByLabelText<HTMLInputElement>(/^Erinnerungszeit \d/);
const shown = () => fields().map(({ value }) => value);

it('adds each time behind the others, where it is then set', () => {
  render(<Field />);
  for (const value of ['08:00', '14:00', '20:00']) {
    fireEvent.click(screen.getByRole('button', { name: 'Erinnerungszeit hinzufügen' }));
    fireEvent.change(document.activeElement ?? document, { target: { value } });
  }
  expect(shown()).toEqual(['08:00', '14:00', '20:00']);
});

it('leaves the focus alone when a colleague adds a time', () => {
  const { rerender } = render(<ScheduledTimesField value={[]} onChange={vi.fn()} />);
  fireEvent.click(screen.getByRole('button', { name: 'Erinnerungszeit hinzufügen' }));
  // The mocked `onChange` stores nothing, so the click only notes index 0 as added. Its input
  // appears, and takes the focus, with this rerender; the next one brings index 1, which must not.
  rerender(<ScheduledTimesField value={['09:00']} onChange={vi.fn()} />);
  expect(fields()[0]).toHaveFocus();
  rerender(<ScheduledTimesField value={['09:00', '12:00']} onChange={vi.fn()} />);
  expect(fields()[0]).toHaveFocus();
});

it('adds one time for a double click', async () => {
  refuseStrayPresses();
  render(<Field />);
  await userEvent.dblClick(screen.getByRole('button', { name: 'Erinnerungszeit hinzufügen' }));
  // An empty list counts from 8, hence '09:00'. A second press that got through would have added
  // '10:00'.
  expect(shown()).toEqual(['09:00']);
});

it('leaves each time in its place, also when its user turns to another window while typing', () => {
  render(<Field initial={['08:00', '12:00']} />);
  // '14:00' is later than '12:00': if the field sorted, it would move to second place, and '14:30'
  // would overwrite the other time.
  for (const value of ['14:00', '14:30']) {
    act(() => fields()[0]?.focus());
    fireEvent.change(document.activeElement ?? document, { target: { value } });
    fireEvent.blur(document.activeElement ?? document);
  }
  expect(shown()).toEqual(['14:30', '12:00']);
});
