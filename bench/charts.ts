/** What one move of the pointer costs over the heaviest charts, against the time of a frame. */
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { launchPlainBrowser } from '../e2e/support/plain-browser';
import { type Figure, figure } from './measuring/figure';
import { median } from './measuring/times';

const FRAME_MS = 16;
const MOVES = 80;

const CHARTS = [
  { name: 'a pointer move over 5,000 points', over: 'hover-layer', shows: '[role="tooltip"]' },
  {
    name: 'scrubbing 84 buckets, one move',
    over: 'chart-scrubber',
    shows: '[data-mark="scrub-line"]',
  },
] as const;

/** All that the page's thread does for a move: hit test, script, style, layout and paint. */
async function timeMoves(page: Page, { over, shows }: (typeof CHARTS)[number]): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  async function busyMs(): Promise<number> {
    await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))));
    const { metrics } = await session.send('Performance.getMetrics');
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN);
  }

  const box = await page.locator(`[data-mark="${over}"]`).boundingBox();
  if (!box) throw new Error(`No ${over} is drawn`);
  const times: number[] = [];
  for (let move = 1, before = await busyMs(); move < MOVES; move += 1) {
    await page.mouse.move(box.x + (box.width * move) / MOVES, box.y + box.height / 2);
    const after = await busyMs();
    times.push(after - before);
    before = after;
  }
  // Moves that reached nothing would be quick, too.
  await page.locator(shows).waitFor({ state: 'attached', timeout: 1000 });
  return median(times);
}

export async function run(): Promise<readonly Figure[]> {
  const browser = await launchPlainBrowser();
  try {
    const page = await browser.newPage();
    await page.route('**/*', (route) =>
      route.fulfill({ path: join('out/bench-charts', new URL(route.request().url()).pathname) }),
    );
    await page.goto('http://localhost/index.html');
    const figures: Figure[] = [];
    for (const chart of CHARTS) {
      const times = { ours: await timeMoves(page, chart), bare: FRAME_MS };
      figures.push(figure(chart.name, times, { limit: 1, bare: 'a frame' }));
    }
    return figures;
  } finally {
    await browser.close();
  }
}
