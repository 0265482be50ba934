/*
 * Checks how a planned activity is fulfilled by recordings, ticks and intervals, and which
 * recordings are left over as unplanned. Each test first gives the rows of what the client did;
 * `planned` then adds a plan, a workout and one activity entry and builds the result at once, so
 * rows given later don't show in it. All recordings and ticks point at the same entry unless a
 * test says otherwise.
 */
import { testId } from '@main/testing/test-id';
import { expect, it } from 'vitest';
import { buildPlannedActivities } from './planned-activities';
import { CONTRACT, eachClient } from './testing/each-client';

const { given, frame } = eachClient();
const ENTRY = testId(3);

const run = (day: string) => ({ started_at: `2026-08-${day}T15:00:00Z`, matched_entry_id: ENTRY });
const tick = (day: string) => ({
  planned_exercise_id: ENTRY,
  status: 'completed',
  completed_at: `2026-08-${day}T15:40:00Z`,
});

const part = (time: string, duration_s: number, distance_m: number | null) => ({
  ...{ duration_s, distance_m, matched_entry_id: ENTRY },
  started_at: `2026-08-11T${time}:00Z`,
});

function planned(activity_type: string) {
  given('workout_plans', { id: testId(1), client_contract_id: CONTRACT });
  given('workouts', { id: testId(2), workout_plan_id: testId(1) });
  const entry = { id: ENTRY, workout_id: testId(2), kind: 'activity', activity_type };
  given('workout_exercises', entry);
  return buildPlannedActivities(frame(), { clientContractId: CONTRACT }).entries[0];
}

// In the last case the part of 15:01 lies within the one of 15:00 (1200 s, until 15:20) and counts
// as its repeat. That leaves 1200 + 900 = 2100 s and 3000 m; the 2900 m are not added, and the run
// of the 4th is of an earlier day.
it.each([
  ['the latest recording', [run('04'), run('11')], [], { kind: 'imported' }, '11'],
  ['a recording rather than its own tick', [run('11')], [tick('11')], { kind: 'imported' }, '11'],
  ['a later tick', [run('04')], [tick('11'), tick('05')], { kind: 'ticked' }, '11'],
  [
    'all parts of a recording, each once',
    [run('04'), part('16:00', 900, 3000), part('15:00', 1200, null), part('15:01', 1140, 2900)],
    [],
    { kind: 'imported', durationSeconds: 2100, distanceMetres: 3000 },
    '11T15',
  ],
])('fulfils a weekly run with %s', (_, runs, ticks, facts, day) => {
  given('external_workouts', ...runs);
  given('workout_session_exercises', ...ticks);
  expect(planned('running')?.fulfilment).toMatchObject({
    ...facts,
    occurredAt: expect.stringContaining(`2026-08-${day}`),
  });
});

it('fulfils a run with its interval, since the phone leaves the exercise as it was', () => {
  const { completed_at, ...own } = tick('11');
  given('workout_session_exercises', { ...own, id: testId(4), status: 'pending' });
  const interval = { workout_session_exercise_id: testId(4), completed_at };
  given('workout_session_sets', { ...interval, status: 'pending' });
  // The session exercise stays pending throughout, and a pending interval doesn't count even
  // though it has a `completed_at`.
  expect(planned('running')?.fulfilment).toBeNull();
  given('workout_session_sets', { ...interval, status: 'completed' });
  expect(planned('running')?.fulfilment).toMatchObject({ occurredAt: completed_at });
});

it('knows a planned ride again that a watch has recorded under another name', () => {
  given('external_workouts', { ...run('11'), activity_type: 'BIKING' });
  expect(planned('cycling')?.fulfilment?.activityType).toBe('cycling');
});

it('calls no recording unplanned whose other recording is paired with an entry', () => {
  // The watch overlaps the paired phone recording and so shares its match, though its own
  // `matched_entry_id` is null. The walk of the day before has no such partner and is the only one
  // left.
  const [phone, watch, walk] = [part('15:00', 1200, null), part('15:01', 1800, 5000), run('10')];
  given(
    'external_workouts',
    phone,
    ...[watch, walk].map((own) => ({ ...own, matched_entry_id: null })),
  );
  const { unmatchedRecordings } = buildPlannedActivities(frame(), { clientContractId: CONTRACT });
  expect(unmatchedRecordings).toMatchObject([{ startedAt: walk.started_at }]);
});
