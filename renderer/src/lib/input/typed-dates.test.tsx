/*
 * Types keys and pastes text into a time input and checks the value it ends with. The listeners
 * are registered once on the document and keep their buffer between cases, so each case must
 * finish its own entry.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { readTypedDates } from './typed-dates';

readTypedDates();

it.each([
  ['5:30 pm', '17:30'],
  ['12:30 a.m', '00:30'],
  ['5 pm', '17:00'],
  ['530PM', '17:30'],
  ['12am', '00:00'],
  ['pm', '08:00'],
  ['99pm', '08:00'],
])('reads the time "%s", typed or pasted, as %s', (written, time) => {
  render(<input type="time" aria-label="time" defaultValue="08:00" />);
  const field = screen.getByLabelText('time');
  field.focus();
  for (const key of written) fireEvent.keyDown(field, { key });
  expect(field).toHaveValue(time);
  fireEvent.change(field, { target: { value: '08:00' } });
  fireEvent.paste(field, { clipboardData: { getData: () => written } });
  expect(field).toHaveValue(time);
  // Leaving the field ends the entry, so no typed characters reach the next case.
  field.blur();
});

it('takes no half of the day from a command such as "select all"', () => {
  render(<input type="time" aria-label="time" />);
  const field = screen.getByLabelText('time');
  field.focus();
  for (const key of '17:30') fireEvent.keyDown(field, { key });
  // Read as a half of the day, this "a" would turn 17:30 into 05:30.
  fireEvent.keyDown(field, { key: 'a', metaKey: true });
  expect(field).toHaveValue('17:30');
});
