/*
 * Checks one cell of the comparison table, the last recorded workout, for a client whose data
 * cannot answer the question.
 */
import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useSyncStore } from '@/stores/sync-store';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { CompareTab } from './compare-tab';

it('claims nothing about weeks in which nobody could look for a workout', () => {
  stubBridge();
  // Puts the last fetch of the records 20 days back; 86,400,000 milliseconds make a day.
  const recordsFetchedAt = new Date(Date.now() - 20 * 86_400_000).toISOString();
  useSyncStore.getState().setSyncState({ recordsFetchedAt });
  // With `lastActive` null the row has no date of its own, so the cell falls back to what
  // `useLastActive` says.
  const client = { id: 'c', name: 'Kim', lastActive: null, daysSinceActive: null };
  const clients = [{ ...client, metrics: {}, quickStats: {} }];
  const portfolio = { clientSegments: { bands: [{ clients }] } } as unknown as PortfolioMetrics;
  render(
    <CompareTab portfolio={portfolio} comparedIds={['c']} onCompare={() => {}} />,
    withCache(),
  );
  // The row header is a `th` and only one client is compared, so the last child is Kim's cell.
  const row = screen.getByRole('row', { name: /^Letztes eingetragenes Training/ });
  expect(row.lastElementChild?.textContent).toBe('—');
});
