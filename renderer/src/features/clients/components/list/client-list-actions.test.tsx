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

it.each([
  ['Aylin', /^Aylin Krämer already had an account/, 'Open workspace'],
  ['Noor', /belongs to Aylin Krämer. Noor Krämer was not created/, 'Enter another address'],
])('says whose account the address typed for %s has', async (first, text, focused) => {
  const result = { user_id: 'a', contract_id: 'c', new_user: false, roster_synced: true };
  stubBridge({ prepareClient: async () => ({ success: true, data: result }) });
  useLookupStore.getState().updateProfile({ id: 'a', first_name: 'Aylin', last_name: 'Krämer' });
  render(<ClientPreparationDialog onClose={vi.fn()} />, withCache());
  fireEvent.change(screen.getByLabelText('First name'), { target: { value: first } });
  fireEvent.change(screen.getByLabelText('Last name'), { target: { value: 'Krämer' } });
  fireEvent.change(screen.getByLabelText('E-mail'), { target: { value: 'aylin@mail.example' } });
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Prepare' })));
  await screen.findByText(text);
  expect(screen.getByRole('button', { name: focused })).toHaveFocus();
  if (first === 'Aylin') return;
  fireEvent.click(screen.getByRole('button', { name: focused }));
  expect(await screen.findByLabelText('First name')).toHaveValue('Noor');
  expect(screen.getByLabelText('E-mail')).toHaveFocus();
});
