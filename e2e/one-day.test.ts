/*
 * Follows one client through a whole day: a stranger answers the public questionnaire, the trainer
 * takes him on, assigns plans, writes to him and tracks a session offline, and afterwards the
 * trainer's and the owner's screens must show it. The single test calls the steps in order, and
 * they build on rows that earlier ones left on the server. `staff` is the one workstation they
 * share; `onServer` reads the server's state, while `shownTab` and `dialog` lead to what is on the
 * screen.
 */
import { asRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import type { TableName } from '@shared/sdk/schema/tables';
import { todayLocalKey } from '@shared/text/format-date';
import { expect, it } from 'vitest';
import { dataOf } from './support/bridge-calls';
import { press } from './support/controls';
import { savedReport } from './support/saved-report';
import { signedInAs } from './support/workstation';

const staff = signedInAs('trainer');

const CLIENT = 'Jost Wendt';
const SLOW = { timeout: 90_000 };
const PLANS = [
  ['workoutPlan', 'Drei Tage Kraft'],
  ['nutritionPlan', 'Ausgewogen abnehmen'],
  ['supplementPlan', 'Grundversorgung'],
] as const;

const shownTab = () => staff.page.locator('[role="tabpanel"][aria-labelledby^="tab:"]:visible');
const dialog = () => staff.page.getByRole('dialog');
const onServer = (table: TableName) =>
  staff.server.database.find(table, ({ user_id }) => user_id === staff.idOf(CLIENT));

/**
 * Sends the answers with `fetch` from the test process, outside the signed-in application, as a
 * visitor would. Only the id in the address comes from the trainer's list of links.
 */
async function strangerAnswers(): Promise<void> {
  const links = await dataOf(staff.page, 'intakeListLinks');
  const link = links.find(({ label }) => label === 'Plakat im Studio');
  const response = await fetch(`${staff.server.url}/api/v2/public/intake/${link?.id}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({
      first_name: 'Jost',
      last_name: 'Wendt',
      email: 'jost@post.example',
      answers: { goal: 'Run a marathon', injury: false, fitness: 3, height: 183, weight: 81 },
    }),
  });
  expect(response.status).toBe(201);
}

async function trainerAdopts(): Promise<void> {
  const inbox = await staff.openTab({ type: 'intake-inbox' });
  await press(inbox, /^Jost Wendt/);
  await press(inbox, 'Adopt');
  await press(dialog(), 'Take on client');
  await press(dialog(), 'Open client');
  await shownTab().getByRole('heading', { name: CLIENT }).waitFor();
}

async function trainerAssignsPlans(): Promise<void> {
  for (const [panelId, name] of PLANS) {
    const panel = await staff.openClientPanel(CLIENT, panelId);
    await press(panel, 'Assign plan');
    await panel.getByRole('radiogroup').getByText(name).click();
    await press(panel, 'Assign');
    await panel.getByRole('region', { name }).waitFor();
  }
  const tables = ['workouts', 'nutrition_plans', 'supplement_plan_items'] as const;
  // The screen may show a plan before it is stored, hence the poll. The three plans become three
  // workouts, one nutrition plan and three supplements.
  await expect.poll(() => tables.map((table) => onServer(table).length)).toEqual([3, 1, 3]);
}

async function trainerWrites(): Promise<void> {
  await press(await staff.openClient(CLIENT), 'Write message');
  const field = shownTab().getByRole('textbox', { name: 'Write a message' });
  await field.fill('Your plans are ready.');
  await field.press('Enter');
  await expect
    .poll(() =>
      staff.server.database.find(
        'chat_messages',
        ({ content }) => content === 'Your plans are ready.',
      ),
    )
    .toHaveLength(1);
}

/** Sessions begin in the client's app; the workstation joins them. */
function clientStartsSession(): void {
  // The ids come from the assigned workout plan, so this step needs `trainerAssignsPlans` before
  // it; the session then belongs to the same company, client and contract.
  const { company_id, user_id, client_contract_id } = asRecord(onServer('workout_plans')[0]);
  staff.server.database.write('workout_sessions', {
    company_id,
    user_id,
    client_contract_id,
    workout_id: onServer('workouts').find(({ name }) => name === 'Unterkörper')?.id,
    status: 'in_progress',
    scheduled_date: todayLocalKey(),
    started_at: new Date().toISOString(),
  });
}

async function trainerTracksOffline(): Promise<void> {
  const sessions = await staff.openClientPanel(CLIENT, 'workoutSessions');
  const running = sessions.getByRole('button', { name: /In progress/ });
  await running.waitFor();
  await staff.server.goOffline();
  await running.click();
  await press(shownTab(), 'Add exercise');
  await dialog()
    .getByRole('searchbox')
    .or(dialog().getByRole('textbox'))
    .first()
    .fill('Back squat');
  await dialog()
    .getByRole('button', { name: /^Back squat/ })
    .first()
    .dblclick();
  const set = shownTab().getByRole('listitem', { name: 'Set 1' });
  await set.getByLabel('Weight').fill('85');
  await set.getByLabel('Reps').fill('9');
  await press(set, 'Log set');
  await set.getByText('Completed').waitFor();
  await press(shownTab(), 'End session');
  await press(staff.page.getByRole('alertdialog').or(dialog()), 'End session');
  await shownTab().locator('header').getByText('Completed').waitFor();
  // The screen says completed while the server still has the session running. Without this check
  // the test couldn't tell tracking offline from tracking online.
  expect(onServer('workout_sessions')).toMatchObject([{ status: 'in_progress' }]);

  await staff.server.goOnline();
  // An empty queue means that the changes have been handed over, so the rows can be read without
  // another poll. The 765 kg are 85 kg times 9 repetitions.
  await expect
    .poll(async () => (await dataOf(staff.page, 'getMutationQueueCount')).total, SLOW)
    .toBe(0);
  expect(onServer('workout_sessions')).toMatchObject([
    { status: 'completed', total_volume_kg: 765 },
  ]);
}

async function trainerSeesItEverywhere(): Promise<void> {
  await staff.openClientPanel(CLIENT, 'status');
  const feed = shownTab().getByRole('region', { name: 'Activity feed' });
  await feed.getByRole('button', { name: /^Unterkörper.* 765 kg/ }).waitFor();
  await feed.getByRole('button', { name: /Startfragebogen/ }).waitFor();
  const plans = shownTab().getByRole('region', { name: 'Plans', exact: true });
  for (const [, name] of PLANS) await plans.getByRole('button', { name }).waitFor();
  await staff.pictures('one-day');

  const calendar = await staff.openClientPanel(CLIENT, 'calendar');
  const day = calendar.locator(`[data-day="${onServer('workout_sessions')[0]?.scheduled_date}"]`);
  // The dot in `1.900` matches whichever character separates the thousands. One of three sets is
  // counted because a single set was logged.
  for (const chip of [/Unterkörper 1\/3 sets/, /^1.900 kcal/, /3 doses/])
    await day.getByRole('button', { name: chip }).waitFor();

  const analytics = await staff.openClientPanel(CLIENT, 'analytics');
  await analytics.getByText('Back squat: 85 kg × 9').waitFor();
  await analytics
    .getByRole('region', { name: 'Communication' })
    .filter({ hasText: /2\s*Direct messages/ })
    .waitFor();
  const report = await savedReport(staff, analytics);
  // Height and weight were given in the questionnaire, volume and best set come from the offline
  // session, and the counts from the assigned plans: the report has to bring the steps together.
  for (const line of [
    CLIENT,
    'Total volume: 765 kg',
    'Back squat 85 kg 9',
    'Active plans: 1',
    'Supplements in active plans: 3',
    'Height 183 cm',
    'Body weight 81 kg',
  ])
    expect(report).toContain(line);

  const records = await staff.openTab({ type: 'analytics-prs' });
  await records.getByRole('button', { name: /^Jost Wendt Back squat 85 kg × 9/ }).waitFor();
}

async function ownerSeesIt(): Promise<void> {
  const { database } = staff.server;
  // Selects by age in days, both ends included. A negative age is a start in the future, so -1 to
  // 30 also takes in sessions up to a day ahead.
  const completedWithin = (from: number, to: number) =>
    database.find('workout_sessions', ({ status, started_at }) => {
      const daysAgo = (Date.now() - Date.parse(String(started_at))) / DAY_MS;
      return status === 'completed' && from <= daysAgo && daysAgo <= to;
    });
  // These could drop out of the last 30 days while the test runs.
  for (const { id } of completedWithin(29, 31)) database.delete('workout_sessions', String(id));

  // `void` drops the promise, so that `evaluate` doesn't wait for an answer from a page that
  // signing out may take away.
  await staff.page.evaluate('void desktopApi.logout()');
  await staff.signIn(staff.app, 'owner');
  const dashboard = await staff.openTab({ type: 'dashboard' });
  // Gives NaN as long as the label isn't on the screen; NaN equals no count, so the poll goes on.
  const figureOf = async (label: RegExp) => Number(label.exec(await dashboard.innerText())?.[1]);
  const active = database.find('client_contracts', ({ status }) => status === 'active');
  // A client with two active contracts counts once.
  const clients = new Set(active.map(({ client_id }) => client_id));
  expect(clients).toContain(staff.idOf(CLIENT));
  await expect.poll(() => figureOf(/Active clients\s+(\d+)/), SLOW).toBe(clients.size);
  const recorded = database.find(
    'external_workouts',
    (run) => Boolean(run.matched_entry_id) && !run.matched_session_id,
  );
  // A recorded workout that was matched to a session is left out above, so that the two don't
  // count as two.
  const recent = [...completedWithin(-1, 30), ...recorded];
  await expect.poll(() => figureOf(/(\d+)\s+Sessions/), SLOW).toBe(recent.length);
}

// The limit is six minutes, because several waits inside may take up to 90 seconds each.
it('takes a stranger from a public link to a tracked session that every screen shows', async () => {
  await strangerAnswers();
  await trainerAdopts();
  await trainerAssignsPlans();
  await trainerWrites();
  clientStartsSession();
  await trainerTracksOffline();
  await trainerSeesItEverywhere();
  await ownerSeesIt();
}, 360_000);
