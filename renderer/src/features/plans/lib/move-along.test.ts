import { afterEach, expect, it, vi } from 'vitest';
import { moveAlong } from './move-along';

const toast = vi.hoisted(() => ({ warning: vi.fn() }));
vi.mock('sonner', () => ({ toast }));

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const LOADING = { id: 'loading', rrule_string: 'FREQ=DAILY;UNTIL=20261007T235959Z' };
const DAILY = { id: 'daily', rrule_string: 'FREQ=DAILY', specific_dates: null };
const ONCE = { id: 'once', rrule_string: null, specific_dates: ['2026-10-05'] };

it.each([
  [
    'before it begins',
    'supplementPlanItems',
    '2026-09-30',
    [
      ['loading', { rrule_string: 'FREQ=DAILY;UNTIL=20261021T235959Z' }],
      ['once', { specific_dates: ['2026-10-19'] }],
    ],
  ],
  ['once it runs', 'supplementPlanItems', '2026-10-02', []],
  [
    'before its client sees it',
    'workouts',
    '2026-10-02',
    [
      ['loading', { rrule_string: 'FREQ=DAILY;UNTIL=20261021T235959Z' }],
      ['once', { specific_dates: ['2026-10-19'] }],
    ],
  ],
] as const)('a plan that is put off %s takes along what ends on a date', async (...example) => {
  const [, entity, today, written] = example;
  vi.useFakeTimers({ now: new Date(`${today}T12:00:00Z`), toFake: ['Date'] });
  const items = [LOADING, DAILY, ONCE];
  const update = vi.fn(async (id: string) => ({ success: true, data: { id } }));
  const getPageAdvanced = async () => ({ success: true, data: { items, total: items.length } });
  vi.stubGlobal('api', { entity: () => ({ update, getPageAdvanced }) });
  const plan = { id: 'plan', name: 'Creatine', active: true, listStartDate: '2026-10-01' };
  await moveAlong(entity, 'ida', plan, { start_date: '2026-10-15' });
  expect(update.mock.calls).toEqual(written);
});

it.each([
  ['last year', 'upcoming', '2026-09-30', '2025-10-01'],
  ['next year', 'upcoming', '2026-09-30', '2027-10-01'],
  ['today', 'upcoming', '2026-09-30', '2026-09-30'],
  ['next week', 'running', '2026-10-05', '2026-10-12'],
])(
  'a start mistyped as %s, and corrected, keeps the last days of an %s plan',
  async (...example) => {
    const [, , today, mistyped] = example;
    vi.useFakeTimers({ now: new Date(`${today}T12:00:00Z`), toFake: ['Date'] });
    const items = [{ ...LOADING }];
    const update = async (_id: string, updates: object) => ({
      success: true,
      data: Object.assign(items[0] ?? {}, updates),
    });
    const getPageAdvanced = async () => ({ success: true, data: { items, total: items.length } });
    vi.stubGlobal('api', { entity: () => ({ update, getPageAdvanced }) });
    const plan = { id: 'plan', name: 'Creatine', active: true };
    for (const [from, to] of [
      ['2026-10-01', mistyped],
      [mistyped, '2026-10-01'],
    ]) {
      // The mistake may be noticed only when the client is opened again.
      const shown = { ...plan, listStartDate: from };
      await moveAlong('supplementPlanItems', 'ida', shown, { start_date: to });
    }
    expect(items).toEqual([LOADING]);
  },
);

it.each([
  ['a new start', '2026-10-01', 1],
  ['a new end, though it was assigned later than made', null, 0],
  ['the start that it had without a date', '2026-09-30', 0],
])('tells of last days that stay with %s', async (_, start_date, times) => {
  vi.useFakeTimers({ now: new Date('2026-10-05T12:00:00Z'), toFake: ['Date'] });
  const getPageAdvanced = async () => ({ success: true, data: { items: [LOADING], total: 1 } });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  toast.warning.mockClear();
  const plan = { id: 'plan', name: 'Creatine', active: true, listStartDate: '2026-10-02' };
  const saved = { start_date, created_at: '2026-09-30T12:00:00Z' };
  await moveAlong('supplementPlanItems', 'ida', plan, saved);
  expect(toast.warning).toHaveBeenCalledTimes(times);
});
