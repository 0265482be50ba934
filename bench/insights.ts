/** The tabs of a client's insights that come from the mirror, in a real window. */

import { expandPanel } from '../e2e/support/controls';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { withinScreen } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { median } from './measuring/times';

const PANEL = '[data-client-panel="insightsPack"]';
const TABS = ['Load', 'Consistency'];
const ROUNDS = 5;

/** Runs in the page: from the click on a tab until a frame shows its table of weeks. */
async function showTab([panel, name]: readonly [string, string]): Promise<number> {
  // The tabs are looked up before the clock starts, so the search for them isn't counted.
  const tabs = [...document.querySelectorAll<HTMLElement>(`${panel} [role="tab"]`)];
  const start = performance.now();
  tabs.find((tab) => tab.textContent === name)?.click();
  // The condition is checked only after a frame has been awaited, so even a table that appears at
  // once costs a frame.
  do await new Promise(requestAnimationFrame);
  while (!document.querySelector(`${panel} [role="tabpanel"][aria-label="${name}"] table`));
  // The code after a frame callback still runs before that frame is painted. A further task lets
  // the painting fall within the time.
  await new Promise((painted) => setTimeout(painted));
  return performance.now() - start;
}

export const run = () =>
  onApplication('company', async (app) => {
    const page = await signInAs(app, 'trainer');
    await page.setViewportSize(WINDOW_SIZE);
    // The first click has up to two minutes, since it also waits for the navigation to appear
    // after the sign-in.
    await page.locator('[data-coach-tour="nav-clients"]').click({ timeout: 120_000 });
    await page.getByText('Aylin Krämer').first().click();
    await page.getByRole('tab', { name: 'History' }).click();
    await expandPanel(page, 'insightsPack');
    await page.locator(`${PANEL} [data-pillar="riverezu"]`).scrollIntoViewIfNeeded();
    // The panel is open and in view by now, and the pause keeps its own loading out of the first
    // round.
    await page.waitForTimeout(2000);

    const times = new Map(TABS.map((name): [string, number[]] => [name, []]));
    // The two tabs alternate within each round, so from the second click on, the tab clicked is
    // not the one that was opened last. Clicking the same one again would find its table already
    // there.
    for (let round = 0; round < ROUNDS; round += 1)
      for (const [name, own] of times)
        own.push(await page.evaluate(showTab, [PANEL, name] as const));
    return [...times].map(([name, own]) =>
      withinScreen(`the tab "${name}", from click to chart`, median(own)),
    );
  });
