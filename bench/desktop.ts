/**
 * What the desktop adds to the browser it stands on: the bridge over the bare protocol beneath
 * it, and the sign-in window over one that shows an empty page.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createChromiumDesktop } from '@main/platform/chromium/chromium-desktop';
import { QUESTION_ADDRESS } from '@main/platform/chromium/pages/question-page';
import type { Desktop, WindowPage } from '@main/platform/desktop';
import { provideDisplay } from '../e2e/support/display';

const ROUNDS = 1000;
const WINDOWS = 7;

const median = (values: number[]): number =>
  values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

const emptyPage: WindowPage = { kind: 'remote', url: QUESTION_ADDRESS };
const signInPage: WindowPage = { kind: 'app', page: 'sign-in' };

async function openWindow(desktop: Desktop, page: WindowPage) {
  const size = { width: 500, height: 650 };
  const window = await desktop.windows.create({ title: 'Bench', size, bridge: true });
  const painted = new Promise<number>((resolve) => {
    window.on('ready-to-show', () => resolve(performance.now()));
  });
  const started = performance.now();
  await window.load(page);
  return { window, untilPaint: (await painted) - started };
}

export async function run() {
  const releaseDisplay = await provideDisplay();
  const folder = mkdtempSync(join(tmpdir(), 'bench-desktop-'));
  const desktop = await createChromiumDesktop({ embedded: true, args: [] });
  desktop.app.userData = folder;
  try {
    await desktop.app.ready();
    desktop.requests.handle('app:getVersion', () => '1');
    const { window } = await openWindow(desktop, signInPage);

    const bare: number[] = [];
    const requests = (await window.page.evaluate(`(async () => {
      const times = [];
      for (let round = 0; round < ${ROUNDS}; round += 1) {
        const start = performance.now();
        await desktopApi.getAppVersion();
        times.push(performance.now() - start);
      }
      return times;
    })()`)) as number[];
    for (let round = 0; round < ROUNDS; round += 1) {
      const start = performance.now();
      await window.page.evaluate('1');
      bare.push(performance.now() - start);
    }

    const paints = { empty: [] as number[], signIn: [] as number[] };
    for (let round = 0; round < WINDOWS; round += 1) {
      for (const [times, page] of [
        [paints.empty, emptyPage],
        [paints.signIn, signInPage],
      ] as const) {
        const opened = await openWindow(desktop, page);
        times.push(opened.untilPaint);
        opened.window.destroy();
      }
    }
    const request = median(requests);
    const roundTrip = median(bare);
    const signIn = median(paints.signIn);
    const empty = median(paints.empty);
    return [
      {
        name: 'a request over the bridge, over a bare protocol round trip',
        ratio: request / roundTrip,
        limit: 3,
        note: `${request.toFixed(2)} ms, ${roundTrip.toFixed(2)} ms`,
      },
      {
        name: 'first paint of the sign-in window, over a window with an empty page',
        ratio: signIn / empty,
        limit: 2,
        note: `${Math.round(signIn)} ms, ${Math.round(empty)} ms`,
      },
    ];
  } finally {
    await desktop.app.quit();
    await releaseDisplay();
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  }
}
