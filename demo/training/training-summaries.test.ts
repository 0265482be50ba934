/*
 * Runs `summariseTraining` on each commit of a fresh database and checks the weekly summaries and
 * personal records that result. The same three sessions are trained twice, with the set logged
 * before or after completion, and both orders must lead to the same rows.
 */
import { expect, it } from 'vitest';
import { ServerClock } from '../clock';
import { Database } from '../tables/database';
import { summariseTraining } from './training-summaries';

const mia = { user_id: 'mia' };

it.each([
  ['before its session is completed', true],
  ['after it', false],
])('counts a set that arrives %s in the week and among the records', (_when, setsFirst) => {
  const database = new Database(new ServerClock());
  // Registered before the first write, so that it hears of all of them.
  database.onCommit((commits) => summariseTraining(database, commits));
  const train = (scheduled_date: string, actual_weight_kg: number) => {
    const { id } = database.write('workout_sessions', { ...mia, scheduled_date });
    const complete = () =>
      database.write('workout_sessions', { id, status: 'completed', total_volume_kg: 100 });
    const logSet = () => {
      const exercise = database.write('workout_session_exercises', {
        workout_session_id: id,
        exercise_id: 'squat',
      });
      database.write('workout_session_sets', {
        workout_session_exercise_id: exercise.id,
        status: 'completed',
        actual_weight_kg,
      });
    };
    for (const step of setsFirst ? [logSet, complete] : [complete, logSet]) step();
  };
  train('2026-03-02', 80);
  train('2026-03-08', 85);
  train('2026-03-09', 70);
  // 2 March 2026 is a Monday and 8 March the Sunday of that week, so two sessions share it; 9
  // March opens the next.
  expect(database.find('client_weekly_summaries')).toMatchObject([
    { ...mia, week_start: '2026-03-02', session_count: 2, total_volume_kg: 200 },
    { ...mia, week_start: '2026-03-09', session_count: 1, total_volume_kg: 100 },
  ]);
  // The later 70 kg does not displace the 85 kg.
  expect(database.find('client_personal_records')).toMatchObject([
    { ...mia, exercise_id: 'squat', max_weight_kg: 85 },
  ]);
});
