/*
 * Checks when a collection is asked for, with a heap size set by hand and a clock moved by hand.
 * The two mocks share `engine`: one reports its heap size, the other counts in it each call of the
 * collector.
 */
import { EventEmitter, once } from 'node:events';
import { afterEach, expect, it, vi } from 'vitest';
import { collectAtRest } from './collect-at-rest';
import { createStandInDesktop } from './platform/testing/stand-in-desktop';

/** The engine also collects on its own, whenever it likes: only what is asked of it counts here. */
const engine = vi.hoisted(() => ({ used_heap_size: 0, collections: 0 }));

vi.mock(import('node:v8'), async (load) => {
  const v8 = await load();
  return { ...v8, getHeapStatistics: () => ({ ...v8.getHeapStatistics(), ...engine }) };
});

vi.mock(import('node:vm'), async (load) => {
  const vm = await load();
  const runInNewContext = (code: string) => {
    const collect = vm.runInNewContext(code);
    return () => {
      collect();
      engine.collections += 1;
    };
  };
  return { ...vm, runInNewContext };
});

afterEach(() => void vi.useRealTimers());

it('collects what a report has left only when the windows have stopped asking and waiting', async () => {
  // Only the timeout functions are faked, so promises and events still settle by themselves.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { requests } = createStandInDesktop();
  requests.handle('ask', () => null);
  const isReported = new EventEmitter();
  requests.handle('report', () => once(isReported, 'end'));
  const release = collectAtRest(requests);
  // Raised after `collectAtRest` has measured 0, so the growth of 1 GiB is far above the 12 MiB
  // worth collecting.
  engine.used_heap_size = 2 ** 30;

  for (let letter = 0; letter < 5; letter += 1) {
    await requests.invoke('ask');
    vi.advanceTimersByTime(300);
  }
  const report = requests.invoke('report');
  // Far beyond the 400 ms of rest, but the report is still waiting for its reply, so the timer
  // fires without collecting.
  vi.advanceTimersByTime(2000);
  isReported.emit('end');
  await report;
  vi.advanceTimersByTime(300);
  expect(engine.collections).toBe(0);

  // The reply restarted the timer: 300 ms were too few, and 300 + 100 reach the 400.
  vi.advanceTimersByTime(100);
  expect(engine.collections).toBe(1);
  release();
});
