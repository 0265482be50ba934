/*
 * Checks two rules of the assign form: Enter creates a blank plan only once it has a name, and a
 * notice tells from which day on another plan is replaced. The bridge and the entity API are
 * stubs, so the tests look at the create calls and at the text on screen.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { AssignPlanForm } from './assign-plan-form';

signedIn();

it('takes Enter for a blank plan once it has a name: it would end the plan that the client follows', async () => {
  stubBridge();
  const create = vi.fn(async () => ok({ id: 'new' }));
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  // The same stub answers for each entity, so `create` would record a record of another kind too.
  vi.stubGlobal('api', { entity: () => ({ create, getPageAdvanced, get: async () => ok(null) }) });
  const ends = { onClose: vi.fn(), onAssigned: vi.fn() };
  const client = { clientId: 'anna', contractId: 'k', initialStartDate: '', isReady: true };
  render(<AssignPlanForm {...client} {...ends} />, withCache());
  await userEvent.click(screen.getByRole('tab', { name: i18n.t('assignmentDialog.create') }));
  const name = screen.getByLabelText(i18n.t('clients.planList.planName'));
  // This Enter comes while the name is empty and must do nothing.
  await userEvent.type(screen.getByLabelText(i18n.t('common.start')), '{Enter}');
  // The first Enter still meets an empty name, the second a named plan. Of the three presses in
  // all, only the last may create.
  await userEvent.type(name, '{Enter}Deficit{Enter}');
  await vi.waitFor(() => expect(ends.onAssigned).toHaveBeenCalled());
  // The lengths of the arrays must match too, so a second create would fail here.
  expect(create.mock.calls).toMatchObject([[{ name: 'Deficit' }]]);
});

// In the first case the notice names the start as entered, 15.02.2026, although that day is over.
// In the second, contract `k` ends on 2098-12-31, one day before the new start, and its plan must
// be named all the same.
it.each([
  ['that day has passed', '2026-02-15', 'k', '15.02.2026'],
  ['the contract of the other has ended by then', '2099-01-01', 'next', '01.01.2099'],
])('says from which day on a plan takes the place of another, also when %s', async (...example) => {
  // The first entry only completes the test's title.
  const [, initialStartDate, contractId, date] = example;
  const contracts = [
    { id: 'k', status: 'active', start_date: '2020-01-01', end_date: '2098-12-31' },
    { id: 'next', status: 'active', start_date: '2099-01-01' },
  ];
  stubBridge({ getClientContracts: async () => ok(contracts) });
  const old = { id: 'old', name: 'Base', start_date: '2020-01-01', is_active: true };
  const items = [{ ...old, client_contract_id: 'k' }];
  const getPageAdvanced = async () => ok({ items, total: 1 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced, get: async () => ok(null) }) });
  const ends = { onClose: vi.fn(), onAssigned: vi.fn() };
  const client = { clientId: 'anna', contractId, initialStartDate, isReady: true };
  render(<AssignPlanForm {...client} {...ends} />, withCache());
  await screen.findByText(i18n.t('nutrition.plan.replaces', { date, name: 'Base' }));
});
