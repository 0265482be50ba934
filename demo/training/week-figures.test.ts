/*
 * Checks the figures and records that follow from training, diary and consent rows by writing to a
 * database and reading the derived tables. `trainedServer` wires up the listeners before its first
 * write, so nothing has to be recalculated by hand. The tests cover late sets, corrections,
 * removals and withdrawn consents, for a single client.
 */
import { expect, it } from 'vitest';
import { ServerClock } from '../clock';
import { Database } from '../tables/database';
import { followSources } from '../tables/derived-rows';
import { noteRecords } from './personal-records';
import { muscleVolumes, weeklySummaries } from './week-figures';

const mia = { user_id: 'mia' };

function trainedServer() {
  const database = new Database(new ServerClock());
  database.onCommit((commits) => noteRecords(database, commits));
  database.onCommit((commits) =>
    followSources([weeklySummaries, muscleVolumes], database, commits),
  );
  // One muscle is enough to decide the group: `legs.quadriceps` is expected to count as 'legs'
  // below.
  const j_muscle_engagements = [{ muscle_id: 'legs.quadriceps', intensity: 85 }];
  database.write('exercises', { id: 'squat', j_muscle_engagements });
  return database;
}

it.each([
  ['before its session is completed', true],
  ['after it', false],
])(
  'counts a set that arrives %s in the week, for its muscles and among the records',
  (_when, setsFirst) => {
    const database = trainedServer();
    const train = (scheduled_date: string, actual_weight_kg: number) => {
      const { id } = database.write('workout_sessions', { ...mia, scheduled_date });
      // The session's total is a fixed 100, unrelated to its set, which shows below which figures
      // rest on the session and which on the sets.
      const complete = () =>
        database.write('workout_sessions', { id, status: 'completed', total_volume_kg: 100 });
      const logSet = () => {
        const exercise = database.write('workout_session_exercises', {
          ...mia,
          workout_session_id: id,
          exercise_id: 'squat',
        });
        database.write('workout_session_sets', {
          ...mia,
          workout_session_exercise_id: exercise.id,
          status: 'completed',
          actual_weight_kg,
          actual_reps: 5,
        });
      };
      for (const step of setsFirst ? [logSet, complete] : [complete, logSet]) step();
      return String(id);
    };
    train('2026-03-02', 80);
    train('2026-03-08', 85);
    // What was trained keeps its muscles.
    database.delete('exercises', 'squat');
    const last = train('2026-03-09', 70);
    // Both derived tables share these fields, because each session here has exactly one set.
    const [first, second] = [
      { ...mia, week_start: '2026-03-02', session_count: 2 },
      { ...mia, week_start: '2026-03-09', session_count: 1 },
    ];
    // These volumes add up the totals stored on the sessions: 100 + 100 in the first week.
    expect(database.find('client_weekly_summaries')).toMatchObject([
      { ...first, total_volume_kg: 200 },
      { ...second, total_volume_kg: 100 },
    ]);
    // These volumes come from the sets: 80 × 5 + 85 × 5 = 825, and 70 × 5 = 350. The last session
    // was trained after its exercise was deleted and must still count for the legs.
    expect(database.find('client_muscle_volume')).toMatchObject([
      { ...first, muscle_group: 'legs', volume_kg: 825, set_count: 2 },
      { ...second, muscle_group: 'legs', volume_kg: 350, set_count: 1 },
    ]);
    expect(database.find('client_personal_records')).toMatchObject([
      { ...mia, exercise_id: 'squat', max_weight_kg: 85 },
    ]);

    // It was the only session of its week, so that week's row must go from both tables instead of
    // staying with zeros.
    database.delete('workout_sessions', last);
    expect(database.find('client_weekly_summaries')).toHaveLength(1);
    expect(database.find('client_muscle_volume')).toHaveLength(1);
  },
);

it('gives the record back when the set that held it is corrected, or its session removed', () => {
  const database = trainedServer();
  // The session is completed from the start, so the record is noted as soon as the set arrives.
  const lift = (actual_weight_kg: number, actual_reps = 5) => {
    const session = database.write('workout_sessions', { ...mia, status: 'completed' });
    const exercise = { ...mia, workout_session_id: session.id, exercise_id: 'squat' };
    const entry = database.write('workout_session_exercises', exercise);
    const set = database.write('workout_session_sets', {
      ...{ ...mia, workout_session_exercise_id: entry.id, status: 'completed' },
      ...{ actual_weight_kg, actual_reps },
    });
    return { session: String(session.id), entry: String(entry.id), set: String(set.id) };
  };
  const held = () =>
    database
      .find('client_personal_records')
      .map(({ max_weight_kg, reps_at_max }) => `${max_weight_kg} × ${reps_at_max}`);
  // At equal weight the repetitions decide, so 75 × 7 takes the record from 75 × 5.
  const usual = lift(75);
  const longer = lift(75, 7);
  expect(held()).toEqual(['75 × 7']);
  const mistyped = lift(800);
  expect(held()).toEqual(['800 × 5']);
  // Lowering a set that holds the record cannot be settled by comparing it with the record, as 80
  // is below 800. The state before the change shows that the set held it, and all sets are
  // searched again.
  database.write('workout_session_sets', { id: mistyped.set, actual_weight_kg: 80 });
  expect(held()).toEqual(['80 × 5']);
  database.write('workout_session_sets', { id: mistyped.set, actual_reps: 50 });
  expect(held()).toEqual(['80 × 50']);
  // The same goes for repetitions: the weight stays at 80, yet 50 has to give way to 6.
  database.write('workout_session_sets', { id: mistyped.set, actual_reps: 6 });
  expect(held()).toEqual(['80 × 6']);
  // Set, entry and session go in one group, as when a whole session is removed. The record then
  // falls back to the best set of another session.
  database.together(() => {
    database.delete('workout_session_sets', mistyped.set);
    database.delete('workout_session_exercises', mistyped.entry);
    database.delete('workout_sessions', mistyped.session);
  });
  expect(held()).toEqual(['75 × 7']);
  database.delete('workout_session_sets', longer.set);
  expect(held()).toEqual(['75 × 5']);
  // With the last set gone there is nothing to fall back to, so the record itself is deleted.
  database.delete('workout_session_sets', usual.set);
  expect(held()).toEqual([]);
});

it("follows a client's diary of past weeks", () => {
  const database = trainedServer();
  const eat = (entry_date: string, calories: number) =>
    database.write('nutrition_entries', { ...mia, entry_date, calories });
  // Two entries on one day count as one day: (1500 + 500 + 1800) / 2 = 1900. The week has a row
  // although nobody trained in it.
  eat('2026-03-02', 1500);
  eat('2026-03-02', 500);
  eat('2026-03-04', 1800);
  expect(database.find('client_weekly_summaries')).toMatchObject([
    { ...mia, week_start: '2026-03-02', session_count: 0, avg_calories_per_day: 1900 },
  ]);
});

it("removes a client's week once a consent is withdrawn, and keeps it for a withdrawn medium", () => {
  const database = trainedServer();
  const session = { status: 'completed', scheduled_date: '2026-03-02' };
  // A completed session without sets is enough for a weekly summary.
  database.write('workout_sessions', { ...mia, ...session });
  const withdraw = (category: string) =>
    database.write('health_data_consent', {
      ...mia,
      category,
      revoked_at: '2026-03-03T09:00:00.000Z',
    });
  // The category decides: this one leaves the week in place, while 'vitals' removes it.
  withdraw('media_body');
  expect(database.find('client_weekly_summaries')).toHaveLength(1);
  withdraw('vitals');
  expect(database.find('client_weekly_summaries')).toEqual([]);
});
