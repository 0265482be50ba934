import { renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { withCache } from '@/test/with-cache';
import { useMoveAlong } from './use-move-along';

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
    '2026-09-30',
    [
      ['loading', { rrule_string: 'FREQ=DAILY;UNTIL=20261021T235959Z' }],
      ['once', { specific_dates: ['2026-10-19'] }],
    ],
  ],
  ['once it runs', '2026-10-01', []],
])('a plan that is put off %s takes along what ends on a date', async (_case, today, written) => {
  vi.useFakeTimers({ now: new Date(`${today}T12:00:00Z`), toFake: ['Date'] });
  const items = [LOADING, DAILY, ONCE];
  const update = vi.fn(async (id: string) => ({ success: true, data: { id } }));
  const getPageAdvanced = async () => ({ success: true, data: { items, total: items.length } });
  vi.stubGlobal('api', { entity: () => ({ update, getPageAdvanced }) });
  const { result } = renderHook(() => useMoveAlong('supplementPlanItems', 'ida'), withCache());
  const plan = { id: 'plan', name: 'Creatine', active: true, listStartDate: '2026-10-01' };
  await result.current(plan, { start_date: '2026-10-15' });
  expect(update.mock.calls).toEqual(written);
});

it('a start that was mistyped, and corrected, leaves every last day where it was', async () => {
  vi.useFakeTimers({ now: new Date('2026-09-30T12:00:00Z'), toFake: ['Date'] });
  const items = [{ ...LOADING }];
  const update = async (_id: string, updates: object) => ({
    success: true,
    data: Object.assign(items[0] ?? {}, updates),
  });
  const getPageAdvanced = async () => ({ success: true, data: { items, total: items.length } });
  vi.stubGlobal('api', { entity: () => ({ update, getPageAdvanced }) });
  const { result } = renderHook(() => useMoveAlong('supplementPlanItems', 'ida'), withCache());
  const plan = { id: 'plan', name: 'Creatine', active: true };
  await result.current({ ...plan, listStartDate: '2026-10-01' }, { start_date: '2025-10-01' });
  await result.current({ ...plan, listStartDate: '2025-10-01' }, { start_date: '2026-10-01' });
  expect(items).toEqual([LOADING]);
});
