/*
 * Changes settings through the screens and checks the effect where it has to arrive: in the page,
 * in the server's profile row or at a replaced system function. The tests share one app and one
 * account, so a setting changed in one is still in force in the next. Later tests find their
 * controls by English labels and rely on the first one switching the language back.
 */
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import { choose, press } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');
const PIXEL =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

/**
 * The section is part of the tab's id, as in settings-units, so different sections don't share one
 * id.
 */
const openSettings = (section: string) =>
  trainer.openTab({
    id: `settings-${section}`,
    type: 'settings',
    title: section,
    params: { section },
  });
/**
 * Looks the row up on each call, so a poll sees changes that arrive later.
 */
const onServer = () =>
  trainer.server.database.get('profiles', trainer.server.account('trainer').userId);

it('switches theme, language, units and time zone, and synchronises on request', async () => {
  await (await openSettings('appearance')).getByText('Light', { exact: true }).click();
  await trainer.page.locator('html.light').waitFor();

  const language = await openSettings('units');
  await language.getByText('Imperial').click();
  await expect.poll(() => onServer()?.unit_system).toBe('imperial');
  await language.getByLabel('Time zone').click();
  // Goes to whatever has the focus, so the time zone field must have been clicked just before. The
  // list shows the zone with a space, while the profile stores America/New_York with an
  // underscore.
  await trainer.page.keyboard.type('new york');
  await trainer.page.getByRole('option', { name: 'America/New York' }).click();
  await expect.poll(() => onServer()?.timezone).toBe('America/New_York');
  await language.getByText('America/New York').waitFor();
  // A deliberate choice is not questioned: that dialog would cover the next click.
  await language.getByText('Deutsch', { exact: true }).click();
  await language.getByText('Lebensmittelsuche').waitFor();
  await trainer.pictures('settings-language');
  // Back to English, because the labels sought from here on are English.
  await language.getByText('English', { exact: true }).click();

  const sync = await openSettings('sync');
  await press(sync, 'Synchronise now');
  // Either message will do, as a synchronisation may already be under way when the button is
  // pressed.
  await trainer.page.getByText(/Synchronisation finished|already running/).waitFor();
  await press(sync, 'Send report');
  await sync.getByText(/^D-[0-9A-F]{12}$/).waitFor();
  await trainer.pictures('settings-sync');

  await (await openSettings('about')).getByRole('button', { name: 'Check for updates' }).waitFor();
  await trainer.pictures('settings-about');
  const keyboard = await openSettings('keyboard');
  await keyboard.getByPlaceholder('Search action or key').fill('ctrl shift');
  // The exact number of shortcuts that match the search. It has to be adjusted when a shortcut
  // with these keys is added or removed.
  await expect.poll(() => keyboard.getByRole('listitem').count()).toBe(4);
  await trainer.pictures('settings-keyboard');
});

it('changes the own profile, picture, presence and password', async () => {
  const page = await openSettings('profile');
  await page.getByLabel('Phone').fill('040 123456');
  await press(page, 'Save profile');
  await expect.poll(() => onServer()?.phone).toBe('040 123456');

  // Read before the upload, as the check below only asks whether the address has changed.
  const before = onServer()?.avatar_url;
  const path = join(trainer.app.desktop.app.userData, 'me.png');
  await writeFile(path, PIXEL, 'base64');
  // A test can't operate the system's file dialog, so it is replaced by one that returns the path
  // of the file just written.
  vi.spyOn(trainer.app.desktop.dialogs, 'open').mockResolvedValue([path]);
  await press(page, 'Change picture');
  await trainer.page.getByText('Picture changed').waitFor();
  expect(onServer()?.avatar_url).not.toBe(before);
  await trainer.pictures('settings-profile');

  const presence = page.getByRole('combobox', { name: 'Online status' });
  await choose(presence, 'Nobody');
  await presence.getByText('Nobody').waitFor();

  // The wrong password comes first and must be refused. The two fields for the new one are filled
  // only once, so they have to keep their content for the second attempt.
  await page.getByLabel('Current password').fill('not my password');
  await page.getByLabel('New password', { exact: true }).fill('a new long password');
  await page.getByLabel('Repeat new password').fill('a new long password');
  await press(page, 'Change password');
  await trainer.page.getByText('Current password is incorrect').waitFor();
  await page.getByLabel('Current password').fill(trainer.server.account('trainer').password);
  await press(page, 'Change password');
  await trainer.page.getByText('Password changed').waitFor();
});

it('pauses the tour at step 4 and resumes it there in a fresh page', async () => {
  const { page } = trainer;
  // The filter on a step number keeps the locator to a region that is showing a step.
  const tour = page.getByRole('region', { name: 'Guided tour' }).filter({ hasText: /Step \d/ });
  const reach = (step: string) => page.locator(`[data-tour-spotlight="${step}"]`).waitFor();
  const help = await trainer.openTab({ type: 'help', title: 'Help' });
  await help.getByText('and change the days of the rule “No workout”').waitFor();
  await trainer.pictures('help');
  await press(help, 'Start the tour');
  await reach('today');
  await press(tour, 'Next');
  // The choice of a client is step 2, after today as step 1. Planning and calendar follow as 3 and
  // 4, which is why the tour is paused at step 4.
  await choose(tour.getByLabel('Show with this client'), /Aylin/);
  for (const step of ['planning', 'calendar']) {
    await press(tour, 'Next');
    await reach(step);
  }
  await press(tour, 'Pause');

  // Discards what the page holds in memory, so both the step and the chosen client must have been
  // kept elsewhere.
  await page.reload();
  await press(await trainer.openTab({ type: 'help', title: 'Help' }), 'Resume the tour');
  await tour.getByText('Step 4 of 7').waitFor();
  await tour.getByText(/Aylin/).waitFor();
  await reach('calendar');
  await trainer.pictures('tour');
  // Steps 5, 6 and 7, the last of which offers Finish.
  for (const step of ['feedback', 'tasks', 'more']) {
    await press(tour, 'Next');
    await reach(step);
  }
  await press(tour, 'Finish');

  // Catches the address instead of starting a mail program. In the expected text %0A is an encoded
  // line break after the message, so more may follow it.
  const mailProgram = vi.spyOn(trainer.app.desktop.outside, 'openAddress').mockResolvedValue();
  await help.getByLabel('Message').fill('Hello');
  await press(help, 'Open in mail program');
  await expect.poll(() => mailProgram.mock.lastCall?.[0]).toMatch(/^mailto:.*&body=Hello%0A/);
});

it("wears the user's theme in its first frame", async () => {
  const { page } = trainer;
  await (await openSettings('appearance')).getByText('Light', { exact: true }).click();
  // Runs in the new document before the page's own scripts. The callback notes the class name just
  // before the first frame is drawn, and a theme applied later doesn't alter that note.
  await page.addInitScript(() => {
    requestAnimationFrame(() => {
      document.documentElement.dataset.first = document.documentElement.className;
    });
  });
  await page.reload();
  await expect.poll(() => page.locator('html').getAttribute('data-first')).toContain('light');
});
