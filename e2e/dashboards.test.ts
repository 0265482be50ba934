/*
 * Checks the owner's dashboard and reports against numbers counted straight from the server's
 * database. The helpers at the top read the goal section of whichever tab is visible, and the
 * tests poll them, since figures change some time after a click or a push. Expected counts are
 * taken from the database and not written down, so the demo data may grow without breaking them.
 * The last test cuts the connection and looks at what remains.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { TestClient } from '../demo/testing/client';
import { expectErrorToast, press } from './support/controls';
import { overflowIn } from './support/walk/overflow';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');

/**
 * Several tabs can be open at once, so the search is limited to the panel that can be seen.
 */
const shown = () => owner.page.locator('[role="tabpanel"]:visible');
const goalSection = () => shown().getByRole('region', { name: 'Goal completion' });
/** Total, rate, at risk, completed in the period. */
const goalFigures = () => goalSection().locator('[aria-busy="false"] .figures').allTextContents();
/**
 * Borrows the type of its condition from the database's own find, so the two cannot drift apart.
 */
const goals = (fits: Parameters<typeof owner.server.database.find>[1]) =>
  owner.server.database.find('client_goals', fits);

it('counts a goal that a trainer has completed, and names it in the timeline', async () => {
  const dashboard = await owner.openTab({ type: 'dashboard' });
  // Counted before anything is changed, as the base for the later comparison: with 12 completed
  // goals the figure must go from 12 to 13.
  const done = goals(({ status }) => status === 'completed').length;
  await expect.poll(async () => (await goalFigures())[3]).toBe(String(done));
  for (const finding of [
    /without new data from watch or phone/,
    /ending or over$/,
    /with low engagement/,
    /ready for advanced/,
  ])
    await dashboard.getByText(finding).first().waitFor();
  await owner.pictures('owner-dashboard');

  const account = owner.server.account('trainer');
  // The goal must still be active, or completing it would not raise the count by one. It must also
  // be the trainer's own, as the timeline is expected to name him or her.
  const [goal] = goals((row) => row.created_by === account.userId && row.status === 'active');
  const trainer = await TestClient.signIn(owner.server, account);
  const payload = { id: goal?.id, status: 'completed' };
  // Sent by a second client in the trainer's name, past the owner's screen. The dashboard is then
  // told to refresh.
  await trainer.push({ table: 'client_goals', operation: 'update', payload });
  await dashboard.getByRole('button', { name: 'Refresh' }).click();
  await expect.poll(async () => (await goalFigures())[3]).toBe(String(done + 1));

  await dashboard.getByRole('button', { name: 'Open timeline' }).click();
  const events = shown().getByRole('button', { name: /Marked complete by/ });
  const newest = await events.first().textContent();
  expect(newest).toContain(goal?.title);
  expect(newest).toContain('Marked complete by Miriam Vogt (Trainer)');
  await owner.pictures('goals-timeline');
  await shown().getByRole('button', { name: 'Load older' }).click();
  // Indexes count from zero, so this waits for the fifty-first event, which must be there once
  // older ones are loaded.
  await events.nth(50).waitFor();
});

it('filters the goals, saves them as CSV, and drills down to a client', async () => {
  const dashboard = await owner.openTab({ type: 'dashboard' });
  const renewals = dashboard.getByRole('region', { name: 'Contract renewals' });
  const ended = async () => Number(await renewals.locator('.figures').first().textContent());
  // Kept from before the period is narrowed to 90 days. Fewer contracts must have ended in the
  // shorter period, which shows that the choice governs this card as well as the goals.
  const endedInAYear = await ended();
  await goalSection().getByRole('button', { name: 'All time' }).click();
  await owner.page.getByRole('button', { name: 'Last 90 days' }).click();
  await press(goalSection(), /^Training · \d+$/);
  const training = goals(({ category }) => category === 'training').length;
  await expect.poll(async () => (await goalFigures())[0]).toBe(String(training));
  // Read only after the poll above has seen the filtered total, so that this figure belongs to the
  // same selection.
  const [, , , inPeriod] = await goalFigures();
  await expect.poll(ended).toBeLessThan(endedInAYear);

  const folder = mkdtempSync(join(tmpdir(), 'goals-'));
  // Registered as soon as the folder exists, so that it is removed even when a later step fails.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const path = join(folder, 'goals.csv');
  // The save dialog belongs to the desktop and cannot be clicked from the page, so it answers at
  // once with this path.
  vi.spyOn(owner.app.desktop.dialogs, 'save').mockResolvedValue(path);
  await goalSection().getByRole('button', { name: 'CSV' }).click();
  // Adds up one column without the header line. With rows whose column 2 holds 3 and 4, the result
  // is 7. The separator may be a comma or a semicolon, and the plain split counts on no field up
  // to that column containing either.
  const columnSum = (index: number) =>
    readFileSync(path, 'utf8')
      .trim()
      .split('\r\n')
      .slice(1)
      .reduce((total, line) => total + Number(line.split(/[,;]/)[index]), 0);
  // The file appears some time after the click. Until then reading it throws, and the poll tries
  // again.
  await expect.poll(() => [columnSum(2), columnSum(5)]).toEqual([training, Number(inPeriod)]);
  // Node keeps the byte order mark when it reads UTF-8, so it can be checked here as the first
  // character.
  expect(readFileSync(path, 'utf8'), 'a spreadsheet reads its umlauts').toMatch(/^\uFEFF/);

  await goalSection().getByRole('button', { name: 'View breakdown' }).click();
  await shown().getByRole('button', { name: 'Jonas Brandt' }).click();
  await shown().getByRole('heading', { name: 'Goals by trainer · Jonas Brandt' }).waitFor();
  await shown().getByRole('button', { name: 'Miriam Vogt' }).click();
  await shown().getByRole('heading', { name: 'Goals by client · Miriam Vogt' }).waitFor();
  const client = shown().getByRole('button', { name: 'Aylin Krämer' });
  await client.waitFor();
  await owner.pictures('goals-rollup');
  await client.click();
  await shown().getByRole('heading', { name: 'Aylin Krämer' }).waitFor();
});

it('fills churn, cohorts, funnel and team activity', async () => {
  const churn = await owner.openTab({ type: 'analytics-churn' });
  await churn.getByRole('button', { name: 'Why?' }).click();
  await owner.page.getByRole('dialog').getByText('from 30 days: +30').waitFor();
  await owner.pictures('churn');
  await owner.page.keyboard.press('Escape');
  // Closing the dialog must give the focus back to the button that opened it.
  await churn.locator('button:focus', { hasText: 'Why?' }).waitFor();

  for (const type of ['analytics-cohort', 'analytics-funnel', 'analytics-team-activity'] as const) {
    const report = await owner.openTab({ type });
    await report.locator('tbody tr').first().waitFor();
    await owner.pictures(type);
  }
});

it('wraps a name that is one long word within its table', async () => {
  // Eighty letters without a space give the browser no natural place to break the line.
  for (const name of ['Aylin', 'Miriam Vogt'])
    owner.server.database.write('profiles', { id: owner.idOf(name), first_name: 'Wa'.repeat(40) });
  for (const type of ['analytics-surveys', 'analytics-team-activity'] as const) {
    const report = await owner.openTab({ type });
    await report.getByText('WaWaWa').first().waitFor();
    expect(await overflowIn(report)).toEqual([]);
    // A cell whose content is wider than the cell itself runs into its neighbour, even if the
    // table as a whole still fits.
    const overlapping = await report
      .locator('tbody td')
      .evaluateAll((cells) => cells.filter((cell) => cell.scrollWidth > cell.clientWidth).length);
    expect(overlapping).toBe(0);
    await owner.pictures(`${type}-long-name`);
  }
});

it('keeps the portfolio offline, and says that the goals and their export failed', async () => {
  const dashboard = await owner.openTab({ type: 'dashboard' });
  // The dashboard is opened first, while the server can still be reached. Choosing another
  // category afterwards needs new figures, and the alert must take their place while the
  // engagement scores stay.
  await owner.server.goOffline();
  await press(goalSection(), /^Health · \d+$/);
  await goalSection().getByRole('alert').waitFor();
  await dashboard.getByRole('region', { name: 'Engagement scores' }).waitFor();
  await expectErrorToast(owner.page, () => press(goalSection(), 'CSV'));
  await owner.pictures('owner-dashboard-offline');
});
