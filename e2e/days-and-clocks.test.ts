/*
 * Moves the machine's clock and time zone under a running application and checks which day and
 * hour the screens show. Two zones matter: the trainer's, which is the machine's, and the
 * client's, which is stored in the profile. Expected values come from the shared day functions and
 * not from fixed dates, so the tests hold on whatever day they run. The order of steps counts, as
 * a screen opened before a sleep or a trip must correct itself afterwards.
 */
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { expect, it } from 'vitest';
import { formatTime, todayLocalKey } from '@/lib/format/dates';
import { button, shownTab } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');
/** Longer than until the next full minute. */
const NEXT_MINUTE = { timeout: 90_000 };

it('goes on to the new day after a sleep, on every screen and without a click', async () => {
  const { page, server, clock } = trainer;
  // Worked out once, before the sleep. From then on the name is off by a day: after the clock has
  // moved, this date is today.
  const tomorrow = addDays(todayLocalKey(), 1);
  server.database.write('tasks', {
    title: 'Order chalk',
    status: 'todo',
    company_id: server.companyId,
    creator_id: server.account('trainer').userId,
    due_date: tomorrow,
  });
  const calendar = await trainer.openClientPanel('Aylin', 'calendar');
  const marked = calendar.locator(`[data-day="${tomorrow}"] [aria-current="date"]`);
  const diary = await trainer.openClientPanel('Aylin', 'nutritionDiary');
  const diaryDay = () => diary.getByLabel('Day', { exact: true }).inputValue();
  expect(await diaryDay()).toBe(todayLocalKey());
  const logging = await trainer.openClientPanel('Felix', 'nutritionDiary');
  // This form stays open through the sleep. Its day must not move on with the clock, unlike the
  // diary of the other client.
  await button(logging, 'Log food').click();
  await trainer.openTab({ type: 'task-board' });
  const task = shownTab(page).getByRole('button', { name: 'Order chalk' });
  await task.waitFor();
  // The task is due tomorrow, so this filter must hide it now. That it comes back later without a
  // click shows that the filter follows the clock.
  await button(page, 'Today').click();
  await task.waitFor({ state: 'detached' });

  await clock.sleep(DAY_MS);
  // Waits longer than usual, because the new day may be noticed only at the next full minute.
  await task.waitFor(NEXT_MINUTE);
  await trainer.openClientPanel('Aylin', 'nutritionDiary');
  expect(await diaryDay()).toBe(tomorrow);
  await trainer.openClientPanel('Aylin', 'calendar');
  await marked.waitFor();
  await trainer.openClientPanel('Felix', 'nutritionDiary');
  // One day before the new today is the day on which the form was opened. Asking for the local day
  // here would already give the new one.
  expect(await logging.getByLabel('Day', { exact: true }).inputValue()).toBe(addDays(tomorrow, -1));
});

it('shows all times in the zone to which the machine has travelled', async () => {
  const { page, clock } = trainer;
  await button(await trainer.openClient('Aylin'), 'Write message').click();
  const messages = shownTab(page).getByRole('article');
  const field = shownTab(page).getByRole('textbox', { name: 'Write a message' });
  const write = async (text: string) => {
    await field.fill(text);
    await field.press('Enter');
    await messages.filter({ hasText: text }).waitFor();
  };
  await write('At the airport');
  await clock.travelTo('America/New_York');
  await page.evaluate("dispatchEvent(new Event('focus'))");
  await button(page, 'Update').click();
  await write('Landed');
  // The first message was written before the trip, yet its time must now be shown in the new zone
  // too.
  for (const text of ['At the airport', 'Landed']) {
    const [message] = trainer.server.database.find('chat_messages', (row) => row.content === text);
    const time = formatTime(String(message?.created_at), '', 'America/New_York');
    await messages.filter({ hasText: text }).filter({ hasText: time }).waitFor();
  }
  // The test's own process has to be in the new zone as well, not just the page.
  expect(new Intl.DateTimeFormat().resolvedOptions().timeZone).toBe('America/New_York');
});

it("judges a client's day by the client's clock, and says whose days are shown", async () => {
  const { server, clock } = trainer;
  server.database.write('profiles', { id: trainer.idOf('Aylin'), timezone: 'America/Los_Angeles' });
  await clock.travelTo('Europe/Berlin');
  const clientDay = todayInZone('America/Los_Angeles');
  // Picks an hour at which the two zones have different dates. If the client's day is 10 June, the
  // clock goes to 11 June 23:30 UTC: still 16:30 on 11 June in Los Angeles, but 01:30 on 12 June
  // in Berlin. In winter both are an hour earlier, with the same dates.
  await clock.sleepUntil(`${addDays(clientDay, 1)}T23:30:00Z`);
  const calendar = await trainer.openClientPanel('Aylin', 'calendar');
  await calendar.getByText("The client's days (America/Los Angeles)").waitFor();
  const cell = (day: string) => calendar.locator(`[data-day="${day}"]`);
  // Today is marked by the trainer's clock, so it is two days after the client's day from before
  // the sleep.
  await cell(addDays(clientDay, 2)).locator('[aria-current="date"]').waitFor(NEXT_MINUTE);
  // Two days ago may be in the grid of the month before.
  if ((await cell(clientDay).count()) === 0) await button(calendar, 'Previous').click();
  await cell(clientDay).getByLabel('Missed').waitFor();
  // A count does not wait. The label found above shows that the marks are drawn, so a zero here
  // means that the client's current day is not yet counted as missed.
  expect(await cell(addDays(clientDay, 1)).getByLabel('Missed').count()).toBe(0);
  await trainer.pictures('calendar-zones');
});

it('shows at what hour of their day a client has trained, on every screen', async () => {
  const { page, server } = trainer;
  const [user_id, timezone] = [trainer.idOf('Felix'), 'America/Los_Angeles'];
  server.database.write('profiles', { id: user_id, timezone });
  const [session] = server.database.find(
    'workout_sessions',
    (row) => row.user_id === user_id && row.status === 'completed',
  );
  // Late in the evening, and on the trainer's calendar the next morning.
  const started_at = `${todayInZone(timezone)}T05:30:00.000Z`;
  // Both times lie in the past at whatever hour the test runs: a day in Los Angeles begins at
  // 07:00 or 08:00 UTC, so 06:15 UTC of its date is over by then.
  const completed_at = `${todayInZone(timezone)}T06:15:00.000Z`;
  const as = { name: 'Late run', workout_id: null, scheduled_date: null };
  // Later spreads win, so the found session keeps its id and other fields and gets a new name and
  // new times. Without a workout or a planned date it goes by that name alone.
  server.database.write('workout_sessions', { ...session, ...as, started_at, completed_at });
  const time = formatTime(started_at, '', timezone);

  const workspace = await trainer.openClient('Felix');
  await workspace.getByRole('tab', { name: 'Overview' }).click();
  const event = workspace.getByRole('listitem').filter({ hasText: 'Late run' });
  await event.getByText(time, { exact: true }).waitFor();
  await event.getByRole('button', { name: /Late run/ }).click();
  // The dash follows the start directly, so this matches the span of times that appears once the
  // entry is opened.
  await event.getByText(`${time}–`).waitFor();
  const sessions = await trainer.openClientPanel('Felix', 'workoutSessions');
  await sessions
    .getByRole('button', { name: /Late run/ })
    .filter({ hasText: time })
    .click();
  await shownTab(page).getByText(`started ${time}`).waitFor();
});

it('follows a trip also when the page is loaded again on it', async () => {
  const { page, clock } = trainer;
  await clock.travelTo('Asia/Tokyo');
  await page.reload();
  // Asks the process that runs the test, not the page, and is polled because the change may come
  // some time after the reload.
  const zone = () => new Intl.DateTimeFormat().resolvedOptions().timeZone;
  await expect.poll(zone, { timeout: 30_000 }).toBe('Asia/Tokyo');
});
