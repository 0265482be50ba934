/*
 * Exercises the counting and flushing of waiting work with sources registered by hand.
 * Registrations sit in one map for the whole module and replace each other by name, so 'broken'
 * and 'chat' outlive the test that added them. For that reason each test registers both names
 * anew.
 */
import { captureLog } from '@main/testing/captured-log';
import { afterAll, afterEach, expect, it, vi } from 'vitest';
import { countPendingWork, flushPendingWork, registerPendingWorkSource } from './pending-work';

const log = captureLog();
afterAll(() => log.release());
afterEach(() => vi.useRealTimers());

it('counts what can be counted, table by table', () => {
  registerPendingWorkSource({
    name: 'broken',
    // A count that throws is entered as 0 and does not stop the sources after it.
    count: () => {
      throw new Error('unreadable');
    },
  });
  registerPendingWorkSource({
    name: 'chat',
    // Rounded down, so 2.7 enters the total as 2.
    count: () => 2.7,
    breakdown: () => new Map([['chat_messages', 2]]),
  });
  expect(countPendingWork()).toEqual({
    total: 2,
    bySource: { outbox: 0, unsent: 0, program_drafts: 0, kept: 0, broken: 0, chat: 2 },
    perTable: { chat_messages: 2 },
  });
});

it('waits for what can be sent, and no longer than it may', async () => {
  vi.useFakeTimers();
  let left = 3;
  // Never settles, so only the time limit can end the wait. The count falls from 3 to 1, which
  // starts a second round, but the limit has already passed and ends that one at once.
  const flushed = vi.fn(async () => {
    left = 1;
    await new Promise(() => {});
  });
  const idle = vi.fn(async () => {});
  registerPendingWorkSource({ name: 'chat', count: () => left, flush: flushed });
  registerPendingWorkSource({ name: 'broken', count: () => 0, flush: idle });
  const flushing = flushPendingWork(1_000);
  await vi.advanceTimersByTimeAsync(1_000);
  expect(await flushing).toMatchObject({ total: 1 });
  expect(idle).not.toHaveBeenCalled();
});

it('sends on what had to wait for something else, or follows from it', async () => {
  // Round one finds the goal still there, so the milestone stays; then the goal goes and 'second'
  // joins. The total is 2 before and after, but its split moves from 1 and 1 to 2 and 0, which is
  // what earns round two.
  const [goals, milestones] = [new Set(['goal']), new Set(['milestone'])];
  const source = (name: string, left: Set<string>, flush: () => void) =>
    registerPendingWorkSource({ name, count: () => left.size, flush: async () => flush() });
  source('broken', milestones, () => goals.size === 0 && milestones.clear());
  source('chat', goals, () => {
    goals.clear();
    milestones.add('second');
  });
  expect(await flushPendingWork()).toMatchObject({ total: 0 });
});
