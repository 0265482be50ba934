// @vitest-environment jsdom
import { captureLog } from '@main/testing/captured-log';
import type { TableName } from '@shared/sdk/schema/tables';
import { afterAll, expect, it } from 'vitest';
import { ipc } from '@/lib/ipc';
import { CLIENT, ClientLife } from './client-life';
import { look, rewrittenDays } from './life-rules';
import { beginLife } from './trainer-actions';

const log = captureLog();
afterAll(() => log.release());

const WHERE = ['here', 'in another application'] as const;
/**
 * The last entry of a row is a function because the edit may need a date that exists only once a
 * life has begun; the entries without a parameter ignore the date they are given.
 */
const CLOSED = [
  ['habits', { name: 'Walk', schedule_kind: 'daily' }, () => ({ description: 'Outdoors' })],
  ['nutrition_plans', { data: { calories: 1900 } }, (end_date: string) => ({ end_date })],
  ['nutrition_plans', { data: { calories: 1900 } }, () => ({ activity_allowance_mode: 'off' })],
  ['nutrition_plans', { data: { calories: 1900 } }, () => ({ name: 'Autumn' })],
] as const;

// Four closed rows in two places make eight cases. The place goes first in each tuple, since the
// title fills its first gap with it.
it.each(CLOSED.flatMap((each) => WHERE.map((where) => [where, ...each] as const)))(
  'what had been closed before this computer knew it keeps its days when it is edited %s: %s',
  async (where, name, row, edit) => {
    const life = await ClientLife.begin();
    const table: TableName = name;
    const at = (day: string) => `${day}T09:00:00.000Z`;
    try {
      await beginLife(life);
      await life.letDaysPass(20);
      const [start_date, closed] = [life.day(-19), life.day(-5)];
      const known = { ...row, user_id: CLIENT, is_active: false, start_date };
      // Neither table's row carries an end date here, so the day of closing shows only in
      // updated_at, 14 days after the start.
      const stamps = { created_at: at(start_date), updated_at: at(closed) };
      // It takes the place of the one that the client has had since.
      for (const { id } of life.rows('nutrition_plans'))
        if (table === 'nutrition_plans') life.change(table, id, { deleted_at: at(closed) });
      const id = life.add(table, { ...known, ...stamps });
      await life.letDaysPass(3);
      // This has to be read before the edit, or there would be nothing to compare with.
      const before = await look(life);
      // Day -9 lies between the start at -19 and the closing at -5, so this end date would shorten
      // the time that the plan was held.
      const columns = edit(life.day(-9));
      if (where === 'here')
        await ipc.entity(name === 'habits' ? 'habits' : 'nutritionPlans').update(id, columns);
      else await life.changeElsewhere(table, id, columns);
      const rewritten = rewrittenDays(before, await look(life), life.today);
      // Comparing the lines themselves, not their number, makes a failure print what was
      // rewritten.
      expect(rewritten.flatMap(([, lines]) => lines)).toEqual([]);
    } finally {
      life.end();
    }
  },
);
