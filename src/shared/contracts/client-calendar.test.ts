/*
 * Checks which of the first eight days of October 2026 are left out when a client is judged, given
 * the contracts and the days whose records are still on the server.
 */
import { expect, it } from 'vitest';
import { unjudgedDays } from './client-calendar';
import { contractTerms } from './contract-life';

const TODAY = '2026-10-08';
const contract = { id: 'old', status: 'active', start_date: '2026-10-02' } as const;
const renewed = { ...contract, end_date: '2026-10-04' };
const renewal = { ...contract, id: 'next', start_date: '2026-10-07', renewed_from_id: 'old' };

// The renewed contract covers the 2nd to the 4th and its renewal starts on the 7th, which leaves
// 1, 5 and 6.
it.each([
  ['no contract that is known', [], [], []],
  ['one since the 2nd', [contract], [], [1]],
  ['one that was renewed after a gap', [renewed, renewal], [], [1, 5, 6]],
  ['one, and records until the 7th', [contract], ['2026-10-07'], [1, 7]],
  ['a deleted one', [{ ...contract, deleted_at: TODAY }], [], [1, 2, 3, 4, 5, 6, 7, 8]],
])('judges nobody with %s on days without a contract or records', (_, contracts, unknown, days) => {
  const calendar = { terms: contractTerms(contracts, TODAY), unknownDays: unknown };
  const found = unjudgedDays(calendar, '2026-10-01', TODAY);
  expect(found.map((day) => Number(day.slice(8)))).toEqual(days);
});
