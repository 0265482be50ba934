/*
 * Drives the heartbeat with fake timers and a stub session whose commands stay pending until the
 * test answers them. State changes are collected in a list, so a report made twice would show as
 * well as a missing one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Emitter } from '../../emitter';
import type { DevToolsSession } from '../browser/devtools-connection';
import { watchResponsiveness } from './page-heartbeat';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function watch() {
  const events = new Emitter<Record<string, unknown>>();
  const states: string[] = [];
  // Each command replaces this, so only the latest one can be answered.
  let answer = () => {};
  const session = {
    send: () => new Promise<void>((resolve) => (answer = resolve)),
    on: (event: string, listener: () => void) => events.on(event, listener),
  } as unknown as DevToolsSession;
  watchResponsiveness(session, (state) => void states.push(state));
  // Wrapped, so that the call finds the current resolver and not the one from when `watch`
  // returned.
  return { states, events, answer: () => answer() };
}

it('reports a page that hangs once, and once more when it recovers', async () => {
  const { states, answer } = watch();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(states).toEqual(['unresponsive']);
  answer();
  // Advances no time, but lets the pending promise callbacks run.
  await vi.advanceTimersByTimeAsync(0);
  expect(states).toEqual(['unresponsive', 'responsive']);
});

it('reports no hang while the page waits for its user', async () => {
  const { states, events, answer } = watch();
  await vi.advanceTimersByTimeAsync(5000);
  events.emit('Page.javascriptDialogOpening', {});
  // The dialog stays open for ten minutes without an answer, ten times the wait that counts as a
  // hang in the test above.
  await vi.advanceTimersByTimeAsync(600_000);
  events.emit('Page.javascriptDialogClosed', {});
  answer();
  await vi.advanceTimersByTimeAsync(5000);
  expect(states).toEqual([]);
});
