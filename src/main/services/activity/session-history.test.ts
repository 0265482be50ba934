/*
 * Checks that sessionHistory merges started and planned sessions into one list, newest first, and
 * cuts it to the limit after merging.
 */
import { testId } from '@main/testing/test-id';
import { expect, it } from 'vitest';
import { sessionHistory } from './session-history';
import { CLIENT, eachClient } from './testing/each-client';

const { given, frame } = eachClient();

it.each([
  [2, ['planned', 'Push']],
  [undefined, ['planned', 'Push', 'missed', 'first', 'undated']],
])('lists the latest %s of started and planned sessions by date', (limit, names) => {
  given('workouts', { id: testId(1), name: 'Push' });
  // With a limit of 2 the queries bring Push and first, then planned and missed, of which planned
  // and Push are the latest. The session without a name takes its workout's.
  given(
    'workout_sessions',
    { name: "another client's", user_id: testId(8), scheduled_date: '2026-09-01' },
    { name: 'undated' },
    { name: 'first', started_at: '2026-08-01T09:00:00Z' },
    { name: 'missed', scheduled_date: '2026-08-03', client_contract_id: testId(7) },
    { workout_id: testId(1), started_at: '2026-08-05T09:00:00Z' },
    { name: 'planned', scheduled_date: '2026-08-20' },
  );
  const history = sessionHistory(frame().reader, CLIENT, limit);
  expect(history.map(({ displayName }) => displayName)).toEqual(names);
});
