/*
 * Runs failing queries through a client from `createQueryClient` and checks what becomes of each
 * error: a toast, only a log entry, or nothing. `fetchQuery` takes the real path through the
 * cache's `onError`, so the client's wiring is tested together with the routing.
 */
import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { toast } from 'sonner';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { IpcError } from '../ipc';
import * as telemetry from '../telemetry';
import { queryKeys } from './keys';
import { createQueryClient } from './query-client';

const failure = new IpcError('The disk is full');
const refusal = new IpcError('Health consent required', { status: 403 });

beforeEach(() => vi.spyOn(console, 'error').mockImplementation(() => {}));
afterEach(() => vi.restoreAllMocks());

it.each([
  ['a read that somebody waits for', failure, {}, 'shown'],
  ['a read in the background', failure, { background: true }, 'logged'],
  [
    'data not shared, which the screen shows itself',
    refusal,
    { handledHealthConsentForbidden: true },
    'logged',
  ],
  ['another failure of that screen', failure, { handledHealthConsentForbidden: true }, 'shown'],
  ['a read that a newer one replaces', new AnalyticsReadSupersededError('cache'), {}, 'ignored'],
])('%s', async (_case, error, meta, outcome) => {
  const shown = vi.spyOn(toast, 'error').mockReturnValue(1);
  const read = { queryKey: ['a'], queryFn: () => Promise.reject(error), meta };
  await expect(createQueryClient().fetchQuery(read)).rejects.toBe(error);
  expect(shown).toHaveBeenCalledTimes(outcome === 'shown' ? 1 : 0);
  // A shown failure is logged too, so both outcomes expect one entry; only the superseded read
  // returns before anything is written.
  expect(console.error).toHaveBeenCalledTimes(outcome === 'ignored' ? 0 : 1);
});

it('reports which search failed, but not what was searched for', async () => {
  const report = vi.spyOn(telemetry, 'captureException');
  const read = {
    queryKey: queryKeys.chat.searchMessages('Aylin'),
    queryFn: () => Promise.reject(failure),
  };
  await expect(createQueryClient().fetchQuery(read)).rejects.toBe(failure);
  // The key's third part is neither a UUID nor among the first two, so 'Aylin' is reported as '…'
  // while the parts naming the query stay.
  expect(report.mock.lastCall?.[1]).toMatchObject({ extra: { queryKey: ['chat', 'search', '…'] } });
});
