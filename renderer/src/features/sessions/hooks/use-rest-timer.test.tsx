/*
 * Checks the countdown on a faked clock, which can be moved with or without firing ticks.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useRestTimer } from './use-rest-timer';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('counts the time that the machine slept, and stops ticking at the end', () => {
  const { result } = renderHook(useRestTimer);
  act(() => result.current.startRest(90));
  expect(result.current).toMatchObject({ restRemaining: 90, restProgress: 0 });

  // Moves the clock without firing the interval, as sleep does; the next tick then finds 45 of the
  // 90 seconds gone.
  vi.setSystemTime(Date.now() + 44_000);
  act(() => void vi.advanceTimersByTime(1000));
  expect(result.current).toMatchObject({ restRemaining: 45, restProgress: 0.5 });

  act(() => void vi.advanceTimersByTime(45_000));
  expect(result.current).toMatchObject({ isResting: false, restProgress: 1 });
  expect(vi.getTimerCount()).toBe(0);
});
