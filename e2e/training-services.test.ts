/*
 * Drives the trainer's window through bridge calls and checks the outcome on both sides: in the
 * bridge's answers and in the rows of the test server's database. The tests share one signed-in
 * trainer and one server, so those that write dated rows keep to a year of their own (2031, 2032,
 * 2033) and find them again by it. What is called offline waits in a queue, and only an empty
 * queue means that the server's rows can be counted.
 */
import { randomUUID } from 'node:crypto';
import type { UnknownRecord } from '@shared/core/guards';
import { EMPTY_EXERCISE_FILTER } from '@shared/exercises/filter';
import type { TableName } from '@shared/sdk/schema/tables';
import { expect, it } from 'vitest';
import { ask, dataOf } from './support/bridge-calls';
import { restart } from './support/restart';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

async function search(text: string) {
  const response = await ask(trainer.page, 'exerciseCatalogPage', {
    actorId: trainer.server.account('trainer').userId,
    companyId: trainer.server.companyId,
    language: 'de',
    filter: { ...EMPTY_EXERCISE_FILTER, search: text },
    offset: 0,
    limit: 50,
  });
  // A refusal comes back as a value, so it is turned into an error here, with the whole response
  // as its text to show the reason.
  if (!response.success || !response.data) throw new Error(JSON.stringify(response));
  return response.data;
}

const contractId = () => {
  const clientId = trainer.idOf('Aylin');
  return String(
    trainer.server.database.find('client_contracts', (row) => row.client_id === clientId)[0]?.id,
  );
};

it('finds exercises by alias and equipment, and hints at a misspelt one', async () => {
  expect((await search('kreuzheben')).items[0]).toMatchObject({ name: 'Deadlift' });
  const { items } = await search('kabelzug');
  expect(items.length).toBeGreaterThan(3);
  for (const item of items) expect(item.equipmentClasses).toContain('CABLE');
  // The extra t matches nothing, so the total is 0. The right spelling comes back as a hint only,
  // not as a result.
  expect(await search('kreutzheben')).toMatchObject({
    total: 0,
    hints: [{ name: 'Kreuzheben' }],
  });
});

it('sends a vacation and a program made offline by itself, once the server is back', async () => {
  const { server } = trainer;
  const clientContractId = contractId();
  await server.goOffline();
  // Both ends count: 7 to 13 July is seven days, which with one feature makes the 7 entries
  // created here and the 7 rows found at the end.
  const week = { startDate: '2031-07-07', endDate: '2031-07-13', clientContractId };
  expect(await ask(trainer.page, 'bulkSkipDays', { features: ['workout'], ...week })).toMatchObject(
    {
      created: 7,
      queued: true,
    },
  );
  const adopted = await ask(trainer.page, 'adoptProgram', clientContractId, {
    operation_id: randomUUID(),
    template_id: 'strength-foundation',
    content_version: 1,
    locale: 'de',
    adopted_at: new Date().toISOString(),
    start_date: '2031-07-14',
  });
  // Pending, since the server is offline: the adoption has been noted but not carried out there.
  expect(adopted).toMatchObject({ data: { status: 'pending' } });

  // Cuts the connection after the server has handled the adoption, so the window gets no answer
  // and has to send it again. The exact count of 3 phases below shows that the repeat adds
  // nothing. The fault has to be set before the server is back, because the queue is sent without
  // being asked.
  server.faults.next('POST /api/v2/staff/clients/:contractId/programs', { after: 'cut' });
  await server.goOnline();
  await expect
    .poll(() => ask(trainer.page, 'getMutationQueueCount'))
    .toMatchObject({ data: { total: 0 } });
  const in2031 = (column: string) => (row: Readonly<Record<string, unknown>>) =>
    String(row[column]).startsWith('2031');
  expect(server.database.find('day_overrides', in2031('override_date'))).toHaveLength(7);
  expect(server.database.find('phases', in2031('start_date'))).toHaveLength(3);
});

/** A published workout with one entry, and a running session of it. */
async function training() {
  const { database, companyId } = trainer.server;
  const client_contract_id = contractId();
  // Writes straight into the server's database and returns the new id, which later rows need as
  // their reference. Company and client are filled in for each row; the row's own columns come
  // last and win.
  const given = (table: TableName, row: UnknownRecord) =>
    String(
      database.write(table, { company_id: companyId, user_id: trainer.idOf('Aylin'), ...row }).id,
    );
  // The first hit is planned and logged, the second is kept for the swap. The search has more than
  // three hits, as the first test checks, so the defaults don't come into play.
  const [exercise_id = '', other = ''] = (await search('kabelzug')).items.map(({ id }) => id);
  const published_at = '2026-01-01T00:00:00Z';
  const workout_plan_id = given('workout_plans', {
    client_contract_id,
    name: 'Base',
    published_at,
  });
  const workoutId = given('workouts', { workout_plan_id, name: 'Pull' });
  const planned = given('workout_exercises', { workout_id: workoutId, exercise_id });
  const session = given('workout_sessions', { client_contract_id, status: 'in_progress' });
  const entry = given('workout_session_exercises', { workout_session_id: session, exercise_id });
  const day = { workoutId, clientContractId: client_contract_id, date: '2032-03-02' };
  // The rows were written on the server, so wait until the window's own answers contain them. The
  // pattern [{}] asks for exactly one exercise, whatever its fields.
  await expect
    .poll(() => ask(trainer.page, 'getWorkoutOccurrenceTarget', day))
    .toMatchObject({
      data: { exercises: [{}] },
    });
  await expect
    .poll(() => ask(trainer.page, 'getWorkoutSessionById', session))
    .toMatchObject({
      data: { exercises: [{}] },
    });
  return { day, planned, session, entry, other };
}

it("shows a day's targets and a swap at once, and rolls back what the server refuses", async () => {
  const { page, server } = trainer;
  const { day, planned, session, entry, other } = await training();
  const target = () => dataOf(page, 'getWorkoutOccurrenceTarget', day);
  const exercisePrescriptions = { [planned]: { sets: [{ reps: 5, weight_kg: 105 }] } };
  const sourceVersions = { [planned]: (await target()).exercises[0]?.row.updated_at ?? null };
  const input = { ...day, exercisePrescriptions, sourceVersions };
  const { id } = await dataOf(page, 'saveWorkoutOccurrence', input);
  const saved = {
    id,
    payload: { workout_prescriptions: { [day.workoutId]: exercisePrescriptions } },
  };
  expect((await target()).override).toMatchObject(saved);
  // The very same input a second time is a conflict (409), not a harmless repeat.
  expect(await ask(trainer.page, 'saveWorkoutOccurrence', input)).toMatchObject({ status: 409 });

  await dataOf(page, 'swapSessionExercise', session, entry, other);
  expect(await dataOf(page, 'getWorkoutSessionById', session)).toMatchObject({
    exercises: [{ exercise_id: other }],
  });

  // The listener has to be in place before the refused write is sent. It collects on window, where
  // the later evaluate can read the letters.
  await page.evaluate(
    'window.letters = []; void desktopApi.onSyncDeadLetter((l) => letters.push(l))',
  );
  // Two faults for one route, used up in turn: the first request is cut before the server handles
  // it, so the change is queued; the second attempt gets a 422, and the change ends as a dead
  // letter.
  server.faults.next('POST /api/v2/:ns/day-overrides', { before: 'cut' });
  server.faults.next('POST /api/v2/:ns/day-overrides', { answer: { status: 422 } });
  // Carries the id of the override saved above, so it changes that row. This is why the letter
  // names an update, and why the rollback has to bring back the saved prescriptions and not an
  // empty day.
  const skip = { id, feature: 'workout', mode: 'skip', override_date: day.date } as const;
  expect(
    await ask(trainer.page, 'upsertDayOverride', {
      ...skip,
      client_contract_id: day.clientContractId,
    }),
  ).toMatchObject({ queued: true });
  await expect.poll(() => page.evaluate('letters')).toMatchObject([{ id, operation: 'update' }]);
  expect((await target()).override).toMatchObject(saved);
});

// Last, since the restart ends the window that the other tests use.
it('keeps a vacation over a restart offline', async () => {
  const { server } = trainer;
  await server.goOffline();
  const week = { startDate: '2033-07-04', endDate: '2033-07-10', clientContractId: contractId() };
  await ask(trainer.page, 'bulkSkipDays', { features: ['workout', 'nutrition'], ...week });
  const page = await restart(trainer.app.desktop);
  const pending = async () => (await dataOf(page, 'getMutationQueueCount')).total;
  // Seven days, 4 to 10 July, times two features. The number is asked of the new window, so the
  // queue has outlived the old one.
  expect(await pending()).toBe(14);
  await server.goOnline();
  await expect.poll(pending).toBe(0);
  expect(
    server.database.find('day_overrides', (row) => String(row.override_date).startsWith('2033')),
  ).toHaveLength(14);
});
