import { render, screen } from '@testing-library/react';
import { beforeAll, expect, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { sampleAnalytics } from '@/test/sample-analytics';
import { NextActionsStrip } from './next-actions-strip';

beforeAll(() => showLanguage('en'));

it('gives no all-clear about a client whom an alert names', () => {
  const contract = { status: 'active' } as const;
  const { rerender } = render(
    <NextActionsStrip analytics={sampleAnalytics({ contract, engagement: { score: 0 } })} />,
  );
  screen.getByText('Nothing stands out');
  rerender(
    <NextActionsStrip
      analytics={sampleAnalytics({ contract, engagement: { score: 24, hasData: true } })}
    />,
  );
  screen.getByText('Low engagement');
  expect(screen.queryByText('Nothing stands out')).toBeNull();
});
