/*
 * Runs deletions made on one simulated device against a simulated server, clock and network, and
 * checks who wins when somebody else has touched the same row or its parts. Rows are made through
 * the device's repositories, colleagues' writes go straight to the server, and the clock is moved
 * by hand so that queued requests get sent. Four places then tell the outcome: the server's live
 * rows, the local rows, the queue and the ledger of open conflicts. Later tests turn to writing
 * that a colleague's deletion leaves homeless, which comes back as dead letters. The order of
 * network switches, writes and elapsed time is what each test is about, so moving a line usually
 * changes the case.
 */
import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import { DAY_MS } from '@shared/days/civil-day';
import { expect, it, vi } from 'vitest';
import { RECORDS_FETCHED_MARK } from '../../persistence/reader/mirror-reader';
import { queuedChanges } from '../../persistence/store/queued-changes';
import { SyncHttpError } from '../sync-http-error';
import { FAIR } from './simulation/network';
import { eachDevice, USER } from './testing/each-device';

const test = eachDevice();
const SETS = 'workout_session_sets';
const PLANS = 'nutrition_plans';
/**
 * Stands for real work in a set. Expectations spread the whole object, so a row that kept the
 * status but lost the time or the repetitions would fail as well.
 */
const LOGGED = { status: 'completed', completed_at: '2026-01-05T10:00:00.000Z', actual_reps: 8 };

/** Writes as another device does that is connected. */
function othersWrite(
  table: string,
  id: string,
  fields: object,
  operation: 'create' | 'update' | 'delete' = 'update',
): void {
  // The id goes into the payload beside the fields, since the payload is how the server learns
  // which row is meant.
  const payload = { id, ...fields };
  // This bypasses the repositories, the queue and `device.network`, so colleagues can write while
  // the device under test is offline. The random mutation id keeps two writes to the same row
  // apart as separate mutations.
  test.server.push([{ id: `${Math.random()}`, table, operation, payload }], 'Phone');
}

/** A row that both know, deleted here while the connection is lost. */
async function deletedOffline(table: string, fields: object = { status: 'pending' }) {
  // The fields are copied so that neither the shared default nor an object from a case table is
  // handed to the repository itself.
  const id = String((await test.repo(table).create({ ...fields })).id);
  // The five seconds let the creation reach the server while the device is still connected;
  // without them the row would be unknown there and nobody else could have changed it. The minute
  // after the deletion places whatever the caller writes next clearly later than the deletion.
  await test.time.pass(5000);
  test.device.network.online = false;
  await test.repo(table).delete(id);
  await test.time.pass(60_000);
  return id;
}

/**
 * Going online alone is not enough for a definite result, so one table is synced explicitly and
 * ten more seconds are given to whatever is queued by then. Only the named table is synced on
 * purpose, which is why tests that involve parts call this once per table, in the order they need.
 */
async function reconnect(table: string) {
  test.device.network.online = true;
  await test.time.finish(test.repo(table).sync());
  await test.time.pass(10_000);
}

it.each([
  [SETS, { status: 'pending' }, LOGGED],
  ['meal_schedules', { is_completed: false }, { is_completed: true }],
  [
    'client_notes',
    { content: 'Sleep log requested' },
    { content: 'Sleep apnoea, no maximal tests!' },
  ],
  ['tasks', { status: 'todo' }, { status: 'done' }],
  ['nutrition_plans', { is_active: false }, { is_active: true }],
])('keeps a row of %s that others have changed since it was deleted offline', async (...given) => {
  const [table, open, done] = given;
  const id = await deletedOffline(table, open);
  othersWrite(table, id, done);
  await reconnect(table);
  expect(test.server.liveRows(table)).toMatchObject([{ id, ...done }]);
  expect(await test.repo(table).getAll()).toMatchObject([{ id, ...done }]);
  expect(test.queued(table)).toEqual([]);
  // The deletion leaves the queue and becomes exactly one ledger entry, as `toMatchObject` also
  // compares the length of arrays. It is neither retried silently nor forgotten.
  expect(test.device.ledger).toMatchObject([{ row_id: id, operation: 'delete', kind: 'conflict' }]);

  // Resending is the user's answer to the question. The colleague's change is known by now, so the
  // same deletion goes through and its ledger entry disappears.
  await test.repo(table).resendUnsent(id);
  await test.time.pass(10_000);
  expect(test.server.liveRows(table)).toEqual([]);
  expect(test.device.ledger).toEqual([]);
});

// The conflict has to outlive a forced sign-out. After the new start the kept work is restored,
// but the table has not been synced on purpose, so the answer is given at a moment when the mirror
// may still lack the row that it is about.
it('deletes again what a new sign-in has not fetched yet', async () => {
  const id = await deletedOffline(SETS);
  othersWrite(SETS, id, LOGGED);
  await reconnect(SETS);
  test.device.forceSignOut();
  await test.time.finish(test.device.start());
  await test.device.restoreKeptWork();
  // The first time it is asked about what the row is by now.
  for (const _ of 'ab') {
    // The string only counts the rounds, two for its two characters. The outcome is checked after
    // the second, so a renewed question after the first is allowed, but not an endless series of
    // them.
    await test.repo(SETS).resendUnsent(id);
    await test.time.pass(60_000);
  }
  expect(test.server.liveRows(SETS)).toEqual([]);
  expect(test.device.ledger).toEqual([]);
});

// The counterpart to the conflicts above: without a foreign change the deletion must pass with no
// question. A rule that asks too often would fail here.
it('deletes what nobody has touched', async () => {
  await deletedOffline(SETS);
  await reconnect(SETS);
  expect(test.server.liveRows(SETS)).toEqual([]);
  expect(await test.repo(SETS).getAll()).toEqual([]);
  expect(test.device.ledger).toEqual([]);
});

/** A plan with one exercise, made while connected. */
async function plan() {
  // The exercise hangs on the plan only through a workout, two levels down. A search for foreign
  // changes that looked at direct parts alone would miss it, which is why `partsIn` calls itself
  // for each row it finds.
  const { id: workout_plan_id } = await test.repo('workout_plans').create({ name: 'Base' });
  const { id: workout_id } = await test.repo('workouts').create({ workout_plan_id });
  const { id } = await test.repo('workout_exercises').create({ workout_id, notes: 'Slowly' });
  await test.time.pass(5000);
  await test.time.finish(test.repo('workout_plans').sync());
  return { planId: String(workout_plan_id), workout_id, exerciseId: String(id) };
}

/**
 * Two ways to take a plan away: deleting the row, or clearing `published_at` while the row stays
 * live. Both are expected to raise the same question.
 */
const REMOVALS = {
  deletes: (id: string) => test.repo('workout_plans').delete(id),
  hides: (id: string) => test.repo('workout_plans').update(id, { published_at: null }),
};
/**
 * Both entries accept the same two arguments, so the test can call either without knowing which
 * one it needs. An added exercise needs the workout to hang on, an edited one its own id.
 */
const OTHERS = {
  adds: (workout_id: unknown) => othersWrite('workout_exercises', 'new', { workout_id }, 'create'),
  edits: (_: unknown, id: string) => othersWrite('workout_exercises', id, { notes: 'Fast' }),
};

// All four pairs of removal and foreign change. The plan row itself is not touched by the
// colleague in any of them; the conflict comes from an exercise beneath it.
it.each([
  ['deletes', 'adds'],
  ['deletes', 'edits'],
  ['hides', 'adds'],
  ['hides', 'edits'],
] as const)(
  'asks who %s a plan offline to which a colleague %s an exercise',
  async (removal, edit) => {
    const { planId, workout_id, exerciseId } = await plan();
    test.device.network.online = false;
    // Whatever the same person has done to it is no news.
    await test.repo('workout_exercises').update(exerciseId, { order_index: 2 });
    await REMOVALS[removal](planId);
    OTHERS[edit](workout_id, exerciseId);
    await test.time.pass(60_000);
    await reconnect('workout_plans');
    const [there] = test.server.liveRows('workout_plans');
    // This must be a real string before it is compared with the local row. Were the plan hidden on
    // both sides, the comparison of the two values alone would still succeed.
    expect(there?.published_at).toEqual(expect.any(String));
    expect(await test.repo('workout_plans').getAll()).toMatchObject([
      { published_at: there?.published_at },
    ]);
    // The entry names the plan, not the exercise that caused the conflict, because the plan's
    // removal is what the user has to decide on.
    expect(test.device.ledger).toMatchObject([{ row_id: planId, kind: 'conflict' }]);

    await test.repo('workout_plans').resendUnsent(planId);
    await test.time.pass(10_000);
    // A hidden plan is still a live row, with `published_at` null, while a deleted one is missing
    // from the list. Filtering by the field lets one expectation cover both kinds of removal.
    const shown = test.server.liveRows('workout_plans').filter((row) => row.published_at);
    expect(shown).toEqual([]);
    expect(test.device.ledger).toEqual([]);
  },
);

// Own edits lie on both sides of the removal, one before it and one after. The exercises are
// reconnected first, so the server may hold a newer version of the exercise by the time the plan's
// removal is examined. That version comes from the same person and must not count as a
// colleague's.
it.each(['deletes', 'hides'] as const)(
  'asks nobody who %s a plan that only they have edited',
  async (removal) => {
    const { planId, exerciseId } = await plan();
    test.device.network.online = false;
    await test.repo('workout_exercises').update(exerciseId, { notes: 'Fast' });
    await REMOVALS[removal](planId);
    await test.repo('workout_exercises').update(exerciseId, { notes: 'Slowly again' });
    await test.time.pass(60_000);
    await reconnect('workout_exercises');
    await reconnect('workout_plans');
    const shown = test.server.liveRows('workout_plans').filter((row) => row.published_at);
    expect(shown).toEqual([]);
    expect(test.device.ledger).toEqual([]);
  },
);

// The two tables are pulled at different times: the exercises first, the colleague's edit five
// seconds later, and the plans another five seconds after that. The plan is therefore fresher than
// the edit while its exercises are older. What the deletion knew has to be measured by the part
// that lags behind, or the edit would be lost unnoticed.
it('asks who deletes a plan while the pull of its exercises still lacks an edit', async () => {
  const { planId, exerciseId } = await plan();
  await test.time.finish(test.repo('workout_exercises').sync());
  await test.time.pass(5000);
  othersWrite('workout_exercises', exerciseId, { notes: 'Fast' });
  await test.time.pass(5000);
  await test.time.finish(test.repo('workout_plans').sync());
  test.device.network.online = false;
  await test.repo('workout_plans').delete(planId);
  await reconnect('workout_plans');
  expect(test.server.liveRows('workout_plans')).toMatchObject([{ id: planId }]);
  expect(test.device.ledger).toMatchObject([{ row_id: planId, kind: 'conflict' }]);
});

/**
 * Each entry names a table, the table of its parts, and the column by which a part points to its
 * whole. `as const` keeps them as tuples of three, so they can be spread into the parameters of
 * `wholeWithParts`.
 */
const WHOLES = [
  ['kb_courses', 'kb_modules', 'course_id'],
  ['workouts', 'workout_exercises', 'workout_id'],
  ['supplement_plans', 'supplement_plan_items', 'plan_id'],
] as const;

/**
 * Makes one row with three parts, one for each character of the string, and pulls both tables once
 * they are stored. The counts of three and four in the tests below rest on this number.
 */
async function wholeWithParts(whole: string, part: string, column: string) {
  const id = String((await test.repo(whole).create({})).id);
  for (const _ of 'abc') await test.repo(part).create({ [column]: id });
  await test.time.pass(60_000);
  for (const table of [whole, part]) await test.time.finish(test.repo(table).sync());
  return id;
}

// Eight cases: three in which the whole is changed while the device is offline, three with it
// online, and two in which only a part is changed. `slice(1)` leaves the courses out of the last
// group.
it.each([
  ...WHOLES.map((each) => [...each, 'has changed it', 'offline'] as const),
  ...WHOLES.map((each) => [...each, 'has changed it', 'online'] as const),
  ...WHOLES.slice(1).map((each) => [...each, 'has changed a part', 'online'] as const),
])(
  'keeps a row of %s with all its %s (%s), and asks once, if a colleague %s (%s)',
  async (...given) => {
    const [whole, part, column, change, connection] = given;
    test.server.heldBackMs = 15_000;
    const id = await wholeWithParts(whole, part, column);
    const partId = String(test.server.liveRows(part)[0]?.id);
    // One payload serves every table of the group, so it carries two possible text columns at
    // once.
    if (change === 'has changed it') othersWrite(whole, id, { name: 'New', title: 'New' });
    else othersWrite(part, partId, { notes: 'New', comment: 'New' });
    test.device.network.online = connection === 'online';
    // A fourth part is added just before the deletion. It makes the later counts 3 + 1 = 4, so the
    // test also notices if keeping the whole brings back the older parts but drops what was
    // written here last.
    await test.repo(part).create({ [column]: id });
    await test.repo(whole).delete(id);
    await test.time.pass(60_000);
    test.device.network.online = true;
    await test.time.pass(300_000);
    expect(test.server.liveRows(whole)).toMatchObject([{ id }]);
    expect(test.server.liveRows(part)).toHaveLength(4);
    expect(await test.repo(part).getAll()).toHaveLength(4);
    // One entry for the whole, although four parts were to go with it. The question is asked once
    // per deletion and not once per row.
    expect(test.device.ledger).toMatchObject([{ row_id: id, kind: 'conflict' }]);

    await test.repo(whole).resendUnsent(id);
    await test.time.pass(60_000);
    expect(test.server.liveRows(whole)).toEqual([]);
    expect(test.server.liveRows(part)).toEqual([]);
    expect(test.device.ledger).toEqual([]);
  },
);

// Fields are merged one by one. Offline the exercise gets the notes `Slowly` and position 5, and
// five seconds later a colleague sets position 7. The renamed workout then stops the deletion, and
// the exercise must come back with the own notes and the later position 7, not as it was before
// the offline edit.
it('brings an exercise back as it was edited before its workout was deleted', async () => {
  const id = await wholeWithParts(...WHOLES[1]);
  const exercises = test.repo('workout_exercises');
  const exerciseId = String(test.server.liveRows('workout_exercises')[0]?.id);
  test.device.network.online = false;
  await exercises.update(exerciseId, { notes: 'Slowly', order_index: 5 });
  await test.time.pass(5000);
  othersWrite('workout_exercises', exerciseId, { order_index: 7 });
  othersWrite('workouts', id, { name: 'Legs' });
  await test.time.pass(5000);
  await test.repo('workouts').delete(id);
  await reconnect('workouts');
  await test.time.pass(60_000);
  const edited = { id: exerciseId, notes: 'Slowly', order_index: 7 };
  expect(test.server.rows('workout_exercises').get(exerciseId)).toMatchObject(edited);
  expect(await exercises.getById(exerciseId)).toMatchObject(edited);
});

// A whole and its parts go in one piece. The server refuses mutations of the whole's table only,
// so parts that were sent by themselves would be accepted and vanish. All three still being there,
// on the server and locally, shows that they share the fate of the whole.
it.each(WHOLES)('deletes with a row of %s its %s (%s), or nothing', async (...given) => {
  const [whole, part] = given;
  const id = await wholeWithParts(...given);
  test.server.judge = ({ table }) => (table === whole ? { code: 'permission_denied' } : null);
  await test.repo(whole).delete(id);
  await test.time.pass(60_000);
  expect(test.server.liveRows(part)).toHaveLength(3);
  expect(await test.repo(part).getAll()).toHaveLength(3);

  // The second attempt is accepted by the server, but a single disk fault hits the device when it
  // tries to record that. The ten minutes after the fault is cleared leave room for another try,
  // which has to end with the parts gone here too and not with them brought back.
  test.server.judge = () => null;
  await test.repo(whole).delete(id);
  // Stored there, the deletion can't be settled here.
  test.device.diskFaults = 1;
  await test.time.pass(60_000);
  test.device.diskFaults = 0;
  await test.time.pass(600_000);
  expect(test.server.liveRows(part)).toEqual([]);
  expect(await test.repo(part).getAll()).toEqual([]);
});

// With 60 seconds held back, the course is still live 15 seconds after its deletion, so the
// deletion is waiting. Signing out must not sit out the rest: the last check comes 15 + 40 = 55
// seconds after the deletion, before the full minute is over, and by then both queues have to be
// empty.
it('sends at a sign-out what was deleted a moment ago', async () => {
  test.server.heldBackMs = 60_000;
  const { id } = await test.repo('kb_courses').create({});
  await test.repo('kb_modules').create({ course_id: id });
  await test.time.pass(120_000);
  await test.repo('kb_courses').delete(String(id));
  await test.time.pass(15_000);
  expect(test.server.liveRows('kb_courses')).toHaveLength(1);
  // The promise is deliberately not awaited, because the clock has to be moved on the next line
  // for the draining to get anywhere.
  void test.device.service.drainOutbox('logout');
  await test.time.pass(40_000);
  expect([...test.queued('kb_courses'), ...test.queued('kb_modules')]).toEqual([]);
  expect(test.server.liveRows('kb_modules')).toEqual([]);
});

// The colleague's text is ten seconds old when the note is deleted, less than the 15 seconds held
// back, so this device may not have been shown it yet. The deletion has to find out about it
// before it takes effect.
it('keeps what a colleague has stored just before the deletion', async () => {
  test.server.heldBackMs = 15_000;
  const repo = test.repo('client_notes');
  const id = String((await repo.create({ content: 'Sleeps well' })).id);
  await test.time.pass(60_000);
  othersWrite('client_notes', id, { content: 'No maximal tests!' });
  await test.time.pass(10_000);
  await repo.delete(id);
  await test.time.pass(60_000);
  expect(test.server.liveRows('client_notes')).toMatchObject([{ content: 'No maximal tests!' }]);
  expect(test.device.ledger).toMatchObject([{ row_id: id, operation: 'delete', kind: 'conflict' }]);
});

// The own edit does not get through and stays on top of the colleague's text, so after the pull
// the user still sees `Sleeps badly`. The mirror has received the foreign text, but the person who
// deletes the note has not seen it. Having pulled a version must therefore not count as having
// known it.
it('keeps what a colleague has stored beneath an edit whose answer was lost before the deletion', async () => {
  const repo = test.repo('client_notes');
  const id = String((await repo.create({ content: 'Sleeps well' })).id);
  await test.time.pass(5000);
  test.device.network.weather = { ...FAIR, arrives: 0, lost: 1 };
  await repo.update(id, { content: 'Sleeps badly' });
  await test.time.pass(5000);
  othersWrite('client_notes', id, { content: 'No maximal tests!' });
  test.device.network.weather = FAIR;
  await test.time.finish(repo.pullFromServer());
  expect(await repo.getAll()).toMatchObject([{ content: 'Sleeps badly' }]);
  await repo.delete(id);
  await test.time.pass(300_000);
  expect(test.server.liveRows('client_notes')).toMatchObject([{ content: 'No maximal tests!' }]);
  expect(test.device.ledger).toMatchObject([{ row_id: id, operation: 'delete', kind: 'conflict' }]);
});

// No time passes between the colleague's write and the three own steps, so the first edit is still
// under way when the text is replaced and the note deleted. The foreign text must survive both the
// replacement and the deletion, which is why `Sleeps badly` is not what the server ends up with.
it("keeps a colleague's text that was replaced and deleted here while another edit was on its way", async () => {
  const repo = test.repo('client_notes');
  const id = String((await repo.create({ content: 'Sleeps well' })).id);
  await test.time.pass(5000);
  othersWrite('client_notes', id, { content: 'No maximal tests!' });
  await repo.update(id, { category: 'health' });
  await repo.update(id, { content: 'Sleeps badly' });
  await repo.delete(id);
  await test.time.pass(60_000);
  expect(test.server.liveRows('client_notes')).toMatchObject([{ content: 'No maximal tests!' }]);
  expect(test.device.ledger).toMatchObject([{ row_id: id, operation: 'delete', kind: 'conflict' }]);
});

// The set starts with 8 repetitions and 40 kg, and a colleague's note turns its deletion into a
// question. Then 10 repetitions are entered offline while the colleague sets 12 and 60 kg, and
// later 70 kg. Resending may bring back only what was typed here, the 10; sending the 50 or 60 kg
// along from an older copy of the row would overwrite the 70.
it('puts back no older figure of a colleague with an edit that is applied again after a question', async () => {
  const repo = test.repo(SETS);
  const id = String((await repo.create({ actual_reps: 8, actual_weight_kg: 40 })).id);
  await test.time.pass(5000);
  othersWrite(SETS, id, { notes: 'Knee hurts' });
  await repo.update(id, { status: 'completed' });
  await repo.update(id, { actual_weight_kg: 50 });
  await repo.delete(id);
  await test.time.pass(60_000);
  test.device.network.online = false;
  await repo.update(id, { actual_reps: 10 });
  othersWrite(SETS, id, { actual_reps: 12, actual_weight_kg: 60 });
  await reconnect(SETS);
  othersWrite(SETS, id, { actual_weight_kg: 70 });
  await reconnect(SETS);
  await repo.resendUnsent(id);
  await test.time.pass(60_000);
  expect(test.server.liveRows(SETS)).toMatchObject([{ actual_reps: 10, actual_weight_kg: 70 }]);
});

it('shows no new row that a colleague had deleted before its author could sign in again', async () => {
  const { tableClient } = test.repo('client_notes');
  // Bound before the spy takes the method's place, so that the replacement can still reach the
  // real one.
  const push = tableClient.pushBatch.bind(tableClient);
  vi.spyOn(tableClient, 'pushBatch').mockImplementationOnce(async (...request) => {
    // The real push comes first and the failure after it: the server has stored the row, while the
    // device believes that the request failed and keeps the creation for another try.
    await push(...request);
    test.device.network.online = false;
    throw new TypeError('fetch failed');
  });
  const { id } = await test.repo('client_notes').create({ content: 'Sleeps well' });
  await test.time.pass(5000);
  test.device.forceSignOut();
  othersWrite('client_notes', String(id), {}, 'delete');
  test.device.network.online = true;
  await test.time.finish(test.device.start());
  await test.time.finish(test.repo('client_notes').sync());
  // A kept row can hold several changes, which `queuedChanges` unfolds into one list. Here the
  // creation is the only one, hence the 1 that adopting it returns. Sending it again must not make
  // the deleted note visible here.
  const kept = test.store.takeKeptOutbox(USER).rows.flatMap(({ row }) => queuedChanges(row));
  expect(test.repo('client_notes').adoptKeptChanges(kept)).toBe(1);
  await reconnect('client_notes');
  expect(await test.repo('client_notes').getAll()).toEqual([]);
});

// Not every foreign change is worth a question. The goal has linked metrics and its value moves
// from 80 to 79, and the exercise only changes its position; both removals go through. A change of
// an exercise's notes, as in `OTHERS.edits`, does stop one.
it('asks nobody about a new measurement or another order', async () => {
  const linked = { linked_metric_keys: '["weight"]', current_value: 80 };
  const goalId = await deletedOffline('client_goals', linked);
  othersWrite('client_goals', goalId, { current_value: 79 });
  await reconnect('client_goals');
  const { planId, exerciseId } = await plan();
  test.device.network.online = false;
  await test.repo('workout_plans').delete(planId);
  othersWrite('workout_exercises', exerciseId, { order_index: 2 });
  await reconnect('workout_plans');
  expect(test.server.liveRows('client_goals')).toEqual([]);
  expect(test.server.liveRows('workout_plans')).toEqual([]);
  expect(test.device.ledger).toEqual([]);
});

// Two chains that begin offline. The goal is created and deleted before it was ever sent, so its
// milestone must not stay queued below a parent that nobody can see. The task is renamed, deleted
// and restored, and has to arrive live with its last title and without a dead letter for its
// comment.
it('leaves nothing waiting below what was made and deleted offline, and restores it with that', async () => {
  test.device.network.online = false;
  const goalId = String((await test.repo('client_goals').create({ title: 'Ten pull-ups' })).id);
  await test.repo('goal_milestones').create({ goal_id: goalId });
  await test.repo('client_goals').delete(goalId);
  const taskId = String((await test.repo('tasks').create({ title: 'Call' })).id);
  await test.repo('task_comments').create({ task_id: taskId, content: 'First Felix' });
  await test.repo('tasks').update(taskId, { title: 'Call Aylin' });
  await test.repo('tasks').delete(taskId);
  await test.repo('tasks').update(taskId, { deleted_at: null });
  for (const table of ['client_goals', 'goal_milestones', 'tasks']) await reconnect(table);
  expect(test.queued('goal_milestones')).toEqual([]);
  expect(test.device.ledger).toEqual([]);
  expect(test.heard('sync:dead-letter')).toEqual([]);
  expect(test.server.liveRows('tasks')).toMatchObject([{ title: 'Call Aylin' }]);
  // Not for a moment has anybody seen it.
  const goals = test.server.applied.filter(({ mutation }) => mutation.table === 'client_goals');
  // Exactly one mutation of the goal reaches the server, and it already carries `deleted_at`:
  // creation and deletion have become one.
  expect(goals).toMatchObject([{ mutation: { payload: { deleted_at: expect.any(String) } } }]);
});

// The server holds the same `LOGGED` values that stop a deletion in the first test, but here this
// device wrote them. Work that the same person has entered and taken back is no reason to ask.
it('deletes a set that its trainer had logged by mistake, and reopened to remove it', async () => {
  const repo = test.repo(SETS);
  const id = String((await repo.create({ status: 'pending' })).id);
  await test.time.pass(5000);
  await repo.update(id, LOGGED);
  await test.time.pass(5000);
  test.device.network.online = false;
  await repo.update(id, { status: 'pending', completed_at: null });
  await repo.delete(id);
  await test.time.pass(60_000);
  await reconnect(SETS);
  expect(test.server.liveRows(SETS)).toEqual([]);
  expect(test.device.ledger).toEqual([]);
});

// The deletion fails at first, the colleague logs the set 30 seconds later, and the network
// recovers after 35 more. Whatever was checked before the first attempt is thus over a minute old
// when a retry can succeed, so a retry needs a fresh look at the row.
it('keeps what was done before a deletion whose first request was lost on its way', async () => {
  const id = String((await test.repo(SETS).create({ status: 'pending' })).id);
  await test.time.pass(5000);
  test.device.network.weather = { ...FAIR, arrives: 0, lost: 1 };
  await test.repo(SETS).delete(id);
  await test.time.pass(30_000);
  othersWrite(SETS, id, LOGGED);
  await test.time.pass(35_000);
  test.device.network.weather = FAIR;
  await test.time.pass(300_000);
  expect(test.server.liveRows(SETS)).toMatchObject([{ id, ...LOGGED }]);
  expect(await test.repo(SETS).getAll()).toMatchObject([{ id, ...LOGGED }]);
});

// In the `full` case the mirror already holds the logged set when the deletion is adopted.
// Compared with that mirror alone, nothing would look new; the deletion has to be judged by what
// was known when it was made. `besideMirror` records such a case by setting `overtaken` to the
// time of the newer row.
it.each(['empty', 'full'])(
  'keeps it over a sign-out that ends with the mirror %s',
  async (mirror) => {
    const id = await deletedOffline(SETS);
    const { device } = test;
    device.forceSignOut();
    othersWrite(SETS, id, LOGGED);
    device.network.online = true;
    await test.time.finish(device.start());
    if (mirror === 'full') await test.time.finish(test.repo(SETS).sync());
    const kept = test.store.takeKeptOutbox(USER).rows.flatMap(({ row }) => queuedChanges(row));
    expect(test.repo(SETS).adoptKeptChanges(kept)).toBe(1);
    await reconnect(SETS);
    expect(test.server.liveRows(SETS)).toMatchObject([{ id, ...LOGGED }]);
    expect(await test.repo(SETS).getAll()).toMatchObject([{ id, ...LOGGED }]);
  },
);

// Every pull is answered with 403, so the device cannot learn what has become of the row. Waiting
// for a successful pull would keep the deletion queued for good; it is sent instead, and the
// server decides.
it('leaves it to the server whether a row is deleted that the user may not see any more', async () => {
  await deletedOffline(SETS);
  const refusal = new SyncHttpError('Forbidden', 403);
  vi.spyOn(test.repo(SETS).tableClient, 'sync').mockRejectedValue(refusal);
  test.device.network.online = true;
  await test.time.pass(300_000);
  expect(test.server.liveRows(SETS)).toEqual([]);
  expect(test.queued(SETS)).toEqual([]);
});

// Here the refusal is a 422 and comes only once. Unlike the lasting 403 above, it must not be
// taken as leave to delete without looking: the next pull works and reveals the colleague's text.
it('keeps what a colleague has stored when a gateway refuses the pull before the deletion', async () => {
  const id = await deletedOffline('client_notes', { content: 'Sleeps well' });
  const { tableClient } = test.repo('client_notes');
  vi.spyOn(tableClient, 'sync').mockRejectedValueOnce(new SyncHttpError('Refused', 422));
  othersWrite('client_notes', id, { content: 'No maximal tests!' });
  test.device.network.online = true;
  await test.time.pass(300_000);
  expect(test.server.liveRows('client_notes')).toMatchObject([{ content: 'No maximal tests!' }]);
  expect(test.device.ledger).toMatchObject([{ row_id: id, operation: 'delete', kind: 'conflict' }]);
});

// While pulls fail with 503, set 1 stays because its deletion cannot be checked, but set 2 must
// not queue up behind it. Once pulls work again, the deletion follows.
it('sends other changes while a deletion waits for pulls that fail', async () => {
  const repo = test.repo(SETS);
  const { id } = await repo.create({ set_number: 1 });
  await test.time.pass(5000);
  const pull = vi.spyOn(repo.tableClient, 'sync');
  pull.mockRejectedValue(new SyncHttpError('Busy', 503));
  await repo.delete(String(id));
  await repo.create({ set_number: 2 });
  await test.time.pass(600_000);
  expect(test.server.liveRows(SETS)).toMatchObject([{ set_number: 1 }, { set_number: 2 }]);
  // Fewer than 20 pulls in 600 seconds means more than 30 seconds between them on average, so the
  // waiting deletion must not keep hammering a busy server.
  expect(pull.mock.calls.length).toBeLessThan(20);
  pull.mockRestore();
  await test.time.pass(600_000);
  expect(test.server.liveRows(SETS)).toMatchObject([{ set_number: 2 }]);
});

// The creation has not got through when the item is deleted, and for the following hour every pull
// fails. In the test above a failing pull leaves a known row live; here that would mean that a
// retried creation puts a dose in front of the client and its deletion then gets stuck.
it('shows a client no dose that was deleted before it arrived, where it could not be taken back', async () => {
  const repo = test.repo('supplement_plan_items');
  test.device.network.weather = { ...FAIR, arrives: 0, lost: 1 };
  const { id } = await repo.create({});
  await test.time.pass(5000);
  await repo.delete(String(id));
  await test.time.pass(60_000);
  test.device.network.weather = FAIR;
  vi.spyOn(repo.tableClient, 'sync').mockRejectedValue(new SyncHttpError('Busy', 503));
  await test.time.pass(3_600_000);
  expect(test.server.liveRows('supplement_plan_items')).toEqual([]);
});

// With `lost` the creation does not reach the server; with `responseLost` it does, but the device
// does not hear of it. The device cannot tell the two apart, so what it sends next has to be right
// for both.
it.each(['lost', 'responseLost'] as const)(
  'shows nobody again what was deleted here after its first request was %s',
  async (fate) => {
    test.server.heldBackMs = 15_000;
    const repo = test.repo('supplement_plan_items');
    test.device.network.weather = { ...FAIR, arrives: 0, [fate]: 1 };
    const { id } = await repo.create({ name: 'Iron' });
    await test.time.pass(5000);
    await repo.delete(String(id));
    await test.time.pass(50_000);
    const shown: number[] = [];
    test.server.onWrite = () => shown.push(test.server.liveRows('supplement_plan_items').length);
    test.device.network.weather = FAIR;
    await test.time.pass(120_000);
    // The hook is set just before the network recovers, so it counts live rows only for the writes
    // from then on. A list of exactly one zero means a single write that leaves nothing visible; a
    // creation followed by a separate deletion would give more entries.
    expect(shown).toEqual([0]);
    expect(test.queued('supplement_plan_items')).toEqual([]);
  },
);

// The template has arrived, but its answer was lost, so the device still regards the creation as
// unsent while a colleague renames it. It is restored eight seconds after the deletion, within the
// 15 seconds held back. Sending the creation again must not put the old name `Strength` over the
// colleague's.
it("keeps a colleague's edit of a new template that is deleted and brought back", async () => {
  const table = 'workout_templates';
  test.server.heldBackMs = 15_000;
  const repo = test.repo(table);
  test.device.network.weather = { ...FAIR, arrives: 0, responseLost: 1 };
  const id = String((await repo.create({ name: 'Strength' })).id);
  await test.time.pass(5000);
  othersWrite(table, id, { name: 'Strength for beginners' });
  await test.time.pass(5000);
  test.device.network.weather = FAIR;
  await repo.delete(id);
  await test.time.pass(8000);
  await repo.update(id, { deleted_at: null });
  await test.time.pass(60_000);
  expect(test.server.liveRows(table)).toMatchObject([{ name: 'Strength for beginners' }]);
  expect(await repo.getAll()).toMatchObject([{ name: 'Strength for beginners' }]);
});

it.each([
  ['once', []],
  ['again after an edit', [{ deleted_at: null }, { name: 'Power' }]],
])(
  "keeps a colleague's edit of a template that first arrived deleted and comes back %s",
  async (...given) => {
    const [, edits] = given;
    const table = 'workout_templates';
    test.device.network.weather = { ...FAIR, arrives: 0, lost: 1 };
    const { id } = await test.repo(table).create({ name: 'Strength', description: 'Heavy' });
    await test.time.pass(5000);
    await test.repo(table).delete(String(id));
    test.device.network.weather = FAIR;
    // The device goes down at the very moment the server writes, so the row is stored there
    // already deleted while the device has no record of an answer. The hook is cleared before the
    // restart; otherwise the next write would bring the device down again.
    test.server.onWrite = () => test.device.crash();
    await test.time.pass(120_000);
    test.server.onWrite = () => undefined;
    othersWrite(table, String(id), { description: 'For beginners', deleted_at: null });
    await test.device.start();
    // Fetched again after the restart, since a repository from before the crash would belong to
    // the device that went down.
    const repo = test.repo(table);
    for (const edit of edits) await repo.update(String(id), edit);
    if (edits.length > 0) await repo.delete(String(id));
    await repo.update(String(id), { deleted_at: null });
    await test.time.pass(120_000);
    await test.time.finish(repo.sync());
    // The name is this user's in both cases, `Strength` as created or `Power` after the edit. The
    // description is the colleague's in both: `Heavy` was only part of the creation and must not
    // return with it.
    const kept = { name: edits.length > 0 ? 'Power' : 'Strength', description: 'For beginners' };
    expect(test.server.liveRows(table)).toMatchObject([kept]);
    expect(await repo.getAll()).toMatchObject([kept]);
    expect(test.device.ledger).toEqual([]);
  },
);

// For a minute the server answers everything with an unknown error. That is no verdict on the
// task, so creation, new title and restoration must stay queued and arrive once the server answers
// normally.
it('restores a task that had never arrived, though the server first gives no clear answer', async () => {
  const repo = test.repo('tasks');
  test.device.network.weather = { ...FAIR, arrives: 0, lost: 1 };
  const id = String((await repo.create({ title: 'Call' })).id);
  await test.time.pass(5000);
  await repo.update(id, { title: 'Call Aylin' });
  await repo.delete(id);
  await repo.update(id, { deleted_at: null });
  test.device.network.weather = FAIR;
  test.server.judge = () => ({ code: 'unknown_error' });
  await test.time.pass(60_000);
  test.server.judge = () => null;
  await test.time.pass(600_000);
  expect(test.server.liveRows('tasks')).toMatchObject([{ title: 'Call Aylin' }]);
});

// Both rows belong to the same contract, and the second is created by mistake and deleted before
// it got through. Were it to appear live even briefly, the client could lose the first row or see
// two. So the state is recorded at every write and not only at the end.
it.each([
  ['trainer', 'client_trainer_assignments', { assigned_at: '2026-03-02' }],
  ['nutrition plan', PLANS, { is_active: true }],
])('leaves a client their %s while one is deleted whose request was lost', async (...given) => {
  const [, table, fields] = given;
  test.server.heldBackMs = 15_000;
  const repo = test.repo(table);
  const row = { ...fields, client_contract_id: 'contract' };
  const { id } = await repo.create(row);
  await test.time.pass(60_000);
  test.device.network.weather = { ...FAIR, arrives: 0, lost: 1 };
  const mistake = await repo.create(row);
  await test.time.pass(5000);
  await repo.delete(String(mistake.id));
  if (table === PLANS) await repo.update(String(id), { is_active: true });
  test.device.network.weather = FAIR;
  const seen: unknown[] = [];
  test.server.onWrite = () => seen.push(test.server.liveRows(table));
  await test.time.pass(300_000);
  // Without this check an empty list would let the loop below pass without having compared
  // anything.
  expect(seen.length).toBeGreaterThan(0);
  for (const rows of seen) expect(rows).toMatchObject([{ id, ...fields }]);
});

// The first pull brings the colleague's edit, which would justify a question, and the second
// brings the colleague's own deletion. Both sides then want the same, so the waiting deletion has
// to be dropped together with its question.
it('asks nobody about a row that whoever has changed it has deleted as well', async () => {
  const id = await deletedOffline(SETS);
  othersWrite(SETS, id, LOGGED);
  test.device.network.online = true;
  await test.time.finish(test.repo(SETS).pullFromServer());
  othersWrite(SETS, id, {}, 'delete');
  await test.time.finish(test.repo(SETS).pullFromServer());
  await reconnect(SETS);
  expect(test.queued(SETS)).toEqual([]);
  expect(test.device.ledger).toEqual([]);
});

// The deletion is stored, but the device sees only a failed request and keeps it for another try.
// Meanwhile a colleague restores the template. The repeated deletion is older than that decision
// and must not hide the row here again.
it('shows what a colleague has restored after a deletion whose answer was lost', async () => {
  const repo = test.repo('workout_templates');
  const id = String((await repo.create({ name: 'Legs' })).id);
  await test.time.pass(5000);
  const push = repo.tableClient.pushBatch.bind(repo.tableClient);
  vi.spyOn(repo.tableClient, 'pushBatch').mockImplementationOnce(async (...request) => {
    await push(...request);
    test.device.network.online = false;
    throw new TypeError('fetch failed');
  });
  await repo.delete(id);
  await test.time.pass(60_000);
  expect(test.server.liveRows('workout_templates')).toEqual([]);
  othersWrite('workout_templates', id, { deleted_at: null });
  await reconnect('workout_templates');
  expect(await repo.getAll()).toMatchObject([{ id }]);
});

// Two texts are written offline: one in a new part and one as an edit of a part that the server
// knows. The last column says whether the queue is sent before or after the device has pulled the
// deletion, as either side may discover it first.
it.each([
  ['a goal', 'client_goals', 'goal_milestones', 'goal_id', 'description', 'before'],
  ['a task', 'tasks', 'task_comments', 'task_id', 'content', 'after'],
  [
    'a custom field',
    'custom_field_definitions',
    'custom_field_values',
    'field_definition_id',
    'value',
    'before',
  ],
  ['supplements', 'supplement_plans', 'supplement_plan_items', 'plan_id', 'name', 'before'],
  ['a plan', 'workout_plans', 'workout_exercises', 'workout_id', 'notes', 'before'],
  ['a plan', 'workout_plans', 'workout_exercises', 'workout_id', 'notes', 'after'],
] as const)(
  'hands back once what was written offline in %s that a colleague has deleted (%s, %s, %s, %s), sent %s that is known',
  async (_, whole, part, column, text, sent) => {
    const id = String((await test.repo(whole).create({})).id);
    const day = { workout_plan_id: id };
    const isPlan = whole === 'workout_plans';
    // For plans the parts hang on a workout in between, so the deleted row is two levels above the
    // text that has to be rescued.
    const within = { [column]: isPlan ? (await test.repo('workouts').create(day)).id : id };
    const known = await test.repo(part).create({ ...within, [text]: 'Warm up first' });
    await test.time.pass(5000);
    test.device.network.online = false;
    await test.repo(part).create({ ...within, [text]: 'Mind the left knee' });
    await test.repo(part).update(String(known.id), { [text]: 'Warm up for long' });
    othersWrite(whole, id, {}, 'delete');
    await test.time.pass(60_000);
    test.device.network.online = true;
    if (sent === 'after') await test.time.finish(test.repo(whole).pullFromServer());
    // The table of the parts is synced both before and after the whole. That gives a text two
    // chances to be handed back, and the exact list below fails if it comes twice.
    for (const table of [part, whole, part]) await reconnect(table);
    const letters = test.heard('sync:dead-letter') as SyncDeadLetterEvent[];
    const words = letters.map((letter) => letter.text).sort();
    expect(words).toEqual(['Mind the left knee', 'Warm up for long']);
    expect(test.queued(part)).toEqual([]);
    expect(test.device.ledger).toEqual([]);
  },
);

// The queue is copied before the sign-out and adopted only after the goals have been pulled anew
// and the mark has been set, to the simulated time. By then the goal is known to be gone, so its
// milestone comes back as text and does not wait for a parent.
it('hands back after a forced sign-out what had been added to a goal that is deleted by then', async () => {
  const goals = test.repo('client_goals');
  const goal_id = String((await goals.create({ title: 'Run' })).id);
  await test.time.pass(5000);
  test.device.network.online = false;
  await test.repo('goal_milestones').create({ goal_id, description: 'Mind the left knee' });
  const kept = test.queued('goal_milestones');
  test.device.forceSignOut();
  othersWrite('client_goals', goal_id, {}, 'delete');
  await test.time.pass(60_000);
  test.device.network.online = true;
  await test.device.start();
  await test.time.finish(test.repo('client_goals').pullFromServer());
  test.store.setSyncCursor(RECORDS_FETCHED_MARK, new Date(test.time.now()).toISOString());
  test.repo('goal_milestones').adoptKeptChanges(kept);
  await reconnect('goal_milestones');
  expect(test.heard('sync:dead-letter')).toMatchObject([{ text: 'Mind the left knee' }]);
});

it('hands back what was added to the first goal since a sign-in while a colleague deleted it', async () => {
  test.device.forceSignOut();
  await test.device.signIn();
  const goal_id = String((await test.repo('client_goals').create({})).id);
  await test.time.pass(5000);
  othersWrite('client_goals', goal_id, {}, 'delete');
  await test.repo('goal_milestones').create({ goal_id, description: 'Mind the left knee' });
  await test.time.pass(5000);
  await test.repo('client_goals').update(goal_id, { title: 'Run' });
  await test.time.pass(60_000);
  const texts = test
    .heard('sync:dead-letter')
    .map((letter) => (letter as SyncDeadLetterEvent).text);
  // Not sorted, unlike above: the goal's own text comes first and that of its milestone second,
  // although the milestone was written earlier.
  expect(texts).toEqual(['Run', 'Mind the left knee']);
});

// The milestone is refused for missing consent and waits in the ledger. When the pull shows that
// its goal is gone, the decision has lost its object: the entry is removed and the text handed
// back with the code `parent_dropped`.
it('hands back what waited for a decision in a goal that a colleague deletes', async () => {
  const goal_id = String((await test.repo('client_goals').create({})).id);
  await test.time.pass(5000);
  test.server.judge = () => ({ code: 'permission_denied', permission_reason: 'consent_missing' });
  await test.repo('goal_milestones').create({ goal_id, description: 'Mind the left knee' });
  await test.time.pass(5000);
  expect(test.device.ledger).toHaveLength(1);
  test.server.judge = () => null;
  othersWrite('client_goals', goal_id, {}, 'delete');
  await test.time.finish(test.repo('client_goals').pullFromServer());
  expect(test.device.ledger).toEqual([]);
  expect(test.heard('sync:dead-letter')).toMatchObject([
    { text: 'Mind the left knee', code: 'parent_dropped' },
  ]);
  await test.time.pass(60_000);
  // The server would accept the milestone by now, so its absence shows that the waiting change was
  // really withdrawn.
  expect(test.server.liveRows('goal_milestones')).toEqual([]);
});

// The text sits deep inside a JSON column, and `of` builds that column around a single sentence.
// The inner ids `m` and `q` stay the same, so the second value is an edit of the same element.
// Only the new sentence may come back, not the surrounding structure.
it.each([
  ['nutrition_plans', 'data', (notes: string) => ({ meals: [{ id: 'm', name: 'Lunch', notes }] })],
  [
    'surveys',
    'configuration',
    (title: string) => ({ pages: [{ elements: [{ id: 'q', title }] }] }),
  ],
])('hands back what was written within a row of %s that is gone', async (table, column, of) => {
  const id = String((await test.repo(table).create({ [column]: of('How do you sleep?') })).id);
  await test.time.pass(5000);
  test.device.network.online = false;
  await test.repo(table).update(id, { [column]: of('How long do you sleep?') });
  othersWrite(table, id, {}, 'delete');
  await test.time.pass(60_000);
  await reconnect(table);
  expect(test.heard('sync:dead-letter')).toMatchObject([{ text: 'How long do you sleep?' }]);
});

// Pulls of one table fail with 500 throughout, while the others work. Unlike the 503 on a row's
// own table further up, this must not hold anything back: within a minute the mistaken plan is
// gone and the new one stored. The local `plan` is a plain object that hides the helper of the
// same name.
it('lets new plans and deletions through while the server fails on one of their tables', async () => {
  const repo = test.repo('workout_plans');
  const plan = { user_id: USER, is_active: true, start_date: '2026-01-01' };
  const [old, mistake] = [await repo.create(plan), await repo.create(plan)];
  await test.time.pass(3 * DAY_MS);
  const pull = test.server.pull.bind(test.server);
  test.server.pull = (table, options) => {
    if (table === 'progression_rules') throw new SyncHttpError('Broken', 500);
    return pull(table, options);
  };
  await repo.update(String(old.id), { end_date: '2026-12-31' });
  await repo.delete(String(mistake.id));
  const next = await repo.create(plan);
  await test.time.pass(60_000);
  const live = test.server.liveRows('workout_plans').map(({ id }) => id);
  expect(live).toEqual([old.id, next.id]);
});
