/**
 * The whole application with 5,000 clients and a million measurements, one consent withdrawn.
 * Server, main process and bench are three processes. The first download takes minutes.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { connectToWindows } from '../e2e/support/connect-to-windows';
import { provideDisplay } from '../e2e/support/display';
import { startKeyring } from '../e2e/support/keyring';
import { shownWindow } from '../e2e/support/running-application';
import { enterPassword } from '../e2e/support/sign-in';
import { measureWorkday, memoryFigure } from './large-company/workday';
import type { Figure } from './measuring/figure';
import { type OwnProcess, startProcess } from './measuring/own-process';
import type { Application } from './processes/application';
import type { LargeServer } from './processes/large-server';

const CLIENT_TABS = 100;
/** For the server's hint to arrive, and the mirror to drop what the consent covered. */
const WITHDRAWAL_MS = 3000;

async function fillMirror(server: OwnProcess<LargeServer>, home: string): Promise<Figure> {
  const access = await server.call('access');
  process.env.QUORVANDEL_API_URL = access.url;
  const main = await startProcess<Application>('application', home);
  try {
    const { browser } = await connectToWindows(await main.call('userData'));
    await enterPassword(await shownWindow(browser, 'sign-in'), access);
    const page = await shownWindow(browser, 'window');
    await page.getByRole('main').waitFor({ timeout: 120_000 });
    // A window without tabs would start on the dashboard, and compute it before it is measured.
    // Repeated, since a shell that is still mounting isn't listening yet.
    while ((await page.locator('[data-tab-id]').count()) === 0) {
      await main.call('openTab', { id: 'help', type: 'help', title: 'Help', params: {} });
      await pause(100);
    }
    await browser.close();
    await main.call('synchronize');
    await server.call('withdrawConsent');
    await pause(WITHDRAWAL_MS);
    return memoryFigure('during the first download', await main.call('peakMegabytes'));
  } finally {
    await main.end();
  }
}

export async function run(): Promise<readonly Figure[]> {
  const home = mkdtempSync(join(tmpdir(), 'bench-'));
  const releases: (() => unknown)[] = [() => rmSync(home, { recursive: true, maxRetries: 5 })];
  try {
    process.env.TZ = 'Europe/Berlin';
    releases.push(await provideDisplay());
    if (process.platform === 'linux' && !process.env.DBUS_SESSION_BUS_ADDRESS) {
      const keyring = await startKeyring();
      releases.push(keyring.release);
      Object.assign(process.env, keyring.env);
    }
    const server = await startProcess<LargeServer>('large-server');
    releases.push(server.end);
    const download = await fillMirror(server, home);
    const screens = await server.call('tabs');
    const clients = await server.call('clientTabs', CLIENT_TABS);
    return [...(await measureWorkday(home, screens, clients)), download];
  } finally {
    for (const release of releases.reverse()) await release();
  }
}
