/*
 * Drives the recorder on fake timers against a page whose visibility, clock offset and long tasks
 * the tests set by hand, then reads back the batches it sent. Frames and the interval still come
 * from `pageEnvironment`, so advancing the fake timers is what moves a measurement forward. The
 * last test goes through `installDesktopPerformance` and a stubbed bridge instead.
 */
import type { DesktopRendererPerformanceBatch } from '@shared/performance/timing';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { installDesktopPerformance, onDesktopPerformanceEnabled } from './desktop-performance';
import { pageEnvironment } from './page-environment';
import { RENDERER_HEARTBEAT_MS, RendererPerformanceRecorder } from './recorder';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setUp() {
  // `lost` shifts only the clock that the recorder reads. The timers keep their schedule, so a
  // tick seems late by that amount.
  const page = { visible: true, lost: 0, longTasks: (_: readonly number[]) => {} };
  const batches: DesktopRendererPerformanceBatch[] = [];
  const recorder = new RendererPerformanceRecorder({
    ...pageEnvironment,
    now: () => Date.now() + page.lost,
    visible: () => page.visible,
    send: (batch) => batches.push(batch),
    observeLongTasks(callback) {
      page.longTasks = callback;
      return () => {};
    },
  });
  onTestFinished(() => recorder.dispose());
  return { page, batches, recorder, samples: () => batches.flatMap(({ samples }) => samples) };
}

it('measures a navigation after two frames, and not when the page was hidden meanwhile', () => {
  const { page, batches, recorder, samples } = setUp();
  recorder.beginNavigation();
  recorder.screenCommitted('client_list');
  vi.advanceTimersToNextFrame();
  expect(samples()).toEqual([]);
  vi.advanceTimersToNextFrame();
  expect(samples()).toMatchObject([{ metadata: { screen: 'client_list', phase: 'commit' } }]);

  // No navigation was begun here, so the time would count from this commit. Hiding the page
  // cancels the waiting frame, and showing it again doesn't revive it.
  recorder.screenCommitted('home');
  page.visible = false;
  document.dispatchEvent(new Event('visibilitychange'));
  expect(batches.at(-1)).toMatchObject({ heartbeat: true, visible: false, screen: 'home' });
  page.visible = true;
  vi.advanceTimersByTime(100);
  expect(samples()).toHaveLength(1);
});

// 99 ms stays below the 100 ms threshold. In the last case 40 long tasks fill the buffer to 32,
// and the late heartbeat's own sample is dropped as well.
it.each([
  [99, 0, 0],
  [300, 0, 1],
  [300, 40, 32],
])('a heartbeat %i ms late after %i long tasks carries %i samples', (late, tasks, count) => {
  const { page, samples } = setUp();
  page.lost = late;
  page.longTasks(Array(tasks).fill(60));
  vi.advanceTimersByTime(RENDERER_HEARTBEAT_MS);
  expect(samples()).toHaveLength(count);
});

it.each([false, true])('installs one recorder at most when telemetry is %s', async (enabled) => {
  const desktopPerformanceSignal = vi.fn();
  stubBridge({ desktopPerformanceGetEnabled: async () => enabled, desktopPerformanceSignal });
  const setup = vi.fn(() => () => {});
  onTestFinished(onDesktopPerformanceEnabled(setup));
  // Installed and released before the bridge has answered, then installed again: only the second
  // may take effect.
  installDesktopPerformance()();
  onTestFinished(installDesktopPerformance());
  await vi.advanceTimersByTimeAsync(0);
  const counts = [
    setup.mock.calls.length,
    desktopPerformanceSignal.mock.calls.length,
    vi.getTimerCount(),
  ];
  expect(counts).toEqual(Array(3).fill(Number(enabled)));
});
