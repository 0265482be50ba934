/*
 * Checks that the loads the studio shows for a programme are the same ones in the server's workout
 * entries and in the workstation's own copy. One eight-week programme is given to three clients
 * through the server interface, then changed for each of them in the studio and published.
 * `expectSameLoads` compares the three places week by week after each publication. The clients are
 * handled in sequence because the clock moves forward before the third, and the last check depends
 * on that later day.
 */
import { randomUUID } from 'node:crypto';
import { asRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { studioInstanceSchema } from '@shared/programs/studio-protocol';
import { todayLocalKey } from '@shared/text/format-date';
import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import { formatCalendarDate } from '@/lib/format';
import { whereEquals } from '@/lib/query/filters';
import { strengthSource } from '../demo/programs/sample-programs';
import { TestClient } from '../demo/testing/client';
import { button, choose, combobox } from './support/controls';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');

/** The strength cycle of the demo company, two weeks longer. */
const strength = strengthSource(randomUUID());
/**
 * `WEEKS` relies on this repeat: the programme has to come to eight weeks.
 */
const program = {
  ...strength,
  name: 'Acht Wochen Kraft',
  blocks: strength.blocks.map((block) => ({ ...block, repeat: 8 })),
};
/**
 * The keys are taken by position, so the squat's reference must come first in the sample and the
 * bench's second.
 */
const [squat = '', bench = ''] = program.references.map(({ key }) => key);
const WEEKS = [1, 2, 3, 4, 5, 6, 7, 8];

/** Writes to the studio at another computer. */
async function elsewhere(method: 'POST' | 'PUT', path: string, input: object) {
  const device = await TestClient.signIn(owner.server, owner.server.account('trainer'));
  const body = { operation_id: randomUUID(), ...input };
  return (await device.send(method, `/api/v2/staff/${path}`, body)).body;
}

/**
 * The server files programmes under the active contract, not under the client, so the path needs
 * this lookup.
 */
function programsOf(name: string): string {
  const [contract] = owner.server.database.find(
    'client_contracts',
    ({ client_id, status }) => client_id === owner.idOf(name) && status === 'active',
  );
  return `clients/${contract?.id}/program-instances`;
}

/** Gives the program to a client, who then has it on their phone. */
async function give(name: string, best: number, start_date = todayLocalKey()) {
  const path = programsOf(name);
  const reference_values = { [squat]: best, [bench]: best / 2 };
  const input = { template_id: program.id, start_date, reference_values };
  const { instance } = await elsewhere('POST', path, input);
  const { id } = studioInstanceSchema.parse(instance);
  // Creating the instance yields revision 1 and publishing moves it on, so a later write to it has
  // to expect revision 2.
  await elsewhere('POST', `${path}/${id}/publish`, { instance_id: id, expected_revision: 1 });
  return id;
}

async function openProgram(name: string): Promise<Locator> {
  await owner.openClientPanel(name, 'phases');
  await button(owner.page, 'Open programme studio').click();
  // Studio tabs opened for earlier clients can remain in the page while hidden. `:visible` limits
  // the locator to the tab in front, so it should be used only while that tab is showing.
  const studio = owner.page.locator('[aria-labelledby^="tab:program-studio:"]:visible');
  await choose(combobox(studio, 'Assigned programmes'), /^Acht Wochen/);
  return studio;
}

async function publish(studio: Locator): Promise<void> {
  await button(studio, 'Publish to the calendar').click();
  await button(owner.page.getByRole('alertdialog'), 'Publish').click();
  // The notice disappears once the publication is done, and comparing loads before that could read
  // the old plan.
  await studio.getByText('Changes not published').waitFor({ state: 'detached' });
}

/** The weights of a program's week among planned entries. */
const loadsIn = (entries: readonly object[], programId: string, week: number) =>
  entries
    .flatMap((entry) => {
      // `week_index` counts from zero, so week 3 is index 2. Only the first set's weight is taken
      // for each entry, and entries of other programmes or weeks drop out as empty lists. The sort
      // below compares as text, putting 100 before 60, which does no harm because the studio's
      // numbers are sorted the same way.
      const { program_context, sets } = asRecord(asRecord(entry).prescription);
      const { program_id, week_index } = asRecord(program_context);
      const isMeant = program_id === programId && week_index === week - 1;
      return isMeant ? Number(asRecord(jsonList(sets)[0]).weight_kg) : [];
    })
    .sort();

/** The studio, the mirror from which plans and calendar are drawn, and the server that the phone asks. */
async function expectSameLoads(
  studio: Locator,
  name: string,
  programId: string,
  weeks: readonly number[],
): Promise<void> {
  const ofClient = { filters: [whereEquals('user_id', owner.idOf(name))], limit: 1000 };
  for (const week of weeks) {
    await button(studio, `Week ${week}`).click();
    const text = (await studio.getByRole('article').allInnerTexts()).join('\n');
    // Weights are shown with a decimal comma: "62,5 kg" is captured as "62,5" and becomes 62.5.
    const shown = [...text.matchAll(/([\d,]+) kg/g)]
      .map(([, kg = '']) => Number(kg.replace(',', '.')))
      .sort();
    // This reads the entries of every client, and the programme's id narrows them down in
    // `loadsIn`.
    const onPhone = owner.server.database.find('workout_exercises');
    expect(loadsIn(onPhone, programId, week), `${name}, week ${week}`).toEqual(shown);
    const inCalendar = async () => {
      const read = await owner.page.evaluate(
        (query) => window.api?.entity('workoutExercises').getPageAdvanced(query),
        ofClient,
      );
      // A failed read counts as no loads, so the polling below simply tries again.
      return loadsIn(read?.success ? (read.data?.items ?? []) : [], programId, week);
    };
    // The workstation's copy may lag behind the server, so it is polled, whereas the server is
    // compared at once.
    await expect.poll(inCalendar, { message: `${name}, week ${week}` }).toEqual(shown);
  }
}

it('gives three clients the loads that the studio shows, week by week', async () => {
  const { page } = owner;
  const dialog = page.getByRole('dialog');
  const path = `program-templates/${program.id}`;
  // Revision 0 stands for a programme that the server does not have yet. Saving it makes revision
  // 1, which the publication then expects.
  await elsewhere('PUT', path, { expected_revision: 0, source: program });
  await elsewhere('POST', `${path}/publish`, { template_id: program.id, expected_revision: 1 });
  // Felix starts two days after the others, so his weeks begin on other dates.
  const [exchanged, tested, paused] = [
    await give('Aylin', 60),
    await give('Felix', 120, addDays(todayLocalKey(), 2)),
    await give('Frieda', 90),
  ];

  // One trains another exercise instead, in all weeks.
  let studio = await openProgram('Aylin');
  await button(studio, /^Kniebeuge/).click();
  await dialog.getByText('Whole programme').click();
  await button(dialog, 'Change exercise').click();
  await dialog.getByLabel('Search the catalogue').fill('Front squat');
  await choose(combobox(dialog, 'Catalogue entry'), 'Front squat');
  await button(dialog, 'Choose').click();
  await choose(combobox(dialog, 'Add target'), 'Weight');
  // Choosing the target puts the cursor in its field, so the number is typed without looking the
  // field up.
  await page.keyboard.type('40');
  await button(dialog, 'Apply').click();
  // The exchange leaves an issue open, and its button leads to the test, which has to name the new
  // exercise before the programme is published.
  await button(studio, /issue/).click();
  await choose(combobox(studio, 'Test'), /^Front squat/);
  await owner.pictures('studio-exchanged-test');
  await studio.getByRole('tab', { name: 'Weeks' }).click();
  await publish(studio);
  await expectSameLoads(studio, 'Aylin', exchanged, WEEKS);

  // A colleague accepts the test of another, whose program is being renamed.
  studio = await openProgram('Felix');
  await studio.getByLabel('Programme name').fill('Kraft für Felix');
  // This write keeps the old name and raises the squat from 120 to 125, while the new name in the
  // studio is still unpublished.
  await elsewhere('PUT', `${programsOf('Felix')}/${tested}`, {
    ...{ instance_id: tested, expected_revision: 2, source: program },
    reference_values: { [squat]: 125, [bench]: 60 },
  });
  owner.app.tellWindows('sync:program-studio:changed', undefined);
  // Waiting for 125 first proves that the colleague's values have arrived. Only then does the name
  // check show that the local rename outlived them.
  await expect.poll(() => studio.getByLabel('1RM Kniebeuge (kg)').inputValue()).toBe('125');
  expect(await studio.getByLabel('Programme name').inputValue()).toBe('Kraft für Felix');
  await publish(studio);
  await expectSameLoads(studio, 'Felix', tested, WEEKS);

  // The third pauses for two weeks, from the middle of the third on.
  await owner.clock.sleep(15 * DAY_MS);
  studio = await openProgram('Frieda');
  // Fifteen days after the start is the second day of week 3, since the first two weeks take
  // fourteen days.
  await studio.getByRole('heading', { name: 'Week 3' }).waitFor();
  // The eight weeks are split into two and six, with a new two-week block moved between them: 2 +
  // 2 + 6 makes ten weeks. Removing the session of week 3 empties the new block, so it becomes the
  // pause.
  await choose(combobox(studio, 'Rounds'), '2 ×');
  await button(studio, 'Duplicate block').click();
  await choose(combobox(studio, 'Rounds').last(), '6 ×');
  await button(studio, 'Add block').click();
  await choose(combobox(studio, 'Rounds').last(), '2 ×');
  await button(studio, 'Move block earlier').last().click();
  await button(studio, 'Week 3').click();
  await button(studio, 'Remove session').click();
  await publish(studio);
  await studio.getByText('the calendar keeps what was planned').waitFor();
  await owner.pictures('studio-pause');
  // Week 3 has already begun and the calendar keeps what was planned there, so the comparison
  // starts at week 4.
  await expectSameLoads(studio, 'Frieda', paused, [4, 5, 6, 7, 8, 9, 10]);

  // Whoever looks into a plan now means its next workout.
  const plans = await owner.openClientPanel('Aylin', 'workoutPlan');
  await button(plans, /^Aufbau/)
    .first()
    .click();
  const next = formatCalendarDate(addDays(todayLocalKey(), 2));
  // Nobody clicks this tab: it must already be selected when the plan opens.
  await plans.getByRole('tab', { name: `Oberkörper · ${next}`, selected: true }).waitFor();
});
