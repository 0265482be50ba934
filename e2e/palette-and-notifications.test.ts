/*
 * Drives the owner's workstation mostly by keyboard: the command palette, the search across kinds,
 * notices with their rules, and the notification settings. The tests build on each other: the
 * rules tab that the search opens is where the next test writes its rule, and the number of unread
 * notices goes from 3 to 6, down to 5 and 4 and back to 5 before it is cleared. A test moved or
 * run alone would start from another state.
 */
import { randomUUID } from 'node:crypto';
import { expect, it } from 'vitest';
import { button } from './support/controls';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');

const press = (keys: string) => owner.page.keyboard.press(keys);
const type = (text: string) => owner.page.keyboard.type(text);
const switchOf = (name: string) => owner.page.getByRole('switch', { name, exact: true }).first();
const selected = () => owner.page.getByRole('option', { selected: true }).innerText();
const activeTab = () =>
  owner.page.locator('[data-tab-id][aria-selected="true"]').getAttribute('aria-label');
/**
 * The text is the bare number, such as "5", and is empty when nothing is unread, while the
 * accessible name carries the whole phrase.
 */
const unread = () => button(owner.page, /^Notices, \d+ unread/).innerText();
const ownRows = () =>
  owner.server.database.find(
    'notifications',
    (row) => row.recipient_id === owner.server.account('owner').userId,
  );

/**
 * Enter runs the row selected at that moment. Waiting until the selection bears the label keeps it
 * from running the one that stood there before the typing took effect.
 */
async function runCommand(label: string): Promise<void> {
  await press('Control+k');
  await type(label);
  await expect.poll(selected).toContain(label);
  await press('Enter');
}

/**
 * Supplies the columns that both tables need. `columns` is spread last, so a caller could also
 * replace one of them.
 */
function writeForAylin(table: 'day_overrides' | 'survey_responses', columns: object): void {
  const { database, companyId } = owner.server;
  const clientId = owner.idOf('Aylin');
  const [contract] = database.find('client_contracts', (row) => row.client_id === clientId);
  database.write(table, {
    id: randomUUID(),
    company_id: companyId,
    user_id: clientId,
    client_contract_id: contract?.id,
    ...columns,
  });
}

it('opens a client from the palette, and leads back to the one before with two keys', async () => {
  await runCommand('Felix Seidel');
  await runCommand('Aylin');
  await expect.poll(activeTab).toBe('Aylin Krämer');
  // With nothing typed, the palette has the previous client selected. From Aylin the two keys lead
  // to Felix, and the same two lead back.
  for (const name of ['Felix Seidel', 'Aylin Krämer']) {
    await press('Control+k');
    await expect.poll(selected).toContain(name);
    await press('Enter');
    await expect.poll(activeTab).toBe(name);
  }
  await press('Control+k');
  await type('cl');
  await owner.pictures('palette');
  // Further than the rows that are rendered at first.
  for (let step = 0; step < 45; step += 1) await press('ArrowDown');
  // The selection starts on the first row, index 0, so 45 steps end on index 45.
  await expect
    .poll(() => owner.page.getByRole('option').nth(45).innerText())
    .toBe(await selected());
  await press('Escape');
  await owner.page.getByRole('dialog').waitFor({ state: 'detached' });
});

it('searches across all kinds, and opens the hit of a filter', async () => {
  await press('Control+Shift+f');
  await type('kra');
  await owner.page
    .getByRole('option', { name: /Aylin Krämer|Kraft/ })
    .first()
    .waitFor();
  await owner.pictures('global-search');
  expect(await owner.page.getByRole('dialog').getByRole('alert').count()).toBe(0);
  await owner.page.getByRole('combobox', { name: 'Search everything' }).fill('squat');
  await owner.page
    .getByRole('option', { name: /Exercise$/ })
    .first()
    .waitFor();
  await owner.setLanguage('de');
  await owner.page
    .getByRole('option', { name: /Übung$/ })
    .first()
    .waitFor();
  await owner.pictures('global-search-german');
  await owner.setLanguage('en');
  await owner.page.getByRole('combobox', { name: 'Search everything' }).fill('automation');
  await button(owner.page, 'Settings').last().click();
  await expect.poll(selected).toContain('Notification rules');
  await press('Enter');
  await expect.poll(activeTab).toBe('Notification rules');
});

it("notifies of a client's activity, and runs the user's rule", async () => {
  await button(owner.page, 'Create the first rule').click();
  await press('Enter');
  await owner.page.getByText('Give the rule a name').waitFor();
  await type('Reply to the check-in');
  await press('Enter');
  await expect.poll(unread).toBe('3');

  const [survey] = owner.server.database.find('surveys');
  // Swedish dates are written year-month-day, and this one is in local time, unlike the start of
  // `toISOString`.
  const today = new Date().toLocaleDateString('sv');
  writeForAylin('day_overrides', { feature: 'workout', mode: 'skip', override_date: today });
  const submitted_at = new Date().toISOString();
  writeForAylin('survey_responses', { survey_id: survey?.id, submitted_at });
  // Two activities bring two notices, and the rule that the check-in sets off brings the third: 3
  // + 3 = 6.
  await expect.poll(unread).toBe('6');
  await owner.page.getByText('Ran once').waitFor();
  await button(owner.page, 'Create rule for notifications').click();
  await owner.pictures('notification-rules');

  await button(owner.page, /^Notices, /).click();
  await owner.pictures('notification-popover');
  await owner.page.getByRole('dialog').getByText('Aylin Krämer skipped Workout').click();
  await expect.poll(activeTab).toBe('Aylin Krämer');
  await expect.poll(unread).toBe('5');
});

it('follows a desktop banner, and marks everything read on the server', async () => {
  const row = ownRows().find(({ is_read }) => !is_read);
  // Sent into the page as from the main process, in place of a click on a real banner. The id lets
  // the notice be marked as read, which takes the count from 5 to 4.
  owner.app.desktop.windows
    .all()[0]
    ?.page.send('notification:navigate', { url: 'tab:client-list', notificationId: row?.id });
  await expect.poll(activeTab).toBe('Clients');
  await expect.poll(unread).toBe('4');

  owner.server.database.write('notifications', { ...row, id: randomUUID(), is_read: false });
  await expect.poll(unread).toBe('5');

  await button(owner.page, 'Notices').click();
  await runCommand('Show notices beside');
  await button(owner.page, 'Mark all as read').waitFor();
  await owner.pictures('notifications');
  await press('Control+Shift+b');
  await button(owner.page, 'Mark all as read').click();
  await expect.poll(unread).toBe('');
  // The number on the button may vanish before the server knows, so the rows are checked as well.
  await expect.poll(() => ownRows().every(({ is_read }) => is_read)).toBe(true);
});

it('asks for a review of the switches, which then outlast emptied settings', async () => {
  await button(owner.page, 'Overview').first().click();
  await button(owner.page, 'Review').waitFor();
  await owner.pictures('notification-review');
  await button(owner.page, 'Review').click();
  await switchOf('Quiet hours').click();
  await owner.pictures('notification-settings');
  await switchOf('Weekly summary').click();
  await switchOf('Tasks').click();
  await owner.page.getByText('Review your notifications').last().waitFor({ state: 'hidden' });

  const preset = owner.page.getByRole('region', { name: 'Preset for new trainers' });
  await preset.getByRole('switch', { name: 'Session reminders' }).click();
  await preset.getByRole('button', { name: 'Save' }).click();
  await owner.page.getByText('Company preset').waitFor();
  await owner.pictures('notification-preset');

  await button(owner.page, 'Overview').first().click();
  // Removes what the page remembers in local storage; after the reload the two switches have to
  // come back from elsewhere.
  await owner.page.evaluate(() => localStorage.removeItem('quorvandel-settings'));
  await owner.page.reload();
  await expect
    .poll(() => owner.page.evaluate(() => JSON.parse(localStorage['quorvandel-settings'] ?? '{}')))
    .toMatchObject({
      state: { quietHoursEnabled: true, notificationCategories: { tasks: false } },
    });
});

it('asks about a drafted rule when its tab is closed, and creates none by itself', async () => {
  await runCommand('Notification rules');
  await button(owner.page, 'Create rule for notifications').click();
  await type('Written in passing');
  await press('Control+w');
  await button(owner.page, 'Discard and close').click();
  await expect.poll(activeTab).not.toBe('Notification rules');
  await runCommand('Notification rules');
  await button(owner.page, 'Create rule for notifications').waitFor();
  // `count` doesn't wait. The button above shows that the tab has been drawn, and only then does a
  // count of 0 mean something.
  expect(await owner.page.getByRole('article', { name: 'Written in passing' }).count()).toBe(0);
});
