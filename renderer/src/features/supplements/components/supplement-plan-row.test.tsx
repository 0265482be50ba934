import { render, screen } from '@testing-library/react';
import { it, vi } from 'vitest';
import { datedPlan } from '@/features/plans/lib/plan-list';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toPlanListItem } from '../lib/supplement-records';
import { SupplementPlanRow } from './supplement-plan-row';

signedIn();

it('says on which days a plan takes the place of all others', async () => {
  await showLanguage('en');
  const row = { id: 'plan', status: 'active', start_date: '2099-01-01' } as const;
  const payload = { supplement_plan_id: 'plan' };
  const exceptions = [{ id: 'x', override_date: '2099-01-05', mode: 'replace', payload }];
  stubBridge();
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      get: async () => ok(null),
      getPageAdvanced: async () =>
        ok({ items: name === 'dayOverrides' ? exceptions : [], total: 1 }),
    }),
  });
  const state = { status: 'upcoming', isHidden: false, isOpen: false, onToggle: vi.fn() } as const;
  const plan = datedPlan(toPlanListItem(row), 'UTC');
  render(
    <SupplementPlanRow plan={plan} state={state} clientId="kim" contractId="c" />,
    withCache(),
  );
  await screen.findByText(/\(Mon, Jan 5\)/);
});
