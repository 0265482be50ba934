import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toPlanDetail } from '../../lib/nutrition-records';
import { PlanRow } from './plan-row';

signedIn();

it.each([
  [true, 'Today, “Base” applies.'],
  [false, 'Today, the client has no plan.'],
])(
  'says what the client follows while a plan waits (another one is on: %s)',
  async (is_active, text) => {
    await showLanguage('en');
    const row = { id: 'next', name: 'Deficit', start_date: '2099-01-01' };
    const base = { id: 'base', name: 'Base', start_date: '2020-01-01', is_active };
    stubBridge();
    const getPageAdvanced = async () => ok({ items: [base], total: 1 });
    vi.stubGlobal('api', { entity: () => ({ get: async () => ok(null), getPageAdvanced }) });
    const state = {
      status: 'upcoming',
      isHidden: false,
      isOpen: false,
      onToggle: vi.fn(),
    } as const;
    const plan = { ...toPlanDetail(row), active: true };
    render(<PlanRow plan={plan} state={state} clientId="kim" contractId="c" />, withCache());
    expect(await screen.findByText(text, { exact: false })).toBeVisible();
  },
);
