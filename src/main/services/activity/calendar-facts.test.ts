/*
 * Checks what `calendarFacts` returns for a client's August: sessions with their exercises and set
 * counts, diary entries and metrics. Each test first writes its rows with `given` and then reads
 * them through a new frame. Tests about sessions also cover the edges of the range and plans that
 * changed later.
 */
import { testId } from '@main/testing/test-id';
import { expect, it } from 'vitest';
import { calendarFacts } from './calendar-facts';
import { CLIENT, eachClient } from './testing/each-client';

const { given, frame } = eachClient();
/**
 * A function, so that the facts are read only once a test has written its rows.
 */
const august = () =>
  calendarFacts(frame().reader, { clientUserId: CLIENT, from: '2026-08-01', to: '2026-08-31' });

// Starts carry no local day, so the range allows for time zones: 23:00 UTC on 25 July is already
// the 26th further east, and 03:00 UTC on 7 September is still the 6th further west.
it('finds the sessions of a range and the week around it by their day, else by their start', () => {
  given(
    'workout_sessions',
    {
      name: 'last day',
      scheduled_date: '2026-09-06T00:00:00Z',
      started_at: '2026-09-06T09:00:00Z',
    },
    { name: 'done ahead', scheduled_date: '2026-09-07', started_at: '2026-08-05T09:00:00Z' },
    { name: 'east of UTC', started_at: '2026-07-25T23:00:00Z' },
    { name: 'west of UTC', started_at: '2026-09-07T03:00:00Z' },
    { name: 'too late', started_at: '2026-09-08T03:00:00Z' },
    { name: "another client's", user_id: testId(1), scheduled_date: '2026-08-03' },
  );
  const names = august().sessions.map(({ name }) => name);
  expect(names).toEqual(['last day', 'done ahead', 'east of UTC', 'west of UTC']);
});

it("counts each exercise's sets, and brings the name it was performed under", () => {
  // Known ids let the rows below refer to each other.
  const [workout_session_id, exercise_id, squat] = [testId(1), testId(2), testId(3)];
  given('workout_sessions', { id: workout_session_id, scheduled_date: '2026-08-03' });
  given('exercises', { id: exercise_id, name: 'Renamed' });
  const entry = { workout_session_id, exercise_id };
  // Written in reverse, so that the expected order can only come from `order_index`.
  given(
    'workout_session_exercises',
    { ...entry, order_index: 1 },
    { ...entry, order_index: 0, id: squat, exercise_snapshot: { name: 'Squat' } },
  );
  given(
    'workout_session_sets',
    ...['completed', 'skipped'].map((status) => ({ workout_session_exercise_id: squat, status })),
  );
  // Of the squat's two sets the skipped one counts in the total only. An exercise without a
  // snapshot falls back to its present name.
  expect(august().sessions[0]?.exercises).toMatchObject([
    { snapshot: '{"name":"Squat"}', setsDone: 1, setsTotal: 2 },
    { name: 'Renamed', setsDone: 0, setsTotal: 0 },
  ]);
});

it('tells which part of a planned workout a watch has recorded, as the workout was then', () => {
  const [workout_id, swim] = [testId(1), testId(2)];
  // The watch records on 3 August. An entry added on the 5th and one deleted in July were not part
  // of the workout then.
  const [before, at, after] = ['2026-07-01', '2026-08-03', '2026-08-05'].map(
    (day) => `${day}T09:00:00Z`,
  );
  const entry = { workout_id, created_at: before };
  given('workouts', { id: workout_id });
  given('exercises', { id: testId(3), name: 'Plank' });
  given(
    'workout_exercises',
    { ...entry, id: swim, order_index: 0, activity_type: 'swimming' },
    { ...entry, order_index: 1, exercise_id: testId(3), prescription: { sets: [{}, {}, {}] } },
    { ...entry, order_index: 2, created_at: after },
    { ...entry, order_index: 3, deleted_at: before },
  );
  given('external_workouts', { matched_entry_id: swim, started_at: at, duration_s: 1800 });
  // The matched swim counts as one set done; the plank's total of 3 comes from its prescription.
  expect(august().sessions[0]?.exercises).toMatchObject([
    { snapshot: { activity_type: 'swimming' }, setsDone: 1, setsTotal: 1 },
    { name: 'Plank', setsDone: 0, setsTotal: 3 },
  ]);
});

it('returns every diary entry of a busy month, with its calories as a number', () => {
  const entry = { entry_date: '2026-08-31', calories: '12.5' };
  // One more than 500, so that a read that stops at a round page size would be noticed.
  given('nutrition_entries', ...Array.from({ length: 501 }, () => entry));
  const { diary } = august();
  expect(diary).toHaveLength(501);
  expect(diary[0]?.calories).toBe(12.5);
});

it("leaves out a device's samples and the input of the pulse calculation", () => {
  const entry = { metric_key: 'waist', source_type: 'manual', measured_at: '2026-08-03T08:00:00Z' };
  given(
    'metric_entries',
    { ...entry, value_number: 80 },
    { ...entry, source_type: 'health_connect' },
    { ...entry, metric_key: 'cardiovascular_day_input' },
  );
  // Matching an array also checks its length, so the other two rows must be absent.
  expect(august().metrics).toMatchObject([{ value_number: 80 }]);
});
