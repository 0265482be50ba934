/*
 * Checks when `refreshReads` fetches a query again, with responses that the tests release by hand.
 * Through `observe`, a test decides whether a read ends before or after the refresh is asked for,
 * and the number of calls of `read` tells whether the query was repeated, left alone or fetched
 * too often.
 */
import { QueryObserver } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { createQueryClient } from './query-client';
import { refreshReads } from './refresh-reads';

/** A query on screen whose responses the test releases. */
function observe(cache: ReturnType<typeof createQueryClient>, queryKey: readonly unknown[]) {
  const answers: ((value: string) => void)[] = [];
  const read = vi.fn(() => new Promise<string>((resolve) => answers.push(resolve)));
  const observer = new QueryObserver(cache, { queryKey, queryFn: read });
  const end = observer.subscribe(() => {});
  // Releases the oldest open read and does nothing if none is open, so a read must have started
  // before it is answered.
  return { read, answer: (value: string) => answers.shift()?.(value), end };
}

it('refetches once, however many keys reach a query, and leaves the others alone', async () => {
  const cache = createQueryClient();
  const notes = observe(cache, ['clients', 'notes', 'a']);
  const other = observe(cache, ['entity', 'tasks']);
  notes.answer('old');
  other.answer('old');
  await vi.waitFor(() => expect(cache.isFetching()).toBe(0));

  // Two of the keys reach `notes` and the third reaches neither query; the two calls expected
  // below are the first load and one refresh.
  const refreshed = refreshReads(cache, [['clients'], ['clients', 'notes', 'a'], ['calendar']]);
  notes.answer('new');
  await refreshed;
  expect(cache.getQueryData(['clients', 'notes', 'a'])).toBe('new');
  expect(notes.read).toHaveBeenCalledTimes(2);
  expect(other.read).toHaveBeenCalledTimes(1);
  notes.end();
  other.end();
});

it('repeats a query that was in flight when the change came, once for all changes', async () => {
  const cache = createQueryClient();
  const slow = observe(cache, ['slow']);
  const refreshes = [1, 2, 3].map(() => refreshReads(cache, [['slow']]));
  // This response belongs to a read begun before the refreshes, so it must not be the final value;
  // one repeat serves all three.
  slow.answer('from before the changes');
  await vi.waitFor(() => expect(slow.read).toHaveBeenCalledTimes(2));
  slow.answer('from after them');
  await Promise.all(refreshes);
  expect(cache.getQueryData(['slow'])).toBe('from after them');
  expect(slow.read).toHaveBeenCalledTimes(2);
  slow.end();
});

it('lets no quick query wait for a slow one to be repeated', async () => {
  const cache = createQueryClient();
  const slow = observe(cache, ['clients', 'figures']);
  const quick = observe(cache, ['clients', 'notes']);
  const refreshed = refreshReads(cache, [['clients']]);
  // `slow` is still on its first read here, yet `quick` must already start its second.
  quick.answer('from before the change');
  await vi.waitFor(() => expect(quick.read).toHaveBeenCalledTimes(2));
  quick.answer('from after it');
  slow.answer('');
  await vi.waitFor(() => expect(slow.read).toHaveBeenCalledTimes(2));
  slow.answer('');
  await refreshed;
  expect(cache.getQueryData(['clients', 'notes'])).toBe('from after it');
  slow.end();
  quick.end();
});
