import { afterEach, expect, it, vi } from 'vitest';
import { signedIn } from '@/test/signed-in';
import { copyPlan, createPlan } from './plan-writes';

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
function bridgeRefusing(refused: readonly string[] = [], items: readonly object[] = ITEMS) {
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
          ...{ id, notes: 'With food', phase_id: 'phase', start_date: '2026-09-28' },
          created_at: '2026-09-28T09:00:00Z',
          ...{ status: 'completed', archived_at: '2026-10-04T09:00:00Z' },
        },
      }),
      update: async (id: string, row: { status: string }) =>
        reply(`update ${id} ${row.status}`, row),
      getPageAdvanced: async () => reply('read', { items, total: items.length }),
      delete: async (id: string) => reply(`delete ${id}`, true),
      async create(row: { name?: string }) {
        created.push(row);
        return reply(`create ${row.name ?? 'plan'}`, { ...row, id: row.name ?? 'plan' });
      },
    }),
  });
  return { writes, created };
}

const BEGUN = ['create plan', 'create a', 'create b'];

it.each([
  [['read'], { message: 'read failed' }, []],
  [['create c'], { message: 'create c failed' }, [...BEGUN, 'delete plan']],
  [['create c', 'delete plan'], { planId: 'plan' }, BEGUN],
])('leaves no unnamed plan behind when %o fails', async (refused, error, expected) => {
  const { writes } = bridgeRefusing(refused);
  await expect(createPlan('contract', FROM_TEMPLATE)).rejects.toMatchObject(error);
  expect(writes).toEqual(expected);
});

it("copies a plan's notes and its dates as far from the start, but never sends a null rule", async () => {
  const { created } = bridgeRefusing();
  await copyPlan('contract', 'source', { startDate: '2026-10-12' });
  expect(created[0]).toMatchObject({
    status: 'active',
    notes: 'With food',
    start_date: '2026-10-12',
  });
  expect(created[1]).toMatchObject({ plan_id: 'plan', specific_dates: ['2026-10-15'] });
});

it.each([
  ['FREQ=DAILY', '20261110', '20270110'],
  ['FREQ=WEEKLY;BYDAY=SU', '20261129', '20270131'],
])('copies as many doses of %s as were added to a plan of five weeks', async (...example) => {
  const [rhythm, last, copied] = example;
  const rrule_string = `${rhythm};UNTIL=${last}T235959Z`;
  const item = { id: 'a', name: 'a', created_at: '2026-11-04T09:00:00Z', rrule_string };
  const { created } = bridgeRefusing([], [item]);
  await copyPlan('contract', 'source', { startDate: '2027-01-04' });
  expect(created[1]).toMatchObject({ rrule_string: `${rhythm};UNTIL=${copied}T235959Z` });
});
