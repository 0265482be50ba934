/** A client's cockpit over three months with 1,000 feed rows loaded, in a real window. */

import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { figure, SCREEN_MS, withinAllowed, withinScreen, withinStall } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { median } from './measuring/times';

const ROUNDS = 3;
const ROWS = 1000;
const ROW = 'li[data-event-type]';
/** 50 frames a second. */
const SMOOTH_MS = 20;

/** Runs in the page: from the press on a timeframe until a frame shows the feed by weeks. */
async function firstPaint(): Promise<number> {
  const start = performance.now();
  [...document.querySelectorAll<HTMLElement>('main input[type="radio"]')].at(2)?.click();
  const isDrawn = () =>
    document.querySelector('header:has(h3 + span + p) + ul li[data-event-type]');
  do await new Promise(requestAnimationFrame);
  while (!isDrawn());
  return performance.now() - start;
}

/** Runs in the page: how long each frame takes while the feed scrolls by. */
async function scrollFrames(selector: string): Promise<number[]> {
  const frames: number[] = [];
  const stops = [...document.querySelectorAll(selector)].filter((_, index) => index % 5 === 0);
  for (const row of stops) {
    const start = performance.now();
    row.scrollIntoView({ block: 'center' });
    await new Promise(requestAnimationFrame);
    frames.push(performance.now() - start);
  }
  return frames;
}

/** Runs in the page: adds a note, and watches the thread until the older pages have followed too. */
async function refresh(note: { readonly content: string }) {
  const start = performance.now();
  const notes = () => [...document.querySelectorAll('li[data-event-type="client_note"]')];
  await window.api?.entity('clientNotes').create(note);
  let longest = 0;
  let total: number | undefined;
  while (total === undefined || performance.now() - start < total + 2000) {
    const before = performance.now();
    if (before - start > 30_000) throw new Error('The note never reached the feed');
    await new Promise((resolve) => setTimeout(resolve));
    longest = Math.max(longest, performance.now() - before);
    if (total === undefined && notes().some((row) => row.textContent?.includes(note.content))) {
      total = performance.now() - start;
    }
  }
  return { longest, total };
}

export const run = () =>
  onApplication('company', async (app) => {
    const { database } = app.server;
    const [client] = database.find('profiles', ({ full_name }) => full_name === 'Felix Seidel');
    const [contract] = database.find(
      'client_contracts',
      ({ client_id }) => client_id === client?.id,
    );
    const page = await signInAs(app, 'trainer');
    await page.setViewportSize(WINDOW_SIZE);
    await page.locator('[data-coach-tour="nav-clients"]').click({ timeout: 120_000 });
    await page.getByText('Felix Seidel').first().click();
    const rows = page.locator(ROW);
    const paints: number[] = [];
    // Each round in a fresh page, whose code and cache are cold.
    for (let round = 0; round < ROUNDS; round += 1) {
      if (round > 0) {
        await page.locator('main label:has(input[type="radio"])').first().click();
        await page.reload();
      }
      await rows.first().waitFor();
      await page.waitForTimeout(2000);
      paints.push(await page.evaluate(firstPaint));
    }
    for (let count = await rows.count(); count < ROWS; count = await rows.count()) {
      await rows.last().evaluate((row) => row.scrollIntoView());
      await rows.nth(count).waitFor({ state: 'attached' });
    }
    const frames = await page.evaluate(scrollFrames, ROW);
    await rows.first().evaluate((row) => row.scrollIntoView());
    const note = {
      client_contract_id: contract?.id,
      user_id: client?.id,
      company_id: contract?.company_id,
    };
    const refreshes = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      refreshes.push(await page.evaluate(refresh, { ...note, content: `Frisch notiert ${round}` }));
    }
    return [
      withinScreen('first paint of three months', median(paints)),
      withinAllowed('a frame of scrolling 1,000 rows', median(frames), SMOOTH_MS, 'a frame'),
      withinStall(
        'refresh after a change, longest task',
        median(refreshes.map(({ longest }) => longest)),
      ),
      // The note is on the first page; the older pages follow, one after the other.
      figure(
        'the same, until it shows',
        { ours: median(refreshes.map(({ total }) => total)), bare: SCREEN_MS },
        { limit: 10, bare: 'a screen' },
      ),
    ];
  });
