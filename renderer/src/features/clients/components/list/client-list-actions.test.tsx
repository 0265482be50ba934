import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientPreparationDialog } from './client-preparation-dialog';

signedIn();
beforeAll(() => showLanguage('en'));

it('names the person whose account it is, not the one typed beside the address', async () => {
  const result = { user_id: 'a', contract_id: 'c', new_user: false, roster_synced: true };
  stubBridge({ prepareClient: async () => ({ success: true, data: result }) });
  useLookupStore.getState().updateProfile({ id: 'a', first_name: 'Aylin', last_name: 'Krämer' });
  render(<ClientPreparationDialog onClose={vi.fn()} />, withCache());
  fireEvent.change(screen.getByLabelText('First name'), { target: { value: 'Noor' } });
  fireEvent.change(screen.getByLabelText('E-mail'), { target: { value: 'aylin@mail.example' } });
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Prepare' })));
  await screen.findByText(/^Aylin Krämer already had an account/);
});
