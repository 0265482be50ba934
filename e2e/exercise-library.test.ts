/*
 * Drives the exercise library, the exercise picker and the activity catalogue as a trainer, and
 * compares what the page shows with the rows in the test server's database. All tests share one
 * signed-in workstation, and several continue from what an earlier one left: one creates Front
 * squats, the next renames it, the one after deletes it. They therefore have to run in the order
 * written. Refusals and delays are queued on the server just before the click that is to meet
 * them.
 */
import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import { button } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');
const THUMBNAIL = 'PUT /api/v2/staff/exercises/:id/thumbnail';

const openLibrary = () => trainer.openTab({ type: 'exercise-library', title: 'Exercise library' });
const cardsOf = (library: Locator) => library.locator('[data-exercise]');
/**
 * Matches the exact name and reads afresh at each call, so after a rename the old name finds
 * nothing and the new one finds the row.
 */
const stored = (name: string) =>
  trainer.server.database.find('exercises', (row) => row.name === name);

it('narrows by body, equipment and search, and one reset clears all', async () => {
  const library = await openLibrary();
  const cards = cardsOf(library);
  await library.getByText(/^1–50 of/).waitFor();
  // The text counts fifty exercises, yet fewer cards are in the page. Counting cards equals
  // counting results only once the filters have made the list short.
  expect(await cards.count()).toBeLessThan(50);
  await button(library, 'Filter exercises').click();
  const panel = trainer.page.getByRole('dialog', { name: 'Filter' });
  // The click goes to a drawn path inside the checkbox, since the middle of a shape in several
  // parts need not lie on any of them.
  await panel.getByRole('checkbox', { name: 'Front thigh' }).locator('path').first().click();
  // Dropping all but the digits turns a label such as "Rectus Femoris 57" into 57, and the panel's
  // heading must then read "57 exercises".
  const thigh = await button(library, /^Rectus Femoris \d+/).innerText();
  await panel
    .getByRole('heading', { name: `${parseInt(thigh.replace(/\D/g, ''), 10)} exercises` })
    .waitFor();

  const weights = button(panel, /^Free weights/);
  // Read before the click, as the number that the filter promises. Afterwards exactly that many
  // cards must remain.
  const promised = Number((await weights.innerText()).replace(/\D/g, ''));
  await weights.click();
  await expect.poll(() => cards.count()).toBe(promised);
  await trainer.pictures('exercise-library');

  const search = library.getByRole('textbox', { name: 'Search exercises' });
  await search.click();
  await search.fill('gob');
  // Comparing the whole array proves that one card is left, not merely that the squat is among
  // them.
  await expect.poll(() => cards.allInnerTexts()).toEqual([expect.stringContaining('Goblet squat')]);
  await button(library, 'Reset').click();
  await library.getByText(/^1–50 of/).waitFor();
  expect(await search.inputValue()).toBe('');
});

it('sets a frame as the thumbnail, and keeps the picture when the server refuses', async () => {
  const library = await openLibrary();
  await library.getByRole('textbox', { name: 'Search exercises' }).fill('tempo-');
  const card = cardsOf(library).filter({ hasText: 'Tempo-Squat' });
  await card.click();
  // A function, because the address of the picture has to be read anew after each attempt.
  const picture = () => card.locator('img').getAttribute('src');
  const before = await picture();
  await button(library, 'Set thumbnail').click();
  const dialog = trainer.page.getByRole('dialog', { name: 'Set thumbnail' });

  // Meets one request only: the first click is refused, and the same button succeeds further down
  // without any change to the server.
  trainer.server.faults.next(THUMBNAIL, {
    answer: { status: 403, body: { message: 'Pictures are locked' } },
  });
  await button(dialog, 'Use this frame').click();
  await dialog.getByText('The server refused the thumbnail: Pictures are locked').waitFor();
  expect(await picture()).toBe(before);
  await trainer.pictures('exercise-thumbnail');

  await button(dialog, 'Use this frame').click();
  await dialog.waitFor({ state: 'hidden' });
  // The dialog may be gone before the card has its new picture, hence the poll.
  await expect.poll(picture).not.toBe(before);
  await trainer.pictures('exercise-detail');
});

it('saves the metrics twice in a row, and a rename leaves the media alone', async () => {
  const library = await openLibrary();
  // Nothing here selects an exercise: Edit applies to the Tempo-Squat that the test before left
  // open. Its media references are kept now for the comparison after the rename.
  const [before] = stored('Tempo-Squat');
  await button(library, 'Edit').click();
  // The second round saves on top of the first without leaving the form. Waiting for the stored
  // schema in between makes sure that the first save has arrived.
  for (const metric of ['RPE', 'RIR']) {
    await button(library, metric).click();
    await button(library, 'Save metrics').click();
    await expect
      .poll(() => JSON.stringify(stored('Tempo-Squat')[0]?.j_metrics_schema))
      .toContain(metric.toLowerCase());
  }
  await trainer.pictures('exercise-form-end');
  await library.getByLabel('Name', { exact: true }).fill('Tempo-Squat 3-1');
  await button(library, 'Save').click();
  // An array in toMatchObject must also agree in length, so this asks for exactly one row of the
  // new name, with the old media.
  await expect
    .poll(() => stored('Tempo-Squat 3-1'))
    .toMatchObject([{ j_media_refs: before?.j_media_refs }]);
  // The rename must not bring back the metrics from before the second save.
  expect(JSON.stringify(stored('Tempo-Squat 3-1')[0]?.j_metrics_schema)).toContain('rir');
});

it('creates an exercise offline, with all that was typed, and sends it once', async () => {
  const library = await openLibrary();
  // The search stays in place while the exercise is made. The new name contains "front", so its
  // card shows up in the narrowed list.
  await library.getByRole('textbox', { name: 'Search exercises' }).fill('front');
  await trainer.server.goOffline();
  await button(library, 'New exercise').click();
  await button(library, 'Save').click();
  await library.getByText('Name is required').waitFor();
  await library.getByLabel('Name', { exact: true }).fill('Front squats');
  await library.getByText('Does this exist already?').waitFor();
  await library.getByLabel('Search a muscle to add').fill('rectus fem');
  await button(library, 'Rectus Femoris').click();
  await library.getByRole('slider').fill('80');
  // The line break at the end is deliberate: the form gives back two cues without an empty third
  // one.
  await library.getByLabel('Form cues').fill('Elbows high\nHeels down\n');
  await library.getByLabel('One side at a time').check();
  await library.getByLabel('Name', { exact: true }).scrollIntoViewIfNeeded();
  await trainer.pictures('exercise-form');
  // Two quick clicks must make one exercise. The proof comes once the server is online again and
  // holds a single row.
  await button(library, 'Save').dblclick();

  // Still offline: the card, the cues and the slider are all checked before the server has heard
  // of the exercise.
  await cardsOf(library).filter({ hasText: 'Front squats' }).getByText('Company').waitFor();
  await button(library, 'Edit').click();
  expect(await library.getByLabel('Form cues').inputValue()).toBe('Elbows high\nHeels down');
  expect(await library.getByRole('slider').inputValue()).toBe('80');
  await button(library, 'Cancel').click();

  await trainer.server.goOnline();
  await expect
    .poll(() => stored('Front squats'))
    .toMatchObject([
      { is_unilateral: true, j_muscle_engagements: { muscle_engagements: [{ role: 'primary' }] } },
    ]);
});

it('adds a metric to those tracked by default, and takes no typing that a save would drop', async () => {
  const library = await openLibrary();
  const name = library.getByLabel('Name', { exact: true });
  // The executor of a promise runs at once, so the empty function is already replaced when the
  // fault is queued below. Calling letThrough later releases the held request.
  let letThrough = () => {};
  const held = new Promise<void>((resolve) => {
    letThrough = resolve;
  });
  trainer.server.faults.next('PATCH /api/v2/:ns/exercises/:id/metrics', { before: held });
  await button(library, 'Edit').click();
  await button(library, 'RPE').click();
  await name.fill('Paused front squats');
  await button(library, 'Save').click();
  // While the metrics request hangs, the name field must be locked. Otherwise letters typed now
  // would be lost when the save completes.
  await expect.poll(() => name.isDisabled()).toBe(true);
  letThrough();
  // The two default metrics stay in front and the added one comes last; a missing or a fourth
  // field would fail the match.
  await expect
    .poll(() => stored('Paused front squats'))
    .toMatchObject([
      { j_metrics_schema: { fields: [{ key: 'weight' }, { key: 'reps' }, { key: 'rpe' }] } },
    ]);
});

it('leaves a deleted exercise its name and metrics where it was trained or is still planned', async () => {
  const { database } = trainer.server;
  const name = 'Paused front squats';
  const [exercise] = stored(name);
  const user_id = trainer.idOf('Aylin');
  // A completed session that came from a planned workout gives one exercise both a past and a plan
  // to appear in.
  const [session] = database.find(
    'workout_sessions',
    (row) => row.user_id === user_id && row.status === 'completed' && Boolean(row.workout_id),
  );
  const clientId = { user_id, company_id: trainer.server.companyId };
  // Shared by the planned and the trained row, so both point to the same exercise, with a high
  // index meant to put it behind the others.
  const entry = { ...clientId, exercise_id: exercise?.id, order_index: 99 };
  database.write('workout_exercises', {
    ...{ ...entry, workout_id: session?.workout_id, kind: 'exercise' },
    prescription: { sets: [{ reps: 5 }] },
  });
  database.write('workout_session_exercises', { ...entry, workout_session_id: session?.id });
  // A record without repetitions, which the records screen has to show as "60 kg × ?".
  const record = { exercise_id: exercise?.id, max_weight_kg: 60, reps_at_max: null };
  const achieved_at = new Date().toISOString();
  database.write('client_personal_records', { ...clientId, ...record, achieved_at });
  // Deleted only after all three references exist, since the screens opened below have to resolve
  // an exercise that is gone.
  database.delete('exercises', String(exercise?.id));

  const workoutId = String(session?.workout_id);
  const workout = database.get('workouts', workoutId);
  // Finding the article proves that the name survived, and finding the RPE field in it proves that
  // the metrics did.
  const effortIn = (editor: Locator) =>
    editor.getByRole('article', { name }).getByRole('textbox', { name: 'Set 1: RPE' });
  const plan = await trainer.openTab({
    type: 'workout-template',
    params: { templateId: String(workout?.workout_plan_id), mode: 'plan' },
  });
  await plan.getByRole('tab', { name: String(workout?.name) }).click();
  await effortIn(plan).waitFor();
  const contractId = String(session?.client_contract_id);
  const day = await trainer.openTab({
    type: 'workout-occurrence',
    params: { workoutId, contractId, date: '2031-01-06' },
  });
  await effortIn(day).waitFor();
  const past = await trainer.openTab({
    type: 'workout-session',
    params: { sessionId: String(session?.id), clientId: user_id },
  });
  await past.getByRole('button', { name }).waitFor();
  const records = await trainer.openTab({ type: 'analytics-prs' });
  await records.getByRole('button', { name: `${name} 60 kg × ?` }).waitFor();
});

it('asks before closing over a half-filled exercise, which would be the whole company’s', async () => {
  const { page } = trainer;
  const library = await openLibrary();
  await button(library, 'New exercise').click();
  await library.getByLabel('Name', { exact: true }).fill('Half an idea');
  const search = library.getByLabel('Search a muscle to add');
  // Seven muscles make the form long, so that the search field is pushed down towards the buttons.
  for (const muscle of ['biceps', 'soleus', 'chest', 'lats', 'shin', 'glutes', 'calves']) {
    await search.fill(muscle);
    await page.keyboard.press('Enter');
  }
  // The buttons stay in view, and must not lie over it.
  const isInView = await search.evaluate((field) => {
    // Probes a point 9 pixels inside the lower left corner. elementFromPoint returns the topmost
    // element there, so a bar lying over the field would be returned in its place.
    const { left, bottom } = field.getBoundingClientRect();
    return document.elementFromPoint(left + 9, bottom - 9) === field;
  });
  expect(isInView).toBe(true);
  await page.keyboard.press('Control+w');
  await button(page, 'Discard and close').click();
  await library.waitFor({ state: 'detached' });
  expect(stored('Half an idea')).toEqual([]);
});

it('corrects a misspelt name in the picker, offers an activity and asks before a private exercise', async () => {
  const { page, server } = trainer;
  const [template] = server.database.find(
    'workout_templates',
    ({ name }) => name === 'Kraft und Laufen',
  );
  const editor = await trainer.openTab({
    type: 'workout-template',
    params: { templateId: String(template?.id) },
  });
  await button(editor, 'Add exercise').first().click();
  const picker = page.getByRole('dialog', { name: 'Add exercise' });
  const search = picker.getByRole('textbox', { name: 'Search exercises' });
  await search.fill('Goblet sqaut');
  await picker.getByText('Did you mean').waitFor();
  await trainer.pictures('exercise-picker-hint');
  await button(picker, 'Goblet squat').click();
  // The name of the region carries the count, so this also shows that one exercise was taken.
  await picker.getByRole('region', { name: '1 exercise' }).getByText('Goblet squat').waitFor();

  // The German word has to find the activity that is listed under its English name.
  await search.fill('Laufen');
  await button(picker, 'Running Add as activity').waitFor();

  const name = 'Kniebeuge mit Pause';
  await search.fill(name);
  await picker.getByRole('region', { name: '1 exercise' }).getByText(name).dblclick();
  const question = page.getByRole('alertdialog', { name: 'Share your private exercise?' });
  await question.waitFor();
  // The question is open and unanswered, so the exercise must not be in the template yet.
  expect(await editor.locator('article', { hasText: name }).count()).toBe(0);
  await trainer.pictures('exercise-promotion');
  await button(question, 'Add and share').click();
  await editor.getByRole('article', { name }).waitFor();
});

it('opens the activity catalogue at the card of a search hit', async () => {
  const { page } = trainer;
  await page.keyboard.press('Control+Shift+f');
  await page.getByRole('dialog').locator('input').first().fill('Yoga');
  await page.getByRole('option', { name: /^Yoga/ }).first().click();
  const catalogue = page.locator('[role="tabpanel"][aria-labelledby="tab:activity-catalog"]');
  const marked = catalogue.locator('[aria-current="true"]');
  await marked.getByText('Yoga').waitFor();
  // The marked card must have been scrolled up into view. An invisible card has no box, and the
  // undefined that results fails the comparison too.
  expect((await marked.boundingBox())?.y).toBeLessThan(800);
  await trainer.setLanguage('de');
  await trainer.pictures('activity-catalogue');
  // Typing a search of one's own ends the marking, even though "y" would still match Yoga.
  await catalogue.getByRole('textbox').fill('y');
  expect(await marked.count()).toBe(0);
});
