/*
 * Pins down when sync acts: how long after hints a table is pulled again, when an outage is
 * reported, and which stored cursors call for a pull. Timers are faked for each test, so time
 * moves only where a test advances it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { EscalationGate } from './escalation-gate';
import { HINT_REPOLL_DELAY_MS, HintRepollScheduler } from './hint-repoll-scheduler';
import { needsPull } from './offline-repo-manager';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('pulls a table once more, after the last of a burst of hints', () => {
  const runDelta = vi.fn();
  const scheduler = new HintRepollScheduler(runDelta);
  for (const pause of [0, 5_000, 5_000]) {
    vi.advanceTimersByTime(pause);
    scheduler.onDeltaComplete('tasks', 3, false);
  }
  // The delay counts from the last hint: one millisecond short of it nothing has run, although the
  // first hint is 10 seconds older.
  vi.advanceTimersByTime(HINT_REPOLL_DELAY_MS - 1);
  expect(runDelta).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  // The repoll's own completion, marked by `true`, must not arrange another, so after one more
  // full delay there is still a single call.
  scheduler.onDeltaComplete('tasks', 0, true);
  vi.advanceTimersByTime(HINT_REPOLL_DELAY_MS);
  expect(runDelta.mock.calls).toEqual([['tasks', true]]);
});

describe('an outage', () => {
  it('is reported once, when it has lasted, and again after a recovery', () => {
    const gate = new EscalationGate({ minFailures: 3, minDurationMs: 60_000 });
    const fail = (pause: number) => {
      vi.advanceTimersByTime(pause);
      return gate.noteFailure();
    };
    // The third failure reaches the number but not the duration. The fourth, 60 seconds after the
    // first, reaches both and reports; the fifth stays silent.
    expect([fail(0), fail(0), fail(0), fail(60_000), fail(1)]).toEqual([
      false,
      false,
      false,
      true,
      false,
    ]);
    expect(gate.snapshot()).toMatchObject({ failures: 5, durationMinutes: 1 });
    gate.noteSuccess();
    // A success resets both conditions: here 60 seconds have passed by the second failure, but
    // only the third makes up the number.
    expect([fail(0), fail(60_000), fail(0)]).toEqual([false, false, true]);
  });
});

/**
 * The ending `|0` turns two answers round: an older change then needs a pull, and null needs none.
 */
const cursor = '2026-03-01T12:00:00.000Z|row-1';
it.each([
  ['never pulled', undefined, '2026-03-01T11:00:00Z', true],
  ['changed since', cursor, '2026-03-01T13:00:00Z', true],
  ['changed in the same instant', cursor, '2026-03-01T12:00:00Z', true],
  ['unchanged', cursor, '2026-03-01T11:59:59Z', false],
  ['unchanged, but with a cursor that ends in |0', `${cursor}|0`, '2026-03-01T11:00:00Z', true],
  ['of which the server knows no change', cursor, null, true],
  ['without rows here and there', `${cursor}|0`, null, false],
  ['without rows here that the server does not list', `${cursor}|0`, undefined, true],
  ['with an unreadable cursor', 'x', '2026-03-01T11:00:00Z', true],
])('a table %s: pull %s', (_what, stored, changedAt, expected) => {
  expect(needsPull(stored, changedAt)).toBe(expected);
});
