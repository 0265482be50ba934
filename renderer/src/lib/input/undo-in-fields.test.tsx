/*
 * Drives real inputs through typing, Enter and Escape and checks which value comes back. The
 * listeners sit on document and window for the whole run and share one remembered value and one
 * last entry, which a focus change clears. Most cases therefore turn on when that value is
 * recorded: at the first key in the focused field, not at the focus or the press.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { replaceNumbersOnEntry } from './replace-numbers';
import { undoInFields } from './undo-in-fields';

replaceNumbersOnEntry();
undoInFields();

function Name() {
  const [name, setName] = useState('Felix');
  return (
    <>
      <input aria-label="name" value={name} onChange={({ target }) => setName(target.value)} />
      <output>{name}</output>
    </>
  );
}

// In the second case Enter forgets "Felix", so the key "b" records "Felixa" as the value to return
// to.
it.each([
  ['what was there', 'a{Escape}', 'Felix'],
  ['what Enter has settled', 'a{Enter}b{Escape}', 'Felixa'],
])('gives back %s', async (_, keys, name) => {
  render(<Name />);
  await userEvent.click(screen.getByRole('textbox'));
  await userEvent.keyboard(keys);
  expect(screen.getByRole('textbox')).toHaveValue(name);
  // The output mirrors React's state, so this fails if only the DOM value were put back.
  expect(screen.getByRole('status')).toHaveTextContent(name);
});

it('leaves what a form has filled in after the focus came', async () => {
  const fill = (field: HTMLInputElement | null) => {
    if (field) field.value = 'Felix';
  };
  // biome-ignore lint/a11y/noAutofocus: as a form that opens does
  render(<input ref={fill} autoFocus />);
  // Nothing has been entered yet, so this Escape must change nothing; it only records the
  // filled-in "Felix".
  await userEvent.keyboard('{Escape}');
  expect(screen.getByRole('textbox')).toHaveValue('Felix');
  await userEvent.keyboard('a{Escape}');
  expect(screen.getByRole('textbox')).toHaveValue('Felix');
});

// Both keys leave the number selected, so 450 replaces it instead of being appended, as in 5450 or
// 430450.
it.each(['Enter', 'Escape'])('has a figure typed after %s replace the one before', async (key) => {
  render(<input type="number" defaultValue="430" />);
  const field = screen.getByRole('spinbutton');
  await userEvent.type(field, `5{${key}}450`);
  expect(field).toHaveValue(450);
  await userEvent.keyboard(`{${key}}`);
  await userEvent.click(field);
  await userEvent.keyboard('60');
  expect(field).toHaveValue(60);
});

it('does not erase a number after an entry that could not be read', () => {
  render(<input type="number" defaultValue="" aria-label="hours" />);
  const hours = screen.getByLabelText<HTMLInputElement>('hours');
  hours.focus();
  // While badInput is set, the key must record nothing. Recording the empty value would let the
  // later Escape erase the 7.
  const unreadable = vi.spyOn(hours, 'validity', 'get');
  unreadable.mockReturnValue({ ...hours.validity, badInput: true });
  fireEvent.keyDown(hours, { key: '7' });
  unreadable.mockRestore();
  fireEvent.input(hours, { target: { value: '7' } });
  fireEvent.keyDown(hours, { key: 'Escape' });
  expect(hours).toHaveValue(7);
});

// Enter moves the focus during its own keydown, before the window listener runs. That listener
// must drop the remembered value, so that "9" records 75 from the second field.
it('gives back the field its own value where Enter has led on from another', async () => {
  const goOn = ({ key }: { key: string }) => key === 'Enter' && screen.getByLabelText('b').focus();
  render(<input aria-label="a" onKeyDown={goOn} />);
  render(<input aria-label="b" defaultValue="75" />);
  await userEvent.type(screen.getByLabelText('a'), '80{Enter}');
  await userEvent.keyboard('9{Escape}');
  expect(screen.getByLabelText('b')).toHaveValue('75');
});

it.each([
  ['the press into the field', ''],
  ['a key that types nothing', '{Shift}'],
  ['the last figure typed there', '8'],
])('leaves what a colleague has changed since %s, and gives it back', async (_, keys) => {
  render(<input defaultValue="75" />);
  const field = screen.getByRole<HTMLInputElement>('textbox');
  await userEvent.click(field);
  if (keys) await userEvent.keyboard(keys);
  // Setting the value directly fires no input event, so 82 differs from the last entry. Escape
  // then leaves it alone, and the next key records it as the value to return to.
  field.value = '82';
  await userEvent.keyboard('{Escape}');
  expect(field).toHaveValue('82');
  await userEvent.keyboard('5{Escape}');
  expect(field).toHaveValue('82');
});

function Code() {
  const [code, setCode] = useState('AB');
  return <input value={code} onChange={({ target }) => setCode(target.value.toUpperCase())} />;
}

// After "c" the page shows "ABC", not "ABc". The last entry has to be noted in the page's form, or
// "d" would take "ABC" for a colleague's change and Escape would stop there.
it('gives back what was there before several letters that the page writes in its own way', async () => {
  render(<Code />);
  await userEvent.type(screen.getByRole('textbox'), 'cd{Escape}');
  expect(screen.getByRole('textbox')).toHaveValue('AB');
});

// The press focuses weight and the release lands on unit, so the keys still go to weight, whose
// own 75 must return.
it('gives no field the value of another, in which a press that slipped has ended', async () => {
  render(<input aria-label="weight" defaultValue="75" />);
  render(<input aria-label="unit" defaultValue="kg" />);
  const pointer = userEvent.setup();
  await pointer.pointer([
    { keys: '[MouseLeft>]', target: screen.getByLabelText('weight') },
    { keys: '[/MouseLeft]', target: screen.getByLabelText('unit') },
  ]);
  await pointer.keyboard('80{Escape}');
  expect(screen.getByLabelText('weight')).toHaveValue('75');
});
