/*
 * Checks how time spent on tabs becomes spans and minutes, with a fake clock that the tests move
 * by hand. Some tests drive the tracking store directly, others mount the tracker and let focus,
 * idle reports and tab changes start and stop the timer. Spans stay in the store until they are
 * drained, so each test begins with a reset account.
 */
import { act, render, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { clientTab } from '@/lib/tabs/tab-requests';
import { featureAreaForTab } from '@/lib/tabs/tab-types';
import { resetAccount } from '@/stores/account-reset';
import { useActivityTrackingStore } from '@/stores/activity-tracking-store';
import { useLayoutStore } from '@/stores/layout-store';
import { stubBridge } from '@/test/page-bridge';
import { DwellTimeTracker } from './dwell-time-tracker';
import { useActiveTabTracker } from './use-active-tab-tracker';

const store = () => useActivityTrackingStore.getState();

beforeEach(() => {
  // The clock starts at midnight UTC, so the times in the spans read as offsets from the start.
  vi.useFakeTimers({ now: Date.UTC(2031, 0, 1) });
  resetAccount();
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
});
afterEach(() => void vi.useRealTimers());

it('cuts a long span into pieces that join', () => {
  store().startTimer(null, 'admin');
  // 150 minutes are 9000 seconds, which come out as pieces of 3600, 3600 and 1800, each starting
  // where the one before ends.
  vi.advanceTimersByTime(150 * 60_000);
  store().startTimer('c1', 'goals');
  store().stopTimer();
  expect(
    store()
      .drainPending()
      .map((span) => [span.started_at.slice(11, 16), span.duration_seconds]),
  ).toEqual([
    ['00:00', 3600],
    ['01:00', 3600],
    ['02:00', 1800],
  ]);
  // Time without a client is kept under the empty key. The span of c1 is stopped in the moment it
  // starts and counts 0 minutes.
  expect(store().getTrackedMinutes()).toEqual({ '': { admin: 150 }, c1: { goals: 0 } });
});

it('pauses while the user is idle, and keeps the spans of a failed upload', async () => {
  let tellIdle = (_idle: boolean) => {};
  // Only the first upload is rejected; later calls return undefined, which the caller accepts as
  // success.
  const enqueueScreenTimeEvents = vi.fn().mockRejectedValueOnce(new Error('No handler'));
  stubBridge({
    enqueueScreenTimeEvents,
    onScreenTimeIdle(listener: typeof tellIdle) {
      tellIdle = listener;
      return () => {};
    },
  });
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
  const open = (id: string) => act(() => void useLayoutStore.getState().openTab(clientTab(id, id)));
  render(<DwellTimeTracker />);
  open('c1');
  vi.advanceTimersByTime(5000);
  tellIdle(true);
  tellIdle(false);
  // The async variant also lets promises settle, so the failed upload puts its span back before
  // the next one. These nine idle seconds appear in neither span.
  await vi.advanceTimersByTimeAsync(9000);
  open('c2');
  vi.advanceTimersByTime(7000);
  tellIdle(true);
  expect(enqueueScreenTimeEvents.mock.lastCall?.[0]).toMatchObject([
    { client_id: 'c1', feature_area: 'progress_review', duration_seconds: 5 },
    { client_id: 'c2', duration_seconds: 7 },
  ]);
});

it('books nothing until somebody looks at the window', () => {
  vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  render(<DwellTimeTracker />);
  vi.advanceTimersByTime(25_000);
  expect(store().active).toBeNull();
  window.dispatchEvent(new Event('focus'));
  vi.advanceTimersByTime(2000);
  store().stopTimer();
  expect(store().drainPending()).toMatchObject([{ duration_seconds: 2 }]);
});

it.each(['tick', 'stopTimer'] as const)('books no sleep when %s comes first after it', (first) => {
  render(<DwellTimeTracker />);
  vi.advanceTimersByTime(70_000);
  // Moves the clock by three days without firing a timer, as a sleeping computer would. The last
  // tick came at 60 seconds, so 60 of the 70 are booked and the days are not.
  vi.setSystemTime(Date.now() + 3 * 86_400_000);
  store()[first]();
  store().stopTimer();
  expect(store().drainPending()).toMatchObject([{ duration_seconds: 60 }]);
  expect(store().getTrackedMinutes()['']).toEqual({ admin: 1 });
});

it("follows a popped-out window's one tab", () => {
  const tab = { tabId: 't', tabType: 'nutrition-plan', tabParams: { clientId: 'c1' }, title: '' };
  renderHook(() => useActiveTabTracker({ isDetached: true, ...tab }));
  expect(store().active).toMatchObject({ clientId: 'c1', area: 'nutrition_management' });
});

it.each([
  ['workout-session', 'session_delivery'],
  ['workout-template', 'plan_management'],
  ['survey-responses', 'progress_review'],
  ['survey-builder', 'plan_management'],
  ['admin-client-groups', 'admin'],
])('counts %s as %s', (type, area) => expect(featureAreaForTab(type)).toBe(area));
