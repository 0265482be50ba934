/*
 * Goes through a client's health, progress and photo panels as a trainer, mostly for Aylin. The
 * tests act in the page and then check the outcome in the panel, in the dialog of a metric or in
 * the server's database. They cover refused changes, work done offline and withdrawn consent,
 * where the page has to agree with the server in the end. The session is shared, so dialogs are
 * closed and the connection is restored before the next test.
 */
import { expect, it } from 'vitest';
import { button } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

const dialog = () => trainer.page.getByRole('dialog');
/**
 * Returns her rows whose given column has the given value, read directly from the server's
 * database and not from the page.
 */
const ofAylin = (
  table: 'metric_entries' | 'health_data_consent',
  column: string,
  value: string,
) => {
  const userId = trainer.idOf('Aylin');
  return trainer.server.database.find(
    table,
    (row) => row.user_id === userId && row[column] === value,
  );
};

it("goes from last night to an earlier night's hypnogram", async () => {
  const panel = await trainer.openClientPanel('Aylin', 'health');
  const lastNight = button(panel.getByRole('region', { name: 'Last night' }), /^\d+h \d+m$/);
  // The client's midnight may have passed since the demo was made.
  const sleepRow = button(panel.getByRole('region', { name: 'Sleep' }), 'Details');
  // Either button leads to the sleep dialog. Both may be present at once, and a click needs
  // exactly one target, so the first is taken.
  await lastNight.or(sleepRow).first().click();
  await button(dialog(), 'One week back').click();
  const nights = dialog().locator('[data-mark="night"]');
  // Going forward is possible only after the step back has taken effect, so this keeps the next
  // click from hitting a night of the current week.
  await expect.poll(() => button(dialog(), 'One week forward').isEnabled()).toBe(true);
  await nights.nth(2).click();
  await dialog().locator('[data-mark="hypnogram-deep"]').waitFor();
  await dialog().getByText('Sleep debt').scrollIntoViewIfNeeded();
  await trainer.pictures('metric-sleep');

  // The page holds no intervals of a night this old.
  await dialog().getByText('Month', { exact: true }).click();
  // A 21st night cannot exist in a week's view, so its presence shows that the month has been
  // drawn.
  await nights.nth(20).waitFor();
  await nights.first().click();
  await dialog().locator('[data-mark="hypnogram-deep"]').waitFor();
  await trainer.page.keyboard.press('Escape');
});

it("opens a metric's page from the cockpit", async () => {
  const workspace = await trainer.openClient('Felix Seidel');
  await button(workspace, /^Steps/)
    .first()
    .click();
  await dialog().getByRole('img', { name: 'Steps over time' }).waitFor();
  await trainer.pictures('metric-steps');
  await trainer.page.keyboard.press('Escape');
});

it('swaps the focus metrics, and keeps them when the server refuses a step', async () => {
  const panel = await trainer.openClientPanel('Aylin', 'progress');
  await panel.getByText('Configuration', { exact: true }).click();
  const rank = (metric: string, name: string) =>
    button(panel.getByRole('row', { name: metric }), name);
  // One button must be pressed and enabled at once, so a rank that is shown but still locked does
  // not count.
  const holds = (metric: string, name: string) =>
    rank(metric, name).and(panel.locator('[aria-pressed="true"]:enabled')).waitFor();

  await rank('Body fat', '1').click();
  await holds('Body fat', '1');
  // Giving rank 1 to body fat has to move body weight, its former holder, to rank 2.
  await holds('Body weight', '2');

  const { database, faults } = trainer.server;
  const [fat] = database.find('progress_metrics', (row) => row.metric_key === 'body_fat_pct');
  const route = 'PUT /api/v2/staff/contracts/:id/metrics/:metricId';
  // The refusal names the metric that holds rank 1, from which the panel has to build its message
  // about body fat.
  const details = { held_by_metric_id: fat?.id, focus_rank: 1 };
  faults.next(route, {}, 2);
  faults.next(route, {
    answer: {
      status: 409,
      body: { error: { code: 'focus_limit_exceeded', message: 'Taken', details } },
    },
  });
  await rank('Body weight', '1').click();
  await panel.getByText(/Focus 1 is held by Body fat.*was not changed/).waitFor();
  // After the refusal both ranks must read as they did before the click, with no half of the swap
  // left behind.
  await holds('Body fat', '1');
  await holds('Body weight', '2');
  await trainer.pictures('progress-configuration');
});

it('logs a weight and deletes a wrong one offline', async () => {
  const panel = await trainer.openClientPanel('Aylin', 'progress');
  await panel.getByText('History', { exact: true }).click();
  const entry = (text: string) =>
    panel.getByRole('region', { name: 'Entries' }).getByRole('listitem').filter({ hasText: text });
  // Logs one weight through the form. It waits for the entry and for the form to close, so that
  // the next call opens a fresh one.
  async function log(value: string): Promise<void> {
    await button(panel, 'Log Body weight').click();
    await panel.getByLabel('Value', { exact: true }).pressSequentially(value);
    await button(panel, 'Save').click();
    await entry(`${value} kg`).waitFor();
    await panel.locator('form').waitFor({ state: 'detached' });
  }
  // Only weights entered by a trainer are read, so values from other sources cannot disturb the
  // comparison.
  const onServer = () =>
    ofAylin('metric_entries', 'source_type', 'trainer')
      .filter((row) => row.metric_key === 'body_weight')
      .map((row) => row.value_number);

  // The wrong value is 61,5 without its comma, and it reaches the server before the connection is
  // cut.
  await log('615');
  await expect.poll(onServer).toEqual([615]);
  await trainer.server.goOffline();
  await log('61,5');
  // The server knows this entry but cannot be told yet, so the deletion has to show in the panel
  // first.
  await button(entry('615 kg'), 'Delete entry').click();
  await button(trainer.page.getByRole('alertdialog'), 'Delete').click();
  await entry('615 kg').waitFor({ state: 'detached' });
  await trainer.pictures('progress-history');

  await button(panel, /^Body weight/).click();
  await dialog().getByText('Month', { exact: true }).click();
  await button(dialog(), 'All values').click();
  await dialog().getByRole('listitem').filter({ hasText: '61,5 kg' }).waitFor();
  // The list is known to be filled once 61,5 has appeared, which makes an immediate count of the
  // deleted value meaningful.
  expect(await dialog().getByText('615 kg').count()).toBe(0);
  await trainer.pictures('metric-weight');
  await trainer.page.keyboard.press('Escape');

  await trainer.server.goOnline();
  // Both offline steps must have arrived: the new weight is stored as the number 61.5 and the 615
  // is gone.
  await expect.poll(onServer).toEqual([61.5]);
});

it('keeps a typed value while a switch is turned, and under another metric', async () => {
  const panel = await trainer.openClientPanel('Aylin', 'progress');
  await panel.getByText('History', { exact: true }).click();
  await button(panel, 'Log Body weight').click();
  // Typed but not saved; the rest of the test has to carry this value through two changes of view.
  await panel.getByLabel('Value', { exact: true }).fill('77');

  await panel.getByText('Configuration', { exact: true }).click();
  const grip = panel.getByRole('row', { name: 'Griffkraft' });
  const view = grip.getByRole('switch', { name: 'View' });
  await view.press('Space');
  // Only "View" was pressed, yet "Track" has to end up switched on as well.
  await grip.getByRole('switch', { name: 'Track', checked: true }).waitFor();
  // While it was saved, no switch could hold the focus.
  await expect.poll(() => view.evaluate((it) => it === document.activeElement)).toBe(true);

  await panel.getByText('History', { exact: true }).click();
  await button(panel, 'Log Griffkraft').click();
  // Nothing is typed for this metric. The 77 comes from the form for body weight and is saved
  // under the new one.
  await button(panel, 'Save').click();
  await button(panel, /^Griffkraft 77 kg/).waitFor();
});

it('takes photos and body values off the screen, each with its own consent', async () => {
  const progress = await trainer.openClientPanel('Aylin', 'progress');
  await progress.getByText('History', { exact: true }).click();
  const latestWeight = button(progress, /^Body weight/);
  await latestWeight.getByText(/kg$/).waitFor();
  const photos = await trainer.openClientPanel('Aylin', 'media');
  await photos.getByRole('checkbox').nth(2).check();
  await photos.getByRole('checkbox').nth(8).check();
  await button(photos, /^Compare/).click();
  // A second picture in the dialog shows that both chosen photos are being compared.
  await dialog().locator('img').nth(1).waitFor();
  await trainer.pictures('photo-comparison');

  const { database } = trainer.server;
  // Writes a consent row that is revoked as of now. With an id it changes the existing row,
  // without one it adds a new one.
  const withdraw = (consent: object) =>
    database.write('health_data_consent', { ...consent, revoked_at: new Date().toISOString() });
  const [body] = ofAylin('health_data_consent', 'category', 'body');
  // Takes the person and company from the consent for body values, but withdraws only the one for
  // photos.
  withdraw({ user_id: body?.user_id, company_id: body?.company_id, category: 'media_body' });
  await photos.getByText('doesn’t share body photos').waitFor();
  // The open comparison must close too, or the photos would stay on the screen after the consent
  // has gone.
  expect(await dialog().count()).toBe(0);
  expect(await photos.locator('img').count()).toBe(0);
  // Body values have a consent of their own and must still be readable at this point.
  await latestWeight.getByText(/kg$/).waitFor();

  withdraw({ id: body?.id });
  await latestWeight.getByText('Not shared').waitFor();
});
