/*
 * Tests the calendar hook against a stubbed bridge: when the client's day changes, when a read
 * fails, and when a move cannot be saved. In the first two the point is that `days` stays
 * undefined rather than showing days composed from stale or missing facts.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { toast } from 'sonner';
import { expect, it, onTestFinished, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { useClientCalendar } from './use-client-calendar';

const noRows = async () => ok({ items: [], total: 0 });
const WEEK = { from: '2026-08-03', to: '2026-08-09' };

it('shows no day by what was read on an earlier one, when nothing was missed yet', async () => {
  // Fakes only `Date`; the timers stay real, as `waitFor` and the queries need them to run.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-08-04T10:00:00Z') });
  onTestFinished(() => void vi.useRealTimers());
  const lists = ['sessions', 'diary', 'doses', 'habitCompletions', 'surveyAnswers', 'metrics'];
  const others = ['activeEnergy', 'overrides', 'notes'];
  const facts = ok(Object.fromEntries([...lists, ...others].map((name) => [name, []])));
  // Never settles. The first call answers with empty facts and the next one hangs, so the state
  // after the day has changed can be observed before new facts arrive.
  const unanswered = new Promise<never>(() => {});
  stubBridge({
    clientActivityCalendarFacts: vi.fn(() => unanswered).mockResolvedValueOnce(facts as never),
  });
  vi.stubGlobal('api', { entity: () => ({ getPage: noRows, getPageAdvanced: noRows }) });
  const { result } = renderHook(() => useClientCalendar('c', WEEK), withCache());
  await waitFor(() => expect(result.current.days).toBeDefined());
  vi.setSystemTime(new Date('2026-08-07T10:00:00Z'));
  // Regaining focus is what makes the hook notice that the date has moved on.
  act(() => void window.dispatchEvent(new Event('focus')));
  expect(result.current.today).toBe('2026-08-07');
  expect(result.current.days).toBeUndefined();
});

it('composes no day from a failed read, and reports a move that could not be saved', async () => {
  const shown = vi.spyOn(toast, 'error').mockReturnValue(1);
  onTestFinished(() => shown.mockRestore());
  const failure = { success: false, error: 'The disk is full' };
  const update = vi.fn(async () => failure);
  stubBridge({ clientActivityCalendarFacts: async () => failure });
  vi.stubGlobal('api', { entity: () => ({ getPage: noRows, getPageAdvanced: noRows, update }) });
  const { result } = renderHook(() => useClientCalendar('c', WEEK), withCache());
  await waitFor(() => expect(result.current.error).not.toBeNull());
  expect(result.current.days).toBeUndefined();

  // Forgets any messages shown for the failed read, so that the wait below can only be satisfied
  // by the failed move.
  shown.mockClear();
  act(() => result.current.reschedule('s', '2026-08-03'));
  await waitFor(() => expect(shown).toHaveBeenCalled());
  // The day is sent as midnight in UTC, whatever the zone of the machine that runs the test.
  expect(update).toHaveBeenCalledWith('s', { scheduled_date: '2026-08-03T00:00:00.000Z' });
});
