/** A keystroke in the half-life under a year of three doses a day, and assigning 100 items. */

import { randomUUID } from 'node:crypto';
import { addDays, ymdUtc } from '@shared/days/civil-day';
import type { Page } from 'playwright-core';
import { expandPanel } from '../e2e/support/controls';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { figure, withinFrame } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { median } from './measuring/times';

const NAME = 'A hundred items';
const SECOND_MS = 1000;
/** Half-lives whose samples coincide, so that the model draws the year instead of refusing it. */
const HALF_LIVES = ['24', '48', '96'];

/** Runs in the page: from the input event until the new curve is laid out. */
async function timeKeystroke(field: HTMLInputElement, text: string): Promise<number> {
  // Lets work left over from the former keystroke end before the clock starts.
  await new Promise((resolve) => setTimeout(resolve, 50));
  const curve = () => document.querySelector('[data-series]')?.getAttribute('points');
  // Kept to prove later that the curve was redrawn; an unchanged one would mean that nothing was
  // measured.
  const before = curve();
  // With the whole content selected, the inserted text replaces the old number instead of adding
  // to it.
  field.select();
  const start = performance.now();
  // Fires an input event as typing does, so the page's own handlers run. Setting `value` from a
  // script fires none.
  document.execCommand('insertText', false, text);
  await Promise.resolve();
  // Reading `offsetWidth` makes the browser lay out the page at once, so the layout falls within
  // the measured time. A missing or unchanged curve ends the run, because the time would then
  // stand for no drawing.
  if (!field.offsetWidth || !curve() || curve() === before) throw new Error('No new curve');
  return performance.now() - start;
}

/**
 * Returns the expanded panel, and callers search within it, so that equal labels elsewhere on the
 * page don't match.
 */
async function openPanel(page: Page, section: string, id: string) {
  await page.getByRole('tab', { name: section }).click();
  return expandPanel(page, id);
}

export const run = () =>
  onApplication('company', async (app) => {
    const { database } = app.server;
    const [client] = database.find('profiles', ({ full_name }) => full_name === 'Felix Seidel');
    const company_id = database.find('supplement_templates')[0]?.company_id;
    const [template_id, plan_id] = [randomUUID(), randomUUID()];
    database.write('supplement_templates', { id: template_id, company_id, name: NAME });
    // The count must agree with the text "100 supplements", whose appearance ends the measurement
    // of the assignment.
    for (let count = 0; count < 100; count += 1) {
      database.write('supplement_template_items', {
        id: randomUUID(),
        name: `Item ${count}`,
        amount: 1,
        unit: 'capsules',
        template_id,
        company_id,
      });
    }
    const own = { user_id: client?.id, company_id };
    const today = ymdUtc(Date.now());
    // Starts 500 days back, well before the 365 days that are drawn, so the plan covers the whole
    // range.
    database.write('supplement_plans', {
      id: plan_id,
      ...own,
      status: 'active',
      start_date: addDays(today, -500),
    });
    // Three times a day over 366 days make 1,098 doses under the curve.
    database.write('supplement_plan_items', {
      id: randomUUID(),
      plan_id,
      ...own,
      name: 'Caffeine',
      amount: 100,
      unit: 'mg',
      scheduled_times: ['08:00', '14:00', '20:00'],
    });

    const page = await signInAs(app, 'trainer');
    await page.setViewportSize(WINDOW_SIZE);
    await page.locator('[data-coach-tour="nav-clients"]').click({ timeout: 120_000 });
    await page.getByText('Felix Seidel').first().click();
    // The client was found by name, which needs no language; the tabs, buttons and labels from
    // here on are matched in English.
    app.tellWindows('language-changed', 'en');
    const plans = await openPanel(page, 'Planning', 'supplementPlan');
    await plans.getByRole('button', { name: 'Assign plan' }).click();
    await plans.getByText(NAME).click();
    await plans.getByRole('button', { name: 'Assign', exact: true }).click();
    const start = performance.now();
    await plans.getByText('100 supplements').waitFor();
    const assigning = performance.now() - start;

    const medication = await openPanel(page, 'History', 'steroidPlotter');
    const halfLife = medication.getByLabel('Half-life (h)', { exact: true });
    // Set before the range grows to a year, so that the model already has a half-life it can draw
    // at that length.
    await halfLife.fill('96');
    await medication.getByLabel('Last day').fill(today);
    // Both ends count: 365 days back and today make the 366 days named in the figure.
    await medication.getByLabel('First day').fill(addDays(today, -365));
    // The first curve has to be there before the keystrokes, each of which compares its result
    // with the curve it found.
    await medication.locator('[data-series]').waitFor();
    await halfLife.focus();
    const keystrokes: number[] = [];
    for (let round = 0; round < 15; round += 1) {
      // Goes from 96 to 24, 48 and 96 again, so no keystroke repeats the value already in the
      // field. 15 rounds give 45 times.
      for (const text of HALF_LIVES) keystrokes.push(await halfLife.evaluate(timeKeystroke, text));
    }
    // The assignment is set against one second, and its limit of 2 allows two.
    return [
      withinFrame('a keystroke in the half-life, 3 doses a day over 366 days', median(keystrokes)),
      figure(
        'assigning a supplement template of 100 items',
        { ours: assigning, bare: SECOND_MS },
        { limit: 2, bare: 'a second' },
      ),
    ];
  });
