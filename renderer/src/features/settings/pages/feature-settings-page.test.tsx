/*
 * Checks that the page judges a failed save by what the server has stored and not by the response
 * alone.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { FeatureSettingsPage } from './feature-settings-page';

signedIn();
// Owner, because managers and trainers may only read this section.
beforeEach(() => useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' }));

// Both cases get the same failed response; they differ only in whether the choice was stored
// before it.
it.each([
  ['reports no failure for a choice that was stored, although the response was lost', true],
  ['says why a choice was not stored', false],
])('%s', async (_, arrives) => {
  // Null means that no choice has been made, so "off" cannot come from the initial state.
  let stored: boolean | null = null;
  stubBridge({
    getCompanySettings: async () => ok({ cycle_tracking_enabled: stored }),
    setCompanyCycleTracking: async () => {
      if (arrives) stored = false;
      return { success: false, error: 'fetch failed' };
    },
  });
  render(<FeatureSettingsPage />, withCache());
  const off = await screen.findByRole('radio', { name: i18n.t('featureSettings.off') });
  await userEvent.click(off);
  if (arrives) await waitFor(() => expect(off).toBeChecked());
  else await screen.findByText(i18n.t('errors.network'));
  // An alert must be present exactly when the choice did not arrive.
  expect(screen.queryByRole('alert') === null).toBe(arrives);
});
