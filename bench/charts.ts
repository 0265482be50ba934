/** What one move of the pointer costs over the heaviest charts, against the time of a frame. */

import { join } from 'node:path';
import { launchPlainBrowser } from '../e2e/support/plain-browser';
import { type Figure, withinFrame } from './measuring/figure';
import { timePointerMoves } from './measuring/pointer-moves';

const CHARTS = [
  { name: 'a pointer move over 5,000 points', over: 'hover-layer', shows: '[role="tooltip"]' },
  {
    name: 'scrubbing 84 buckets, one move',
    over: 'chart-scrubber',
    shows: '[data-mark="scrub-line"]',
  },
] as const;

export async function run(): Promise<readonly Figure[]> {
  const browser = await launchPlainBrowser();
  try {
    const page = await browser.newPage();
    // Each request of the page is answered with the file of the same path under out/bench-charts,
    // so nothing has to listen on localhost, but the built page must lie there beforehand. The
    // path /index.html becomes out/bench-charts/index.html.
    await page.route('**/*', (route) =>
      route.fulfill({ path: join('out/bench-charts', new URL(route.request().url()).pathname) }),
    );
    await page.goto('http://localhost/index.html');
    const figures: Figure[] = [];
    // One chart after the other, since both are on the same page and share its thread.
    for (const chart of CHARTS) {
      figures.push(withinFrame(chart.name, await timePointerMoves(page, chart)));
    }
    return figures;
  } finally {
    await browser.close();
  }
}
