/*
 * Moves the start of a workout plan and then moves it back, through the repositories of a
 * simulated device. The fixed dates of its workouts must shift by as many days as the start, and
 * an end, where the plan has one, must fall on the last of them. A weekly workout has no fixed
 * dates and must not get any.
 */
import { expect, it } from 'vitest';
import { eachDevice } from '../testing/each-device';

const test = eachDevice();

// From 4 to 11 January is seven days, so 5 and 31 January become 12 January and 7 February. Back
// to 1 January is three days, which gives 2 and 28 January.
it.each([
  ['a week later', { end_date: '2027-01-31' }, '2027-01-11', ['2027-01-12', '2027-02-07']],
  // Whoever has put off the end first finds it where they put it.
  ['a week later', { end_date: '2027-02-07' }, '2027-01-11', ['2027-01-12', '2027-02-07']],
  ['without an end', {}, '2027-01-01', ['2027-01-02', '2027-01-28']],
])(
  'takes the race day and every other fixed date along when a plan starts %s',
  async (_, term, start_date, dates) => {
    const [plans, workouts] = [test.repo('workout_plans'), test.repo('workouts')];
    const { id } = await plans.create({ ...term, start_date: '2027-01-04' });
    const specific_dates = ['2027-01-05', '2027-01-31'];
    await workouts.create({ workout_plan_id: id, specific_dates });
    await workouts.create({ workout_plan_id: id, rrule: 'FREQ=WEEKLY' });
    const moved = await plans.update(String(id), { start_date });
    const datesNow = async () => (await workouts.getAll()).map((row) => row.specific_dates ?? []);
    expect(await datesNow()).toEqual([dates, []]);
    // A plan without an end falls back to the expected date, so that this check concerns plans
    // with an end alone.
    expect(moved?.end_date ?? dates[1]).toBe(dates[1]);
    const back = await plans.update(String(id), { start_date: '2027-01-04' });
    expect(await datesNow()).toEqual([specific_dates, []]);
    expect(back?.end_date ?? specific_dates[1]).toBe(specific_dates[1]);
  },
);
