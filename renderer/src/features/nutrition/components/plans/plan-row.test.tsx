import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { datedPlan } from '@/features/plans/lib/plan-list';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toPlanDetail } from '../../lib/nutrition-records';
import { PlanRow } from './plan-row';

signedIn();

it('goes back to the plan of a former contract, which the present one’s would outlast', async () => {
  await showLanguage('en');
  const row = (id: string, client_contract_id: string, start_date: string) => ({
    ...{ id, client_contract_id, start_date, is_active: true, name: id },
  });
  const former = row('former', 'first', '2026-01-01');
  const items = [former, row('present', 'renewed', '2026-04-01')];
  const update = vi.fn(async (_id: string, _updates: object) => ok(former));
  const getPageAdvanced = async () => ok({ items, total: items.length });
  stubBridge({ getClientContracts: async () => ok([{ id: 'first' }, { id: 'renewed' }]) });
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(null), getPageAdvanced, update }) });
  const state = { status: 'inactive', isHidden: false, isOpen: false, onToggle: vi.fn() } as const;
  const plan = datedPlan({ ...toPlanDetail(former), active: false }, 'UTC');
  render(<PlanRow plan={plan} state={state} clientId="kim" contractId="renewed" />, withCache());
  await vi.waitFor(() => {
    fireEvent.click(screen.getByRole('button', { name: 'Activate' }));
    expect(update.mock.calls.slice(-2)).toEqual([
      ['present', { is_active: false }],
      ['former', { is_active: true }],
    ]);
  });
});
