/** Tracking a session of 20 entries × 8 sets, and a history of 1,000 sessions with 500 overrides. */

import { addDays } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import type { DemoServer } from '../demo/server';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { withinFrame, withinScreen } from './measuring/figure';
import { timeKeystroke } from './measuring/keystroke';
import { onApplication } from './measuring/on-application';
import { list, uuid } from './measuring/sample-values';
import { median } from './measuring/times';

const SETS = 8;
/**
 * The id of the row for n = 0 in fill, the one session that is in progress and has entries and
 * sets of its own.
 */
const SESSION = uuid(1, 0);
const PANEL = '[data-client-panel="workoutSessions"]';

/**
 * Copies an existing session of the client, so that the new rows carry owners and a contract that
 * exist in the database. It has to run before the sign-in.
 */
function fill({ database }: DemoServer): void {
  const [client] = database.find('profiles', ({ full_name }) => full_name === 'Felix Seidel');
  const [model] = database.find('workout_sessions', (row) => row.user_id === client?.id);
  if (!model) throw new Error('The client has no session to copy');
  const { user_id, company_id, client_contract_id, created_at, updated_at } = model;
  const owned = { user_id, company_id, created_at, updated_at };
  const day = (n: number) => addDays(todayLocalKey(), -n);
  // One session a day, from today back to 999 days ago. For n = 0 the last spread reopens the
  // session; for the others it spreads false, which adds nothing.
  list(1000, (n) =>
    database.seed('workout_sessions', {
      ...model,
      id: uuid(1, n),
      scheduled_date: day(n),
      started_at: `${day(n)}T00:00:00.000Z`,
      ...(n === 0 && { status: 'in_progress', completed_at: null }),
    }),
  );
  // Overrides fall on every second day, from yesterday for n = 0 to 999 days ago for n = 499, so
  // each meets a day that has a session and today stays free.
  list(500, (n) =>
    database.seed('day_overrides', {
      ...owned,
      id: uuid(2, n),
      client_contract_id,
      feature: 'workout',
      mode: 'skip',
      override_date: day(2 * n + 1),
    }),
  );
  list(20, (n) =>
    database.seed('workout_session_exercises', {
      ...owned,
      id: uuid(3, n),
      workout_session_id: SESSION,
      exercise_snapshot: { name: `Exercise ${n}` },
      order_index: n,
      status: 'pending',
    }),
  );
  // Eight sets in a row share an entry: set 19 goes to entry 2, as its number 4.
  list(20 * SETS, (n) =>
    database.seed('workout_session_sets', {
      ...owned,
      id: uuid(4, n),
      workout_session_exercise_id: uuid(3, Math.floor(n / SETS)),
      set_number: (n % SETS) + 1,
      planned_reps: 8,
      planned_weight_kg: 60,
      status: 'pending',
    }),
  );
}

/** Runs in the page: from the press until a frame shows the set as completed. */
async function timeLogging(row: HTMLElement): Promise<number> {
  // Lets the work of the set logged before settle, outside the measured time.
  await new Promise((resolve) => setTimeout(resolve, 500));
  const start = performance.now();
  // The row must not be completed yet, as one that already says so would end the wait at its first
  // frame. That is why run takes a new row each time.
  [...row.querySelectorAll('button')].find((each) => each.textContent === 'Log set')?.click();
  do await new Promise(requestAnimationFrame);
  while (!row.textContent.includes('Completed'));
  return performance.now() - start;
}

/** Runs in the page: from the press until a frame shows the rows with their overrides. */
async function timeOpening(toggle: HTMLElement, panel: string): Promise<number> {
  const start = performance.now();
  toggle.click();
  // Waits for at least one frame even if the rows appear at once. The struck-through line stands
  // for a loaded override, so sessions shown without their overrides do not end the wait.
  do await new Promise(requestAnimationFrame);
  while (!document.querySelector(`${panel} .line-through`));
  return performance.now() - start;
}

export const run = () =>
  onApplication('company', async (app) => {
    fill(app.server);
    const page = await signInAs(app, 'trainer');
    await page.setViewportSize(WINDOW_SIZE);
    await page.locator('[data-coach-tour="nav-clients"]').click({ timeout: 120_000 });
    app.tellWindows('language-changed', 'en');

    // Another client first, so that the time is the history's and not that of loading its code.
    const historyTabOf = async (name: string) => {
      await page.getByRole('button', { name: new RegExp(`^${name}`) }).click();
      // Without this wait the History tab could still be that of the client shown before.
      await page.getByRole('heading', { name }).waitFor();
      return page.getByRole('tab', { name: /^History/ });
    };
    await (await historyTabOf('Aylin')).click();
    await page.getByRole('button', { name: 'Show more' }).waitFor();
    const toggle = await historyTabOf('Felix');
    await page.waitForTimeout(3000);
    // A struck-through line that is there already would let timeOpening stop at its first frame
    // and report far too short a time.
    if (await page.locator(`${PANEL} .line-through`).count())
      throw new Error('The history is open already');
    // Measured once, not as a median: a second opening would find the code and perhaps the data
    // loaded.
    const opening = await toggle.evaluate(timeOpening, PANEL);

    const params = { sessionId: SESSION };
    app.tellWindows('tab:open', { id: 'long', type: 'workout-session', title: 'Long', params });
    const rows = page.locator('[aria-labelledby="tab:long"]').getByRole('listitem');
    const keystrokes: number[] = [];
    const field = rows.first().getByLabel('Weight');
    await field.focus();
    // The values run from 0 to 39, so each keystroke really changes the field.
    for (let count = 0; count < 40; count++)
      keystrokes.push(await field.evaluate(timeKeystroke, String(count)));
    // Leaves the field before the sets are logged, so that the edit is over and does not fall into
    // the first of those times.
    await field.blur();
    const logged: number[] = [];
    for (let index = 0; index < SETS; index++)
      logged.push(await rows.nth(index).evaluate(timeLogging));

    return [
      withinFrame('a keystroke in a session of 160 sets', median(keystrokes)),
      withinScreen('logging one of its sets', median(logged)),
      withinScreen('opening a history of 1,000 sessions', opening),
    ];
  });
