import { EventEmitter, once } from 'node:events';
import { setImmediate as nextLoopTurn } from 'node:timers/promises';
import { afterEach, expect, it, vi } from 'vitest';
import { collectAtRest } from './collect-at-rest';
import { createStandInDesktop } from './platform/testing/stand-in-desktop';

const CLIENTS = 400_000;
/** What a report over a large company leaves behind. */
const makeGarbage = () =>
  new WeakRef(Array.from({ length: CLIENTS }, (_, client) => ({ client, score: client / 7 })));

afterEach(() => void vi.useRealTimers());

it('collects what a report has left only when the windows have stopped asking and waiting', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { requests } = createStandInDesktop();
  requests.handle('ask', () => null);
  const isReported = new EventEmitter();
  requests.handle('report', () => once(isReported, 'end'));
  const release = collectAtRest(requests);
  const garbage = makeGarbage();
  const pass = async (ms: number) => {
    vi.advanceTimersByTime(ms);
    // The reference itself keeps its target until the end of the turn that looked at it.
    await nextLoopTurn();
    await nextLoopTurn();
  };

  for (let letter = 0; letter < 5; letter += 1) {
    await requests.invoke('ask');
    await pass(300);
  }
  const report = requests.invoke('report');
  await pass(2000);
  isReported.emit('end');
  await report;
  await pass(300);
  expect(garbage.deref()).toHaveLength(CLIENTS);

  await nextLoopTurn();
  await pass(100);
  expect(garbage.deref()).toBeUndefined();
  release();
});
