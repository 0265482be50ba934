/*
 * Checks `unloggedWorkouts` with one planned run, first against a logged session that may already
 * account for it, then against more recordings of the same day. Days are read in Europe/Berlin,
 * where 16:00Z on 9 October is still the 9th.
 */
import { expect, it } from 'vitest';
import { unloggedWorkouts } from './recorded-workouts';

const RUN = '0b6f6c1e-52a3-4f0e-9d58-6f1c2b7a9e01';
// A run that was planned for Thursday, recorded by a watch on Friday.
const recordings = [
  { id: 'r', matched_entry_id: 'e', started_at: '2026-10-09T16:00:00Z', duration_s: 1800 },
];
const plannedOf = () => ({ workout_id: RUN });

it.each([
  ['was logged that day', { scheduled_date: '2026-10-09' }, 0],
  ['was logged as done late', { scheduled_date: '2026-10-08', started_at: '2026-10-09T16:05Z' }, 0],
  ['was logged the day before, too', { scheduled_date: '2026-10-08' }, 1],
  ['was broken off', { scheduled_date: '2026-10-09', status: 'abandoned' }, 1],
  ['is another workout than the logged one', { scheduled_date: '2026-10-09', workout_id: 'x' }, 1],
])('counts a recorded workout once that %s', (_, session, count) => {
  // Spread last, so that a case can replace the workout or the status.
  const logged = [{ id: 's', workout_id: RUN, status: 'completed', ...session }];
  expect(unloggedWorkouts(recordings, plannedOf, logged, 'Europe/Berlin')).toHaveLength(count);
});

it('adds up the parts of a workout, but not what a second device recorded of them', () => {
  const parts = [
    ...recordings,
    { id: 'phone', matched_entry_id: 'e', started_at: '2026-10-09T16:01:00Z', duration_s: 1680 },
    { id: 'finish', matched_entry_id: 'e', started_at: '2026-10-09T16:30:00Z', duration_s: 600 },
  ];
  const [run] = unloggedWorkouts(parts, plannedOf, [], 'Europe/Berlin');
  // 1800 s and 600 s make 40 minutes. The phone's 1680 s lie within the watch's run and drop out.
  expect(run?.duration_minutes).toBe(40);
});
