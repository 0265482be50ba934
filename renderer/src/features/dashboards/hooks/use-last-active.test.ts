/*
 * Checks how the hook words a client's last activity, first with records from an earlier day and
 * then with fresh ones. The clock, the time zone and the sync store are all set before the hook
 * renders, since its answer depends on them.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useSyncStore } from '@/stores/sync-store';
import { useLastActive } from './use-last-active';

it('calls no day the last one that was counted from an earlier fetch, in any time zone', () => {
  vi.stubEnv('TZ', 'America/New_York');
  vi.useFakeTimers({ now: Date.parse('2027-03-03T10:00:00-05:00') });
  // Eight in the evening of 1 March in New York is already 2 March in UTC, so the two calendars
  // disagree about the day of the fetch.
  const recordsFetchedAt = new Date('2027-03-01T20:00:00-05:00').toISOString();
  useSyncStore.getState().setSyncState({ recordsFetchedAt });
  const { result } = renderHook(useLastActive);
  const activePlans = { workout: true, nutrition: true, supplement: false };
  // The count of 0 was right at the fetch, two days before the faked present, so the date is
  // expected in its place.
  const client = { activePlans, daysSinceActive: 0, lastActive: '2027-03-01T12:00:00-05:00' };
  expect(result.current(client)).toBe('01.03.2027');
  const never = { activePlans, daysSinceActive: null, lastActive: null };
  expect(result.current(never)).toBe('—');
  // The hook has to render again after the store changes, or `result.current` would still be the
  // old function.
  act(() => {
    const now = new Date().toISOString();
    useSyncStore.getState().setSyncState({ recordsFetchedAt: now });
  });
  expect(result.current(never)).toBe('kein Training in 90 Tagen eingetragen');
  const onDiet = { ...never, activePlans: { ...activePlans, workout: false } };
  expect(result.current(onDiet)).toBe('kein aktueller Trainingsplan');
  const byHerself = { ...onDiet, daysSinceActive: 2 };
  expect(result.current(byHerself)).toBe('vor 2 Tagen · kein aktueller Trainingsplan');
});
