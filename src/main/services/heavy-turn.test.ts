/*
 * Checks that heavyTurn waits for what is still being written to the browser. The stream holds
 * back the callback of each write, so the test decides when a piece counts as taken.
 */
import { PassThrough, Writable } from 'node:stream';
import { setImmediate } from 'node:timers/promises';
import { expect, it } from 'vitest';
import { DevToolsConnection } from '../platform/chromium/browser/devtools-connection';
import { heavyTurn } from './heavy-turn';

it('lets the browser take a whole file before the next heavy step', async () => {
  const taken: (() => void)[] = [];
  const commands = new Writable({ write: (_piece, _encoding, done) => void taken.push(done) });
  const { browser } = new DevToolsConnection(commands, new PassThrough());
  browser.fulfil({ requestId: 'r', responseCode: 200 }, Buffer.from('QUJD'));
  let isAtWork = false;
  const step = heavyTurn().then(() => {
    isAtWork = true;
  });
  const passed: boolean[] = [];
  while (taken.length > 0) {
    // Several turns give a step that doesn't wait the chance to show itself.
    for (let turn = 0; turn < 5; turn += 1) await setImmediate();
    passed.push(isAtWork);
    // Only this callback lets the stream hand over its next piece.
    taken.shift()?.();
    await setImmediate();
  }
  await step;
  expect(passed).toEqual([false, false, false]);
});
