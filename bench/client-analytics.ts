/** The analytics panel of a client with 90 days of dense rows, in a real window. */
import { runApplication } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { type Figure, figure } from './measuring/figure';
import { median } from './measuring/times';

const SCREEN_MS = 100;
const ROUNDS = 7;

/** Runs in the page: opens the panel, waits for a frame with its figures, and closes it again. */
async function openPanel(): Promise<number> {
  const panel = document.querySelector('[data-client-panel="analytics"]');
  const toggle = panel?.querySelector('button');
  const start = performance.now();
  toggle?.click();
  do await new Promise(requestAnimationFrame);
  while (!panel?.querySelector('.figures'));
  const time = performance.now() - start;
  toggle?.click();
  await new Promise((resolve) => setTimeout(resolve, 500));
  return time;
}

export async function run(): Promise<readonly Figure[]> {
  const app = await runApplication({ size: 'company' });
  try {
    const page = await signInAs(app, 'trainer');
    await page.setViewportSize({ width: 1440, height: 900 });
    await page.locator('[data-coach-tour="nav-clients"]').click({ timeout: 120_000 });
    await page.getByText('Felix Seidel').first().click();
    await page.getByRole('tab', { name: /^(History|Verlauf|Historie)$/ }).click();
    await page.locator('[data-client-panel="analytics"]').scrollIntoViewIfNeeded();
    await page.waitForTimeout(3000);
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) times.push(await page.evaluate(openPanel));
    const [first = 0, ...later] = times;
    const beside = (ours: number) => ({ ours, bare: SCREEN_MS });
    return [
      figure('the analytics panel, with loading its code', beside(first), {
        limit: 3,
        bare: 'a screen',
      }),
      figure('the analytics panel', beside(median(later)), { limit: 1, bare: 'a screen' }),
    ];
  } finally {
    await app.release();
  }
}
