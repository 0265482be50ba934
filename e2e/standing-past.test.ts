/*
 * Checks that changes to a client's contract or plan leave the calendar's past alone. Each test
 * records the past days, makes one change through the interface and compares the days again. The
 * tests build on each other: the second ends the renewal that the first has created.
 */
import { todayLocalKey } from '@shared/text/format-date';
import { expect, it } from 'vitest';
import { button, choose, press, shownTab } from './support/controls';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');
const CLIENT = 'Felix';

/**
 * Compares strictly, so ids and values have to match in type too.
 */
const rows = (table: 'client_contracts' | 'workouts', column: string, value: unknown) =>
  owner.server.database.find(table, (row) => row[column] === value);

/** What the calendar says of this month's days before today, and of the month before. */
async function pastDays(): Promise<string[]> {
  const calendar = await owner.openClientPanel(CLIENT, 'calendar');
  // The calendar may still show another month from an earlier call, so it goes to the current one
  // first.
  await button(calendar, 'Today').click();
  const read = async () => {
    // The days are there before their entries, so reading waits for the first entry.
    await calendar.locator('[data-chip]').first().waitFor();
    // The class names are part of the text, so a day that merely changes its look counts as
    // changed.
    const days = await calendar
      .locator('[data-day]')
      .evaluateAll((cells) =>
        cells.map(
          (cell) => `${cell.getAttribute('data-day')} ${cell.className} ${cell.textContent}`,
        ),
      );
    // Compares as text, with the date in front. Given keys of year, month and day, '2026-05-03 …'
    // sorts before '2026-05-04'; today's own line is longer than its key, sorts after it and is
    // left out.
    return days.filter((day) => day < todayLocalKey());
  };
  const thisMonth = await read();
  await button(calendar, 'Previous').click();
  return [...thisMonth, ...(await read())];
}

it('keeps a running plan in place while its contract is renewed ahead of time', async () => {
  const plans = await owner.openClientPanel(CLIENT, 'workoutPlan');
  await plans.getByText('Drei Tage Kraft').first().waitFor();
  const [contract] = rows('client_contracts', 'client_id', owner.idOf(CLIENT));
  // Taken before the renewal, or there would be nothing to compare with.
  const before = await pastDays();
  const id = String(contract?.id);
  const page = await owner.openContract(id);
  await press(page, 'Renew');
  await press(page, 'Renew contract');
  await button(shownTab(owner.page), /^Renewed from/).waitFor();

  await owner.openClientPanel(CLIENT, 'workoutPlan');
  await plans.getByText('Drei Tage Kraft').first().waitFor();
  expect(await plans.getByText('No current or upcoming plan').count()).toBe(0);
  await owner.pictures('renewed-ahead');
  // Each attempt opens the calendar and reads both months anew, so updates that arrive late are
  // seen.
  await expect.poll(pastDays).toEqual(before);
});

it('leaves a running plan in place when that renewal is taken back', async () => {
  const before = await pastDays();
  const statuses = () =>
    rows('client_contracts', 'client_id', owner.idOf(CLIENT)).map(({ status }) => status);
  // The renewal is the contract that refers to an earlier one.
  const renewal = rows('client_contracts', 'client_id', owner.idOf(CLIENT)).find(
    ({ renewed_from_id }) => renewed_from_id,
  );
  const page = await owner.openContract(String(renewal?.id));
  await choose(page.getByLabel('Status'), 'Terminated');
  await press(owner.page, 'End contract');
  // Sorted, as the order of the rows doesn't matter: the first contract is active, the renewal
  // terminated.
  await expect.poll(() => statuses().toSorted()).toEqual(['active', 'terminated']);
  const plans = await owner.openClientPanel(CLIENT, 'workoutPlan');
  await plans.getByText('Drei Tage Kraft').first().waitFor();
  await expect.poll(pastDays).toEqual(before);
});

it("moves a running plan's workout from today on, and no past day", async () => {
  const onThursdays = () => rows('workouts', 'rrule', 'FREQ=WEEKLY;BYDAY=TH').length;
  // Other workouts may already be on Thursdays, so the test expects one more than before instead
  // of a fixed number.
  const already = onThursdays();
  const before = await pastDays();
  const plans = await owner.openClientPanel(CLIENT, 'workoutPlan');
  await button(plans, 'Drei Tage Kraft').first().click();
  await plans.getByRole('tab', { name: 'Oberkörper drücken' }).click();
  await plans.getByRole('button', { name: /^Every week We/ }).click();
  const dialog = owner.page.getByRole('dialog');
  // The first press takes Wednesday off and the second adds Thursday, which leaves a rule with
  // Thursday alone.
  await button(dialog, 'Wednesday').click();
  await button(dialog, 'Thursday').click();
  await owner.pictures('moved-workout');
  await owner.page.keyboard.press('Escape');
  await expect.poll(onThursdays).toBe(already + 1);
  await expect.poll(pastDays).toEqual(before);
});
