import { afterEach, expect, it, vi } from 'vitest';
import { signedIn } from '@/test/signed-in';
import {
  changePlanStatus,
  copyPlan,
  createPlan,
  deleteSupplementPlanWithItems,
} from './plan-writes';

signedIn();
afterEach(() => vi.unstubAllGlobals());

const FROM_TEMPLATE = { status: 'active', sourceTemplateId: 'template' } as const;
const ITEMS = ['a', 'b', 'c'].map((name) => ({
  id: name,
  name,
  rrule_string: null,
  specific_dates: ['2026-10-01'],
}));

/** A bridge that refuses the named requests and records the writes that it takes. */
function bridgeRefusing(...refused: string[]) {
  const writes: string[] = [];
  const created: object[] = [];
  const reply = (request: string, data: unknown) => {
    if (refused.includes(request)) return { success: false, error: `${request} failed` };
    if (request !== 'read') writes.push(request);
    return { success: true, data };
  };
  vi.stubGlobal('api', {
    entity: () => ({
      get: async (id: string) => ({
        success: true,
        data: {
          ...{ id, notes: 'With food', phase_id: 'phase' },
          ...{ status: 'completed', archived_at: '2026-10-04T09:00:00Z' },
        },
      }),
      update: async (id: string, row: { status: string }) =>
        reply(`update ${id} ${row.status}`, row),
      getPageAdvanced: async () => reply('read', { items: ITEMS, total: ITEMS.length }),
      delete: async (id: string) => reply(`delete ${id}`, true),
      async create(row: { name?: string }) {
        created.push(row);
        return reply(`create ${row.name ?? 'plan'}`, { id: row.name ?? 'plan' });
      },
    }),
  });
  return { writes, created };
}

const BEGUN = ['create plan', 'create a', 'create b'];

it.each([
  [['read'], { message: 'read failed' }, []],
  [['create c'], { message: 'create c failed' }, [...BEGUN, 'delete a', 'delete b', 'delete plan']],
  [['create c', 'delete b'], { planId: 'plan' }, [...BEGUN, 'delete a']],
])('leaves no unnamed plan behind when %o fails', async (refused, error, expected) => {
  const { writes } = bridgeRefusing(...refused);
  await expect(createPlan('contract', FROM_TEMPLATE)).rejects.toMatchObject(error);
  expect(writes).toEqual(expected);
});

it("copies a plan's notes and dates, but never sends a null rule", async () => {
  const { created } = bridgeRefusing();
  await copyPlan('contract', 'source', { startDate: '2026-10-01' });
  expect(created[0]).toMatchObject({
    status: 'active',
    notes: 'With food',
    start_date: '2026-10-01',
  });
  expect(created[1]).toMatchObject({ plan_id: 'plan', specific_dates: ['2026-10-01'] });
  expect(created[1]).not.toHaveProperty('rrule_string');
});

it.each([
  ['2026-10-05', ['update plan active']],
  ['2026-10-06', ['create plan', 'create a', 'create b', 'create c']],
])('a plan closed on the 4th runs again on %s', async (today, expected) => {
  const { writes, created } = bridgeRefusing();
  const day = { today, timezone: 'UTC', terms: new Map() };
  expect(Boolean(await changePlanStatus('contract', 'plan', 'active', day))).toBe(
    created.length > 0,
  );
  expect(writes).toEqual(expected);
  if (created[0]) expect(created[0]).toMatchObject({ start_date: today, phase_id: 'phase' });
});

it('lets a closed plan run again once, and then its latest successor', async () => {
  const closed = { status: 'completed', archived_at: '2026-10-04T09:00:00Z' };
  const tables = {
    supplementPlans: new Map<string, object>([['plan', { id: 'plan', user_id: 'kim', ...closed }]]),
    supplementPlanItems: new Map<string, object>(),
  };
  vi.stubGlobal('api', {
    entity(name: keyof typeof tables) {
      const rows = tables[name];
      const write = (id: string, changes: object) => {
        const row = { ...rows.get(id), ...changes, id };
        rows.set(id, row);
        return { success: true, data: row };
      };
      return {
        get: async (id: string) => ({ success: true, data: rows.get(id) ?? null }),
        getPageAdvanced: async () => ({
          success: true,
          data: { items: live(rows), total: live(rows).length },
        }),
        update: async (id: string, changes: object) => write(id, changes),
        // Of a row that was deleted, the server keeps what the new one doesn't name.
        create: async (row: { id?: string }) =>
          write(row.id ?? crypto.randomUUID(), { ...row, deleted_at: null }),
      };
    },
  });
  const live = (rows: ReadonlyMap<string, object>) =>
    [...rows.values()].filter((row) => !('deleted_at' in row && row.deleted_at));
  const plans = () => [...tables.supplementPlans.values()];
  const terms = new Map([['old', { from: null, to: '2026-11-30' }]]);
  const runAgainOn = (today: string) =>
    changePlanStatus(today < '2026-12' ? 'old' : 'new', 'plan', 'active', {
      ...{ today, timezone: 'UTC', terms },
    });

  await runAgainOn('2026-10-10');
  await runAgainOn('2026-10-20');
  expect(plans()).toMatchObject([{ status: 'completed' }, { start_date: '2026-10-10' }]);

  const [, successor] = tables.supplementPlans.keys();
  tables.supplementPlans.set(successor ?? '', { ...plans()[1], ...closed });
  await runAgainOn('2026-11-01');
  await runAgainOn('2026-11-02');
  expect(plans()).toMatchObject([closed, closed, { status: 'active', start_date: '2026-11-01' }]);

  // The contract of the second one is over, and with it the plan.
  await runAgainOn('2026-12-05');
  expect(plans().slice(3)).toMatchObject([{ start_date: '2026-12-05' }]);

  const last = { ...plans()[3], ...closed, end_date: '2026-12-08', deleted_at: '2026-12-10' };
  tables.supplementPlans.set([...tables.supplementPlans.keys()][3] ?? '', last);
  await runAgainOn('2026-12-20');
  expect(plans().slice(3)).toMatchObject([
    { start_date: '2026-12-20', archived_at: null, end_date: null },
  ]);
});

it('deletes the items before their plan', async () => {
  const { writes } = bridgeRefusing();
  await deleteSupplementPlanWithItems('plan');
  expect(writes).toEqual(['delete a', 'delete b', 'delete c', 'delete plan']);
});
