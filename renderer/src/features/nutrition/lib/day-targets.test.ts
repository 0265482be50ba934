/*
 * Checks which plan, targets and meals a client has on a given day, and how targets are averaged
 * over several days. The first and the last test share one pair of plans and one list of
 * overrides; the others build their own.
 */
import { expect, it } from 'vitest';
import {
  averageNutritionTargets,
  mealsFollowedOn,
  nutritionOverridesOf,
  resolveNutritionDays,
  splitNutritionPlans,
} from './day-targets';

/**
 * Plan b has no start date and is inactive, so only an override can give it a day. Its odd 2501
 * makes the mean with 2000 end in a half, which shows the rounding.
 */
const split = splitNutritionPlans([
  { id: 'a', is_active: true, start_date: '2026-10-03', data: { calories: 2000, fat: 60 } },
  { id: 'b', is_active: false, data: { calories: 2501 } },
]);

/**
 * The workout row must be dropped: were it read as a nutrition skip, 4 October would lose its
 * targets.
 */
const overrides = nutritionOverridesOf([
  {
    feature: 'nutrition',
    overrideDate: '2026-10-02',
    mode: 'replace',
    payload: { nutrition_plan_id: 'b' },
  },
  { feature: 'nutrition', overrideDate: '2026-10-03', mode: 'skip' },
  { feature: 'workout', overrideDate: '2026-10-04', mode: 'skip' },
]);

// 1 October is absent because it has neither plan nor targets. The skipped 3 October keeps its
// plan but has no targets.
it('gives an inactive plan only the days that were switched to it', () => {
  const days = resolveNutritionDays(split, overrides, '2026-10-01', '2026-10-04');
  expect([...days].map(([day, { plan, targets }]) => [day, plan?.id, targets?.calories])).toEqual([
    ['2026-10-02', 'b', 2501],
    ['2026-10-03', 'a', undefined],
    ['2026-10-04', 'a', 2000],
  ]);
});

it('takes the meals of a day from the plan that it was switched to', () => {
  const plan = (id: string, is_active: boolean) => ({
    id,
    is_active,
    start_date: '2026-10-01',
    data: { calories: 2000, meals: [{ id, name: `Meal of ${id}` }] },
  });
  const switched = {
    feature: 'nutrition',
    overrideDate: '2026-10-02',
    mode: 'replace',
    payload: { nutrition_plan_id: 'b' },
  };
  const mealsOn = (day: string) =>
    mealsFollowedOn([plan('a', true), plan('b', false)], [switched], day).map(({ id }) => id);
  expect([mealsOn('2026-10-02'), mealsOn('2026-10-03')]).toEqual([['b'], ['a']]);
});

// 30 September goes to `ended`, 1 and 2 October to `old`, and 3 October to `new`. The draft has no
// start date and gets nothing, although it was updated last.
it('leaves the past to the plan that was in force, and a draft without any day', () => {
  const plans = splitNutritionPlans([
    { id: 'new', is_active: true, start_date: '2026-10-03' },
    { id: 'old', is_active: false, start_date: '2026-09-01', updated_at: '2026-10-04T08:00:00Z' },
    { id: 'ended', is_active: false, start_date: '2026-09-02', updated_at: '2026-10-02T08:00:00Z' },
    { id: 'draft', is_active: false, updated_at: '2026-10-05T08:00:00Z' },
  ]);
  const days = resolveNutritionDays(plans, [], '2026-09-30', '2026-10-03');
  expect([...days.values()].map(({ plan }) => plan?.id)).toEqual(['ended', 'old', 'old', 'new']);
});

// First row: 2501 and 2000 average 2250.5, rounded to 2251, and the skipped day doesn't count. Fat
// stays 60 because only plan a has it. A lone skipped day has a plan without targets, hence
// `planUnresolved`.
it.each([
  [['2026-10-02', '2026-10-03', '2026-10-04'], { calories: 2251, fat_g: 60 }, false],
  [['2026-10-03'], null, true],
  [['2026-10-01'], null, false],
])('averages the targets of %j', (days, targets, planUnresolved) =>
  expect(averageNutritionTargets(split, overrides, days)).toEqual({ targets, planUnresolved }),
);
