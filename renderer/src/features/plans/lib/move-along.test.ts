/*
 * Runs moveAlong against a stubbed page bridge and compares what it writes. storedOn sets the day
 * and serves one plan with its items, and the returned list of writes is what the tests read after
 * the call. The cases cover when items move, how a corrected start is undone, and when a warning
 * is shown. The toast mock is shared, so a test that counts calls has to clear it first.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { ok, stubWrites } from '@/test/page-bridge';
import { moveAlong } from './move-along';

/**
 * vi.mock is hoisted above the imports, so the object that its factory returns must be hoisted
 * too, or it would not exist yet.
 */
const toast = vi.hoisted(() => ({ warning: vi.fn() }));
vi.mock('sonner', () => ({ toast }));

afterEach(() => vi.useRealTimers());

const LOADING = { id: 'loading', rrule_string: 'FREQ=DAILY;UNTIL=20261007T235959Z' };
const DAILY = { id: 'daily', rrule_string: 'FREQ=DAILY', specific_dates: null };
const ONCE = { id: 'once', rrule_string: null, specific_dates: ['2026-10-05'] };

/** What is stored, on this day, beside a plan and what is in it. */
function storedOn(today: string, plan: object, items: readonly object[]) {
  // Only Date is faked, so promises and timers run as usual. Noon UTC is the same calendar day in
  // zones from UTC-12 to UTC+11.
  vi.useFakeTimers({ now: new Date(`${today}T12:00:00Z`), toFake: ['Date'] });
  const getPageAdvanced = async () => ok({ items, total: items.length });
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(plan), getPageAdvanced }) });
  return stubWrites();
}

/**
 * The start goes from 1 to 15 October, 14 days: the last day of the 7th becomes the 21st, and the
 * single date of the 5th becomes the 19th. DAILY has neither, so no write is expected for it.
 */
const MOVED = [
  ['loading', { rrule_string: 'FREQ=DAILY;UNTIL=20261021T235959Z' }],
  ['once', { specific_dates: ['2026-10-19'] }],
];

it.each([
  ['before it begins', 'supplementPlanItems', '2026-09-30', MOVED],
  ['once it runs', 'supplementPlanItems', '2026-10-02', []],
  ['before its client sees it', 'workouts', '2026-10-02', MOVED],
] as const)('a plan that is put off %s takes along what ends on a date', async (...example) => {
  const [, entity, today, moved] = example;
  const plan = { id: 'plan', start_date: '2026-10-01' };
  const writes = storedOn(today, plan, [LOADING, DAILY, ONCE]);
  const change = { start_date: '2026-10-15' };
  await moveAlong(entity, 'ida', 'plan', change);
  expect(writes.map(({ id, fields }) => [id, fields])).toEqual([['plan', change], ...moved]);
});

it.each([
  ['2025-10-01', '2026-10-01', '2026-09-30'],
  ['2026-09-29', '2026-10-08', '2026-09-30'],
  ['2026-10-20', '2026-10-08', '2026-09-30'],
  // A plan that runs keeps its days.
  ['2026-10-12', '2026-10-01', '2026-10-05'],
  ['2026-10-12', '2026-10-07', '2026-10-05'],
])(
  'a start mistyped as %s ends, once it is %s, where one change on %s would have',
  async (mistyped, meant, today) => {
    const after = async (...changes: readonly object[]) => {
      // Copied per run, since the writes are assigned onto these rows and the constants serve the
      // other run and the other cases.
      const rows = [{ id: 'plan', start_date: '2026-10-01' }, LOADING, ONCE].map((row) => ({
        ...row,
      }));
      // Kept across the changes of one run. It is how a later start finds the one that the items
      // still belong to.
      const leftBehind = new Map();
      for (const change of changes) {
        // Each change reads the rows as the one before left them, the plan first and its items
        // after it.
        const [plan = {}, ...items] = rows;
        const writes = storedOn(today, { ...plan }, items);
        await moveAlong('supplementPlanItems', 'ida', 'plan', change, leftBehind);
        for (const { id, fields } of writes)
          Object.assign(rows.find((row) => row.id === id) ?? {}, fields);
      }
      return rows;
    };
    // The change of the end comes between the two starts, so the remembered start must outlast a
    // change that has no start_date.
    const [end, start] = [{ end_date: '2027-12-31' }, { start_date: meant }];
    expect(await after({ start_date: mistyped }, end, start)).toEqual(await after(end, start));
  },
);

it.each([
  ['a new start', { start_date: '2026-10-01' }, 1],
  ['a new end', { end_date: '2026-12-01' }, 0],
  ['the start that it had without a date', { start_date: '2026-09-30' }, 0],
])('tells of last days that stay with %s', async (_, change, times) => {
  // Without a start date the plan counts from the day of its creation, 30 September, so on 5
  // October it already runs. The last day of LOADING, the 7th, is still ahead and worth a warning
  // if the start really changes.
  storedOn('2026-10-05', { id: 'plan', created_at: '2026-09-30T12:00:00Z' }, [LOADING]);
  toast.warning.mockClear();
  await moveAlong('supplementPlanItems', 'ida', 'plan', change);
  expect(toast.warning).toHaveBeenCalledTimes(times);
});
