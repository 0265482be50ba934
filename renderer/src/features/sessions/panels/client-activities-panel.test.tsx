import { render, screen } from '@testing-library/react';
import { beforeAll, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientActivitiesPanel } from './client-activities-panel';

signedIn();
beforeAll(() => showLanguage('en'));

it("does not report a failed read of the client's contracts as nothing planned", async () => {
  stubBridge({ getClientContracts: async () => ({ success: false, error: 'No', status: 400 }) });
  render(<ClientActivitiesPanel clientId="kim" />, withCache());
  await screen.findByText('Try again');
});
