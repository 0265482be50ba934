/** In a real window: the owner's dashboard with 500 clients, and two reports with 3,000 rows. */

import type { Page } from 'playwright-core';
import { type DemoServer, startDemoServer } from '../demo/server';
import { TestClient } from '../demo/testing/client';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { addClients } from './analytics/add-clients';
import { type Figure, SCREEN_MS, withinScreen } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { replayCards } from './measuring/replay-cards';
import { saveTabs } from './measuring/saved-tabs';
import { median } from './measuring/times';

const PORTFOLIO = 500;
const ROWS = 3000;
const ROUNDS = 5;
/** How long the user looks at a window that has just started. */
const CHOOSING_MS = 3000;
const CHURN = '/api/v1/predictions/churn/company';
const GOALS_BY_CLIENT = '/api/v1/analytics/staff/goals/by-client';

/** The reports of a company of 3,000, for the same reason as the dashboard's cards. */
async function replayLargeReports({ answers }: DemoServer): Promise<void> {
  const large = await startDemoServer({ size: 'small' });
  try {
    addClients(large, ROWS);
    const owner = await TestClient.signIn(large, large.account('owner'));
    const churn = await owner.get(`${CHURN}/${large.companyId}`);
    const goals = await owner.get(GOALS_BY_CLIENT);
    answers.set(`GET ${CHURN}/:id`, () => churn.body);
    answers.set(`GET ${GOALS_BY_CLIENT}`, () => goals.body);
  } finally {
    await large.close();
  }
}

/** Runs in the page: from a click until a tab shows what the selector finds, and loads no more. */
async function timeClick([target, shown]: readonly [string, string]): Promise<number> {
  const start = performance.now();
  document.querySelector<HTMLElement>(target)?.click();
  await new Promise<void>((resolve) => {
    new MutationObserver((_, observer) => {
      const found = document.querySelector(`[role="tabpanel"] ${shown}`);
      const isLoading = found?.closest('[role="tabpanel"]')?.querySelector('.icon-spinner');
      if (isLoading || !found?.clientHeight) return;
      observer.disconnect();
      resolve();
    }).observe(document, { childList: true, subtree: true, attributes: true });
  });
  return performance.now() - start;
}

/** Restarts the window, so that it has nothing cached, with the tab behind a blank one. */
async function timeOpening(
  page: Page,
  type: string,
  params: Readonly<Record<string, string>>,
  shown: string,
) {
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const blank = 'analytics-revenue';
    await saveTabs(page, [
      { id: blank, type: blank },
      { id: type, type, params },
    ]);
    await page.reload();
    await page.locator('[role="tabpanel"] .icon-dollar-sign').waitFor();
    await page.waitForTimeout(CHOOSING_MS);
    times.push(await page.evaluate(timeClick, [`[id="tab:${type}"]`, shown] as const));
  }
  return median(times);
}

/** Without a limit: that of a screen binds those from the mirror, and these wait for the server. */
const fromServer = (name: string, ours: number): Figure => ({
  name,
  ratio: ours / SCREEN_MS,
  note: `${ours.toFixed(0)} ms, from the server`,
});

export const run = () =>
  onApplication('small', async (app) => {
    addClients(app.server, PORTFOLIO);
    const page = await signInAs(app, 'owner');
    await page.setViewportSize(WINDOW_SIZE);
    await page.locator('main [data-mark="bar"]').first().waitFor({ timeout: 120_000 });
    await replayCards(app.server);
    const dashboard = await timeOpening(page, 'dashboard', {}, '[data-mark="bar"]');

    await replayLargeReports(app.server);
    const churn = await timeOpening(page, 'analytics-churn', {}, 'tbody tr');
    const rollup = await timeOpening(page, 'goals-rollup', { dimension: 'client' }, 'tbody tr');
    const sorts: number[] = [];
    for (let round = 0; round < 2 * ROUNDS; round += 1) {
      const sorted = `th:first-child[aria-sort="${round % 2 ? 'descending' : 'ascending'}"]`;
      sorts.push(await page.evaluate(timeClick, ['th:first-child button', sorted] as const));
    }
    return [
      withinScreen("the owner's dashboard with 500 unchanged clients, to its last card", dashboard),
      fromServer('the churn page with 3,000 rows', churn),
      fromServer('goals by client with 3,000 rows', rollup),
      withinScreen('  sorting them by name', median(sorts)),
    ];
  });
