/*
 * Checks that a label from `useAgingLabel` changes with the day, on a clock that the test moves by
 * hand.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { formatDateSeparator } from '@/features/chat/lib/message-time';
import { i18n } from '@/i18n';
import { useAgingLabel } from './use-aging-label';

afterEach(() => vi.useRealTimers());

it('turns today into yesterday at midnight, and leaves no timer behind', () => {
  // Months count from 0, so this is 6 May at 23:59, and the 60,000 ms below end exactly at
  // midnight.
  const lateEvening = new Date(2024, 4, 6, 23, 59);
  vi.useFakeTimers({ now: lateEvening, toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  const { result, unmount } = renderHook(() =>
    useAgingLabel(() => formatDateSeparator(lateEvening)),
  );
  expect(result.current).toBe(i18n.t('common.today'));
  act(() => void vi.advanceTimersByTime(60_000));
  expect(result.current).toBe(i18n.t('chat.time.yesterday'));
  unmount();
  expect(vi.getTimerCount()).toBe(0);
});
