/*
 * Tests what the overview tab says and writes when a contract's status, renewal or dates are at
 * stake. Most cases go through one helper that stubs the bridge and the server API, renders the
 * tab and hands back the mocked `update`. They then compare the warning on screen with the calls
 * that `update` has received, so that nothing is written before the user has confirmed it.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import type { ClientContract } from '@/lib/contract-name';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ContractOverviewTab } from './contract-overview-tab';

signedIn();
// The labels below are matched in English, so the language has to be set before the first render.
beforeAll(() => showLanguage('en'));

/**
 * The base that most cases vary by spreading. Its end lies in 2099, so it still counts as running
 * on whatever day the tests are run.
 */
const YEAR: ClientContract = {
  ...{ id: 'it', client_id: 'kim', status: 'active' },
  ...{ start_date: '2026-01-01', end_date: '2099-12-31', auto_renew: true },
};

/**
 * `contracts` is what the bridge returns for the client and defaults to the contract alone. A case
 * about renewals must pass both contracts, or the tab can't know of the other one.
 */
function show(contract: ClientContract, contracts = [contract]) {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  // Succeeds without doing anything: the contract on screen stays as it was passed in, and a case
  // can judge only the calls.
  const update = vi.fn(async (_id: string, _changes: object) => ok(null));
  stubBridge({ getClientContracts: async () => ok(contracts) });
  vi.stubGlobal('api', { entity: () => ({ update }) });
  render(<ContractOverviewTab contract={contract} onEdited={() => {}} />, withCache());
  return update;
}

it('says that a contract renews itself, and lets that be called off', async () => {
  const update = show(YEAR);
  const renewal = screen.getByRole('switch', { name: 'Automatic renewal', checked: true });
  await userEvent.click(renewal);
  await waitFor(() => expect(update).toHaveBeenCalledWith('it', { auto_renew: false }));
});

it.each([
  ['Archived', 'Archive'],
  ['Terminated', 'End contract'],
  ['Inactive', 'End contract'],
])('says that the plans go on before a contract is %s', async (status, confirm) => {
  // Picking a status opens a warning and sends nothing yet; the write comes with the second click.
  // The option's label in lower case is the stored status, as `Terminated` becomes `terminated`.
  const update = show(YEAR);
  await userEvent.click(screen.getByRole('combobox', { name: 'Status' }));
  await userEvent.click(screen.getByRole('option', { name: status }));
  screen.getByText(/ends today.*The plans go on in the client’s app/);
  expect(update).not.toHaveBeenCalled();
  await userEvent.click(screen.getByRole('button', { name: confirm }));
  const changes = { status: status.toLowerCase() };
  await waitFor(() => expect(update).toHaveBeenCalledWith('it', changes));
});

it('ends the renewal that was to follow a contract with it, and says so', async () => {
  const renewed_at = '2026-06-01T10:00:00Z';
  // Already renewed but not yet followed: the old contract runs to 2099-12-31 and the renewal
  // begins the day after. Ending the old one must therefore take the renewal with it.
  const old: ClientContract = { ...YEAR, status: 'archived', ended_at: renewed_at };
  const renewal: ClientContract = {
    ...{ ...YEAR, id: 'next', renewed_from_id: 'it', renewed_at },
    ...{ start_date: '2100-01-01', end_date: null },
  };
  const update = show(old, [old, renewal]);
  await userEvent.click(await screen.findByRole('combobox', { name: 'Status' }));
  await userEvent.click(screen.getByRole('option', { name: 'Terminated' }));
  screen.getByText(/The renewal from 01\.01\.2100 does not begin either/);
  await userEvent.click(screen.getByRole('button', { name: 'End contract' }));
  // The renewal first, since calling it off reopens what it renews.
  const ended = ['next', 'it'].map((id) => [id, { status: 'terminated' }]);
  // Compares the whole list of calls, which pins their order and number. `toHaveBeenCalledWith`
  // would pass in either order.
  await waitFor(() => expect(update.mock.calls).toEqual(ended));
});

it('offers nobody to run a contract again beside the renewal that has taken over from it', async () => {
  // Unlike the case above, the renewal began on 2026-02-01, the day the old contract ended, so it
  // has already taken over.
  const old: ClientContract = { ...YEAR, status: 'archived', ended_at: '2026-02-01T12:00:00Z' };
  const renewal: ClientContract = {
    ...YEAR,
    id: 'next',
    renewed_from_id: 'it',
    start_date: '2026-02-01',
  };
  show(old, [old, renewal]);
  await userEvent.click(await screen.findByRole('combobox', { name: 'Status' }));
  // Waits because the renewal is known only once the contracts have loaded. The check for
  // `Terminated` shows that the list of options is open and not merely empty.
  await waitFor(() => expect(screen.queryByRole('option', { name: 'Active' })).toBeNull());
  screen.getByRole('option', { name: 'Terminated' });
  expect(screen.queryByText(/^Active again/)).toBeNull();
});

it('says before a prepared contract is made active that its past days will count', () => {
  // The start in January 2026 is what makes for past days; the pending status makes the hint about
  // them apply.
  show({ ...YEAR, status: 'pending' });
  expect(screen.getByLabelText('Start')).toHaveAccessibleDescription(/^Past days count/);
});

it('asks nothing before an ended contract gets another word for it', async () => {
  // This contract is over, so going from `terminated` to `inactive` ends nothing. One click on the
  // option must be enough to send the change.
  const update = show({ ...YEAR, status: 'terminated', ended_at: '2026-03-05T12:00:00Z' });
  await userEvent.click(screen.getByRole('combobox', { name: 'Status' }));
  await userEvent.click(screen.getByRole('option', { name: 'Inactive' }));
  await waitFor(() => expect(update).toHaveBeenCalledWith('it', { status: 'inactive' }));
});

// Each row gives the fields that end the contract, the beginning of the expected hint and the
// number of switches. A terminated contract names its last day, taken from `ended_at`, and has no
// renewal switch. One whose `end_date` has passed while its status is still active keeps the
// switch.
it.each([
  [{ status: 'terminated', ended_at: '2026-03-05T12:00:00Z' }, 'Last day: 05.03.2026 · Active', 0],
  [{ end_date: '2026-02-01' }, 'Active', 1],
] as const)(
  'says beside the end of a contract with %j what a later one means',
  (ended, begin, switches) => {
    show({ ...YEAR, ...ended });
    // `begin` runs straight into the sentence: the second row yields “Active again, it also
    // covers…”.
    expect(screen.getByLabelText('End')).toHaveAccessibleDescription(
      `${begin} again, it also covers the days since it ended. “Renew” leaves them out if the new contract begins today.`,
    );
    expect(screen.queryAllByRole('switch')).toHaveLength(switches);
  },
);

it('names the trainers to whom the client goes back on the first day of a renewal', async () => {
  // Starts within the term of `YEAR`, which is still the contract on show, so the change of
  // trainers lies ahead.
  const renewal = { ...YEAR, id: 'next', renewed_from_id: 'it', start_date: '2099-01-01' };
  stubBridge({ getClientContracts: async () => ok([YEAR, renewal]) });
  useLookupStore.getState().updateProfile({ id: 'miriam', first_name: 'Miriam' });
  // Answers by the value of the first filter: `miriam` for the renewal, `emre` for anything else.
  // Finding Miriam in the text proves that the tab asked for the renewal's trainers and not for
  // those of the current contract.
  const getPageAdvanced = async ({ filters }: { filters: readonly { value: string }[] }) => {
    const trainer_id = filters[0]?.value === 'next' ? 'miriam' : 'emre';
    return ok({ items: [{ id: trainer_id, trainer_id }], total: 1 });
  };
  // Stubbed here instead of through `show`, whose API offers `update` but no `getPageAdvanced`.
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<ContractOverviewTab contract={YEAR} onEdited={() => {}} />, withCache());
  await screen.findByText('Trainers under the renewal, from 01.01.2099: Miriam');
});
