/*
 * Renders the picker over stubbed reads and checks the texts in its workout select. The page
 * bridge answers with one contract, and the `api` stub serves plans and workouts by entity name.
 * Nothing has been chosen (`value` is null), so the workouts can only appear because a single plan
 * counts as the choice.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { WorkoutReplacePicker } from './workout-replace-picker';

signedIn();

it('begins with the only plan, and tells the days that a program repeats in every week apart by their date, in their order', async () => {
  const legs = (date: string) => ({
    ...{ id: date, workout_plan_id: 'plan', name: 'Legs', day_index: 1 },
    specific_dates: [date],
  });
  // Carries a date as well, yet is expected as plain "Arms": a date alone doesn't put it into the
  // label.
  const arms = { ...legs('2031-01-08'), id: 'arms', name: 'Arms', day_index: 2 };
  // Out of order on purpose: the expected list can't come from the order of the rows.
  const rows: Record<string, readonly object[]> = {
    workouts: [legs('2031-01-14'), arms, legs('2031-01-07')],
    workoutPlans: [{ id: 'plan', name: 'Strength' }],
  };
  stubBridge({ getClientContracts: async () => ok([{ id: 'contract' }]) });
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      get: async () => ok({ id: 'contract', client_id: 'client' }),
      getPageAdvanced: async () => {
        const items = rows[name] ?? [];
        return { success: true, data: { items, total: items.length } };
      },
    }),
  });
  render(
    <WorkoutReplacePicker
      clientContractId="contract"
      value={null}
      disabled={false}
      onChange={vi.fn()}
    />,
    withCache(),
  );
  const [, workout] = screen.getAllByRole('combobox');
  // Disabled until the plans have loaded, since the plan id is empty before; an earlier click
  // would open nothing.
  await vi.waitFor(() => expect(workout).toBeEnabled());
  await userEvent.click(workout as HTMLElement);
  const options = await screen.findAllByRole('option');
  expect(options.map(({ textContent }) => textContent)).toEqual([
    'Legs · 07.01.2031',
    'Legs · 14.01.2031',
    'Arms',
  ]);
});
