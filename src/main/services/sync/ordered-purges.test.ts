/*
 * Checks what happens to a client's rows and unsent edits when the trainer loses that client. One
 * app is started for the whole file, so the tests share its database and mirror, and a later test
 * sees what an earlier one left. A loss is played by deleting the assignment between client and
 * trainer; writing the same row again brings the client back. Server faults and muted hints decide
 * in which order the app hears of things.
 */
import { randomUUID } from 'node:crypto';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { asArray, asRecord } from '@shared/core/guards';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

const NOTES = 'GET /api/v2/staff/sync/client-notes';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
  await app.signIn('trainer');
});
afterAll(() => app.release());

/** How many rows the mirror holds of a client. */
async function held(table: string, client: unknown): Promise<number> {
  const { sdkStorage } = await import('../persistence/sdk-storage');
  // Tables name the client in either column. `client` must be defined: with `undefined`, a row
  // lacking one of the two columns would count as well.
  return sdkStorage.getRows(table).filter((row) => [row.user_id, row.client_id].includes(client))
    .length;
}

/** As the server's order does, which may arrive before the realtime link is up. */
async function pullMarkers(): Promise<void> {
  const { sdkSyncService } = await import('./sdk-sync-service');
  await sdkSyncService.syncSingleTable('staff_scope_revocations');
}

it('forgets a lost client, also rows still in flight, until the client comes back', async () => {
  const { database, faults, journal } = app.server;
  const trainer = app.server.account('trainer').userId;
  const [care] = database.find('client_trainer_assignments', (row) => row.trainer_id === trainer);
  const client = database.get('client_contracts', care?.client_contract_id)?.client_id;
  database.write('client_notes', { user_id: client, content: 'Known for long' });
  await app.ask('clientNotes:sync');
  expect(await held('client_notes', client)).toBe(1);

  let deliver = () => {};
  // The executor runs at once, so `deliver` is the real resolver before anything can call it.
  const after = new Promise<void>((resolve) => {
    deliver = resolve;
  });
  // This note exists only in the prepared answer, never in the database.
  const note = { id: randomUUID(), user_id: client, updated_at: new Date().toISOString() };
  const page = { data: [note], next_cursor: `${note.updated_at}|1`, has_more: false };
  faults.next(NOTES, { after, answer: { status: 200, body: page } });
  // Counted before the request, so that the wait below is for one more than before: after 3
  // earlier requests it waits for the 4th.
  const asked = journal.of(NOTES).length;
  const pulled = app.ask('clientNotes:sync');
  // The assignment may go only once the request has reached the server; otherwise the page
  // wouldn't be in flight during the loss.
  await journal.arrived(NOTES, asked + 1);
  database.delete('client_trainer_assignments', String(care?.id));
  await pullMarkers();
  // The row known for long goes while the answer is still held back.
  await vi.waitFor(async () => expect(await held('client_notes', client)).toBe(0));
  deliver();
  await pulled;
  // The late page carries a row of the lost client, which must not stay in the mirror.
  await vi.waitFor(async () => expect(await held('client_notes', client)).toBe(0));

  database.write('client_trainer_assignments', { ...care });
  await pullMarkers();
  // One row, not two: the note from the database returns, while the one from the held answer was
  // never stored there.
  await vi.waitFor(async () => expect(await held('client_notes', client)).toBe(1), 3_000);
});

it.each([
  ['the loss', true],
  ['the refusal', false],
])(
  'hands the author what was written offline of a lost client, and says so, when %s is heard of first',
  async (_, isLossFirst) => {
    const { database, faults } = app.server;
    const trainer = app.server.account('trainer').userId;
    const [care] = database.find('client_trainer_assignments', (row) => row.trainer_id === trainer);
    const client = database.get('client_contracts', care?.client_contract_id)?.client_id;
    const known = database.write('client_notes', { user_id: client, content: 'Known for long' });
    const plan = database.write('nutrition_plans', {
      ...{ user_id: client, name: 'Lean', is_active: true, data: { calories: 2000 } },
      created_at: '2026-01-05T08:00:00Z',
    });
    // Both rows have to be in the mirror before they can be edited offline.
    await app.ask('clientNotes:sync');
    await app.ask('nutritionPlans:sync');
    // Refusing the batch with 503 keeps the writes below queued while pulls still work. The
    // returned function lifts the fault.
    const online = faults.always('POST /api/v1/sync/batch', { answer: { status: 503 } });
    await app.ask('clientNotes:create', { user_id: client, content: 'Her knee hurts' });
    await app.ask('clientNotes:update', known.id, { content: 'Known for long, and well' });
    await app.ask('nutritionPlans:update', plan.id, { data: { calories: 2100 } });
    const create = async (entity: string, row: object) =>
      asRecord(asRecord(await app.ask(`${entity}:create`, row)).data).id;
    // Plan, workout and exercise hang on one another, and are expected back as a single letter.
    const workout_plan_id = await create('workoutPlans', {
      ...{ client_contract_id: care?.client_contract_id, name: 'Shoulders' },
    });
    const workout_id = await create('workouts', { workout_plan_id, name: 'Back' });
    await create('workoutExercises', { workout_id, notes: 'With a band' });
    // With hints muted, the test itself decides whether the loss or the refusal is heard of first.
    app.server.hints.muted = true;
    database.delete('client_trainer_assignments', String(care?.id));
    if (isLossFirst) {
      await pullMarkers();
      await vi.waitFor(async () => expect(await held('client_notes', client)).toBe(0));
    }
    online();
    await app.ask('sync:now');
    app.server.hints.muted = false;

    const reason = { code: 'permission_denied', permissionReason: 'client_lost' };
    // Gathered across the polls, since letters may arrive in several takes. A letter handed out
    // twice would push the count above four and fail the test.
    const refused: unknown[] = [];
    await vi.waitFor(async () => {
      refused.push(...asArray(asRecord(await app.ask('sync:dead-letter:take')).data));
      // Six writes make four letters: the new note, the edited note, the nutrition plan, and the
      // workout plan together with its two parts.
      expect(refused).toMatchObject([reason, reason, reason, reason]);
      // None for the copy that keeps what the plan asked for until now.
      const texts = refused.map((letter) => asRecord(letter).text);
      // Compared as sets, because the order of the letters doesn't matter. The nutrition plan's
      // letter is the one without text.
      expect(new Set(texts)).toEqual(
        new Set([
          'Her knee hurts',
          'Known for long, and well',
          'Shoulders\nBack\nWith a band',
          undefined,
        ]),
      );
    }, 5000);
  },
);

it('gives the loss of the client as the reason for what is refused while a sign-out is prepared', async () => {
  const { database, faults } = app.server;
  const trainer = app.server.account('trainer').userId;
  const [care] = database.find('client_trainer_assignments', (row) => row.trainer_id === trainer);
  const client = database.get('client_contracts', care?.client_contract_id)?.client_id;
  const online = faults.always('POST /api/v1/sync/batch', { answer: { status: 503 } });
  await app.ask('clientNotes:create', { user_id: client, content: 'Her knee hurts' });
  app.server.hints.muted = true;
  database.delete('client_trainer_assignments', String(care?.id));
  // The batch is accepted again just before the sign-out is prepared, and hints are still muted,
  // so the loss hasn't been announced by then.
  online();
  const answer = await app.ask('auth:prepareLogout');
  app.server.hints.muted = false;
  // Gives the client back for the tests that follow.
  database.write('client_trainer_assignments', { ...care });
  const reason = { code: 'permission_denied', permissionReason: 'client_lost' };
  // Nothing is left to send, and the refused note is reported in the answer itself instead of
  // being fetched as a letter.
  expect(answer).toMatchObject({
    data: { total: 0, refused: [{ table: 'client_notes', ...reason }] },
  });
});

it('leaves a task of a lost client its own reason: the team may still edit it', async () => {
  const { database, mutations } = app.server;
  const trainer = app.server.account('trainer').userId;
  const [care] = database.find('client_trainer_assignments', (row) => row.trainer_id === trainer);
  const client_id = database.get('client_contracts', care?.client_contract_id)?.client_id;
  database.delete('client_trainer_assignments', String(care?.id));
  // The refusal has a cause of its own, which must not be replaced by the loss of the client that
  // happened just before.
  mutations.next('tasks', { code: 'validation_error', message: '' });
  await app.ask('tasks:create', { title: 'Ask for the blood values', client_id });
  const letters: unknown[] = [];
  await vi.waitFor(async () => {
    letters.push(...asArray(asRecord(await app.ask('sync:dead-letter:take')).data));
    // Searched by table, as letters about other tables may be among them.
    const refused = letters.find((letter) => asRecord(letter).table === 'tasks');
    expect(refused).toMatchObject({ code: 'validation_error' });
  }, 5000);
  database.write('client_trainer_assignments', { ...care });
});

it('lets the windows be served before and while it forgets many clients', async () => {
  const { sdkStorage } = await import('../persistence/sdk-storage');
  const { sdkSyncService } = await import('./sdk-sync-service');
  const clients = Array.from({ length: 20 }, () => randomUUID());
  // Stored straight into the mirror, one row per client, without the server knowing of them.
  sdkStorage.storeRows(
    'client_notes',
    clients.map((user_id) => ({ id: randomUUID(), user_id })),
  );
  const left = async () =>
    (await Promise.all(clients.map((client) => held('client_notes', client)))).filter(Boolean);
  for (const client of clients) sdkSyncService.purges.purgeClientScopeFromHint(client);
  // All 20 are still there right after the calls: a purge is only requested at that point, and its
  // work must not run within the call.
  expect(await left()).toHaveLength(20);
  await vi.waitFor(async () => expect(await left()).toEqual([]), 10_000);
});
