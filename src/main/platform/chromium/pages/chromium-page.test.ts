/*
 * Checks with fake timers and a stub session that a crashed page never reports a hang afterwards,
 * while a hang from before the crash counts once, and that reloading still sends `Page.reload`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { DevToolsSession } from '../browser/devtools-connection';
import { ChromiumPage } from './chromium-page';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ['at once', 0, 0],
  ['after it has hung', 60_000, 1],
])('that crashes %s does not hang, and is loaded again however late', async (_, crash, hangs) => {
  const sent: string[] = [];
  const session = {
    // Commands are noted before they wait, so a script that never answers looks like a stuck page
    // while the other commands resolve at once.
    send: async (method: string) => {
      sent.push(method);
      // No script runs in it.
      if (method === 'Runtime.evaluate') await new Promise(() => {});
    },
    attempt: () => {},
    on: () => () => {},
  } as unknown as DevToolsSession;
  const page = new ChromiumPage(1);
  await page.attach({ session, targetId: 'page' }, null);
  const hang = vi.fn();
  page.on('unresponsive', hang);
  await vi.advanceTimersByTimeAsync(crash);
  page.reportCrash('oom', 9);
  await vi.advanceTimersByTimeAsync(60_000);
  await page.reload();
  expect(hang).toHaveBeenCalledTimes(hangs);
  expect(sent).toContain('Page.reload');
});
