/** A keystroke in a plan of 7 days × 6 meals × 8 foods, and a change of day among 700 diary entries. */

import { addDays, isoMonday } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { expandPanel } from '../e2e/support/controls';
import { signInAs } from '../e2e/support/sign-in';
import { withinFrame, withinScreen } from './measuring/figure';
import { timeKeystroke } from './measuring/keystroke';
import { onApplication } from './measuring/on-application';
import { list, uuid } from './measuring/sample-values';
import { median } from './measuring/times';

const KEYSTROKES = 60;
const ENTRIES = 700;

const basis = { calories: 120, protein_g: 9, carbs_g: 12, fat_g: 4, fiber_g: 2 };
/**
 * The nutrients stand in each food twice, directly and as its `basis`. All meals share this one
 * array, and all days share the meals, so the plan written below comes to 7 × 6 × 8 = 336 foods.
 */
const foods = list(8, (index) => ({
  id: `food-${index}`,
  name: `Food ${index}`,
  quantity: 100,
  unit: 'g',
  ...basis,
  basis,
}));
const meals = list(6, (index) => ({ id: `meal-${index}`, name: `Meal ${index}`, foods }));

/** Runs in the page: from the press on a day's card until the next frame has been drawn. */
async function timeDayChange(card: HTMLElement): Promise<number> {
  const start = performance.now();
  card.click();
  // A frame callback runs before the browser paints. The timeout set within it fires as a later
  // task, so the drawing of that frame is part of the time.
  await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  if (card.ariaPressed !== 'true') throw new Error('The day did not change');
  return performance.now() - start;
}

export const run = () =>
  onApplication('company', async (app) => {
    const { database } = app.server;
    const [client] = database.find('profiles', ({ full_name }) => full_name === 'Aylin Krämer');
    // The client's last diary entry serves as the pattern for the seeded ones. Without any,
    // `model` is undefined and the loop below adds nothing.
    const model = database
      .find('nutrition_entries', ({ user_id }) => user_id === client?.id)
      .at(-1);
    const [plan] = database.find('nutrition_plans', ({ user_id }) => user_id === model?.user_id);
    database.write('nutrition_plans', {
      id: plan?.id,
      data: { type: 'weekly-pattern', days: list(7, () => ({ calories: 2000, meals })) },
    });
    const monday = isoMonday(todayLocalKey());
    // Seven days and six meals share no divisor, so the entries of a day spread over all the
    // meals. Each day of the week gets 100: entry 13, for instance, falls on Sunday and `meal-1`.
    for (let n = 0; model && n < ENTRIES; n++)
      database.seed('nutrition_entries', {
        ...model,
        id: uuid(1, n),
        entry_date: addDays(monday, n % 7),
        plan_meal_id: `meal-${n % 6}`,
      });

    const page = await signInAs(app, 'trainer');
    await page.locator('[data-coach-tour="nav-clients"]').click();
    await page.getByRole('button', { name: /^Aylin/ }).click();
    app.tellWindows('language-changed', 'en');
    // The `id` given here reappears in the label of the tab's panel, by which the editor is found
    // below.
    app.tellWindows('tab:open', {
      id: 'week',
      type: 'nutrition-plan',
      title: 'Week',
      params: { templateId: plan?.id },
    });
    const editor = page.locator('[aria-labelledby="tab:week"]');
    for (const { name } of meals.slice(1)) await editor.getByText(name).click();
    // Each meal has a "Food 3", so the label matches once per meal shown; this takes the third.
    const field = editor.getByLabel('Quantity of Food 3').nth(2);
    await field.focus();
    const keystrokes: number[] = [];
    // Types "1" to "60". No value equals the one before it, nor the initial 100, so each keystroke
    // is a real change.
    for (let count = 1; count <= KEYSTROKES; count++)
      keystrokes.push(await field.evaluate(timeKeystroke, String(count)));

    await page.getByRole('tab', { name: 'Aylin Krämer', exact: true }).click();
    await page.getByRole('tab', { name: 'History' }).click();
    const diary = await expandPanel(page, 'nutritionDiary');
    // Matches 100 to 199 entries, which leaves room for those the demo already has on a day beside
    // the 100 seeded.
    const cards = diary.getByRole('button', { name: /1\d\d entries/ });
    await cards.nth(6).waitFor();
    const changes: number[] = [];
    // Goes through the seven cards twice. Neighbouring presses hit different cards, also where the
    // count wraps from the seventh to the first.
    for (let count = 0; count < 14; count++)
      changes.push(await cards.nth(count % 7).evaluate(timeDayChange));

    return [
      withinFrame('a keystroke in a full week of meals', median(keystrokes)),
      withinScreen(`a change of day among ${ENTRIES} diary entries`, median(changes)),
    ];
  });
