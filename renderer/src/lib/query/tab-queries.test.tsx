import { render } from '@testing-library/react';
import { expect, it } from 'vitest';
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
  rerender(tabs('c'));

  const cached = client
    .getQueryCache()
    .getAll()
    .map(({ queryKey }) => queryKey[0]);
  expect(cached).toEqual(['shared', 'kept a', 'b', 'kept b', 'c', 'kept c']);
});
