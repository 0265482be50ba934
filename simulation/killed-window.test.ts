// @vitest-environment jsdom
import { isDeepStrictEqual } from 'node:util';
import { captureLog } from '@main/testing/captured-log';
import { testId } from '@main/testing/test-id';
import { copiedColumns } from '@shared/training/copied-plan';
import { afterAll, expect, it, vi } from 'vitest';
import { assignNutritionPlan } from '@/features/nutrition/lib/assign-plan';
import { createNutritionPlan } from '@/features/nutrition/lib/create-plan';
import { moveAlong } from '@/features/plans/lib/move-along';
import { copyPlan, createPlan } from '@/features/supplements/lib/plan-writes';
import { assignPlan } from '@/features/workouts/lib/assign-plan';
import { ipc } from '@/lib/ipc';
import { createQueryClient } from '@/lib/query/query-client';
import { CLIENT, ClientLife } from './client-life';

const log = captureLog();
afterAll(() => log.release());

/**
 * The three plans in `begin` share PLAN as their id, each in a table of its own, so one constant
 * serves whichever kind an action copies or puts off.
 */
const [CONTRACT, TEMPLATE, PLAN] = [testId(11), testId(12), testId(13)];
const PERIOD = { startDate: '2026-03-09', endDate: '' };
const DAYS = ['Push', 'Pull', 'Legs'];
const dated = { specific_dates: ['2026-03-12'] };
const entry = { kind: 'activity', activity_type: 'running', order_index: 0, prescription: {} };
const data = { type: 'weekly-pattern', days: [{ calories: 1900 }, { calories: 2200 }] };

/** A client who has a plan of each kind from next week on, and the templates of three others. */
async function begin(): Promise<ClientLife> {
  const life = await ClientLife.begin();
  life.add('client_contracts', { id: CONTRACT, client_id: CLIENT, status: 'active' });
  const plan = {
    ...{ id: PLAN, user_id: CLIENT, client_contract_id: CONTRACT, name: 'Plan' },
    ...{ start_date: life.day(7), published_at: new Date().toISOString() },
  };
  life.add('workout_plans', plan);
  life.add('nutrition_plans', { ...plan, data });
  // The undefined name takes out the one that comes with the shared columns, and this plan carries
  // a status that the other two don't have.
  life.add('supplement_plans', { ...plan, name: undefined, status: 'active' });
  life.add('supplement_templates', { id: TEMPLATE, name: 'Template' });
  life.add('nutrition_templates', { id: TEMPLATE, name: 'Template', data });
  const workouts = DAYS.map((name) => ({ name, ...dated, exercises: [entry] }));
  life.add('workout_templates', { id: TEMPLATE, name: 'Template', data: { workouts } });
  // Three rounds of four rows, so that an action has several rows to write and could be stopped
  // between two of them.
  for (const [day_index, name] of DAYS.entries()) {
    const day = { name, day_index, ...dated };
    const workout_id = life.add('workouts', { ...day, workout_plan_id: PLAN, user_id: CLIENT });
    life.add('workout_exercises', { ...entry, workout_id, user_id: CLIENT });
    life.add('supplement_plan_items', { name, ...dated, plan_id: PLAN, user_id: CLIENT });
    life.add('supplement_template_items', { name, template_id: TEMPLATE });
  }
  return life;
}

const TABLES = [
  ...(['workout_plans', 'workouts', 'workout_exercises', 'nutrition_plans'] as const),
  ...(['supplement_plans', 'supplement_plan_items'] as const),
];

/** All that the client has been given. */
const given = (life: ClientLife) =>
  TABLES.flatMap((table) =>
    life.rows(table).map((row) => {
      // The start is put in front by hand, so that putting a plan off shows up in the text of its
      // row. Tables without that column leave the place empty.
      const start = 'start_date' in row ? row.start_date : '';
      return `${table} ${start} ${JSON.stringify(copiedColumns(table, row))}`;
    }),
  ).sort();

/** Runs an action in a window that is killed after so many of its requests. */
async function killedAfter(requests: number, action: () => Promise<unknown>): Promise<void> {
  // `left` is one budget for all wrapped calls together. The empty `kill` is replaced at once,
  // because a promise runs its executor before the constructor returns.
  let [left, kill] = [requests, () => {}];
  const death = new Promise<void>((resolve) => {
    kill = resolve;
  });
  const mortal = (calls: object = {}) =>
    Object.fromEntries(
      Object.entries(calls).map(([name, call]) => [
        name,
        (...args: unknown[]) => {
          // The count is compared before it is lowered: with 2 requests the first two calls go
          // through and the third kills the window, and with 0 the very first call does.
          if (left-- > 0) return call(...args);
          kill();
          // A promise that stays pending leaves the action hanging at this call. An error instead
          // would let its own error handling run, which a killed window can't do.
          return new Promise(() => {});
        },
      ]),
    );
  const { api, desktopApi } = window;
  vi.stubGlobal('api', { entity: (name: 'tasks') => mortal(api?.entity(name)) });
  vi.stubGlobal('desktopApi', mortal(desktopApi));
  // An action that needs no more requests than it was given wins the race and simply completes.
  // Otherwise `death` ends the wait, as the action itself won't return.
  await Promise.race([action(), death]);
  // The real bridges must be back before the caller repeats the action, or the second attempt
  // would hang as well.
  vi.stubGlobal('api', api);
  vi.stubGlobal('desktopApi', desktopApi);
}

const template = { mode: 'template', id: TEMPLATE, name: 'Template', description: null } as const;
const copy = { mode: 'copy', id: PLAN, language: 'en' } as const;
const workout = (source: typeof template | typeof copy) =>
  assignPlan(createQueryClient(), CONTRACT, source, PERIOD);
const nutrition = (source: typeof template | typeof copy) =>
  assignNutritionPlan(createNutritionPlan, {
    contractId: CONTRACT,
    source,
    today: '2026-03-02',
    ...PERIOD,
  });
const LATER = { start_date: '2026-03-16' };

const ACTIONS = {
  'assigning workouts': () => workout(template),
  'copying workouts': () => workout(copy),
  'putting off workouts': () => moveAlong('workouts', CLIENT, PLAN, LATER),
  'assigning meals': () => nutrition(template),
  'copying meals': () => nutrition(copy),
  'putting off meals': () => ipc.entity('nutritionPlans').update(PLAN, LATER),
  'assigning supplements': () =>
    createPlan(CONTRACT, { status: 'active', sourceTemplateId: TEMPLATE, ...PERIOD }),
  'copying supplements': () => copyPlan(CONTRACT, PLAN, PERIOD),
  'putting off supplements': () => moveAlong('supplementPlanItems', CLIENT, PLAN, LATER),
};

it.each(Object.entries(ACTIONS))(
  '%s is done whole or not at all when the window is killed meanwhile, and then works',
  async (_, action) => {
    const unharmed = await begin();
    const before = given(unharmed);
    await action();
    const after = given(unharmed);
    // An action without any effect would pass every comparison below, so the undisturbed run has
    // to change something first.
    expect(after).not.toEqual(before);
    unharmed.end();
    for (let requests = 0; requests <= 10; requests++) {
      const life = await begin();
      await killedAfter(requests, action);
      // If nothing has been written, the action is repeated as a trainer would do it. Anything
      // else must already equal the finished state, so a half-written plan fails the next line: it
      // is neither `before` nor `after`.
      if (isDeepStrictEqual(given(life), before)) await action();
      expect(given(life), `killed after ${requests} requests`).toEqual(after);
      life.end();
    }
  },
);
