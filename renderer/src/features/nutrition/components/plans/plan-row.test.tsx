/*
 * Renders an upcoming plan's row against stubbed data and checks its notice: whether the plan
 * waits for its first day, and which plan the client follows until then. Each case varies the
 * waiting mark and whether the earlier plan is active.
 */
import { withWaiting } from '@shared/nutrition/waiting-plan';
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toPlanDetail } from '../../lib/nutrition-records';
import { PlanRow } from './plan-row';

signedIn();

/**
 * The space at the end joins this sentence to the next, as both stand in one paragraph.
 */
const WAITS = 'The client’s app gets the plan once you open this application on that day. ';

it.each([
  [true, true, `${WAITS}Today, “Base” applies.`],
  [true, false, `${WAITS}Today, the client has no plan.`],
  // Another program has switched it on ahead of time.
  [false, true, 'Today, “Base” applies.'],
])(
  'says what the client follows until a plan begins (it waits: %s; another is on: %s)',
  async (waits, is_active, text) => {
    // The expected texts are the English ones.
    await showLanguage('en');
    const data = withWaiting({}, waits);
    const row = {
      id: 'next',
      name: 'Deficit',
      start_date: '2099-01-01',
      data,
      client_contract_id: 'next',
    };
    const base = {
      id: 'base',
      name: 'Base',
      start_date: '2020-01-01',
      is_active,
      // Of the contract that runs until the plan's own begins.
      client_contract_id: 'present',
    };
    // The two contracts adjoin without overlapping: one ends on 2098-12-31, the other begins the
    // day after, with the plan.
    const contracts = [
      { id: 'present', status: 'active', start_date: '2020-01-01', end_date: '2098-12-31' },
      { id: 'next', status: 'active', start_date: '2099-01-01' },
    ];
    stubBridge({ getClientContracts: async () => ok(contracts) });
    const getPageAdvanced = async () => ok({ items: [base], total: 1 });
    vi.stubGlobal('api', { entity: () => ({ get: async () => ok(null), getPageAdvanced }) });
    const state = {
      status: 'upcoming',
      isHidden: false,
      isOpen: false,
      onToggle: vi.fn(),
    } as const;
    // The plan counts as active in every case, so only the waiting mark decides about the first
    // sentence.
    const plan = { ...toPlanDetail(row), active: true };
    render(<PlanRow plan={plan} state={state} clientId="kim" contractId="c" />, withCache());
    // A string has to match the element's whole text, so the last case also proves that the
    // waiting sentence is absent.
    expect(await screen.findByText(text)).toBeVisible();
  },
);
