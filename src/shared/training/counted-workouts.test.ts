/*
 * Checks for which day a logged workout counts, with plans made of weekly rules in October 2026. A
 * table pairs the days on which one workout was done with the days expected for them, and a second
 * test logs other workouts after a missed one. The weekday of each date matters, since a workout
 * makes up only for days of its own Monday-to-Sunday week.
 */
import { expect, it } from 'vitest';
import { pastRowId } from '../days/past-rows';
import { countedWorkouts } from './counted-workouts';

// 1 October 2026 is a Thursday.
const october = (day: number) => `2026-10-${String(day).padStart(2, '0')}`;
const RUN = '0b6f6c1e-52a3-4f0e-9d58-6f1c2b7a9e01';
const workout = (id: string, days: string) => ({
  id,
  workout_plan_id: 'p',
  rrule: `FREQ=WEEKLY;BYDAY=${days}`,
});
const plans = {
  plans: [{ id: 'p', start_date: october(1), end_date: october(24) }],
  timeZone: 'UTC',
};
const onThursdays = { ...plans, workouts: [workout(RUN, 'TH')] };

// Twice on the 9th gives the 8th twice: without the rule for a repeated log, the second would take
// Tuesday the 6th.
it.each([
  ['on its own day', onThursdays, [8], [8]],
  ['a day late', onThursdays, [8, 16], [8, 15]],
  ['a day early', onThursdays, [8, 14], [8, 15]],
  [
    'always a day early',
    { ...plans, workouts: [workout(RUN, 'TU,TH,SA')] },
    [12, 14, 16],
    [13, 15, 17],
  ],
  ['late, in the week after', onThursdays, [12, 15], [12, 15]],
  ['early, in the week before', { ...plans, workouts: [workout(RUN, 'MO')] }, [4], [4]],
  ['after a day off', { ...onThursdays, skipDates: [october(8)] }, [9], [9]],
  ['once more after its day', onThursdays, [15, 16], [15, 16]],
  ['twice on another day', { ...plans, workouts: [workout(RUN, 'TU,TH')] }, [9, 9], [8, 8]],
  [
    'late, after it was taken out of the plan',
    { ...plans, workouts: [workout(pastRowId(RUN, october(8)), 'TH')] },
    [1, 9],
    [1, 8],
  ],
  [
    'instead of another workout',
    {
      ...plans,
      workouts: [workout('ride', 'TH'), workout(RUN, 'SA')],
      replacements: new Map([[october(8), RUN]]),
    },
    [8],
    [8],
  ],
])('counts a workout that was done %s', (_, planned, done, days) => {
  const workouts = done.map((day) => ({ workout_id: RUN, day: october(day) }));
  const counted = countedWorkouts(planned, workouts).map(({ day }) => day);
  // Workouts done on their planned day are returned first, so the result is sorted before it is
  // compared.
  expect(counted.sort()).toEqual(days.map(october));
});

it('lets no other workout make up for a missed one', () => {
  const others = ['swim', null].map((workout_id) => ({ workout_id, day: october(9) }));
  expect(countedWorkouts(onThursdays, others).map(({ day }) => day)).toEqual([
    october(9),
    october(9),
  ]);
});
