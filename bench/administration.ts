/** The console of a large company, in a real window: opening its pages, and typing in their search. */

import type { Page } from 'playwright-core';
import { type Figure, FRAME_MS, SCREEN_MS, STALL_MS, withinAllowed } from './measuring/figure';
import { inFolder } from './measuring/in-folder';
import { timeKeystroke } from './measuring/keystroke';
import type { OwnProcess } from './measuring/own-process';
import { saveTabs } from './measuring/saved-tabs';
import { median, milliseconds } from './measuring/times';
import { withServer } from './measuring/with-server';
import { Workstation } from './measuring/workstation';
import type { ConsoleServer } from './processes/console-server';

const OPENINGS = 5;
/** How long the user looks at a page before going on. */
const CHOOSING_MS = 1000;

const entry = (icon: string) => `nav.p-2 button:has(.icon-${icon})`;
const inTab = (id: string, shown: string) => `[aria-labelledby="tab:${id}"] ${shown}`;

/** In the order of a visit: what is pressed, and what shows that the page has its data. */
const PAGES = [
  [
    'overview',
    'button:has(.icon-building)',
    inTab('admin-overview', 'button:last-child .figures:not(:has(*))'),
  ],
  ['members', entry('user-group-2'), inTab('admin-members', 'li')],
  ['contracts', entry('file-edit'), inTab('admin-contracts', 'tbody tr')],
  ['audit trail', entry('history'), inTab('admin-audit', 'li')],
] as const;

/** Runs in the page: from a click until the page has laid out its data. */
async function timeOpening([pressed, shown]: readonly [string, string]): Promise<number> {
  const start = performance.now();
  await new Promise<void>((resolve) => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector(shown)?.clientHeight) return;
      observer.disconnect();
      resolve();
    }).observe(document, { childList: true, subtree: true });
    document.querySelector<HTMLElement>(pressed)?.click();
  });
  return performance.now() - start;
}

/** Reloads the window on the help page, so that nothing of the console is loaded. */
async function startAfresh(page: Page): Promise<void> {
  await saveTabs(page, [{ id: 'help', type: 'help' }]);
  await page.reload();
  await page.locator(inTab('help', 'form')).waitFor();
}

async function measure(server: OwnProcess<ConsoleServer>, home: string): Promise<Figure[]> {
  const lines = new Map<string, { times: number[]; allowed: number }>();
  function record(name: string, time: number, allowed: number): void {
    lines.set(name, { times: [...(lines.get(name)?.times ?? []), time], allowed });
  }
  const workstation = await Workstation.start(home, await server.call('access'));
  try {
    const { main, page } = workstation;
    const pullAuditTrail = () => page.evaluate('desktopApi.pullAuditTrail()');
    // The first download is the server's time, not the screen's.
    await pullAuditTrail();

    for (let round = 0; round < OPENINGS; round += 1) {
      await startAfresh(page);
      await page.waitForTimeout(CHOOSING_MS);
      for (const [name, pressed, shown] of PAGES) {
        // Forgets what came before.
        await main.call('takeLongestStall');
        const time = await page.evaluate(timeOpening, [pressed, shown] as const);
        record(`opening the ${name} of a large company`, time, SCREEN_MS);
        await page.waitForTimeout(CHOOSING_MS);
        const stall = await main.call('takeLongestStall');
        record(`  the main loop's longest stall, ${name}`, stall, STALL_MS);
        if (name !== 'members' && name !== 'contracts') continue;
        const search = page.locator(inTab(`admin-${name}`, '[role="search"] input'));
        for (const text of ['k', 'ki', 'kim1', 'kim'])
          record(`  a keystroke, ${name}`, await search.evaluate(timeKeystroke, text), FRAME_MS);
      }
      record(
        '  reading 20,000 audit rows again',
        await milliseconds(async () => {
          await pullAuditTrail();
          await page.evaluate('desktopApi.getAuditPage({ offset: 19950, limit: 50 })');
        }),
        SCREEN_MS,
      );
    }
  } finally {
    await workstation.end();
  }
  return [...lines].map(([name, { times, allowed }]) =>
    withinAllowed(name, median(times), allowed),
  );
}

export const run = () => inFolder((home) => withServer('console-server', home, measure));
