/*
 * Plays the main process with canned answers and checks what the query cache holds after a read
 * was superseded. Fake timers step through the pauses between attempts. The cases cover retries, a
 * quiet end with the earlier value, a value withdrawn for good and a late answer to a query
 * already replaced.
 */
import { ANALYTICS_READ_SUPERSEDED, type SupersededReason } from '@shared/analytics/analytics-read';
import type { IpcResponse } from '@shared/core/ipc-response';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ipcQueryFn } from '@/hooks/use-ipc-query';
import { createQueryClient } from './query-client';

const KEY = ['analytics', 'client', 'a'];
const superseded = (reason: SupersededReason): IpcResponse<string> => ({
  success: false,
  code: ANALYTICS_READ_SUPERSEDED,
  details: { reason },
});

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

describe('a query that the main process abandons', () => {
  // "inputs" may be retried: the calls come at 0, 100 and 300 ms, and then the pauses are used up.
  // "identity" ends after its first call.
  it.each([
    ['inputs', 3],
    ['identity', 1],
  ] as const)('for "%s" is tried %i times and ends without a failure', async (reason, calls) => {
    const cache = createQueryClient();
    cache.setQueryData(KEY, 'earlier');
    const call = vi.fn(async () => superseded(reason));
    // A stale time of 0 makes the stored value count as old, so that the query really runs.
    const read = cache.fetchQuery({ queryKey: KEY, queryFn: ipcQueryFn(call), staleTime: 0 });
    // Caught before the clock moves, or the rejection would go unhandled while the timers advance.
    const ended = read.catch(() => 'quietly');
    await vi.advanceTimersByTimeAsync(1000);
    await ended;
    expect(call).toHaveBeenCalledTimes(calls);
    expect(cache.getQueryState(KEY)).toMatchObject({
      data: 'earlier',
      error: null,
      fetchStatus: 'idle',
    });
  });

  it('returns what a later attempt brings', async () => {
    const answers = [superseded('inputs'), { success: true, data: 'fresh' } as const];
    const call = async () => answers.shift() ?? superseded('cache');
    const read = createQueryClient().fetchQuery({ queryKey: KEY, queryFn: ipcQueryFn(call) });
    await vi.advanceTimersByTimeAsync(1000);
    expect(await read).toBe('fresh');
  });

  it('forgets at once a value that the user may no longer see, for good', async () => {
    const cache = createQueryClient();
    cache.setQueryData(KEY, 'withdrawn');
    const call = async () => superseded('protection');
    const read = cache.fetchQuery({ queryKey: KEY, queryFn: ipcQueryFn(call), staleTime: 0 });
    const ended = read.catch(() => 'quietly');
    // Shorter than the first pause of 100 ms, so the value has to be gone before any second
    // attempt.
    await vi.advanceTimersByTimeAsync(1);
    expect(cache.getQueryData(KEY)).toBeUndefined();
    // A cancellation from outside restores the value from when the query began.
    void cache.cancelQueries({ queryKey: KEY });
    await vi.advanceTimersByTimeAsync(1000);
    await ended;
    expect(cache.getQueryData(KEY)).toBeUndefined();
  });

  it('never empties what a newer query has brought', async () => {
    const cache = createQueryClient();
    cache.setQueryData(KEY, 'old');
    // A placeholder until the promise below is created; its executor runs at once, so the real
    // resolver is in place before the first query starts.
    let answerLate = (_answer: IpcResponse<string>) => {};
    const late = new Promise<IpcResponse<string>>((resolve) => {
      answerLate = resolve;
    });
    const answers = [late];
    // The first query gets the answer that is held back, and each later one gets "new"
    // immediately.
    const call = async () => answers.shift() ?? ({ success: true, data: 'new' } as const);
    const query = { queryKey: KEY, queryFn: ipcQueryFn(call), staleTime: 0 };
    const first = cache.fetchQuery(query).catch(() => 'replaced');
    await cache.cancelQueries({ queryKey: KEY });
    await cache.fetchQuery(query);
    // The cancelled read learns only now that its value was withdrawn. By then the entry belongs
    // to the second query, whose result must stay.
    answerLate(superseded('protection'));
    await vi.advanceTimersByTimeAsync(1000);
    await first;
    expect(cache.getQueryData(KEY)).toBe('new');
  });
});
