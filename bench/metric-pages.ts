/** The sleep page over two years of nights and the history of 20,000 entries, in a real window. */

import type { Locator } from 'playwright-core';
import { rowAdder } from '../demo/data/demo-data';
import { expandPanel } from '../e2e/support/controls';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { figure, SCREEN_MS, withinFrame, withinScreen } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { timePointerMoves } from './measuring/pointer-moves';
import { uuid } from './measuring/sample-values';

const CLIENT = 'Felix Seidel';
const NIGHTS = 758;
const ENTRIES = 20_000;
/**
 * Each key becomes a metric of its own, `deep` for instance `sleep_deep_min`, so the 758 nights
 * make 4,548 rows. The three stages add up to the time asleep: 90 + 240 + 110 = 440.
 */
const SLEEP_MINUTES = { asleep: 440, in_bed: 480, deep: 90, light: 240, rem: 110, awake: 20 };
const TYPED_KEYS = ['body_weight', 'body_fat_pct', 'mood', 'waist_circumference'];
const HOUR_MS = 3_600_000;

/** From a press until a frame shows the selector, timed in the page. */
const timePress = (control: Locator, shows: string): Promise<number> =>
  control.evaluate(async (element: HTMLElement, selector) => {
    const start = performance.now();
    element.click();
    // Waits at least one frame before it looks. The selector must therefore match nothing before
    // the press, or the result is merely the time of one frame. After 30 seconds the loop gives up
    // without an error and the elapsed time is returned, which then shows as a very slow figure.
    do await new Promise(requestAnimationFrame);
    while (!document.querySelector(selector) && performance.now() - start < 30_000);
    return performance.now() - start;
  }, shows);

export const run = () =>
  onApplication('company', async (app) => {
    const { database } = app.server;
    const [client] = database.find('profiles', ({ full_name }) => full_name === CLIENT);
    const add = rowAdder(
      (table, row) => database.seed(table, row),
      String(database.find('companies')[0]?.id),
    );
    // Shared by the nights and the typed entries, so that no two rows get the same id.
    let count = 0;
    function addEntry(hoursAgo: number, fields: object): void {
      // Fractions of an hour are welcome: the typed entries pass `n / 10`, which puts them six
      // minutes apart and spreads 20,000 of them over about 83 days.
      const measured_at = new Date(Date.now() - hoursAgo * HOUR_MS).toISOString();
      count += 1;
      add(
        'metric_entries',
        { id: uuid(1, count), user_id: client?.id, measured_at, ...fields },
        measured_at,
      );
    }
    for (let night = 1; night <= NIGHTS; night += 1) {
      for (const [part, value_number] of Object.entries(SLEEP_MINUTES)) {
        addEntry(24 * night, {
          metric_key: `sleep_${part}_min`,
          value_number,
          source_type: 'health_connect',
          source_id: 'com.example.pulsband',
        });
      }
    }
    for (let n = 0; n < ENTRIES; n += 1) {
      // The four keys take turns, so each gets 5,000 entries, with values from 5 to 9.
      const metric_key = TYPED_KEYS[n % TYPED_KEYS.length];
      addEntry(n / 10, { metric_key, value_number: 5 + (n % 5), source_type: 'manual' });
    }

    const page = await signInAs(app, 'trainer');
    await page.setViewportSize(WINDOW_SIZE);
    await page.locator('[data-coach-tour="nav-clients"]').click({ timeout: 120_000 });
    // Has to come before the steps below, which find tabs, regions and buttons by their English
    // names. The navigation above is found by an attribute instead.
    app.tellWindows('language-changed', 'en');
    await page.getByText(CLIENT).first().click();
    await page.getByRole('tab', { name: 'History' }).click();
    const health = await expandPanel(page, 'health');
    await health
      .getByRole('region', { name: 'Sleep' })
      .getByRole('button')
      .first()
      .click({ timeout: 120_000 });
    await page.locator('[data-mark="night"]').first().waitFor();
    // The timed presses start only once the journal has come to rest, after the first chart is on
    // screen.
    await app.server.journal.idle();
    const show = (name: string, mark: string) =>
      timePress(page.getByRole('dialog').getByText(name, { exact: true }), `[data-mark="${mark}"]`);
    const year = await show('Year', 'night-bar');
    // Takes the bars of the year off the screen. Without this step the second press on "Year"
    // would find the bars of the first and end after one frame.
    await show('Week', 'night');
    const yearAgain = await show('Year', 'night-bar');
    const scrub = await timePointerMoves(page, {
      over: 'chart-scrubber',
      shows: '[data-mark="scrub-line"]',
    });
    await page.keyboard.press('Escape');

    const progress = page.locator('[data-client-panel="progress"]');
    // Measured until the first entry is in the list, not until the count below is right.
    const history = await timePress(
      progress.getByRole('button').first(),
      '[aria-label="Entries"] li',
    );
    // Makes sure that the list opened over the full history and not over a part of it. The pattern
    // takes "20,000", "20.000" and "20000", and also a few entries more, such as 20,004. Otherwise
    // the bench fails after a second.
    await progress.getByText(/^100 of 20\D?\d{3}$/).waitFor({ timeout: 1000 });

    return [
      // The mirror keeps no sleep readings, so this includes the requests to the server.
      figure(
        'a year of sleep, click to chart',
        { ours: year, bare: SCREEN_MS },
        { limit: 3, bare: 'a screen' },
      ),
      withinScreen('the same with its days at hand', yearAgain),
      withinFrame('one scrub step on it', scrub),
      withinScreen('opening the history of 20,000 entries', history),
    ];
  });
