/**
 * The whole application with 5,000 clients and a million measurements, one consent withdrawn.
 * Server, main process and bench are three processes. The first download takes minutes: a folder
 * named in `QUORVANDEL_BENCH_HOME` keeps its result, and later runs start on a copy of that.
 */
import { cpSync, existsSync, mkdtempSync, rmSync } from 'node:fs';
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
const SHELL_PATIENCE_MS = 120_000;

async function fillMirror(server: OwnProcess<LargeServer>, home: string): Promise<Figure> {
  await server.call('withdrawConsent');
  const main = await startProcess<Application>('application', home);
  try {
    const { browser } = await connectToWindows(await main.call('userData'));
    await enterPassword(await shownWindow(browser, 'sign-in'), await server.call('access'));
    const page = await shownWindow(browser, 'window');
    await page.getByRole('main').waitFor({ timeout: 120_000 });
    // A window without tabs would start on the dashboard, and compute it before it is measured.
    // Repeated, since a shell that is still mounting isn't listening yet.
    const until = Date.now() + SHELL_PATIENCE_MS;
    while ((await page.locator('[data-tab-id]').count()) === 0) {
      if (Date.now() > until) throw new Error('The window opens no tab');
      await main.call('openTab', { id: 'help', type: 'help', title: 'Help', params: {} });
      await pause(100);
    }
    await browser.close();
    await main.call('synchronize');
    // What the consent covers is downloaded once more, without it.
    await server.call('untilQuiet');
    return memoryFigure('during the first download', await main.call('peakMegabytes'));
  } finally {
    await main.end();
  }
}

/** Runs the server, and what windows need on a machine without a desktop. `home` keeps their data. */
async function withServer<T>(
  home: string,
  work: (server: OwnProcess<LargeServer>, home: string) => Promise<T>,
): Promise<T> {
  const releases: (() => unknown)[] = [];
  try {
    releases.push(await provideDisplay());
    if (process.platform === 'linux' && !process.env.DBUS_SESSION_BUS_ADDRESS) {
      const keyring = await startKeyring(join(home, 'keyring'));
      releases.push(keyring.release, () => delete process.env.DBUS_SESSION_BUS_ADDRESS);
      Object.assign(process.env, keyring.env);
    }
    const server = await startProcess<LargeServer>('large-server', join(home, 'server.json'));
    releases.push(server.end);
    process.env.QUORVANDEL_API_URL = (await server.call('access')).url;
    return await work(server, home);
  } finally {
    for (const release of releases.reverse()) await release();
  }
}

async function measure(server: OwnProcess<LargeServer>, home: string): Promise<Figure[]> {
  await server.call('replayCards');
  return measureWorkday(
    home,
    await server.call('tabs'),
    await server.call('clientTabs', CLIENT_TABS),
  );
}

export async function run(): Promise<readonly Figure[]> {
  const kept = process.env.QUORVANDEL_BENCH_HOME;
  const home = mkdtempSync(join(tmpdir(), 'bench-'));
  process.env.TZ = 'Europe/Berlin';
  try {
    if (kept && existsSync(kept)) {
      cpSync(kept, home, { recursive: true });
      return await withServer(home, measure);
    }
    const download = await withServer(home, fillMirror);
    if (kept) cpSync(home, kept, { recursive: true });
    return [...(await withServer(home, measure)), download];
  } finally {
    rmSync(home, { recursive: true, maxRetries: 5 });
  }
}
