/*
 * Checks streak counting through the database instead of calling the function directly:
 * completions are written, and the derived rows are read back.
 */
import { expect, it } from 'vitest';
import { ServerClock } from '../clock';
import { Database } from '../tables/database';
import { followSources } from '../tables/derived-rows';
import { habitStreaks } from './habit-streaks';

it.each([
  ['completed completed missed completed', 1, 2],
  ['completed frozen completed', 2, 2],
  ['completed skipped missed', 0, 1],
])('counts the days "%s" as a streak of %i, the longest %i', (days, current, longest) => {
  const database = new Database(new ServerClock());
  // Has to be registered before the writes, because the streak rows come from following their
  // commits.
  database.onCommit((commits) => followSources([habitStreaks], database, commits));
  for (const [index, status] of days.split(' ').entries()) {
    const scheduled_date = `2026-03-0${index + 1}`;
    database.write('habit_completions', {
      user_id: 'mia',
      habit_id: 'walk',
      scheduled_date,
      status,
    });
  }
  // The first case runs 1, 2, 0, 1, hence a current streak of 1 and a longest of 2. The array also
  // demands exactly one row for the habit.
  expect(database.find('habit_streaks')).toMatchObject([
    { habit_id: 'walk', current_streak: current, longest_streak: longest },
  ]);
});
