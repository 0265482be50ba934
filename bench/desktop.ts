/** What the desktop adds to the browser that it runs on. */
import { QUESTION_ADDRESS } from '@main/platform/chromium/pages/question-page';
import type { Desktop, DesktopWindow, WindowPage } from '@main/platform/desktop';
import { type Figure, figure } from './measuring/figure';
import { onRealDesktop } from './measuring/on-real-desktop';
import { median, milliseconds } from './measuring/times';

const BATCHES = 20;
const REQUESTS = 50;
const WINDOWS = 7;

const emptyPage: WindowPage = { kind: 'remote', url: QUESTION_ADDRESS };
const signInPage: WindowPage = { kind: 'app', page: 'sign-in' };

/**
 * The creation of the window lies outside the measured time: untilPaint runs from the start of the
 * load until both the load and the first paint are done.
 */
async function openWindow(desktop: Desktop, page: WindowPage) {
  const size = { width: 500, height: 650 };
  const window = await desktop.windows.create({ title: 'Bench', size, bridge: true });
  // The listener is attached before the load starts, because ready-to-show can fire before load
  // resolves, and a listener added later would wait for an event that has already passed.
  const painted = new Promise<void>((resolve) => {
    window.on('ready-to-show', () => resolve());
  });
  const untilPaint = await milliseconds(async () => {
    await window.load(page);
    await painted;
  });
  return { window, untilPaint };
}

async function requestTimes({ page }: DesktopWindow) {
  const ours: number[] = [];
  const bare: number[] = [];
  // Both kinds of request take turns batch by batch, so a machine that slows down during the run
  // affects both medians. Each ends up with 20 × 50 = 1,000 samples.
  for (let batch = 0; batch < BATCHES; batch += 1) {
    // The loop and its clock run inside the page, so the trip that starts the script and brings
    // the 50 times back is in none of them.
    const times = await page.evaluate(`(async () => {
      const times = [];
      for (let round = 0; round < ${REQUESTS}; round += 1) {
        const start = performance.now();
        await desktopApi.getAppVersion();
        times.push(performance.now() - start);
      }
      return times;
    })()`);
    ours.push(...(times as number[]));
    for (let round = 0; round < REQUESTS; round += 1) {
      bare.push(await milliseconds(() => page.evaluate('1')));
    }
  }
  return { ours: median(ours), bare: median(bare) };
}

async function paintTimes(desktop: Desktop) {
  const ours: number[] = [];
  const bare: number[] = [];
  for (let round = 0; round < WINDOWS; round += 1) {
    // Each round opens one window of either kind, which gives both medians seven samples taken
    // under like conditions.
    for (const [times, page] of [
      [bare, emptyPage],
      [ours, signInPage],
    ] as const) {
      const { window, untilPaint } = await openWindow(desktop, page);
      times.push(untilPaint);
      window.destroy();
    }
  }
  return { ours: median(ours), bare: median(bare) };
}

export const run = (): Promise<readonly Figure[]> =>
  onRealDesktop(async (desktop) => {
    // The handler returns a constant, so the time is that of the way there and back, and not of
    // any work behind it.
    desktop.requests.handle('app:getVersion', () => '1');
    const { window } = await openWindow(desktop, signInPage);
    return [
      figure('a request over the bridge', await requestTimes(window), {
        limit: 3,
        bare: 'a bare protocol round trip',
      }),
      figure('first paint of the sign-in window', await paintTimes(desktop), {
        limit: 2,
        bare: 'an empty window',
      }),
    ];
  });
