/*
 * Checks what becomes of a proposal when the stored data or the day has changed by the time of its
 * approval. `given` writes rows to the test server, `ai.propose` returns the steps with their
 * labels and an `approve` function, and after further changes the approval ends with no error or
 * with `version_conflict`. Other cases cover proposals that are refused at once and remarks that a
 * label must carry. The tests share one app and its contract, so what one of them changes there
 * has to be undone for the next.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { resolveNutritionDay } from '@shared/nutrition/nutrition-day';
import type { TableName } from '@shared/sdk/schema/tables';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { eachAssistant } from '../testing/each-assistant';

const ai = eachAssistant();
const { app } = ai;

/**
 * `day(0)` is today in Berlin, and negative numbers lie in the past. It reads the clock at each
 * call, so inside `before` it would count from the earlier hour.
 */
const day = (days: number) => addDays(todayInZone('Europe/Berlin'), days);
const rows = (table: TableName) =>
  app.server.database.find(
    table,
    (row) => row.user_id === app.contract.clientId && !row.deleted_at,
  );

/**
 * Ties the row to the test's client and contract, unless the columns name others, and gives back
 * its id.
 */
const given = async (table: TableName, columns: UnknownRecord) => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  return (await app.given(table, { user_id, client_contract_id, ...columns })).id;
};

/** Nothing is planned but what a test gives. */
beforeEach(async () => {
  // The plans are marked as deleted, not removed, which is enough for `rows` to leave them out.
  // Workouts and items below them aren't touched.
  const deleted_at = new Date().toISOString();
  for (const table of ['workout_plans', 'nutrition_plans', 'supplement_plans', 'day_overrides'])
    for (const { id } of rows(table as TableName))
      await app.given(table as TableName, { id, deleted_at });
});

/** The assistant proposes at an earlier hour. */
async function before<T>(hours: number, propose: () => Promise<T>): Promise<T> {
  // Only `Date` is faked: with the timers faked as well, an awaited call that needs one would
  // hang. The hook restores the clock if `propose` rejects; otherwise that happens below, before
  // the approval.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - hours * 3_600_000 });
  onTestFinished(() => void vi.useRealTimers());
  const proposed = await propose();
  vi.useRealTimers();
  return proposed;
}

/**
 * Works out the targets of a day from the stored plans and day exceptions together, so that a test
 * judges what holds on that day and not single rows. It gives `undefined` where no plan covers the
 * day.
 */
const targetsOn = (date: string) => {
  const plans = rows('nutrition_plans').map((row) => ({ ...row, id: String(row.id) }));
  const exceptions = rows('day_overrides').map((row) => ({ ...row }));
  return resolveNutritionDay(plans, date, exceptions).targets;
};

// The three proposals are built on the same plan of 2500 kcal. Once the first is approved, a plan
// of 1500 kcal begins on day 7, so the cut on day 10 would come off another plan than its card
// showed: a conflict. Day 3 still lies under the old plan, where 2500 - 500 = 2000.
it('takes 500 kcal off the plan that was shown, or off none', async () => {
  await given('nutrition_plans', { is_active: true, data: { calories: 2500 } });
  const next = { name: 'Diät', data: { calories: 1500 }, start_date: day(7) };
  const less = { scope: 'day', feature: 'nutrition', action: 'replace' };
  const waiting = [
    await ai.propose('nutrition_plan', next),
    await ai.propose('schedule_change', { ...less, date: day(10), adjust: { calories: -500 } }),
    await ai.propose('schedule_change', { ...less, date: day(3), adjust: { calories: -500 } }),
  ];
  const outcomes = [];
  // One after the other, since each approval changes what the next one is checked against.
  for (const { approve } of waiting) outcomes.push((await approve()).error);
  expect(outcomes).toEqual([null, 'version_conflict', null]);
  // The targets may be read only after the approved steps have been carried out.
  for (const { id } of waiting) await ai.settled(id);
  expect([3, 10].map((days) => targetsOn(day(days))?.calories)).toEqual([2000, 1500]);

  // The other way round, the card of the plan says it.
  const light = { name: 'Leicht', data: { calories: 1800 } };
  const earlier = await ai.propose('nutrition_plan', light);
  // The cut on day 3 is stored as a difference, so it also applies to the new plan: 1800 - 500 =
  // 1300.
  expect(earlier.steps.at(-1)?.label).toContain(`1300 kcal (${day(3)})`);
  const adjust = { calories: -300 };
  // Day 4 now has a cut that the waiting card doesn't mention, so its approval has to fail.
  await ai.apply('schedule_change', { ...less, date: day(4), adjust });
  expect(await earlier.approve()).toMatchObject({ error: 'version_conflict' });
});

// An exception of the mode `replace` points to a workout or a supplement plan by its id. Deleting
// or ending that would leave the day with nothing, so it's refused, and the message names the day.
it('takes nothing from a coming day that was given it instead of the usual', async () => {
  const plan = await given('workout_plans', { start_date: day(-9), published_at: '2026-01-01' });
  const rehab = await given('workouts', { workout_plan_id: plan, name: 'Rehab' });
  const [tablets, salts] = [
    await given('supplement_plans', { status: 'active', start_date: day(-9) }),
    await given('supplement_plans', { status: 'active', start_date: day(-9) }),
  ];
  await given('supplement_plan_items', { plan_id: tablets, name: 'Tabletten' });
  await given('supplement_plan_items', { plan_id: salts, name: 'Elektrolyte' });
  const [training, doses, saltsAgain] = [
    await ai.ref('workout_plans', 'workouts', rehab),
    await ai.ref('supplements', 'supplement_plans', tablets),
    await ai.ref('supplements', 'supplement_plans', salts),
  ];
  // Built while no exception exists, so the proposal itself passes and the conflict has to show at
  // its approval.
  const early = await ai.propose('record_delete', {}, training);
  const exception = (feature: string, payload: UnknownRecord, days: number) =>
    given('day_overrides', { feature, payload, mode: 'replace', override_date: day(days) });
  await exception('workout', { workout_id: rehab, workout_plan_id: plan }, 3);
  await exception('supplement', { supplement_plan_id: tablets }, 5);
  expect(await early.approve()).toMatchObject({ error: 'version_conflict' });
  await expect(ai.propose('record_delete', {}, training)).rejects.toThrow(day(3));
  // Each of these would take the tablets from day 5: by deletion, by completion, by an end on the
  // day before or by a start on the day after.
  for (const [action, change] of [
    ['record_delete', {}],
    ['supplement_plan', { status: 'completed' }],
    ['supplement_plan', { end_date: day(4) }],
    ['supplement_plan', { start_date: day(6) }],
  ] as const)
    await expect(ai.propose(action, change, doses)).rejects.toThrow(day(5));
  // An end on day 5 still covers that day. The salts may be completed, as no exception names them.
  await ai.apply('supplement_plan', { end_date: day(5) }, doses);
  await ai.apply('supplement_plan', { status: 'completed' }, saltsAgain);
});

// The proposals are made a day earlier, with a start on what is yesterday by the time of approval.
// The start moves to today, and the ends inside the plan move by the same number of days; if they
// stayed, the plan would lose its last day.
it('begins on the day of its approval what was to begin before, with all that lies in it', async () => {
  const [begun, ended, yesterday] = [day(-8), day(-2), day(-1)];
  // Turns a day into the end of a daily rule: the dashes go and the last second is added, so that
  // the day itself still counts.
  const until = (last: string) => `FREQ=DAILY;UNTIL=${last.replaceAll('-', '')}T235959Z`;
  const waiting = await before(24, async () => {
    const cure = { status: 'active', start_date: begun, end_date: ended };
    const plan_id = await given('supplement_plans', cure);
    await given('supplement_plan_items', { plan_id, name: 'Zink', rrule_string: until(ended) });
    const sessions = [{ name: 'Test', rrule: until(yesterday), entries: [] }];
    const start_date = yesterday;
    const source_ref = await ai.ref('supplements', 'supplement_plans', plan_id);
    return [
      await ai.propose('workout_plan', { name: 'Kraft', start_date, sessions }),
      await ai.propose('nutrition_plan', { name: 'Diät', start_date, data: { calories: 1500 } }),
      await ai.propose('plan_copy', { source_ref, start_date }),
    ];
  });
  for (const { id, approve } of waiting) {
    expect(await approve()).toMatchObject({ error: null });
    expect(await ai.settled(id)).toMatchObject({ status: 'completed' });
  }
  const today = { start_date: day(0) };
  expect(rows('workout_plans')).toMatchObject([today]);
  // The rule was to end on day -1, the planned start, and moves to day 0 along with it.
  expect(rows('workouts').at(-1)?.rrule).toBe(until(day(0)));
  // The source ran from day -8 to day -2, so its end lies 6 days after its start. A copy that
  // begins on day 0 ends on day 6, and so does the rule of its item.
  expect(rows('supplement_plans').at(-1)).toMatchObject({ ...today, end_date: day(6) });
  expect(rows('supplement_plan_items').at(-1)?.rrule_string).toBe(until(day(6)));
  // The new targets must not reach back to the day before the approval.
  expect([-1, 0].map((days) => targetsOn(day(days))?.calories)).toEqual([undefined, 1500]);
});

it('adds nothing to what is over, where it would count as done', async () => {
  const over = await given('supplement_plans', { status: 'active', end_date: day(-2) });
  const item = { name: 'Magnesium', amount: 400, unit: 'mg' };
  const plan_ref = await ai.ref('supplements', 'supplement_plans', over);
  // The stored status is still `active`, but the end date has passed, so the record is read as
  // `completed`.
  const { fields } = await ai.tool('qv_get_client_record', { record_ref: plan_ref });
  expect(fields).toMatchObject({ status: 'completed' });
  await expect(ai.propose('supplement_item', { ...item, plan_ref })).rejects.toThrow('zu Ende');

  const former = await given('nutrition_plans', { end_date: day(-2), data: { calories: 2000 } });
  const diet = await ai.ref('nutrition_plans', 'nutrition_plans', former);
  const less = ai.propose('nutrition_plan', { data: { calories: 1800 } }, diet);
  await expect(less).rejects.toThrow('zu Ende');

  const plan = await given('workout_plans', { start_date: day(-9), published_at: '2026-01-01' });
  const exercise_id = (await app.given('exercises', {})).id;
  // Each entry gets a workout of its own with a single date, so one entry can lie in the past and
  // another be due today within the same running plan.
  const entryOn = async (days: number) => {
    const week = { workout_plan_id: plan, specific_dates: [day(days)] };
    const workout_id = await given('workouts', week);
    const entry = { workout_id, exercise_id, prescription: { sets: [{ reps: 5 }] } };
    const id = await given('workout_exercises', entry);
    return ai.ref('workout_plans', 'workout_exercises', id);
  };
  const heavier = { prescription: { sets: [{ reps: 8 }] } };
  const [last, next] = [await entryOn(-7), await entryOn(0)];
  await expect(ai.propose('workout_entry', heavier, last)).rejects.toThrow('vorbei');
  const waiting = await ai.propose('workout_entry', heavier, next);

  // What has been due may end, also on a day that has passed.
  const weekly = { workout_plan_id: plan, name: 'Rumpf', rrule: 'FREQ=DAILY' };
  // Created on day -9, so the daily rule has had due days before its new end yesterday.
  const created_at = `${day(-9)}T08:00:00Z`;
  const session = await given('workouts', { ...weekly, created_at });
  const rrule = `FREQ=DAILY;UNTIL=${day(-1).replaceAll('-', '')}T235959Z`;
  await ai.apply('workout_session', { rrule }, await ai.ref('workout_plans', 'workouts', session));

  // The workout's own date is still today, but its plan is now over, and that alone has to stop
  // the waiting change.
  await app.given('workout_plans', { id: plan, end_date: day(-1) });
  expect(await waiting.approve()).toMatchObject({ error: 'version_conflict' });
});

// The end of a contract bars new plans and the revival of old ones, both at the proposal and at
// the approval. Notes and the switching off of a plan stay possible, as they add nothing to be
// done.
it('plans nothing under a contract that is over', async () => {
  const { id } = app.contract;
  const contract = app.server.database.get('client_contracts', id);
  // Registered before the contract is changed, so that it's restored even if an assertion fails;
  // the tests below plan under the same one.
  onTestFinished(async () => void (await app.given('client_contracts', { ...contract, id })));
  const propose = () => ai.propose('nutrition_plan', { name: 'Diät', data: { calories: 2000 } });
  const waiting = await propose();
  const ended_at = new Date().toISOString();
  await app.given('client_contracts', { id, status: 'terminated', ended_at, end_date: day(-1) });
  expect(await waiting.approve()).toMatchObject({ error: 'version_conflict' });
  await expect(propose()).rejects.toThrow('ist beendet');
  await ai.apply('note', { body: 'Kommt im Herbst wieder' });

  const over = { start_date: day(-9), end_date: day(-1), status: 'completed' };
  const doses = await given('supplement_plans', over);
  const again = await ai.ref('supplements', 'supplement_plans', doses);
  // Neither an open end nor a later one may bring the completed plan back.
  for (const end_date of [null, day(9)])
    await expect(ai.propose('supplement_plan', { end_date }, again)).rejects.toThrow('beendet');
  const diet = await given('nutrition_plans', { start_date: day(-9), is_active: true, data: {} });
  const running = await ai.ref('nutrition_plans', 'nutrition_plans', diet);
  await ai.apply('nutrition_plan', { is_active: false }, running);
});

// Both plans began yesterday and are put off to day 14. This leaves a gap from now until then,
// which the person who approves has to learn from the label.
it('says on the card what falls away when a running plan is put off', async () => {
  const running = { start_date: day(-1) };
  const doses = await given('supplement_plans', { ...running, status: 'active' });
  // Ends on day 6, 8 days before the new start, so nothing of the item would be left.
  const rrule_string = `FREQ=DAILY;UNTIL=${day(6).replaceAll('-', '')}T235959Z`;
  await given('supplement_plan_items', { plan_id: doses, name: 'Zink', rrule_string });
  const diet = { ...running, is_active: true, data: { calories: 2500 } };
  const later = { start_date: day(14) };
  const labelOf = async (action: 'supplement_plan' | 'nutrition_plan', ref: string) =>
    (await ai.apply(action, later, ref))[0]?.label;
  expect(
    await labelOf('supplement_plan', await ai.ref('supplements', 'supplement_plans', doses)),
  ).toContain('ends before the plan begins: Zink');
  // Here no item is lost, but the targets in force today pause until day 14.
  const plan = await given('nutrition_plans', diet);
  expect(
    await labelOf('nutrition_plan', await ai.ref('nutrition_plans', 'nutrition_plans', plan)),
  ).toContain('switched off until then');
});

it('names the days that keep their own sets on the card of a changed load', async () => {
  const plan = await given('workout_plans', { start_date: day(-9), published_at: '2026-01-01' });
  const workout_id = await given('workouts', { workout_plan_id: plan, rrule: 'FREQ=DAILY' });
  const { id: exercise_id } = await app.given('exercises', {});
  const sets = (weight_kg: number) => ({ sets: [{ reps: 5, weight_kg }] });
  const entry = { workout_id, kind: 'exercise', exercise_id, prescription: sets(110) };
  const id = await given('workout_exercises', entry);
  // The exception keeps sets under the ids of the workout and the entry. They go before those of
  // the plan, so day 3 stays at 110 kg when the entry is changed to 60.
  const payload = { workout_prescriptions: { [workout_id]: { [id]: sets(110) } } };
  const exception = { feature: 'workout', mode: 'note', override_date: day(3), payload };
  await given('day_overrides', exception);
  const ref = await ai.ref('workout_plans', 'workout_exercises', id);
  const [step] = await ai.apply('workout_entry', { prescription: sets(60) }, ref);
  expect(step?.label).toContain(`keeps its own sets on ${day(3)}`);
});

// Two equal proposals are built while the plan has no such row. Approving the first adds it, and
// the second card no longer tells the truth: a conflict. A third one, built on the new state, says
// that the row is there and may then add another.
it('adds what the plan has got since only once the card says that it is there', async () => {
  const plan = await given('workout_plans', { start_date: day(-9) });
  const workout = await given('workouts', { workout_plan_id: plan, rrule: 'FREQ=DAILY' });
  const workout_ref = await ai.ref('workout_plans', 'workouts', workout);
  const plan_ref = await ai.ref('workout_plans', 'workout_plans', plan);
  const prescription = { sets: [{ duration_seconds: 600 }] };
  const row = { kind: 'activity', activity_type: 'rowing', prescription };
  const wishes = [
    ['workout_entry', { ...row, workout_ref }, 'is in the workout already'],
    ['workout_session', { plan_ref, name: 'Beine' }, 'there is one in the plan already'],
  ] as const;
  for (const [action, payload, remark] of wishes) {
    // Both are built before either is approved; otherwise the second would already carry the
    // remark.
    const twice = [await ai.propose(action, payload), await ai.propose(action, payload)];
    const outcomes = [];
    for (const { approve } of twice) outcomes.push((await approve()).error);
    expect(outcomes).toEqual([null, 'version_conflict']);
    const again = await ai.propose(action, payload);
    expect(again.steps[0]?.label).toContain(remark);
    expect(await again.approve()).toMatchObject({ error: null });
  }
  const { id: exercise_id } = await app.given('exercises', {});
  const entry = { workout_id: workout, kind: 'exercise', prescription };
  await given('workout_exercises', { ...entry, exercise_id });
  const { id: other } = await app.given('exercises', {});
  const exchanged = await given('workout_exercises', { ...entry, exercise_id: other });
  const exercise_ref = await ai.libraryRef('exercises', exercise_id);
  const target = await ai.ref('workout_plans', 'workout_exercises', exchanged);
  // Exchanging an exercise for one that another entry of the workout has gets the same remark as
  // adding it.
  const { steps } = await ai.propose('workout_entry', { exercise_ref }, target);
  expect(steps[0]?.label).toContain('is in the workout already');
});

// A proposal has to survive changes that don't concern it, here the start of its plan, and its
// steps must hold only columns whose values really change.
it('changes a nutrition plan that has begun since, and says only what changes', async () => {
  const next = { start_date: day(0), is_active: false };
  const { id, waiting } = await before(24, async () => {
    const data = { calories: 2000, protein: 150, waits_for_start: true };
    const id = await given('nutrition_plans', { ...next, data });
    const target = await ai.ref('nutrition_plans', 'nutrition_plans', id);
    const waiting = await ai.propose('nutrition_plan', { data: { calories: 2200 } }, target);
    return { id, waiting };
  });
  const data = { calories: 2000, protein: 150 };
  // The plan has started since: it's active, and the flag `waits_for_start` is gone. The proposed
  // calories aren't affected, so this is no conflict.
  await app.given('nutrition_plans', { id, is_active: true, data });
  expect(await waiting.approve()).toMatchObject({ error: null });
  await ai.settled(waiting.id);
  // `data` is one column, so a step that wrote just the 2200 kcal into it would lose the 150 g of
  // protein.
  expect(targetsOn(day(0))).toMatchObject({ calories: 2200, protein_g: 150 });

  const plan = await given('workout_plans', { start_date: day(0) });
  const workout = await given('workouts', { workout_plan_id: plan, name: 'Tag A' });
  const { id: exercise_id } = await app.given('exercises', {});
  const sets = (weight_kg: number) => ({ prescription: { sets: [{ reps: 5, weight_kg }] } });
  const entry = { workout_id: workout, kind: 'exercise', exercise_id, ...sets(60) };
  const ids = [
    await given('workout_exercises', { ...entry, order_index: 0 }),
    await given('workout_exercises', { ...entry, order_index: 1 }),
  ];
  const entries = [];
  // Named in reverse on purpose: the order in which entries are listed must not be taken for a new
  // `order_index`.
  for (const entryId of ids.toReversed())
    entries.push({
      entry_ref: await ai.ref('workout_plans', 'workout_exercises', entryId),
      ...sets(70),
    });
  const ref = await ai.ref('workout_plans', 'workouts', workout);
  // The name equals the stored one, so no step for the workout itself may appear. The change from
  // 60 to 70 kg leaves one step for each entry, with nothing but `prescription`.
  const steps = await ai.apply('workout_session', { name: 'Tag A', entries }, ref);
  expect(steps.map(({ table, values }) => [table, ...Object.keys(values)])).toEqual([
    ['workout_exercises', 'prescription'],
    ['workout_exercises', 'prescription'],
  ]);
  // Read in the order in which the entries were created, so 0 and 1 prove that neither has moved.
  const stored = ids.map((each) => app.server.database.live('workout_exercises', each));
  expect(stored.map((row) => row?.order_index)).toEqual([0, 1]);
});
