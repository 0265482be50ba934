import { expect, it } from 'vitest';
import { planListStatus, withinContracts } from './plan-list';

const TODAY = '2026-03-03';

it.each([
  ['current', { status: 'active', start_date: '2026-03-01' }],
  ['current', { status: 'pending' }],
  ['upcoming', { status: 'active', start_date: '2026-05-01' }],
  ['past', { status: 'active', start_date: '2026-01-01', end_date: '2026-03-02' }],
] as const)('lists a running plan as %s under the contract %o', (status, fields) => {
  const plan = { id: 'p', name: 'Plan', active: true, startDate: TODAY, clientContractId: 'k' };
  const [bound] = withinContracts([plan], [{ id: 'k', ...fields }], TODAY);
  expect(bound && planListStatus(bound, TODAY)).toBe(status);
});
