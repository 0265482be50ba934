/*
 * Drives the trainer's workstation through nutrition plans, plan templates, the diary, the food
 * catalogue and recipes, and compares what the screen shows with the rows in the server's
 * database. One signed-in application serves the whole sequence, so a test starts with the window,
 * language and data that the one before it left behind. The helpers at the top find controls by
 * role and name. `rows` reads the server, often inside `expect.poll`, because an edit can arrive
 * there after the screen has changed.
 */
import { asRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { addDays, DAY_MS, ymdUtc } from '@shared/days/civil-day';
import type { TableName } from '@shared/sdk/schema/tables';
import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import { button, choose, combobox, shownTab, type Within } from './support/controls';
import { WINDOW_SIZE } from './support/running-application';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

const TEMPLATE = 'Defizit 1800';
const WEEKLY = 'Defizit im Wochenrhythmus';

/**
 * The name must match in full. Playwright otherwise accepts a part of it, and the name of a weekly
 * plan is also contained in that of its copy, which ends in " (Kopie)".
 */
const region = (within: Within, name: string) => within.getByRole('region', { name, exact: true });
const figure = (within: Within, name: string) =>
  within.getByRole('spinbutton', { name, exact: true });
/**
 * Leaves out rows that carry a `deleted_at`, so a length of 1 means one row that still counts. The
 * comparison is strict: a `value` of undefined finds the rows that lack the column, not none at
 * all.
 */
const rows = (table: TableName, column: string, value: unknown) =>
  trainer.server.database.find(table, (row) => row[column] === value && !row.deleted_at);

const foodSearch = (within: Locator) => within.getByPlaceholder('Search by name or barcode');

/**
 * Searches, takes the first hit and confirms an amount with Enter. Templates, the diary and
 * recipes share it, each passing the part of the screen that holds its search field.
 */
async function pickFood(within: Locator, query: string, amount: string, picture?: string) {
  await foodSearch(within).fill(query);
  const match = within.getByRole('list', { name: 'Foods found' }).getByRole('button').first();
  await match.waitFor();
  if (picture) await trainer.pictures(`${picture}-search`);
  await match.click();
  // No number, and surely not 12: nothing is added yet.
  await figure(region(within, 'Add food'), 'Amount').press('End');
  await trainer.page.keyboard.type('1/2');
  await trainer.page.keyboard.press('Enter');
  // `fill` waits for the field to be there, so this step would time out if the Enter above had
  // added the food and closed the form.
  await figure(region(within, 'Add food'), 'Amount').fill(amount);
  if (picture) await trainer.pictures(`${picture}-amount`);
  await trainer.page.keyboard.press('Enter');
}

/**
 * The search field may have one of three roles; `first()` is needed because Playwright refuses to
 * fill when a locator matches several elements. The options are looked up on the whole page, as
 * suggestions may be drawn outside `within`.
 */
async function pickClient(within: Locator, name: string) {
  await within
    .getByRole('combobox')
    .or(within.getByRole('searchbox'))
    .or(within.getByRole('textbox'))
    .first()
    .fill(name);
  await trainer.page.getByRole('option', { name }).click();
}

it('reaches all figures of a meal in half a small screen', async () => {
  const { page } = trainer;
  const panel = await trainer.openClientPanel('Felix', 'nutritionPlan');
  await button(panel, 'Viel Eiweiß').click();
  await page.setViewportSize({ width: 683 + 72, height: 700 });
  const meals = region(panel, 'Meals');
  // The wheel turns at the place of the mouse, so the mouse has to be over the meals for them to
  // scroll sideways.
  await meals.hover();
  await page.mouse.wheel(500, 0);
  const right = async (within: Locator) => {
    const { x = 0, width = 0 } = (await within.boundingBox()) ?? {};
    return x + width;
  };
  const remove = button(meals, /^Remove meal: Frühstück/);
  // Polled because `wheel` returns before the scrolling has ended.
  await expect.poll(async () => (await right(remove)) <= (await right(meals))).toBe(true);
  // The page is shared, so the size has to be put back for the tests that follow.
  await page.setViewportSize(WINDOW_SIZE);
});

it('builds a template, keeps it when the tab closes at once, and assigns it offline', async () => {
  const { page, server } = trainer;
  const list = await trainer.openTab({ type: 'nutrition-template-list' });
  await button(list, 'New template').click();
  await list.getByLabel('Template name').fill(TEMPLATE);
  await trainer.pictures('nutrition-templates');
  await button(list, 'Create').click();

  // A locator searches anew at each use, so `editor` still serves below after the tab has been
  // closed and opened again from the list.
  const editor = shownTab(trainer.page);
  await button(editor, 'Calculate').click();
  await figure(editor, 'Weight').fill('');
  expect(await button(editor, 'Apply').isDisabled()).toBe(true);
  await figure(editor, 'Weight').fill('68');
  await trainer.pictures('nutrition-calculator');
  await button(editor, 'Apply').click();
  await button(editor, 'Add micronutrient').click();
  for (const [meal, query] of [
    ['Breakfast', 'hafer'],
    ['Lunch', 'chicken'],
  ] as const) {
    await choose(combobox(editor, 'Add meal'), meal);
    const slot = editor.getByRole('article', { name: meal });
    await button(slot, 'Add food').click();
    await pickFood(slot, query, '80', meal === 'Lunch' ? 'nutrition-food' : undefined);
    // The focus comes back to this button once the food is in. Without the wait, the next round
    // could choose a meal while the form is still open.
    await button(slot, 'Add food').and(page.locator(':focus')).waitFor();
  }
  // Erased digit by digit and left empty, a quantity is what it was, not its first digit.
  for (const typed of ['8', '']) await figure(editor, 'Quantity of Haferflocken').fill(typed);
  await editor.getByPlaceholder('Nutrient').fill('Vitamin D');
  // Pressed without a pause, so that the last edits may still be on their way when the tab goes.
  // The checks after reopening fail if closing drops them.
  await page.keyboard.press('Control+w');
  await button(list, TEMPLATE).click();
  expect(await figure(editor, 'Quantity of Haferflocken').inputValue()).toBe('80');
  expect(await editor.getByPlaceholder('Nutrient').inputValue()).toBe('Vitamin D');
  expect(await figure(region(editor, 'Daily targets'), 'Calories').inputValue()).toBe('2219');

  const panel = await trainer.openClientPanel('Aylin', 'nutritionPlan');
  await panel.locator('[data-client-plan-id]').first().waitFor();
  await server.goOffline();
  await button(panel, 'Assign plan').click();
  await panel.getByText(TEMPLATE).click();
  await trainer.pictures('nutrition-assign');
  // The second click must not assign a second plan; the single row expected at the end proves it.
  await button(panel, 'Assign').dblclick();
  const plan = region(panel, TEMPLATE);
  await button(plan, TEMPLATE).click();
  await button(plan, 'Add food').click();
  await foodSearch(plan).fill('skyr');
  await plan.getByText(/^The food search failed/).waitFor();
  // The click has to select the old quantity too: the row must end up with 200, where a mere caret
  // in "80" would leave both numbers joined.
  await figure(plan, 'Quantity of Haferflocken').click();
  await page.keyboard.type('200');
  await trainer.pictures('nutrition-offline');
  await server.goOnline();
  // Tells the page at once that the connection is back, instead of leaving it to find out by
  // itself within the time the poll below allows.
  await page.evaluate(() => window.dispatchEvent(new Event('online')));

  const active = () =>
    rows('nutrition_plans', 'user_id', trainer.idOf('Aylin')).filter((row) => row.is_active);
  // `toMatchObject` compares the length of arrays, so this asks for one active plan with two meals
  // of one food each. The protein must have followed the quantity: 27 g in 200 g are 13.5 g per
  // 100 g.
  await expect.poll(active).toMatchObject([
    {
      name: TEMPLATE,
      data: {
        meals: [{ foods: [{ quantity: 200, protein_g: 27 }] }, { foods: [{ quantity: 80 }] }],
      },
    },
  ]);
  expect(rows('nutrition_plans', 'name', TEMPLATE)).toHaveLength(1);
  await button(plan, TEMPLATE).click();
});

it('copies a weekly plan and changes only its Wednesday', async () => {
  const [source] = rows('nutrition_plans', 'name', WEEKLY);
  const panel = await trainer.openClientPanel('Aylin', 'nutritionPlan');
  await button(panel, 'Assign plan').click();
  await panel.getByRole('tab', { name: /^Copy/ }).click();
  await pickClient(
    panel.getByRole('tabpanel'),
    String(trainer.server.database.get('profiles', source?.user_id)?.full_name),
  );
  await panel.getByText(WEEKLY).click();
  await button(panel, 'Copy plan').click();
  const copy = region(panel, `${WEEKLY} (Kopie)`);
  await copy.getByText('Add to target').click();
  await copy.getByText(/% of .* kcal = /).waitFor();
  await trainer.pictures('nutrition-plans');
  await button(copy, 'Open in a tab').click();

  // Found by the start of its label's id and not by being the shown tab, because the end of the
  // test waits for it to be gone: the shown tab would then simply be another one.
  const editor = trainer.page.locator('[aria-labelledby^="tab:nutrition-plan-"]');
  await editor.getByRole('tab', { name: 'Wednesday' }).click();
  await figure(region(editor, 'Daily targets'), 'Calories').fill('2300');
  await editor
    .getByRole('article', { name: 'Mittagessen' })
    .getByRole('button', { expanded: false })
    .first()
    .click();
  await trainer.pictures('nutrition-editor');
  await trainer.setLanguage('de');
  await trainer.pictures('nutrition-editor-german');
  await trainer.setLanguage('en');

  // An unfolded meal is many times as tall as the one that it passes.
  const { keyboard } = trainer.page;
  await button(editor, /^Move meal/)
    .first()
    .press('Space');
  const position = editor.locator('[aria-live]', { hasText: 'Position' });
  await position.waitFor({ state: 'attached' });
  // A key in the moment in which the row is taken up moves nothing yet.
  const moveDown = async () => {
    // Presses only while the announcement still says position 1, so polling again after a
    // successful move doesn't push the meal on to position 3.
    if ((await position.textContent())?.startsWith('Position 1 of'))
      await keyboard.press('ArrowDown');
    return position.textContent();
  };
  await expect.poll(moveDown, { interval: 500, timeout: 10_000 }).toContain('Position 2 of');
  await keyboard.press('Space');
  // What is no number gives back the one before it.
  await figure(region(editor, 'Daily targets'), 'Protein').focus();
  // Replaces the grams by a lone minus and leaves the field. The expected Wednesday keeps the
  // protein of the source, so the old number has to return.
  for (const key of ['Control+a', '-', 'Tab']) await keyboard.press(key);
  // Closing asks about a day template that is still being typed.
  await button(editor, 'Add day template').click();
  // No field is clicked: the new form must have put the focus into its name. Tab then leads
  // through the figures, from calories (1900) to fat (60).
  await keyboard.type('Travel');
  for (const grams of ['1900', '130', '200', '60']) {
    await keyboard.press('Tab');
    await keyboard.type(grams);
  }
  await keyboard.press('Control+w');
  await button(trainer.page.getByRole('alertdialog'), 'Cancel').click();
  await button(region(editor, 'Day templates'), 'Save').click();
  await keyboard.press('Control+w');
  await editor.waitFor({ state: 'detached' });

  const data = asRecord(source?.data);
  const days = jsonList(data.days);
  const wednesday = asRecord(days[2]);
  const [first, second, ...others] = jsonList(wednesday.meals);
  // `data` is compared as a whole: with the source spread into it, an unintended change to another
  // day or field fails the test. On Wednesday, index 2 counted from Monday as 0, just the calories
  // and the order of the first two meals may differ. `with` returns a changed copy and leaves
  // `days` as it was.
  await expect
    .poll(() => rows('nutrition_plans', 'name', `${WEEKLY} (Kopie)`))
    .toEqual([
      expect.objectContaining({
        is_active: false,
        activity_allowance_mode: 'add_active',
        activity_allowance_percent: 100,
        data: {
          ...data,
          days: days.with(2, {
            ...wednesday,
            calories: 2300,
            meals: [second, first, ...others],
          }),
          day_templates: [
            ...jsonList(data.day_templates),
            expect.objectContaining({ name: 'Travel', calories: 1900, fat: 60 }),
          ],
        },
      }),
    ]);
});

it('shows a plan’s own meal in the diary, and logs a food into it', async () => {
  const aylin = trainer.idOf('Aylin');
  const [entry] = rows('nutrition_entries', 'meal_type', 'other').filter(
    ({ user_id }) => user_id !== aylin,
  );
  const day = String(entry?.entry_date);
  const name = String(trainer.server.database.get('profiles', entry?.user_id)?.full_name);
  // Summed before the new food is logged. The day's total must then be this plus the 91 kcal of
  // 100 g of banana, written the German way: 1500 becomes "1.591 kcal".
  const eaten = rows('nutrition_entries', 'user_id', entry?.user_id)
    .filter(({ entry_date }) => entry_date === day)
    .reduce((total, { calories }) => total + Number(calories), 0);

  const panel = await trainer.openClientPanel(name, 'nutritionDiary');
  // Typed, it passes through dates such as 31.11. and years such as 0002.
  await panel
    .getByLabel('Day', { exact: true })
    .pressSequentially(day.slice(0, 10).split('-').reverse().join(''));
  const meal = region(panel, 'Pre-Workout');
  await meal.getByText('Plan meal').waitFor();
  await button(panel, 'Log food').click();
  await choose(combobox(panel, 'Log into'), 'Pre-Workout');
  await pickFood(panel, 'banane', '100');
  await meal.getByText('Banane').waitFor();
  await panel
    .getByRole('button', { pressed: true })
    .getByText(`${(eaten + 91).toLocaleString('de')} kcal`)
    .waitFor();
  await trainer.pictures('nutrition-diary');
  await expect
    .poll(() => rows('nutrition_entries', 'food_name', 'Banane'))
    .toMatchObject([
      {
        plan_meal_id: entry?.plan_meal_id,
        meal_type: 'other',
        portion_size: '100g',
        source: 'manual',
      },
    ]);
});

it('finds foods in the catalogue, with their credit', async () => {
  const foods = await trainer.openTab({ type: 'food-database' });
  await foodSearch(foods).fill('brot');
  await foods
    .getByRole('button', { name: /Open Food Facts/ })
    .first()
    .click();
  await foods.getByText('Open Food Facts · ODbL 1.0').waitFor();
  await foods.getByRole('complementary').locator('img').waitFor();
  await trainer.pictures('nutrition-food-database');
});

it('writes, publishes and hands over a recipe, and saves over no colleague’s change', async () => {
  const { page, server } = trainer;
  const list = await trainer.openTab({ type: 'recipes' });
  await list.getByText('Overnight oats with berries').waitFor();
  await trainer.pictures('recipes');
  await button(list, 'New recipe').click();
  const editor = shownTab(trainer.page);
  // The spaces have to be cut off on saving, because `rows` later looks for exactly "Porridge".
  await editor.getByLabel('Name', { exact: true }).fill(' Porridge ');
  await button(editor, 'Add from the food database').click();
  await pickFood(editor, 'haferflocken', '100');
  // Each digit has the recipe's figures calculated anew, and yet Ctrl+Z takes back all of them.
  await figure(editor, 'Amount').focus();
  // After the undo the amount is 100 again, and with it the 13.5 g of protein expected below; 240
  // would give 32.4.
  for (const key of ['2', '4', '0', 'Control+z']) await page.keyboard.press(key);
  await button(editor, 'Add step').click();
  await editor.getByLabel('Step 1').fill('Aufkochen und quellen lassen.');
  await button(editor, 'Save').click();
  await page.locator('[aria-labelledby="tab:recipe-new"]').waitFor({ state: 'detached' });
  await button(editor, 'Publish').click();
  await button(editor, 'Give to a client').click();
  await pickClient(page.getByRole('dialog'), 'Aylin');
  await button(page, 'Give').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect(rows('personal_recipes', 'name', 'Porridge')).toMatchObject([
    { user_id: trainer.idOf('Aylin'), data: { proteinPerServing: 13.5 } },
  ]);

  const stored = () => rows('company_recipes', 'name', 'Porridge')[0];
  await editor.getByLabel('Description').fill('Mine');
  // Changes the row behind the editor's back, after "Mine" was typed and before it is saved.
  // Saving must then offer to reload instead of overwriting.
  server.database.write('company_recipes', { id: stored()?.id, description: 'Theirs' });
  await button(editor, 'Save').click();
  await button(editor, 'Reload recipe').waitFor();
  await trainer.pictures('recipe-editor');
  await button(editor, 'Reload recipe').click();
  await button(page.getByRole('alertdialog'), 'Reload recipe').click();
  await button(editor, 'Reload recipe').waitFor({ state: 'detached' });
  // An edit to another field, saved on top of the reloaded recipe, shows that the editor now
  // builds on the colleague's version: "Theirs" stays, and so does the publication.
  await choose(combobox(editor, 'Difficulty'), 'Easy');
  await button(editor, 'Save').click();
  await expect
    .poll(stored)
    .toMatchObject({ description: 'Theirs', difficulty: 'easy', is_published: true });
});

it('leaves a nutrition plan in force on the phone until the next one begins', async () => {
  const panel = await trainer.openClientPanel('Felix', 'nutritionPlan');
  await panel.locator('[data-client-plan-id]').first().waitFor();
  const active = () =>
    rows('nutrition_plans', 'user_id', trainer.idOf('Felix'))
      .filter((row) => row.is_active)
      .map(({ name }) => name);
  const present = active();
  await button(panel, 'Assign plan').click();
  await panel.getByText('Muskelaufbau').click();
  const today = ymdUtc(await trainer.page.evaluate(() => Date.now()));
  await panel.getByLabel('Start', { exact: true }).fill(addDays(today, 3));
  await panel.getByText(`it replaces “${present[0]}”`).waitFor();
  await button(panel, 'Assign').click();
  await panel.getByText('Upcoming').waitFor();
  await trainer.pictures('nutrition-plan-ahead');
  expect(active()).toEqual(present);
  // Three days pass on the workstation's clock, not in real time. The new plan starts exactly
  // then, and must take the place of the one that was in force until now.
  await trainer.clock.sleep(3 * DAY_MS);
  await expect.poll(active).toEqual(['Muskelaufbau']);
});

it('begins the next page of a long library at its top', async () => {
  const { companyId: company_id } = trainer.server;
  const templates = Array.from({ length: 110 }, (_, n) => ({ name: `Woche ${n}`, company_id }));
  await trainer.page.evaluate(
    `Promise.all(${JSON.stringify(templates)}.map((row) => api.entity('nutritionTemplates').create(row)))`,
  );
  const list = await trainer.openTab({ type: 'nutrition-template-list' });
  await button(list, 'Next').click();
  await list.getByText(/^51–100 of/).waitFor();
  // `list` is itself the element that scrolls. A position left over from the foot of the first
  // page would be far above 100.
  expect(await list.evaluate((page) => page.scrollTop)).toBeLessThan(100);
});
