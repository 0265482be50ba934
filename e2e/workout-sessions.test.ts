/*
 * Takes a client's workout session through its life in a browser page: sets are logged, filmed and
 * reopened, exercises are swapped, the session is ended and corrected afterwards, and single days
 * are changed or skipped. Page and database are checked against each other, often across an
 * offline phase or a server fault, which the same test ends again. The tests share `trainer` and
 * one demo session, which `todaysSession` reads afresh on each call. Their order matters: the
 * recording and swap tests build on sets logged before, and the session ended by the fourth test
 * is the one that a forgotten set is later added to.
 */
import type { Locator } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { dataOf } from './support/bridge-calls';
import { button } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

const dialog = () => trainer.page.getByRole('dialog');
const rows = (
  table: Parameters<typeof trainer.server.database.find>[0],
  column: string,
  value: unknown,
) => trainer.server.database.find(table, (row) => row[column] === value && !row.deleted_at);

/**
 * Recognises the session by its pauses and not by its status, so it is still found after a test
 * has completed it. Each call reads the row again, which lets the polls see new totals.
 */
function todaysSession() {
  const [row] = trainer.server.database.find(
    'workout_sessions',
    ({ pause_periods }) => Array.isArray(pause_periods) && pause_periods.length > 0,
  );
  if (!row) throw new Error('The demo has no running session');
  return row;
}

function openSession() {
  const { id, user_id } = todaysSession();
  return trainer.openTab({
    id: `workout-session-${id}`,
    type: 'workout-session',
    params: { sessionId: String(id), clientId: String(user_id) },
  });
}

const openPanel = (id: string) => trainer.openClientPanel('Aylin', id);

/**
 * A time above zero shows that the video really plays, not just that the player is open.
 */
const playedSeconds = () =>
  dialog()
    .locator('video')
    .evaluate((video: HTMLVideoElement) => video.currentTime);

/** Once too often, and as quickly as a person, however long the page takes for the first. */
async function pressEnterTwice() {
  // Speaks to the browser through the DevTools protocol, which Playwright offers for Chromium
  // only. `keyboard.press` would wait for the page after every key, and the second Enter would
  // then come too late to be a double press.
  const devTools = await trainer.page.context().newCDPSession(trainer.page);
  const key = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 13 };
  const types = ['keyDown', 'keyUp', 'keyDown', 'keyUp'] as const;
  // All four commands go out before the first is answered. `map` sends them in order, so each key
  // goes down before it comes up.
  await Promise.all(types.map((type) => devTools.send('Input.dispatchKeyEvent', { type, ...key })));
  await devTools.detach();
}

/**
 * Accepts either role for the search field and chooses the first result whose name starts with the
 * text, in any case. It returns without waiting for the swap to show, so each caller waits for the
 * outcome it expects.
 */
async function replaceWith(page: Locator, name: string) {
  await button(page, 'Replace exercise').click();
  await dialog().getByRole('searchbox').or(dialog().getByRole('textbox')).first().fill(name);
  await dialog()
    .getByRole('button', { name: new RegExp(`^${name}`, 'i') })
    .first()
    .dblclick();
}

it('logs a record set and a run offline, and ends with the same volume on the server', async () => {
  const page = await openSession();
  const set = page.getByRole('listitem', { name: 'Set 3' });
  await set.waitFor();
  expect(await page.getByRole('heading', { level: 2 }).innerText()).toBe('Back squat');
  expect(await page.getByRole('listitem').first().getAttribute('aria-label')).toBe('Set 1');
  await trainer.server.goOffline();
  // The volume before the new set. 202,5 kg for 4 reps adds 810, and both the page and later the
  // server have to arrive at exactly this sum.
  const before = Number(todaysSession().total_volume_kg);
  await set.getByLabel('Weight').fill('202,5');
  await set.getByLabel('Reps').fill('4');
  await set.getByText('Record', { exact: true }).waitFor();
  // An input whose text is wider than its box has a `scrollWidth` above its `clientWidth`. '202,5'
  // must not be cut off.
  const fits = (field: HTMLInputElement) => field.scrollWidth <= field.clientWidth;
  expect(await set.getByLabel('Weight').evaluate(fits)).toBe(true);
  await trainer.pictures('session-page');
  await set.getByLabel('Reps').focus();
  // The first Enter logs set 3. The second must not log set 4 as well, which would move the focus
  // past its weight.
  await pressEnterTwice();
  await set.getByText('Completed').waitFor();
  const next = page.getByRole('listitem', { name: 'Set 4' });
  await next.locator(':focus').and(next.getByLabel('Weight')).waitFor();
  await page.getByRole('timer', { name: 'Rest' }).waitFor();
  // The page has to count the set while the server can't be reached. The sum is formatted as the
  // page does it, without decimals and with German grouping: 5810 reads '5.810 kg'.
  await page
    .getByText(`${(before + 810).toLocaleString('de-DE', { maximumFractionDigits: 0 })} kg`)
    .waitFor();

  await button(page, 'Add exercise').click();
  await dialog().getByRole('searchbox').or(dialog().getByRole('textbox')).first().fill('Running');
  await dialog()
    .getByRole('button', { name: /Running/ })
    .first()
    .click();
  const interval = page.getByRole('listitem', { name: 'Interval 1' });
  await interval.getByLabel('Duration').fill('20');
  await button(interval, 'Log set').click();
  await interval.getByText('Completed').waitFor();
  await button(page, 'Add interval').click();
  // Left unlogged on purpose: moving on to another entry has to refuse 'fast' with a message and
  // not drop it silently.
  await page.getByRole('listitem', { name: 'Interval 2' }).getByLabel('Pace').fill('fast');

  await page.getByRole('button', { name: /^Back squat/ }).click();
  await trainer.page.getByText('“fast” is not valid and was not saved').waitFor();
  // The set logged offline is still waiting to be sent, so the swap is turned down. The swap test
  // later finds exactly one swap logged, its own.
  await replaceWith(page, 'Front squat');
  await page.getByText('have not reached the server yet').waitFor();

  await trainer.server.goOnline();
  await expect.poll(() => Number(todaysSession().total_volume_kg)).toBe(before + 810);
  // The run is sent after the set, so it may not be there when the volume is.
  const runOnServer = () => {
    // The run is the entry without an `exercise_id`, as it is an activity and not an exercise from
    // the library.
    const entries = rows('workout_session_exercises', 'workout_session_id', todaysSession().id);
    const run = entries.find((entry) => !entry.exercise_id);
    return rows('workout_session_sets', 'workout_session_exercise_id', run?.id)[0]?.actual_metrics;
  };
  // The 20 entered as duration are minutes, and 20 × 60 gives the 1200 seconds stored.
  await expect.poll(runOnServer).toEqual({ duration: 1200 });
});

it('keeps a set that is reopened with a slow double click', async () => {
  const page = await openSession();
  await page.getByRole('button', { name: /^Back squat/ }).click();
  const set = page.getByRole('listitem', { name: 'Set 1' });
  const reopen = button(set, 'Reopen');
  // Measured before the click, because afterwards the row shows other buttons and this one can't
  // be located any more.
  const { x = 0, y = 0, width = 0 } = (await reopen.boundingBox()) ?? {};
  await reopen.click();
  await button(set, 'Remove').waitFor();
  await trainer.page.waitForTimeout(300);
  // Clicks where Reopen was, after the row has changed and Remove has appeared. This second click
  // must not take the set away.
  await trainer.page.mouse.click(x + width - 15, y + 10);
  // Logging the set again shows that it is still there, and leaves it completed for the tests that
  // follow.
  await button(set, 'Log set').click();
  await set.getByText('Completed').waitFor();
});

it('keeps a recording while another exercise is shown and when its upload fails, and adds it to its set', async () => {
  const page = await openSession();
  await page.getByRole('button', { name: /^Back squat/ }).click();
  const set = page.getByRole('listitem', { name: 'Set 4' });
  await set.getByText('A video of this set is requested').waitFor();
  await button(set, 'Add video').click();
  await button(page, 'Start recording').click();
  // The lookahead refuses seconds of 00: '0:00' doesn't match and '0:01' does. The recording
  // therefore has some length before it is stopped.
  await page
    .getByRole('timer')
    .getByText(/Recording \d+:(?!00)/)
    .waitFor();
  await button(page, 'Stop recording').click();
  // Shows the second entry while the recording hasn't been sent. It has to stay available there,
  // as Send is clicked from this entry.
  await page.getByRole('navigation').getByRole('button').nth(1).click();
  const allow = trainer.server.faults.always('POST /api/v2/media/upload', {
    answer: { status: 500 },
  });
  // Lifts the fault even if the test fails before its own call to `allow`, so later tests can
  // upload. When the test passes, `allow` runs twice.
  onTestFinished(allow);
  await button(page, 'Send').click();
  await page.getByRole('alert').waitFor();
  await trainer.pictures('session-recorder');
  // Closing the tab would lose the recording, so a question has to come first. Cancel keeps both
  // the tab and the video.
  await trainer.page.getByRole('tab', { selected: true }).getByTitle('Close tab').click();
  await trainer.page.getByText('This video has not been added').waitFor();
  await button(trainer.page.getByRole('alertdialog').or(dialog()), 'Cancel').click();
  allow();

  // The client's phone has added one meanwhile.
  const [squat] = rows('workout_session_exercises', 'workout_session_id', todaysSession().id);
  // Index 3 is set 4, the one that was filmed, with the squat as the first entry of the session.
  const stored = rows('workout_session_sets', 'workout_session_exercise_id', squat?.id)[3];
  const addClip = (video_media_id: string | null) =>
    trainer.server.database.write('workout_session_sets', { id: stored?.id, video_media_id });
  // The id has no video behind it. The set only needs to have one for the page to offer Play video
  // and for Send to be turned down.
  addClip(crypto.randomUUID());
  await page.getByRole('button', { name: /^Back squat/ }).click();
  await button(set, 'Play video').waitFor();
  await button(page, 'Send').click();
  await page.getByText('This set has a video by now').waitFor();
  // Takes the id away again. The recording has to have survived the refusal, since the next Send
  // delivers it without filming anew.
  addClip(null);
  await set.getByText('A video of this set is requested').waitFor();

  await button(page, 'Send').click();
  await button(set, 'Play video').click();
  await expect.poll(playedSeconds).toBeGreaterThan(0);
  await trainer.page.keyboard.press('Escape');
  // The request for a video has to disappear once the set has one.
  expect(await set.getByText('is requested').count()).toBe(0);
});

it('splits a swapped entry, keeps the focus on the new exercise, and ends the session', async () => {
  const page = await openSession();
  // Matches the entries by the number of sets on their buttons, which leaves out other buttons in
  // the navigation.
  const entries = page.getByRole('navigation').getByRole('button', { name: /\d sets?/ });
  await entries.first().click();
  const count = await entries.count();
  await replaceWith(page, 'Front squat');
  // The squat already has logged sets, so the old entry stays with them and the new exercise gets
  // an entry of its own: one more than before.
  await expect.poll(() => entries.count()).toBe(count + 1);
  await page.getByRole('heading', { name: /Front squat/i }).waitFor();
  expect(rows('exercise_swap_logs', 'workout_session_id', todaysSession().id)).toHaveLength(1);

  const swapping = 'POST /api/v2/workout-sessions/:sessionId/exercises/:entryId/swap';
  trainer.server.faults.next(swapping, { before: 500 });
  await replaceWith(page, 'Goblet squat');
  // Moves on to the last entry without waiting for the swap to appear. When 'Goblet squat' then
  // shows up in the list, the heading still has to be 'Running': a swap that finishes late must
  // not pull the view back.
  await entries.last().click();
  await entries.filter({ hasText: 'Goblet squat' }).waitFor();
  await page.getByRole('heading', { name: 'Running' }).waitFor();

  await button(page, 'End session').click();
  // Ending needs a second click to confirm. The button there has the same name, so the search is
  // limited to the dialog, whichever of the two roles it has.
  await button(trainer.page.getByRole('alertdialog').or(dialog()), 'End session').click();
  await expect.poll(() => todaysSession().status).toBe('completed');

  // The swap also has to show in the client's history, outside the session page.
  const swaps = (await openPanel('workoutSessions')).getByRole('region', {
    name: 'Exercise swaps',
  });
  await button(swaps, /^Exercise swaps/).click();
  await swaps.getByText('Back squat swapped for Front squat').waitFor();
});

it('offers what this client tracks for an exercise', async () => {
  const { id, client_contract_id } = todaysSession();
  // Looks for the name anywhere in the stored snapshot of the exercise, so the test needn't know
  // how the snapshot is laid out.
  const [lunge] = rows('workout_session_exercises', 'workout_session_id', id).filter((entry) =>
    JSON.stringify(entry.exercise_snapshot).includes('Walking lunge'),
  );
  // The metrics belong to one exercise under one client contract. They are stored before the
  // session is opened, and 'distance' is the one the test then looks for.
  await dataOf(trainer.page, 'upsertExerciseMetricOverride', {
    clientContractId: String(client_contract_id),
    exerciseId: String(lunge?.exercise_id),
    metrics: ['weight', 'reps', 'distance'],
  });
  const page = await openSession();
  await page
    .getByRole('navigation')
    .getByRole('button', { name: /^Walking lunge/ })
    .click();
  await page.getByRole('listitem', { name: 'Set 1' }).getByLabel('Distance').waitFor();
});

it('logs a forgotten set after the session, which raises the volume until it is reopened', async () => {
  const page = await openSession();
  const entry = page.getByRole('navigation').getByRole('button', { name: /^Walking lunge/ });
  await entry.click();
  const before = Number(todaysSession().total_volume_kg);
  const set = page.getByRole('listitem', { name: 'Set 1' });
  await set.getByLabel('Reps').fill('5');
  await set.getByLabel('Weight').fill('20');
  await button(set, 'Log set').click();
  await entry.getByText('Completed').waitFor();
  // 5 reps with 20 kg add 100. A completed session has to count the set as well, and reopening it
  // has to bring back exactly the old volume.
  await expect.poll(() => Number(todaysSession().total_volume_kg)).toBe(before + 100);
  await button(set, 'Reopen').click();
  await expect.poll(() => Number(todaysSession().total_volume_kg)).toBe(before);
});

it("adjusts one day's sets and leaves the plan alone", async () => {
  const { workout_id, client_contract_id } = todaysSession();
  // A snapshot of the plan's exercises as text. Any change to them, however small, makes the
  // comparison after the saves fail.
  const plan = JSON.stringify(rows('workout_exercises', 'workout_id', workout_id));
  const date = '2031-01-06';
  const page = await trainer.openTab({
    id: 'workout-occurrence-monday',
    type: 'workout-occurrence',
    params: { workoutId: String(workout_id), contractId: String(client_contract_id), date },
  });
  const field = page.getByRole('textbox', { name: 'Set 1: Weight' }).first();
  const canSave = () => button(page, 'Save').isEnabled();
  const planned = await field.inputValue();
  // A change that is taken back leaves nothing to be saved.
  for (const weight of ['71', planned]) {
    await field.fill(weight);
    await field.blur();
    await expect.poll(canSave).toBe(weight !== planned);
  }
  // Unless the server may have stored it, since only the response was lost.
  const heal = trainer.server.faults.always('PUT /api/v2/staff/workouts/:workoutId/occurrence', {
    after: 'cut',
  });
  await field.fill('71');
  await button(page, 'Save').click();
  await page.getByRole('alert').waitFor();
  heal();
  // Starts with the planned weight, which can be saved this time: the server may hold 71 from the
  // request whose response was cut. Each round then waits until its own value is stored.
  for (const weight of [planned, '71', '73']) {
    await field.fill(weight);
    await button(page, 'Save').click();
    const stored = () => JSON.stringify(rows('day_overrides', 'override_date', date)[0]?.payload);
    // Cells use a decimal comma and the stored JSON a point, so '52,5' is looked for as ':52.5'.
    await expect.poll(stored).toContain(`:${weight.replace(',', '.')}`);
  }
  await trainer.pictures('workout-occurrence');
  expect(JSON.stringify(rows('workout_exercises', 'workout_id', workout_id))).toBe(plan);

  await field.fill('75');
  await field.blur();
  const [override] = rows('day_overrides', 'override_date', date);
  // Writes the row back with nothing but a new note, as another device might. The weight in it is
  // still 73, while the page holds an unsaved 75.
  trainer.server.database.write('day_overrides', {
    ...override,
    id: String(override?.id),
    note: 'Vom Handy',
  });
  await button(page, 'Save').click();
  await page.getByText('changed elsewhere').waitFor();
  // The conflict must not cost the trainer what was typed. Only 'Discard and reload' replaces the
  // 75 with the stored 73.
  expect(await field.inputValue()).toBe('75');
  await button(page, 'Discard and reload').click();
  await expect.poll(() => field.inputValue()).toBe('73');
});

it('skips a day and sets a vacation offline', async () => {
  await (await openPanel('activities')).getByText(/Planned activities done/).waitFor();
  await trainer.pictures('client-activities');
  const panel = await openPanel('workoutSessions');
  await button(panel, 'Skip or replace this day').first().click();
  await trainer.server.goOffline();
  await panel.getByRole('textbox', { name: 'Note' }).fill('Erkältet');
  await trainer.pictures('session-history');
  await button(panel, 'Save').click();
  // The day is struck through while the server can't be reached, so the list shows the change
  // before it has been sent.
  await panel.locator('.line-through').first().waitFor();
  await trainer.page.getByText('Saved on this device').first().waitFor();

  await button(panel, 'Day exceptions').click();
  await button(panel, 'Holiday mode').click();
  await panel.getByLabel('First day').fill('2031-02-01');
  // A range needs both ends: with just the first day there is nothing to skip yet.
  expect(await button(panel, 'Skip these days').isDisabled()).toBe(true);
  await panel.getByLabel('Last day').fill('2031-02-02');
  await panel.getByRole('textbox', { name: 'Note' }).fill('Skiurlaub');
  await button(panel, 'Skip these days').click();
  await button(panel, 'Holiday mode').waitFor();
  await button(panel, 'Day exceptions').click();
  await trainer.server.goOnline();
  // The two days come to eight rows, so a skipped day isn't simply one row. The exact number also
  // shows that nothing was sent twice after the offline phase.
  await expect.poll(() => rows('day_overrides', 'note', 'Skiurlaub').length).toBe(8);
  expect(rows('day_overrides', 'note', 'Erkältet')).toHaveLength(1);
});

it('replaces a day with another workout, and rolls back a skip that the server refuses later', async () => {
  const panel = await openPanel('workoutSessions');
  const date = '2031-03-03';
  await button(panel, 'Day exceptions').click();
  // `exact` keeps 'Day' from also matching longer labels such as 'First day'.
  await panel.getByLabel('Day', { exact: true }).fill(date);
  await button(panel, 'Change this day: Workout').click();
  await panel.getByText('Replace', { exact: true }).click();
  await panel.getByRole('combobox', { name: 'Plan' }).click();
  await trainer.page.getByRole('option', { name: 'Drei Tage Kraft' }).click();
  // A plan alone isn't enough for a replacement. Save stays disabled until one of its workouts is
  // chosen too.
  expect(await button(panel, 'Save').isDisabled()).toBe(true);
  await panel.getByRole('combobox', { name: 'Workout' }).click();
  await trainer.page.getByRole('option', { name: 'Rücken und Rumpf' }).click();
  await button(panel, 'Save').click();
  await expect.poll(() => rows('day_overrides', 'override_date', date)[0]?.mode).toBe('replace');

  const struck = panel.locator('.line-through');
  const before = await struck.count();
  // Without its response, the replacement would be sent again and refused as well.
  await trainer.server.journal.idle();
  await trainer.server.goOffline();
  await button(panel, 'Skip or replace this day').first().click();
  // Searching inside the list item finds the Save of the day that was just opened for skipping.
  await button(panel.getByRole('listitem'), 'Save').click();
  await expect.poll(() => struck.count()).toBeGreaterThan(before);
  // Set up before going online. Otherwise the waiting skip could be accepted before the refusal is
  // in place.
  const allow = trainer.server.faults.always('POST /api/v2/:ns/day-overrides', {
    answer: { status: 422 },
  });
  await trainer.server.goOnline();
  await trainer.page.getByText('A change could not be saved').waitFor();
  // Exactly the earlier number: the refused skip is taken back, and the days that were struck
  // through before stay so.
  await expect.poll(() => struck.count()).toBe(before);
  allow();
});

it("plays a set's video in the overlay", async () => {
  // Takes any set that has a video and goes from it to its entry and session. `order_index` then
  // serves as the position of the entry in the navigation, counted from zero.
  const [set] = trainer.server.database.find('workout_session_sets', (row) =>
    Boolean(row.video_media_id),
  );
  const [entry] = rows('workout_session_exercises', 'id', set?.workout_session_exercise_id);
  const params = { sessionId: String(entry?.workout_session_id) };
  const page = await trainer.openTab({ id: 'filmed', type: 'workout-session', params });
  await page.getByRole('navigation').getByRole('button').nth(Number(entry?.order_index)).click();
  await button(page, 'Play video').first().click();
  await expect.poll(playedSeconds).toBeGreaterThan(0);
});

it('leaves room for the sets below a long note', async () => {
  const notes = 'The knee hurt.\n'.repeat(40);
  trainer.server.database.write('workout_sessions', { ...todaysSession(), notes });
  const page = await openSession();
  await page.getByText('The knee hurt.').waitFor();
  const entries = await page.getByRole('navigation').boundingBox();
  // Forty lines of notes must not squeeze the list of entries. If the navigation had no box at
  // all, the height would be undefined and the check would fail as well.
  expect(entries?.height).toBeGreaterThan(200);
});
