/** The roster of 5,000 clients and 30 open workspaces, in a real window. */
import type { Page } from 'playwright-core';
import { rowAdder } from '../demo/data/demo-data';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { SEND, WORLD } from '../src/main/platform/chromium/pages/bridge-line';
import { type Figure, withinAllowed } from './measuring/figure';
import { longestTask } from './measuring/longest-task';
import { onApplication } from './measuring/on-application';
import { instant, uuid } from './measuring/sample-values';
import { median } from './measuring/times';

/**
 * Playing with these numbers moves more than the load: the wait for the pager below matches only
 * totals from 5000 to 5999, and OPEN_TABS must fit into the 50 rows of one page.
 */
const CLIENTS = 5000;
const OPEN_TABS = 30;
const ROUNDS = 20;
/** 50 frames a second. */
const SMOOTH_MS = 20;

/**
 * Repeats one interaction and reports the median of the longest tasks, so that a single slow round
 * does not decide the figure. The rounds are awaited one by one and do not overlap.
 */
async function measure(
  page: Page,
  name: string,
  input: (round: number) => readonly [string, string?],
): Promise<Figure> {
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1)
    times.push(await page.evaluate(longestTask, input(round)));
  return withinAllowed(name, median(times), SMOOTH_MS, 'a frame');
}

/** Collects all that the page sends to the main process from now on. */
async function overhear(page: Page): Promise<readonly string[]> {
  // The caller gets this very array, which goes on filling after the return. It must be read
  // later, once the page has had time to send.
  const sent: string[] = [];
  const session = await page.context().newCDPSession(page);
  // Listening starts before the domain is enabled and the binding added, so no call can slip
  // through in between.
  session.on('Runtime.bindingCalled', ({ payload }) => sent.push(payload));
  await session.send('Runtime.enable');
  await session.send('Runtime.addBinding', { name: SEND, executionContextName: WORLD });
  return sent;
}

export const run = () =>
  onApplication('small', async (app) => {
    const { database } = app.server;
    const companyId = String(database.find('companies')[0]?.id);
    const add = rowAdder((table, row) => database.seed(table, row), companyId);
    for (let n = 0; n < CLIENTS; n += 1) {
      // The first argument sets the tables apart (1 to 4 in this benchmark), the second the rows.
      const id = uuid(1, n);
      // 7919 shares no factor with 5,000, so each number from 0 to 4999 comes up once, in
      // scattered order: n = 1 gives Kim2919, n = 2 gives Kim838.
      add(
        'profiles',
        {
          id,
          first_name: `Kim${(n * 7919) % CLIENTS}`,
          last_name: 'Muster',
          unit_system: 'metric',
          show_unverified_foods: false,
        },
        instant(n),
      );
      add('user_company_roles', { id: uuid(2, n), user_id: id, role: 'client' }, instant(n));
      add('client_contracts', { id: uuid(3, n), client_id: id, status: 'active' }, instant(n));
    }
    const page = await signInAs(app, 'owner');
    await page.locator('[data-coach-tour="nav-clients"]').click({ timeout: 120_000 });
    await page.setViewportSize(WINDOW_SIZE);
    // The separator in the total depends on the language, so one character that is no digit may
    // stand there, or none.
    await page.getByText(/^1–50 \w+ 5\D?\d{3}$/).waitFor({ timeout: 60_000 });

    const figures = [
      await measure(page, 'turning a page of 5,000 clients, longest task', () => [
        'footer nav button:has(.icon-chevron-right)',
      ]),
      await measure(page, 'typing in their search', (round) => [
        '[role="search"] input',
        `Kim${round + 1}`,
      ]),
    ];
    const opened: string[] = [];
    for (let tab = 0; tab < OPEN_TABS; tab += 1) {
      const row = page.locator('[data-row]:visible').nth(tab);
      await row.click();
      opened.push(String(await row.getAttribute('data-row')));
    }
    await page.waitForTimeout(1000);
    figures.push(
      await measure(page, `toggling a panel with ${OPEN_TABS} clients open`, () => [
        '[data-client-panel="notes"] button',
      ]),
    );

    // A new note makes the queries of every workspace stale.
    const sent = await overhear(page);
    // The tab opened last is the one on show. Taking its id out leaves the 29 hidden ones in the
    // list.
    const shownId = opened.pop();
    database.write('client_notes', {
      id: uuid(4, 0),
      company_id: companyId,
      user_id: shownId,
      content: 'Just in',
    });
    // Once the note is on screen the change has reached the page. The second after it gives hidden
    // tabs the time to send queries, if they do.
    await page.locator('[data-client-panel="notes"]').getByText('Just in').waitFor();
    await page.waitForTimeout(1000);
    const wasRead = (id: string | undefined) => sent.some((text) => id && text.includes(id));
    // Guards against a false pass: if nothing had been overheard, the count of hidden tabs would
    // be 0 as well.
    if (!wasRead(shownId)) throw new Error('The queries of the shown tab were not heard');
    const ratio = opened.filter(wasRead).length;
    return [...figures, { name: 'hidden tabs that query after a change', ratio, limit: 0 }];
  });
