/*
 * Writes readings and goals to a database whose commits call `rollUpGoals`, then reads the goal's
 * current value back. The order of the writes matters: with readings both before and after the
 * goal, its own commit and those of the readings each have to bring the value up to date.
 */
import { DAY_MS } from '@shared/days/civil-day';
import { expect, it } from 'vitest';
import { ServerClock } from '../clock';
import { Database } from '../tables/database';
import { rollUpGoals } from './goal-rollup';

// Mia's readings, oldest first, are 90, 82 and 80: the latest is 80, the average of seven days is
// (82 + 80) / 2 = 81 and the maximum is 90. A locked or completed goal stays at 0.
it.each([
  [{ reducer: 'latest' }, 80],
  [{ reducer: 'average', reducer_window_days: 7 }, 81],
  [{ reducer: 'max' }, 90],
  [{ consent_state: 'consent_missing' }, 0],
  [{ status: 'completed' }, 0],
])('rolls the readings of a linked metric into a goal with %j', (columns, expected) => {
  const database = new Database(new ServerClock());
  database.onCommit((commits) => rollUpGoals(database, commits));
  const weigh = (user_id: string, daysAgo: number, value_number: number) => {
    const measured_at = new Date(database.clock.now() - daysAgo * DAY_MS).toISOString();
    database.write('metric_entries', {
      user_id,
      metric_key: 'body_weight',
      measured_at,
      value_number,
    });
  };
  weigh('mia', 1, 80);
  const { id } = database.write('client_goals', {
    user_id: 'mia',
    status: 'active',
    linked_metric_keys: '["body_weight"]',
    current_value: 0,
    ...columns,
  });
  weigh('mia', 30, 90);
  weigh('mia', 3, 82);
  // Newer than Mia's readings but of another user, so it must not become her latest.
  weigh('ben', 0, 100);
  expect(database.get('client_goals', id)?.current_value).toBe(expected);
  // What was measured meanwhile counts as soon as the goal follows again.
  database.write('client_goals', { id, status: 'active', consent_state: null });
  // The goals that expected 0 have no reducer and so fall back to the latest reading, 80.
  expect(database.get('client_goals', id)?.current_value).toBe(expected || 80);
});

it("takes a day's steps once for a goal, though watch and phone both count them", () => {
  const database = new Database(new ServerClock());
  const { id } = database.write('client_goals', {
    ...{ user_id: 'mia', status: 'active', linked_metric_keys: '["steps"]', reducer: 'sum' },
  });
  database.onCommit((commits) => rollUpGoals(database, commits));
  for (const [source_id, value_number] of [
    ['watch', 10_000],
    ['phone', 7000],
  ] as const) {
    const measured_at = new Date(database.clock.now()).toISOString();
    const source = { source_id, source_type: 'health_connect' };
    database.write('metric_entries', {
      ...{ user_id: 'mia', metric_key: 'steps', measured_at, value_number },
      ...source,
    });
  }
  // One total for the day, not the 17,000 of both sources together.
  expect(database.get('client_goals', id)?.current_value).toBe(10_000);
});
