/*
 * Types through two queries on fake timers against a stubbed bridge. Searches and clicks land in
 * one array, so the expectation covers their order and, as arrays must match in length, the
 * absence of a duplicate.
 */
import { renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { useSearchReport } from './use-search-report';

it('reports a settled search once, and a search that a quick pick cuts short', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const reports: unknown[] = [];
  const take = async (report: unknown) => {
    reports.push(report);
    return { success: true } as const;
  };
  stubBridge({ reportSearch: take, reportSearchClick: take });
  const { result, rerender } = renderHook((text) => useSearchReport('food', 'picker', text, 2), {
    initialProps: 'oa',
  });
  rerender('oats');
  vi.advanceTimersByTime(1000);
  rerender('40084923');
  // The pick comes before this query's wait ends, so it reports the search itself. The timer then
  // finds the query already reported.
  result.current('b', [{ id: 'a' }, { id: 'b' }]);
  vi.advanceTimersByTime(1000);
  expect(reports).toMatchObject([
    { query: 'oats', trigger: 'typed', resultCount: 2 },
    { query: '40084923', trigger: 'barcode', resultCount: 2 },
    { entityId: 'b', rank: 1 },
  ]);
});
