/** The renewals of a large company and the courses of a diligent client, in a real window. */

import type { TabDescriptor } from '@shared/bridge/members/tabs';
import { type AddRow, rowAdder } from '../demo/data/demo-data';
import { runApplication } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { type Figure, withinScreen } from './measuring/figure';
import { instant, uuid } from './measuring/sample-values';
import { saveTabs } from './measuring/saved-tabs';
import { median } from './measuring/times';

const CONTRACTS = 5000;
const COURSES = 50;
const MODULES = 200;
const LESSONS = 2000;
const ROUNDS = 5;
const SETTLE_MS = 2000;
const PANEL = '[data-client-panel="knowledgeBase"]';

/**
 * Gives one client 50 courses with 4 modules each and 10 lessons in each module, by taking the
 * remainder of the index: lesson 250 is in module 50, which is in course 0. Each lesson has a
 * progress row with a completion time.
 */
function addCourses(add: AddRow, clientId: string): void {
  for (let n = 0; n < COURSES; n += 1) {
    add('kb_courses', { id: uuid(2, n), title: `Course ${n}`, sort_order: n }, instant(n));
    add(
      'kb_assignments',
      { id: uuid(3, n), course_id: uuid(2, n), assigned_to: clientId },
      instant(n),
    );
  }
  for (let n = 0; n < MODULES; n += 1)
    add(
      'kb_modules',
      { id: uuid(4, n), course_id: uuid(2, n % COURSES), title: 'Module' },
      instant(n),
    );
  for (let n = 0; n < LESSONS; n += 1) {
    add(
      'kb_lessons',
      {
        id: uuid(5, n),
        module_id: uuid(4, n % MODULES),
        title: 'Lesson',
        content_markdown: 'Text '.repeat(200),
      },
      instant(n),
    );
    add(
      'kb_progress',
      { id: uuid(6, n), lesson_id: uuid(5, n), user_id: clientId, completed_at: instant(n) },
      instant(n),
    );
  }
}

/**
 * Runs in the page: the wall-clock time at which the selector first matches. Started before the
 * clock, so that the driver's own round trips don't count.
 */
const watchFor = (selector: string) => ({
  shownAt: new Promise<number>((resolve) => {
    // The promise is wrapped in an object because the driver would await a bare one, and the
    // handle would come back only after the match. The selector is tested only when the document
    // changes, so the watch has to start before the element appears.
    const observer = new MutationObserver(() => {
      if (!document.querySelector(selector)) return;
      observer.disconnect();
      resolve(Date.now());
    });
    observer.observe(document.body, { childList: true, subtree: true });
  }),
});

/** Runs in the page: clicks, and returns the wall-clock time of it. */
function clickedAt(element: HTMLElement): number {
  // Date.now and not performance.now, whose zero differs between page and process: the time of the
  // click is compared with one taken by another call, and for the renewals with one taken in this
  // process.
  const now = Date.now();
  element.click();
  return now;
}

/** The demo server shares this process, and its time for the export is not the page's. */
function timeExports() {
  const { fetch } = globalThis;
  let last = 0;
  // Replaces fetch for the whole process and times the requests for the export until their
  // response arrives. Only the latest time is kept, so it has to be read in the round it belongs
  // to. Other requests just pass through.
  globalThis.fetch = async (address, options) => {
    const sent = Date.now();
    const response = await fetch(address, options);
    if (String(address).includes('renewals.csv')) last = Date.now() - sent;
    return response;
  };
  return {
    serverTime: () => last,
    // Puts the original function back; without this, later code in the process would go on calling
    // the wrapper.
    release: () => Object.assign(globalThis, { fetch }),
  };
}

export async function run(): Promise<readonly Figure[]> {
  const app = await runApplication({ size: 'small' });
  const exports = timeExports();
  try {
    const { database } = app.server;
    const add = rowAdder(
      (table, row) => database.seed(table, row),
      String(database.find('companies')[0]?.id),
    );
    const clients = database.find('client_contracts').map(({ client_id }) => String(client_id));
    // The first client gets the courses and the others share the 5,000 contracts, hence the 1 + in
    // the index below: with 4 clients it runs through 1, 2, 3. The day of the end date runs from
    // 10 to 28, so it has two digits and exists in January.
    const [clientId = ''] = clients;
    for (let n = 0; n < CONTRACTS; n += 1) {
      add(
        'client_contracts',
        {
          id: uuid(1, n),
          client_id: clients[1 + (n % (clients.length - 1))],
          status: 'archived',
          end_date: `2020-01-${10 + (n % 19)}`,
        },
        instant(n),
      );
    }
    addCourses(add, clientId);
    const page = await signInAs(app, 'owner');
    await page.getByRole('main').waitFor({ timeout: 120_000 });
    // Tabs are opened by a message to the windows, so no click or search for a button counts
    // towards the time.
    const open = (tab: TabDescriptor) => {
      app.tellWindows('tab:open', tab);
    };

    const renewals: number[] = [];
    const courses: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      // Without tabs and after a reload, nothing is cached.
      await saveTabs(page, []);
      await page.reload();
      await page.getByRole('main').waitFor();
      // The watch is set up and the page left to settle before the clock starts, so neither
      // counts.
      const rows = await page.evaluateHandle(watchFor, '[role="tabpanel"] tbody tr');
      await page.waitForTimeout(SETTLE_MS);
      const start = Date.now();
      open({ id: 'contract-renewals', type: 'contract-renewals', title: 'Renewals', params: {} });
      const shown = await rows.evaluate(({ shownAt }) => shownAt);
      // If the rows show 1,400 ms after the start and the export took 900 ms, the round counts 500
      // ms.
      renewals.push(shown - start - exports.serverTime());

      open({
        id: `client-${clientId}`,
        type: 'client-detail',
        title: 'Client',
        params: { clientId },
      });
      await page.locator('[role="tabpanel"]:visible header [role="tab"]').nth(1).click();
      // Set while the panel is still closed, since its figures have to appear after the watch has
      // begun.
      const progress = await page.evaluateHandle(watchFor, `${PANEL} li .figures`);
      await page.waitForTimeout(SETTLE_MS);
      const toggle = page.locator(`${PANEL} button[aria-expanded="false"]`);
      const clicked = await toggle.evaluate(clickedAt);
      // Both times come from the page, so the driver's way there and back isn't part of the
      // difference.
      courses.push((await progress.evaluate(({ shownAt }) => shownAt)) - clicked);
      // Closes the panel again, because each round looks for a collapsed button.
      await page.locator(`${PANEL} button`).first().click();
    }
    const screen = (name: string, times: number[]) => withinScreen(name, median(times));
    return [
      screen('opening 5,000 renewals, without the time of the server', renewals),
      screen('opening the progress in 50 courses of 2,000 completed lessons', courses),
    ];
  } finally {
    // Runs after a failure too, so neither the replaced fetch nor the application outlives the
    // run.
    exports.release();
    await app.release();
  }
}
