// What `npm start` does without a display: it visits the main screens and saves screenshots.
import type { Page } from 'playwright-core';
import { runApplication, WINDOW_SIZE } from './running-application';
import { signInAs } from './sign-in';

const QUIET_MS = 1000;
const STEP_TIMEOUT_MS = 60_000;

const section = (page: Page, id: string) => page.locator(`[data-coach-tour="nav-${id}"]`).click();
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).first().click();

/** In the order of the visit: each screen is reached from the one before. */
const SCREENS: Readonly<Record<string, (page: Page) => Promise<unknown>>> = {
  dashboard: (page) =>
    page.getByRole('region', { name: 'Needs attention' }).getByRole('button').first().waitFor(),
  async client(page) {
    await section(page, 'clients');
    await button(page, /^Felix/);
    await page.getByRole('region', { name: 'Adherence' }).waitFor();
  },
  async calendar(page) {
    await page.getByRole('tab', { name: 'Planning' }).click();
    await page.getByText('Month', { exact: true }).click();
    await page.locator('[data-chip]').first().waitFor();
  },
  async chat(page) {
    await section(page, 'chat');
    await button(page, /Aylin/);
  },
  async 'workout-editor'(page) {
    await section(page, 'library');
    await button(page, /^Kraft und Laufen/);
    await page.getByLabel('Set 1: Weight').first().waitFor();
  },
  tasks: (page) => section(page, 'tasks'),
};

/** Runs in the page: resolves once nothing is loading and the document has stopped changing. */
const settled = (quietMs: number) =>
  new Promise<void>((resolve) => {
    let hasChanged = true;
    const observer = new MutationObserver(() => {
      hasChanged = true;
    });
    observer.observe(document.body, { childList: true, subtree: true });
    const timer = setInterval(() => {
      const spinners = [...document.querySelectorAll('main .animate-spin, main .animate-pulse')];
      if (!hasChanged && !spinners.some((each) => each.checkVisibility())) {
        clearInterval(timer);
        observer.disconnect();
        resolve();
      }
      hasChanged = false;
    }, quietMs);
  });

const app = await runApplication({ size: 'company' }).catch((error: unknown) => {
  console.error(error instanceof Error ? error.stack : error);
  process.exit(1);
});
try {
  await app.picture(await app.window('sign-in'), 'sign-in');
  const page = await signInAs(app, 'trainer');
  page.setDefaultTimeout(STEP_TIMEOUT_MS);
  await page.setViewportSize(WINDOW_SIZE);
  await page.getByRole('main').waitFor();
  // The screens are found by their English labels, whatever this machine's language is.
  app.tellWindows('language-changed', 'en');
  console.log(`Signed in as ${app.server.account('trainer').email}. Saving screenshots:`);
  console.log('  screenshots/sign-in.png');
  for (const [name, open] of Object.entries(SCREENS)) {
    await open(page);
    // Neither the pointer nor the focus may leave a tooltip in the picture.
    await page.evaluate('document.activeElement?.blur()');
    await page.mouse.move(WINDOW_SIZE.width / 2, 0);
    await Promise.race([page.evaluate(settled, QUIET_MS), page.waitForTimeout(20 * QUIET_MS)]);
    await app.picture(page, name);
    console.log(`  screenshots/${name}.png`);
  }
  console.log('To sign in yourself, run `npm start` on a desktop: it prints the accounts and');
  console.log("their password. `npm run demo` prints them too, and runs the demo's server alone.");
} finally {
  await app.release();
}
process.exit(0);
