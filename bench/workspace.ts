/** The roster of 5,000 clients and 30 open workspaces, in a real window. */
import type { Page } from 'playwright-core';
import { rowAdder } from '../demo/data/demo-data';
import { runApplication } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { type Figure, figure } from './measuring/figure';
import { longestTask } from './measuring/longest-task';
import { instant, uuid } from './measuring/sample-values';
import { median } from './measuring/times';

const CLIENTS = 5000;
const OPEN_TABS = 30;
const ROUNDS = 20;
/** 50 frames a second. */
const FRAME_MS = 20;

async function measure(
  page: Page,
  name: string,
  input: (round: number) => readonly [string, string?],
): Promise<Figure> {
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1)
    times.push(await page.evaluate(longestTask, input(round)));
  return figure(name, { ours: median(times), bare: FRAME_MS }, { limit: 1, bare: 'a frame' });
}

export async function run(): Promise<readonly Figure[]> {
  const app = await runApplication({ size: 'small' });
  try {
    const { database } = app.server;
    const add = rowAdder(
      (table, row) => database.seed(table, row),
      String(database.find('companies')[0]?.id),
    );
    for (let n = 0; n < CLIENTS; n += 1) {
      const id = uuid(1, n);
      add(
        'profiles',
        { id, first_name: `Kim${(n * 7919) % CLIENTS}`, last_name: 'Muster' },
        instant(n),
      );
      add('user_company_roles', { id: uuid(2, n), user_id: id, role: 'client' }, instant(n));
      add('client_contracts', { id: uuid(3, n), client_id: id, status: 'active' }, instant(n));
    }
    const page = await signInAs(app, 'owner');
    await page.locator('[data-coach-tour="nav-clients"]').click({ timeout: 120_000 });
    await page.setViewportSize({ width: 1440, height: 900 });
    await page.getByText(/^1–50 \w+ 5\d{3}$/).waitFor({ timeout: 60_000 });

    const figures = [
      await measure(page, 'turning a page of 5,000 clients, longest task', () => [
        'footer nav button:has(.icon-chevron-right)',
      ]),
      await measure(page, 'typing in their search', (round) => [
        '[role="search"] input',
        `Kim${round + 1}`,
      ]),
    ];
    for (let tab = 0; tab < OPEN_TABS; tab += 1)
      await page.locator('[data-row]:visible').nth(tab).click();
    await page.waitForTimeout(1000);
    return [
      ...figures,
      await measure(page, `toggling a panel with ${OPEN_TABS} clients open`, () => [
        '[data-client-panel="notes"] button',
      ]),
    ];
  } finally {
    await app.release();
  }
}
