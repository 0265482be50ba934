/*
 * Checks which setup steps find something that runs or is to come, as the dates and status of the
 * rows vary. The same row, with the fields of plans, habits, surveys and goals combined, is served
 * for the six entities in `given`, while others come back empty. One set of fields thus tests the
 * rule of each step.
 */
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useSetupSteps } from './use-setup-steps';

signedIn();

const day = (offset: number) => addDays(todayInZone('UTC'), offset);
const ALL = ['workoutPlan', 'nutritionPlan', 'supplementPlan', 'habits', 'surveys', 'goals'];
/**
 * Carries several marks of closing at once, since the entities don't all go by the same field.
 */
const closed = { is_active: false, archived_at: day(-1), updated_at: day(-1) };

// An end today still counts and one yesterday doesn't. Surveys remain in the third case because
// their step looks at `isActive` alone.
it.each<[string, object, string[], string?]>([
  ['is to come', { start_date: day(5) }, ALL],
  ['runs through today', { end_date: day(0), deadline: day(0) }, ALL],
  ['ended', { end_date: day(-1), deadline: day(-1) }, ['surveys']],
  ['was closed', closed, [], 'completed'],
])('counts what %s', async (_, fields, expected, status = 'active') => {
  const row = { id: 'a', user_id: 'client', start_date: day(-9), is_active: true, status };
  const given = [
    'workoutPlans',
    'nutritionPlans',
    'supplementPlans',
    'habits',
    'surveys',
    'clientGoals',
  ];
  const entity = (name: string) => ({
    getPageAdvanced: async () => {
      const items = given.includes(name) ? [{ ...row, ...fields }] : [];
      return ok({ items, total: items.length });
    },
  });
  stubBridge({ getClientContracts: async () => ok([{ id: 'contract' }]) });
  vi.stubGlobal('api', { entity });
  const { result } = renderHook(() => useSetupSteps('client'), withCache());
  // Before all steps are settled, a missing count could just mean a read under way.
  await vi.waitFor(() => expect(result.current.every(({ isSettled }) => isSettled)).toBe(true));
  expect(result.current.flatMap(({ id, count }) => (count ? id : []))).toEqual(expected);
});
