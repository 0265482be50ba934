/*
 * Operates a client's analytics as a trainer would, in the side panel and in the full-page
 * explorer, and mostly asserts by waiting for text, since a locator that never appears fails the
 * test. Conditions that the screen cannot produce are set from outside: rows written to the
 * server's database, a replaced save dialog, a stopped clock, a lost connection. The tests share
 * one workstation, so language, dialog, clock and connection are put back even when a test fails.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DAY_MS } from '@shared/days/civil-day';
import type { Locator } from 'playwright-core';
import { expect, it, onTestFinished, vi } from 'vitest';
import { instantOf } from '../demo/clock';
import { button } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

/**
 * Goes through the side panel to the full page and returns that page's tab panel. The id is
 * matched by its beginning only, as the rest varies. What opens outside this tab panel has to be
 * looked up on `trainer.page`.
 */
async function openExplorer(): Promise<Locator> {
  const panel = await trainer.openClientPanel('Felix Seidel', 'analytics');
  await button(panel, 'Open full page').click();
  const page = trainer.page.locator('[role="tabpanel"][aria-labelledby^="tab:analytics-client-"]');
  await page.getByRole('tab', { name: 'Explorer' }).click();
  return page;
}

it("shows a client's figures and newest message, and drops the note chip once a note is written", async () => {
  const { database } = trainer.server;
  const clientId = trainer.idOf('Felix Seidel');
  const created_at = instantOf(Date.now() - 20 * DAY_MS);
  // Every existing note is moved 20 days back, since a single recent one would keep the chip away.
  for (const { id } of database.find('client_notes', (note) => note.user_id === clientId)) {
    database.write('client_notes', { id, created_at });
  }
  const panel = await trainer.openClientPanel('Felix Seidel', 'analytics');
  const chip = panel.getByText(/^No notes in \d+ days$/);
  await chip.waitFor();
  await panel.getByText('Overall completion').waitFor();
  await button(panel, 'Show all 7 records').waitFor();
  await panel
    .getByRole('region', { name: 'Heart and circulation' })
    .getByText(/\d bpm/)
    .waitFor();
  await trainer.pictures('client-analytics-panel');

  const [message] = database.find('chat_messages', ({ sender_id }) => sender_id === clientId);
  const content = 'My knee is fine again';
  // An existing message serves as the template, so the remaining fields stay valid. The new id
  // makes it a separate row, and the current time makes it the newest.
  database.write('chat_messages', {
    ...message,
    id: crypto.randomUUID(),
    content,
    created_at: instantOf(Date.now()),
  });
  await panel.getByText(content).waitFor();

  const notes = await trainer.openClientPanel('Felix Seidel', 'notes');
  await button(notes, 'Add note').click();
  await notes.getByRole('textbox').first().fill('Slept well all week');
  await notes.locator('button[type="submit"]').click();
  await notes.getByRole('article').filter({ hasText: 'Slept well' }).waitFor();
  await trainer.openClientPanel('Felix Seidel', 'analytics');
  // `panel` can be used again after the visit to the notes, because a locator searches the page
  // anew each time.
  await panel.getByText('Slept well all week').waitFor();
  // The chip was seen earlier in this test, so its disappearance is due to the new note.
  await chip.waitFor({ state: 'detached' });
});

it("saves the chosen sections as a PDF, in the user's units", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'report-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'report.pdf');
  // The system's save dialog lies outside the page and cannot be clicked by the test, so the spy
  // answers with the path at once.
  const dialog = vi.spyOn(trainer.app.desktop.dialogs, 'save').mockResolvedValue(file);
  onTestFinished(() => dialog.mockRestore());
  const { userId: id } = trainer.server.account('trainer');
  trainer.server.database.write('profiles', { id, unit_system: 'imperial' });

  const panel = await trainer.openClientPanel('Felix Seidel', 'analytics');
  // Waits until pounds are on screen, so the report is not saved before the change of units has
  // arrived.
  await panel
    .getByText(/\d lb$/)
    .first()
    .waitFor();
  await panel.getByRole('checkbox', { name: 'Nutrition' }).uncheck();
  await button(panel, 'Save PDF').click();
  // latin1 turns each byte into one character, so the binary parts of the file do no harm. Until
  // the file exists the read throws, and the poll simply tries again.
  const pdf = () => readFileSync(file, 'latin1');
  // A PDF ends with this marker, so the checks below see a completely written file.
  await expect.poll(pdf).toContain('%%EOF');
  // PDF puts literal strings in parentheses: '(Goals)' matches a whole string, while ' lb)'
  // matches any string that ends in that unit.
  for (const text of [
    '(Workout performance)',
    '(Supplements)',
    '(Measurements)',
    '(Goals)',
    ' lb)',
  ]) {
    expect(pdf()).toContain(text);
  }
  expect(pdf()).not.toMatch(/Days with a plan| kg\)/);
});

it('names exercises in German wherever the figures of training stand', async () => {
  await trainer.setLanguage('de');
  onTestFinished(() => trainer.setLanguage('en'));
  // One of the two names is enough, as a screen need not show both exercises.
  const isGerman = (screen: Locator) =>
    screen
      .getByText(/Kniebeuge|Kreuzheben/)
      .first()
      .waitFor();
  const panel = await trainer.openClientPanel('Felix Seidel', 'analytics');
  await isGerman(panel.getByRole('region', { name: 'Training' }));
  const insights = await trainer.openClientPanel('Felix Seidel', 'insightsPack');
  await insights.getByRole('tab', { name: 'Training' }).click();
  await isGerman(insights);
  // The German names were awaited first, so a count of zero cannot come from a screen that is
  // still empty.
  for (const screen of [panel, insights]) {
    await expect.poll(() => screen.getByText(/Back squat|Deadlift|Bench press/).count()).toBe(0);
  }
});

it('runs a system preset after the tour, and reads its result in both languages', async () => {
  const page = await openExplorer();
  // Jumps to the tour's fifth step, where the button that closes it is, before the presets are
  // used.
  await button(page, 'Go to step 5').click();
  await button(page, 'Got it').click();
  await page.getByRole('radio', { name: 'Sleep & Mood' }).click();
  await page.getByText('The effect shows up one day later.').first().waitFor();
  await trainer.pictures('analytics-explorer');

  await trainer.setLanguage('de');
  onTestFinished(() => trainer.setLanguage('en'));
  // The preset is not run again: the result already on screen has to change its language.
  await page.getByText('Die Wirkung zeigt sich einen Tag später.').first().waitFor();
});

it('saves a personal preset, runs it, cancels a queued job and deletes the preset', async () => {
  const page = await openExplorer();
  await button(page, 'Create Preset').click();
  const form = page.getByRole('form', { name: 'Create Preset' });
  // Without `exact`, any longer text containing this word would match as well.
  await form.getByText('Trend', { exact: true }).click();
  await form.getByLabel('Name').fill('My steps');
  await form.getByRole('checkbox', { name: 'Steps', exact: true }).check();
  await button(form, 'Save').click();
  const preset = page.getByRole('radio', { name: 'My steps' });
  // Choosing a preset is enough to run it; the chart appears without a further button.
  await preset.click();
  await page.getByRole('img', { name: /^Trend of Steps/ }).waitFor();

  // While the server's clock is stopped, a job stays queued.
  const { clock } = trainer.server;
  // The inner `clock.now()` still reaches the real clock, because the spy passes calls through
  // until it is given a value. Time therefore stops at the current moment.
  const standstill = vi.spyOn(clock, 'now').mockReturnValue(clock.now());
  onTestFinished(() => standstill.mockRestore());
  // Clicking the preset that is already chosen starts another run.
  await preset.click();
  await page.getByText('Queued …').waitFor();
  await page.getByTitle('Analytics jobs').click();
  await button(trainer.page, 'Cancel job').click();
  await page.getByText('The job was cancelled.').waitFor();
  // Closes the job list before the test goes on with the page beneath it.
  await trainer.page.keyboard.press('Escape');

  await button(page, 'Delete preset My steps').click();
  await button(trainer.page, 'Delete').click();
  await preset.waitFor({ state: 'detached' });
});

it('keeps the figures offline, where only the explorer waits for the connection', async () => {
  const page = await openExplorer();
  await trainer.server.goOffline();
  // Reconnects within the test instead of in a finish hook, because the last step needs the
  // connection again.
  try {
    // The page may take a while to notice the lost connection, hence the long timeout here and
    // after reconnecting.
    await page.getByText('Server connection required').waitFor({ timeout: 90_000 });
    await page.getByRole('tab', { name: 'Overview' }).click();
    await page.getByText('Goal completion').waitFor();
    await page.getByRole('tab', { name: 'Explorer' }).click();
  } finally {
    await trainer.server.goOnline();
  }
  // The explorer has to recover on the page that is already open, without being opened again.
  await page.getByRole('radio', { name: 'Sleep & Mood' }).waitFor({ timeout: 90_000 });
});
