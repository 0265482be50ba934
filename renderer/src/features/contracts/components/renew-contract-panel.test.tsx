/*
 * Checks the renewal form by itself and as the contract header opens it: which dates it proposes,
 * when it refuses to send, and what the header offers once a renewal exists. The form needs only a
 * contract. The header tests sign in as an owner and serve a list of contracts through the stubbed
 * bridge, from which the header learns of the renewal.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import type { ClientContract } from '@/lib/contract-name';
import { ipc } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ContractHeader } from './contract-header';
import { RenewContractPanel } from './renew-contract-panel';

signedIn();

const ENDED = {
  ...{ id: 'old', client_id: 'kim', status: 'active' },
  ...{ start_date: '2020-01-01', end_date: '2020-06-30' },
} as ClientContract;

it('moves the proposed dates with the end of the contract, until they are typed', () => {
  const formFor = (contract: ClientContract) => (
    <RenewContractPanel contract={contract} onClose={() => {}} />
  );
  const { rerender } = render(formFor(ENDED), withCache());
  // Found in document order, so the start comes first.
  const [start, end] = document.querySelectorAll<HTMLInputElement>('[type="date"]');
  // Corrected a moment ago, and stored only now.
  rerender(formFor({ ...ENDED, end_date: '2020-07-31' }));
  // The start is the day after 31 July, and the end is one year after that start.
  expect([start?.value, end?.value]).toEqual(['2020-08-01', '2021-08-01']);
  const change = (field: HTMLInputElement | undefined, value: string) =>
    field && fireEvent.change(field, { target: { value } });
  change(start, '2021-02-01');
  expect(end?.value).toBe('2022-02-01');
  // From here on the end is typed as well, so the next change of the start must leave it alone.
  change(end, '2021-07-31');
  change(start, '2021-01-01');
  expect(end?.value).toBe('2021-07-31');
});

it('marks an end before the start', async () => {
  const renew = vi.spyOn(ipc.contracts, 'renew');
  render(<RenewContractPanel contract={ENDED} onClose={() => {}} />, withCache());
  const end = screen.getByLabelText('Neues Ende');
  // One day before the proposed start of 1 July 2020, which is the `min` of this field.
  fireEvent.change(end, { target: { value: '2020-06-30' } });
  const form = screen.getByRole('form');
  // A real click on the button runs the form's own validation; a submit event fired at the form
  // would skip it.
  await userEvent.click(form.querySelector('[type="submit"]') ?? form);
  expect(end).toHaveFocus();
  expect(end).toHaveAccessibleDescription(/01\.07\.2020/);
  expect(renew).not.toHaveBeenCalled();
});

it('closes the form once a colleague has renewed the contract', async () => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  // The stub reads this variable at each call, so the list can change while the form is open.
  let contracts = [ENDED];
  stubBridge({ getClientContracts: async () => ok(contracts) });
  const { cache, wrapper } = withCache();
  render(<ContractHeader contract={ENDED} />, { wrapper });
  await userEvent.click(screen.getByRole('button', { name: 'Verlängern' }));
  await screen.findByRole('form');
  // The header keeps the old contract as its prop; only the list tells it of the successor.
  contracts = [{ ...ENDED, id: 'new', renewed_from_id: 'old', end_date: '2099-12-31' }, ENDED];
  await act(() => cache.invalidateQueries());
  await waitFor(() => expect(screen.queryByRole('form')).toBeNull());
  screen.getByRole('button', { name: /^Verlängert als/ });
});

it('leads to a renewal that was called off, which is taken up again in place of a second one', async () => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  // Ended on 1 December 2019, before its start on 1 January 2020, which it takes over from
  // `ENDED`.
  const calledOff = {
    ...{ ...ENDED, id: 'new', renewed_from_id: 'old', status: 'terminated' },
    ended_at: '2019-12-01T12:00:00Z',
  } as ClientContract;
  stubBridge({ getClientContracts: async () => ok([calledOff, ENDED]) });
  for (const [contract, link] of [
    [ENDED, /^Verlängerung aufgehoben/],
    [calledOff, /^Verlängerung von/],
  ] as const) {
    const { unmount } = render(<ContractHeader contract={contract} />, withCache());
    await screen.findByRole('button', { name: link });
    expect(screen.queryByRole('button', { name: 'Verlängern' })).toBeNull();
    // Otherwise the header of the first round would still be in the document during the second.
    unmount();
  }
});
