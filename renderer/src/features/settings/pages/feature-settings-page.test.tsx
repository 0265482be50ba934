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
beforeEach(() => useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' }));

it('shows the choice that the server has stored, although its response was lost', async () => {
  let stored: boolean | null = null;
  stubBridge({
    getCompanySettings: async () => ok({ cycle_tracking_enabled: stored }),
    setCompanyCycleTracking: async () => {
      stored = false;
      return { success: false, error: 'fetch failed' };
    },
  });
  render(<FeatureSettingsPage />, withCache());
  const off = await screen.findByRole('radio', { name: i18n.t('featureSettings.off') });
  await userEvent.click(off);
  await screen.findByText(i18n.t('errors.network'));
  await waitFor(() => expect(off).toBeChecked());
});
