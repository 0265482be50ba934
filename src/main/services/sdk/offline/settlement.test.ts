/*
 * Runs a simulated device against a model server, under simulated time and network, and checks
 * what becomes of changes that the server refuses, fails on or leaves without an answer. A test
 * usually brings a row to both sides, sets the server's judge or the network's weather, edits
 * through a repo and lets time pass. It then compares the server's rows, the local mirror, the
 * queue, the ledger of parked changes and the dead-letter notices. The order of these steps is
 * part of each scenario, since a verdict or weather counts only for requests made after it is set.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { openTestStore } from '../../persistence/testing/open-test-store';
import { SyncHttpError } from '../sync-http-error';
import { Chance } from './simulation/chance';
import { Device } from './simulation/device';
import type { Refusal } from './simulation/model-server';
import { FAIR } from './simulation/network';
import { COMPANY, eachDevice } from './testing/each-device';

const test = eachDevice();
const DAY = 24 * 60 * 60_000;

/**
 * The verdict holds for every later mutation, whatever its table or row, until the judge is
 * replaced; null accepts again. Tests that must refuse one row and accept another set `judge`
 * themselves.
 */
const refuse = (refusal: Refusal | 'silence' | null) => {
  test.server.judge = () => refusal;
};
const push = (table: string) => test.time.finish(test.repo(table).flushPendingChanges());

/** A row that the server has, and this computer too. */
async function synced(table: string, fields: Readonly<Record<string, unknown>> = {}) {
  const row = await test.repo(table).create({ ...fields });
  await push(table);
  return String(row.id);
}

/**
 * Parked changes are the ledger's present entries, so the number falls again once they are resent.
 * Dropped ones are counted by the notices heard so far, a number that only grows.
 */
const counts = () => ({
  parked: test.device.ledger.length,
  dropped: test.heard('sync:dead-letter').length,
});

it.each([
  ['client_notes', 'content', { user_id: 'felix' }, 'Felix Seidel'],
  // Made where its contract wasn't known.
  [
    'nutrition_plans',
    'description',
    { user_id: 'author', client_contract_id: 'contract' },
    'Felix Seidel',
  ],
  ['goal_milestones', 'description', { goal_id: 'goal' }, 'Felix Seidel'],
  ['tasks', 'description', { client_id: 'felix', title: 'Call' }, 'Call · Felix Seidel'],
  ['client_goals', 'title', { user_id: 'felix' }, 'Knee, left · Felix Seidel'],
  // As the screens call it.
  [
    'workout_exercises',
    'notes',
    { user_id: 'felix', exercise_id: 'squat' },
    'Kniebeuge · Felix Seidel',
  ],
])(
  'names the record and its owner of a refused edit of %s, even when the mirror has lost both',
  async (table, column, owner, about) => {
    // The owner is reached by a different path for each table: directly by user_id or client_id,
    // through the contract's client_id, or through the goal's user_id. The exercise has two names,
    // and the notice is expected to show the German one.
    const others = [
      ['profiles', { id: 'felix', first_name: 'Felix', last_name: 'Seidel' }],
      ['client_contracts', { id: 'contract', client_id: 'felix' }],
      ['client_goals', { id: 'goal', user_id: 'felix' }],
      ['exercises', { id: 'squat', name: 'Squat', j_name_i18n: { de: 'Kniebeuge' } }],
    ] as const;
    for (const [other, row] of others) test.store.storeRows(other, [row]);
    const id = await synced(table, { ...owner, [column]: 'Knee' });
    test.device.network.online = false;
    await test.repo(table).update(id, { [column]: 'Knee, left' });
    // The owner's rows and then the edited row itself leave the mirror only after the edit is
    // queued. When the refusal comes, nothing is left there to look the names up in, so the notice
    // depends on what was known at the time of the edit.
    for (const [other, row] of others) test.store.deleteRows(other, [row.id], false);
    test.store.deleteRows(table, [id], false);
    refuse({ code: 'permission_denied' });
    test.device.network.online = true;
    await push(table);
    expect(test.heard('sync:dead-letter')).toMatchObject([
      { about, text: 'Knee, left', changedAt: expect.any(String) },
    ]);
  },
);

describe('after a long time offline', () => {
  it.each(['client_goals', 'goal_milestones'])(
    'everything follows within seconds once a push of %s gets through',
    async (first) => {
      const goal_id = await synced('client_goals');
      test.device.network.online = false;
      const newGoal = await test.repo('client_goals').create({});
      await test.repo('goal_milestones').create({ goal_id });
      // This milestone belongs to a goal that is still queued itself, whereas the goal of the one
      // before is on the server already. When the milestones are pushed first, this one gets there
      // ahead of its parent and has to follow it later.
      await test.repo('goal_milestones').create({ goal_id: newGoal.id });
      // Seven minutes of failing come first, and then only 20 seconds are granted for both queues
      // to empty. A table that sat out a long delay built up while offline would miss that.
      await test.time.pass(7 * 60_000);
      test.device.network.online = true;
      await push(first);
      await test.time.pass(20_000);
      expect([...test.queued('client_goals'), ...test.queued('goal_milestones')]).toEqual([]);
    },
  );
});

describe('a refused edit', () => {
  // Each case ends in exactly one of three places. An unknown error or silence is not final, so
  // the change stays queued. A validation error and a conflict are final, yet the same
  // conflict_not_found is only announced for a task and parked for a template. A denied permission
  // is final too, unless the reason is the client's missing consent, which the user can still
  // obtain.
  it.each<
    [string, string, Refusal | 'silence', { queued: number; parked: number; dropped: number }]
  >([
    ['is tried again', 'tasks', { code: 'unknown_error' }, { queued: 1, parked: 0, dropped: 0 }],
    ['is tried again', 'tasks', 'silence', { queued: 1, parked: 0, dropped: 0 }],
    ['is announced', 'tasks', { code: 'validation_error' }, { queued: 0, parked: 0, dropped: 1 }],
    ['is announced', 'tasks', { code: 'conflict_not_found' }, { queued: 0, parked: 0, dropped: 1 }],
    [
      'waits for the user',
      'workout_templates',
      { code: 'conflict_not_found' },
      { queued: 0, parked: 1, dropped: 0 },
    ],
    [
      'waits for the user',
      'tasks',
      { code: 'permission_denied', permission_reason: 'consent_missing' },
      { queued: 0, parked: 1, dropped: 0 },
    ],
  ])('%s: %s, %o', async (_, table, refusal, expected) => {
    const id = await synced(table);
    refuse(refusal);
    await test.repo(table).update(id, { description: 'new' });
    await push(table);
    expect({ queued: test.repo(table).getPendingCount(), ...counts() }).toEqual(expected);
  });

  it('stays on screen until the server has returned its version', async () => {
    const id = await synced('tasks', { title: 'Call' });
    refuse({ code: 'validation_error' });
    await test.repo('tasks').update(id, { title: 'x' });
    await test.time.settle();
    // The refusal is final, so no queued change stands behind this title any more. The mirror
    // still keeps it, and only the server's own row, fetched within the next 10 seconds, puts
    // 'Call' back.
    expect(await test.repo('tasks').getById(id)).toMatchObject({ title: 'x' });
    await test.time.pass(10_000);
    expect(await test.repo('tasks').getById(id)).toMatchObject({ title: 'Call' });
  });

  it('waits for the user after a day of failing', async () => {
    const id = await synced('tasks');
    refuse({ code: 'unknown_error', message: 'deadlock' });
    await test.repo('tasks').update(id, { title: 'x' });
    // One minute short of a day the change is still being retried. The 10 minutes that follow
    // bring it to a day and 9 minutes, by which time it has to be in the ledger with the last
    // reason that the server gave.
    await test.time.pass(DAY - 60_000);
    expect(test.device.ledger).toEqual([]);
    await test.time.pass(10 * 60_000);
    const [entry] = test.device.ledger;
    expect(entry).toMatchObject({ reason_code: 'unknown_error', reason_message: 'deadlock' });
    // The entry has to report the number of tries that the change itself has counted, not a count
    // of its own.
    expect(entry?.attempts).toBe(entry?.change.retryCount);
  });

  it('is merged, and asks nobody, when a colleague was first just before days without a connection', async () => {
    const id = await synced('tasks', { title: 'Call' });
    // The colleague's version is held back for 15 seconds and the connection goes 1 second after
    // the own edit, so this device goes offline without having seen that version.
    test.server.heldBackMs = 15_000;
    await test.time.pass(60_000);
    const payload = { id, description: 'Theirs' };
    test.server.push([{ id: 'x', table: 'tasks', operation: 'update', payload }], 'Ben');
    await test.repo('tasks').update(id, { title: 'Mine' });
    await test.time.pass(1000);
    test.device.network.online = false;
    // Two days are longer than the day after which a failing change is parked. The ledger has to
    // stay empty all the same, as time without a connection is no failure of the change. The two
    // edits touch different columns, so the merged row keeps the own title and the colleague's
    // description.
    await test.time.pass(2 * DAY);
    test.device.network.online = true;
    await test.time.pass(10 * 60_000);
    expect(test.device.ledger).toEqual([]);
    expect(test.server.rows('tasks').get(id)).toMatchObject({ title: 'Mine', ...payload });
  });

  it('is still retried when the machine’s clock was a day slow and is put right', async () => {
    test.device.clockError = -DAY;
    const id = await synced('tasks');
    refuse({ code: 'unknown_error' });
    await test.repo('tasks').update(id, { title: 'x' });
    await test.time.pass(60_000);
    // The change was made while the clock showed a day too little. Once the clock is right, it
    // looks a day and a minute old, and a day and 11 minutes at the end, although only 11 minutes
    // have passed. An age taken from the raw clock would park it.
    test.device.clockError = 0;
    await test.time.pass(10 * 60_000);
    expect(test.device.ledger).toEqual([]);
  });
});

/** Without its plan, the server has no place for a day. */
const refusePlans = (code: string) => {
  // The code for everything but the plan is one that `waitsForParent` recognises and
  // `isTerminalError` does not. The parts are therefore never refused for good by themselves, and
  // what happens to them has to follow from the plan's fate.
  test.server.judge = ({ table }) => ({
    code: table === 'workout_plans' ? code : 'fk_parent_missing',
  });
};

it('gives what was written of a refused plan back in one notice, without what its template says', async () => {
  const template = { name: 'Back', data: { days: [{ name: 'Day A', notes: 'Warm up first' }] } };
  const template_id = await synced('workout_templates', template);
  test.device.network.online = false;
  const plan = await test.repo('workout_plans').create({ template_id, name: 'Back' });
  // The day repeats the template's name and notes word for word. The notice must leave these out,
  // so that 'With a band', the only words written here, is its whole text.
  const day = { name: 'Day A', notes: 'Warm up first', workout_plan_id: plan.id };
  const workout = await test.repo('workouts').create(day);
  const entries = test.repo('workout_exercises');
  await entries.create({ workout_id: workout.id, notes: 'With a band' });
  refusePlans('permission_denied');
  test.device.network.online = true;
  await test.time.pass(60_000);
  // Three refused changes make one notice, under the plan's id. A notice for the workout or for
  // its entry would make this list longer and fail the match.
  expect(test.heard('sync:dead-letter')).toMatchObject([
    { table: 'workout_plans', id: plan.id, text: 'With a band' },
  ]);
  expect(test.device.ledger).toEqual([]);
  // The plan takes its parts along everywhere: neither the queue nor the mirror may keep a workout
  // or an entry whose plan will never exist on the server.
  for (const table of ['workout_plans', 'workouts', 'workout_exercises']) {
    expect(test.queued(table)).toEqual([]);
    expect(await test.repo(table).getAll()).toEqual([]);
  }
  // Its editor may still be open.
  await entries.create({ workout_id: workout.id, notes: 'And slowly' });
  // The new entry belongs to a workout that went down with its plan. It can't arrive either, so
  // its words are handed back in a notice of their own instead of waiting for a parent that never
  // comes.
  await test.time.pass(60_000);
  expect(test.heard('sync:dead-letter').at(-1)).toMatchObject({ text: 'And slowly' });
});

it('offers nothing to copy of a refused entry that is as its template has it', async () => {
  const source_template_id = await synced('supplement_templates', { name: 'Sleep' });
  const zinc = { name: 'Zinc', comment: 'In the evening' };
  // The item has the same name and comment as the entry that is refused below, and the plan names
  // this template as its source. The comparison needs both: the link to the template and equal
  // words.
  await synced('supplement_template_items', { ...zinc, template_id: source_template_id });
  const plan_id = await synced('supplement_plans', { source_template_id });
  refuse({ code: 'validation_error' });
  await test.repo('supplement_plan_items').create({ ...zinc, plan_id });
  await test.time.pass(60_000);
  const [letter, ...others] = test.heard('sync:dead-letter');
  // Exactly one notice is due, since the refusal itself still has to be told. It just has no text,
  // because nothing in the entry was written by the user.
  expect([letter, others]).toEqual([expect.objectContaining({ code: 'validation_error' }), []]);
  expect(letter).not.toHaveProperty('text');
});

it('asks only about a plan that the server fails on, and sends its parts after it', async () => {
  refusePlans('unknown_error');
  const plan = await test.repo('workout_plans').create({ name: 'Back' });
  await test.repo('workouts').create({ workout_plan_id: plan.id });
  // Both changes fail for two days, twice the time after which a failing change is parked. Only
  // the plan may be, because the workout merely waits for it, and a question about the workout
  // would be one that the user can't answer.
  await test.time.pass(2 * DAY);
  expect(test.device.ledger).toMatchObject([{ table: 'workout_plans' }]);
  test.server.judge = () => null;
  // Only the plan is resent by hand. The workout is still queued and has to follow by itself
  // within the minute.
  await test.repo('workout_plans').resendUnsent(String(plan.id));
  await test.time.pass(60_000);
  expect(test.server.liveRows('workouts')).toHaveLength(1);
  expect(test.device.ledger).toEqual([]);
});

it('never brings back silently what a colleague has removed from a new plan', async () => {
  const table = 'nutrition_plans';
  const data = { meals: [{ id: 'oats' }, { id: 'nuts' }] };
  test.device.network.online = false;
  const payload = await test.repo(table).create({ client_contract_id: 'contract', data });
  await test.time.pass(60_000);
  // The same row reaches the server under a mutation id that this device has never used. The
  // server therefore can't recognise the device's own creation as a repetition when it comes, and
  // the colleague's shorter list is by then the current version.
  test.server.push([{ id: 'forgotten', table, operation: 'create', payload }], 'Anna');
  const less = { id: payload.id, data: { meals: [{ id: 'oats' }] } };
  test.server.push([{ id: 'removed', table, operation: 'update', payload: less }], 'Ben');
  test.device.network.online = true;
  await push(table);
  await test.time.pass(60_000);
  expect(test.server.liveRows(table)).toMatchObject([less]);
  // The device has not sent the plan before, so it can't explain the row that it meets under the
  // same id. It leaves the server's version alone and asks the user, instead of writing 'nuts'
  // back.
  expect(test.device.ledger).toMatchObject([{ row_id: payload.id, kind: 'conflict' }]);
});

it('takes a new plan for sent that it sends again days later, when the server has forgotten it', async () => {
  const table = 'nutrition_plans';
  const { network } = test.device;
  // Requests reach the server, but their responses are lost. Unlike in the test before, the device
  // knows that it has sent this plan and that it may have arrived.
  network.weather = { ...FAIR, arrives: 0, responseLost: 1 };
  const data = { meals: [{ id: 'oats' }, { id: 'nuts' }] };
  const { id } = await test.repo(table).create({ client_contract_id: 'contract', data });
  await test.time.pass(5000);
  const less = { id, data: { meals: [{ id: 'oats' }] } };
  test.server.push([{ id: 'removed', table, operation: 'update', payload: less }], 'Ben');
  // The server can't replay its answer to the first request any more, so the repeated creation is
  // judged anew against a row that a colleague has shortened since. The device has to conclude
  // that its plan had arrived, ask nobody and take over the shorter list.
  test.server.forgetOutcomes();
  network.weather = FAIR;
  await test.time.pass(600_000);
  await test.time.finish(test.repo(table).sync());
  expect(test.device.ledger).toEqual([]);
  expect(test.server.liveRows(table)).toMatchObject([less]);
  expect(await test.repo(table).getAll()).toMatchObject([less]);
});

it('leaves a client the former plan if the new one is refused before a sign-in has fetched any', async () => {
  const table = 'nutrition_plans';
  const plan = { client_contract_id: 'contract', is_active: true };
  const id = await synced(table, plan);
  test.device.network.online = false;
  await test.repo(table).create(plan);
  // The queue is copied before the sign-out and handed back after the sign-in, when the mirror has
  // not fetched any plan yet. What is to happen to the former plan must therefore follow from the
  // kept changes alone.
  const kept = test.queued(table);
  test.device.forceSignOut();
  // A change to the former plan would be accepted, and only the new plan is refused. If the device
  // sent the switching off regardless, the client would end up with no active plan at all.
  test.server.judge = ({ payload }) => (payload.id === id ? null : { code: 'permission_denied' });
  test.device.network.online = true;
  await test.device.signIn();
  test.repo(table).adoptKeptChanges(kept);
  await push(table);
  await test.time.pass(60_000);
  expect(test.server.liveRows(table)).toMatchObject([{ id, is_active: true }]);
});

it('leaves a client the plan to which a colleague has gone back before a sign-in has fetched any', async () => {
  const table = 'nutrition_plans';
  const plan = { client_contract_id: 'contract', is_active: true };
  const id = await synced(table, plan);
  test.device.network.weather = { ...FAIR, arrives: 0, responseLost: 1 };
  await test.repo(table).create(plan);
  await test.time.pass(10_000);
  const kept = test.queued(table);
  test.device.forceSignOut();
  const payload = { id, is_active: true };
  // The colleague's choice is younger than anything in the kept queue, in which the new plan still
  // counts as unsent. Sending that plan's consequences again after the sign-in would switch the
  // first plan off against that choice.
  test.server.push([{ id: 'back', table, operation: 'update', payload }], 'Ben');
  test.device.network.weather = FAIR;
  await test.device.signIn();
  test.repo(table).adoptKeptChanges(kept);
  await push(table);
  await test.time.pass(60_000);
  expect(test.server.rows(table).get(id)).toMatchObject(payload);
});

it('asks nobody about their own edit of a plan that was replaced before its answer came', async () => {
  const table = 'nutrition_plans';
  const plan = { client_contract_id: 'contract', is_active: true };
  const id = await synced(table, { ...plan, name: 'Summer' });
  // The second plan switches the first one off. The edit below therefore really changes is_active
  // when it switches the first on again.
  await synced(table, plan);
  test.device.network.weather = { ...FAIR, arrives: 0, responseLost: 1 };
  // The server stores this edit, but the device never hears of it. When it later meets 'Autumn' on
  // the server, which differs from the 'Summer' that it last saw confirmed, it has to recognise
  // its own writing and not take it for a colleague's.
  await test.repo(table).update(id, { name: 'Autumn', is_active: true });
  await test.time.pass(1000);
  test.device.network.online = false;
  test.device.network.weather = FAIR;
  await test.repo(table).update(id, { name: 'Winter' });
  // The third plan replaces the first one once more, so the queued edit of the first has to arrive
  // with the new name and switched off.
  await test.repo(table).create(plan);
  test.device.network.online = true;
  await test.time.pass(60_000);
  expect(test.device.ledger).toEqual([]);
  expect(test.server.rows(table).get(id)).toMatchObject({ name: 'Winter', is_active: false });
});

it.each([
  ['unseen', 'switched off'],
  ['seen', 'replaced'],
])(
  "keeps a colleague's text, %s here, in a new plan that is %s while the server gives no clear answer",
  async (text, change) => {
    const table = 'nutrition_plans';
    const repo = test.repo(table);
    const plan = { client_contract_id: 'contract', is_active: true, description: 'Low fat' };
    test.device.network.weather = { ...FAIR, arrives: 0, responseLost: 1 };
    const id = String((await repo.create({ ...plan })).id);
    await test.time.pass(1000);
    test.device.network.weather = FAIR;
    const payload = { id, description: 'No nuts, allergic!' };
    // The colleague's text goes in before the server's push is mocked, as the mock would swallow
    // it too.
    test.server.push([{ id: 'colleague', table, operation: 'update', payload }], 'Ben');
    // The response names no mutation, neither as stored nor as refused. Such a change is
    // unconfirmed: it may not be given up, and the server can't be assumed to lack it.
    const unclear = vi.spyOn(test.server, 'push').mockReturnValue({ success: false });
    // In the 'seen' case the plan is replaced on top of the colleague's text. In the other case
    // the device makes its change first and finds that text only with the pull below.
    if (text === 'seen') await test.time.finish(repo.pullFromServer());
    if (change === 'replaced') await repo.create({ ...plan });
    else await repo.update(id, { is_active: false });
    await test.time.finish(repo.pullFromServer());
    await test.time.pass(1_200_000);
    unclear.mockRestore();
    await test.time.pass(600_000);
    // The queued creation carries 'Low fat' for the very column that the colleague has changed.
    // Sending it whole once the server answers again would overwrite the warning, so only the
    // switching off may still take effect.
    expect(test.server.rows(table).get(id)).toMatchObject({ ...payload, is_active: false });
    expect(test.device.ledger).toEqual([]);
  },
);

it('leaves a client the plan to which a colleague has gone back from a new one without an answer', async () => {
  const table = 'nutrition_plans';
  const repo = test.repo(table);
  const plan = { client_contract_id: 'contract', is_active: true };
  const id = await synced(table, plan);
  test.device.network.weather = { ...FAIR, arrives: 0, lost: 1 };
  const payload = await repo.create(plan);
  await test.time.pass(1000);
  await repo.update(String(payload.id), { description: 'Low fat' });
  // None of the device's own requests arrives, so the creation is put on the server by hand, as it
  // was before the description was added. The device can't tell whether this was its own request.
  test.server.push([{ id: 'forgotten', table, operation: 'create', payload }], 'Anna');
  const back = { id, is_active: true };
  // The colleague goes back to the first plan after the new one is there. The queue still holds
  // the creation with its later description, and neither may switch the first plan off again.
  test.server.push([{ id: 'back', table, operation: 'update', payload: back }], 'Ben');
  test.device.network.weather = FAIR;
  await test.time.finish(repo.pullFromServer());
  await test.time.pass(600_000);
  expect(test.server.rows(table).get(id)).toMatchObject(back);
});

it('asks nobody about their own text that the server trims and first gives no clear answer to', async () => {
  const repo = test.repo('tasks');
  test.device.network.weather = { ...FAIR, arrives: 0, responseLost: 1 };
  const id = String((await repo.create({ title: 'Call ' })).id);
  await test.time.pass(1000);
  const rows = test.server.rows('tasks');
  // Shortening the stored title imitates a server that trims its input. The pull then shows 'Call'
  // where the device had sent 'Call ', and this difference must not pass for a colleague's edit.
  rows.set(id, { ...rows.get(id), title: 'Call' });
  test.device.network.weather = FAIR;
  // Only the next push goes unanswered. The update thus stays queued while the pull brings the
  // trimmed row, which is when the two versions are compared.
  vi.spyOn(test.server, 'push').mockReturnValueOnce({ success: false });
  await repo.update(id, { title: 'Call Aylin' });
  await test.time.finish(repo.pullFromServer());
  await test.time.pass(60_000);
  expect(test.device.ledger).toEqual([]);
  expect(rows.get(id)).toMatchObject({ title: 'Call Aylin' });
});

it('shows what a colleague has filled in where an own value is refused', async () => {
  const table = 'custom_field_values';
  // Both sides create the value under this one id, so the own creation runs into a row that exists
  // already.
  const id = 'd0000000-0000-5000-a000-000000000001';
  const theirs = { id, value: 'Left-handed' };
  test.server.push([{ id: 'theirs', table, operation: 'create', payload: theirs }], 'Ben');
  await test.time.pass(5000);
  refuse({ code: 'validation_error' });
  test.device.network.online = false;
  await test.repo(table).create({ id, value: 'Right-handed' });
  test.device.network.online = true;
  await test.time.finish(test.repo(table).pullFromServer());
  await test.time.pass(60_000);
  // A refused new row normally leaves the screen. Here the server has a row under the same id, and
  // it has to appear instead of an empty field.
  expect(await test.repo(table).getAll()).toMatchObject([theirs]);
});

it('takes a refused new row off the screen, and recognises its children by it', async () => {
  refuse({ code: 'validation_error' });
  const goal = await test.repo('client_goals').create({ title: 'Run' });
  await push('client_goals');
  expect(await test.repo('client_goals').getAll()).toEqual([]);
  expect(test.heard('sync:changes:client_goals').at(-1)).toMatchObject({ deletes: [goal.id] });
  // The server has no objection any more, so the code 'parent_dropped' can only come from the
  // device, which remembers that the goal was given up.
  refuse(null);
  await test.repo('goal_milestones').create({ goal_id: goal.id, description: 'Slowly' });
  await push('goal_milestones');
  expect(test.heard('sync:dead-letter').at(-1)).toMatchObject({
    ...{ code: 'parent_dropped', text: 'Slowly' },
  });
});

it('shows a refused new row again when an earlier request had brought it to the server', async () => {
  const send = test.server.push.bind(test.server);
  let attempts = 0;
  test.server.push = (mutations, from) => {
    attempts += 1;
    if (attempts > 1) {
      const error = { code: 'validation_error' };
      return { failures: mutations.map(({ id }) => ({ id, error })) };
    }
    // The row is stored before the error is thrown. The device sees a lost connection and can't
    // know that its creation arrived.
    send(mutations, from);
    throw new Error('Connection lost');
  };
  await test.repo('tasks').create({ title: 'Call' });
  await test.time.pass(60_000);
  // The second attempt ends in a final refusal, so there is no third. The refusal first takes the
  // row off the screen as one that never existed, and a fetch has to bring it back.
  expect(attempts).toBe(2);
  expect(await test.repo('tasks').getAll()).toMatchObject([{ title: 'Call' }]);
});

it('keeps a row on screen that was created twice when only the first creation is accepted', async () => {
  const id = 'the same';
  await test.repo('tasks').create({ id, title: 'Call' });
  await test.repo('tasks').create({ id, title: 'Write' });
  test.server.judge = ({ payload }) =>
    payload.title === 'Write' ? { code: 'validation_error' } : null;
  // Without pulls the mirror can't be repaired from the server. If the second creation's refusal
  // removed the row, it would stay away, although the first creation has stored it.
  vi.spyOn(test.server, 'pull').mockImplementation(() => {
    throw new Error('Connection lost');
  });
  await test.time.pass(10_000);
  expect(test.server.liveRows('tasks')).toMatchObject([{ title: 'Call' }]);
  expect(test.queued('tasks')).toEqual([]);
  expect(await test.repo('tasks').getById(id)).not.toBeNull();
});

it('deletes a row that had arrived although its repeated creation is refused meanwhile', async () => {
  const repo = test.repo('tasks');
  const send = test.server.push.bind(test.server);
  test.server.push = (mutations, from) => {
    send(mutations, from);
    throw new Error('Connection lost');
  };
  const id = String((await repo.create({ title: 'Call' })).id);
  await test.time.pass(1000);
  await repo.update(id, { title: 'Write' });
  test.server.push = (mutations) => {
    // This version of push serves one request only. It puts the working one back, has the row
    // deleted while the request is still out, and then refuses what was sent.
    test.server.push = send;
    void repo.delete(id);
    const error = { code: 'validation_error' };
    return { failures: mutations.map((mutation) => ({ id: mutation.id, error })) };
  };
  await test.time.pass(60_000);
  // Dropping the row together with its refused creation would discard the deletion as well, and
  // 'Call', which arrived with the first request, would live on at the server.
  expect([test.server.liveRows('tasks'), test.queued('tasks')]).toEqual([[], []]);
});

it('shows a row again whose deletion was refused, with the edits made before it', async () => {
  const id = await synced('tasks', { title: 'Call' });
  // Only the deletion is refused. The edit made before it would be accepted, so it must not be
  // lost when the deletion takes its place in the queue.
  test.server.judge = ({ operation }) =>
    operation === 'delete' ? { code: 'permission_denied' } : null;
  test.device.network.online = false;
  await test.repo('tasks').update(id, { title: 'Write' });
  await test.repo('tasks').delete(id);
  test.device.network.online = true;
  await test.time.pass(60_000);
  expect(await test.repo('tasks').getAll()).toMatchObject([{ title: 'Write' }]);
  expect(test.server.liveRows('tasks')).toMatchObject([{ title: 'Write' }]);
});

it('sends an edit without a response again when the deletion that followed is refused', async () => {
  const id = await synced('client_notes', { content: 'old' });
  const { network } = test.device;
  network.weather = { ...FAIR, arrives: 0, lost: 1 };
  await test.repo('client_notes').update(id, { content: 'new' });
  await test.time.pass(90_000);
  // The edit has gone unanswered for 90 seconds when the row is deleted. The device has to keep it
  // beside the deletion: should the deletion be refused, the new content may exist nowhere but
  // here.
  await test.repo('client_notes').delete(id);
  network.weather = FAIR;
  test.server.judge = ({ operation }) =>
    operation === 'delete' ? { code: 'permission_denied' } : null;
  // Half a day is less than the day after which a failing change is parked, so the edit has to get
  // through by ordinary retries.
  await test.time.pass(DAY / 2);
  expect(test.server.rows('client_notes').get(id)).toMatchObject({ content: 'new' });
  expect(await test.repo('client_notes').getById(id)).toMatchObject({ content: 'new' });
});

it('lets nobody choose between two own edits of which the first arrives late', async () => {
  const id = await synced('client_notes', { content: 'old' });
  const { network } = test.device;
  network.weather = { ...FAIR, arrives: 0, late: 1 };
  await test.repo('client_notes').update(id, { content: 'new' });
  await test.time.pass(5000);
  // The first edit is still under way when the second is made. It can reach the server after this
  // one is queued and then looks like a version that the device has not confirmed.
  await test.repo('client_notes').update(id, { content: 'newer' });
  network.weather = FAIR;
  refuse({ code: 'unknown_error' });
  // With the 5,000 ms before, 60,050 ms have now passed since the first edit, and until here the
  // server has refused all that it judged. Both edits are the user's own, so the newer one has to
  // win without a question.
  await test.time.pass(55_050);
  refuse(null);
  await test.time.pass(300_000);
  expect(test.server.liveRows('client_notes')).toMatchObject([{ content: 'newer' }]);
  expect(counts()).toEqual({ parked: 0, dropped: 0 });
});

it('tells nobody that an exercise which a colleague has removed could not move', async () => {
  const table = 'workout_exercises';
  const id = await synced(table, { notes: 'Slowly' });
  const remove = { id: 'theirs', table, operation: 'delete', payload: { id } } as const;
  test.server.push([remove], 'Phone');
  // The edit only moves the exercise and holds no words. Losing it costs the user nothing, so it
  // ends without a notice, and the row simply leaves the screen as the colleague wanted.
  await test.repo(table).update(id, { order_index: 2 });
  await push(table);
  expect(await test.repo(table).getAll()).toEqual([]);
  expect(counts()).toEqual({ parked: 0, dropped: 0 });
});

it('counts a deletion as done when the server has no such row', async () => {
  const id = await synced('workout_templates');
  // The server loses the row without a trace of its deletion. An edit of such a template would be
  // parked for the user, but a deletion has what it wanted already.
  test.server.rows('workout_templates').clear();
  await test.repo('workout_templates').delete(id);
  await push('workout_templates');
  expect({ ...counts(), rows: await test.repo('workout_templates').getAll() }).toEqual({
    parked: 0,
    dropped: 0,
    rows: [],
  });
});

describe('a nutrition plan that takes the place of another', () => {
  const PLANS = 'nutrition_plans';
  const onServer = (id: string) => test.server.rows(PLANS).get(id);
  // All plans made here hang on one contract and are switched on, so each new one takes the place
  // of the one before. The call returns after a push of the plans.
  const plan = (fields: object) =>
    synced(PLANS, { client_contract_id: 'contract', is_active: true, ...fields });

  it('leaves that one on when a colleague has deleted the new one', async () => {
    const next = await plan({ name: 'Next' });
    // This plan comes second and has switched 'Next' off. Going back to 'Next' is therefore a real
    // change, one that the server can't store because the colleague has deleted that row.
    const running = await plan({ name: 'Running' });
    test.server.push(
      [{ id: 'x', table: PLANS, operation: 'delete', payload: { id: next } }],
      'Ben',
    );
    await test.repo(PLANS).update(next, { is_active: true });
    // The mirror switches the running plan off at once, before the server is asked. When the other
    // change fails, this has to be undone here and must not have been sent there.
    expect(await test.repo(PLANS).getById(running)).toMatchObject({ is_active: false });
    await push(PLANS);
    await test.time.pass(10_000);
    expect(onServer(running)).toMatchObject({ is_active: true });
    expect(await test.repo(PLANS).getById(running)).toMatchObject({ is_active: true });
  });

  it('leaves that one on for as long as it is parked, and no longer', async () => {
    const running = await plan({});
    refuse({ code: 'permission_denied', permission_reason: 'consent_missing' });
    const next = await plan({});
    await test.time.pass(10_000);
    expect(await test.repo(PLANS).getById(running)).toMatchObject({ is_active: true });
    refuse(null);
    // The resent plan is accepted now, and only with that may the running one go off: the expected
    // states turn from on and nothing stored to off and on.
    for (const { row_id } of test.device.ledger) await test.repo(PLANS).resendUnsent(row_id);
    await test.time.pass(10_000);
    expect([running, next].map((id) => onServer(id)?.is_active)).toEqual([false, true]);
  });

  it('leaves that one on when the server fails on it for days, whatever was edited meanwhile', async () => {
    const running = await plan({});
    // A change to the running plan would be accepted at any time. It is up to the device to hold
    // the switching off back for as long as 'next' is not stored.
    test.server.judge = ({ payload: { id } }) => (id === 'next' ? { code: 'unknown_error' } : null);
    await test.repo(PLANS).create({ id: 'next', client_contract_id: 'contract', is_active: true });
    await test.time.pass(5000);
    // The edit joins a creation that has failed already. It must neither detach the switching off
    // from that creation nor let it through on its own.
    await test.repo(PLANS).update('next', { name: 'Cut' });
    await test.time.pass(5000);
    expect(onServer(running)).toMatchObject({ is_active: true });
    test.device.network.online = false;
    await test.time.pass(2 * DAY);
    test.device.network.online = true;
    await test.time.pass(DAY);
    expect(test.device.ledger).toHaveLength(1);
    expect(onServer(running)).toMatchObject({ is_active: true });
  });

  it.each([
    ['the other that was tried', null],
    ['the one before both', { code: 'permission_denied' }],
  ])('leaves %s on when it is chosen again and parked', async (_, refusal) => {
    const running = await plan({});
    const parked = { code: 'permission_denied', permission_reason: 'consent_missing' };
    const fields = { client_contract_id: 'contract', is_active: true };
    test.server.judge = ({ payload: { id } }) => (id === 'next' ? parked : refusal);
    await test.repo(PLANS).create({ ...fields, id: 'next' });
    // It is on its way.
    await test.time.pass(0);
    await test.repo(PLANS).create({ ...fields, id: 'other' });
    await test.repo(PLANS).update('next', { is_active: true });
    // From here on only creations get the second verdict, so changes to the running plan go
    // through. With null, 'other' is stored and stays on. With the denial neither new plan exists
    // on the server, and the running one has to be on.
    test.server.judge = ({ operation, payload: { id } }) =>
      id === 'next' ? parked : operation === 'create' ? refusal : null;
    await test.time.pass(60_000);
    const isOn = ({ is_active }: { readonly is_active?: unknown }) => is_active;
    expect(test.server.liveRows(PLANS).filter(isOn)).toMatchObject([
      { id: refusal ? running : 'other' },
    ]);
  });

  describe('on a server that holds its youngest rows back', () => {
    const assigned = { client_contract_id: 'contract', is_active: true };
    const unanswered = { ...FAIR, arrives: 0, lost: 1 };

    beforeEach(() => {
      test.server.heldBackMs = 15_000;
    });

    // Each case has the end of its title, what the trainer does and the id of the plan that has to
    // be on at the end. All start with 'first' on both sides.
    it.each<[string, () => Promise<unknown>, string]>([
      [
        'to which the trainer has gone back',
        async () => {
          await test.repo(PLANS).create({ ...assigned, id: 'next' });
          // The 5 seconds are enough for an answer to the push but less than the 15 for which the
          // server holds the new row back, so pulls don't show it yet.
          await test.time.pass(5000);
          await test.repo(PLANS).update('first', { is_active: true });
        },
        'first',
      ],
      [
        'whose successor was deleted on its way',
        async () => {
          await test.repo(PLANS).create({ ...assigned, id: 'next' });
          // No time passes, so the creation is still on its way when the trainer changes his mind.
          // Its answer comes after 'next' has been deleted here.
          await test.time.pass(0);
          await test.repo(PLANS).update('first', { is_active: true });
          await test.repo(PLANS).delete('next');
        },
        'first',
      ],
      [
        'to which the trainer has gone back twice without an answer',
        async () => {
          await test.repo(PLANS).create({ ...assigned, id: 'next' });
          await test.time.pass(5000);
          test.device.network.weather = unanswered;
          await test.time.pass(60_000);
          // Both plans are made and abandoned while nothing gets through. Their creations, each
          // with a switching off of 'first', must not take effect after the last choice, which is
          // 'first'.
          for (const id of ['third', 'fourth']) {
            await test.repo(PLANS).create({ ...assigned, id });
            await test.repo(PLANS).update('first', { is_active: true });
          }
          test.device.network.weather = FAIR;
        },
        'first',
      ],
      [
        'to which the trainer has gone back before the deleted successor arrives',
        async () => {
          test.device.network.weather = unanswered;
          await test.repo(PLANS).create({ ...assigned, id: 'next' });
          await test.time.pass(0);
          await test.repo(PLANS).update('first', { is_active: true });
          await test.time.pass(5000);
          // The creation of 'next' never had an answer, so the device can't just forget the row.
          // It may exist on the server, and then it has to be deleted there.
          await test.repo(PLANS).delete('next');
          test.device.network.weather = FAIR;
        },
        'first',
      ],
      [
        'that is switched on again once the wrong one is deleted',
        async () => {
          await test.repo(PLANS).create({ ...assigned, id: 'wrong' });
          await test.time.pass(5000);
          await test.repo(PLANS).delete('wrong');
          await test.repo(PLANS).update('first', { is_active: true });
        },
        'first',
      ],
      [
        'that came after a wrong one was deleted without an answer',
        async () => {
          test.device.network.weather = unanswered;
          await test.repo(PLANS).create({ ...assigned, id: 'wrong' });
          await test.time.pass(5000);
          await test.repo(PLANS).delete('wrong');
          // 'right' takes over from a plan that is deleted here but whose fate on the server is
          // unknown, while 'first' may still be on there. Both have to be off in the end.
          await test.repo(PLANS).create({ ...assigned, id: 'right' });
          test.device.network.weather = FAIR;
        },
        'right',
      ],
      [
        'that came after one without an answer',
        async () => {
          test.device.network.weather = unanswered;
          await test.repo(PLANS).create({ ...assigned, id: 'unanswered' });
          await test.time.pass(5000);
          await test.repo(PLANS).create({ ...assigned, id: 'next' });
          test.device.network.weather = FAIR;
        },
        'next',
      ],
    ])('leaves the client the plan %s', async (_, act, latest) => {
      await plan({ id: 'first' });
      // A minute is longer than the 15 seconds of holding back, so 'first' is known on both sides
      // before the scenario starts.
      await test.time.pass(60_000);
      await act();
      await test.time.pass(10 * 60_000);
      const isOn = ({ is_active }: { readonly is_active?: unknown }) => is_active;
      // A match of arrays compares their lengths too, so a second active plan fails here as well
      // as none. Server and mirror must agree.
      expect(test.server.liveRows(PLANS).filter(isOn)).toMatchObject([{ id: latest }]);
      expect(test.store.getRows(PLANS).filter(isOn)).toMatchObject([{ id: latest }]);
    });

    it.each([
      ['the server fails on the one tried meanwhile', false],
      ['an outage holds up both', true],
    ])(
      'sends what is changed of the plan to which the trainer goes back while %s',
      async (_, isOutage) => {
        await plan({ id: 'first' });
        await test.time.pass(60_000);
        const push = test.server.push.bind(test.server);
        const failing = vi.spyOn(test.server, 'push').mockImplementation((mutations, device) => {
          // One such plan makes the whole request fail. What is changed of 'first' can only arrive
          // if it is sent apart from 'next', and without waiting for it.
          if (isOutage || mutations.some(({ payload }) => payload.id === 'next'))
            throw new SyncHttpError('Fault', 500);
          return push(mutations, device);
        });
        await test.repo(PLANS).create({ ...assigned, id: 'next' });
        await test.time.pass(0);
        const edit = { is_active: true, description: 'Less salt' };
        await test.repo(PLANS).update('first', edit);
        await test.time.pass(3_600_000);
        if (isOutage) failing.mockRestore();
        // Only while it takes others does the server fail on a plan by itself.
        for (let hour = 0; hour < 6; hour++) {
          await test.repo('tasks').create({ title: 'Call' });
          await test.time.pass(3_600_000);
        }
        expect(test.server.rows(PLANS).get('first')).toMatchObject(edit);
      },
    );
  });

  it.each([
    ['before this computer hears of it', FAIR],
    ['before the answer comes that was lost', { ...FAIR, arrives: 0, responseLost: 1 }],
  ])('leaves that one on when a colleague goes back to it %s', async (_, weather) => {
    test.server.heldBackMs = 15_000;
    const running = await plan({});
    await test.time.pass(60_000);
    test.device.network.weather = weather;
    await plan({});
    // The colleague acts 1 second after the new plan was made. The running plan's new version is
    // held back for 15 seconds, so the device has to learn of it later.
    await test.time.pass(1000);
    const again = { id: running, is_active: true };
    test.server.push([{ id: 'x', table: PLANS, operation: 'update', payload: again }], 'Ben');
    // After 20 seconds the colleague's version is no longer held back, and the pull below can
    // return it. A switching off that is still queued for the running plan is older than that
    // choice and has to be given up.
    await test.time.pass(20_000);
    test.device.network.weather = FAIR;
    await test.time.finish(test.repo(PLANS).pullFromServer());
    await test.time.pass(10 * 60_000);
    const isOn = ({ is_active }: { readonly is_active?: unknown }) => is_active;
    expect(test.server.liveRows(PLANS).filter(isOn)).toMatchObject([{ id: running }]);
    expect(test.store.getRows(PLANS).filter(isOn)).toMatchObject([{ id: running }]);
  });

  it.each(['replaced', 'deleted'])(
    'is on though the server takes a %s one after it',
    async (fate) => {
      test.server.heldBackMs = 15_000;
      let attempts = 0;
      test.server.judge = ({ payload: { id } }) =>
        id === 'wrong' && attempts++ < 3 ? { code: 'unknown_error' } : null;
      await plan({ id: 'wrong' });
      await test.time.pass(1000);
      if (fate === 'deleted') await test.repo(PLANS).delete('wrong');
      await plan({ id: 'right' });
      await test.time.pass(3_600_000);
      const isOn = ({ is_active }: { readonly is_active?: unknown }) => is_active;
      expect(test.server.liveRows(PLANS).filter(isOn)).toMatchObject([{ id: 'right' }]);
      expect(test.store.getRows(PLANS).filter(isOn)).toMatchObject([{ id: 'right' }]);
    },
  );

  it('is left to a colleague who has chosen another one since it arrived without an answer', async () => {
    test.server.heldBackMs = 15_000;
    await plan({});
    await test.time.pass(60_000);
    test.device.network.weather = { ...FAIR, arrives: 0, responseLost: 1 };
    await plan({});
    await test.time.pass(1000);
    const payload = { id: 'theirs', client_contract_id: 'contract', company_id: COMPANY };
    const theirs = { ...payload, is_active: true };
    test.server.push([{ id: 'x', table: PLANS, operation: 'create', payload: theirs }], 'Ben');
    await test.time.pass(20_000);
    test.device.network.weather = FAIR;
    await test.time.finish(test.repo(PLANS).pullFromServer());
    await test.time.pass(600_000);
    // The log of applied mutations shows more than the final row would: the device must not have
    // written to the colleague's plan at all, not even to switch it off and on again.
    const written = test.server.applied.filter(({ mutation }) => mutation.payload.id === 'theirs');
    expect(written.map(({ from }) => from)).toEqual(['Ben']);
  });

  it('asks nobody about that one when it was deleted just before', async () => {
    test.server.heldBackMs = 15_000;
    const running = await plan({});
    await test.time.pass(60_000);
    await test.repo(PLANS).delete(running);
    // The new plan would switch its predecessor off, but that one has just been deleted. Such a
    // change would meet no live row, and its refusal must not turn into a question.
    await test.repo(PLANS).create({ client_contract_id: 'contract', is_active: true });
    await test.time.pass(5000);
    // The connection goes after 5 of the 15 seconds, so the device has not got the latest rows
    // back from the server when it starts again.
    test.device.network.online = false;
    await test.time.pass(60_000);
    test.device.network.online = true;
    await test.time.pass(10 * 60_000);
    expect(test.device.ledger).toEqual([]);
    expect(onServer(running)?.deleted_at).toBeTruthy();
  });

  it('is on after the trainer has gone to and fro without an answer', async () => {
    const { network } = test.device;
    for (const id of ['first', 'next']) await plan({ id });
    await test.time.pass(60_000);
    // The first write turns the weather, and nothing in the loop turns it back. Later switches
    // reach the server too, but the device gets no answer and can't tell which of its four choices
    // is in force there.
    test.server.onWrite = () => {
      network.weather = { ...FAIR, arrives: 0, responseLost: 1 };
    };
    for (const id of ['first', 'next', 'first', 'next']) {
      await test.repo(PLANS).update(id, { is_active: true });
      await test.time.pass(5000);
    }
    // The hook has to go before the weather is fair again, or the next write would spoil it once
    // more.
    test.server.onWrite = () => {};
    network.weather = FAIR;
    await test.time.pass(10 * 60_000);
    expect(test.server.liveRows(PLANS).filter((row) => row.is_active)).toMatchObject([
      { id: 'next' },
    ]);
  });

  it('is on before that one is off, should the connection break in between', async () => {
    const running = await plan({});
    test.device.network.online = false;
    const { id } = await test
      .repo(PLANS)
      .create({ client_contract_id: 'contract', is_active: true });
    // The new plan has to come first in the queue. In the other order, a break between the two
    // requests would leave the client without any active plan; this way there are two for a while.
    expect(test.queued(PLANS).map((change) => change.id)).toEqual([id, running]);
  });
});

it('leaves a contract open whose renewal is called off after a colleague has deleted it', async () => {
  const table = 'client_contracts';
  const contract = { client_id: 'client', start_date: '2020-01-01' };
  const id = await synced(table, { ...contract, status: 'archived' });
  const renewal = { ...contract, start_date: '2030-01-01', renewed_from_id: id };
  const next = await synced(table, { ...renewal, status: 'active' });
  test.server.push([{ id: 'x', table, operation: 'delete', payload: { id: next } }], 'Ben');
  // Calling the renewal off has two effects: it ends the renewal and opens the archived contract
  // again. The first can't be stored, since the row is deleted on the server, but the second still
  // has to arrive.
  await test.repo(table).update(next, { status: 'terminated' });
  await push(table);
  await test.time.pass(10_000);
  expect(test.server.liveRows(table)).toMatchObject([{ id, status: 'active' }]);
});

describe('the trainer of a contract', () => {
  const TABLE = 'client_trainer_assignments';

  it('is replaced as a whole or not at all, whatever the disk takes', async () => {
    const contract = { client_contract_id: 'contract' };
    await synced(TABLE, contract);
    await test.time.pass(1000);
    // Only the first removal from the mirror fails, and later ones work. A half-done replacement
    // would leave the predecessor in place beside its successor.
    const remove = vi.spyOn(test.store, 'deleteRows').mockImplementationOnce(() => {
      throw new Error('The disk is full');
    });
    // The date in assigned_at marks a trainer who replaces the others; without it a trainer comes
    // in addition.
    const next = await synced(TABLE, { ...contract, assigned_at: '2026-03-02T09:00:00Z' });
    expect(remove).toHaveBeenCalled();
    await test.time.pass(60_000);
    expect(test.server.liveRows(TABLE)).toMatchObject([{ id: next }]);
  });
});

it('keeps the parts of a refused row queued while the refusal cannot be stored', async () => {
  test.device.network.online = false;
  const { id: goal_id } = await test.repo('client_goals').create({});
  await test.repo('goal_milestones').create({ goal_id, description: 'First 5 km' });
  refuse({ code: 'validation_error' });
  test.device.network.online = true;
  // Every removal fails during the push, so the refused goal can't be taken out of the mirror.
  // Until that works, nothing may be announced and the milestone may not be given up, or the two
  // would be out of step after a restart.
  const remove = vi.spyOn(test.store, 'deleteRows').mockImplementation(() => {
    throw new Error('The disk is full');
  });
  await push('client_goals');
  remove.mockRestore();
  expect(test.heard('sync:dead-letter')).toEqual([]);
  expect(test.repo('goal_milestones').getPendingCount()).toBe(1);
});

it('does not let one unreadable change block its table', async () => {
  const repo = test.repo('tasks');
  test.device.network.online = false;
  for (const title of ['a', 'broken', 'b', 'c']) await repo.create({ title });
  test.device.network.online = true;
  const push = test.server.push.bind(test.server);
  test.server.push = (mutations, from) => {
    // One bad change makes the whole request fail, without a word on which it was. The device has
    // to divide its batch until the others get through.
    if (mutations.some(({ payload }) => payload.title === 'broken')) {
      throw Object.assign(new Error('Bad request'), { status: 400 });
    }
    return push(mutations, from);
  };
  await test.time.pass(10_000);
  expect(test.server.liveRows('tasks').map(({ title }) => title)).toEqual(['a', 'b', 'c']);
  // The refusal concerned a request, not a mutation that the server had judged. Its `http_` code
  // is no definite verdict, so the change stays queued.
  expect(test.queued('tasks')).toMatchObject([{ lastError: { code: 'http_400' } }]);
});

it('never sends the changes of another account', async () => {
  test.device.network.online = false;
  await test.repo('tasks').create({ title: 'mine' });
  // The stored queue is overwritten with the same change under another account and read again, as
  // if that account had left it on this computer.
  const foreign = test.queued('tasks').map((change) => ({ ...change, healthActorId: 'other' }));
  test.store.storeRows('_pending_changes', [
    { id: 'tasks', table_name: 'tasks', changes: JSON.stringify(foreign) },
  ]);
  test.repo('tasks').loadPendingChanges();
  test.device.network.online = true;
  await push('tasks');
  expect(test.server.applied).toEqual([]);
  // The foreign change is held back, not thrown away: it is still in the queue for its owner.
  expect(test.repo('tasks').getPendingCount()).toBe(1);
});

it.each([
  ['kb_lessons', 'content_markdown'],
  ['exercises', 'instructions'],
])('hands back the words of a refused edit of %s.%s', async (table, column) => {
  const id = await synced(table, { [column]: 'Old' });
  test.server.judge = () => ({ code: 'permission_denied' });
  await test.repo(table).update(id, { [column]: 'An hour of writing' });
  await push(table);
  expect(test.heard('sync:dead-letter')).toMatchObject([{ text: 'An hour of writing' }]);
});

it.each([3_600_000, -3_600_000])(
  'lets the later edit win, although a clock here is wrong by %d ms',
  async (error) => {
    test.device.clockError = error;
    const id = await synced('client_goals');
    // The category doubles as the mutation's id. The colleague's two writes need different texts,
    // or the second would repeat the id of the first.
    const colleagueWrites = (category: string) =>
      test.server.push(
        [{ id: category, table: 'client_goals', operation: 'update', payload: { id, category } }],
        'Ben',
      );
    const repo = test.repo('client_goals');
    // The edits are 10 minutes apart and the clock is wrong by 60. In the first round a fast clock
    // would date the own edit at minute 70, after the colleague's at 20. In the second a slow one
    // would date it at minute -40, before the colleague's at 10. Raw times would thus pick the
    // wrong winner.
    for (const [writes, isMineLater] of [
      [[() => repo.update(id, { category: 'Mine' }), () => colleagueWrites('Theirs')], false],
      [[() => colleagueWrites('Theirs again'), () => repo.update(id, { category: 'Mine' })], true],
    ] as const) {
      test.device.network.online = false;
      for (const write of writes) {
        await test.time.pass(600_000);
        await write();
      }
      test.device.network.online = true;
      await push('client_goals');
      const category = isMineLater ? 'Mine' : 'Theirs';
      expect(test.server.liveRows('client_goals')).toMatchObject([{ category }]);
    }
  },
);

it('keeps apart what two computers that believe their slow clocks did to the same version', async () => {
  const id = await synced('tasks', { title: 'Call' });
  const store = await openTestStore();
  const world = { time: test.time, server: test.server, chance: new Chance(2), tables: [] };
  const other = new Device('Ben', test.device.person, store, world);
  await other.start();
  // The second device fetches the row first, so that both edits start from the same version.
  await test.time.finish(other.repo('tasks').pullFromServer());
  for (const [device, title] of [
    [test.device, 'Write'],
    [other, 'Visit'],
  ] as const) {
    // Both devices believe that the server's time is a day earlier than it is, so both edits seem
    // older than the row they change. The first still has to be stored, and the second has to end
    // as a conflict, not vanish or overwrite it.
    device.serverTimeError = -DAY;
    const repo = device.repo('tasks');
    await repo.update(id, { title });
    await test.time.finish(repo.flushPendingChanges());
  }
  expect(test.server.liveRows('tasks')).toMatchObject([{ title: 'Write' }]);
  expect(other.ledger).toMatchObject([{ kind: 'conflict', change: { data: { title: 'Visit' } } }]);
  // The second device and its store were made in this test and have to be ended by it, the device
  // before the store that it uses.
  other.crash();
  store.close();
});

describe('a change that makes the server fail', () => {
  // This object is made once for the group, whereas push is wrapped again before each test. A test
  // that sets `isDown` has to clear it before it ends.
  const fault = { isDown: false };
  beforeEach(() => {
    const push = test.server.push.bind(test.server);
    vi.spyOn(test.server, 'push').mockImplementation((mutations, device) => {
      // Any request that contains the spoilt change fails as a whole, with the same status as in
      // an outage. A single response doesn't tell the two apart.
      if (fault.isDown || mutations.some(({ payload }) => payload.title === 'spoilt'))
        throw new SyncHttpError('Fault', 500);
      return push(mutations, device);
    });
  });

  it('lets everything else through, deletions too', async () => {
    const { id } = await test.repo('tasks').create({ title: 'a' });
    await test.time.pass(5000);
    fault.isDown = true;
    await test.repo('tasks').delete(String(id));
    for (const title of ['spoilt', 'b', 'c', 'd']) await test.repo('tasks').create({ title });
    // An outage makes every change look like the faulty one.
    await test.time.pass(600_000);
    fault.isDown = false;
    await test.time.pass(3_600_000);
    // These are 'b', 'c' and 'd'. The row 'a' was stored before the outage and is gone because its
    // deletion got through as well.
    expect(test.server.liveRows('tasks')).toHaveLength(3);
    expect(test.queued('tasks')).toMatchObject([{ data: { title: 'spoilt' } }]);
  });

  it('waits for the user after a day on which others got through, never after an outage', async () => {
    await test.repo('tasks').create({ title: 'spoilt' });
    fault.isDown = true;
    await test.repo('tasks').create({ title: 'b' });
    await test.time.pass(3 * DAY);
    expect(test.device.ledger).toEqual([]);
    fault.isDown = false;
    // The ledger is looked at 0, 23 and 25 hours after the outage and is still empty each time.
    // Only the third success of another table, more than a day after the first, shows that the
    // fault lies with this change. The three days of outage before don't count.
    for (const hours of [23, 2, 1]) {
      expect(test.device.ledger).toEqual([]);
      await synced('epics');
      await test.time.pass(hours * 3_600_000);
    }
    expect(test.device.ledger).toMatchObject([
      { change: { data: { title: 'spoilt' } }, reason_code: 'http_500' },
    ]);
    // A parked change stays visible: the spoilt row is still in the mirror beside 'b'.
    expect(await test.repo('tasks').getAll()).toHaveLength(2);
  });
});

it.each([
  ['in place of the others', null, ['cem', 'dan']],
  ['beside the others', null, ['ann', 'ben', 'cem', 'dan']],
  ['in place of the others', { code: 'permission_denied' }, ['ann', 'ben']],
])('a trainer who comes %s, refused as %o, leaves %j', async (way, refusal, expected) => {
  const table = 'client_trainer_assignments';
  const assign = async (trainer_id: string, more = {}) => {
    await test.repo(table).create({ client_contract_id: 'c', trainer_id, ...more });
    await test.time.pass(1000);
  };
  await assign('ann');
  await assign('ben');
  await push(table);
  test.device.network.online = false;
  const assigned_at = new Date(test.time.now()).toISOString();
  // For a trainer beside the others the second argument is false, and spreading false adds nothing
  // to the row.
  await assign('cem', way.startsWith('in place') && { assigned_at });
  await assign('dan');
  const left = () => test.store.getRows(table).map(({ trainer_id }) => trainer_id);
  // Before the server has answered, nobody has left, not even those who are to be replaced. They
  // go only once the newcomer is accepted. If he is refused, he goes, and so does 'dan', who is
  // refused as well.
  expect(left()).toHaveLength(4);
  refuse(refusal);
  test.device.network.online = true;
  await push(table);
  await test.time.settle();
  expect(left().sort()).toEqual(expected);
});
