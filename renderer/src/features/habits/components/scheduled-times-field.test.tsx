import { act, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { ScheduledTimesField } from './scheduled-times-field';

function Field({ initial = [] }: { initial?: readonly string[] }) {
  const [times, setTimes] = useState(initial);
  return <ScheduledTimesField value={times} onChange={setTimes} />;
}

const fields = () => screen.queryAllByLabelText<HTMLInputElement>(/^Erinnerungszeit \d/);
const shown = () => fields().map(({ value }) => value);

it('adds each time behind the others, where it is then set', () => {
  render(<Field />);
  for (const value of ['08:00', '14:00', '20:00']) {
    fireEvent.click(screen.getByRole('button', { name: 'Erinnerungszeit hinzufügen' }));
    const [field] = fields().slice(-1);
    if (!field) throw new Error('No time was added');
    fireEvent.focus(field);
    fireEvent.change(field, { target: { value } });
    fireEvent.blur(field);
  }
  expect(shown()).toEqual(['08:00', '14:00', '20:00']);
});

it.each([
  ['12:00', '18:00'],
  ['14:00', '13:00'],
])('moves both times past each other, to %s and %s', (...typed) => {
  render(<Field initial={['08:00', '12:00']} />);
  for (const [index, value] of typed.entries()) {
    act(() => fields()[index]?.focus());
    fireEvent.change(document.activeElement ?? document, { target: { value } });
  }
  expect(shown()).toEqual(typed);
  act(() => fields()[1]?.blur());
  expect(shown()).toEqual(typed.toSorted());
});
