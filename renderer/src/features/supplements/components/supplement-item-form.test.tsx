/*
 * Checks how an open item form deals with a stored item that changes under it, with a change of
 * language and with an incomplete dose. Each test renders the form, types into it and looks at
 * what reaches the shared `onSubmit` mock, which is cleared before each test. Rendering again with
 * other data plays the part of a colleague's save.
 */
import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { saveAllWindowEditors } from '@/lib/editors/save-editors';
import type { EditorItemView } from '../lib/supplement-records';
import { SupplementItemForm } from './supplement-item-form';

const onSubmit = vi.fn(async () => {});
beforeEach(() => onSubmit.mockClear());

/**
 * The stored item as the form gets it. The id stays the same, so a second call with other values
 * reads as a newer state of the same item, not as another one.
 */
const formOf = (amount: number, dosage = '300 mg', name = 'Magnesium') => {
  const item = { id: 'magnesium', name, amount, unit: 'capsules', dosage };
  return (
    <SupplementItemForm
      initialData={item as EditorItemView}
      mode="template"
      knownCategories={[]}
      firstDay={null}
      lastDay={null}
      saveBlocked={false}
      onSubmit={onSubmit}
      onCancel={() => {}}
    />
  );
};

it('asks before a dose that a colleague has changed is replaced, whichever part was edited', async () => {
  const user = userEvent.setup();
  const { rerender } = render(formOf(2));
  const strength = screen.getByLabelText('Wirkstoffdosis');
  await user.clear(strength);
  await user.type(strength, '400 mg');
  // The amount goes from 2 to 1 while only the strength was edited, and saving is still held back.
  // Discarding then takes over the amount of 1 but keeps the typed 400 mg, which nobody else had
  // changed.
  rerender(formOf(1));
  await user.click(screen.getByRole('button', { name: 'Speichern' }));
  expect(onSubmit).not.toHaveBeenCalled();
  await user.click(screen.getByRole('button', { name: 'Meine Fassung verwerfen' }));
  await user.click(screen.getByRole('button', { name: 'Speichern' }));
  await waitFor(() =>
    expect(onSubmit).toHaveBeenCalledWith(
      expect.objectContaining({ amount: '1', dosage: '400 mg' }),
      expect.anything(),
    ),
  );
});

it('says which product a colleague has put in the place of the one that is edited', async () => {
  const user = userEvent.setup();
  const { rerender } = render(formOf(2));
  // Makes "20" of the stored 2, so the draft holds an edited amount when the name changes from
  // Magnesium to Zinc.
  await user.type(screen.getByLabelText('Menge'), '0');
  rerender(formOf(2, '300 mg', 'Zinc'));
  await user.click(screen.getByRole('button', { name: 'Speichern' }));
  expect(onSubmit).not.toHaveBeenCalled();
  await user.click(screen.getByRole('button', { name: 'Meine Fassung verwerfen' }));
  expect(screen.getByLabelText('Supplement')).toHaveValue('Zinc');
});

it('takes no change of the language for one of the dose', async () => {
  const user = userEvent.setup();
  render(formOf(2));
  // The amount now reads "2,5" with a German decimal comma. The form has to go on reading it that
  // way after the switch to English.
  await user.type(screen.getByLabelText('Menge'), ',5');
  await act(() => i18n.changeLanguage('en'));
  await user.click(screen.getByRole('button', { name: 'Save' }));
  // Back to German, as the other tests find their fields by German labels.
  await act(() => i18n.changeLanguage('de'));
  await waitFor(() => expect(onSubmit).toHaveBeenCalledOnce());
});

it('fills in nothing when a stored item is renamed, and never saves half a dose by itself', async () => {
  const user = userEvent.setup();
  render(formOf(2, ''));
  const name = screen.getByLabelText('Supplement');
  await user.clear(name);
  await user.type(name, 'Zinc');
  expect(screen.getByLabelText('Wirkstoffdosis')).toHaveValue('');
  // Without an amount the unit is left alone. Saving all editors at once must then answer false
  // and not call `onSubmit`.
  await user.clear(screen.getByLabelText('Menge'));
  await act(async () => expect(await saveAllWindowEditors()).toBe(false));
  expect(onSubmit).not.toHaveBeenCalled();
});
