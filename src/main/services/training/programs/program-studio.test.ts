/*
 * Drives the program studio through a running app and its test server, from the first local edit
 * of a program to its workouts in a client's calendar. Most cases make a request fail on purpose,
 * then look at the queue of commands, at the local drafts and at what was broadcast. A replay is
 * forced with programStudioRetry, so that no case has to sit out a waiting time. Revisions tie the
 * steps together: a write names the revision it expects, and the order of the writes in a case
 * follows from that.
 */
import { randomUUID } from 'node:crypto';
import { addDays } from '@shared/days/civil-day';
import type { StudioScope } from '@shared/programs/studio-protocol';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { expect, it, vi } from 'vitest';
import { trainingApp } from '../testing/training-app';

/**
 * `data` gives the bare answer, while `call` gives the whole result, so that a case can look at a
 * failure's code or status.
 */
const app = trainingApp();
const SAVE = 'PUT /api/v2/staff/program-templates/:id';
const SIMULATE = 'POST /api/v2/personal/program-templates/simulate';

/**
 * Each call makes a new operation. Sending the same object twice is a repeat of one operation,
 * which several cases below depend on.
 */
const op = <T extends object>(input: T) => ({ operation_id: randomUUID(), ...input });
/**
 * Names who is typing. A draft whose actor is not the signed-in user is turned down with a 409.
 */
const editor = () => ({
  actorId: app.server.account('trainer').userId,
  companyId: app.server.companyId,
});
/**
 * Revision 0 says that the server has no such program yet. Given the source of a program that is
 * already saved, this makes an outdated save.
 */
const firstSave = (source = sampleSource(randomUUID())) => op({ source, expected_revision: 0 });
const pending = () => app.data('programStudioPending', 'company');
const draftOf = async (id: string) =>
  (await app.data('programStudioDrafts', 'company')).find(({ source }) => source.id === id);

it('counts a program as unsent from its first edit until the server has it, and once at a time', async () => {
  // Drafts that only the user can send come first, then commands that wait in the queue.
  const counts = async () => {
    const { program_drafts, program_studio } = (await app.data('getMutationQueueCount')).bySource;
    return [program_drafts, program_studio];
  };
  const save = firstSave();
  const edit = { source: save.source, revision: 0 };
  await app.data('programStudioSaveLocal', 'company', edit, editor());
  expect(await counts()).toEqual([1, 0]);
  // Cut before the server gets it, the save stays queued. Its path holds the program's id, which
  // takes the program out of the first count, so it is not counted twice.
  app.server.faults.next(SAVE, { before: 'cut' });
  await app.call('programStudioSave', 'company', save);
  expect(await counts()).toEqual([0, 1]);
  await app.data('programStudioRetry', 'company', save.operation_id);
  expect(await counts()).toEqual([0, 0]);
  // An edit that leads back to the saved state is stored with is_unsaved false and must not count.
  const undone = { ...edit, revision: 1, is_unsaved: false };
  await app.data('programStudioSaveLocal', 'company', undone, editor());
  expect(await counts()).toEqual([0, 0]);
});

it('sends what failed while the clock was a day ahead, in its order, once that is right again', async () => {
  const { studioCommands } = await import('./studio-commands');
  const save = firstSave();
  const renamed = op({ source: { ...save.source, name: 'Renamed' }, expected_revision: 1 });
  // Two cuts are needed: one for the save, one for the rename, which is also sent at once when it
  // is queued.
  app.server.faults.next(SAVE, { before: 'cut' }, 2);
  // Both the save's place in the queue and its next attempt now lie a day ahead. The rename still
  // has to sort behind it, so it is stamped one millisecond after the newest command instead of
  // with the present time.
  vi.setSystemTime(Date.now() + 86_400_000);
  await app.call('programStudioSave', 'company', save);
  vi.useRealTimers();
  await app.call('programStudioSave', 'company', renamed);
  // The drain sends the save although its next attempt is noted for tomorrow. The rename has just
  // failed and its own wait of two seconds still runs, so it alone is left.
  await studioCommands.drain();
  expect(studioCommands.pending()).toMatchObject([{ id: renamed.operation_id }]);
  await app.data('programStudioRetry', 'company', renamed.operation_id);
  expect(studioCommands.pending()).toEqual([]);
  expect(await app.received('sync:dead-letter')).toEqual([]);
});

/**
 * Saves, publishes and assigns a new program in one go and returns the instance, which is at
 * revision 1. The personal scope has no contract and passes null.
 */
async function assigned(scope: StudioScope, contractId: string | null) {
  const { template } = await app.data('programStudioSave', scope, firstSave());
  const template_id = template.id;
  await app.data('programStudioPublishTemplate', scope, op({ template_id, expected_revision: 1 }));
  // Of its three weeks, the first day has passed.
  const start_date = addDays(new Date().toISOString().slice(0, 10), -5);
  const input = op({ template_id, start_date, reference_values: { max: 150 } });
  return (await app.data('programStudioAssign', scope, contractId, input)).instance;
}

it('goes on from a save that was sent late with what was typed since', async () => {
  const at = ['company', app.contract.id] as const;
  const { id: instance_id, source, reference_values } = await assigned(...at);
  const version = (max: number) => ({ source, reference_values: { max } });
  // What the draft started from. After the late save the server's version has to take its place.
  const base = { source, reference_values };
  const type = (max: number) => {
    const edit = { instance_id, draft: version(max), base, revision: 1 };
    return app.data('programStudioSaveLocalInstance', ...at, edit, editor());
  };
  const draft = () => app.data('programStudioLocalInstanceDraft', ...at, instance_id);
  await type(160);
  const save = op({ instance_id, ...version(160), expected_revision: 1 });
  const path = 'PUT /api/v2/staff/clients/:contractId/program-instances/:id';
  app.server.faults.next(path, { before: 'cut' });
  await app.call('programStudioUpdateInstance', ...at, save);
  // Typed while the save of 160 is still queued. The retry then brings 160 to the server as
  // revision 2, and the draft keeps 170 but now builds on 160.
  await type(170);
  await app.data('programStudioRetry', 'company', save.operation_id);
  expect(await draft()).toMatchObject({ revision: 2, draft: version(170), base: version(160) });
});

it("takes a program from the library to the client's plan, and on by a decision", async () => {
  const at = ['company', app.contract.id] as const;
  const { id: instance_id, source } = await assigned(...at);
  const publish = (expected_revision: number) =>
    app.data('programStudioPublishInstance', ...at, op({ instance_id, expected_revision }));
  const planned = () => app.server.database.find('workout_exercises');
  const loads = (...kg: number[]) =>
    kg.map((weight_kg) => ({ prescription: { sets: [{ weight_kg }, { weight_kg }] } }));
  await publish(1);
  expect(planned()).toMatchObject(loads(105, 107.5, 110));

  // A logged session for the first planned exercise. From here on its load has to stay as it was,
  // whatever the program decides.
  const entry = await app.given('workout_session_exercises', {
    planned_exercise_id: planned()[0]?.id,
  });
  const set = { workout_session_exercise_id: entry.id, status: 'completed', actual_reps: 5 };
  await app.given('workout_session_sets', set);
  const [decision] = await app.data('programStudioDecisions', ...at, instance_id);
  // Built once and sent twice under one operation id. The second answer must show the decision
  // applied a single time: revision 3 and a maximum of 155.
  const review = op({
    instance_id,
    decision_id: String(decision?.id),
    verdict: 'accepted' as const,
  });
  await app.data('programStudioReviewDecision', ...at, review);
  const { instance } = await app.data('programStudioReviewDecision', ...at, review);
  expect(instance).toMatchObject({ revision: 3, reference_values: { max: 155 } });

  const { reference_values } = instance;
  // The preview has to agree with the publish that follows: 105 stays because it was trained,
  // 107.5 becomes 110 and 110 becomes 112.5.
  expect(
    await app.data('programStudioPreviewInstance', ...at, {
      instance_id,
      source,
      reference_values,
    }),
  ).toEqual({ added: 0, changed: 2, removed: 0, unchanged: 1 });
  await publish(3);
  expect(planned()).toMatchObject(loads(105, 110, 112.5));
});

it('tells where the calendar has a program that was moved, cut short or deleted there', async () => {
  const at = ['company', app.contract.id] as const;
  const { id: instance_id, start_date } = await assigned(...at);
  const calendar = () => app.data('programCalendar', app.contract.id, instance_id);
  const edit = async (table: 'workout_plans' | 'workouts', id: unknown, change: object) =>
    app.given(table, { ...app.server.database.get(table, String(id)), ...change });
  // Assigned but not yet published, the program has no prescriptions in any plan, hence null and
  // not an empty calendar.
  expect(await calendar()).toBeNull();

  await app.data('programStudioPublishInstance', ...at, op({ instance_id, expected_revision: 1 }));
  const { database } = app.server;
  const plan = database.find('workout_plans').at(-1);
  const workouts = database.find('workouts', (row) => row.workout_plan_id === plan?.id);
  const ids = workouts.map(({ id }) => id);
  const entries = database.find('workout_exercises', (row) => ids.includes(row.workout_id));
  // The calendar reads the mirror, so the rows that publishing made in the server's database are
  // handed over one by one. The plan follows with an empty change, which passes it on as it is.
  for (const [table, rows] of Object.entries({ workouts, workout_exercises: entries }))
    for (const row of rows) await app.given(table as 'workouts', row);
  await edit('workout_plans', plan?.id, {});
  // Days are counted from the start of the program. Three weeks run from day 0 to day 20 and begin
  // on days 0, 7 and 14.
  const day = (days: number) => addDays(start_date, days);
  const weeks = { 1: day(0), 2: day(7), 3: day(14) };
  expect(await calendar()).toEqual({ term: { from: day(0), to: day(20) }, cutAt: null, weeks });

  await edit('workout_plans', plan?.id, { end_date: day(10) });
  // The first week has one workout, on its day index 1. Moved to day 2, it puts the start of that
  // week at day 1, with no other workout to outvote it. The third week begins on day 14, past the
  // new end on day 10, which makes that end the cut.
  await edit('workouts', workouts[0]?.id, { specific_dates: [day(2)] });
  expect(await calendar()).toEqual({
    ...{ term: { from: day(0), to: day(10) }, cutAt: day(10) },
    weeks: { ...weeks, 1: day(1) },
  });
  // The deleted rows are still found, so the answer is a calendar without a term and not null.
  await edit('workout_plans', plan?.id, { deleted_at: new Date().toISOString() });
  expect(await calendar()).toMatchObject({ term: null });
});

it('tells of a program that was assigned without a connection once it is a draft', async () => {
  const at = ['company', app.contract.id] as const;
  const { template_id, start_date } = await assigned(...at);
  const told = () => app.received('sync:program-studio:assigned');
  // The assignment inside `assigned` was answered directly, and whoever waits for an answer needs
  // no announcement. Only a replay from the queue sends one.
  expect(await told()).toEqual([]);
  const input = op({ template_id, start_date, reference_values: {} });
  const path = 'POST /api/v2/staff/clients/:contractId/program-instances';
  app.server.faults.next(path, { before: 'cut' });
  await app.call('programStudioAssign', ...at, input);
  await app.data('programStudioRetry', 'company', input.operation_id);
  const { clientId, id: contractId } = app.contract;
  // This server names a program after the action that assigned it.
  const instanceId = input.operation_id;
  expect(await told()).toEqual([{ clientId, contractId, instanceId, name: 'Squat cycle' }]);
});

it('keeps personal programs apart from the company', async () => {
  const instance = await assigned('personal', null);
  // An exact match: the personal list holds this instance and nothing of the company's. The
  // library is checked the other way round below.
  expect(await app.data('programStudioInstances', 'personal', null)).toEqual({
    instances: [instance],
  });
  const ids = (await app.data('programStudioList', 'company')).map(({ id }) => id);
  expect(ids).not.toContain(instance.template_id);
});

it('reads a state that it does not know as a draft, and a simulation without its empty lists', async () => {
  const instance = await assigned('personal', null);
  // Stands in for the server's own response, to send a body that it would not produce by itself.
  const answer = (body: object) => ({ answer: { status: 200, body } });
  app.server.faults.next(
    'GET /api/v2/personal/program-instances',
    answer({ instances: [{ ...instance, status: 'paused' }] }),
  );
  expect(await app.data('programStudioInstances', 'personal', null)).toEqual({
    instances: [{ ...instance, status: 'draft' }],
  });
  // Every list that would be empty is left out, and the snapshot has to come through without being
  // refused.
  const snapshot = { phases: [{ plans: [{ workouts: [{ name: 'Rest' }] }] }] };
  app.server.faults.next(SIMULATE, answer({ snapshot }));
  const input = { source: instance.source, start_date: '2026-03-02' };
  expect(await app.data('programStudioSimulate', 'personal', input)).toEqual({ snapshot });
  // Nothing is written by it, so there is nothing to check before it is asked for again.
  app.server.faults.next(SIMULATE, { after: 'cut' });
  const unanswered = await app.call('programStudioSimulate', 'personal', input);
  expect(unanswered).toMatchObject({ success: false });
  expect(unanswered).not.toMatchObject({ code: 'OUTCOME_UNKNOWN' });
});

it('repeats a save whose response was lost, and the draft follows the server', async () => {
  const save = firstSave();
  await app.data(
    'programStudioSaveLocal',
    'company',
    { source: save.source, revision: 0 },
    editor(),
  );
  // Cut after the server has handled it: the save is stored there, yet it fails here and stays
  // queued.
  app.server.faults.next(SAVE, { after: 'cut' });
  expect((await app.call('programStudioSave', 'company', save)).success).toBe(false);
  // The same operation id with other content is refused by comparison with the queued command.
  // This has to come before the retry, which empties the queue and leaves nothing to compare with.
  const changed = { ...save, expected_revision: 1 };
  expect(await app.call('programStudioSave', 'company', changed)).toMatchObject({
    code: 'operation_conflict',
  });
  await app.data('programStudioRetry', 'company', save.operation_id);
  expect(await pending()).toEqual([]);
  expect(await draftOf(save.source.id)).toMatchObject({ revision: 1, server_source: save.source });
});

// The last column is the expected wait in seconds. A first failure waits 2000 ms times 2 to the
// power of 0, so 2 s. The 90 s that the server asks for win, even over the limit of 60 s on the
// command's own wait.
it.each([
  [503, {}, 2],
  [408, {}, 2],
  [429, { 'Retry-After': '90' }, 90],
])('keeps a command after a %i', async (status, headers, seconds) => {
  const save = firstSave();
  app.server.faults.next(SAVE, { answer: { status, headers } });
  await app.call('programStudioSave', 'company', save);
  const [command] = await pending();
  // A precision of -0.5 allows about 1.6 s either way, half of 10 to the power of 0.5, which
  // covers the time spent since the failure.
  expect((Number(command?.next_attempt_at) - Date.now()) / 1000).toBeCloseTo(seconds, -0.5);
  // Sends the command regardless of its wait. Left in the queue, it would come first in the next
  // case and be read in place of that one's own.
  await app.data('programStudioRetry', 'company', save.operation_id);
});

it("returns the server's version for a stale save, and keeps the local one as a copy", async () => {
  const { template } = await app.data('programStudioSave', 'company', firstSave());
  // The same id as the saved template but other words, sent below with expected revision 0 while
  // the server is at 1.
  const mine = sampleSource(template.id, 'Mine');
  await app.data('programStudioSaveLocal', 'company', { source: mine, revision: 0 }, editor());
  expect(await app.call('programStudioSave', 'company', firstSave(mine))).toMatchObject({
    status: 409,
    details: { template },
  });
  // Under a new id the local version becomes a program of its own at revision 0, which the server
  // does not know yet. The old id keeps neither a draft nor a command.
  const copy = { ...mine, id: randomUUID() };
  await app.data('programStudioResolveLocalDraft', 'company', mine.id, copy, editor());
  expect([await draftOf(mine.id), await pending()]).toEqual([undefined, []]);
  expect(await draftOf(copy.id)).toMatchObject({ source: { name: 'Mine' }, revision: 0 });
});

it('keeps commands and drafts over a forced sign-out, replays in order and reports a refusal', async () => {
  const save = firstSave();
  const { source } = save;
  // Holds until the returned function is called, so that all three saves fail and pile up.
  const online = app.server.faults.always(SAVE, { before: 'cut' });
  await app.data('programStudioSaveLocal', 'company', { source, revision: 0 }, editor());
  const renamed = op({ source: { ...source, name: 'Renamed' }, expected_revision: 1 });
  // A third operation on the same program that again expects revision 0. By its turn the server is
  // at 2, so it is bound to be refused.
  const outdated = firstSave(source);
  for (const input of [save, renamed, outdated])
    await app.call('programStudioSave', 'company', input);
  await app.forceSignOutAndReturn();
  expect((await app.data('getMutationQueueCount')).bySource.program_studio).toBe(3);

  online();
  // Naming the last command hastens all three, since they share a subject, and they go out oldest
  // first: revision 1, then 2, then the refusal, which removes the command and is broadcast as a
  // dead letter.
  await app.data('programStudioRetry', 'company', outdated.operation_id);
  expect(await draftOf(source.id)).toMatchObject({
    revision: 2,
    server_source: { name: 'Renamed' },
  });
  expect(await app.received('sync:dead-letter')).toMatchObject([{ id: outdated.operation_id }]);
});

// A scope that does not exist, an id that would change the route it is put into, and a body that
// is too large. Each has to be refused before anything is queued, as a stored command would be
// replayed.
it.each([
  ['team', randomUUID(), 1, 'invalid_scope'],
  ['company', '../x', 1, 'invalid_id'],
  ['company', randomUUID(), 1_900_000, 'program_limit'],
])('stores no command in %s for %s', async (scope, id, length, code) => {
  const save = firstSave(sampleSource(id, 'x'.repeat(length)));
  expect(await app.main.ask('program-studio:save', scope, save)).toMatchObject({
    code,
    status: 400,
  });
  expect(await pending()).toEqual([]);
});

it("ends an instance's draft when the server has it, or when the client is lost", async () => {
  const at = ['company', app.contract.id] as const;
  const { id: instance_id, source } = await assigned(...at);
  const version = (max: number) => ({ source, reference_values: { max } });
  const draft = (max: number, identity = editor()) => {
    const edit = { instance_id, draft: version(max), base: version(150), revision: 1 };
    return app.call('programStudioSaveLocalInstance', ...at, edit, identity);
  };
  const update = (max: number, expected_revision: number) =>
    app.call(
      'programStudioUpdateInstance',
      ...at,
      op({ instance_id, ...version(max), expected_revision }),
    );
  const stored = () => app.data('programStudioLocalInstanceDraft', ...at, instance_id);

  expect(await draft(1, { ...editor(), actorId: randomUUID() })).toMatchObject({ status: 409 });
  await draft(160);
  // The server now has 155 while the draft says 160, so the draft holds work that is not saved and
  // stays. Only the save of 160 matches it and ends it.
  await update(155, 1);
  expect(await stored()).not.toBeNull();
  await update(160, 2);
  expect(await stored()).toBeNull();

  await draft(170);
  await app.server.goOffline();
  // Offline, both commands stay queued: one belongs to the client, the other to the library, which
  // has no client.
  await update(170, 3);
  await app.call('programStudioSave', 'company', firstSave());
  const { purgeClientScope } = await import('../../persistence/scope/scope-purge');
  // Array.from walks the purge to its end. It has to take the client's draft and command and leave
  // the template's save alone.
  Array.from(purgeClientScope(app.contract.clientId, editor().actorId, [], () => {}));
  expect(await stored()).toBeNull();
  expect(await pending()).toMatchObject([{ path: expect.stringContaining('program-templates') }]);
  // The lost work is reported with the name of the program, as the command itself is gone by then.
  expect((await app.received('sync:dead-letter')).at(-1)).toMatchObject({
    table: 'client_plan_instances',
    permissionReason: 'client_lost',
    about: expect.stringContaining(source.name),
    text: expect.stringContaining(source.name),
  });
});
