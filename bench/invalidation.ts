/**
 * What staying current costs a window: the time from an announced change to the screen, over the
 * 100 ms in which changes are merged, and its work while 50 change sets a second arrive.
 */
import { setTimeout as pause } from 'node:timers/promises';
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import type { Page } from 'playwright-core';
import { signInAs } from '../e2e/support/sign-in';
import { onApplication } from './measuring/on-application';
import { median } from './measuring/times';

const MERGE_WINDOW_MS = 100;
const ROUNDS = 9;
const CHANGES_A_SECOND = 50;
const SECONDS = 4;
const SHOWN_NOTE = 'Klimmzüge';

/** All shown by the open screen, so that no change set is free. */
const CHANGED = ['client_notes', 'profiles', 'client_contracts', 'client_groups'];

/** Seconds that the window's main thread has worked so far. */
async function workMeter(page: Page): Promise<() => Promise<number>> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  return async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN;
  };
}

/** In the page: milliseconds from the next announced note to this text on the screen. */
const untilShown = (text: string) => `new Promise((resolve) => {
  let announced;
  const end = desktopApi.onSyncChanges('client_notes', () => { announced = performance.now(); });
  const seen = new MutationObserver(() => {
    if (!document.body.textContent.includes('${text}')) return;
    seen.disconnect();
    end();
    resolve(performance.now() - announced);
  });
  seen.observe(document.body, { subtree: true, childList: true, characterData: true });
  globalThis.isWatching = true;
})`;

export const run = () =>
  onApplication('company', async (app) => {
    const page = await signInAs(app, 'trainer');
    await page.locator('[data-coach-tour="nav-clients"]').click();
    await page.getByRole('button', { name: /^Aylin/ }).click();
    await page.getByRole('article').filter({ hasText: SHOWN_NOTE }).waitFor();
    const { database } = app.server;
    // Several clients have this note; changing them all includes the one on screen.
    const notes = database.find('client_notes', (row) => String(row.content).includes(SHOWN_NOTE));
    const announce = (table: string) => {
      app.tellWindows(`sync:changes:${table}`, EMPTY_CHANGE_SET);
    };

    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      const text = `Written in round ${round}.`;
      const shown = page.evaluate<number>(untilShown(text));
      await page.waitForFunction('globalThis.isWatching');
      for (const { id } of notes) database.write('client_notes', { id, content: text });
      times.push(await shown);
    }
    const untilOnScreen = median(times);

    const work = await workMeter(page);
    const worked = await work();
    const started = performance.now();
    for (let change = 0; change < CHANGES_A_SECOND * SECONDS; change += 1) {
      announce(CHANGED[change % CHANGED.length] ?? '');
      await pause(started + ((change + 1) * 1000) / CHANGES_A_SECOND - performance.now());
    }
    const share = ((await work()) - worked) / ((performance.now() - started) / 1000);

    return [
      {
        name: 'an announced change, until it is on the screen',
        ratio: untilOnScreen / MERGE_WINDOW_MS,
        limit: 1.5,
        note: `${Math.round(untilOnScreen)} ms, of which changes are merged for ${MERGE_WINDOW_MS} ms`,
      },
      {
        name: `a window's work under ${CHANGES_A_SECOND} change sets a second`,
        ratio: share,
        limit: 0.3,
        note: `${Math.round(share * 1000)} ms of each second`,
      },
    ];
  });
