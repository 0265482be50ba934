/** A step to the previous, prefetched month in a busy client's calendar, in a real window. */

import { addDays, dateOnly } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { gridRows, stepDay } from '@/features/calendar/lib/calendar-grid';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { withinScreen } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { uuid } from './measuring/sample-values';
import { median } from './measuring/times';

const ROUNDS = 3;
const PANEL = '[data-client-panel="calendar"]';
/**
 * Totals to reach within the visible month, not numbers of rows to add.
 */
const ROWS_IN_MONTH = [
  ['nutrition_entries', 'entry_date', 700],
  ['supplement_completions', 'scheduled_date', 400],
  ['habit_completions', 'scheduled_date', 300],
  ['workout_sessions', 'scheduled_date', 30],
] as const;

/** Runs in the page: from the press until a frame shows that day's chips. */
async function turnBack([panel, day]: readonly [string, string]): Promise<number> {
  const start = performance.now();
  // Runs in the browser, where this module's constants do not exist, so the panel and the day
  // arrive as arguments. If the button is missing, nothing is clicked and the loop below goes on
  // waiting.
  document.querySelector<HTMLElement>(`${panel} button:has(.icon-chevron-left)`)?.click();
  do await new Promise(requestAnimationFrame);
  while (!document.querySelector(`[data-day="${day}"] [data-chip]`));
  return performance.now() - start;
}

export const run = () =>
  onApplication('company', async (app) => {
    const { database } = app.server;
    const [client] = database.find('profiles', ({ full_name }) => full_name === 'Felix Seidel');
    // The days of the previous month's grid as one flat list, used both for filling in rows and
    // for choosing the day to wait for.
    const days = gridRows('month', stepDay('month', todayLocalKey(), -1)).flat();
    ROWS_IN_MONTH.forEach(([table, column, count], kind) => {
      const rows = database.find(
        table,
        (row) => row.user_id === client?.id && days.includes(dateOnly(row[column]) ?? ''),
      );
      // Tops the client up by copying the rows already there in turn, each copy keeping its date
      // but getting a new id. With 30 rows and a target of 400, n runs from 30 to 399. If there
      // are none, `n % 0` is NaN, no model is found and nothing is added.
      for (let n = rows.length; n < count; n += 1) {
        const model = rows[n % rows.length];
        if (model) database.seed(table, { ...model, id: uuid(kind + 1, n) });
      }
    });
    // Signing in comes after the seeding, so the application loads a month that is already full.
    const page = await signInAs(app, 'trainer');
    await page.setViewportSize(WINDOW_SIZE);
    await page.locator('[data-coach-tour="nav-clients"]').click({ timeout: 120_000 });
    await page.getByText('Felix Seidel').first().click();
    const times: number[] = [];
    // Each round in a fresh page, whose code and cache are cold.
    for (let round = 0; round < ROUNDS; round += 1) {
      // Needed in every round, because the reload at the end leaves the calendar.
      await page.locator('[data-coach-tour-client] header').first().getByRole('tab').nth(1).click();
      await page
        .getByText(/^(Month|Monat)$/)
        .first()
        .click();
      await page.locator(`${PANEL} [data-chip]`).first().waitFor();
      await page.waitForTimeout(2000);
      // Waits for the day a week after the grid's first cell. That lies early in the previous
      // month, where the current month's grid does not reach, so chips shown before the press
      // cannot end the timing.
      times.push(await page.evaluate(turnBack, [PANEL, addDays(days[0] ?? '', 7)] as const));
      await page.reload();
    }
    return [withinScreen(`a change of month, ${days.length} days`, median(times))];
  });
