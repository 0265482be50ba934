/*
 * Checks the training volume page against a stubbed bridge in English: the start day it requests
 * and shows, and the message it gives when weekly totals are absent.
 */
import { render, screen, waitFor } from '@testing-library/react';
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TrainingVolumePage } from './training-volume-page';

signedIn();
beforeAll(() => showLanguage('en'));

it('counts whole weeks, so that no day of the chosen range is missing', async () => {
  // Registered first, so the real clock returns even if an expectation fails. Only `Date` is
  // faked, which leaves the timers that `waitFor` needs running.
  onTestFinished(() => void vi.useRealTimers());
  // A Wednesday; the 90 days up to it begin on a Friday.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 27, 12) });
  // Never settles: the request and the subtitle are checked while the figures are still pending.
  const portfolioRollup = vi.fn((_request: { readonly since: string }) => new Promise(() => {}));
  stubBridge({ portfolioRollup });
  render(<TrainingVolumePage />, withCache());
  await waitFor(() => expect(portfolioRollup).toHaveBeenCalled());
  // Going back 89 days gives Friday 30 October, whose week begins on Monday the 26th.
  expect(portfolioRollup.mock.lastCall?.[0].since).toBe('2026-10-26');
  screen.getByText(/since 26\.10\.2026/);
});

it('calls nobody untrained whose weekly totals are withheld', async () => {
  const rollup = {
    kind: 'training-volume',
    hasSummaryData: false,
    summary: {},
    trend: [],
    clients: [],
  };
  stubBridge({ portfolioRollup: async () => ok(rollup) });
  render(<TrainingVolumePage />, withCache());
  await screen.findByText('No weekly totals in this period');
  screen.getByText(/if the client shares all their health data/);
});
