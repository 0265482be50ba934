import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { SupplementNameCombobox } from './suggestion-input';

it('leaves Enter to the form until an arrow key has highlighted a name', () => {
  const onChange = vi.fn();
  render(<SupplementNameCombobox value="Kreatin" onChange={onChange} />);
  const field = screen.getByRole('combobox');
  fireEvent.focus(field);
  fireEvent.mouseMove(screen.getByRole('option'));
  expect(fireEvent.keyDown(field, { key: 'Enter' })).toBe(true);
  fireEvent.keyDown(field, { key: 'ArrowDown' });
  expect(fireEvent.keyDown(field, { key: 'Enter' })).toBe(false);
  expect(onChange.mock.calls).toEqual([['Creatine monohydrate']]);
  expect(screen.queryByRole('listbox')).toBeNull();
});
