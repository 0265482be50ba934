/*
 * Checks readRenewalsPage against a fake server that records its calls: which filters are sent,
 * how the figures come about, and when a held export is reused. The mocked session is a bare
 * object that counts by identity, so replacing it puts the held export out of reach.
 */
import type { RenewalsRequest } from '@shared/contracts/renewal-rows';
import { beforeEach, expect, it, vi } from 'vitest';
import { readRenewalsPage } from './renewals-page';

const session = vi.hoisted(() => ({ repository: {} }));
vi.mock('../sdk/main-sdk-service', () => ({
  mainSdkService: { getOfflineRepo: () => session.repository },
}));

const FIRST: RenewalsRequest = {
  from: '',
  to: '',
  sort: { columnId: 'gap_days', direction: 'desc' },
  pageIndex: 0,
};
const serverWith = (records: readonly string[]) =>
  vi.fn(async () => ({ csv: ['child_contract_id,gap_days', ...records].join('\n') }));

beforeEach(() => {
  session.repository = {};
});

it('asks for all time only without bounds, and averages only known pauses', async () => {
  // Two of four records name a child contract, hence 50 percent. The gap of b is unknown, so the
  // mean is that of 10 alone.
  const server = serverWith(['a,10', 'b,', ',', ',']);
  const { figures } = await readRenewalsPage(FIRST, server);
  await readRenewalsPage({ ...FIRST, to: '2026-01-01' }, server);
  expect(figures).toEqual({ ended: 4, renewed: 2, percent: 50, gap: 10 });
  expect(server.mock.calls).toEqual([[{ all_time: true }], [{ to: '2026-01-01' }]]);
});

it('cuts further pages from the same export, but never from that of another session', async () => {
  // The gaps run from 0 to 51. Sorted downwards, 51 to 2 fill the first page of 50.
  const server = serverWith(Array.from({ length: 52 }, (_, gap) => `a,${gap}`));
  const { exportId } = await readRenewalsPage(FIRST, server);
  const second = { ...FIRST, pageIndex: 1, exportId };
  const { rows } = await readRenewalsPage(second, server);
  expect(rows.map((row) => row.gap_days)).toEqual(['1', '0']);
  expect(server).toHaveBeenCalledTimes(1);

  session.repository = {};
  expect((await readRenewalsPage(second, serverWith([]))).rows).toEqual([]);
});
