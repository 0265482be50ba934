/*
 * Checks that a weekly plan's preview starts from the target of the right weekday.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toPlanDetail } from '../../lib/nutrition-records';
import { PlanActivitySettings } from './plan-activity-settings';

signedIn();

it("adds the example's activity to the target of the client's today", async () => {
  // This date is a Saturday, so the sixth entry, 6000, is the base. The example's credit at 50
  // percent adds 200.
  vi.setSystemTime('2026-03-14T12:00:00Z');
  stubBridge();
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(null) }) });
  const days = [1000, 2000, 3000, 4000, 5000, 6000, 7000].map((calories) => ({ calories }));
  const row = {
    id: 'plan',
    data: { type: 'weekly-pattern', days },
    activity_allowance_mode: 'add_active',
    activity_allowance_percent: 50,
  };
  render(<PlanActivitySettings plan={toPlanDetail(row)} userId="kim" />, withCache());
  // The dot in the pattern accepts whichever thousands separator the language uses.
  expect(screen.getByText(/= 6.200 kcal/)).toBeVisible();
});
