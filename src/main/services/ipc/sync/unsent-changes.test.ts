/*
 * Starts the main process with a signed-in trainer and checks what becomes of local writes that
 * the server refuses, that lose a conflict or that cannot be sent. A test typically arranges an
 * answer or a fault at the test server, writes through an offline repository, waits until the
 * unsent list has the expected length, and then resends or discards the entry over IPC. One app
 * serves all the tests, so an entry left behind would be counted by the next one; this is why
 * entries are discarded or resent at the end. Refusals that need no decision are read through
 * sync:dead-letter:take, which gives them out once.
 */
import { randomUUID } from 'node:crypto';
import type { StandInWindow } from '@main/platform/testing/stand-in-windows';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
  await app.signIn('trainer');
});
afterAll(() => app.release());

/** Templates have no channels of their own to be edited by. */
async function repo(table: string) {
  // Loaded when called, so after beforeAll has started the app, and not while this test file is
  // being imported.
  const { mainSdkService } = await import('../../sdk/main-sdk-service');
  return mainSdkService.getOfflineRepo(table);
}

/** The list, once it holds this many changes. */
const listed = (count: number) =>
  vi.waitFor(async () => {
    // The request is repeated until the expectation stops throwing or five seconds have passed. An
    // array matches by its length property, so listed(0) waits for an empty list.
    const answer = await app.ask('sync:unsent:list');
    expect(answer).toMatchObject({ success: true, data: { length: count } });
    return answer;
  }, 5_000);

it('calls a synchronisation finished only once what was written has arrived', async () => {
  // Batches are answered with 422 until restore is called, so the task created next cannot arrive.
  const restore = app.server.faults.always('POST /api/v1/sync/batch', { answer: { status: 422 } });
  await (await repo('tasks')).create({ id: randomUUID(), title: 'Planen' });
  // The request itself succeeds even when the synchronisation does not; the outcome is in data.
  expect(await app.ask('sync:now')).toEqual({ success: true, data: 'failed' });
  restore();
  // Asked repeatedly, because the first run after the fault is lifted need not be the one that
  // delivers the task.
  await vi.waitFor(async () =>
    expect(await app.ask('sync:now')).toEqual({ success: true, data: 'complete' }),
  );
});

it('lists what was refused by name, and sends it again when asked', async () => {
  const main = await app.shown('window');
  const id = randomUUID();
  // An entry is addressed by its table and row id, joined by two colons. Resend and discard take
  // the same key.
  const key = `tasks::${id}`;
  // Applies to the next mutation of tasks only, so the resend further down gets through without
  // more preparation.
  app.server.mutations.next('tasks', {
    code: 'permission_denied',
    message: 'No consent',
    permission_reason: 'consent_missing',
  });
  await (await repo('tasks')).create({ id, title: 'Anrufen' });
  expect(await listed(1)).toMatchObject({
    data: [
      {
        id: key,
        rowId: id,
        kind: 'unsent',
        reasonCode: 'permission_denied',
        permissionReason: 'consent_missing',
        label: 'Anrufen',
      },
    ],
  });
  expect(main.page.received('sync:unsent:changed')).not.toEqual([]);

  // A successful resend also takes the entry off the list, which is why the discard after it
  // answers done: false and not an error.
  expect(await app.ask('sync:unsent:resend', key)).toEqual({ success: true, data: { done: true } });
  await vi.waitFor(() => expect(app.server.database.get('tasks', id)).toBeDefined());
  // Another window may still show the entry.
  expect(await app.ask('sync:unsent:discard', key)).toEqual({
    success: true,
    data: { done: false },
  });
  // The key must be a plain string; an object that contains it fails the argument check.
  expect(await app.ask('sync:unsent:resend', { id: key })).toMatchObject({
    success: false,
    error: 'Invalid id',
  });
});

it("shows a note that lost a conflict by its own text and its client's name", async () => {
  const { userId, name } = app.server.account('client');
  // The conflict code makes the entry one of kind conflict, where a refusal such as
  // permission_denied gives unsent.
  app.server.mutations.next('client_notes', { code: 'conflict_concurrent_update', message: '' });
  const notes = await repo('client_notes');
  const { id } = await notes.create({ user_id: userId, content: 'Knie schont er noch' });
  expect(await listed(1)).toMatchObject({
    data: [{ kind: 'conflict', label: 'Knie schont er noch', clientName: name }],
  });
  // Leaves the list empty, since the next test waits for a length of exactly one.
  await app.ask('sync:unsent:discard', `client_notes::${id}`);
});

it('writes what it has shown, though the same words were typed anew and still wait', async () => {
  const notes = await repo('client_notes');
  const user_id = app.server.account('client').userId;
  const id = String((await notes.create({ user_id, content: 'Knie' })).id);
  // Empty fields with a lost option record a conflict without the server having to report one:
  // 'Hüfte' becomes the version that lost, while the note itself still says 'Knie'.
  await notes.update(id, {}, undefined, { lost: { content: 'Hüfte' } });
  // From here the connection is cut for batches, so 'Schulter' stays in the outbox until online is
  // called.
  const online = app.server.faults.always('POST /api/v1/sync/batch', { before: 'cut' });
  await notes.update(id, { content: 'Schulter' });
  // latest is the text the note has locally, even though it has not been sent: 'Schulter' is shown
  // here while the server cannot have received it.
  const differences = [{ path: [{ field: 'content' }], own: 'Hüfte', latest: 'Schulter' }];
  expect(await listed(1)).toMatchObject({ data: [{ differences }] });
  // Resent while 'Schulter' still waits. The user chose 'Hüfte' after seeing both, so the waiting
  // text must not overwrite it once the connection is back.
  await app.ask('sync:unsent:resend', `client_notes::${id}`);
  online();
  await vi.waitFor(() =>
    expect(app.server.database.get('client_notes', id)).toMatchObject({ content: 'Hüfte' }),
  );
});

it('tells whose profile a colleague has changed as well', async () => {
  const { userId, name } = app.server.account('client');
  await (await repo('profiles')).update(userId, {}, undefined, { lost: { phone: '0170 1' } });
  // A profile entry has no label of its own, so the client's name is what tells the user whose it
  // is.
  expect(await listed(1)).toMatchObject({ data: [{ label: null, clientName: name }] });
  await app.ask('sync:unsent:discard', `profiles::${userId}`);
  // A trainer may not write it, and is told so.
  const told = { data: [{ table: 'profiles' }] };
  // The match needs exactly one record, so an empty answer fails and the question is repeated
  // until the refusal has come back.
  await vi.waitFor(async () => expect(await app.ask('sync:dead-letter:take')).toMatchObject(told));
});

it('names the custom field whose value a colleague has changed as well', async () => {
  const { userId: client_id } = app.server.account('client');
  const { companyId: company_id, database } = app.server;
  const field_definition_id = randomUUID();
  const field = { id: field_definition_id, company_id, name: 'Hours at a desk' };
  // Written straight into the server's database, so the app learns the field's name only by
  // receiving this row.
  database.write('custom_field_definitions', field);
  app.server.mutations.next('custom_field_values', {
    code: 'conflict_concurrent_update',
    message: '',
  });
  const values = await repo('custom_field_values');
  const { id } = await values.create({ client_id, field_definition_id, value: 4 });
  // The entry can be listed before the definition has arrived, so the outer wait repeats the whole
  // check until the label is the field's name.
  await vi.waitFor(async () =>
    expect(await listed(1)).toMatchObject({ data: [{ label: 'Hours at a desk' }] }),
  );
  await app.ask('sync:unsent:discard', `custom_field_values::${id}`);
});

it('asks about a state, not also about its moment', async () => {
  const tasks = await repo('tasks');
  const { id } = await tasks.create({ title: 'Anrufen', status: 'blocked' });
  // Two fields are lost, but only status is asked about: completed_at follows from the state, and
  // a separate choice could leave the two contradicting each other.
  const lost = { status: 'done', completed_at: new Date().toISOString() };
  await tasks.update(String(id), {}, undefined, { lost });
  expect(await listed(1)).toMatchObject({ data: [{ conflictFields: ['status'] }] });
  await app.ask('sync:unsent:discard', `tasks::${id}`);
});

it('names a planned run by its workout, since a plan has several', async () => {
  const { userId: user_id } = app.server.account('client');
  const plan = await (await repo('workout_plans')).create({ name: 'Laufplan', user_id });
  const day = { name: 'Langer Lauf', workout_plan_id: plan.id };
  const { id: workout_id } = await (await repo('workouts')).create(day);
  // Arranged for workout_exercises alone, so the plan and the workout above are stored normally
  // and the run is the only entry.
  app.server.mutations.next('workout_exercises', {
    code: 'conflict_concurrent_update',
    message: '',
  });
  // The run has no name; its label is found through workout_id and is 'Langer Lauf', not the
  // plan's 'Laufplan'.
  const run = { workout_id, kind: 'activity', activity_type: 'running', order_index: 0 };
  const { id } = await (await repo('workout_exercises')).create(run);
  expect(await listed(1)).toMatchObject({ data: [{ label: 'Langer Lauf' }] });
  await app.ask('sync:unsent:discard', `workout_exercises::${id}`);
});

it('tells of a refused plan once, with what was written in it, and asks nothing', async () => {
  const { userId: user_id } = app.server.account('client');
  const tables = ['workout_plans', 'workouts', 'workout_exercises'] as const;
  const [plans, workouts, entries] = await Promise.all(tables.map(repo));
  // Cut while the plan, its two workouts and their two exercises are written, so that all five
  // wait together when the plan is refused.
  const online = app.server.faults.always('POST /api/v1/sync/batch', { before: 'cut' });
  app.server.mutations.next('workout_plans', { code: 'permission_denied', message: '' });
  const plan = await plans?.create({ name: 'Aufbau', user_id });
  for (const name of ['Beine', 'Rumpf']) {
    // The repositories come out of an array and are typed as possibly undefined, hence the
    // optional calls.
    const workout = await workouts?.create({ name, workout_plan_id: plan?.id });
    await entries?.create({ workout_id: workout?.id, order_index: 0 });
  }
  online();
  await vi.waitFor(
    async () => {
      // Flushed from parent to child on each attempt, as a workout needs its plan and an exercise
      // its workout. The loop ends when no exercise is pending.
      for (const each of [plans, workouts, entries]) await each?.flushPendingChanges();
      expect(entries?.getPendingCount()).toBe(0);
    },
    { timeout: 10_000, interval: 500 },
  );
  // Nothing is left to decide, and the five rows give one record: the plan's, whose text is its
  // name and those of both workouts, one per line.
  await listed(0);
  expect(await app.ask('sync:dead-letter:take')).toMatchObject({
    data: [{ table: 'workout_plans', text: 'Aufbau\nBeine\nRumpf' }],
  });
});

it('shows which meal a colleague has changed as well, with both versions', async () => {
  const templates = await repo('nutrition_templates');
  const meals = (calories: number) => ({
    data: { meals: [{ id: 'l', name: 'Mittagessen', calories }] },
  });
  const id = String((await templates.create({ name: 'Aufbau', ...meals(600) })).id);
  const stored = () => app.server.database.get('nutrition_templates', id);
  // The server must have the version with 600 first, because both later changes are measured
  // against it.
  await vi.waitFor(() => expect(stored()).toBeDefined());
  // The colleague's change: 600 becomes 650 at the server, while the update below turns the same
  // figure into 700 locally.
  app.server.database.write('nutrition_templates', { id, ...meals(650) });
  await templates.update(id, meals(700));
  // The step into the list of meals uses the meal's name and not its id or position, so that it
  // can be shown to the user.
  const path = [
    { field: 'data' },
    { field: 'meals' },
    { item: 'Mittagessen' },
    { field: 'calories' },
  ];
  expect(await listed(1)).toMatchObject({
    data: [{ kind: 'conflict', label: 'Aufbau', differences: [{ path, own: 700, latest: 650 }] }],
  });
  // The server's 650 stays untouched while the user has not decided.
  expect(stored()).toMatchObject(meals(650));
  // A further change while the entry is open must reach it: latest moves from 650 to 660 and own
  // stays 700.
  app.server.database.write('nutrition_templates', { id, ...meals(660) });
  await vi.waitFor(async () =>
    expect(await listed(1)).toMatchObject({ data: [{ differences: [{ own: 700, latest: 660 }] }] }),
  );
  await app.ask('sync:unsent:resend', `nutrition_templates::${id}`);
  await vi.waitFor(() => expect(stored()).toMatchObject(meals(700)));
});

it('names only the figure of a goal that a colleague has changed as well', async () => {
  const goals = await repo('client_goals');
  const { userId: user_id } = app.server.account('client');
  const goal = { user_id, title: 'Leichter', start_value: 90, target_value: 80, unit: 'kg' };
  const id = String((await goals.create(goal)).id);
  await vi.waitFor(() => expect(app.server.database.get('client_goals', id)).toBeDefined());
  // Both sides start from 80; this one writes 75 and the colleague 78. The title, start value and
  // unit are the same on both sides and are not named.
  await goals.update(id, { target_value: 75 });
  app.server.database.write('client_goals', { id, target_value: 78 });
  expect(await listed(1)).toMatchObject({ data: [{ conflictFields: ['target_value'] }] });
  await app.ask('sync:unsent:discard', `client_goals::${id}`);
});

it('keeps a refusal for a window that opens only later, which gets it once', async () => {
  const id = randomUUID();
  app.server.mutations.next('tasks', { code: 'validation_error', message: 'Too long' });
  await (await repo('tasks')).create({ id, title: 'Anrufen' });
  const take = () => app.ask('sync:dead-letter:take');
  // An attempt that comes too early gets an empty list and takes nothing away, so asking again is
  // harmless.
  await vi.waitFor(async () =>
    expect(await take()).toMatchObject({
      data: [
        {
          table: 'tasks',
          id,
          code: 'validation_error',
          text: 'Anrufen',
          changedAt: expect.any(String),
        },
      ],
    }),
  );
  // The first successful take removed the record, so the same refusal is not shown twice.
  expect(await take()).toEqual({ success: true, data: [] });
});

it('reports a refusal in the popped-out window that the user works in', async () => {
  const { openTabWindow } = await import('../../../windows/tab-windows');
  const opened = await openTabWindow({ tabId: 'a', tabType: 'tasks', tabParams: {} }, () => {});
  // openTabWindow returns the app's own handle; the test needs the window with the same id that it
  // can focus and ask from. The test fails here if there is none.
  const poppedOut =
    app.desktop.windows.all().find(({ id }) => id === opened.id) ?? expect.unreachable();
  // Focus decides which window may take the refusal, so it has to be set before the write.
  await poppedOut.focus();
  const id = randomUUID();
  app.server.mutations.next('tasks', { code: 'validation_error', message: 'Too long' });
  await (await repo('tasks')).create({ id, title: 'Anrufen' });
  const main = await app.shown('window');
  await vi.waitFor(() =>
    expect(main.page.received('sync:dead-letter')).toContainEqual(expect.objectContaining({ id })),
  );
  // The answer depends on the asking window, so the request is sent from a chosen one instead of
  // through app.ask.
  const take = (window: StandInWindow) =>
    app.desktop.requests.invokeFrom(window, 'sync:dead-letter:take');
  // The main window asks first on purpose: it gets nothing, and its question must not use up the
  // record meant for the focused window.
  expect(await take(main)).toMatchObject({ data: [] });
  expect(await take(poppedOut)).toMatchObject({ data: [{ id }] });
  // Closed so that later tests do not run with this window still open.
  poppedOut.destroy();
});

it('saves a template that the server no longer has as a copy, and returns its id', async () => {
  const id = randomUUID();
  const templates = await repo('workout_templates');
  await templates.create({ id, name: 'Beine' });
  await vi.waitFor(() => expect(app.server.database.get('workout_templates', id)).toBeDefined());
  await app.server.journal.idle();
  // The row disappears only at the server. The app still has it, so the update below is aimed at
  // an id that the server cannot find.
  app.server.database.remove('workout_templates', id);
  await templates.update(id, { description: 'Schwer' });
  expect(await listed(1)).toMatchObject({ data: [{ label: 'Beine' }] });
  const answer = await app.ask('sync:unsent:resend', `workout_templates::${id}`);
  // copyId is returned because the copy has a new id, which a page needs in order to go on with
  // the right template.
  expect(answer).toEqual({ success: true, data: { done: true, copyId: expect.any(String) } });
  await listed(0);
  // Searched by name, as the old id is of no use. Exactly one row may match, and it has the old
  // name together with the changed description.
  await vi.waitFor(() =>
    expect(
      app.server.database.find('workout_templates', ({ name }) => name === 'Beine'),
    ).toMatchObject([{ description: 'Schwer' }]),
  );
});
