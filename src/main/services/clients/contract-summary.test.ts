import { expect, it } from 'vitest';
import { summarizeContracts } from './contract-summary';

// With 15 June as today, 14 June has expired, 15 June and 15 July are due, and 16 July is too far
// off. The row without a status counts as unknown and not as expired.
it('counts a contract as current through its last day, and only active ones as due', () => {
  const ending = (end_date: string, status: 'active' | null = 'active') => ({ status, end_date });
  const contracts = [
    ending('2026-06-14'),
    ending('2026-06-15T00:00:00Z'),
    ending('2026-07-15'),
    ending('2026-07-16'),
    ending('2026-01-01', null),
  ];
  expect(summarizeContracts('c', contracts, '2026-06-15')).toEqual({
    companyId: 'c',
    totalContracts: 5,
    byStatus: { active: 4, unknown: 1 },
    expired: 1,
    expiringSoon: 2,
    latestEndDate: '2026-07-16',
  });
});
