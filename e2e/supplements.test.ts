/*
 * Drives the supplement, medication and cycle screens as the owner and compares what they show
 * with the rows in the demo server's database. The tests share one signed-in owner and one server,
 * and their order matters: the plan that the first one assigns to Aylin is deleted by the second,
 * and Felix's plans, set up to overlap in one test, are all ended in the last. Where a test needs
 * a colleague's change or a special starting point, it writes rows straight to the database and
 * waits for the screen to follow. Tests that switch to German switch back, because the locators
 * use English labels.
 */
import { addDays } from '@shared/days/civil-day';
import { expect, it } from 'vitest';
import { formatCalendarDate, todayLocalKey } from '@/lib/format';
import { choose, combobox, press } from './support/controls';
import { overflowIn } from './support/walk/overflow';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');

it('makes a template, assigns it offline, and sends each row once', async () => {
  const { page, server } = owner;
  const library = await owner.openTab({ type: 'supplement-template-list', title: 'Supplements' });
  await library.getByText('3 supplements').waitFor();
  await owner.pictures('supplement-library');
  await press(library, 'New template');
  await page.getByRole('dialog').getByLabel('Name').fill('Kraftphase');
  await page.keyboard.press('Enter');

  const editor = page.locator('[aria-labelledby^="tab:supplement-template-"]:visible');
  await press(editor, 'Add supplement');
  await editor.getByRole('combobox', { name: 'Supplement' }).fill('Kreatin');
  await page.getByRole('option', { name: 'Creatine monohydrate' }).click();
  // The amount field takes a number alone. The refusal keeps the form open, so the same field can
  // be corrected.
  await editor.getByLabel('Amount').fill('2 Kapseln');
  await press(editor, 'Save');
  await editor.getByText('Enter a number only').waitFor();
  await editor.getByLabel('Amount').fill('1');
  const unit = editor.getByRole('combobox', { name: 'Unit' });
  await unit.fill('capsules');
  // Selected by this key, the dose stays where it is under a mouse that selects it once more.
  await unit.press('Tab');
  await editor.getByLabel('Active dose').dragTo(unit, { sourcePosition: { x: 16, y: 16 } });
  await editor.getByRole('button', { name: /^Every day/ }).click();
  // Selects Monday to Friday. Pressing Tuesday, Wednesday and Friday then takes these out again,
  // which leaves Monday and Thursday, the `BYDAY=MO,TH` expected at the end.
  await press(editor, 'Weekdays');
  for (const day of ['Tuesday', 'Wednesday', 'Friday']) await press(editor, day);
  await owner.pictures('supplement-item-form');
  await press(editor, 'Save');
  // One capsule of 3 g gives the `3 g` that the plan's item is expected to carry as its dosage.
  await editor.getByText('1 capsule (3 g each)', { exact: true }).waitFor();
  await owner.setLanguage('de');
  await editor.getByText('1 Kapsel à 3 g').waitFor();
  await owner.setLanguage('en');

  // From here until `goOnline`, the assignment and the edit have to work without the server and be
  // sent afterwards.
  await server.goOffline();
  const panel = await owner.openClientPanel('Aylin', 'supplementPlan');
  await press(panel, 'Assign plan');
  await panel.getByText('Kraftphase').click();
  await owner.pictures('supplement-assign');
  // The second click must not assign the plan again; the single rows expected below would show it.
  await panel.getByRole('button', { name: 'Assign', exact: true }).dblclick();
  const plan = panel.getByRole('region', { name: 'Kraftphase' });
  await plan.getByText('Creatine monohydrate · 1 capsule (3 g each)').waitFor();
  await press(plan, 'Kraftphase');
  await press(plan, 'Edit: Creatine monohydrate');
  await press(plan, 'Add dose time');
  await plan.getByLabel('Dose time 1').fill('20:00');
  // This second time is left as the form proposes it. The row expects 21:00, one hour after the
  // 20:00 typed in above.
  await press(plan, 'Add dose time');
  await owner.pictures('supplement-plan');
  await press(plan, 'Save');
  // The form goes once the edit is saved locally, so the connection comes back with both changes
  // made.
  await plan.getByRole('form').waitFor({ state: 'detached' });

  await server.goOnline();
  const user_id = owner.idOf('Aylin');
  // Searches the rows of all clients, so the single match below also rules out a copy under
  // somebody else.
  const items = () =>
    server.database.find('supplement_plan_items', ({ name }) => name === 'Creatine monohydrate');
  // Sending takes a while, hence the poll. For arrays, `toMatchObject` also compares the length,
  // so a row sent twice would fail here.
  await expect.poll(items).toMatchObject([
    {
      user_id,
      dosage: '3 g',
      rrule_string: 'FREQ=WEEKLY;BYDAY=MO,TH',
      scheduled_times: ['20:00', '21:00'],
    },
  ]);
  // One plan, and the item belongs to it: the ids still fit together after sending.
  expect(
    server.database.find('supplement_plans', (row) => row.source_template_name === 'Kraftphase'),
  ).toMatchObject([{ id: items()[0]?.plan_id, user_id }]);
});

// Needs the Kraftphase plan from the test above. The exception made here refers to that plan, so
// the dialog has to name the day before deletion. Afterwards the exception remains but its
// replacement is gone, which the panel must say in both languages.
it('says on which days a plan replaces the others before it is deleted, and then that none does', async () => {
  const panel = await owner.openClientPanel('Aylin', 'supplementPlan');
  await press(panel, 'Day exceptions');
  await press(panel, 'Change this day: Supplements');
  await panel.getByText('Replace', { exact: true }).click();
  await choose(combobox(panel, 'Supplement plan'), /Kraftphase/);
  await press(panel, 'Save');
  await panel.getByText('Replaced', { exact: true }).waitFor();

  await press(panel.getByRole('region', { name: 'Kraftphase' }), 'Delete plan');
  const dialog = owner.page.getByRole('alertdialog');
  // The pattern wants something in the brackets that ends in a digit, such as a date, and not just
  // the warning.
  await dialog.getByText(/Day exceptions still use this plan \(.+\d\)\./).waitFor();
  await owner.pictures('supplement-plan-in-use');
  await press(dialog, 'Delete');
  await panel.getByText('Replacement missing', { exact: true }).waitFor();
  await owner.setLanguage('de');
  await panel.getByText('Ersatz fehlt', { exact: true }).waitFor();
  await owner.pictures('supplement-replacement-deleted');
  await owner.setLanguage('en');
});

it('shows taken and skipped doses, and draws only what has a basis', async () => {
  const history = await owner.openClientPanel('Aylin', 'supplementHistory');
  await history
    .getByRole('row', { name: /Caffeine.*Skipped/ })
    .first()
    .waitFor();
  await owner.pictures('supplement-history');

  const panel = await owner.openClientPanel('Aylin', 'steroidPlotter');
  const line = panel.locator('[data-series="baseline"]');
  await line.waitFor();
  await panel.getByText('not checked against its primary source').waitFor();
  await owner.pictures('medication');
  // Documented doses alone give the curve no time to start from, so the line disappears until a
  // time of intake is assumed below.
  await panel.getByText('Documented', { exact: true }).click();
  await line.waitFor({ state: 'detached' });
  await choose(combobox(panel, 'Assumed time of intake'), 'At the planned time');
  await line.waitFor();
  await panel.getByText('Simulation', { exact: true }).click();
  await press(panel, 'Add scenario');
  await panel.getByLabel('Dose (mg)').fill('200');
  // Index 1 is the second series: the scenario is drawn in addition to the baseline, not in its
  // place.
  await panel.locator('[data-series]').nth(1).waitFor();
  await owner.pictures('medication-scenario');

  const product = panel.getByRole('region', { name: 'Koffein + L-Theanin' });
  await product.getByRole('button').click();
  await choose(combobox(product, 'Substance'), /^L-Theanine/);
  // The product is now mapped to L-Theanine, but without a strength there are no milligrams to
  // draw. Entering 160 mg per capsule brings the line back.
  await choose(combobox(panel, 'Curve of'), 'L-Theanine');
  await panel.getByText('the amount in milligrams is unknown').waitFor();
  // `count` does not wait, so the message above has to be there first; it shows that the panel has
  // dealt with the new choice.
  expect(await line.count()).toBe(0);
  await product.getByLabel('Strength (mg per capsule)').fill('160');
  await line.waitFor();
  await owner.pictures('medication-mapping');
});

it("removes the cycle panel when the server takes the owner's switch, and only then", async () => {
  const cycle = await owner.openClientPanel('Aylin', 'cycleTracking');
  await cycle.getByRole('heading', { name: 'Menstruation' }).waitFor();
  await owner.pictures('cycle-tracking');
  const settings = await owner.openTab({ type: 'settings', params: { section: 'features' } });
  const off = settings.getByText('Off', { exact: true });
  // Applies to the next such request alone. The first click is refused with 403 and must leave the
  // switch as it was; the second one goes through.
  owner.server.faults.next('PUT /api/v1/companies/:companyId/settings', {
    answer: { status: 403 },
  });
  await off.click();
  await settings.getByText('You are not allowed to do that.').waitFor();
  await owner.pictures('feature-settings');
  expect(await off.isChecked()).toBe(false);
  await off.click();
  await expect.poll(() => off.isChecked()).toBe(true);
  // Opens another panel of the same client, so that the cycle panel is missed in a workspace that
  // is on screen.
  const medication = await owner.openClientPanel('Aylin', 'steroidPlotter');
  await cycle.waitFor({ state: 'detached' });
  await medication.getByText('Model parameters').waitFor();
});

it('keeps the actions of a plan in view beside long doses', async () => {
  const { database } = owner.server;
  const user_id = owner.idOf('Aylin');
  // Three repetitions make a text far longer than an ordinary dose. `trim` drops the space at the
  // end, so that the text can be looked up as it is shown.
  const dosage = 'morgens nach dem Frühstück, an Trainingstagen zusätzlich '.repeat(3).trim();
  for (const { id } of database.find('supplement_plan_items', (row) => row.user_id === user_id)) {
    database.write('supplement_plan_items', { id, dosage });
  }
  const panel = await owner.openClientPanel('Aylin', 'supplementPlan');
  await panel.getByText(dosage).first().waitFor();
  expect(await overflowIn(panel)).toEqual([]);
});

it("leaves a colleague's change to an item alone, and the keyboard in its place", async () => {
  const { page, server } = owner;
  const user_id = owner.idOf('Aylin');
  // Reads the row anew on each call, which lets the poll below see the saved state.
  const iron = () =>
    server.database.find(
      'supplement_plan_items',
      (row) => row.user_id === user_id && row.name === 'Iron',
    )[0];
  const panel = await owner.openClientPanel('Aylin', 'supplementPlan');
  await press(panel, 'Wettkampfphase');
  await press(panel, 'Edit: Iron');
  const comment = 'Nicht zum Kaffee';
  // Written while the edit form is already open. Saving must therefore send the changed amount
  // without putting back the comment the form started with.
  server.database.write('supplement_plan_items', { id: String(iron()?.id), comment });
  await panel.getByText(comment).waitFor();
  await panel.getByLabel('Dose time 1').focus();
  // Half a time is none, and took the stored one off the list.
  await page.keyboard.press('Delete');
  // A decimal comma is accepted: `1,5` is stored as the number 1.5. The cleared time was not
  // completed, so 19:00 has to remain.
  await panel.getByLabel('Amount').fill('1,5');
  await page.keyboard.press('Enter');
  await expect.poll(iron).toMatchObject({ amount: 1.5, comment, scheduled_times: ['19:00'] });
  // Saving by keyboard closes the form, and the focus must land on the button that opened it.
  await panel.locator('button:focus[aria-label="Edit: Iron"]').waitFor();
});

it('says until when a plan counts that is ended early, after which the next one begins', async () => {
  const panel = await owner.openClientPanel('Aylin', 'supplementPlan');
  const plan = panel.getByRole('region', { name: 'Wettkampfphase' });
  await plan.getByText('No end date').waitFor();
  await choose(combobox(plan, 'Status'), 'Completed');
  const today = todayLocalKey();
  await plan
    .getByText(`still sees these doses until the end of ${formatCalendarDate(today)}`)
    .waitFor();
  await press(panel, 'Assign plan');
  const start = panel.getByLabel('Start', { exact: true });
  // The ended plan still counts today, so the next one is proposed for tomorrow: ended on 31
  // March, it is followed on 1 April. Polled because the field may be filled a moment later.
  await expect.poll(() => start.inputValue()).toBe(addDays(today, 1));
});

it('says what a client takes twice, from two plans that run side by side', async () => {
  const { database } = owner.server;
  const user_id = owner.idOf('Felix');
  const plan = database.find('supplement_plans', (row) => row.user_id === user_id)[0];
  // Starts today and has no end, so the plan runs whatever dates it had before. The second plan
  // copies these values under a new id, and the two are sure to overlap.
  const running = { ...plan, start_date: todayLocalKey(), end_date: null, status: 'active' };
  database.write('supplement_plans', running);
  const second = { id: crypto.randomUUID(), source_template_name: 'Second plan' };
  const { id: plan_id } = database.write('supplement_plans', { ...running, ...second });
  const item = database.find('supplement_plan_items', (row) => row.plan_id === plan?.id)[0];
  // Copying the plan's row does not copy its items. This puts the same supplement into the second
  // plan, which is the double intake to be reported.
  database.write('supplement_plan_items', { ...item, id: crypto.randomUUID(), plan_id });
  const panel = await owner.openClientPanel('Felix', 'supplementPlan');
  const row = panel.getByRole('region', { name: 'Second plan' });
  await row.getByText(`Also in another plan that runs at the same time: ${item?.name}`).waitFor();
});

it('says where the plan is that ran last', async () => {
  const { database } = owner.server;
  const user_id = owner.idOf('Felix');
  // Ends each of Felix's plans, including the second one from the test above; one left open would
  // still be running.
  for (const { id } of database.find('supplement_plans', (row) => row.user_id === user_id))
    database.write('supplement_plans', { id, end_date: '2025-12-31' });
  const panel = await owner.openClientPanel('Felix', 'supplementPlan');
  await panel.getByText(/isn’t running\. You find it under “All supplement plans”/).waitFor();
  await owner.pictures('supplement-plan-ended');
});
