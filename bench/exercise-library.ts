/** The library page over 1,200 exercises, in a real window. */

import { MUSCLE_MAP_VOCABULARY } from '@shared/training/muscle-regions';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { withinScreen } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { uuid } from './measuring/sample-values';
import { median } from './measuring/times';

const EXERCISES = 1200;
const ROUNDS = 20;

/** Runs in the page: from typing the text, or tapping the region of that number, to other cards. */
async function timeChange(action: string | number): Promise<number> {
  // The pause lies before the start of the clock, so work left over from the previous change has
  // time to finish without being counted in this one.
  await new Promise((resolve) => setTimeout(resolve, 150));
  const shown = () => document.querySelector('[data-result-count]')?.textContent;
  const before = shown();
  const start = performance.now();
  if (typeof action === 'string') {
    // Selecting the old text makes the insertion replace it: after "z" the field holds "zz" and
    // not "zzz". The insertion raises the input events that typing would.
    document.querySelector<HTMLInputElement>('[role="tabpanel"] [role="search"] input')?.select();
    document.execCommand('insertText', false, action);
  } else {
    // SVG elements have no click method, so the event is built by hand. It bubbles in order to
    // reach listeners further up in the document.
    document
      .querySelectorAll('g[role="checkbox"]')
      [action]?.dispatchEvent(new MouseEvent('click', { bubbles: true }));
  }
  // The changed count is the sign that the new result is there. After a second the wait ends
  // without an error, and the time returned is then about 1,000 ms.
  while (shown() === before && performance.now() - start < 1000)
    await new Promise((resolve) => setTimeout(resolve));
  // Reading a rectangle forces the pending layout, which thereby falls within the measured time.
  document.body.getBoundingClientRect();
  return performance.now() - start;
}

export const run = () =>
  onApplication('company', async (app) => {
    const { database, journal } = app.server;
    for (let n = 0; n < EXERCISES; n += 1) {
      // The names hold 0 to 39 letters "z", 30 exercises for each length. A text of k letters is
      // therefore contained in 30 × (40 − k) of them: 1,170 for the first keystroke and 600 for
      // the twentieth.
      database.write('exercises', {
        id: uuid(1, n),
        company_id: null,
        // Each further letter of "zzz…" finds fewer, so that every keystroke changes the count.
        name: `Aa ${'z'.repeat(n % (2 * ROUNDS))} ${n}`,
        j_muscle_engagements: [
          { muscle_id: MUSCLE_MAP_VOCABULARY[n % MUSCLE_MAP_VOCABULARY.length] },
        ],
        j_media_refs: [{ type: 'image', media_id: uuid(2, n) }],
      });
    }
    const page = await signInAs(app, 'trainer');
    await page.setViewportSize(WINDOW_SIZE);
    await page
      .locator('[data-tab-id]')
      .or(page.locator('[data-coach-tour="nav-clients"]'))
      .first()
      .waitFor();
    const tab = { id: 'exercise-library', type: 'exercise-library', title: 'Library', params: {} };
    app.tellWindows('tab:open', tab);
    // The pattern accepts any total from 1200 to 1299, with or without a separator after the first
    // digit, so a few exercises that were there before do no harm.
    await page.getByText(/^1–50 \w+ 1\D?2\d\d/).waitFor();
    await page.waitForTimeout(1500);
    // Without its last four characters the first picture's id serves as a prefix shared with
    // others. The set counts a target once, however often it was requested.
    const pictures = new Set(
      journal.requests
        .map(({ target }) => target)
        .filter((path) => path.includes(uuid(2, 0).slice(0, -4))),
    );
    // Without this check a library that loads no pictures would report 0 and pass its limit.
    if (pictures.size === 0) throw new Error('No card has read its picture');

    const typed: number[] = [];
    const tapped: number[] = [];
    const search = page.locator('[role="tabpanel"] [role="search"] input');
    await search.focus();
    for (let n = 1; n <= ROUNDS; n += 1) typed.push(await page.evaluate(timeChange, 'z'.repeat(n)));
    // The search is emptied first, so that the taps filter the whole library and not what the last
    // text left of it.
    await search.fill('');
    await page.locator('[role="tabpanel"] [aria-haspopup="dialog"]').click();
    for (let n = 0; n < ROUNDS; n += 1) tapped.push(await page.evaluate(timeChange, n));

    // The third entry has a plain count as its ratio, so its limit is a number of pictures.
    return [
      withinScreen('from a keystroke to the new cards', median(typed)),
      withinScreen('from a tap on the map to the new cards', median(tapped)),
      { name: 'pictures read on opening the library', ratio: pictures.size, limit: 36 },
    ];
  });
