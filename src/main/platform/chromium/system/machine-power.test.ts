/*
 * Tests `MachinePower` under fake timers, where the system clock can jump without any timer
 * firing: the picture that a sleeping machine leaves behind.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { PowerEvent } from '../../desktop';
import { MachinePower } from './machine-power';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function listen() {
  const power = new MachinePower();
  const events: PowerEvent[] = [];
  for (const event of ['suspend', 'resume', 'lock', 'unlock'] as const) {
    power.on(event, () => events.push(event));
  }
  return { power, events };
}

it('distinguishes sleep from a busy machine by how far the clock has jumped', () => {
  const { events } = listen();
  vi.advanceTimersByTime(60_000);
  vi.setSystemTime(Date.now() + 20_000);
  // The next tick finds 20 + 5 = 25 seconds gone, below the limit of 5 + 30. The hour set
  // afterwards exceeds it.
  vi.advanceTimersByTime(5000);
  expect(events).toEqual([]);
  vi.setSystemTime(Date.now() + 3_600_000);
  vi.advanceTimersByTime(5000);
  expect(events).toEqual(['suspend', 'resume']);
});

it('emits a lock once, however many pages report it', () => {
  const { power, events } = listen();
  // The first `false` matches the initial state and the second `true` repeats the first, so
  // neither emits.
  for (const locked of [false, true, true, false]) power.userChanged({ idle: locked, locked });
  expect(events).toEqual(['lock', 'unlock']);
});

it('counts idle time from the last input, not from when the browser reported it', () => {
  const { power } = listen();
  power.userChanged({ idle: true, locked: false });
  vi.advanceTimersByTime(30_000);
  power.userChanged({ idle: true, locked: true });
  // 60 seconds had passed before the first report, and 30 followed; the second report doesn't
  // restart the count.
  expect(power.idleSeconds()).toBe(90);
  power.userChanged({ idle: false, locked: false });
  expect(power.idleSeconds()).toBe(0);
});
