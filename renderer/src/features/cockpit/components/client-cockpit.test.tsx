import { render, screen, within } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientCockpit } from './client-cockpit';
import { StatusRail } from './rail/status-rail';

signedIn();
beforeAll(() => showLanguage('en'));

/** Every query but that of the contracts is unserved, and so fails. */
function show(contracts: readonly object[]) {
  stubBridge({ getClientContracts: async () => ({ success: true, data: contracts }) });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  render(<ClientCockpit clientId="c" onOpenPanel={() => {}} />, withCache());
}

it('says so when the client has no contract', async () => {
  show([]);
  await screen.findByText('This client has no contract yet');
});

it('shows failed queries as failures with a retry, never as a rate', async () => {
  show([{ id: 'k', status: 'active', start_date: '2020-01-01' }]);
  for (const name of ['Activity feed', 'Habits', 'Check-ins', 'Supplements']) {
    const region = await screen.findByRole('region', { name });
    await within(region).findByRole('button', { name: 'Try again' });
    expect(region.textContent).not.toMatch(/%|Nothing/);
  }
});

it('reports no failure while a withdrawn consent has emptied the status', () => {
  const nothing = { rail: undefined, comparison: undefined, isLoading: false, error: null };
  render(<StatusRail {...nothing} onRetry={() => {}} onOpenPanel={() => {}} />);
  expect(screen.queryByText('Could not load the status')).toBeNull();
});
