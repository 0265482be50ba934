/*
 * Changes a plan's start or end through the row's own date fields and checks the last warning that
 * follows. The plan runs from 1 to 28 January 2099 and has one workout with three fixed dates and
 * one replaced day.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { toWorkoutPlanView } from '@/features/plans/hooks/use-client-workout-plans';
import { datedPlan } from '@/features/plans/lib/plan-list';
import { showLanguage } from '@/i18n';
import { ok, stubWrites } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { PlanRow } from './plan-row';

signedIn();
beforeAll(() => showLanguage('en'));

/**
 * vi.mock is moved above the imports, so the object its factory uses has to be hoisted as well.
 */
const toast = vi.hoisted(() => ({ warning: vi.fn(), error: vi.fn() }));
vi.mock('sonner', () => ({ toast }));

// A start on 8 January moves the fixed dates 1, 15 and 25 by seven days to 8 and 22 January and 1
// February, and only the last is past the end. An end on 10 January moves nothing and leaves 15
// and 25 outside.
it.each([
  ['Start', '2099-01-08', 'A workout on a fixed date is outside'],
  ['Start', '2099-01-02', 'did not move along: Mon, Jan 5'],
  ['Start', '2020-01-01', 'Still ends on the same day: Easy week'],
  ['End', '2099-01-10', '2 workouts on fixed dates are outside'],
  ['End', '2099-02-10', undefined],
])('says what a new %s of %s takes from the client', async (field, day, notice) => {
  const [start_date, end_date] = ['2099-01-01T00:00:00Z', '2099-01-28T00:00:00Z'];
  const row = { id: 'plan', name: 'Base', published_at: start_date, start_date, end_date };
  const dates = ['2099-01-01', '2099-01-15', '2099-01-25'];
  const rrule = 'FREQ=DAILY;UNTIL=20990107T235959Z';
  const items = [{ id: 'day', name: 'Easy week', rrule, specific_dates: dates }];
  const payload = { workout_id: 'day', workout_plan_id: 'plan' };
  const exceptions = [{ id: 'x', override_date: '2099-01-05', mode: 'replace', payload }];
  stubWrites();
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      get: async () => ok(name === 'workoutPlans' ? row : null),
      getPageAdvanced: async () =>
        ok(name === 'workouts' ? { items, total: 1 } : { items: exceptions, total: 1 }),
    }),
  });
  const state = { status: 'upcoming', isHidden: false, isOpen: false, onToggle: vi.fn() } as const;
  const plan = datedPlan(toWorkoutPlanView(row), 'UTC');
  render(<PlanRow plan={plan} state={state} clientId="kim" contractId="c" />, withCache());
  // The warnings are worked out from the loaded workouts, so the dates are changed only after
  // these have arrived.
  await screen.findByText('1 workout');
  fireEvent.click(screen.getByRole('button', { name: new RegExp(`^${field}`) }));
  const input = screen.getByLabelText(field);
  fireEvent.change(input, { target: { value: day } });
  await act(async () => fireEvent.blur(input));
  await vi.waitFor(() => expect(screen.queryByLabelText(field)).toBeNull());
  // Only the last toast is compared. Without an expected notice both sides are undefined, which
  // means that no warning was given at all.
  expect(toast.warning.mock.lastCall?.[0]).toEqual(notice && expect.stringContaining(notice));
  // The mock is shared by all cases, and a call left over would be taken for the next one's.
  toast.warning.mockClear();
});
