/** The board and the report with 5,000 tasks over two years, the board in a real window. */
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { TASK_PRIORITIES, TASK_STATUSES } from '@shared/tasks/vocabulary';
import type { Page } from 'playwright-core';
import { computeTaskReport, toReportTasks } from '@/features/tasks/lib/task-report';
import { rowAdder } from '../demo/data/demo-data';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { withinAllowed } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { timePointerMoves } from './measuring/pointer-moves';
import { uuid } from './measuring/sample-values';
import { saveTabs } from './measuring/saved-tabs';
import { median } from './measuring/times';

const TASKS = 5000;
const DAYS = 730;
const STAFF = 20;
const ROUNDS = 5;
/**
 * It is also passed into the page as an argument, since a function run there cannot see the
 * constants of this module.
 */
const CARD = '[data-mark="columns"] section button';
const OTHER_SCREEN = { id: 'lists', type: 'task-smart-lists', title: 'Lists', params: {} };
const TODAY = todayInZone('UTC');

const daysAgo = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString();

/**
 * Task n was created n % 730 days ago and is due ten days after that. Task 100 dates from 100 days
 * ago and was due 90 days ago; if it is done, it was completed 50 days ago, so completion never
 * precedes creation.
 */
const rows = Array.from({ length: TASKS }, (_, n) => {
  const status = TASK_STATUSES[n % TASK_STATUSES.length];
  return {
    id: uuid(1, n),
    title: `Call client ${n} about the next block`,
    status,
    priority: TASK_PRIORITIES[n % TASK_PRIORITIES.length],
    created_at: daysAgo(n % DAYS),
    completed_at: status === 'done' ? daysAgo((n % DAYS) / 2) : null,
    due_date: addDays(TODAY, 10 - (n % DAYS)),
  };
});

/**
 * Builds the roster and the assignments before the clock starts. The tasks go round the staff in
 * turn, so each of the 20 people gets 250 of them.
 */
function timeReport(): number {
  const roster = Array.from({ length: STAFF }, (_, n) => ({
    id: uuid(2, n),
    displayName: '',
    email: '',
    avatarUrl: null,
    roles: [],
  }));
  const assignments = rows.map(({ id }, n) => ({
    id,
    task_id: id,
    assignee_id: uuid(2, n % STAFF),
  }));
  const start = performance.now();
  // The conversion by toReportTasks runs while the arguments are evaluated, so it counts towards
  // the time.
  computeTaskReport(
    { tasks: toReportTasks(rows, assignments), roster, generators: [] },
    'all',
    { today: TODAY, timezone: 'UTC' },
    Date.now(),
  );
  return performance.now() - start;
}

/** Runs in the page: from the click on Board to the frame after the first card. */
async function timeOpening(card: string): Promise<number> {
  const start = performance.now();
  document.querySelector<HTMLElement>('nav button:has(.icon-bookmark)')?.click();
  // Each timeout gives the page a turn to render; a loop without one would block the very thread
  // that has to draw the card.
  while (!document.querySelector(card)) await new Promise((done) => setTimeout(done));
  // A frame callback runs before its frame is painted, so the timeout inside it lets that frame
  // pass first.
  await new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
  return performance.now() - start;
}

/**
 * Needs an open board and uses the one that the last round of openings left. The button is still
 * down when the moves begin, which makes them a drag.
 */
async function timeDrag(page: Page): Promise<number> {
  await page.locator(CARD).first().hover();
  await page.mouse.down();
  return timePointerMoves(page, { over: 'columns', shows: 'section.border-edge' });
}

export async function run() {
  // Measured before the application starts, so that the two do not compete for the processor.
  const report = median(Array.from({ length: ROUNDS }, timeReport));
  return onApplication('small', async (app) => {
    const { database, companyId } = app.server;
    const add = rowAdder((table, row) => database.seed(table, row), companyId);
    for (const row of rows) add('tasks', row, row.created_at);
    const page = await signInAs(app, 'owner');
    await page.getByRole('main').waitFor({ timeout: 120_000 });
    await page.setViewportSize(WINDOW_SIZE);
    const openings: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      // Without tabs and after a reload, nothing is cached.
      await saveTabs(page, []);
      await page.reload();
      await page.getByRole('main').waitFor();
      await page.waitForTimeout(500);
      // The sidebar of another tasks screen fetches the model that the board shares.
      app.tellWindows('tab:open', OTHER_SCREEN);
      await page.locator('nav button:has(.icon-bookmark) .figures').waitFor();
      await page.waitForTimeout(500);
      openings.push(await page.evaluate(timeOpening, CARD));
    }
    const first = await page.locator('[data-mark="columns"] header').first().innerText();
    // Statuses are dealt out in turn from the first, so that one shares in any remainder, hence
    // the rounding up: with six statuses it would hold 834 of the 5,000 tasks. An incomplete board
    // thus fails instead of giving a good time.
    if (!first.includes(String(Math.ceil(TASKS / TASK_STATUSES.length))))
      throw new Error(`The board lacks tasks: ${first}`);
    return [
      withinAllowed(
        'opening a board of 5,000 tasks once the model is there',
        median(openings),
        300,
      ),
      withinAllowed('a pointer move while dragging a card', await timeDrag(page), 20),
      withinAllowed('computing the report over two years', report, 100),
    ];
  });
}
