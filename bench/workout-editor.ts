/** A template of 7 days × 12 entries × 5 sets: a keystroke in one of its cells, and assigning it. */

import { randomUUID } from 'node:crypto';
import { expandPanel } from '../e2e/support/controls';
import { signInAs } from '../e2e/support/sign-in';
import { figure, withinFrame } from './measuring/figure';
import { timeKeystroke } from './measuring/keystroke';
import { onApplication } from './measuring/on-application';
import { list } from './measuring/sample-values';
import { median } from './measuring/times';

/**
 * Also the text by which the template is picked from the list when it is assigned.
 */
const NAME = 'A full week';
const KEYSTROKES = 60;
const SECOND_MS = 1000;

/** Runs in the page. React hands an element new props whenever it renders it again. */
function propsOf(element: Element): unknown {
  // React adds a random suffix to this key, so only its beginning can be compared. Without such a
  // key the result is undefined.
  return Object.entries(element).find(([key]) => key.startsWith('__reactProps'))?.[1];
}

export const run = () =>
  onApplication('company', async (app) => {
    const { database } = app.server;
    // Exercises that belong to no company and no user and are not deleted; the first twelve fill
    // every day of the template.
    const exercises = database.find(
      'exercises',
      (row) => !row.company_id && !row.user_id && !row.deleted_at,
    );
    const sets = list(5, () => ({
      reps: 8,
      weight_kg: 60,
      rest_seconds: 90,
      expected_rpe: 8,
      tempo_down: 3,
    }));
    const workouts = list(7, () => ({
      id: randomUUID(),
      exercises: list(12, (index) => ({
        id: randomUUID(),
        exercise_id: exercises[index]?.id,
        prescription: { sets },
      })),
    }));
    const templateId = randomUUID();
    const company_id = database.find('workout_templates')[0]?.company_id;
    database.write('workout_templates', {
      id: templateId,
      company_id,
      name: NAME,
      data: { version: 1, workouts },
    });

    const page = await signInAs(app, 'trainer');
    await page.locator('[data-coach-tour="nav-clients"]').click();
    await page.getByRole('button', { name: /^Aylin/ }).click();
    // The labels looked up from here on are English. The steps before this use an attribute and a
    // name instead.
    app.tellWindows('language-changed', 'en');
    app.tellWindows('tab:open', {
      id: 'week',
      type: 'workout-template',
      title: NAME,
      params: { templateId },
    });
    const editor = page.locator('[aria-labelledby="tab:week"]');
    // Positions count from 0, so this is the sixth match, and the neighbour below is the fifth.
    const cell = editor.getByLabel('Set 3: Weight').nth(5);
    await cell.focus();
    await editor.getByRole('meter').first().waitFor();
    const keystrokes: number[] = [];
    // Not timed, and done before the neighbour's props are noted, so whatever the first edit alone
    // sets off affects neither result.
    await cell.evaluate(timeKeystroke, '1');
    const neighbour = editor.getByLabel('Set 3: Weight').nth(4);
    // A handle keeps the object itself in the page. A copy sent out to this process could not be
    // compared by identity.
    const drawn = await neighbour.evaluateHandle(propsOf);
    for (let count = 0; count < KEYSTROKES; count++)
      keystrokes.push(await cell.evaluate(timeKeystroke, String(count)));
    // The same props object after 60 keystrokes means that the neighbour was not rendered again.
    // The test for undefined matters because two missing props would also be equal.
    const isSame = await drawn.evaluate(
      (before, after) => before !== undefined && before === after,
      await neighbour.evaluateHandle(propsOf),
    );
    if (!isSame) throw new Error('Typing in one entry rendered another entry again');

    await page.getByRole('tab', { name: 'Aylin Krämer', exact: true }).click();
    await page.getByRole('tab', { name: /^Plan/ }).click();
    const panel = await expandPanel(page, 'workoutPlan');
    await panel.getByRole('button', { name: 'Assign plan' }).click();
    await panel.getByText(NAME).click();
    await panel.getByRole('button', { name: 'Assign', exact: true }).click();
    // The clock starts when the click has returned and stops when the form has left the document,
    // which is taken as the end of the assignment.
    const start = performance.now();
    await panel
      .locator('section[aria-label="Assign a workout plan"]')
      .waitFor({ state: 'detached' });
    const assigning = performance.now() - start;
    // A fixed second takes the place of a bare time: 1,500 ms would be 1.5 against the limit of 2.
    return [
      withinFrame('a keystroke in a set of a full training week', median(keystrokes)),
      figure(
        'assigning that week, 92 rows',
        { ours: assigning, bare: SECOND_MS },
        { limit: 2, bare: 'a second' },
      ),
    ];
  });
