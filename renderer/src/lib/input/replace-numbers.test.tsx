/*
 * Types into fields and checks whether the new digits replace the old value or go on with it. The
 * listeners are added once for all the tests and share one memory of where the last key went, so
 * each test focuses or clicks its field before typing.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { replaceNumbersOnEntry } from './replace-numbers';

replaceNumbersOnEntry();

it.each([
  ['a number is replaced', { type: 'number' }, '2300', '85'],
  ['so is one that a text field holds', { inputMode: 'decimal' }, '60', '85'],
  ['a text is added to', {}, 'Felix', 'Felix7585'],
] as const)('%s', async (_, field, before, after) => {
  const user = userEvent.setup();
  render(<input {...field} defaultValue={before} aria-label="field" />);
  const input = screen.getByLabelText('field');
  input.focus();
  await user.keyboard('75');
  // Somebody looks the figure up in another window meanwhile.
  fireEvent.blur(input);
  // Only the blur of the window ends the figure; that of the field alone would let 85 follow 75 as
  // 7585, which is right just for the text.
  fireEvent.blur(window);
  fireEvent.focus(input);
  await user.keyboard('85');
  expect(input).toHaveDisplayValue(after);
});

it('a click begins a new number, and puts no caret into the old one, not even for a moment', async () => {
  const user = userEvent.setup();
  render(<input inputMode="decimal" defaultValue="60" aria-label="field" />);
  const input = screen.getByLabelText<HTMLInputElement>('field');
  input.focus();
  await user.click(input);
  await user.keyboard('65');
  expect(input).toHaveDisplayValue('65');
  // False means that the default was prevented, so the browser sets no caret of its own; both
  // digits of 65 stay selected, from 0 to 2.
  expect(fireEvent.mouseDown(input)).toBe(false);
  expect([input.selectionStart, input.selectionEnd]).toEqual([0, 2]);
});

it('a number is replaced by whoever looked it up in another window, and clicks into it again', async () => {
  const user = userEvent.setup();
  render(<input inputMode="decimal" defaultValue="75" aria-label="field" />);
  const input = screen.getByLabelText('field');
  await user.click(input);
  fireEvent.blur(input);
  fireEvent.focus(input);
  await user.click(input);
  await user.keyboard('80');
  expect(input).toHaveDisplayValue('80');
});

it('a number is replaced also after the page or an arrow key has changed it', async () => {
  const user = userEvent.setup();
  render(<input inputMode="decimal" defaultValue="62.5" aria-label="field" />);
  const input = screen.getByLabelText<HTMLInputElement>('field');
  const show = (value: string) => {
    input.value = value;
    // With the caret at the end and nothing selected, the next digit replaces the number only if
    // its keydown selects it first.
    input.setSelectionRange(value.length, value.length);
  };
  await user.click(input);
  show('62,5');
  await user.keyboard('65');
  expect(input).toHaveDisplayValue('65');
  // The arrow ends the figure 65. Otherwise 70 would go on behind the 66 and make 6670.
  await user.keyboard('{ArrowUp}');
  show('66');
  await user.keyboard('70');
  expect(input).toHaveDisplayValue('70');
});

const Weights = ({ exercises }: { exercises: readonly string[] }) =>
  exercises.map((name) => <input key={name} inputMode="decimal" aria-label={name} />);

it('a figure is typed to its end while a colleague moves its exercise', async () => {
  const { rerender } = render(<Weights exercises={['Squat', 'Leg curl']} />);
  const input = screen.getByLabelText('Squat');
  await userEvent.click(input);
  await userEvent.keyboard('6');
  // The key keeps the same input element through the move, so the figure counts as unfinished: 2.5
  // follows the 6 instead of replacing it.
  rerender(<Weights exercises={['Leg curl', 'Squat']} />);
  await userEvent.keyboard('2.5');
  expect(input).toHaveDisplayValue('62.5');
});

it('a key that is pressed after a number was left selects nothing in it', async () => {
  const user = userEvent.setup();
  render(<input type="number" defaultValue="60" aria-label="field" />);
  const input = screen.getByLabelText<HTMLInputElement>('field');
  await user.click(input);
  input.blur();
  // Watched only from here on, as the click above has selected the number itself.
  const select = vi.spyOn(input, 'select');
  await user.keyboard('7');
  expect(select).not.toHaveBeenCalled();
});
