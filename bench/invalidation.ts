/**
 * What staying current costs a window: the time from an announced change to the screen, over the
 * 100 ms in which changes are merged, and its work while 50 change sets a second arrive.
 */
import { setTimeout as pause } from 'node:timers/promises';
import type { Desktop } from '@main/platform/desktop';
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import { entityChannels } from '@shared/sdk/entity-channels';
import type { Page } from 'playwright-core';
import { connectToWindows } from '../e2e/support/connect-to-windows';
import type { Figure } from './measuring/figure';
import { onRealDesktop } from './measuring/on-real-desktop';
import { median } from './measuring/times';

const MERGE_WINDOW_MS = 100;
const ROUNDS = 9;
const CHANGES_A_SECOND = 50;
const SECONDS = 4;

/** All shown by the open screen, so that no change set is free. */
const CHANGED = ['client_notes', 'profiles', 'client_contracts', 'client_groups'];

const clients = Array.from({ length: 50 }, (_, index) => ({
  id: `client-${index}`,
  first_name: `Client ${index}`,
  account_type: 'client',
}));

const notes = Array.from({ length: 20 }, (_, index) => ({
  id: `note-${index}`,
  content: `Slept well, the shoulder is better, next week one set more (${index}).`,
}));

/** A main process that answers at once: only the window is measured. */
function answerFromMemory({ requests }: Desktop): void {
  const tables: Readonly<Record<string, readonly object[]>> = {
    profiles: clients,
    clientNotes: notes,
  };
  const serve = (channel: string, data: unknown) =>
    requests.handle(channel, () => ({ success: true, data }));
  for (const entity of entityChannels) {
    const items = tables[entity] ?? [];
    serve(`${entity}:get`, items[0] ?? null);
    serve(`${entity}:getPage`, { items, total: items.length });
    serve(`${entity}:getPageAdvanced`, { items, total: items.length });
  }
  serve('sync:getStatus', { isAuthenticated: true, initialSyncComplete: true });
  serve('auth:getSession', { userId: 'owner', companyId: 'company', roles: ['owner'] });
  requests.handle('get-language', () => 'en');
}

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

export const run = (): Promise<readonly Figure[]> =>
  onRealDesktop(async (desktop) => {
    answerFromMemory(desktop);
    const size = { width: 1280, height: 800 };
    const window = await desktop.windows.create({ title: 'Bench', size, bridge: true });
    await window.load({ kind: 'app', page: 'window' });
    const { context, browser } = await connectToWindows(desktop.app.userData);
    const page = context.pages().find((open) => open.url().includes('/renderer/'));
    if (!page) throw new Error('The window shows no page');
    await page.getByRole('button', { name: /^Client 0/ }).click();
    await page.getByRole('article').first().waitFor();
    const announce = (table: string) => window.page.send(`sync:changes:${table}`, EMPTY_CHANGE_SET);

    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      const text = `Written in round ${round}.`;
      const shown = page.evaluate<number>(untilShown(text));
      await page.waitForFunction('globalThis.isWatching');
      notes.unshift({ id: `new-${round}`, content: text });
      announce('client_notes');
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
    await browser.close();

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
