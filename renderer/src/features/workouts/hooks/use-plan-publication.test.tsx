/*
 * Checks that the second press of a double click doesn't undo the first, using the real
 * publication hook against a stubbed bridge. The plan row lives in a variable that the stub reads
 * and writes, and the component is rendered again with it, as a live query would do.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { toWorkoutPlanView } from '@/features/plans/hooks/use-client-workout-plans';
import { refuseStrayPresses } from '@/lib/input/double-click';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { usePlanPublication } from './use-plan-publication';

signedIn();
refuseStrayPresses();

function Toggle({ plan }: { plan: TableRow<'workout_plans'> }) {
  const publication = usePlanPublication(toWorkoutPlanView(plan), 'kim');
  return (
    <button type="button" disabled={publication.isRunning} onClick={publication.toggle}>
      {plan.published_at ? 'hide' : 'show'}
    </button>
  );
}

it('shows a plan to its client with a double click, instead of hiding it again', async () => {
  // The company must be that of the signed-in account, or the hook refuses the row as unavailable.
  let row: TableRow<'workout_plans'> = { id: 'plan', company_id: ACCOUNT.companyId };
  stubBridge();
  vi.stubGlobal('api', {
    entity: () => ({
      get: async () => ok(row),
      async update(_id: string, updates: object) {
        row = { ...row, ...updates };
        return ok(row);
      },
    }),
  });
  const { rerender } = render(<Toggle plan={row} />, withCache());
  // The browser counts successive clicks in detail: 1 for the first, 2 for the second of a double
  // click.
  const press = (detail: number) => {
    fireEvent.mouseDown(screen.getByRole('button'), { detail });
    fireEvent.click(screen.getByRole('button'), { detail });
  };
  press(1);
  await waitFor(() => expect(row.published_at).toBeTruthy());
  rerender(<Toggle plan={row} />);
  await waitFor(() => expect(screen.getByRole('button')).toBeEnabled());
  // The button is enabled and says 'hide' by now, so an accepted press would set published_at back
  // to null.
  press(2);
  // Gives a wrongly accepted press time to reach the stub before the row is checked.
  await act(() => new Promise((resolve) => setTimeout(resolve)));
  expect(row.published_at).toBeTruthy();
});
