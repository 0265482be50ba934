/*
 * Checks two notices of a client's plan row: the days on which the plan replaces all others, and
 * the supplements whose end stays put when the plan's start is moved. Both tests stub the `api`
 * global by entity name, so the row's own hooks do the reading, and give the row a plan that
 * begins in 2099 and thus counts as upcoming.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { datedPlan } from '@/features/plans/lib/plan-list';
import { showLanguage } from '@/i18n';
import { ok, stubBridge, stubWrites } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toPlanListItem } from '../lib/supplement-records';
import { SupplementPlanRow } from './supplement-plan-row';

signedIn();

/**
 * Vitest moves `vi.mock` above the other statements, so the mock its factory returns has to be
 * created by `vi.hoisted` to exist by then.
 */
const toast = vi.hoisted(() => ({ warning: vi.fn(), error: vi.fn() }));
vi.mock('sonner', () => ({ toast }));

it('says on which days a plan takes the place of all others', async () => {
  await showLanguage('en');
  const row = { id: 'plan', status: 'active', start_date: '2099-01-01' } as const;
  const payload = { supplement_plan_id: 'plan' };
  // An override in the mode "replace" whose payload names this plan; its date is the Monday the
  // notice must show.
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
  await screen.findByText(/doses: Mon, Jan 5/);
});

// Moving the start to 2099-01-08 gives no warning. Moving it back to 2020-01-08 names only
// Loading, whose rule still ends on 7 January 2099: Over had already ended the day before the new
// start, and Iron has no end.
it.each([
  ['2099-01-08', undefined],
  ['2020-01-08', 'Still ends on the same day: Loading'],
])('says what ends as before though its plan begins on %s', async (day, notice) => {
  await showLanguage('en');
  const row = { id: 'plan', status: 'active', start_date: '2099-01-01' } as const;
  const items = [
    { id: 'a', name: 'Loading', rrule_string: 'FREQ=DAILY;UNTIL=20990107T235959Z' },
    { id: 'b', name: 'Over', rrule_string: 'FREQ=DAILY;UNTIL=20200107T235959Z' },
    { id: 'c', name: 'Iron', rrule_string: 'FREQ=DAILY' },
  ];
  stubWrites();
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      get: async () => ok(name === 'supplementPlans' ? row : null),
      getPageAdvanced: async () =>
        ok(name === 'supplementPlanItems' ? { items, total: 3 } : { items: [], total: 0 }),
    }),
  });
  const state = { status: 'upcoming', isHidden: false, isOpen: false, onToggle: vi.fn() } as const;
  const plan = datedPlan(toPlanListItem(row), 'UTC');
  render(
    <SupplementPlanRow plan={plan} state={state} clientId="kim" contractId="c" />,
    withCache(),
  );
  await screen.findByText('3 supplements');
  fireEvent.click(screen.getByRole('button', { name: /^Start/ }));
  const input = screen.getByLabelText('Start');
  fireEvent.change(input, { target: { value: day } });
  // Leaving the field is what saves the typed date. The test then waits until the field has
  // closed, and only after that looks at the toast.
  await act(async () => fireEvent.blur(input));
  await vi.waitFor(() => expect(screen.queryByLabelText('Start')).toBeNull());
  expect(toast.warning.mock.lastCall?.[0]).toEqual(notice);
});
