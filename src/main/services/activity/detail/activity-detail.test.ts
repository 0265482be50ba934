/*
 * Plants rows in a mirror, builds the detail of one activity through buildActivityDetail and
 * compares the part of it that each case is about. Most cases differ in a single row or value, so
 * the expectation shows which rule decided. The cases cover workout sessions, meals and supplement
 * days, and one table calls punctuality directly. Matching is partial for objects but exact for
 * the length of arrays, so a surplus set, item or dose fails a case.
 */
import { testId } from '@main/testing/test-id';
import { pastRowId } from '@shared/days/past-rows';
import { expect, it } from 'vitest';
import { eachClient } from '../testing/each-client';
import { buildActivityDetail } from './activity-detail';
import { punctuality } from './punctuality';

const { given, frame } = eachClient();

// One id serves as exercise, entry and session alike, which works because they live in different
// tables. No session row is planted, so this also shows that the exercises are listed without one.
it('derives rests across open and out-of-order sets, and names a deleted exercise', () => {
  const id = testId(1);
  given('exercises', { id, name: 'Squat', deleted_at: '2026-08-11T00:00:00Z' });
  given('workout_session_exercises', { id, workout_session_id: id, exercise_id: id });
  // The index becomes the set number, which is the order in which rests are derived. The null
  // leaves its set without a completion time.
  for (const [set_number, time] of ['00:00', '01:30', null, '04:00', '03:00', '05:00'].entries()) {
    given('workout_session_sets', {
      workout_session_exercise_id: id,
      set_number,
      completed_at: time && `2026-08-10T09:${time}Z`,
    });
  }
  // Three recordings go in and two are counted: the last starts ten seconds after the second and
  // lasts nearly as long, so it is taken for the same run. The distance is 1000 + 1000, the first
  // of them stored as text.
  const run = { matched_session_id: id, duration_s: 600, distance_m: 1000, elevation_gain_m: 2 };
  given(
    'external_workouts',
    { ...run, started_at: '2026-08-10T08:00:00Z', distance_m: '1000' },
    { ...run, started_at: '2026-08-10T09:00:00Z' },
    // The phone recorded the same run.
    { ...run, started_at: '2026-08-10T09:00:10Z', duration_s: 590 },
  );
  // The open third set is passed over, so the fourth rests from 01:30 to 04:00, which is 150
  // seconds. The fifth was completed before the fourth and gets null, yet it becomes the new
  // starting point: 03:00 to 05:00 gives 120.
  const sets = [null, 90, null, 150, null, 120].map((derived_rest_seconds) => ({
    derived_rest_seconds,
  }));
  expect(buildActivityDetail(frame(), { type: 'workout_session', key: id })).toMatchObject({
    exercises: [{ name: 'Squat', sets }],
    recording: { recording_count: 2, distance_m: 2000, elevation_gain_m: null },
  });
});

it.each([
  ['de', 'Laufen'],
  ['en', 'Running'],
])('names a run that was ticked off on the phone (%s)', (language, name) => {
  // The entry has no exercise_id, so the catalogue can't supply a name and it has to come from the
  // snapshot, in the language asked for.
  const key = testId(1);
  const exercise_snapshot = { kind: 'activity', activity_type: 'running' };
  given('workout_session_exercises', { workout_session_id: key, exercise_snapshot });
  const detail = buildActivityDetail(frame(), { type: 'workout_session', key, language });
  expect(detail).toMatchObject({ exercises: [{ name }] });
});

it('names the workout of a session though it has left the plan', () => {
  const [key, workout_id] = [testId(1), testId(2)];
  given('workouts', { id: workout_id, name: 'Push', deleted_at: '2026-08-11T00:00:00Z' });
  given('workout_sessions', { id: key, workout_id });
  const detail = buildActivityDetail(frame(), { type: 'workout_session', key });
  expect(detail).toMatchObject({ summary: { workout_name: 'Push' } });
});

it('shows no figures of a set that was typed or reopened, but not logged', () => {
  const id = testId(1);
  given('workout_session_exercises', { id, workout_session_id: id });
  // Both sets hold the same figures and neither has a completion time, so the status alone
  // decides. What was planned stays visible on the open one.
  for (const [set_number, status] of ['completed', 'pending'].entries()) {
    const actual = { actual_reps: 15, actual_weight_kg: 40, actual_metrics: { duration: 30 } };
    const set = { workout_session_exercise_id: id, set_number, status, planned_reps: 12 };
    given('workout_session_sets', { ...set, ...actual, reps_variance: 3 });
  }
  const open = { planned_reps: 12, actual_reps: null, actual_weight_kg: null };
  expect(buildActivityDetail(frame(), { type: 'workout_session', key: id })).toMatchObject({
    exercises: [
      {
        sets: [
          { actual_reps: 15, actual_weight_kg: 40, reps_variance: 3 },
          { ...open, actual_metrics: null, reps_variance: null },
        ],
      },
    ],
  });
});

it('holds the sets done before a second swap against no weight either', () => {
  const [id, swapped, planned_exercise_id] = [testId(1), testId(4), testId(5)];
  const entry = { workout_session_id: id, planned_exercise_id };
  // The swap logs are read by the user_id of the session row, so this row has to exist for the
  // swap to be found.
  given('workout_sessions', { id });
  given(
    'workout_session_exercises',
    { ...entry, id, exercise_id: testId(3) },
    { ...entry, id: swapped, exercise_id: testId(6) },
  );
  // The log hangs on the second entry, while the set belongs to the first. Looking only at an
  // entry's own logs would leave the 140 kg standing.
  const swap = { workout_session_id: id, workout_session_exercise_id: swapped };
  given('exercise_swap_logs', { ...swap, previous_exercise_id: testId(2) });
  given('workout_session_sets', { workout_session_exercise_id: id, planned_weight_kg: 140 });
  const detail = buildActivityDetail(frame(), { type: 'workout_session', key: id });
  expect(detail).toMatchObject({ exercises: [{ sets: [{ planned_weight_kg: null }] }, {}] });
});

// The log says that exercise 2 was replaced. With exercise 3 in the entry the planned weight no
// longer applies; with exercise 2 in it again, the 140 kg do. The planned repetitions stay in both
// cases.
it.each([
  ['holds no set against the weight of an exercise that another has replaced', testId(3), null],
  ['shows what was asked of an exercise that took its place back', testId(2), 140],
])('%s', (_case, exercise_id, planned_weight_kg) => {
  const id = testId(1);
  const ofEntry = { workout_session_exercise_id: id, workout_session_id: id };
  given('workout_sessions', { id });
  given('workout_session_exercises', { id, workout_session_id: id, exercise_id });
  given('exercise_swap_logs', { ...ofEntry, previous_exercise_id: testId(2) });
  const planned = { planned_reps: 5, planned_weight_kg: 140 };
  given('workout_session_sets', {
    workout_session_exercise_id: id,
    status: 'completed',
    ...planned,
  });
  const sets = [{ planned_reps: 5, planned_weight_kg }];
  expect(buildActivityDetail(frame(), { type: 'workout_session', key: id })).toMatchObject({
    exercises: [{ sets }],
  });
});

// All three entries fall on the same day, so only the meal tells them apart. Without a slot the
// entry that names no meal is meant, and the slot "1" has to find a meal stored as the number 1.
it.each([
  [undefined, 'Apple'],
  ['lunch', 'Soup'],
  ['1', 'Rice'],
])('expands the meal %s to its own entries', (slot, food_name) => {
  const entry_date = '2026-08-10T00:00:00Z';
  given(
    'nutrition_entries',
    { entry_date, food_name: 'Apple' },
    { entry_date, meal_type: 'lunch', food_name: 'Soup' },
    { entry_date, meal_type: 1, food_name: 'Rice' },
  );
  const meal = { type: 'nutrition_meal', key: '2026-08-10', slot };
  expect(buildActivityDetail(frame(), meal)).toMatchObject({ items: [{ food_name }] });
});

// The client's today is 2026-08-12, so an unanswered dose of the day before is missed and one of
// that day is still pending.
it.each([
  ['2026-08-11', 'missed'],
  ['2026-08-12', 'pending'],
])('names each dose of %s once, those that are %s too', (scheduled_date, status) => {
  const [plan_id, plan_item_id] = [testId(1), testId(2)];
  given('supplement_plans', { id: plan_id, status: 'active', start_date: '2026-08-01' });
  const scheduled_times = ['07:00', '18:00', '12:00'];
  given(
    'supplement_plan_items',
    { id: plan_item_id, plan_id, name: 'Iron', scheduled_times },
    { id: testId(3), plan_id, name: 'Biotin', scheduled_times: ['12:00'] },
  );
  const answer = (scheduled_time: string, status: string, updated_at: string) => {
    const dose = { plan_id, plan_item_id, scheduled_date, scheduled_time };
    given('supplement_completions', { ...dose, status, updated_at });
  };
  // The 07:00 dose is answered twice and the later answer counts, so it appears once, as
  // completed. The two doses at 12:00 have no answer and are ordered by name.
  answer('18:00', 'COMPLETED', '2026-08-12T18:00:00Z');
  answer('07:00', 'SKIPPED', '2026-08-12T07:00:00Z');
  answer('07:00', 'COMPLETED', '2026-08-12T08:00:00Z');
  expect(
    buildActivityDetail(frame(), { type: 'supplement_day', key: scheduled_date }),
  ).toMatchObject({
    doses: [
      { name: 'Iron', scheduled_time: '07:00', status: 'COMPLETED' },
      { name: 'Biotin', scheduled_time: '12:00', status },
      { name: 'Iron', scheduled_time: '12:00', status },
      { name: 'Iron', scheduled_time: '18:00', status: 'COMPLETED' },
    ],
  });
});

// Denver is six hours behind UTC in August. In the first row the dose is taken at 00:10 the next
// day: 1440 minutes for the day, less 1420 on the clock, makes 20 minutes late. The second is a
// day and ten minutes late. The next two mark the limit: 59 minutes pass, 60 don't.
it.each([
  ['23:50', '2026-08-11T06:10:00Z', true],
  ['08:00', '2026-08-11T14:10:00Z', false],
  ['08:00:00', '2026-08-10T14:59:00Z', true],
  ['08:00', '2026-08-10T15:00:00Z', false],
  ['08:00', null, null],
])('rates a dose due at %s and taken at %s in Denver', (due, taken, onTime) => {
  expect(punctuality(due, taken, 'America/Denver', '2026-08-10')).toBe(onTime);
});

// The item was Magnesium until 10:00 on 2026-08-07 and Zinc from then on. On that day the
// confirmed 08:00 dose keeps the old name, while the unconfirmed one at 09:00 is named as of the
// end of the day, hence Zinc.
it.each([
  ['2026-08-06', ['Magnesium', 'Magnesium']],
  ['2026-08-07', ['Magnesium', 'Zinc']],
  ['2026-08-08', ['Zinc', 'Zinc']],
])('names the doses of %s as they were prescribed then', (key, names) => {
  const [plan_id, id] = [testId(1), testId(2)];
  const item = { plan_id, rrule_string: 'FREQ=DAILY', scheduled_times: ['08:00', '09:00'] };
  const past = {
    id: pastRowId(id, '2026-08-07 10:00'),
    name: 'Magnesium',
    deleted_at: '2026-08-07',
  };
  given('supplement_plans', { id: plan_id, start_date: '2026-08-01' });
  given('supplement_plan_items', { ...item, id, name: 'Zinc' }, { ...item, ...past });
  const dose = { plan_id, plan_item_id: id, scheduled_date: key, scheduled_time: '08:00' };
  given('supplement_completions', { ...dose, status: 'TAKEN' });
  const detail = buildActivityDetail(frame(), { type: 'supplement_day', key });
  expect(detail).toMatchObject({ doses: names.map((name) => ({ name })) });
});
