/*
 * Checks when the strip may say that nothing stands out. New or excused clients must not be blamed
 * for a low score, while a truly low score or an open risk must remove the all-clear.
 */
import { render, screen } from '@testing-library/react';
import { beforeAll, expect, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { sampleAnalytics } from '@/test/sample-analytics';
import { NextActionsStrip } from './next-actions-strip';

beforeAll(() => showLanguage('en'));

// Both cases use a score of 0 with data present, so only the account facts can keep the low
// engagement badge away.
it.each([
  ['in the first days', { isNewAccount: true }],
  ['of whom the score says little', { isNewAccount: false, isExcused: true }],
])('holds no low score against a client %s', (_, facts) => {
  const analytics = sampleAnalytics({
    contract: { status: 'active' },
    engagement: { score: 0, hasData: true, ...facts },
  });
  render(<NextActionsStrip analytics={analytics} />);
  screen.getByText('Nothing stands out');
});

it('gives no all-clear about a client at risk, or whom an alert names', () => {
  const contract = { status: 'active' } as const;
  const { rerender } = render(
    <NextActionsStrip analytics={sampleAnalytics({ contract, engagement: { score: 0 } })} />,
  );
  screen.getByText('Nothing stands out');
  // A score of 24 with data, on an account that isn't new, is low enough to bring up the badge.
  const engagement = { score: 24, hasData: true, isNewAccount: false };
  rerender(<NextActionsStrip analytics={sampleAnalytics({ contract, engagement })} />);
  screen.getByText('Low engagement');
  expect(screen.queryByText('Nothing stands out')).toBeNull();
  // A logging gap of 5 against a threshold of 4. This render passes no engagement of its own, so
  // the risk alone has to remove the all-clear.
  const gap = {
    ...({ type: 'logging_gap', severity: 'medium', value: 5, threshold: 4 } as const),
    ...{ title: '', description: '', indicators: [], affectedMetrics: [], detectedDate: '' },
  };
  rerender(<NextActionsStrip analytics={sampleAnalytics({ contract, risks: [gap] })} />);
  expect(screen.queryByText('Nothing stands out')).toBeNull();
});
