import type { Page } from 'playwright-core';
import { median } from './times';

const MOVES = 80;

/** All that the page's thread does for a move: hit test, script, style, layout and paint. */
export async function timePointerMoves(
  page: Page,
  { over, shows }: { readonly over: string; readonly shows: string },
): Promise<number> {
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
