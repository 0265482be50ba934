/*
 * Checks the keyboard rules of the suggestion field: which text Enter and leaving the field
 * report, and when they report none.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { SuggestionInput, SupplementNameCombobox } from './suggestion-input';

it('leaves Enter to the form until an arrow key has highlighted a name', () => {
  const onChange = vi.fn();
  render(<SupplementNameCombobox value="Kreatin" onChange={onChange} />);
  const field = screen.getByRole('combobox');
  fireEvent.focus(field);
  fireEvent.mouseMove(screen.getByRole('option'));
  // `fireEvent` returns false once a handler has called `preventDefault`, so true means that Enter
  // is left to the form, although the pointer has moved over the option.
  expect(fireEvent.keyDown(field, { key: 'Enter' })).toBe(true);
  fireEvent.keyDown(field, { key: 'ArrowDown' });
  expect(fireEvent.keyDown(field, { key: 'Enter' })).toBe(false);
  expect(onChange.mock.calls).toEqual([['Creatine monohydrate']]);
  expect(screen.queryByRole('listbox')).toBeNull();
});

it('keeps a highlighted text when the field is left, and otherwise the typed one', () => {
  const onChange = vi.fn();
  render(<SuggestionInput value="g" suggestions={['mg', 'µg']} onChange={onChange} />);
  const field = screen.getByRole('combobox');
  // Three visits to the field: without keys, with "mg" highlighted, and down and up again, which
  // leads back to the typed text. Only the second one may report anything.
  for (const keys of [[], ['ArrowDown'], ['ArrowDown', 'ArrowUp']]) {
    fireEvent.focus(field);
    for (const key of keys) fireEvent.keyDown(field, { key });
    fireEvent.blur(field);
  }
  expect(onChange.mock.calls).toEqual([['mg']]);
});
