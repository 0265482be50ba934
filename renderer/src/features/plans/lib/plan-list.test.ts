import { expect, it } from 'vitest';
import { planListStatus } from './plan-list';

const TODAY = '2026-03-03';

it.each([
  ['current', { startDate: TODAY }],
  ['upcoming', { startDate: '2026-03-04' }],
  ['past', { startDate: '2026-01-01', endDate: '2026-03-02' }],
  ['inactive', { active: false }],
] as const)('lists a plan as %s that has %o', (status, fields) => {
  const plan = { id: 'p', name: 'Plan', active: true, ...fields };
  expect(planListStatus(plan, TODAY)).toBe(status);
});
