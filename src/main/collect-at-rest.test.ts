import { setImmediate as nextLoopTurn } from 'node:timers/promises';
import { afterEach, expect, it, vi } from 'vitest';
import { collectAtRest } from './collect-at-rest';
import { createStandInDesktop } from './platform/testing/stand-in-desktop';

const CLIENTS = 400_000;
/** What a report over a large company leaves behind. */
const makeGarbage = () =>
  new WeakRef(Array.from({ length: CLIENTS }, (_, client) => ({ client, score: client / 7 })));

afterEach(() => void vi.useRealTimers());

it('collects what a report has left only when the windows have stopped asking', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { requests } = createStandInDesktop();
  requests.handle('ask', () => null);
  const release = collectAtRest(requests);
  const garbage = makeGarbage();

  for (let request = 0; request < 5; request += 1) {
    await requests.invoke('ask');
    vi.advanceTimersByTime(100);
    await nextLoopTurn();
  }
  expect(garbage.deref()).toHaveLength(CLIENTS);

  // The reference itself keeps its target until the end of the turn that looked at it.
  await nextLoopTurn();
  vi.advanceTimersByTime(100);
  await nextLoopTurn();
  expect(garbage.deref()).toBeUndefined();
  release();
});
