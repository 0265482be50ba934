/*
 * Checks that a text field keeps its input when the portfolio arrives and the pending page gives
 * way to the finished one. The stubbed bridge lets the test report progress and finish the
 * computation when it chooses.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { PortfolioPage } from './portfolio-page';

signedIn();

it('keeps what is typed into a page whose figures are still being computed', async () => {
  let report: (progress: object) => void = () => {};
  let finish: (reply: object) => void = () => {};
  stubBridge({
    computePortfolioMetrics: () =>
      new Promise((resolve) => {
        finish = resolve;
      }),
    getKnownPortfolio: async () => ({ success: true, data: null }),
    onAnalyticsProgress(listener: typeof report) {
      report = listener;
      return () => {};
    },
  });
  // The same element serves as pending and as finished content, so its value survives only if
  // React keeps the field mounted.
  const content = <input aria-label="Search" />;
  render(
    <PortfolioPage title="Company" pending={content}>
      {() => content}
    </PortfolioPage>,
    withCache(),
  );
  const { userId: trainerId, companyId } = ACCOUNT;
  // Progress has to come first, as it brings up the pending content with the field.
  act(() => report({ trainerId, companyId, percent: 10, stage: 'clients' }));
  fireEvent.change(screen.getByLabelText('Search'), { target: { value: 'Kim' } });

  const lastUpdated = '2026-12-27T12:00:00Z';
  await act(async () => finish({ success: true, data: { lastUpdated } }));
  // The formatted date proves that the figures have arrived before the field is checked.
  await screen.findByText(/27\.12\.2026/);
  expect(screen.getByLabelText<HTMLInputElement>('Search').value).toBe('Kim');
});
