/*
 * Drives the workout template editor, plan dictation and a client's plans through a browser page,
 * then compares what the page shows with what the server's database holds. The tests share one
 * `trainer`, and state carries over between them: the second test builds the template named by
 * TEMPLATE, and the later editor and dictation tests open it and rely on the values, entries and
 * days left in it. They therefore have to run in the order they are written. Input goes in by
 * keyboard, mouse or accessible name, and stored rows are polled, since a change reaches the
 * database some time after the action that caused it.
 */
import { parseTemplateData } from '@shared/training/template-data';
import type { Locator } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { button, shownTab, type Within } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

const TEMPLATE = 'Kraft und Tempo';

/**
 * Playwright matches names as case-insensitive substrings by default. Without `exact`, 'Name'
 * would also find 'Name of the day'.
 */
const field = (within: Within, name: string) => within.getByRole('textbox', { name, exact: true });
/**
 * The name matches as a substring here. Like every locator, the result is looked up anew on each
 * use, so it survives a re-render or a reload of the page.
 */
const entry = (within: Within, name: string) => within.getByRole('article', { name });
/**
 * A function, so that `trainer.page` is read when a test asks for the dialog and not while the
 * module loads.
 */
const dialog = () => trainer.page.getByRole('dialog');

/**
 * Leaves out rows with `deleted_at` set, so counts made from it cover live rows only. The
 * comparison is strict: an id has to have the same type as the stored column.
 */
const rows = (
  table: Parameters<typeof trainer.server.database.find>[0],
  column: string,
  value: unknown,
) => trainer.server.database.find(table, (row) => row[column] === value && !row.deleted_at);

/**
 * Finds the id through the database, so a live template of that name has to be stored already.
 * With several of the same name, the first one found is opened.
 */
function openTemplate(name: string) {
  const templateId = String(rows('workout_templates', 'name', name)[0]?.id);
  return trainer.openTab({
    id: `workout-template-${templateId}`,
    type: 'workout-template',
    params: { templateId },
  });
}

/**
 * Resolves only when the focus is in the first weight cell of the new entry. Callers type with
 * `page.keyboard` straight away, and without this wait their keys could go to the closing dialog.
 * It suits only exercises that have a weight. The name goes into a RegExp as it is, so it must
 * hold no special characters.
 */
async function addExercise(editor: Locator, name: string) {
  await button(editor, 'Add exercise').click();
  await dialog()
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .first()
    .dblclick();
  await expect
    .poll(() => field(entry(editor, name), 'Set 1: Weight').and(editor.locator(':focus')).count())
    .toBe(1);
  return entry(editor, name);
}

describe('the template editor', () => {
  it('shows a template with supersets, ranges, tempo, rules and activities', async () => {
    await button(trainer.page, 'Library').click();
    const editor = await openTemplate('Kraft und Laufen');
    const bench = entry(editor, 'Bench press');
    // Numbers have a decimal comma even while the labels are English, so expected cell values in
    // these tests are strings such as '52,5'.
    expect(await field(bench, 'Set 3: Weight').inputValue()).toBe('52,5');
    await bench.getByRole('button', { name: 'Progression rules' }).click();
    await bench.getByText('+2,5kg · 8–10 reps').waitFor();
    await field(bench, 'Set 3: Weight').click();
    await editor.getByRole('meter').first().waitFor();
    await trainer.pictures('workout-editor');

    await button(bench, 'Add rule').click();
    await bench.getByText('Unser Standard').click();
    await button(bench, 'Metrics of Bench press').click();
    // German is on only for the picture. It has to be switched back before the next step, which
    // finds its button by the English name.
    await trainer.setLanguage('de');
    await trainer.pictures('workout-editor-sections');
    await trainer.setLanguage('en');
    await button(bench, 'Save rule').click();
    await bench.getByRole('listitem').filter({ hasText: 'Unser Standard' }).waitFor();
  });

  it('builds a template by keyboard and keeps all of it when the tab is closed at once', async () => {
    const { page } = trainer;
    await button(page, 'New').click();
    // `last()` keeps the wait from failing when several fields are called Name, as Playwright
    // refuses a locator with more than one match. The next line narrows the search to the form.
    await field(page, 'Name').last().waitFor();
    await field(page.getByRole('form'), 'Name').fill(TEMPLATE);
    await trainer.pictures('workout-templates');
    await page.keyboard.press('Enter');
    const editor = shownTab(trainer.page);
    await button(editor, 'Add day').click();
    // Typed without choosing a field: adding a day has to put the focus into its name. The stored
    // day 'Push' below depends on that.
    await page.keyboard.type('Push');

    const bench = await addExercise(editor, 'Bench press');
    // Enter moves down to the next set, so the three lines fill the weights of sets 1 to 3. The
    // focus is then still in the row of set 3, and ArrowRight takes it from the weight to the
    // reps, where '8-12' is typed.
    await page.keyboard.type('80\n82,5\n85');
    await page.keyboard.press('ArrowRight');
    await page.keyboard.type('8-12');
    await button(bench, 'Mark as superset').click();
    const row = await addExercise(editor, 'Barbell row');
    // Both entries are marked one after the other and have to end up with the same `supersetId`.
    await button(row, 'Mark as superset').click();
    await row.getByRole('combobox', { name: 'Set 3: Type' }).click();
    await page.getByRole('option', { name: 'Rest-pause' }).click();
    await field(row, 'Reps of mini-set 1').click();
    await page.keyboard.type('8');
    await field(row, 'Reps of mini-set 2').fill('4');
    await field(row, 'Reps of mini-set 3').fill('3');
    await trainer.pictures('workout-rest-pause');
    // Clicking the heading takes the focus out of the mini-set fields. The set is then summed up
    // on a button, whose text confirms the three numbers and the 20 seconds between them.
    await row.getByRole('heading').click();
    await button(row, '8 + 4 + 3 reps · 20 s between').waitFor();

    await button(editor, 'Add day').click();
    await button(editor, 'Add activity').click();
    // The picker has to take the focus when it opens, as the search text and the Enter that
    // chooses the result go to the page's keyboard.
    await page.keyboard.type('Running');
    await trainer.pictures('workout-activity-picker');
    await page.keyboard.press('Enter');
    const run = entry(editor, 'Running');
    // The duration is emptied so that the interval is stored with a distance alone.
    await field(run, 'Interval 1: Duration').fill('');
    await field(run, 'Interval 1: Distance').fill('400');
    // Five clicks for counts 1 to 5 give six intervals. Each new one has to take over the 400 m,
    // since only the first was filled in by hand.
    for (let count = 1; count < 6; count++) await button(run, 'Add interval').click();
    await field(run, 'Interval 6: Rest').fill('120');
    const tab = page.locator('[data-tab-id^="workout-template-"]', { hasText: TEMPLATE });
    // The rest of 120 was filled just before, with no Enter and no pause in between. Closing the
    // tab now shows that an edit still under way is stored as well.
    await tab.click({ button: 'middle' });

    // Reduces each day to its name and prescriptions, so that generated ids don't enter the
    // comparison.
    const stored = () =>
      parseTemplateData(rows('workout_templates', 'name', TEMPLATE)[0]?.data).map((day) => [
        day.name,
        day.exercises.map((each) => each.prescription),
      ]);
    // What a set holds when nobody has typed into it. The expected sets below add only what the
    // test entered.
    const set = { reps: 10, rest_seconds: 90 };
    // The range 8-12 is stored with both ends, and `reps` takes the upper one, 12. For the
    // rest-pause set `reps` is the sum of the mini-sets: 8 + 4 + 3 = 15.
    await expect.poll(stored).toEqual([
      [
        'Push',
        [
          {
            supersetId: 'superset-A',
            sets: [
              { ...set, weight_kg: 80 },
              { ...set, weight_kg: 82.5 },
              { ...set, weight_kg: 85, reps: 12, reps_min: 8, reps_max: 12 },
            ],
          },
          {
            supersetId: 'superset-A',
            sets: [
              set,
              set,
              {
                ...set,
                reps: 15,
                is_rest_pause: true,
                rest_pause_config: { rest_seconds: 20, target_reps: [8, 4, 3] },
              },
            ],
          },
        ],
      ],
      [
        'Workout 2',
        [{ sets: [...Array(5).fill({ distance_m: 400 }), { distance_m: 400, rest_seconds: 120 }] }],
      ],
    ]);
    // The server has it all before the tab has gone.
    await tab.waitFor({ state: 'detached' });
    const reopened = await openTemplate(TEMPLATE);
    // Typed with a hyphen, shown with an en dash.
    expect(await field(entry(reopened, 'Bench press'), 'Set 3: Reps').inputValue()).toBe('8–12');
  });

  it('gives a cell its earlier target back when what was typed is refused', async () => {
    const { page } = trainer;
    const bench = entry(await openTemplate(TEMPLATE), 'Bench press');
    // The kept values are those the previous test stored. '9o' ends in a letter, and '11-14-17'
    // has one part too many for a range.
    for (const [name, typed, kept] of [
      ['Set 2: Weight', '9o', '82,5'],
      ['Set 3: Reps', '11-14-17', '8–12'],
    ] as const) {
      // Focusing has to select the cell's content. The message quotes exactly what was typed,
      // which it couldn't do if the keys had been added to the old value.
      await field(bench, name).focus();
      await page.keyboard.type(`${typed}\n`);
      await page.getByText(`“${typed}” was not saved`).waitFor();
      expect(await field(bench, name).inputValue()).toBe(kept);
    }
  });

  it('gives a cleared name back once, however often that is undone', async () => {
    const name = field(await openTemplate(TEMPLATE), 'Name of the day');
    await name.focus();
    // Tab leaves the emptied field and Shift+Tab returns to it, so both undos act on a name that
    // has already been given back. Neither may empty it again or insert it a second time.
    for (const key of ['Control+a', 'Delete', 'Tab', 'Shift+Tab', 'Control+z', 'Control+z'])
      await trainer.page.keyboard.press(key);
    expect(await name.inputValue()).toBe('Push');
  });

  it('selects a weight with the mouse without dragging it into the number, and takes a copied one', async () => {
    const { mouse } = trainer.page;
    const bench = entry(await openTemplate(TEMPLATE), 'Bench press');
    const weight = field(bench, 'Set 2: Weight');
    const { x = 0, y = 0, width = 0 } = (await weight.boundingBox()) ?? {};
    // The first time, the press also enters the field.
    for (const _ of ['enter', 'select']) {
      // Starts 20 pixels inside the right edge and ends 40 pixels outside it. The steps produce
      // the intermediate mouse moves of a real drag.
      await mouse.move(x + width - 20, y + 12);
      await mouse.down();
      await mouse.move(x + width + 40, y + 12, { steps: 8 });
      await mouse.up();
    }
    // On Linux a middle click pastes the current selection. The weight has just been selected, so
    // it could land inside itself, yet the value has to stay 82,5.
    await mouse.click(x + width - 20, y + 12, { button: 'middle' });
    expect(await weight.inputValue()).toBe('82,5');
    await weight.press('ControlOrMeta+a');
    // A browser inserts nothing by itself for a paste event made by script. The 85 can therefore
    // only come from the page's own handler, which has to drop the unit from '85 kg'.
    await weight.evaluate((cell) => {
      const clipboardData = new DataTransfer();
      clipboardData.setData('text', '85 kg');
      const event = { clipboardData, bubbles: true, cancelable: true };
      cell.dispatchEvent(new ClipboardEvent('paste', event));
    });
    expect(await weight.inputValue()).toBe('85');
  });

  it('reorders entries by keyboard, and schedules the day', async () => {
    const { keyboard } = trainer.page;
    const editor = await openTemplate(TEMPLATE);
    // The first handle belongs to 'Bench press', the first entry of the first day. Space picks it
    // up and, further down, drops it.
    await editor
      .getByRole('button', { name: /^Move:/ })
      .first()
      .focus();
    await keyboard.press('Space');
    const position = editor.locator('[aria-live]', { hasText: 'Position 1 of 2' });
    // Waits for attachment rather than visibility, since a live region for screen readers may be
    // hidden from view.
    await position.waitFor({ state: 'attached' });
    await expect
      .poll(async () => {
        // Pressed again on each attempt until the first entry lies below the second. If a box is
        // missing, its position becomes NaN, the comparison is false and the poll goes on.
        await keyboard.press('ArrowDown');
        const [first, second] = await Promise.all(
          ['Bench press', 'Barbell row'].map((name) => entry(editor, name).boundingBox()),
        );
        return Number(first?.y) > Number(second?.y);
      })
      .toBe(true);
    await keyboard.press('Space');
    await button(editor, 'Not scheduled').click();
    await dialog().getByRole('button', { name: 'Daily' }).first().click();
    await trainer.pictures('workout-schedule');
    await keyboard.press('Escape');
    const firstDay = () =>
      parseTemplateData(rows('workout_templates', 'name', TEMPLATE)[0]?.data)[0];
    await expect.poll(() => firstDay()?.rrule).toContain('DAILY');
    // Only 'Barbell row' has a rest-pause set, so finding one in the first entry shows that the
    // new order was stored and the prescription moved with its exercise.
    expect(firstDay()?.exercises[0]?.prescription.sets).toContainEqual(
      expect.objectContaining({ is_rest_pause: true }),
    );
  });
});

describe('dictation', () => {
  it('falls back to the text when the server has no speech, and applies a typed plan', async () => {
    const { page } = trainer;
    const editor = await openTemplate(TEMPLATE);
    // The machine has no microphone; a tone stands in for it.
    await page.evaluate(() => {
      // The oscillator gives the recorder a real audio stream without asking for a device. The
      // replacement lasts until the page is loaded again.
      navigator.mediaDevices.getUserMedia = async () => {
        const context = new AudioContext();
        const tone = context.createOscillator();
        const output = context.createMediaStreamDestination();
        tone.connect(output);
        tone.start();
        return output.stream;
      };
    });
    await button(editor, 'Dictate plan').click();
    await button(dialog(), 'Record').click();
    await button(dialog(), 'Stop').click();
    await button(dialog(), 'Send recording').click();
    await dialog().getByText('Speech is not available').waitFor();
    // The text area has to have the focus before `insertText`, which writes to whatever element is
    // focused.
    await dialog().locator('textarea:focus').waitFor();

    // `insertText` sends no key presses, so the line break arrives as text and not as Enter. The
    // plan names one new day and one that exists, and includes an exercise the template already
    // has.
    await page.keyboard.insertText(
      'Friday Legs: back squat 3x8-10 62,5 kg rest 2 min, press 3x10 (slowly), zercher carry 2x20 m\nPush: running 20 min, bench press 3x8',
    );
    await button(dialog(), 'Create draft').click();
    await dialog().getByText('1 entry needs an exercise').waitFor();
    await dialog().getByRole('combobox', { name: 'Exercise for “press”' }).click();
    await page.getByRole('option', { name: 'Leg press' }).click();
    await trainer.pictures('workout-dictation');
    // Choosing an exercise for “press” isn't enough: Apply stays disabled while the draft still
    // holds the entries removed below.
    expect(await button(dialog(), 'Apply').isDisabled()).toBe(true);
    await button(
      dialog().getByRole('listitem').filter({ hasText: 'zercher' }),
      'Remove entry',
    ).click();
    // 'Push' already has a bench press, which the draft points out. Removing the entry keeps the
    // exercise from being added again.
    const doubled = dialog().getByRole('listitem').filter({ hasText: 'Already in this workout' });
    await button(doubled, 'Remove entry').click();
    await button(dialog(), 'Apply').click();

    await entry(editor, 'Leg press').getByText('Dictated').waitFor();
    // 'rest 2 min' becomes 120 seconds, and it holds for the last of the three sets too.
    expect(await field(entry(editor, 'Back squat'), 'Set 3: Rest').inputValue()).toBe('120');
    // 'Legs' is added at the end without its weekday, while the dictated 'Push' goes into the
    // existing day instead of making a second one.
    expect(await editor.getByRole('tab').allTextContents()).toEqual(['Push', 'Workout 2', 'Legs']);
    await trainer.server.journal.ended('POST /api/v2/:ns/plan-dictation/:draftId/outcome');
  });
});

describe('a client’s plans', () => {
  it('marks a suggestion for another weight as outdated, and applies a valid one', async () => {
    const { page } = trainer;
    const panel = await trainer.openClientPanel('Aylin', 'workoutPlan');
    await panel.getByText('Client’s own').waitFor();
    await trainer.pictures('workout-plans');
    await button(panel, 'Drei Tage Kraft').click();
    const squat = entry(panel, 'Back squat');
    await squat.getByText('A video of this set is requested').waitFor();
    const weights = squat.getByRole('textbox', { name: /Weight$/ });
    const before = await weights.first().inputValue();
    // Enter moves to the next set, so one run fills every weight. With three sets the keys are
    // '20', Enter, '20', Enter, '20', Enter.
    const typeAll = async (text: string) => {
      await weights.first().focus();
      await page.keyboard.type(`${text}\n`.repeat(await weights.count()));
    };
    await squat.getByRole('button', { name: 'Progression rules' }).click();
    await squat.getByText('No change: the weakest set had 4 of 6 reps').waitFor();
    await squat.evaluate((element) => element.scrollIntoView({ block: 'center' }));
    await trainer.pictures('workout-plan-editor');

    // The suggestion was made for the stored weight. Any other weight has to make it outdated and
    // take away Accept, and typing the old weight brings it back.
    await typeAll('20');
    await squat.getByText('Outdated').waitFor();
    expect(await button(squat, 'Accept').count()).toBe(0);
    await typeAll(before);
    await button(squat, 'Accept').click();
    // Converts the comma for the sum and back for the comparison: '52,5' becomes 52.5, then 55,
    // and is expected as '55'.
    const raised = String(Number(before.replace(',', '.')) + 2.5).replace('.', ',');
    await expect.poll(() => weights.last().inputValue()).toBe(raised);

    // Closed before the pause of the autosave has passed.
    await button(squat, 'Client’s metrics of Back squat').click();
    await button(squat, 'RIR').click();
    await button(squat, 'Client’s metrics of Back squat').click();
    await field(squat, 'Set 1: RIR').waitFor();
    expect(
      await trainer.server.journal.ended('POST /api/v2/staff/exercise-metric-overrides'),
    ).toHaveLength(1);
    // This button opens and closes the plan, so the click closes it before the reload. The field
    // is then looked for in freshly loaded data, and the last click leaves the plan closed.
    await button(panel, 'Drei Tage Kraft').click();
    await page.reload();
    await button(panel, 'Drei Tage Kraft').click();
    await field(squat, 'Set 1: RIR').waitFor();
    await button(panel, 'Drei Tage Kraft').click();
  });

  it('says which exercise is damaged, and saves the edits of the others', async () => {
    const { database } = trainer.server;
    const damaged = rows('workout_exercises', 'user_id', trainer.idOf('Felix Seidel')).find(
      ({ kind }) => kind !== 'activity',
    );
    const day = database.get('workouts', String(damaged?.workout_id));
    // JSON that breaks off in the middle and can't be parsed. It is written before the editor
    // opens, so the editor meets the damage while loading.
    const prescription = '{"sets":[{"re';
    database.write('workout_exercises', { id: damaged?.id, prescription });
    const templateId = String(day?.workout_plan_id);
    // A plan opens in the same editor as a template. `mode` tells them apart, and `templateId`
    // then holds the id of the plan.
    const editor = await trainer.openTab({
      id: `workout-plan-${templateId}`,
      type: 'workout-template',
      params: { templateId, mode: 'plan' },
    });
    await editor.getByRole('article').getByText('damaged').waitFor();
    await field(editor, 'Set 1: Weight').first().fill('77');
    await trainer.page.keyboard.press('Enter');
    const stored = () =>
      rows('workout_exercises', 'workout_id', day?.id).map((row) => row.prescription);
    const edited = { sets: expect.arrayContaining([expect.objectContaining({ weight_kg: 77 })]) };
    // Both have to be there at once: the broken text exactly as it was, and the new weight in
    // another entry of the same day. Saving the day must not rewrite what couldn't be read.
    await expect.poll(stored).toEqual(expect.arrayContaining([prescription, edited]));
  });

  it('copies another client’s plan, and dictates into the copy', async () => {
    const { page } = trainer;
    const panel = await trainer.openClientPanel('Felix Seidel', 'workoutPlan');
    await button(panel, 'Assign plan').click();
    await panel.getByRole('tab', { name: 'Copy' }).click();
    await page.keyboard.type('Aylin');
    await page.getByRole('option', { name: /Aylin/ }).click();
    await panel.getByRole('radiogroup').getByText('Aufbau im Frühjahr').click();
    await button(panel, 'Copy plan').click();
    await button(panel, 'Aufbau im Frühjahr (Kopie)').click();
    await button(panel, 'Dictate plan').click();
    await dialog().getByRole('textbox').fill('Core: plank 3x45 s');
    await button(dialog(), 'Create draft').click();
    await button(dialog(), 'Apply').click();
    await entry(panel, 'Plank').getByText('Dictated').waitFor();

    // Goes from the copied plan to its workouts, then to their exercises and the owner of each.
    // The expected array fixes the number as well, so a lost or doubled entry fails just like one
    // that still belongs to the other client.
    const owners = () =>
      rows(
        'workouts',
        'workout_plan_id',
        rows('workout_plans', 'name', 'Aufbau im Frühjahr (Kopie)')[0]?.id,
      )
        .flatMap(({ id }) => rows('workout_exercises', 'workout_id', id))
        .map((row) => row.user_id);
    await expect.poll(owners).toEqual(Array(8).fill(trainer.idOf('Felix Seidel')));
  });

  it('names the client in the tab of a plan, also when it is opened again', async () => {
    // In the second round the tab exists already, and it has to be selected again under the same
    // name.
    for (let opened = 0; opened < 2; opened += 1) {
      const panel = await trainer.openClientPanel('Aylin', 'workoutPlan');
      await button(panel, 'Open in a tab').first().click();
      const tab = trainer.page.getByRole('tab', { name: /^Aylin Krämer · /, selected: true });
      await tab.waitFor();
    }
  });

  it('assigns, extends and publishes offline; the server then holds every row once, as the client’s', async () => {
    const panel = await trainer.openClientPanel('Aylin', 'workoutPlan');
    await trainer.server.goOffline();
    await button(panel, 'Assign plan').click();
    await panel.getByText('Kraft und Laufen').click();
    await trainer.pictures('workout-assign');
    await button(panel, 'Assign').click();
    const row = panel.getByRole('region', { name: 'Kraft und Laufen' });
    await button(row, 'Kraft und Laufen').click();
    await button(row, 'Add day').click();
    await addExercise(row, 'Deadlift');
    await button(row, 'Hide from client').click();
    // Hidden and published again while offline, so several changes to one plan wait in order. The
    // last one has to win on the server.
    await button(row, 'Publish').click();
    await button(row, 'Hide from client').waitFor();
    await trainer.server.goOnline();
    // Fires the browser's `online` event by hand, so that whatever listens for it in the page runs
    // now.
    await trainer.page.evaluate(() => window.dispatchEvent(new Event('online')));

    // The counts are plans, days, entries and progression rules, in this order. A change sent
    // twice would raise one of them, and a row stored under another owner would add a second id to
    // the set.
    const stored = () => {
      const plans = rows('workout_plans', 'name', 'Kraft und Laufen');
      const days = rows('workouts', 'workout_plan_id', plans[0]?.id);
      const entries = days.flatMap(({ id }) => rows('workout_exercises', 'workout_id', id));
      return {
        counts: [
          plans,
          days,
          entries,
          rows('progression_rules', 'workout_plan_id', plans[0]?.id),
        ].map(({ length }) => length),
        owners: [...new Set([...plans, ...days, ...entries].map((each) => each.user_id))],
        isPublished: Boolean(plans[0]?.published_at),
      };
    };
    await expect
      .poll(stored)
      .toEqual({ counts: [1, 4, 8, 2], owners: [trainer.idOf('Aylin')], isPublished: true });
  });
});
