/*
 * Checks how table pulls share six workers and when they give up, using fake pulls instead of a
 * server.
 */
import { expect, it, vi } from 'vitest';
import { SyncHttpError } from '../sdk/sync-http-error';
import { pullTables } from './pull-tables';

const tables = Array.from({ length: 20 }, (_, index) => `table_${index}`);
const lost = new TypeError('fetch failed');

// The pull of table_0 hangs and holds one worker, so the other 19 tables must settle through the
// remaining five before it is released.
it('lets no table wait for a large one, and pulls six at once', async () => {
  let finishLarge = () => {};
  let running = 0;
  let most = 0;
  const settled = vi.fn();
  const pulled = pullTables(
    tables,
    async (table) => {
      running += 1;
      most = Math.max(most, running);
      if (table === 'table_0')
        await new Promise<void>((resolve) => {
          finishLarge = resolve;
        });
      else await Promise.resolve();
      running -= 1;
    },
    settled,
  );
  await vi.waitFor(() => expect(settled).toHaveBeenCalledTimes(19));
  finishLarge();
  expect(await pulled).toBe('complete');
  expect(most).toBe(6);
});

// Only table_7 and table_17 fail. The successes between them set the run of lost connections back
// to zero, so all 20 tables are tried.
it.each([
  ['a broken table is a defect of its own', new Error('status 500'), 'complete', 20],
  ['a connection that breaks now and then leaves gaps', lost, 'gaps', 20],
  ['so does a server that is too busy', new SyncHttpError('Busy', 503), 'gaps', 20],
])('%s', async (_what, error, outcome, tried) => {
  const pull = vi.fn(async (table: string) => {
    if (table.endsWith('7')) throw error;
  });
  expect(await pullTables(tables, pull, () => {})).toBe(outcome);
  expect(pull).toHaveBeenCalledTimes(tried);
});

it.each([
  ['a server', lost],
  ['a session', Object.assign(new Error('Sync failed'), { status: 401 })],
])('gives up soon without %s', async (_what, error) => {
  const pull = vi.fn(() => Promise.reject(error));
  expect(await pullTables(tables, pull, () => {})).toBe('unreachable');
  // Six pulls start at once. The first five failures each let their worker start one more, the
  // sixth reaches the limit: 11 calls.
  expect(pull.mock.calls.length).toBeLessThan(13);
});
