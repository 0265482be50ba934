/*
 * Walks the preparation dialog through an address that already has an account, and checks whose
 * name it shows and which button takes the focus. The profile reaches the lookup store only after
 * the form was sent, so the state in between is tested too.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientPreparationDialog } from './client-preparation-dialog';

signedIn();
beforeAll(() => showLanguage('en'));

// Each case gives the first name typed, the account's name, the expected text and the focused
// button. Noor Krämer and Aylin Krämer count as two people, since each name has a word that the
// other lacks. Noor Krämer and Noor don't, as the shorter name adds nothing, and Zoe Krämer
// matches Zoë Kramer because accents are ignored.
it.each([
  ['Aylin', 'Aylin Krämer', /^Aylin Krämer already had an account/, 'Open workspace'],
  ['Noor', 'Aylin Krämer', /to Aylin Krämer. Noor Krämer was not/, 'Enter another address'],
  ['Noor', 'Noor', /^Noor already had an account/, 'Open workspace'],
  ['Zoe', 'Zoë Kramer', /^Zoë Kramer already had an account/, 'Open workspace'],
  ['Noor', '', /^aylin@mail.example already had an account/, 'Open workspace'],
])('says whose account the address typed for %s has: "%s"', async (first, owner, text, focused) => {
  // Built from both names, so a profile that an earlier case put into the shared store can't
  // answer for this one.
  const id = first + owner;
  const result = { user_id: id, contract_id: 'c', new_user: false, roster_synced: true };
  stubBridge({ prepareClient: async () => ({ success: true, data: result }) });
  render(<ClientPreparationDialog onClose={vi.fn()} />, withCache());
  fireEvent.change(screen.getByLabelText('First name'), { target: { value: first } });
  fireEvent.change(screen.getByLabelText('Last name'), { target: { value: 'Krämer' } });
  fireEvent.change(screen.getByLabelText('E-mail'), { target: { value: 'aylin@mail.example' } });
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Prepare' })));
  // Until its owner is known, Enter must not lead to a stranger's workspace.
  expect(screen.getByRole('button', { name: 'Open workspace' })).toBeDisabled();
  const [first_name, last_name] = owner.split(' ');
  const person = { id, email: 'aylin@mail.example', first_name, last_name };
  act(() => useLookupStore.getState().updateProfile(person));
  await screen.findByText(text);
  expect(screen.getByRole('button', { name: focused })).toHaveFocus();
  if (focused === 'Open workspace') return;
  // The way back to the form keeps what was typed and puts the focus on the address, which is the
  // part to correct.
  fireEvent.click(screen.getByRole('button', { name: focused }));
  expect(await screen.findByLabelText('First name')).toHaveValue('Noor');
  expect(screen.getByLabelText('E-mail')).toHaveFocus();
});
