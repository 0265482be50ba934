/*
 * Follows habits, phases and adopted programs from the template to the client, as the owner and
 * partly offline. Each step is made on the screen and then checked in the test server's database,
 * mostly by polling, since writes arrive later than clicks. All tests share one workstation and
 * its data: the plan renamed in the offline adoption is the one whose start is moved afterwards,
 * so those two must keep their order. Refusals are queued for the next matching write or request
 * just before it is made.
 */
import { randomUUID } from 'node:crypto';
import { addDays } from '@shared/days/civil-day';
import { parseSpecificDates } from '@shared/supplements/schedule';
import { todayLocalKey } from '@shared/text/format-date';
import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import {
  button,
  choose,
  combobox,
  dragIntoFolder,
  expectErrorToast,
  press,
} from './support/controls';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');

/**
 * Clicks only when the plan is folded, as a second click would fold it again.
 */
async function unfoldFirstPlan(panel: Locator) {
  const toggle = panel.locator('section[aria-label] button[aria-expanded]').first();
  if ((await toggle.getAttribute('aria-expanded')) === 'false') await toggle.click();
}
/**
 * Polls, because focus may return to a button only after the form has closed and the button is
 * drawn again.
 */
const hasFocus = (element: Locator) =>
  expect.poll(() => element.evaluate((node) => node === document.activeElement)).toBe(true);
type Table = Parameters<typeof owner.server.database.find>[0];
const named = (table: Table, name: string) =>
  owner.server.database.find(table, (row) => row.name === name);
/**
 * Takes the last row of that name and reads it anew at each try. Without any row the value is
 * undefined, which the matchers keep retrying until their time is up.
 */
const onServer = (table: Table, name: string) => expect.poll(() => named(table, name).at(-1));

it('makes a habit template, prescribes it and pauses it offline', async () => {
  const list = await owner.openTab({ type: 'habit-template-list' });
  await list.getByText('Zehn Minuten dehnen').waitFor();
  await owner.pictures('habit-templates');
  await button(list, 'New template').click();
  // The list's own type begins with the same words, so the prefix alone could match its tab too.
  // Being visible and holding a fieldset singles out the editor.
  const editor = owner.page.locator(
    '[aria-labelledby^="tab:habit-template-"]:visible:has(fieldset)',
  );
  await editor.getByLabel('Name').fill('Zehn Minuten dehnen');
  // Clicking another field takes the focus from the name, after which the warning about the
  // duplicate is expected.
  await editor.getByLabel('Cue').click();
  await editor.getByText('Another template has this name already.').waitFor();
  await editor.getByLabel('Name').fill('Faszienrolle');
  await choose(combobox(editor, 'Repeats'), 'On certain weekdays');
  // Counts from zero among the days that are pressed: of 1 to 5 the second is released, which
  // leaves 1, 3, 4 and 5.
  await editor.getByRole('button', { pressed: true }).nth(1).click();
  await button(owner.page, 'Add reminder time').click();
  await editor.getByLabel('Reminder time 1').fill('20:00');
  // The second time is left as the form proposes it, an hour after the first, hence 21:00 in the
  // stored row.
  await button(owner.page, 'Add reminder time').click();
  await onServer('company_habit_templates', 'Faszienrolle').toMatchObject({
    weekdays: '{1,3,4,5}',
    scheduled_times: '{20:00,21:00}',
  });
  await owner.pictures('habit-template');

  await owner.openTab({ type: 'habit-template-list' });
  await button(list, 'New folder').click();
  await owner.page.getByRole('dialog').getByLabel('Name').fill('Recovery');
  await button(owner.page, 'Create').click();
  await dragIntoFolder(button(list, 'Faszienrolle'), button(list, 'Recovery'));
  // Once dropped into the closed folder, the template must disappear from the list in view.
  await button(list, 'Faszienrolle').waitFor({ state: 'detached' });

  const panel = await owner.openClientPanel('Aylin', 'habits');
  await button(owner.page, 'Assign a habit').click();
  await button(panel.getByRole('listitem').filter({ hasText: 'Faszienrolle' }), 'Assign').waitFor();
  await owner.pictures('habit-prescription');
  const [template] = named('company_habit_templates', 'Faszienrolle');
  // A copy of the template under a new id that claims to be measurable but names no metric.
  // Assigning it must fail with a message instead of creating a habit.
  const unmeasured = { id: randomUUID(), name: 'Schritte zählen', measurable: true };
  owner.server.database.write('company_habit_templates', { ...template, ...unmeasured });
  const row = panel.getByRole('listitem').filter({ hasText: unmeasured.name });
  await expectErrorToast(owner.page, () => button(row, 'Assign').click(), 'Choose a metric');
  await button(panel.getByRole('listitem').filter({ hasText: 'Faszienrolle' }), 'Assign').click();
  await onServer('habits', 'Faszienrolle').toMatchObject({ scheduled_times: '{20:00,21:00}' });

  await owner.server.goOffline();
  const card = panel.getByRole('article', { name: 'Faszienrolle' });
  // Chosen while offline, so the card has to show the pause before the server knows of it.
  await choose(combobox(card, 'Pause'), 'For 7 days');
  await card.getByText(/Paused until/).waitFor();
  await owner.server.goOnline();
  // The start of the habit serves as today, cut to its first ten characters, the date.
  const today = String(named('habits', 'Faszienrolle')[0]?.start_date).slice(0, 10);
  // Both ends count: seven days from the 6th last until the 12th, which is six days later.
  await onServer('habits', 'Faszienrolle').toMatchObject({
    paused_from: today,
    paused_until: addDays(today, 6),
  });

  await button(card, 'Edit habit').click();
  await card.getByLabel('Cue').fill('Nach dem Duschen');
  await owner.pictures('habit-editor');
  await button(card, 'Save').click();
  await onServer('habits', 'Faszienrolle').toMatchObject({ cue_text: 'Nach dem Duschen' });
  // Saving closes the form, and the keyboard has to land on the button that opened it.
  await hasFocus(button(card, 'Edit habit'));
});

it('applies a phase template, and rolls back a binding that the server refuses', async () => {
  const list = await owner.openTab({ type: 'phase-template-list' });
  await button(list, 'Maximalkraft').click();
  await owner.page.getByLabel('Outcome', { exact: true }).first().waitFor();
  await owner.pictures('phase-template');
  // Clients can have phases of the same name, so the owner's id picks out the template.
  const [template] = named('phases', 'Maximalkraft').filter(
    ({ user_id }) => user_id === owner.server.account('owner').userId,
  );
  // The last day counts, so 27 days after the start makes 28 days, the four weeks that the
  // client's card shows below.
  const end_date = addDays(String(template?.start_date), 27);
  owner.server.database.write('phases', { id: String(template?.id), end_date });
  const end = owner.page.getByLabel('End', { exact: true }).first();
  // The editor is already open and has to take up the date that was written on the server behind
  // its back.
  await expect.poll(() => end.inputValue()).toBe(end_date);

  const panel = await owner.openClientPanel('Aylin', 'phases');
  await button(owner.page, 'New phase').click();
  await panel.getByText('From a template').click();
  await button(
    panel.getByRole('listitem').filter({ hasText: 'Maximalkraft' }),
    'Start phase',
  ).click();
  const card = panel.getByRole('article', { name: 'Maximalkraft' });
  await card.getByText('+10,00').waitFor();
  await card.getByText('Week 1 of 4').waitFor();
  await panel.getByRole('region', { name: 'New phase' }).waitFor({ state: 'detached' });
  await button(card, 'Edit phase').click();
  await panel.getByLabel('Notes').fill('Schwer und kurz');
  await button(panel, 'Save').click();
  await card.getByText('Schwer und kurz').waitFor();
  await hasFocus(button(card, 'Edit phase'));
  await owner.pictures('client-phases');

  const plans = await owner.openClientPanel('Aylin', 'workoutPlan');
  const phase = plans.getByRole('combobox', { name: 'Phase' }).first();
  await unfoldFirstPlan(plans);
  await phase.click();
  await owner.page.getByRole('option', { name: /Formaufbau/ }).click();
  // No plan has this phase yet, so the refusal below can only meet the second write.
  const bound = named('phases', 'Formaufbau').find(
    ({ user_id }) => user_id === owner.idOf('Aylin'),
  );
  const plansOfPhase = () =>
    owner.server.database.find('workout_plans', (row) => row.phase_id === bound?.id);
  // The first binding must have reached the server before the refusal is queued, or it would be
  // the one refused.
  await expect.poll(plansOfPhase).not.toEqual([]);
  owner.server.mutations.next('workout_plans', { code: 'permission_denied', message: 'No' });
  await phase.click();
  await expectErrorToast(owner.page, () =>
    owner.page.getByRole('option', { name: /Maximalkraft/ }).click(),
  );
  // The choice shown has to fall back to the last phase that the server accepted.
  await expect.poll(() => phase.innerText()).toContain('Formaufbau');
});

// The constant assertion keeps the table names as literals, which the typed database lookup needs.
it.each([
  ['nutritionPlan', 'nutrition_plans'],
  ['supplementPlan', 'supplement_plans'],
] as const)('binds a plan of the panel %s to a phase', async (panelId, table) => {
  const { database } = owner.server;
  const user_id = owner.idOf('Aylin');
  const [next] = named('phases', 'Formaufbau').filter((row) => row.user_id === user_id);
  const panel = await owner.openClientPanel('Aylin', panelId);
  const phase = panel.getByRole('combobox', { name: 'Phase' }).first();
  await unfoldFirstPlan(panel);
  await phase.click();
  await owner.page.getByRole('option', { name: /Formaufbau/ }).click();
  // Exactly one: choosing a phase for the first plan must not bind the client's other plans of
  // this kind.
  await expect.poll(() => database.find(table, (row) => row.phase_id === next?.id)).toHaveLength(1);
  await owner.pictures(`phase-of-${panelId}`);
});

it('rolls an ended phase over, and changes nothing while the server refuses', async () => {
  const [habit] = named('habits', 'Atemübung');
  const client = owner.server.database.get('profiles', habit?.user_id);
  // Moves one nutrition plan and one supplement plan into the phase of the habit, and returns for
  // each a function that reads its current phase. With the workout plan Mobilität these are the
  // three plans that the panel counts.
  const carried = (['nutrition_plans', 'supplement_plans'] as const).map((table) => {
    const { database } = owner.server;
    const [plan] = database.find(table, (row) => row.user_id === client?.id && !!row.phase_id);
    database.write(table, { id: plan?.id, phase_id: habit?.phase_id });
    return () => database.get(table, plan?.id)?.phase_id;
  });
  const panel = await owner.openClientPanel(String(client?.full_name), 'habits');
  await panel.getByText('3 plans still belong').waitFor();
  await button(panel, 'Review').waitFor();
  await owner.pictures('client-habits');
  await button(panel, 'Review').click();
  // Both switches are turned off, so this habit and this workout plan stay behind. The two plans
  // prepared above are left on and have to move along.
  await owner.page.getByRole('switch', { name: 'Mobilität für die Hüfte' }).click();
  await owner.page.getByRole('switch', { name: 'Workout · Mobilität' }).click();
  await owner.pictures('phase-rollover');

  owner.server.faults.next('POST /api/v2/staff/clients/:clientId/phases/:phaseId/rollover-habits', {
    answer: { status: 409, body: {} },
  });
  const toasts = owner.page.locator('[data-sonner-toast][data-type="error"]');
  // Waits until older error messages have gone, so that the next one can only come from the
  // refusal.
  await expect.poll(() => toasts.count()).toBe(0);
  await expectErrorToast(owner.page, () => button(owner.page, 'Move to the next phase').click());
  // The refusal must leave even the plan that was to be released in its old phase.
  expect(named('workout_plans', 'Mobilität')[0]?.phase_id).toBe(habit?.phase_id);

  await button(owner.page, 'Move to the next phase').click();
  await button(panel, 'Review').waitFor({ state: 'detached' });
  await button(panel, 'Archived (2)').waitFor();
  // Left out of the move, the plan belongs to no phase, neither the old nor the next.
  await onServer('workout_plans', 'Mobilität').toMatchObject({ phase_id: null });
  const nextPhase = named('habits', 'Atemübung')[0]?.phase_id;
  expect(nextPhase).not.toBe(habit?.phase_id);
  // Habit and plans must end up in the same new phase; the habit's is taken as the measure.
  for (const phaseOfPlan of carried) await expect.poll(phaseOfPlan).toBe(nextPhase);
});

it('adopts a program offline and keeps a plan renamed meanwhile', async () => {
  const panel = await owner.openClientPanel('Aylin', 'phases');
  await owner.server.goOffline();
  await button(panel, 'Choose').first().click();
  await button(owner.page, 'Adopt programme').click();
  // The adopted program is usable before it is sent, and its plan is edited in that state.
  const program = panel.getByRole('article').filter({ hasText: 'Waiting to be sent' });
  await press(program, 'Grundlage · Edit');
  await button(panel, 'Edit: Details').click();
  await panel.getByRole('textbox').first().fill('Mein Einstieg');
  // Leaving the field is what hands over the name, while the server is still offline.
  await panel.getByRole('textbox').first().blur();
  await button(panel, 'Mein Einstieg · Edit').waitFor();
  await owner.pictures('client-program');
  await owner.server.goOnline();
  await panel.getByText('Confirmed').waitFor();
  // The server creates the plans on adoption, so this shows that the new name was not overwritten
  // when it confirmed them.
  await onServer('workout_plans', 'Mein Einstieg').toBeDefined();
  await button(panel, 'Mein Einstieg · Edit').waitFor();
});

// Needs the adoption from the test before, both for the notice and for the plan named Mein
// Einstieg.
it('says that a program comes a second time, and takes its fixed dates along to a later start', async () => {
  const panel = await owner.openClientPanel('Aylin', 'phases');
  await button(panel, 'Choose').first().click();
  await panel.getByText(/^Assigned before, from \d/).waitFor();
  const plans = await owner.openClientPanel('Aylin', 'workoutPlan');
  const plan = plans.getByRole('region', { name: 'Mein Einstieg' });
  await press(plan, /^Start: /);
  const [row] = named('workout_plans', 'Mein Einstieg');
  // The earliest fixed date over all workouts of the plan. Sorting as text puts such dates in
  // order of time, and without any date the result is empty.
  const firstDay = () =>
    owner.server.database
      .find('workouts', ({ workout_plan_id }) => workout_plan_id === row?.id)
      .flatMap(({ specific_dates }) => [...parseSpecificDates(specific_dates)])
      .sort()[0] ?? '';
  // Worked out before the start is changed. The plan began today, so a start three days from now
  // must move a first date of 2031-01-06 to 2031-01-09.
  const later = addDays(firstDay(), 3);
  await plan.getByLabel('Start', { exact: true }).fill(addDays(todayLocalKey(), 3));
  await expect.poll(firstDay).toBe(later);
});

it('keeps what is typed into a template that a colleague deletes meanwhile', async () => {
  const { database } = owner.server;
  const { userId } = owner.server.account('owner');
  const [habit] = database.find('company_habit_templates', ({ deleted_at }) => !deleted_at);
  const [phase] = database.find(
    'phases',
    (row) => row.is_template === true && row.user_id === userId && !row.deleted_at,
  );
  // One template of each kind, with the field to type into. The phase must be a live template of
  // the owner, as the table also holds the phases of clients.
  for (const [type, table, id, label] of [
    ['habit-template', 'company_habit_templates', habit?.id, 'Description'],
    ['phase-template', 'phases', phase?.id, 'Notes'],
  ] as const) {
    const editor = await owner.openTab({ type, params: { templateId: String(id) } });
    await editor.getByLabel(label, { exact: true }).fill('Half a thought');
    // The row goes while the text is still in a field that nobody has left, so the editor must
    // turn to its notice without emptying the field.
    database.delete(table, String(id));
    await editor
      .getByText(/^This was deleted, or .* You are looking at its last version\.$/)
      .waitFor();
    expect(await editor.getByLabel(label, { exact: true }).inputValue()).toBe('Half a thought');
  }
});
