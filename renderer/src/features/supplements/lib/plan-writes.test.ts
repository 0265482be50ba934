/*
 * Runs createPlan and copyPlan against a stubbed bridge and compares the recorded writes. Each
 * test first sets the stored rows with storedBeside, then makes the call, then reads the same
 * array of writes. The plan is the first write and its items follow.
 */
import { expect, it, vi } from 'vitest';
import { ok, stubWrites } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { copyPlan, createPlan } from './plan-writes';

// Both functions throw without a selected company, so a session has to exist before they run.
signedIn();

/** The rows that are stored, where these items are those of each plan and template. */
function storedBeside(items: readonly object[]) {
  const row = {
    ...{ notes: 'With food', phase_id: 'phase', start_date: '2026-09-28' },
    ...{ created_at: '2026-09-28T09:00:00Z', status: 'completed' },
  };
  // The stub ignores the entity's name: any id is found, and plans and templates hold the same
  // items.
  vi.stubGlobal('api', {
    entity: () => ({
      get: async (id: string) => ok({ ...row, id }),
      getPageAdvanced: async () => ok({ items, total: items.length }),
    }),
  });
  return stubWrites();
}

it("copies a plan's notes and its dates as far from the start, but never sends a null rule", async () => {
  // The date lies three days after the source's start, 2026-09-28. A copy that starts on
  // 2026-10-12 therefore has it on 2026-10-15.
  const item = { id: 'a', name: 'a', rrule_string: null, specific_dates: ['2026-10-01'] };
  const writes = storedBeside([item]);
  const { id } = await copyPlan('contract', 'source', { startDate: '2026-10-12' });
  const plan = { status: 'active', notes: 'With food', start_date: '2026-10-12' };
  const copied = { plan_id: id, name: 'a', specific_dates: ['2026-10-15'] };
  expect(writes.map(({ fields }) => fields)).toEqual([expect.objectContaining(plan), copied]);
});

// The rule ends on 1 October and the plan would start on the 12th. The error names the item, so
// the trainer knows which one to change.
it('refuses a template of which a part would never be due, and stores nothing', async () => {
  const writes = storedBeside([
    { id: 'a', name: 'Zinc', rrule_string: 'FREQ=DAILY;UNTIL=20261001' },
  ]);
  const form = { status: 'active', sourceTemplateId: 'template', startDate: '2026-10-12' } as const;
  await expect(createPlan('contract', form)).rejects.toThrow('Zinc');
  expect(writes).toEqual([]);
});

// The item was added on 4 November. Daily until the 10th makes 7 doses, and from 4 January that
// lasts until the 10th. On Sundays until 29 November there are 4 doses, and the fourth Sunday of
// the copy is 31 January.
it.each([
  ['FREQ=DAILY', '20261110', '20270110'],
  ['FREQ=WEEKLY;BYDAY=SU', '20261129', '20270131'],
])('copies as many doses of %s as were added to a plan of five weeks', async (...example) => {
  const [rhythm, last, copied] = example;
  const rrule_string = `${rhythm};UNTIL=${last}T235959Z`;
  const item = { id: 'a', name: 'a', created_at: '2026-11-04T09:00:00Z', rrule_string };
  const writes = storedBeside([item]);
  await copyPlan('contract', 'source', { startDate: '2027-01-04' });
  expect(writes[1]?.fields).toMatchObject({ rrule_string: `${rhythm};UNTIL=${copied}T235959Z` });
});
