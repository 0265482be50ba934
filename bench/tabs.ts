/** What many open tabs cost: at the start of the main window, and on a switch between two. */

import type { Page } from 'playwright-core';
import { signInAs } from '../e2e/support/sign-in';
import { figure, withinFrame } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { saveTabs } from './measuring/saved-tabs';
import { median } from './measuring/times';

const MANY_TABS = 150;
const STARTS = 11;
const SWITCHES = 100;

/** Runs in the page, from its very start: notes when the first of a client's notes is shown. */
function markFirstNote(): void {
  new MutationObserver((_, observer) => {
    if (!document.querySelector('[role="tabpanel"] article')) return;
    performance.mark('first-note');
    observer.disconnect();
  }).observe(document, { childList: true, subtree: true });
}

/** Runs in the page: from the click on a tab until its page is laid out. */
async function timeSwitch(tabId: string): Promise<number> {
  await new Promise((resolve) => setTimeout(resolve, 30));
  const start = performance.now();
  document.getElementById(`tab:${tabId}`)?.click();
  await Promise.resolve();
  const panel = document.querySelector(`[aria-labelledby="tab:${tabId}"]`);
  const shown = panel?.checkVisibility() && panel.clientHeight;
  if (!shown) throw new Error('The page of the tab is not shown');
  return performance.now() - start;
}

/** With this many tabs, all of which show the client. */
async function timeStart(page: Page, clientId: string, tabCount: number): Promise<number> {
  const tab = { type: 'client-detail', params: { clientId } };
  await saveTabs(
    page,
    Array.from({ length: tabCount }, (_, index) => ({ id: `tab-${index}`, ...tab })),
  );
  await page.reload();
  const mark = await page.waitForFunction(
    () => performance.getEntriesByName('first-note')[0]?.startTime,
  );
  return (await mark.jsonValue()) ?? Number.NaN;
}

export const run = () =>
  onApplication('company', async (app) => {
    const page = await signInAs(app, 'trainer');
    await page.locator('[data-coach-tour="nav-clients"]').click();
    await page.getByRole('button', { name: /^Aylin/ }).click();
    await page.getByRole('article').first().waitFor();
    await page.locator('[data-tab-id="client-list"]').click({ button: 'middle' });
    const tabId = await page.locator('[data-tab-id^="client-"]').getAttribute('data-tab-id');
    const clientId = String(tabId).replace('client-', '');
    await page.addInitScript(markFirstNote);

    const one: number[] = [];
    const many: number[] = [];
    for (let round = 0; round < STARTS; round += 1) {
      one.push(await timeStart(page, clientId, 1));
      many.push(await timeStart(page, clientId, MANY_TABS));
    }
    const switches: number[] = [];
    for (let round = 1; round <= SWITCHES; round += 1) {
      switches.push(await page.evaluate(timeSwitch, `tab-${round % 2}`));
    }
    return [
      figure(
        `a start with ${MANY_TABS} restored tabs`,
        { ours: median(many), bare: median(one) },
        { limit: 1.3, bare: 'with one' },
      ),
      withinFrame(`a switch between two of ${MANY_TABS} tabs`, median(switches)),
    ];
  });
