/*
 * Local migrations run by name, and a finished one is recorded in `_local_migrations` so that it
 * isn't repeated. The first test passes its own list to follow success, failure and retry; the
 * second runs the real list on a database set back to an older state.
 */
import { expect, it } from 'vitest';
import { eachTestStore } from '../testing/each-test-store';
import { runLocalMigrations } from './migrations';

const test = eachTestStore();

const recorded = () => test.store.rawSelect('SELECT name FROM _local_migrations').flat();

it('completes each one once, over wipes too, and tries a failed one again', () => {
  const runs: string[] = [];
  let broken = true;
  const migrations = [
    {
      name: '901_breaks',
      run: () => {
        if (broken) throw new Error('not yet');
      },
    },
    { name: '902_works', run: () => void runs.push('902') },
  ];
  runLocalMigrations(test.db, migrations);
  expect(recorded()).not.toContain('901_breaks');
  expect(test.log.lines('error')).toEqual(["[SdkStorage] Local migration '901_breaks' failed:"]);
  broken = false;
  // The wipe must spare the record of finished migrations, or `902_works` would run a second time
  // below.
  test.store.clearAll();
  runLocalMigrations(test.db, migrations);
  expect(recorded()).toContain('901_breaks');
  expect(runs).toHaveLength(1);
});

it('makes a database of an older release download stale tables and get its indexes', () => {
  test.store.storeRows('workouts', [{ id: 'w' }]);
  test.store.storeRows('tasks', [{ id: 't' }]);
  test.store.setSyncCursor('workouts', 'x');
  test.store.setSyncCursor('progression_history', 'x');
  test.store.setSyncCursor('tasks', 'x');
  // Forgetting the records makes every migration due again, and the swapped index imitates the
  // older schema.
  test.db.exec(`DELETE FROM _local_migrations; DROP INDEX idx_workouts_je_workout_plan_id_user_id;
    CREATE INDEX idx_workouts_je_workout_plan_id ON workouts (id)`);
  runLocalMigrations(test.db);
  expect(test.store.getRows('workouts')).toEqual([]);
  // `tasks` is the control: its rows and its cursor stay, while the stale tables lose theirs.
  expect(test.store.getRows('tasks')).toHaveLength(1);
  expect([...test.store.getAllSyncCursors().keys()]).toEqual(['tasks']);
  expect(
    test.store.rawSelect(
      "SELECT name FROM sqlite_master WHERE name LIKE 'idx_workouts_je_workout%'",
    ),
  ).toEqual([['idx_workouts_je_workout_plan_id_user_id']]);
});
