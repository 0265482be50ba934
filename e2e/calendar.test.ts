/*
 * Works through a client's calendar in the running application: it opens details, drags sessions
 * to other days, steps through the grid and follows the links to the editor, the plans and the
 * diary. Cells are found by their data-day and entries by their data-chip. Expected dates are
 * reckoned from today, read off the page or looked up in the server's rows, so no test names a
 * fixed day. The tests share one signed-in trainer, and several choose the date or the view before
 * they look for anything.
 */
import { addDays, isoMonday } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { expect, it, onTestFinished } from 'vitest';
import { WINDOW_SIZE } from './support/running-application';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

it("highlights the cockpit's timeframe, and opens a crowded day and a session's sets", async () => {
  const { page } = trainer;
  await (await trainer.openClient('Felix')).getByText('3 months').click();
  const calendar = await trainer.openClientPanel('Felix', 'calendar');
  // Both attributes must sit on the same cell: today is shown, and it lies within the timeframe
  // just chosen in the cockpit.
  await calendar.locator(`[data-day="${todayLocalKey()}"][data-in-timeframe]`).waitFor();
  await calendar.getByText('Completed sessions').first().waitFor();
  await calendar.locator('[data-chip]').first().waitFor();
  await trainer.pictures('calendar');
  // Runs inside the page. The difference is 0 when the content is no wider than the panel, so
  // nothing scrolls sideways.
  const overflow = (panel: Element) => panel.scrollWidth - panel.clientWidth;
  expect(await calendar.evaluate(overflow)).toBe(0);

  await calendar
    .getByRole('button', { name: /more events on/ })
    .first()
    .click();
  // A locator is resolved anew at each use, so this one serves for the crowded day's dialog and
  // later for the session's.
  const layer = page.getByRole('dialog');
  expect(await layer.locator('[data-chip]').count()).toBeGreaterThan(4);
  // Matches the beginning of the value, so any chip whose kind starts with "nutrition" will do.
  await layer.locator('[data-chip^="nutrition"]').click();
  await layer.getByText(/^Calorie target/).waitFor();
  await page.keyboard.press('Escape');

  await calendar.getByRole('button', { name: 'Previous' }).click();
  // The slash picks sessions whose title carries a count of sets, such as 15/16. The right button
  // opens the details instead of the left one's action.
  await calendar
    .locator('[data-chip="workout-actual"][title*="/"]')
    .first()
    .click({ button: 'right' });
  await layer.getByRole('region', { name: 'Timeline' }).waitFor();
  await trainer.pictures('calendar-session');
  await page.keyboard.press('Escape');
});

it("keeps a session's popover open while its video is used", async () => {
  const { page } = trainer;
  const calendar = await trainer.openClientPanel('Felix', 'calendar');
  const filmed = calendar.locator('[data-chip="workout-actual"][title*="15/16"]');
  // Last Monday is in this month's grid or in the one before.
  if ((await filmed.count()) === 0) await calendar.getByRole('button', { name: 'Today' }).click();
  await filmed.click({ button: 'right' });
  const video = page.getByRole('button', { name: 'Video', exact: true });
  // Told from the player by the Video button inside it, as both are dialogs once the player is
  // open.
  const card = page.getByRole('dialog').filter({ has: video });
  // A layer finds its place before the next paint.
  const placed = async () => {
    // The frame callback runs before a paint and the timeout set in it after, so the position is
    // read once the layer has settled.
    await page.evaluate(
      () => new Promise((painted) => requestAnimationFrame(() => setTimeout(painted))),
    );
    return card.boundingBox();
  };
  await video.waitFor();
  // Measured before the scrolling, which must move the content inside the card and not the card
  // itself.
  const before = await placed();
  await video.scrollIntoViewIfNeeded();
  expect(await placed()).toEqual(before);
  await video.click();
  const player = page.getByRole('dialog', { name: /Set 2/ });
  await player.getByRole('button', { name: '0:00.900' }).click();
  await player.locator('[data-cue]').waitFor();
  await trainer.pictures('calendar-video');
  // The first Escape may close the player alone; the button in the card below must still be
  // visible. The second one closes the card.
  await page.keyboard.press('Escape');
  await player.waitFor({ state: 'detached' });
  expect(await video.isVisible()).toBe(true);
  await page.keyboard.press('Escape');
  await calendar.getByRole('region').last().scrollIntoViewIfNeeded();
  await trainer.pictures('calendar-agenda');
});

it('moves a workout by pointer while offline, and by keyboard', async () => {
  const { page, server } = trainer;
  const calendar = await trainer.openClientPanel('Felix', 'calendar');
  const chip = '[data-chip="workout-actual"][title*="/"]';
  // Finds the cell by the chip inside it. The target is the Tuesday of the same week: a session
  // from a Thursday goes two days back.
  const from = await calendar.locator(`[data-day]:has(${chip})`).first().getAttribute('data-day');
  // Nobody trains on a Tuesday.
  const to = addDays(isoMonday(String(from)), 1);
  // Sync requests are cut until recover is called, so the chip has to appear on its new day
  // without any word from the server.
  const recover = server.faults.always('POST /api/v1/sync/batch', { before: 'cut' });
  const target = calendar.locator(`[data-day="${to}"]`);
  await calendar.locator(chip).first().hover();
  await page.mouse.down();
  const box = await target.boundingBox();
  // Aims at a point inside the target cell, 40 pixels from its left and 60 from its top edge, and
  // gets there in eight moves rather than one jump.
  await page.mouse.move((box?.x ?? 0) + 40, (box?.y ?? 0) + 60, { steps: 8 });
  await page.mouse.up();
  await target.locator(chip).waitFor();

  recover();
  // Compares only the beginning of the date, which leaves room for a time after the day.
  const moved = () =>
    server.database.find(
      'workout_sessions',
      (row) => row.user_id === trainer.idOf('Felix') && String(row.scheduled_date).startsWith(to),
    );
  // Exactly one: the move has arrived, and it has not left a second session on that Tuesday.
  await expect.poll(moved).toHaveLength(1);

  // The row is kept for its id, since the keyboard is about to change the date by which it was
  // found.
  const [session] = moved();
  await target.locator(chip).press('Space');
  // The day above which it hangs, after what was said of the drag before.
  const announced = page
    .locator('[id^="DndLiveRegion"]', { hasText: /\w/, hasNotText: 'Dropped' })
    .first();
  // Attached is enough, as a live region is meant for screen readers and needn't be visible.
  await announced.waitFor({ state: 'attached' });
  const first = await announced.textContent();
  await page.keyboard.press('ArrowRight');
  // The announcement has to change before Space drops the chip, or it could land on the day it was
  // lifted from.
  await expect.poll(() => announced.textContent()).not.toBe(first);
  await page.keyboard.press('Space');
  const day = () =>
    server.database.find('workout_sessions', ({ id }) => id === session?.id)[0]?.scheduled_date;
  // One press of the right arrow is one day, from Tuesday to Wednesday.
  await expect.poll(day).toContain(addDays(to, 1));
  // The focus goes along.
  await calendar.locator(`[data-day="${addDays(to, 1)}"] ${chip}:focus`).waitFor();
});

it('steps through single days, and closes a detail when the grid moves', async () => {
  const calendar = await trainer.openClientPanel('Felix', 'calendar');
  const day = (offset: number) =>
    calendar.locator(`[data-day="${addDays(todayLocalKey(), offset)}"]`);
  await calendar.getByRole('button', { name: 'Today' }).click();
  // Exact, because "Today" contains "day" and would match as well.
  await calendar.getByText('Day', { exact: true }).click();
  await day(0).locator('[data-chip]').first().waitFor();
  expect(await calendar.locator('[data-day]').count()).toBe(1);
  await calendar.getByRole('button', { name: 'Previous' }).click();
  await day(-1).locator('[data-chip]').first().click({ button: 'right' });
  await trainer.page.getByRole('dialog').waitFor();
  await trainer.pictures('calendar-day');
  // Pressed by key, since a click outside the dialog could close it by itself and prove nothing
  // about the grid.
  await calendar.getByRole('button', { name: 'Next' }).press('Enter');
  await day(0).waitFor();
  await trainer.page.getByRole('dialog').waitFor({ state: 'detached' });
});

it("opens the editor's tab for a coming workout", async () => {
  const calendar = await trainer.openClientPanel('Felix', 'calendar');
  await calendar.getByRole('button', { name: 'Today' }).click();
  await calendar.getByText('Week', { exact: true }).click();
  await calendar.getByRole('button', { name: 'Next' }).click();
  // The demo company skips a day soon, which opens what excuses it.
  await calendar.locator('[data-chip="workout-plan"]').last().click();
  const tab = trainer.page.locator('[id^="tab:workout-occurrence-"]');
  // Several clients have the same workout on the same day.
  await tab.filter({ hasText: 'Felix Seidel' }).waitFor();
});

it("opens the same editor from the workout's title in the agenda, and from there skips the day", async () => {
  const calendar = await trainer.openClientPanel('Felix', 'calendar');
  const editor = trainer.page.locator('[id^="tab:workout-occurrence-"][aria-selected="true"]');
  // The test before opens such a tab too. Unless it is out of the way, the wait further down could
  // be met by the old one.
  await editor.waitFor({ state: 'detached' });
  const cell = calendar.locator('[data-day]:has([data-chip="workout-plan"])').last();
  await cell.getByRole('button').first().press('Enter');
  // Read from the cell, to be compared with the date that the plan's form is given.
  const day = await cell.getAttribute('data-day');
  await calendar.getByTitle('Edit this day').first().click();
  await editor.waitFor();
  await trainer.page.getByRole('button', { name: 'Skip or replace' }).click();
  const plans = trainer.page.locator('[data-client-panel="workoutPlan"]');
  await expect.poll(() => plans.locator('input[type="date"]').inputValue()).toBe(day);
  // The form must come up with Skip already chosen, not merely on the right day.
  await plans.getByRole('radio', { name: 'Skip', checked: true }).waitFor();
});

it("opens the diary on the day of the agenda's nutrition link", async () => {
  const calendar = await trainer.openClientPanel('Felix', 'calendar');
  await calendar.getByRole('button', { name: 'Today' }).click();
  await calendar.getByRole('button', { name: 'Previous' }).click();
  const logged = calendar.locator('[data-day]:has([data-chip="nutrition-actual"])').first();
  const day = await logged.getAttribute('data-day');
  const select = logged.getByRole('button').first();
  await select.press('Enter');
  // The agenda's region bears the same name as the day's button, which ties the two together
  // without spelling out a date.
  const agenda = calendar.getByRole('region', {
    name: String(await select.getAttribute('aria-label')),
  });
  await agenda.getByRole('button', { name: /diary/i }).click();
  const diary = trainer.page.locator('[data-client-panel="nutritionDiary"]');
  await expect.poll(() => diary.locator('input[type="date"]').inputValue()).toBe(day);
});

it("leads from a day's exception to where it can be removed", async () => {
  const calendar = await trainer.openClientPanel('Felix', 'calendar');
  const felix = trainer.idOf('Felix');
  // The day of the exception is looked up, as it belongs to the demo data and moves with it.
  const [exception] = trainer.server.database.find(
    'day_overrides',
    ({ user_id, feature }) => user_id === felix && feature === 'workout',
  );
  const day = calendar.locator(`[data-day="${exception?.override_date}"]`);
  await calendar.getByRole('button', { name: 'Today' }).click();
  // count doesn't wait: it says at once whether the day is in the grid on show. If not, the
  // following one is tried.
  if ((await day.count()) === 0) await calendar.getByRole('button', { name: 'Next' }).click();
  await day.locator('[data-chip="override-actual"]').click();
  await trainer.page.getByRole('button', { name: 'Change exception' }).click();
  const plans = trainer.page.locator('[data-client-panel="workoutPlan"]');
  await plans.getByRole('button', { name: 'Remove exception' }).click();
  await trainer.page.getByRole('alertdialog').getByRole('button', { name: 'Remove' }).click();
  // The chip in the calendar has to vanish although the exception was removed in another panel.
  await day.locator('[data-chip="override-actual"]').waitFor({ state: 'detached' });
});

it('keeps a pressed day in place while the list of an earlier one closes above it', async () => {
  const calendar = await trainer.openClientPanel('Felix', 'calendar');
  await calendar.getByText('Month', { exact: true }).click();
  const days = calendar.locator('[data-day]');
  // Days are counted from the first cell of the grid. With seven to a row, 2 lies in the first
  // week and 9 straight below it in the second.
  const press = (index: number) => days.nth(index).getByRole('button').first().press('Enter');
  await press(2);
  await calendar.getByRole('heading', { name: 'Nutrition' }).waitFor();
  const later = days.nth(9);
  await later.scrollIntoViewIfNeeded();
  // Taken after the scrolling and while the earlier day's list is open, so that its closing is the
  // one thing that could shift the cell.
  const before = await later.boundingBox();
  await press(9);
  await later.getByRole('button', { pressed: true }).waitFor();
  expect(await later.boundingBox()).toEqual(before);
});

it("shows in a laptop's low window that a pressed day has opened its list", async () => {
  const { page } = trainer;
  await page.setViewportSize({ width: 1280, height: 720 });
  // Runs after a failure too, so the low window doesn't spill over into other tests.
  onTestFinished(() => page.setViewportSize(WINDOW_SIZE));
  const calendar = await trainer.openClientPanel('Aylin', 'calendar');
  const day = calendar.locator('[data-day]').first().getByRole('button').first();
  await day.press('Enter');
  const list = calendar.getByRole('heading', {
    name: String(await day.getAttribute('aria-label')),
  });
  const statusBar = await page.getByRole('contentinfo').boundingBox();
  const { y = 0, height = 0 } = (await list.boundingBox()) ?? {};
  // The heading's lower edge has to lie above the status bar, otherwise the opened list would go
  // unnoticed.
  expect(y + height).toBeLessThan(statusBar?.y ?? 0);
});
