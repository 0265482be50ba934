/** In a real window: the owner's dashboard with 500 clients, and two reports with 3,000 rows. */
import type { Page } from 'playwright-core';
import { rowAdder } from '../demo/data/demo-data';
import type { DemoServer } from '../demo/server';
import { runApplication } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { type Figure, figure } from './measuring/figure';
import { instant, uuid } from './measuring/sample-values';
import { median } from './measuring/times';

const PORTFOLIO = 500;
const ROWS = 3000;
const ROUNDS = 5;
const SCREEN = { time: 100, name: 'a screen' };
/** For screens that wait for a computation over all clients, on the server or here. */
const REPORT = { time: 1000, name: 'a second' };

function addClients({ database, companyId }: DemoServer, from: number, to: number): void {
  const trainers = database.find('user_company_roles', ({ role }) => role === 'trainer');
  const add = rowAdder((table, row) => database.seed(table, row), companyId);
  for (let n = from; n < to; n += 1) {
    const [id, contract] = [uuid(1, n), uuid(2, n)];
    const name = `Kim${(n * 7919) % ROWS}`;
    add(
      'profiles',
      { id, first_name: name, last_name: 'Muster', full_name: `${name} Muster` },
      instant(n),
    );
    const term = { status: 'active', start_date: '2024-01-01', end_date: '2040-01-01' };
    add('client_contracts', { id: contract, client_id: id, ...term }, instant(n));
    const assignment = { client_contract_id: contract, trainer_id: trainers[n % 2]?.user_id };
    add('client_trainer_assignments', { id: uuid(3, n), ...assignment }, instant(n));
    const goal = { title: 'Goal', category: 'training', status: n % 3 ? 'active' : 'completed' };
    add(
      'client_goals',
      { id: uuid(4, n), user_id: id, contract_id: contract, ...goal },
      instant(n),
    );
  }
}

/** Runs in the page: from a click until a tab shows what the selector finds. */
async function timeClick([target, shown]: readonly [string, string]): Promise<number> {
  const start = performance.now();
  document.querySelector<HTMLElement>(target)?.click();
  await new Promise<void>((resolve) => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector(`[role="tabpanel"] ${shown}`)?.clientHeight) return;
      observer.disconnect();
      resolve();
    }).observe(document, { childList: true, subtree: true, attributes: true });
  });
  return performance.now() - start;
}

/** Restarts the window, so that it has nothing cached, with the tab behind a blank one. */
async function timeOpening(page: Page, type: string, params: object, shown: string) {
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    await page.evaluate(
      (wanted) => {
        const tab = (id: string) => ({
          id,
          type: id,
          title: id,
          params: wanted.params,
          dirty: false,
          pinned: false,
        });
        const blank = 'analytics-revenue';
        const layout = JSON.parse(localStorage.getItem('quorvandel-layout') ?? '{}');
        const tabs = { [blank]: tab(blank), [wanted.type]: tab(wanted.type) };
        const panes = [{ id: 'main', tabs: Object.keys(tabs), activeTabId: blank }];
        localStorage.setItem('quorvandel-layout', JSON.stringify({ ...layout, tabs, panes }));
      },
      { type, params },
    );
    await page.reload();
    await page.locator('[role="tabpanel"] .icon-dollar-sign').waitFor();
    await page.waitForTimeout(500);
    times.push(await page.evaluate(timeClick, [`[id="tab:${type}"]`, shown] as const));
  }
  return median(times);
}

const within = (name: string, ours: number, allowed: typeof SCREEN): Figure =>
  figure(name, { ours, bare: allowed.time }, { limit: 1, bare: allowed.name });

export async function run(): Promise<readonly Figure[]> {
  const app = await runApplication({ size: 'small' });
  try {
    addClients(app.server, 0, PORTFOLIO);
    const page = await signInAs(app, 'owner');
    await page.setViewportSize({ width: 1440, height: 900 });
    await page.locator('main [data-mark="bar"]').first().waitFor({ timeout: 120_000 });
    // The goal section's bars come last: their request starts once the portfolio is there.
    const dashboard = await timeOpening(page, 'dashboard', {}, '[data-mark="bar"]');

    addClients(app.server, PORTFOLIO, ROWS);
    const churn = await timeOpening(page, 'analytics-churn', {}, 'tbody tr');
    const rollup = await timeOpening(page, 'goals-rollup', { dimension: 'client' }, 'tbody tr');
    const sorts: number[] = [];
    for (let round = 0; round < 2 * ROUNDS; round += 1) {
      const sorted = `th:first-child[aria-sort="${round % 2 ? 'descending' : 'ascending'}"]`;
      sorts.push(await page.evaluate(timeClick, ['th:first-child button', sorted] as const));
    }
    return [
      within("the owner's dashboard with 500 clients, to its last card", dashboard, REPORT),
      within('the churn page with 3,000 rows', churn, REPORT),
      within('goals by client with 3,000 rows', rollup, REPORT),
      within('  sorting them by name', median(sorts), SCREEN),
    ];
  } finally {
    await app.release();
  }
}
