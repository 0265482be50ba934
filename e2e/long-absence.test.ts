/*
 * Cuts the server off, lets the clock pass twenty days and compares what a client's panels say
 * before, during and after. The count of sessions must be read before the connection goes, as it
 * is the yardstick for the offline one.
 */
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { expect, it } from 'vitest';
import { todayLocalKey } from '@/lib/format/dates';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');
/** Longer than until the next full minute. */
const NEXT_MINUTE = { timeout: 90_000 };

it('neither calls days missed nor lets counts fall of which only the server knows, until it was asked', async () => {
  const { server, clock } = trainer;
  // Returns the label with its number, such as "Sessions in 30 days" and 12, or undefined while
  // the figure is not drawn yet.
  const lately = async () => {
    const status = await trainer.openClientPanel('Aylin', 'status');
    return /Sessions in 30 days\n\d+/.exec(await status.innerText())?.[0];
  };
  await expect.poll(lately).toBeTruthy();
  const before = await lately();
  await server.goOffline();
  await clock.sleep(20 * DAY_MS);
  const calendar = await trainer.openClientPanel('Aylin', 'calendar');
  const cell = (day: string) => calendar.locator(`[data-day="${day}"]`);
  await cell(todayLocalKey()).locator('[aria-current="date"]').waitFor(NEXT_MINUTE);
  await calendar.getByRole('button', { name: 'Previous' }).click();
  // A day within the absence has an entry, so finding no missed days below is not due to an empty
  // calendar.
  await cell(addDays(todayLocalKey(), -7)).locator('[data-chip]').first().waitFor();
  const missedDays = () => calendar.locator('[data-day]').getByLabel('Missed').count();
  expect(await missedDays()).toBe(0);
  expect(await lately()).toBe(before);
  await server.goOnline();
  await expect.poll(missedDays, NEXT_MINUTE).toBeGreaterThan(0);
});
