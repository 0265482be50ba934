import { expect, it } from 'vitest';
import { followingStart, latestPlan, planListStatus } from './plan-list';

const TODAY = '2026-03-03';
const DAY = { today: TODAY, timezone: 'Europe/Berlin' };

it.each([
  ['current', { startDate: TODAY }],
  ['upcoming', { startDate: '2026-03-04' }],
  ['past', { startDate: '2026-01-01', endDate: '2026-03-02' }],
  ['inactive', { active: false }],
] as const)('lists a plan as %s that has %o', (status, fields) => {
  const plan = { id: 'p', name: 'Plan', active: true, ...fields };
  expect(planListStatus(plan, TODAY)).toBe(status);
});

it('names the plan that ran last, and proposes the day after the one that ends today', () => {
  const replaced = {
    id: 'a',
    name: 'Old',
    active: false,
    startDate: '2026-01-01',
    endDate: '2027',
  };
  const ended = { id: 'b', name: 'New', active: true, startDate: '2026-02-01', endDate: TODAY };
  const beside = { ...ended, id: 'c', startDate: '2026-02-07', endDate: '2026-03-01' };
  expect(latestPlan([replaced, beside, ended])).toBe(ended);
  expect(followingStart([replaced, ended], DAY)).toBe('2026-03-04');
  expect(followingStart([replaced], DAY)).toBe('');
});

it('begins a further plan after the last day of another, however that day is stored', () => {
  const ending = { id: 'a', name: 'Old', active: true, endDate: `${TODAY}T00:00:00Z` };
  expect(followingStart([ending], DAY)).toBe('2026-03-04');
});
