/*
 * Checks what happens to a plan of a client's first contract under the renewed one: it can be
 * activated again, and it is switched off when a new plan replaces it. `given` stubs the stored
 * plans and returns the `update` spy. The tests assert the calls to that spy, including their
 * order.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { datedPlan } from '@/features/plans/lib/plan-list';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toPlanDetail } from '../../lib/nutrition-records';
import { AssignPlanForm } from './assign-plan-form';
import { PlanRow } from './plan-row';

signedIn();
beforeEach(() => showLanguage('en'));

/**
 * Each plan starts out as active, and its id is its name too, so that texts on screen can be
 * matched by id.
 */
const planOf = (id: string, client_contract_id: string, start_date: string) => ({
  ...{ id, client_contract_id, start_date, is_active: true, name: id },
});
const FORMER = planOf('former', 'first', '2026-01-01');

/**
 * Must run before the render. `update` only records its calls: the listed items stay as they are,
 * whatever has been switched.
 */
function given(...items: object[]) {
  const update = vi.fn(async (_id: string, _updates: object) => ok({}));
  const getPageAdvanced = async () => ok({ items, total: items.length });
  const create = async () => ok({ id: 'new' });
  stubBridge({ getClientContracts: async () => ok([{ id: 'first' }, { id: 'renewed' }]) });
  vi.stubGlobal('api', {
    entity: () => ({ get: async () => ok(null), getPageAdvanced, update, create }),
  });
  return update;
}

it('goes back to the plan of a former contract', async () => {
  const update = given(FORMER, planOf('present', 'renewed', '2026-04-01'));
  const state = { status: 'inactive', isHidden: false, isOpen: false, onToggle: vi.fn() } as const;
  // The stored record says active, so the flag is overridden to get a row that offers "Activate".
  const plan = datedPlan({ ...toPlanDetail(FORMER), active: false }, 'UTC');
  render(<PlanRow plan={plan} state={state} clientId="kim" contractId="renewed" />, withCache());
  // The click is repeated until the calls fit, since an early one can come before the plans are
  // read. Repeats may add calls, so only the last two count: first the present plan goes off, then
  // the former goes on.
  await vi.waitFor(() => {
    fireEvent.click(screen.getByRole('button', { name: 'Activate' }));
    expect(update.mock.calls.slice(-2)).toEqual([
      ['present', { is_active: false }],
      ['former', { is_active: true }],
    ]);
  });
});

it('leaves the plan of a former contract inactive once another replaces it, as it says', async () => {
  const update = given(FORMER);
  const onAssigned = vi.fn();
  render(
    <AssignPlanForm
      isReady
      clientId="kim"
      contractId="renewed"
      initialStartDate=""
      onClose={vi.fn()}
      onAssigned={onAssigned}
    />,
    withCache(),
  );
  fireEvent.click(screen.getByRole('tab', { name: 'New' }));
  // The notice shows that the plan to be replaced has been read; a click before that could miss
  // it.
  await screen.findByText(/it replaces “former”/);
  fireEvent.click(screen.getByRole('button', { name: 'Create plan' }));
  await vi.waitFor(() => expect(onAssigned).toHaveBeenCalled());
  // The whole list is compared: one update, and no call that switches the former plan on again.
  expect(update.mock.calls).toEqual([['former', { is_active: false }]]);
});
