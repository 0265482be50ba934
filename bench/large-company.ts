/**
 * The whole application with 5,000 clients and a million measurements, one consent withdrawn.
 * Server, main process and bench are three processes. The first download takes minutes: a folder
 * named in `QUORVANDEL_BENCH_HOME` keeps its result, and later runs start on a copy of that.
 * `QUORVANDEL_BENCH_SCREENS=recipes,dashboard` opens only these screens.
 */
import { cpSync, existsSync } from 'node:fs';
import { setTimeout as pause } from 'node:timers/promises';
import { measureWorkday, memoryFigure } from './large-company/workday';
import type { Figure } from './measuring/figure';
import { inFolder } from './measuring/in-folder';
import type { OwnProcess } from './measuring/own-process';
import { withServer } from './measuring/with-server';
import { Workstation } from './measuring/workstation';
import type { LargeServer } from './processes/large-server';

const CLIENT_TABS = 100;
const SHELL_PATIENCE_MS = 120_000;

async function fillMirror(server: OwnProcess<LargeServer>, home: string): Promise<Figure> {
  await server.call('withdrawConsent');
  const workstation = await Workstation.start(home, await server.call('access'));
  const { main, page } = workstation;
  try {
    // A window without tabs would start on the dashboard, and compute it before it is measured.
    // Repeated, since a shell that is still mounting isn't listening yet.
    const until = Date.now() + SHELL_PATIENCE_MS;
    while ((await page.locator('[data-tab-id]').count()) === 0) {
      if (Date.now() > until) throw new Error('The window opens no tab');
      await main.call('openTab', { id: 'help', type: 'help', title: 'Help', params: {} });
      await pause(100);
    }
    await main.call('synchronize');
    // What the consent covers is downloaded once more, without it.
    await server.call('untilQuiet');
    return memoryFigure('during the first download', await main.call('peakMegabytes'));
  } finally {
    await workstation.end();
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

export const run = (): Promise<readonly Figure[]> =>
  inFolder(async (home) => {
    const kept = process.env.QUORVANDEL_BENCH_HOME;
    const measured = () => withServer('large-server', home, measure);
    if (kept && existsSync(kept)) {
      cpSync(kept, home, { recursive: true });
      return measured();
    }
    const download = await withServer('large-server', home, fillMirror);
    if (kept) cpSync(home, kept, { recursive: true });
    return [...(await measured()), download];
  });
