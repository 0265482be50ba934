/*
 * Works through the owner's daily tasks in the client workspace: drafts, profile, plans, goals,
 * app settings, changes of trainer, new clients and substitutions. Steps go through the screen,
 * and where the stored result matters the test polls the server's database, because a save arrives
 * there some time after the click. All tests share one `owner`, and with it one page and one
 * server.
 */
import { expect, it } from 'vitest';
import { button } from './support/controls';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');

/**
 * Picks by position, counted from zero, so 1 is the second option. The options are looked up on
 * the whole page rather than inside the panel, which works as long as no other list is open.
 */
const chooseNth = async (select: string, option: number) => {
  await owner.page.getByRole('combobox', { name: select }).click();
  await owner.page.getByRole('option').nth(option).click();
};

it('keeps a draft across sections, and saves a changed profile', async () => {
  const notes = await owner.openClientPanel('Aylin', 'notes');
  await button(owner.page, 'Add note').click();
  // Left unsaved on purpose: the profile is edited and saved in between, and the same text has to
  // be in the box when the test comes back to it.
  await notes.getByRole('textbox').fill('Half a thought');

  const information = await owner.openClientPanel('Aylin', 'information');
  await owner.pictures('client-information');
  await information.getByRole('button', { name: 'Edit' }).click();
  await information.getByLabel('City').fill('Husum');
  await information.getByRole('button', { name: 'Save' }).click();
  await expect
    .poll(() => owner.server.database.get('profiles', owner.idOf('Aylin'))?.address_city)
    .toBe('Husum');

  const status = await owner.openClientPanel('Aylin', 'status');
  // Checks the draft before saving it, while the status panel is the one opened last.
  expect(await notes.getByRole('textbox').inputValue()).toBe('Half a thought');
  await notes.getByRole('button', { name: 'Save' }).click();
  await status.getByText('Sessions in 30 days').waitFor();
  await owner.pictures('client-workspace');
});

it("asks before another contract's plans take the place of a half typed one", async () => {
  const { page } = owner;
  const plans = await owner.openClientPanel('Mei Nguyen', 'nutritionPlan');
  await plans.getByRole('button', { name: 'Assign plan' }).click();
  await plans.getByRole('tab', { name: 'New' }).click();
  const name = plans.getByLabel('Plan name');
  await name.fill('Half a plan');
  await chooseNth('Contract', 1);
  await button(page.getByRole('alertdialog'), 'Cancel').click();
  expect(await name.inputValue()).toBe('Half a plan');
  // The same option is chosen a second time. That asks again only if cancelling also left the old
  // contract selected, so this step covers the select as well as the typed name.
  await chooseNth('Contract', 1);
  await button(page.getByRole('alertdialog'), 'Discard and close').click();
  await name.waitFor({ state: 'detached' });
});

it('refuses entries that it cannot read, instead of erasing what they replace', async () => {
  const { page, server } = owner;
  const information = await owner.openClientPanel('Aylin', 'information');
  await information.getByRole('button', { name: 'Edit' }).click();
  // With the stored weight selected, the typed range replaces it instead of being added to it.
  await information.getByLabel('Weight').selectText();
  await page.keyboard.type('80-82');
  // One Delete leaves the date incomplete, and the save below has to be refused with a message
  // rather than store an empty date.
  await information.getByLabel('Date of birth').press('Delete');
  await information.getByRole('button', { name: 'Save' }).click();
  await information.getByText('Enter a full date').waitFor();
  // Only the date is put right here. The weight still reads `80-82`, so the second save has to be
  // refused too, and the third is the first that may reach the server.
  await information.getByLabel('Date of birth').fill('1964-09-08');
  await information.getByRole('button', { name: 'Save' }).click();
  await information.getByText('Enter a number').waitFor();
  await information.getByLabel('Weight').fill('81');
  await information.getByRole('button', { name: 'Save' }).click();
  await expect
    .poll(() => server.database.get('profiles', owner.idOf('Aylin')))
    .toMatchObject({ weight_kg: 81, date_of_birth: '1964-09-08' });
});

it('fills a goal in from the metric that it is linked to', async () => {
  const goals = await owner.openClientPanel('Aylin', 'goals');
  await button(owner.page, 'Add goal').click();
  await chooseNth('Linked metrics', 0);
  await expect.poll(() => goals.getByLabel('Unit').inputValue()).toBe('kg');
  // Or 80 kg could be saved as 80 lbs.
  expect(await goals.getByLabel('Unit').isDisabled()).toBe(true);
  // The start value comes from the client's data, so a lower bound is enough. A field left empty
  // would turn into 0 and fail.
  expect(Number(await goals.getByLabel('Start').inputValue())).toBeGreaterThan(40);
  // This choice and the 7 days below are what the stored goal shows as `reducer: 'average'` and
  // `reducer_window_days: 7`.
  await chooseNth('Follows', 1);
  await goals.getByLabel('Over how many days').fill('7');
  await goals.getByLabel('Title').fill('Race weight');
  await goals.getByLabel('Target').fill('60');
  await goals.getByLabel('Deadline').fill('2099-05-01');
  await owner.pictures('client-goals');
  await goals.getByRole('button', { name: 'Save' }).click();
  // Matching against a list of one also fails if the goal was stored twice.
  await expect
    .poll(() => owner.server.database.find('client_goals', ({ title }) => title === 'Race weight'))
    .toMatchObject([{ category: 'progress', reducer: 'average', reducer_window_days: 7 }]);
  // Where the keyboard left off.
  await expect
    .poll(() => owner.page.evaluate('document.activeElement.textContent'))
    .toBe('Add goal');
});

it("switches an app feature off and stores the client's cards", async () => {
  const features = await owner.openClientPanel('Aylin', 'featureSettings');
  const workouts = features.getByRole('listitem').nth(1);
  await workouts.getByRole('switch').click();
  await workouts.getByText('Hidden', { exact: true }).waitFor();
  await owner.openClientPanel('Aylin', 'contract');
  await owner.openClientPanel('Aylin', 'filesDocuments');
  const cards = await owner.openClientPanel('Aylin', 'dashboardSettings');
  await cards.getByRole('switch').last().click();
  await button(owner.page, 'Save preset').click();
  await owner.page.getByText('Preset saved').waitFor();
  await owner.pictures('client-settings');
});

it('changes the trainer of clients from two pages, offline', async () => {
  const { page, server } = owner;
  const list = page.getByRole('complementary', { name: 'Clients' });
  const assignments = () => server.database.find('client_trainer_assignments');
  // Remembers who held each assignment before the change, as the yardstick for what changed later.
  const before = new Map(assignments().map(({ id, trainer_id }) => [id, trainer_id]));
  // Counts the different trainers on the contracts that were touched. A new row has no entry in
  // `before`, so it counts as changed just like a row with another trainer. If two contracts move
  // from trainer A to B, the result is 1; if one of them also kept its row for A, it is 2. Before
  // anything has arrived it is 0, so the poll for 1 can't pass too early.
  const trainersOfChangedContracts = () => {
    const added = assignments().filter(({ id, trainer_id }) => before.get(id) !== trainer_id);
    const changed = new Set(added.map((row) => row.client_contract_id));
    const theirs = assignments().filter((row) => changed.has(row.client_contract_id));
    return new Set(theirs.map((row) => row.trainer_id)).size;
  };
  await server.goOffline();
  await list.getByRole('button', { name: /^Aylin/ }).hover();
  await list.getByRole('checkbox', { name: /^Select Aylin/ }).check();
  await list.getByRole('button', { name: 'Next' }).click();
  // Without this wait, the next checkbox could still belong to the first page. The selection is
  // meant to hold Aylin from there and the clients from the 51st on.
  await list.getByText(/^51–/).waitFor();
  await list.getByRole('checkbox', { name: 'Select this page' }).check();
  await button(owner.page, 'Change trainer').click();
  await chooseNth('Choose a trainer', 0);
  await owner.pictures('roster-change-trainer');
  await button(owner.page, 'Change').click();
  await page.getByText(/^Trainer changed for \d+ clients/).waitFor();
  // The message above appeared while the server was away, so the assignments can reach it only
  // from here on.
  await server.goOnline();
  await expect.poll(trainersOfChangedContracts).toBe(1);
});

it('prepares a client, whose guide opens the profile editor', async () => {
  const { page } = owner;
  await button(owner.page, 'Prepare a client').click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('First name').fill('Noor');
  await dialog.getByLabel('E-mail').fill('noor@mail.example');
  // Two quick clicks still have to end with a prepared client whose workspace can be opened.
  await button(owner.page, 'Prepare').dblclick();
  await button(owner.page, 'Open workspace').click();
  const step = page.getByRole('listitem').filter({ hasText: /^Profile/ });
  await step.waitFor();
  await owner.pictures('client-setup-guide');
  await step.getByRole('button', { name: 'Open' }).click();
  // The name typed in the dialog has to be in the profile editor already.
  await expect
    .poll(() => page.getByRole('textbox', { name: 'First name' }).inputValue())
    .toBe('Noor');
});

it('enters a substitution', async () => {
  const tab = await owner.openTab({ type: 'staff-substitutions' });
  await button(owner.page, 'Add substitution').click();
  await chooseNth('Absent', 0);
  await chooseNth('Substitute', 1);
  // With a last day this far ahead, the entry can't have run out when `Active` is looked for
  // below.
  await tab.getByLabel('Last day').fill('2099-01-31');
  await tab.getByLabel('Reason').fill('Sabbatical');
  await owner.pictures('substitutions');
  await tab.getByRole('button', { name: 'Save' }).click();
  await tab.getByRole('article').filter({ hasText: 'Sabbatical' }).getByText('Active').waitFor();
});
