/*
 * Checks that a failed read of the notes leads to an offer to try again, not to an empty state
 * that would pass for "no notes".
 */
import { render, screen } from '@testing-library/react';
import { beforeAll, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { stubBridge } from '@/test/page-bridge';
import { sampleAnalytics } from '@/test/sample-analytics';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { CommunicationSection } from './communication-section';

signedIn();
beforeAll(() => showLanguage('en'));

it('does not report a failed read of the notes as none written', async () => {
  stubBridge();
  // The failure is a resolved answer with success false, not a rejected promise, so the test
  // covers errors that the bridge reports as data.
  const failure = async () => ({ success: false, error: 'No', status: 400 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced: failure }) });
  const { communication } = sampleAnalytics();
  render(<CommunicationSection clientId="kim" communication={communication} />, withCache());
  await screen.findByText('Try again');
});
