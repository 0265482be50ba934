/*
 * Writes through the repositories of a simulated device and checks what is left behind: the row in
 * the local mirror, the change queued for the server, the events that windows hear and what the
 * server stores in the end. Rows put in with test.store.storeRows are in the mirror without being
 * queued, and those set in test.server.rows are known to the server alone until a pull. Time moves
 * when a test lets it pass, so the tests decide whether a change is still waiting or has been
 * sent. Sign-outs, crashes and refusals by the server are played the same way.
 */
import { addDays, DAY_MS, dateOnly } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { isPastRow, pastRowId } from '@shared/days/past-rows';
import { isWaiting, withWaiting } from '@shared/nutrition/waiting-plan';
import { isTableName } from '@shared/sdk/schema/tables';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { notifyHealthPurge } from '../../persistence/health/purge-listeners';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import { queuedChanges } from '../../persistence/store/queued-changes';
import { queryStepsOf } from '../../persistence/testing/query-steps';
import { startWaitingPlans } from '../../sync/start-waiting-plans';
import { SyncHttpError } from '../sync-http-error';
import { COMPANY, eachDevice, USER } from './testing/each-device';

const test = eachDevice();
const CLIENT = '30000000-0000-4000-a000-000000000001';
const OTHER = '30000000-0000-4000-a000-000000000002';
/**
 * Takes a single digit: a longer number would make the last group too long for a UUID.
 */
const uuid = (digit: number) => `40000000-0000-4000-a000-00000000000${digit}`;

it('never writes the zero that stands for the start of a goal that is not shared', async () => {
  const goal = { id: uuid(1), consent_state: 'consent_missing', start_value: 0, unit: 'kg' };
  test.store.storeRows('client_goals', [goal]);
  await test.repo('client_goals').update(goal.id, { target_value: 75 });
  // Sent along with the target, the zero would look like a start value that somebody had entered.
  expect(test.queued('client_goals')[0]?.data).not.toHaveProperty('start_value');
});

it('never writes a null rule of a supplement, which the server refuses', async () => {
  const repo = test.repo('supplement_plan_items');
  const { id } = await repo.create({ name: 'Iron', rrule_string: null });
  await repo.update(String(id), { amount: 2 });
  // The first change in the queue has to carry the amount from the update, but not the null from
  // the creation: the rule of the table strips a rule that isn't a string from whatever is
  // written.
  expect(test.queued('supplement_plan_items')[0]?.data).toMatchObject({ amount: 2 });
  expect(test.queued('supplement_plan_items')[0]?.data).not.toHaveProperty('rrule_string');
});

it('leaves a set the load that its client no longer shares, whose repetitions are put right', async () => {
  const set = { id: uuid(1), actual_reps: 8, actual_weight_kg: 20, effective_load_kg: null };
  test.store.storeRows('workout_session_sets', [set]);
  await test.repo('workout_session_sets').update(set.id, { actual_reps: 9 });
  // The stored weight goes along with the corrected repetitions. The load doesn't: its null means
  // here that the client no longer shares it, and sending that null would clear the value on the
  // server.
  expect(test.queued('workout_session_sets')[0]?.data).toMatchObject({ actual_weight_kg: 20 });
  expect(test.queued('workout_session_sets')[0]?.data).not.toHaveProperty('effective_load_kg');
});

describe('a new row', () => {
  it('is stamped for its author and company, whatever the caller says', async () => {
    // The author and the company come from the session and replace what the caller says. The
    // client is kept, since a note is written about somebody other than its author.
    const row = await test.repo('client_notes').create({
      content: 'Knee',
      user_id: CLIENT,
      created_by: 'somebody',
      company_id: 'elsewhere',
    });
    expect(row).toMatchObject({
      created_by: USER,
      company_id: COMPANY,
      user_id: CLIENT,
      deleted_at: null,
    });
    expect(row.created_at).toBe(row.updated_at);
    expect(await test.repo('client_notes').getById(String(row.id))).toEqual(row);
    // The queue holds the complete stamped row, the same that the caller gets back and that the
    // mirror returns.
    expect(test.queued('client_notes')).toMatchObject([{ operation: 'insert', data: row }]);
    expect(test.heard('sync:changes:client_notes')).toMatchObject([{ inserts: [{ id: row.id }] }]);
  });

  it('belongs to the client that its parents lead to', async () => {
    const [session, exercise, contract] = [uuid(1), uuid(2), uuid(3)];
    test.store.storeRows('workout_sessions', [{ id: session, user_id: CLIENT }]);
    test.store.storeRows('workout_session_exercises', [
      { id: exercise, workout_session_id: session },
    ]);
    test.store.storeRows('client_contracts', [{ id: contract, client_id: CLIENT }]);
    // Where others name their client, a plan may name only its contract.
    test.store.storeRows('workout_plans', [{ id: uuid(4), client_contract_id: contract }]);
    const workout = await test.repo('workouts').create({ workout_plan_id: uuid(4) });
    // The set finds its client through exercise and session, the workout exercise through workout,
    // plan and contract, and the nutrition plan through its contract. The contract names its
    // client as client_id, not user_id.
    const owners = await Promise.all([
      test.repo('workout_session_sets').create({ workout_session_exercise_id: exercise }),
      test.repo('workout_exercises').create({ workout_id: workout.id }),
      test.repo('nutrition_plans').create({ client_contract_id: contract }),
      test.repo('client_notes').create({}),
      test.repo('exercises').create({ name: 'Squat', user_id: CLIENT }),
    ]);
    // A note without any parent falls to its author. An exercise belongs to no client, even when
    // the caller names one.
    expect(owners.map((row) => row.user_id)).toEqual([CLIENT, CLIENT, CLIENT, USER, null]);
  });

  it('publishes a workout plan at once, and turns cleared dates into none', async () => {
    // A date field that was cleared arrives as an empty string, which is stored as null. The
    // publication takes the same moment as the creation, so the two stamps are equal.
    const plan = await test.repo('workout_plans').create({ name: 'Base', end_date: '' });
    expect(plan).toMatchObject({ published_at: plan.created_at, end_date: null });
  });
});

// An edit or deletion that alters what a client is asked for leaves a copy of the old row in the
// mirror, so that earlier days still show what applied then. The id of the copy joins the id of
// the row with the last day, or moment, on which it was valid.
describe('what a client was asked for', () => {
  const [plan, id] = [uuid(1), uuid(2)];
  // Today is Monday, 2 March.
  const workout = { workout_plan_id: plan, rrule: 'FREQ=WEEKLY;BYDAY=MO' };
  const template = { id: uuid(6), is_template: true };
  const dose = { plan_id: plan, amount: 1, unit: 'capsules', rrule_string: 'FREQ=DAILY' };
  const checkIn = { client_contract_id: uuid(4), is_active: true };
  const diet = { client_contract_id: uuid(4), is_active: true, activity_allowance_mode: 'off' };
  const credit = { activity_allowance_mode: 'add_active' };
  // Null `changes` stand for a deletion. `last` tells how long the old form was valid: through the
  // day before, 1 March, for most tables, but up to the minute for a dose, since one may have been
  // taken earlier today. It is empty where no copy may be kept: a template asks nobody for
  // anything, and a comment, or the amount '1' instead of 1, doesn't change what is asked.
  const CASES: [
    name: string,
    table: string,
    row: Record<string, unknown>,
    changes: Record<string, unknown> | null,
    last: string,
  ][] = [
    ['a workout moved to another day', 'workouts', workout, { rrule: null }, '2026-03-01'],
    ['a deleted workout', 'workouts', workout, null, '2026-03-01'],
    ['another dose', 'supplement_plan_items', dose, { amount: 2 }, '2026-03-02 08:00'],
    ['the end of a check-in', 'surveys', checkIn, { is_active: false }, '2026-03-01'],
    ['a deleted check-in, which may have replaced others', 'surveys', checkIn, null, '2026-03-01'],
    ['one that was off', 'surveys', { ...checkIn, is_active: false }, null, '2026-03-01'],
    ['other questions', 'surveys', checkIn, { configuration: { pages: [] } }, '2026-03-01'],
    ['a target that credits activity', 'nutrition_plans', diet, credit, '2026-03-01'],
    ['the end of a template', 'surveys', { is_active: true }, { is_active: false }, ''],
    ['the end of its workout', 'workouts', { ...workout, workout_plan_id: template.id }, null, ''],
    ['another product', 'supplement_plan_items', dose, { name: 'Zinc' }, '2026-03-02 08:00'],
    ['another comment', 'supplement_plan_items', dose, { comment: 'Late', amount: '1' }, ''],
  ];
  // withPast adds the past copies to the result, and the filter takes out the current row. The
  // cast is there for the types alone: the table may be any of those in CASES.
  const past = (table: string) =>
    new MirrorReader(test.store)
      .rows(table as 'workouts', { withPast: true })
      .filter((row) => row.id !== id);
  const flush = (table: string) => test.time.finish(test.repo(table).flushPendingChanges());

  async function edit([, table, row, changes, last]: (typeof CASES)[number]) {
    // The row was created two weeks earlier, so there are past days for which its old form has to
    // be kept.
    const stored = { ...row, id, user_id: CLIENT, created_at: '2026-02-16T08:00:00Z' };
    // A dose is recorded as taken on the last day. The slice cuts '2026-03-02 08:00' down to its
    // date.
    const taken = { id: uuid(3), plan_item_id: id, scheduled_date: last.slice(0, 10) };
    test.store.storeRows(table, [stored]);
    test.store.storeRows('workout_plans', [template]);
    test.store.storeRows('supplement_completions', [taken]);
    // The server has to know the row as well, or it would have nothing to apply the edit or the
    // deletion to.
    test.server.rows(table).set(id, stored);
    const repo = test.repo(table);
    await (changes ? repo.update(id, changes) : repo.delete(id));
    // The copy has the old values, not the changed ones. Its deleted_at keeps it out of ordinary
    // reads, which is why those who want the past have to ask for it.
    return last ? [{ ...row, id: pastRowId(id, last), deleted_at: expect.any(String) }] : [];
  }

  it.each(CASES)('outlasts %s, here alone', async (...given) => {
    const [, table, , changes] = given;
    const kept = await edit(given);
    expect(past(table)).toMatchObject(kept);
    await flush(table);
    expect(test.server.liveRows(table)).toHaveLength(changes ? 1 : 0);
    // This counts deleted rows too: one row means that the copy was not sent to the server.
    expect(test.server.rows(table).size).toBe(1);
    expect(test.store.getRows(table)).toHaveLength(changes ? 1 : 0);
  });

  // The check-in is deleted on 2 March and restored on 5 March. It was active through 1 March and
  // counts as switched off through 4 March, so the days in between don't appear as missed.
  it('asked for nothing on the days for which a check-in was deleted by mistake', async () => {
    const repo = test.repo('surveys');
    await edit(['', 'surveys', { ...checkIn, company_id: COMPANY }, null, '2026-03-01']);
    await test.time.pass(3 * DAY_MS);
    await repo.update(id, { deleted_at: null });
    expect(past('surveys')).toMatchObject([
      { id: pastRowId(id, '2026-03-01'), is_active: true },
      { id: pastRowId(id, '2026-03-04'), is_active: false },
    ]);
  });

  // Until 5 March the server hasn't heard of the change, and the client's phone goes on asking by
  // the old rule. The old form is therefore kept through 4 March as well, not just through the day
  // before the edit.
  it.each(CASES.slice(0, 2))('holds until the server hears of %s', async (...given) => {
    test.device.network.online = false;
    await edit(given);
    await test.time.pass(3 * DAY_MS);
    test.device.network.online = true;
    await flush('workouts');
    const kept = ['2026-03-01', '2026-03-04'].map((day) => ({
      ...workout,
      id: pastRowId(id, day),
    }));
    expect(past('workouts')).toMatchObject(kept);
  });

  describe('before it was changed elsewhere', () => {
    const created_at = '2026-02-16T08:00:00Z';
    const copy = { ...workout, id: pastRowId(id, '2026-03-01'), deleted_at: expect.any(String) };
    // Stands for another device: the update goes to the server directly, and this device meets it
    // with the next pull. The random id makes it a mutation of its own each time.
    const elsewhere = (fields: object) => {
      const payload = { id, ...fields };
      const mutation = { id: crypto.randomUUID(), table: 'workouts', payload } as const;
      test.server.push([{ ...mutation, operation: 'update' }], 'elsewhere');
    };
    const pull = () => test.time.finish(test.repo('workouts').pullFromServer());

    beforeEach(async () => {
      const row = { ...workout, id, user_id: CLIENT, created_at, updated_at: created_at };
      test.server.rows('workouts').set(id, row);
      await pull();
      // A row that is pulled for the first time replaces nothing, so there is no past form to keep
      // yet.
      expect(past('workouts')).toEqual([]);
    });

    it('is kept once, through the day before', async () => {
      elsewhere({ rrule: 'FREQ=DAILY' });
      // This computer was off.
      await test.time.pass(2 * DAY_MS);
      // The pull comes on 4 March, but the rule was changed on 2 March: the copy ends on 1 March,
      // by the time of the change rather than of its arrival. The new name that follows asks for
      // nothing else and must not add a second copy.
      await pull();
      await flush('workouts');
      elsewhere({ name: 'Push' });
      await pull();
      expect(past('workouts')).toMatchObject([copy]);
      expect(test.server.rows('workouts').size).toBe(1);
    });

    it('is kept where an edit was waiting to be sent', async () => {
      test.device.network.online = false;
      await test.repo('workouts').update(id, { name: 'Legs' });
      await test.time.pass(DAY_MS);
      // The change is made on 3 March, so the old rule holds through 2 March. The local edit that
      // waits is of the name alone and must not keep the past from being recorded.
      elsewhere({ rrule: 'FREQ=DAILY' });
      test.device.network.online = true;
      await pull();
      const until = pastRowId(id, '2026-03-02');
      expect(past('workouts')).toMatchObject([{ ...workout, id: until }]);
    });
  });

  it('outlasts the change of a dose that comes inside its plan, or is gone from there', async () => {
    const created_at = '2026-02-16T08:00:00Z';
    const [kept, gone] = [
      { ...dose, id: uuid(2), created_at },
      { ...dose, id: uuid(3), created_at },
    ];
    const plans = test.server.rows('supplement_plans');
    const pull = async (updated_at: string, items: readonly object[]) => {
      // The server delivers the doses inside their plan, and the pull stores them as rows of their
      // own table. What has changed or disappeared can thus be seen only by comparing with the
      // doses stored before.
      plans.set(plan, { id: plan, user_id: CLIENT, updated_at, items });
      await test.time.finish(test.repo('supplement_plans').pullFromServer());
    };
    await pull(created_at, [kept, gone]);
    await test.time.pass(DAY_MS);
    const updated_at = '2026-03-03T08:00:00Z';
    await pull(updated_at, [{ ...kept, amount: 2, updated_at }]);
    // One dose has a new amount and the other is missing from the plan. The old forms of both end
    // at the same moment, 3 March at 08:00, which is the stamp of the new version of the plan.
    const pasts = [kept, gone].map((item) => ({
      amount: 1,
      id: pastRowId(item.id, '2026-03-03 08:00'),
    }));
    const stored = new MirrorReader(test.store).rows('supplement_plan_items', { withPast: true });
    expect(stored.filter(isPastRow)).toMatchObject(pasts);
  });
});

describe('an assignment of a course', () => {
  // A course and a person together make up an assignment: there may be one row for the pair, so
  // assigning again has to find the old row instead of adding another.
  const pair = { course_id: uuid(1), assigned_to: CLIENT };

  it('keeps its identity when the course is assigned again, and can be withdrawn', async () => {
    const repo = test.repo('kb_assignments');
    const first = await repo.create(pair);
    await test.time.finish(repo.flushPendingChanges());
    test.device.network.online = false;
    await repo.delete(String(first.id));
    // The deletion is still waiting when the course is assigned again. The same row comes back
    // with its old id and creation date, and the second deletion has to win over both when the
    // queue is sent.
    const again = await repo.create(pair);
    expect(again).toMatchObject({ id: first.id, created_at: first.created_at, deleted_at: null });
    await repo.delete(String(first.id));
    test.device.network.online = true;
    await test.time.pass(60_000);
    expect(test.server.liveRows('kb_assignments')).toEqual([]);
  });

  it('takes the place of one that was removed before this mirror began', async () => {
    const due_date = '2025-03-01';
    const removed = { id: uuid(7), ...pair, company_id: COMPANY, due_date };
    const stamp = '2025-02-01T00:00:00.000Z';
    // The row is put on the server alone. The mirror doesn't know of it, which is why the first
    // creation below gets a new id.
    test.server
      .rows('kb_assignments')
      .set(removed.id, { ...removed, updated_at: stamp, deleted_at: stamp });
    const repo = test.repo('kb_assignments');
    expect((await repo.create(pair)).id).not.toBe(removed.id);
    // The refusal brings the deleted row.
    await test.time.pass(60_000);
    expect(test.heard('sync:dead-letter')).toMatchObject([{ code: 'assigned_twice' }]);
    // Now the mirror knows the deleted row, and the second attempt revives it under its old id.
    // The old due date must not come back with it, since this assignment names none.
    expect((await repo.create(pair)).id).toBe(removed.id);
    await test.time.pass(60_000);
    expect(test.server.liveRows('kb_assignments')).toMatchObject([
      { id: removed.id, due_date: null },
    ]);
  });

  it('stays in view while the server is slow to store that it had been removed', async () => {
    const [table, repo] = ['kb_assignments', test.repo('kb_assignments')];
    const id = String((await repo.create(pair)).id);
    await test.time.pass(60_000);
    // The server answers every push with a fault, so the deletion and the new assignment both
    // remain in the queue.
    vi.spyOn(test.server, 'push').mockImplementation(() => {
      throw new SyncHttpError('Fault', 503);
    });
    await repo.delete(id);
    await test.time.pass(1000);
    await repo.create(pair);
    await test.time.pass(1000);
    // This stamp is a second later than the new assignment. By age alone the deleted version would
    // win, but the assignment that is still waiting has to hold against it.
    const stamp = new Date(test.time.now()).toISOString();
    const removed = { ...test.server.rows(table).get(id), updated_at: stamp, deleted_at: stamp };
    test.server.rows(table).set(id, removed);
    await test.time.finish(repo.pullFromServer());
    expect(await repo.getById(id)).toMatchObject(pair);
  });

  it('stays when the server refuses to have the course assigned again', async () => {
    const repo = test.repo('kb_assignments');
    await repo.create(pair);
    await test.time.finish(repo.flushPendingChanges());
    // From here on the server refuses whatever it is sent. The assignment from before is stored
    // there, so a refusal of the repeated ones must not remove it.
    test.server.judge = () => ({ code: 'tenant_mismatch' });
    await repo.create(pair);
    await repo.create(pair);
    await test.time.finish(repo.flushPendingChanges());
    expect(test.queued('kb_assignments')).toEqual([]);
    // Offline, a window that has lost it would have to wait for the next download.
    for (const change of test.heard('sync:changes:kb_assignments'))
      expect(change).toMatchObject({ inserts: [pair], deletes: [] });
  });

  it('goes when the server refuses it, although it was made twice', async () => {
    test.device.network.online = false;
    // With the clock ahead, a row that is only in doubt would stay that long.
    test.device.clockError = 3_600_000;
    const { id } = await test.repo('kb_assignments').create(pair);
    // The second comes before the queue is loaded again.
    test.device.crash();
    // After the restart the mirror still has the row of the first creation, and the second one
    // meets it. The server has accepted neither, so the refusal has to remove the row.
    await test.device.start();
    await test.repo('kb_assignments').create(pair);
    test.server.judge = () => ({ code: 'tenant_mismatch' });
    test.device.network.online = true;
    await test.time.finish(test.repo('kb_assignments').flushPendingChanges());
    expect(await test.repo('kb_assignments').getById(String(id))).toBeNull();
  });

  it('refuses when two stored ones contradict each other', async () => {
    // Two rows for the same course and person leave open which of them to continue. Taking either
    // could contradict the server, so the caller gets an error.
    const rows = [uuid(2), uuid(3)].map((id) => ({ ...pair, id, company_id: COMPANY }));
    test.store.storeRows('kb_assignments', rows);
    await expect(test.repo('kb_assignments').create(pair)).rejects.toThrow(
      'Conflicting course assignments. Synchronize before assigning this course again.',
    );
  });
});

describe('an edit', () => {
  it('sends only the given fields, and is stamped after the version that it changes', async () => {
    // The version in the mirror is an hour ahead of this device's clock. The edit is stamped one
    // millisecond after it, since with the plain time of the clock it would look older than what
    // it changes.
    const seen = new Date(test.time.now() + 3_600_000).toISOString();
    const [id, repo] = [uuid(1), test.repo('tasks')];
    test.store.storeRows('tasks', [{ id, title: 'Call', status: 'open', updated_at: seen }]);
    const row = await repo.update(id, { title: null });
    const stamp = new Date(Date.parse(seen) + 1).toISOString();
    expect(row).toMatchObject({ title: null, status: 'open', updated_at: stamp });
    expect(test.queued('tasks')).toMatchObject([
      { operation: 'update', timestamp: stamp, data: { title: null, updated_at: stamp } },
    ]);
    // The two fields are the title and the stamp. The status stays out, so the edit can't
    // overwrite a status that was changed elsewhere.
    expect(Object.keys(test.queued('tasks')[0]?.data ?? {})).toHaveLength(2);
    // An edit of a row that the mirror doesn't have returns null instead of creating it.
    expect(await repo.update(uuid(9), { title: 'x' })).toBeNull();
  });

  it('is sent without the health data in it that was erased meanwhile', async () => {
    const profiles = test.repo('profiles');
    test.server.rows('profiles').set(USER, { id: USER, first_name: 'A' });
    // The last name is known to the mirror alone, so a full name on the server shows that it was
    // put together here, from the edit and the stored row.
    test.store.storeRows('profiles', [{ id: USER, first_name: 'A', last_name: 'Lund' }]);
    test.device.network.online = false;
    await profiles.update(USER, { first_name: 'Ada', height_cm: 180 });
    // The purge takes the height out of the change that is already queued, and has to leave the
    // name in it.
    notifyHealthPurge(USER, 'body', undefined, 0);
    test.device.network.online = true;
    await test.time.pass(60_000);
    const received = test.server.rows('profiles').get(USER);
    expect(received).toMatchObject({ first_name: 'Ada', full_name: 'Ada Lund' });
    expect(received).not.toHaveProperty('height_cm');
  });

  it('stores nothing at all when the last check of the caller refuses', async () => {
    const repo = test.repo('tasks');
    const row = await repo.create({ title: 'Call' });
    const before = test.queued('tasks');
    // The third argument is a check by the caller that runs before anything is stored. When it
    // throws, neither the row nor the queue may have changed, and the one pending change is still
    // the creation.
    const refuse = () => {
      throw new Error('Still busy');
    };
    await expect(repo.update(String(row.id), { title: 'x' }, refuse)).rejects.toThrow('Still busy');
    expect(await repo.getAll()).toEqual([row]);
    expect(test.queued('tasks')).toEqual(before);
    expect(repo.getPendingCount()).toBe(1);
  });

  it('activates one nutrition plan of a contract and deactivates the others', async () => {
    const repo = test.repo('nutrition_plans');
    const common = { client_contract_id: uuid(1), is_active: true };
    const [old, template, elsewhere] = await Promise.all([
      repo.create(common),
      repo.create({ ...common, is_template: true }),
      repo.create({ ...common, client_contract_id: uuid(2) }),
    ]);
    // It is created switched off and then switched on, so the others are displaced by an edit. The
    // template and the plan of the other contract have to stay on.
    const next = await repo.create({ ...common, is_active: false });
    await repo.update(String(next.id), { is_active: true });
    const active = (await repo.getAll()).filter((row) => row.is_active).map(({ id }) => id);
    expect(new Set(active)).toEqual(new Set([template.id, elsewhere.id, next.id]));
    // The old plan's deactivation is heard before the last event, so a window that follows the
    // events needn't show two active plans.
    expect(test.heard('sync:changes:nutrition_plans').at(-2)).toMatchObject({
      inserts: [{ id: old.id, is_active: false }],
    });
  });

  it('leaves the plan of another client alone that names the same author as its client', async () => {
    const repo = test.repo('nutrition_plans');
    const contracts = [uuid(1), uuid(2)].map((id) => ({ id, client_id: id }));
    test.store.storeRows('client_contracts', contracts);
    // Both plans name the author as their user, but their contracts lead to different clients.
    // Compared by user_id, the second plan would switch off the first.
    for (const { id } of contracts)
      await repo.create({ client_contract_id: id, user_id: USER, is_active: true });
    expect((await repo.getAll()).map(({ is_active }) => is_active)).toEqual([true, true]);
  });

  it("switches a nutrition plan on on its first day in the client's zone, and not before", async () => {
    const repo = test.repo('nutrition_plans');
    const client = uuid(3);
    // This zone is fourteen hours ahead of UTC, so the client's day can begin while it is still
    // the day before in UTC.
    test.store.storeRows('profiles', [{ id: client, timezone: 'Pacific/Kiritimati' }]);
    const today = () => todayInZone('Pacific/Kiritimati', test.time.now());
    const plan = { user_id: client, client_contract_id: uuid(1), is_active: true };
    const switches = async () => {
      await startWaitingPlans(repo);
      return (await repo.getAll()).map(({ is_active }) => is_active);
    };
    const old = await repo.create(plan);
    expect(old).toMatchObject({ is_active: true, start_date: today() });
    // It is asked to be active but begins in two days, so it is stored switched off and waits.
    const next = await repo.create({ ...plan, start_date: addDays(today(), 2) });
    // This one begins a day earlier, but was created switched off on purpose. It isn't waiting, so
    // the pass must leave it alone when its day comes.
    await repo.create({ ...plan, is_active: false, start_date: addDays(today(), 1) });
    expect(await switches()).toEqual([true, false, false]);
    await test.time.pass(DAY_MS);
    expect(await switches()).toEqual([true, false, false]);
    await test.time.pass(DAY_MS);
    // Two days have passed: the waiting plan goes on and the old one goes off in the same pass.
    expect(await switches()).toEqual([false, true, false]);
    // Called off, it leaves the client to whoever has done that.
    await repo.delete(String(next.id));
    expect(await switches()).toEqual([false, false]);
  });

  it('lets a nutrition plan run again that has ended with its switch on', async () => {
    const repo = test.repo('nutrition_plans');
    const ended = { start_date: '2020-01-01', end_date: '2020-01-31' };
    const { id } = await repo.create({ ...ended, user_id: CLIENT, is_active: true });
    // The switch was on all the time, so this edit changes nothing by its value. It is still taken
    // as the wish to run again, and the end that has passed is cleared.
    const again = await repo.update(String(id), { is_active: true });
    expect(again).toMatchObject({ is_active: true, end_date: null });
  });

  it('switches on what came due while every workstation was off, and nothing else', async () => {
    const repo = test.repo('nutrition_plans');
    const day = (days: number) => addDays(todayInZone('UTC', test.time.now()), days);
    const of = { client_contract_id: uuid(3), company_id: COMPANY, is_active: false };
    // Such a plan is switched off and carries a mark in its data that it waits for its first day.
    // Without that mark it counts as switched off by choice.
    const waiting = (from: number, to?: number) => ({
      ...{ ...of, start_date: day(from), data: withWaiting(null, true) },
      ...(to && { end_date: day(to) }),
    });
    const plans = [
      waiting(-60),
      waiting(-30),
      waiting(-7, -1),
      waiting(1),
      // Another application's draft, and the two plans that it has left on elsewhere.
      { ...of, start_date: day(0) },
      ...[1, 2].map(() => ({ ...of, client_contract_id: uuid(2), is_active: true })),
    ].map((plan, index) => ({ ...plan, id: uuid(index + 1) }));
    test.store.storeRows('nutrition_plans', plans);
    const active = async () => {
      await startWaitingPlans(repo);
      return (await repo.getAll()).filter((plan) => plan.is_active).map(({ id }) => id);
    };
    // Plans 1 and 2 are both due, and the one with the later start wins. Plan 3 ended yesterday,
    // plan 4 begins tomorrow and plan 5 has no mark. Plans 6 and 7 share a contract and are both
    // on, but nothing is due there, so they are left as they are.
    expect(await active()).toEqual([2, 6, 7].map(uuid));
    // What is chosen before the first pass of a day takes the place of the plan that was to begin.
    test.store.storeRows('nutrition_plans', [{ ...waiting(0), id: uuid(8) }]);
    // Plan 1 is chosen by hand on the day on which plan 8 was to begin. The next pass must neither
    // switch plan 8 on nor bring back plan 2.
    await repo.update(uuid(1), { is_active: true });
    expect(await active()).toEqual([1, 6, 7].map(uuid));
  });

  it('lets a nutrition plan wait whose data is edited, and no copy of that', async () => {
    const repo = test.repo('nutrition_plans');
    const plan = { client_contract_id: uuid(1), start_date: '2999-01-01' };
    const { id, data } = await repo.create({ ...plan, is_active: true });
    // The copy takes over the data with the mark in it, but was created switched off. It must not
    // start by itself in 2999, so the mark has to go.
    const copy = await repo.create({ ...plan, is_active: false, data });
    const rows = [String(id), String(copy.id)].map((each) => repo.update(each, { data }));
    expect((await Promise.all(rows)).map((row) => isWaiting(row ?? {}))).toEqual([true, false]);
    const moved = await repo.update(String(id), { start_date: '2020-01-01' });
    // With a first day in the past there is nothing to wait for: the plan goes on and the mark
    // leaves its data, which is empty again.
    expect(moved).toMatchObject({ is_active: true, data: {} });
  });

  it('puts off no nutrition plan whose meals would be lost with that, since they are damaged', async () => {
    const repo = test.repo('nutrition_plans');
    // The JSON breaks off in the middle of a meal. To wait, the plan would need a mark inside this
    // data, and writing it over text that can't be parsed would destroy what is left of the meals.
    const plan = { id: uuid(1), user_id: CLIENT, is_active: true, data: '{"meals":[{"na' };
    test.store.storeRows('nutrition_plans', [plan]);
    const edit = repo.update(plan.id, { start_date: '2999-01-01' });
    await expect(edit).rejects.toThrow("can't be read");
    expect(test.store.getRawRowById('nutrition_plans', plan.id)).toMatchObject(plan);
  });

  // The two zones lie at the ends of the calendar. At 08:00 UTC on 2 March it is 22:00 of that day
  // in Kiritimati, but still 20:00 on 1 March in Etc/GMT+12, whose name has its sign reversed: it
  // is twelve hours behind UTC.
  it.each(['Pacific/Kiritimati', 'Etc/GMT+12'])(
    "changes what a client has on the client's day in %s",
    async (timezone) => {
      const [client, id, repo] = [uuid(3), uuid(1), test.repo('client_contracts')];
      test.store.storeRows('profiles', [{ id: client, timezone }]);
      test.store.storeRows('client_contracts', [{ id, client_id: client, status: 'active' }]);
      // As it is made where the contract wasn't known: for its author.
      const plan = { id: uuid(4), user_id: USER, client_contract_id: id };
      test.store.storeRows('workout_plans', [plan]);
      const workout = { id: uuid(5), user_id: USER, workout_plan_id: plan.id };
      test.store.storeRows('workouts', [workout]);
      await test.repo('workouts').delete(workout.id);
      const today = todayInZone(timezone, test.time.now());
      const past = pastRowId(workout.id, addDays(today, -1));
      expect(test.store.getRawRowById('workouts', past)).not.toBeNull();
      // The end of the contract has to fall on the client's day, too, not on that of the computer
      // or of UTC.
      const row = await repo.update(id, { status: 'terminated' });
      expect(dateOnly(row?.ended_at)).toBe(today);
    },
  );

  it('changes a habit on the day that the screens show for its client, whatever zone the habit names', async () => {
    const habit = { id: uuid(1), user_id: CLIENT, timezone: 'Etc/GMT+12' };
    test.store.storeRows('habits', [habit]);
    await test.repo('habits').update(habit.id, { is_active: false });
    // No zone is stored for the client, so the day counts in UTC. By the zone that the habit names
    // it would still be 1 March, and the copy would end a day earlier than expected here.
    const past = pastRowId(habit.id, addDays(todayInZone('UTC', test.time.now()), -1));
    expect(test.store.getRawRowById('habits', past)).not.toBeNull();
  });

  it('begins no habit before it is stored, also one that is edited or was approved later', async () => {
    const today = todayInZone('UTC', test.time.now());
    // A start of yesterday is moved to today, and a start of today stays. The edit then asks for
    // the earlier day once more, which must not get through either.
    for (const start_date of [addDays(today, -1), today]) {
      const habit = await test.repo('habits').create({ user_id: CLIENT, start_date });
      expect(habit.start_date).toBe(today);
      const edited = await test.repo('habits').update(String(habit.id), { start_date });
      expect(edited?.start_date).toBe(today);
    }
  });

  it('asks for one dose less from today on, if the client has taken no more than are left', async () => {
    const scheduled_date = todayInZone('UTC', test.time.now());
    const habit = { id: uuid(1), user_id: CLIENT, scheduled_times: '{08:00,12:00,20:00}' };
    test.store.storeRows('habits', [habit]);
    const dose = { habit_id: habit.id, user_id: CLIENT, status: 'completed', scheduled_date };
    test.store.storeRows('habit_completions', [
      { ...dose, id: uuid(2) },
      { ...dose, id: uuid(3) },
    ]);
    const keeps = (day: string) => test.store.getRawRowById('habits', pastRowId(habit.id, day));
    // Two of three doses are taken today and two remain in the new schedule, so it can apply at
    // once. The old form therefore ends yesterday, and there is no copy that runs through today.
    await test.repo('habits').update(habit.id, { scheduled_times: '{08:00,12:00}' });
    expect([keeps(scheduled_date), keeps(addDays(scheduled_date, -1))]).toEqual([
      null,
      expect.anything(),
    ]);
  });
});

it('reopens a contract in the same moment in which its renewal is called off', async () => {
  const [id, next] = [uuid(1), uuid(2)];
  const renewed = {
    client_id: CLIENT,
    start_date: '2020-01-01',
    renewed_at: '2026-02-01T08:00:00Z',
  };
  // The first contract was archived by its renewal, and the second one points back to it with
  // renewed_from_id. The renewal begins in 2030, so it can be called off before it has run.
  test.store.storeRows('client_contracts', [
    { ...renewed, id, status: 'archived', ended_at: renewed.renewed_at },
    { ...renewed, id: next, status: 'active', start_date: '2030-01-01', renewed_from_id: id },
  ]);
  await test.repo('client_contracts').update(next, { status: 'terminated' });
  // A single update has queued two changes. Were the old contract reopened later or separately,
  // the client could be left without a contract in between.
  const sent = test.queued('client_contracts').map((change) => [change.id, change.data]);
  expect(Object.fromEntries(sent)).toMatchObject({
    [id]: { status: 'active', ended_at: null },
    [next]: { status: 'terminated' },
  });
});

describe('the recycle bin', () => {
  const deleted_at = '2026-01-01T00:00:00.000Z';

  // The company decides before the person: a row of another company can't be restored even by the
  // user whom it names. The person counts where the row has no company.
  it.each([
    ['of the own company', 'tasks', { company_id: COMPANY }, true],
    ['of the person, without a company', 'tasks', { user_id: USER }, true],
    ['of another company', 'tasks', { company_id: OTHER, user_id: USER }, false],
    ['of a table without recycle bin', 'client_notes', { company_id: COMPANY }, false],
  ])('restores rows %s', async (_, table, owner, restorable) => {
    const [id, repo] = [uuid(1), test.repo(table)];
    test.store.storeRows(table, [{ id, ...owner, deleted_at }]);
    // For an ordinary edit a deleted row doesn't exist. Setting deleted_at to null is what brings
    // it back.
    expect(await repo.update(id, { company_id: COMPANY })).toBeNull();
    expect((await repo.update(id, { deleted_at: null })) !== null).toBe(restorable);
  });

  it('creates what the server never had', async () => {
    test.device.network.online = false;
    const repo = test.repo('workout_templates');
    const { id } = await repo.create({ name: 'Legs' });
    await repo.delete(String(id));
    await test.time.settle();
    // Creation and deletion have cancelled each other out, and the server will hear of neither.
    // The mirror still has the row in its recycle bin, so restoring it has to send a creation: an
    // update would meet nothing on the server.
    expect(repo.getPendingCount()).toBe(0);
    await repo.update(String(id), { deleted_at: null });
    test.device.network.online = true;
    await test.time.pass(60_000);
    expect(test.server.liveRows('workout_templates')).toMatchObject([{ id, name: 'Legs' }]);
  });

  it('is emptied for good', async () => {
    const [id, repo] = [uuid(1), test.repo('tasks')];
    test.store.storeRows('tasks', [{ id, company_id: COMPANY, deleted_at }]);
    // An assistant's deletion that was approved while somebody deleted the task in a window.
    expect(await repo.delete(id, () => {})).toBe(false);
    // Deleting a row that is in the recycle bin removes it for good, from the mirror at once and
    // from the server by the queued deletion. A third attempt finds no row and returns false.
    expect(await repo.delete(id)).toBe(true);
    expect(test.store.getRawRowById('tasks', id)).toBeNull();
    expect(test.queued('tasks')).toMatchObject([{ id, operation: 'delete' }]);
    expect(await repo.delete(id)).toBe(false);
  });
});

it('deletes a course with its modules and their lessons', async () => {
  const [course, module, lesson] = [uuid(1), uuid(2), uuid(3)];
  test.store.storeRows('kb_courses', [{ id: course }]);
  test.store.storeRows('kb_modules', [{ id: module, course_id: course }]);
  test.store.storeRows('kb_lessons', [{ id: lesson, module_id: module }]);
  expect(await test.repo('kb_courses').delete(course)).toBe(true);
  // The minute gives the deletion time to reach the modules and lessons, which hang on the course
  // through course_id and module_id.
  await test.time.pass(60_000);
  for (const table of ['kb_courses', 'kb_modules', 'kb_lessons'])
    expect(test.store.getRows(table)).toEqual([]);
});

it.each([
  ['the other plans of a contract', 'nutrition_plans', { is_active: true }],
  ['the past of a habit', 'habits', { is_active: false }],
  ['the modules of a course', 'kb_courses', null],
  ['the lessons of a module', 'kb_modules', null],
])('finds %s without reading those of the whole company', async (_, table, changes) => {
  const { store } = test;
  const { connection: db } = store;
  const id = uuid(1);
  if (!db) throw new Error('The store is closed');
  store.storeRows(table, [{ id, user_id: CLIENT, client_contract_id: uuid(2) }]);
  // The spy notes reads of whole tables, which could be quick on this small store but slow on that
  // of a large company.
  const whole = vi.spyOn(store, 'getRows');
  const repo = test.repo(table);
  const write = async () => {
    await (changes ? repo.update(id, changes) : repo.delete(id));
    await test.time.pass(60_000);
  };
  const steps = await queryStepsOf({ store, db }, write);
  // Without this, a write whose queries were not recorded would pass the next check with an empty
  // list.
  expect(steps).not.toEqual([]);
  // The steps come from the query plan. SCAN means that a table is read from end to end, which is
  // accepted for json_each, since that walks through a list of values. An index on deleted_at is
  // ruled out as well: nearly every live row shares the same value there, so it narrows nothing
  // down.
  expect(steps.filter((step) => /^SCAN (?!json_each)|_deleted_at /.test(step))).toEqual([]);
  expect(whole.mock.calls.filter(([read]) => isTableName(read))).toEqual([]);
});

it('keeps the daily values of the server read-only, before anything else', async () => {
  const repo = test.repo('metric_entries');
  // The repository is disposed first, to show the order of the checks: server values are refused
  // as read-only even then, while an ordinary entry gets as far as the check for disposal.
  repo.dispose();
  const refusal = 'Server daily values are read-only';
  await expect(repo.create({ id: 'daily-mirror:1' })).rejects.toThrow(refusal);
  await expect(repo.create({ __dailyMirror: true })).rejects.toThrow(refusal);
  await expect(repo.create({ value: 1 })).rejects.toThrow('Repository disposed');
});

it('drops work that a sign-out put aside once its row is deleted, and no other', async () => {
  const [deleted, other] = [uuid(1), uuid(2)];
  const onServer = { id: deleted, content: 'Knee' };
  test.device.network.online = false;
  await test.repo('client_notes').create(onServer);
  await test.repo('client_notes').create({ id: other, content: 'Hip' });
  // The first note has reached the server, but this device hasn't heard so and still holds its
  // creation in the queue.
  test.server.push(
    [{ id: 'arrived', table: 'client_notes', operation: 'create', payload: onServer }],
    'Anna',
  );
  test.device.forceSignOut();

  // The kept changes are not restored at this sign-in, as when the disk is full.
  test.device.network.online = true;
  await test.device.start();
  await test.time.finish(test.repo('client_notes').pullFromServer());
  // The creation that was put aside belongs to the note that is deleted here. It has to be dropped
  // with it, or it would bring the note back when the kept changes are restored.
  expect(await test.repo('client_notes').delete(deleted)).toBe(true);
  await test.time.pass(5000);
  expect(test.queued('client_notes')).toEqual([]);

  test.device.forceSignOut();
  await test.device.start();
  const kept = test.store.takeKeptOutbox(USER).rows.flatMap(({ row }) => queuedChanges(row));
  // What was put aside is restored at last, and just the other note may come of it.
  test.repo('client_notes').adoptKeptChanges(kept);
  expect(await test.repo('client_notes').getAll()).toMatchObject([{ id: other }]);
});

it('lets a supplement plan end as agreed when it is closed and opened again on its first day, or days later', async () => {
  const repo = test.repo('supplement_plans');
  const become = (status: string) => repo.update(id, { status });
  const end_date = '2026-03-30';
  const plan = { user_id: CLIENT, status: 'active', start_date: '2026-03-02', end_date };
  const id = String((await repo.create(plan)).id);
  // The first round closes and reopens the plan on its first day, the second with three days
  // before each step, which leads to 8 March. The agreed end of 30 March is still ahead both
  // times.
  for (const days of [0, 3]) {
    await test.time.pass(days * DAY_MS);
    // Closing puts the current day in place of the agreed end, since phones go by the end date and
    // would otherwise go on asking for doses.
    expect(await become('completed')).not.toMatchObject({ end_date });
    await test.time.pass(days * DAY_MS);
    expect(await become('active')).toMatchObject({ end_date });
  }
  await become('completed');
  // Thirty days after 8 March it is 7 April, and the agreed end has passed. Were it restored, the
  // reopened plan would be over at once, so it runs without an end.
  await test.time.pass(30 * DAY_MS);
  expect(await become('active')).toMatchObject({ end_date: null });
});

it.each([null, '2026-12-30'])(
  'asks for no dose of a plan that is assigned as closed, with %j as its end',
  async (end_date) => {
    // An end of today would still ask for today's doses, so the latest possible end is yesterday.
    // That holds for a plan without an end as well as for one whose end lies in December.
    const yesterday = addDays(todayInZone('UTC', test.time.now()), -1);
    const plan = { user_id: CLIENT, status: 'archived', end_date };
    expect(await test.repo('supplement_plans').create(plan)).toMatchObject({ end_date: yesterday });
  },
);

it.each([null, '2026-12-30'])(
  'asks for no dose of a closed plan again when its last day is cleared, with %j as its end',
  async (end_date) => {
    const repo = test.repo('supplement_plans');
    const { id } = await repo.create({ user_id: CLIENT, status: 'active', end_date });
    const closing = todayInZone('UTC', test.time.now());
    await repo.update(String(id), { status: 'completed' });
    await test.time.pass(2 * DAY_MS);
    // Closed on 2 March and cleared on 4 March, the plan keeps 2 March as its last day. Without an
    // end, phones would go by the stamp of the row, which this very edit moves, and ask for doses
    // of the days since.
    expect(await repo.update(String(id), { end_date: null })).toMatchObject({ end_date: closing });
  },
);

it('leaves the days of a supplement plan without a first day where they were when a note is saved', async () => {
  const plan = {
    id: uuid(1),
    user_id: CLIENT,
    status: 'active',
    updated_at: '2026-03-01T09:00:00Z',
  };
  // The plan has neither start_date nor assigned_at, so phones take its beginning from updated_at.
  // Saving a note moves that stamp, and the day that it named before, 1 March, has to be written
  // down as the start in the same edit.
  test.store.storeRows('supplement_plans', [plan]);
  const edited = await test.repo('supplement_plans').update(plan.id, { notes: 'With food' });
  expect(edited).toMatchObject({ start_date: '2026-03-01' });
});
