import { act, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useBulkAction } from '../../hooks/use-bulk-action';
import { NO_CONTRACT } from '../../lib/bulk-actions';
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

it('tells a dialog why its choice succeeded for nobody, and is done once it did for somebody', async () => {
  const onDone = vi.fn();
  const { result } = renderHook(() => useBulkAction(['ann', 'ben'], onDone), withCache());
  const run = (failing: readonly string[]) => {
    const action = async (id: string) =>
      failing.includes(id) ? { count: 0, error: NO_CONTRACT } : { count: 1 };
    result.current.run({ action, writes: 'workoutPlans', toastKey: 'templateAssigned' });
  };
  act(() => run(['ann', 'ben']));
  await vi.waitFor(() => expect(result.current.failure).toMatch(/no active or pending contract/));
  expect(onDone).not.toHaveBeenCalled();
  act(() => run(['ann']));
  await vi.waitFor(() => expect(onDone).toHaveBeenCalledWith(['ben']));
  expect(result.current.failure).toBe('');
});
