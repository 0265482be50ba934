/*
 * Renders the two activity cards against a stubbed bridge and checks the text that a user would
 * read. Each test stubs only the one call that its card makes, and waits for the first text
 * because the report arrives asynchronously.
 */
import type { FeatureArea, TrainerTimeReport } from '@shared/analytics/trainer-reports';
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { ActionsPerClientWidget, TimeAllocationWidget } from './trainer-activity-widgets';

/**
 * Gives both periods the same minutes, so these tests can't tell which of them a figure came from.
 */
const spent = (totalMinutes: number) => ({ totalMinutes, totalMinutes30d: totalMinutes });
const areaOf = (area: FeatureArea, minutes: number, percentOfTotal: number) => ({
  ...spent(minutes),
  area,
  label: area,
  percentOfTotal,
});

it('shares out the time that was spent, not its rounded minutes', async () => {
  // The areas add up to 6 minutes against a total of 5. Shares worked out from those minutes would
  // be 83% and 17%; the expected 88% and 12% can only come from `percentOfTotal`.
  const report: TrainerTimeReport = {
    ...spent(5),
    trainerId: 'trainer',
    lastUpdated: '2026-04-01T06:30:00Z',
    byArea: [areaOf('progress_review', 5, 88.4), areaOf('admin', 1, 11.6)],
    perClient: [],
    sessionDeliveryMinutes: 0,
    communicationMinutes: 0,
    trackedMinutes: 5,
  };
  stubBridge({ computeTrainerTime: async () => ok(report) });
  render(<TimeAllocationWidget trainerId="trainer" companyId="company" />, withCache());
  await screen.findByText('5m (88%)');
  expect(screen.getByText('1m (12%)')).toBeTruthy();
});

it('names whoever has only an address', async () => {
  const client = { clientId: 'anna', clientName: '', totalActions: 1, totalActions30d: 1 };
  const perClient = [{ ...client, daysSinceLastAction: 2 }];
  // The profile has an address but no name, and the report's `clientName` is empty as well.
  useLookupStore.getState().updateProfile({ id: 'anna', email: 'anna@example.com' });
  stubBridge({
    computeTrainerActions: async () =>
      ok({ totalActions30d: 1, byType: [], perClient, neglectedClients: [] }),
  });
  render(<ActionsPerClientWidget trainerId="trainer" companyId="company" />, withCache());
  await screen.findByText('anna');
});
