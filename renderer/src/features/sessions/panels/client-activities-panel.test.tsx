/*
 * Checks the activities panel in two cases where it could mislead: a read that failed, and
 * recordings that are there although consent is reported as withheld.
 */
import { render, screen } from '@testing-library/react';
import { beforeAll, expect, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientActivitiesPanel } from './client-activities-panel';

signedIn();
beforeAll(() => showLanguage('en'));

it("does not report a failed read of the client's contracts as nothing planned", async () => {
  // An unsuccessful answer must lead to the offer to try again, not to the empty state.
  stubBridge({ getClientContracts: async () => ({ success: false, error: 'No', status: 400 }) });
  render(<ClientActivitiesPanel clientId="kim" />, withCache());
  await screen.findByText('Try again');
});

it('does not deny the sharing of recordings that it shows', async () => {
  const recording = { recordingId: 'r', title: 'Long run', activityType: 'running' };
  const figures = { startedAt: null, durationSeconds: 2400, distanceMetres: 6000 };
  // The consent contradicts the recording on purpose: what has arrived counts for more than the
  // reported state.
  stubBridge({
    getClientContracts: async () => ({ success: true, data: [{ id: 'c', status: 'active' }] }),
    clientActivityPlanned: async () => ({
      success: true,
      data: {
        entries: [],
        unmatchedRecordings: [
          { ...recording, ...figures, sourceType: 'health_connect', linkedToSession: false },
        ],
        consent: 'withheld',
      },
    }),
  });
  render(<ClientActivitiesPanel clientId="kim" />, withCache());
  // Waits for the recording first, since the check for a missing text would also pass while the
  // panel is still loading.
  await screen.findByText('Long run');
  expect(screen.queryByText(/share recordings/)).toBeNull();
});
