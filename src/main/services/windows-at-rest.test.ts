/*
 * Checks that `untilWindowsRest` resolves at once on a quiet desktop and otherwise ends at its
 * limit.
 */
import { setImmediate as nextLoopTurn } from 'node:timers/promises';
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { expect, it } from 'vitest';
import { untilWindowsRest } from './windows-at-rest';

it('waits while a window keeps asking, but not for ever', async () => {
  const desktop = createStandInDesktop();
  installDesktop(desktop);
  desktop.requests.handle('ask', () => null);
  const ask = () => void desktop.requests.invoke('ask');
  // A wait that needs no pause settles before the next loop turn and wins; one that pauses on a
  // timer loses.
  const goesOnAtOnce = () =>
    Promise.race([untilWindowsRest().then(() => true), nextLoopTurn(false)]);
  expect(await goesOnAtOnce()).toBe(true);

  ask();
  // Asking every 10 ms keeps the desktop busy, so only the 100 ms limit can end the wait.
  const asking = setInterval(ask, 10);
  expect(await goesOnAtOnce()).toBe(false);
  await untilWindowsRest(100);
  clearInterval(asking);
});
