/*
 * Tests the order of steps in a quit and the delivery of deep links, on an `ApplicationLife` with
 * a host made of stubs. Drains, quit listeners and the host's `end` write into one shared `steps`
 * array, so each expectation checks order and number at once.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { ApplicationLife } from './application-life';

let root: string;

beforeEach(() => {
  // A new folder for each test, with the `package.json` from which the constructor reads the
  // version.
  root = temporaryFolder();
  writeFileSync(join(root, 'package.json'), '{"version": "2.0.1"}');
});

function live(args: readonly string[] = []) {
  const steps: string[] = [];
  // Mutable, so that a test can change the pages' answer between two attempts.
  const pages = { agree: true };
  const life = new ApplicationLife(
    { root, args },
    {
      start: async () => {},
      windowsAgree: async () => pages.agree,
      end: async (hangs) => void steps.push(hangs ? 'end by force' : 'end'),
    },
  );
  return { life, steps, pages };
}

it("drains before it exits, and a failing drain doesn't block the exit", async () => {
  const { life, steps } = live();
  life.onQuitRequest(() => Promise.reject(new Error('disk full')));
  life.onQuitRequest(async () => {
    // Puts the end of the drain into a later turn; a quit that didn't wait would record 'quit'
    // first.
    await new Promise(setImmediate);
    steps.push('drained');
  });
  life.onQuit(() => steps.push('quit'));
  // Both calls share one promise, hence a single 'end'.
  await Promise.all([life.quit(), life.quit()]);
  expect(steps).toEqual(['drained', 'quit', 'end']);
});

it('ends all the same when a drain waits for somebody who does not come', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { life, steps } = live();
  life.onQuitRequest(() => new Promise(() => {}));
  life.onQuit(() => steps.push('quit'));
  const ended = life.quit();
  // Well past the limit of 10 seconds for last work, so the race ends with `hangs` set.
  await vi.advanceTimersByTimeAsync(60_000);
  await ended;
  expect(steps).toEqual(['quit', 'end by force']);
});

it('drains nothing while a page refuses, and allows another attempt', async () => {
  const { life, steps, pages } = live();
  life.onQuitRequest(async () => void steps.push('drained'));
  pages.agree = false;
  await life.quit();
  expect(steps).toEqual([]);
  // The refusal has cleared the pending quit, so the next call starts from the beginning.
  pages.agree = true;
  await life.quit();
  expect(steps).toEqual(['drained', 'end']);
});

it('queues deep links until a listener is registered', async () => {
  const launch = (...args: string[]) => {
    const { life } = live(args);
    life.userData = join(root, 'user-data');
    return life;
  };
  const life = launch('--flag', 'quorvandel://auth/callback?code=1', 'https://example.org');
  expect(await life.holdSingleInstance()).toBe('held');
  // Has the same data folder as the first, so it hands its link over while the first has no
  // listener yet.
  const second = launch('quorvandel://auth/callback?code=2');
  expect(await second.holdSingleInstance()).toBe('received');
  const addresses: string[] = [];
  life.onOpenAddress((address) => addresses.push(address));
  // Held links are delivered in a microtask, not during the registration.
  await new Promise(setImmediate);
  expect(addresses).toEqual([
    'quorvandel://auth/callback?code=1',
    'quorvandel://auth/callback?code=2',
  ]);
  await life.quit();
});
