/*
 * Mounts pages in tabs, closes or changes them, and reads from the cache which queries are left.
 * What survives depends on the observers that a mounted page keeps, even in a hidden tab, and on
 * whether a query names its own gcTime. The keys are listed in the order in which the pages first
 * used them.
 */
import { act, render } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { createQueryClient } from './query-client';
import { TabQueries } from './tab-queries';
import { ViewActivity } from './view-activity';
import { QueryClientProvider, useQuery } from './view-query';

function Page({ name }: { name: string }) {
  useQuery({ queryKey: [name], queryFn: () => name });
  useQuery({ queryKey: ['shared'], queryFn: () => name });
  useQuery({ queryKey: [`kept ${name}`], queryFn: () => name, gcTime: 60_000 });
  return null;
}

it('frees the queries of closed tabs, but for the last one and what a hidden tab shows', () => {
  const client = createQueryClient();
  const tabs = (...names: string[]) => (
    <QueryClientProvider client={client}>
      {names.map((name) => (
        <ViewActivity key={name} active={false}>
          <TabQueries>
            <Page name={name} />
          </TabQueries>
        </ViewActivity>
      ))}
    </QueryClientProvider>
  );
  const { rerender } = render(tabs('a', 'b', 'c'));
  rerender(tabs('b', 'c'));
  // Closing b drops what a had used: 'a' goes, while 'shared' is still observed by c and 'kept a'
  // has its own gcTime. What b used stays until another tab closes.
  rerender(tabs('c'));

  const cached = client
    .getQueryCache()
    .getAll()
    .map(({ queryKey }) => queryKey[0]);
  expect(cached).toEqual(['shared', 'kept a', 'b', 'kept b', 'c', 'kept c']);
});

it('keeps, an hour later, what a hidden tab shows, but not what it showed before', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const client = createQueryClient();
  const tab = (name: string, active = true) => (
    <QueryClientProvider client={client}>
      <ViewActivity active={active}>
        <TabQueries>
          <Page name={name} />
        </TabQueries>
      </ViewActivity>
    </QueryClientProvider>
  );
  const { rerender } = render(tab('a'));
  await act(() => vi.runAllTicks());
  rerender(tab('b'));
  await act(() => vi.runAllTicks());
  rerender(tab('b', false));
  // The page has moved on from a to b, so nothing observes 'a' and 'kept a' any more, and their
  // lifetimes run out within this hour.
  await act(() => vi.advanceTimersByTimeAsync(3_600_000));
  const cached = client.getQueryCache().getAll();
  expect(cached.map(({ queryKey }) => queryKey[0])).toEqual(['shared', 'b', 'kept b']);
});
