/*
 * Checks with a fake clock that the client's day follows the zone of the profile.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { useClientDay } from './use-client-day';

it("counts in UTC until the zone is known, then turns at the client's midnight", () => {
  // 14:59:30 UTC is 23:59:30 in Tokyo, so both zones still share 10 March; thirty seconds later
  // Tokyo turns to the 11th while UTC doesn't.
  vi.useFakeTimers({ now: new Date('2026-03-10T14:59:30Z') });
  onTestFinished(() => void vi.useRealTimers());
  const { result } = renderHook(() => useClientDay('yuki'));
  expect(result.current).toEqual({ today: '2026-03-10', timezone: 'UTC' });
  act(() => useLookupStore.getState().updateProfile({ id: 'yuki', timezone: 'Asia/Tokyo' }));
  expect(result.current).toEqual({ today: '2026-03-10', timezone: 'Asia/Tokyo' });
  act(() => void vi.advanceTimersByTime(30_000));
  expect(result.current.today).toBe('2026-03-11');
});
