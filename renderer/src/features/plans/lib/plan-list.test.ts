/*
 * Pins how plans are classed by day and which start a further plan gets. Days are compared as text
 * against a fixed today, and a time zone matters only where an instant has to become a day.
 */
import { expect, it } from 'vitest';
import { datedPlan, followingStart, latestPlan, planListStatus } from './plan-list';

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

// The inactive plan counts by its start, 1 January, not by its planned end in 2027. Of the active
// two, the one that ends on 3 March beats the one that ends on the 1st, though it began earlier.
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
  expect(followingStart([replaced], DAY)).toBe(TODAY);
});

it('begins a further plan after the last day of another, however that day is stored', () => {
  const ending = { id: 'a', name: 'Old', active: true, endDate: `${TODAY}T00:00:00Z` };
  expect(followingStart([ending], DAY)).toBe('2026-03-04');
});

// 21:00 UTC on 2 March is already 3 March in Auckland, so that plan lasts through today. In the
// last case the first day, the 5th, lies after the last, the 3rd, so closing it takes effect at
// once.
it.each([
  ['Pacific/Auckland', { startDate: '2026-03-03', closedAt: '2026-03-02T21:00:00Z' }, 'current'],
  ['UTC', { startDate: `${TODAY}T00:00:00Z`, endDate: TODAY, closedAt: TODAY }, 'current'],
  ['UTC', { startDate: '2026-03-05', endDate: TODAY, closedAt: TODAY }, 'inactive'],
])('in %s, a plan %o that was closed today is %s', (timezone, fields, status) => {
  const plan = datedPlan({ id: 'p', name: 'Plan', active: false, ...fields }, timezone);
  expect(planListStatus(plan, TODAY)).toBe(status);
});
