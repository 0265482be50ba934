/*
 * Tests that a query is held back while a table it reads is still missing, and runs once the last
 * such table has arrived. Four observed queries share one mocked read function, and the test
 * shrinks `missingTables` in the sync store step by step, checking after each step which keys have
 * been read.
 */
import { QueryObserver } from '@tanstack/react-query';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useSyncStore } from '@/stores/sync-store';
import { queryKeys } from './keys';
import { createQueryClient } from './query-client';
import { refreshReads } from './refresh-reads';

const { tasks, clientActivity, clients } = queryKeys;

it('reads a list or a figure once all of its tables are there, for which no write waits', async () => {
  useSyncStore.setState({ missingTables: ['tasks', 'client_notes'] });
  onTestFinished(() => useSyncStore.setState({ missingTables: [] }));
  const cache = createQueryClient();
  // Each read returns its own key, so the recorded calls tell which queries ran and in what order.
  const read = vi.fn(async ({ queryKey }: { queryKey: readonly unknown[] }) => queryKey);
  const board = tasks.listModel({}, {});
  const feed = clientActivity.feed('a', 'c', [], {});
  const notes = clients.notes('a');
  const goals = clients.goals('a');
  for (const queryKey of [board, feed, notes, goals])
    onTestFinished(new QueryObserver(cache, { queryKey, queryFn: read }).subscribe(() => {}));
  const whatWasRead = () => read.mock.calls.map(([{ queryKey }]) => queryKey);

  // This must resolve although `board` is still held: it stays pending and fetching below, and no
  // table arrives until after this await.
  await refreshReads(cache, [tasks.all(), clientActivity.all()]);
  expect(whatWasRead()).toEqual([goals]);
  expect(cache.getQueryState(board)).toMatchObject({ status: 'pending', fetchStatus: 'fetching' });

  // `feed` stays unread here, so it also depends on `client_notes`.
  useSyncStore.setState({ missingTables: ['client_notes'] });
  await vi.waitFor(() => expect(cache.getQueryData(board)).toBe(board));
  expect(whatWasRead()).toEqual([goals, board]);

  useSyncStore.setState({ missingTables: [] });
  await vi.waitFor(() => expect(cache.isFetching()).toBe(0));
  expect(whatWasRead()).toEqual([goals, board, feed, notes]);
});
