/*
 * Drives the assistant's actions from payload to stored row and checks both what a preview
 * promises and what the server holds afterwards. A test puts its rows in with app.given, takes
 * references to them from ai, and hands a payload to ai.propose, which yields steps and an approve
 * function, or to ai.apply, whose steps are compared with the server's rows once it has resolved.
 * Steps come in a fixed order that tests rely on: a workout plan, then its session, then the
 * entries. The tests share one ai and one app, so some look at what is already there first, and
 * the last test moves the clock and must stay last.
 */
import type { AiAction } from '@shared/ai/action-payloads';
import type { UnknownRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import type { TableName } from '@shared/sdk/schema/tables';
import { expect, it, onTestFinished, vi } from 'vitest';
import { eachAssistant } from '../testing/each-assistant';

/**
 * Called once at module level, so the helpers below and the tests work on the same assistant and
 * the same server.
 */
const ai = eachAssistant();
const { app } = ai;

/**
 * Reads the row that the server holds now, not the values a step announced. Tests take a falsy
 * result to mean that the row was deleted or replaced.
 */
const onServer = (table: TableName, id: unknown) => app.server.database.live(table, id);
/**
 * Has a range of repetitions and no weight, for tests that need a valid prescription but don't
 * look at the load.
 */
const prescription = { sets: [{ reps_min: 8, reps_max: 12 }] };

/**
 * Returns the exercise under both names: the id to compare with rows on the server, and the
 * reference for payloads, since a plan entry that carries a plain exercise_id is refused.
 */
async function givenExercise(name: string, columns: UnknownRecord = {}) {
  const { id } = await app.given('exercises', { name, ...columns });
  return { id, exercise_ref: await ai.libraryRef('exercises', id) };
}

/**
 * Wraps the entries in one plan with one session. Applied, planOf(a, b) gives four steps: plan,
 * session, a, b. That is why steps.at(-1) is the last entry in the tests below.
 */
const planOf = (...entries: UnknownRecord[]) => ({
  name: 'Aufbau',
  start_date: '2031-01-06',
  sessions: [{ name: 'Tag A', entries }],
});

// The entry starts with 60 kg and moves to a machine that counts in levels. Repetitions and notes
// have to come along, but the 60 must not, because it would then be read as a level.
it('asks for no kilograms on a machine with levels, nor do single days', async () => {
  const press = await givenExercise('Beinpresse');
  const { id: equipment_id } = await app.given('equipment', { name: 'Presse' });
  await app.given('exercise_equipment', { exercise_id: press.id, equipment_id });
  // The unit on the variant decides the outcome: with 'level' a stored weight_kg has no meaning as
  // kilograms.
  const machine = { name: 'Stufenpresse', equipment_id, load_display_unit: 'level' };
  const { id: machineId } = await app.given('equipment_variants', machine);
  const sets = [{ reps: 12, weight_kg: 60 }];
  const { exercise_ref } = press;
  const planned = { exercise_ref, notes: 'Langsam', prescription: { sets } };
  const steps = await ai.apply('workout_plan', planOf(planned));
  const entryId = steps.at(-1)?.id;
  const entry = await ai.ref('workout_plans', 'workout_exercises', entryId);
  const equipment_variant_ref = await ai.libraryRef('equipment_variants', machineId);
  // Only the machine is named in the change. Exercise, notes and sets have to be taken over from
  // the existing entry, and the result is a new row with an id of its own.
  const [next] = await ai.apply('workout_entry', { equipment_variant_ref }, entry);
  // Single days name the entry.
  expect(onServer('workout_exercises', entryId)).toBeFalsy();
  expect(onServer('workout_exercises', next?.id)).toMatchObject({
    exercise_id: press.id,
    equipment_variant_id: machineId,
    notes: 'Langsam',
    prescription: { sets: [{ reps: 12 }] },
  });
  // toMatchObject lets additional properties pass, so the check above would also succeed with a
  // weight in the set. Its absence needs this assertion.
  expect(next).not.toHaveProperty('values.prescription.sets.0.weight_kg');
});

// The reverse case: the stored 9 is a level, and the entry moves to a machine without that unit.
// Taken over as it is, the 9 would turn into 9 kg.
it('reads no level of a deleted machine as kilograms', async () => {
  const press = await givenExercise('Beinpresse');
  const { id: equipment_id } = await app.given('equipment', { name: 'Presse' });
  await app.given('exercise_equipment', { exercise_id: press.id, equipment_id });
  const levels = { name: 'Stufen', equipment_id, load_display_unit: 'level' };
  const machine = await app.given('equipment_variants', levels);
  const other = await app.given('equipment_variants', { name: 'Scheiben', equipment_id });
  const steps = await ai.apply(
    'workout_plan',
    planOf({
      exercise_ref: press.exercise_ref,
      equipment_variant_ref: await ai.libraryRef('equipment_variants', machine.id),
      prescription: { sets: [{ reps: 12, weight_kg: 9 }] },
    }),
  );
  // The machine goes only after the plan was applied, so the entry already holds its 9 as a level.
  // The unit then has to be found on a deleted row; if that row were ignored, the number would
  // pass for kilograms.
  await app.given('equipment_variants', { ...machine, deleted_at: new Date().toISOString() });
  const entry = await ai.ref('workout_plans', 'workout_exercises', steps.at(-1)?.id);
  const equipment_variant_ref = await ai.libraryRef('equipment_variants', other.id);
  const [next] = await ai.apply('workout_entry', { equipment_variant_ref }, entry);
  expect(onServer('workout_exercises', next?.id)).toMatchObject({
    equipment_variant_id: other.id,
    prescription: { sets: [{ reps: 12 }] },
  });
  expect(next).not.toHaveProperty('values.prescription.sets.0.weight_kg');
});

it('takes a workout plan from its draft through changes and a copy to its deletion', async () => {
  // Only the squat gets linked to the equipment below. The lunge stays without a link, which the
  // refusal of its variant further down depends on.
  const [squat, lunge] = [await givenExercise('Kniebeuge'), await givenExercise('Ausfallschritt')];
  const { id: equipment_id } = await app.given('equipment', { name: 'Stange' });
  await app.given('exercise_equipment', { exercise_id: squat.id, equipment_id });
  const variant = await app.given('equipment_variants', { name: 'Olympia', equipment_id });
  const equipment_variant_ref = await ai.libraryRef('equipment_variants', variant.id);
  const run = { kind: 'activity', activity_type: 'running', prescription };
  const steps = await ai.apply(
    'workout_plan',
    planOf(
      {
        exercise_ref: squat.exercise_ref,
        equipment_variant_ref,
        prescription: { sets: [{ reps_min: 8, reps_max: 12, weight_kg: 140 }] },
      },
      run,
    ),
  );
  // The steps follow the order of the payload, parents before children, so they can be taken apart
  // by position.
  const [plan, workout, entry, activity] = steps.map(({ id }) => id);
  expect(steps.map(({ label }) => label)).toEqual([
    'Aufbau',
    'Tag A',
    'Kniebeuge · Olympia',
    'Running',
  ]);
  expect(onServer('workout_plans', plan)).toMatchObject({ published_at: null });
  // Positions count from zero: the run is the second entry of its session and gets 1.
  expect(onServer('workout_exercises', activity)).toMatchObject({
    workout_id: workout,
    order_index: 1,
  });

  const ref = (table: string, id: unknown) => ai.ref('workout_plans', table, id);
  const { exercise_ref } = lunge;
  // Exchanging the exercise while naming the squat's variant is refused in the preview already,
  // since no row links the lunge to that equipment.
  await expect(
    ai.propose(
      'workout_entry',
      { exercise_ref, equipment_variant_ref },
      await ref('workout_exercises', entry),
    ),
  ).rejects.toThrow('Variante gehört nicht zur Übung.');
  const former = await ref('workout_exercises', entry);
  // Without a variant in the payload the former one is cleared, not kept, because it belonged to
  // the squat. The new prescription replaces the old as a whole, so the 140 kg go too, and a range
  // of 8 to 12 is stored with reps 12, its upper end.
  const [exchanged] = await ai.apply('workout_entry', { exercise_ref, prescription }, former);
  expect(onServer('workout_exercises', exchanged?.id)).toMatchObject({
    exercise_id: lunge.id,
    equipment_variant_id: null,
    prescription: { sets: [{ reps: 12, reps_min: 8, reps_max: 12 }] },
  });
  expect(exchanged).not.toHaveProperty('values.prescription.sets.0.weight_kg');

  // Unlike the exchange of an exercise, a change of the activity's type keeps the row, so the same
  // id is looked up again afterwards.
  const indoors = { activity_type: 'running_treadmill' };
  await ai.apply('workout_entry', indoors, await ref('workout_exercises', activity));
  // The same row, by whose id single days have targets of their own.
  expect(onServer('workout_exercises', activity)).toMatchObject(indoors);

  const plan_ref = await ref('workout_plans', plan);
  // The second session of the plan, hence day_index 1. No day was given, and the null rrule has to
  // appear among the step's values and not just on the server.
  const [added] = await ai.apply('workout_session', { plan_ref, name: 'Tag B' });
  // Its trainer sees that it stands on no day.
  expect(added?.values).toMatchObject({ day_index: 1, rrule: null });
  await ai.apply('progression_rule', {
    plan_ref,
    exercise_ref,
    name: 'Linear',
    type: 'linear',
    config: { weightIncrementKg: 2.5, repTarget: 8, setTarget: 3 },
  });
  // Published before it is copied, so that the null published_at of the copy shows that the stamp
  // isn't taken over from the source.
  await ai.apply('plan_lifecycle', { action: 'publish' }, plan_ref);
  const copy = await ai.apply('plan_copy', { source_ref: plan_ref, start_date: '2031-03-03' });
  // One plan, two sessions, two entries and one progression rule make six steps. A part that the
  // copy forgot would show in this number.
  expect(copy).toHaveLength(6);
  expect(onServer('workout_plans', copy[0]?.id)).toMatchObject({
    name: 'Aufbau (Kopie)',
    published_at: null,
  });

  // As on the screen, it takes its parts along, and brings them back.
  expect(await ai.apply('record_delete', {}, await ref('workout_plans', plan))).toHaveLength(1);
  expect(onServer('workout_plans', plan)).toBeFalsy();
});

// Most cases break the valid entry in one way, so that the message can be put down to that one
// fault. toThrow looks for the text anywhere in the message, which is why fragments are enough.
it('keeps entries inside the library', async () => {
  const { exercise_ref } = await givenExercise('Rudern');
  const entry = { exercise_ref, prescription };
  for (const [faulty, message] of [
    [{ ...entry, display_name: 'Fantasie' }, 'Übungsnamen kommen aus der Bibliothek'],
    [{ ...entry, prescription: { ...prescription, customName: 'X' } }, 'Übungsnamen kommen'],
    [{ ...entry, kind: 'activity', activity_type: 'running' }, 'Wähle eine echte Aktivitätsart.'],
    [
      { prescription, kind: 'activity', activity_type: 'flying' },
      'Wähle eine echte Aktivitätsart.',
    ],
    [{ ...entry, exercise_ref: await ai.ref('profile', 'profiles') }, 'Wähle eine echte Übung.'],
    [{ prescription }, 'über exercise_ref'],
    [{ exercise_ref }, 'Vorgaben fehlen.'],
    [{ ...entry, exercise_id: 'x' }, 'exercise_id'],
  ] as const)
    await expect(ai.propose('workout_plan', planOf(faulty))).rejects.toThrow(message);
  // A reference to a library exercise is good for planning with it, but not for deleting it: the
  // exercise isn't a record of the client.
  await expect(ai.propose('record_delete', {}, exercise_ref)).rejects.toThrow('scope_denied');
});

it('makes a new nutrition plan the only active one, with foods of the catalogue', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const isActive = (row: UnknownRecord) =>
    row.client_contract_id === client_contract_id && row.is_active === true;
  // Makes sure that there is an active plan to displace, or the test would prove nothing. It is
  // added only if none exists, as a second one would start the test with two active plans.
  if (app.server.database.find('nutrition_plans', isActive).length === 0)
    await app.given('nutrition_plans', { client_contract_id, user_id, is_active: true });
  const food_ref = await ai.search('food_database', { kind: 'food', query: 'Hafer' });
  // The food carries just a reference, a quantity and a unit. Name and calories are left out on
  // purpose, to be filled in from the catalogue.
  const meals = [
    { id: 'm', name: 'Frühstück', foods: [{ id: 'f', food_ref, quantity: 80, unit: 'g' }] },
  ];
  const steps = await ai.apply('nutrition_plan', {
    name: 'Defizit',
    data: { calories: 2100, meals },
  });
  const food = { name: expect.stringContaining('Hafer'), calories: expect.any(Number) };
  // An array in toMatchObject must have the same length, so this also proves that the former plan
  // is no longer active. The name and calories found here can't stem from the payload.
  expect(app.server.database.find('nutrition_plans', isActive)).toMatchObject([
    { id: steps.at(-1)?.id, data: { type: 'single-day', meals: [{ foods: [food] }] } },
  ]);
  // References are meant for the exchange with the assistant. Once resolved, none may remain in
  // the steps that get written.
  expect(JSON.stringify(steps)).not.toContain('food_ref');

  // The change concerns the calories alone, yet the plan is refused, because it still holds a food
  // that the catalogue doesn't know. What a plan already contains is checked along with what is
  // new.
  const unknown = { meals: [{ id: 'm', foods: [{ id: 'f', food_id: 'gone' }] }] };
  const old = await app.given('nutrition_plans', { client_contract_id, user_id, data: unknown });
  const target = await ai.ref('nutrition_plans', 'nutrition_plans', old.id);
  await expect(ai.propose('nutrition_plan', { data: { calories: 1 } }, target)).rejects.toThrow(
    'nicht mehr im freigegebenen Katalog',
  );
});

it('changes, copies and archives a supplement plan', async () => {
  // The plan runs for 14 days, from 28 September to 11 October, while its item ends earlier, on
  // the 7th day. The two ends let the copy show that it shifts each of them.
  const [plan, item] = await ai.apply('supplement_plan', {
    start_date: '2031-09-28',
    end_date: '2031-10-11',
    items: [
      {
        name: 'Zink',
        amount: 1,
        unit: 'capsules',
        rrule_string: 'FREQ=DAILY;UNTIL=20311004T235959Z',
      },
    ],
  });
  const item_ref = await ai.ref('supplements', 'supplement_plan_items', item?.id);
  await ai.apply('supplement_item', { amount: 2, unit: 'capsules' }, item_ref);
  // Both starts make the doses meet on a single day. From 4 October, the copy's first day is the
  // last day of the source's item. From 22 September, six days earlier, the copied item would end
  // on 28 September, the day the source begins.
  const source_ref = await ai.ref('supplements', 'supplement_plans', plan?.id);
  // Each of two plans that run side by side asks for its doses.
  for (const start_date of ['2031-10-04', '2031-09-22'])
    await expect(ai.propose('plan_copy', { source_ref, start_date })).rejects.toThrow('doppelt');
  // Begins the day after the source ends, 14 days after its start. So the end moves from 11 to 25
  // October and the item's UNTIL from 4 to 18 October.
  const [copy, copiedItem] = await ai.apply('plan_copy', {
    source_ref,
    start_date: '2031-10-12',
  });
  // As long as its source: a cure must not go on for good.
  expect(copy?.values.end_date).toBe('2031-10-25');
  expect(onServer('supplement_plan_items', copiedItem?.id)).toMatchObject({
    plan_id: copy?.id,
    name: 'Zink',
    rrule_string: 'FREQ=DAILY;UNTIL=20311018T235959Z',
  });
  // The copy takes the 2 that the item was changed to, not the 1 it was created with. Number()
  // accepts the amount as text as well as a number.
  expect(Number(copiedItem?.values.amount)).toBe(2);
  const copyRef = await ai.ref('supplements', 'supplement_plans', copy?.id);
  // The check for double doses holds for a move as well as for a copy: from 4 October, the copy
  // would again meet the last day of the source's item. The message names the item concerned.
  const earlier = ai.propose('supplement_plan', { start_date: '2031-10-04' }, copyRef);
  await expect(earlier).rejects.toThrow('Zink');
  // The item was changed after item_ref was taken, so its reference is fetched again before it is
  // used in the plan's payload.
  const changed_ref = await ai.ref('supplements', 'supplement_plan_items', item?.id);
  const items = [{ item_ref: changed_ref, amount: 3, unit: 'capsules' }];
  // Moving the start by one day takes the item along: its UNTIL goes from 4 to 5 October, although
  // the payload mentions only the amount.
  await ai.apply('supplement_plan', { start_date: '2031-09-29', items }, source_ref);
  expect(onServer('supplement_plan_items', item?.id)).toMatchObject({
    amount: 3,
    rrule_string: 'FREQ=DAILY;UNTIL=20311005T235959Z',
  });
  const changed = await ai.ref('supplements', 'supplement_plans', plan?.id);
  await ai.apply('supplement_plan', { status: 'archived' }, changed);
  expect(onServer('supplement_plans', plan?.id)?.status).toBe('archived');
});

it('lets a closed supplement plan run again from today', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const closed = {
    status: 'completed',
    archived_at: '2026-01-05T09:00:00Z',
    start_date: '2026-01-01',
    end_date: '2026-01-09',
  };
  // Makes a new closed plan on each call, because the first one is already running again when the
  // second change is tried.
  const given = () => app.given('supplement_plans', { client_contract_id, user_id, ...closed });
  const refOf = ({ id }: UnknownRecord) => ai.ref('supplements', 'supplement_plans', id);
  const plan = await given();
  // Only the status is asked for. Clearing archived_at and end_date has to follow from it, or the
  // plan would be called active with an end that lies in the past.
  const [step] = await ai.apply('supplement_plan', { status: 'active' }, await refOf(plan));
  const running = { status: 'active', archived_at: null, end_date: null };
  // The trainer agrees to a plan without an end, and must see that.
  expect(step?.values).toEqual(running);
  expect(onServer('supplement_plans', plan.id)).toMatchObject(running);

  // Its former end doesn't forbid what is to be taken from now on.
  const items = [{ name: 'Selen', rrule_string: 'FREQ=DAILY;INTERVAL=2' }];
  // The rule has no UNTIL, so the item goes on without end. Measured against the former end of 9
  // January it would be refused; here it only has to be accepted.
  await ai.apply('supplement_plan', { status: 'active', items }, await refOf(await given()));
});

it('lets a supplement plan run again that is over by its dates, or was closed before its first', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  // The first plan is called active although its dates are over. The second lies far ahead and is
  // completed before it has begun, which can leave it with an end before its start.
  const [over, ahead] = [
    { start_date: '2026-01-01', end_date: '2026-01-31' },
    { start_date: '2090-01-01', end_date: '2090-01-31' },
  ];
  for (const period of [over, ahead]) {
    const plan = { client_contract_id, user_id, status: 'active', ...period };
    const { id } = await app.given('supplement_plans', plan);
    // Fetches a new reference on every call, since the second plan is changed twice in a row.
    const change = async (status: string) => {
      const target = await ai.ref('supplements', 'supplement_plans', id);
      return (await ai.apply('supplement_plan', { status }, target))[0]?.values;
    };
    if (period === ahead) await change('completed');
    // The new end, even if it is null, has to be part of the step, so that the trainer sees it
    // before approving.
    expect(await change('active')).toHaveProperty('end_date');
    // The spread turns a missing row into an empty object. end_date is then undefined, and the
    // next line fails as an assertion instead of throwing on the destructuring.
    const { end_date } = { ...onServer('supplement_plans', id) };
    // Either no end, or one after the start. Dates written as year, month and day sort the same
    // way as text, so comparing strings is enough.
    expect(end_date === null || String(end_date) > period.start_date).toBe(true);
    expect(end_date).not.toBe(over.end_date);
  }
});

it('keeps the last day of a supplement plan that is called active while it runs', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  // The plan ends today, and its last day still belongs to it. Calling it active is therefore no
  // restart, and the end must stay. Were today counted as over, the end would be dropped as in the
  // tests above.
  const end_date = todayInZone('Europe/Berlin');
  const plan = {
    client_contract_id,
    user_id,
    status: 'active',
    start_date: '2026-01-01',
    end_date,
  };
  const { id } = await app.given('supplement_plans', plan);
  const target = await ai.ref('supplements', 'supplement_plans', id);
  await ai.apply('supplement_plan', { status: 'active', notes: 'Zum Essen' }, target);
  expect(onServer('supplement_plans', id)).toMatchObject({ end_date, notes: 'Zum Essen' });
});

it('copies a nutrition plan without displacing it, until the copy is activated', async () => {
  const ref = (id: unknown) => ai.ref('nutrition_plans', 'nutrition_plans', id);
  // The plan's own step is read from the end, as in the test of the only active plan above.
  const plan = (await ai.apply('nutrition_plan', { name: 'Basis', data: { calories: 2400 } })).at(
    -1,
  );
  const begin = { start_date: todayInZone('Europe/Berlin') };
  const [copy] = await ai.apply('plan_copy', { source_ref: await ref(plan?.id), ...begin });
  // Reads both rows anew on each call, the source first and the copy second, so the same
  // expression serves before and after the activation.
  const states = () => [plan, copy].map((step) => onServer('nutrition_plans', step?.id));
  // Of two plans, a phone follows the one that began last.
  const start_date = expect.any(String);
  expect(states()).toMatchObject([{ is_active: true, start_date }, { is_active: false }]);
  // Activating is what swaps the two: the copy becomes active and the source stops being so.
  // Copying alone has left the source as it was.
  await ai.apply('nutrition_plan', { is_active: true }, await ref(copy?.id));
  expect(states()).toMatchObject([{ is_active: false }, { is_active: true, start_date }]);
});

it('lets a nutrition plan wait for its first day, but not a copy of it', async () => {
  const start_date = '2099-03-01';
  const data = { calories: 2200 };
  // With a start far ahead, the plan isn't activated at once but marked with waits_for_start. The
  // copy gets the same start without the mark, as a copy becomes active only when someone asks for
  // it.
  const steps = await ai.apply('nutrition_plan', { name: 'Frühling', data, start_date });
  const source_ref = await ai.ref('nutrition_plans', 'nutrition_plans', steps[0]?.id);
  const [copy] = await ai.apply('plan_copy', { source_ref, start_date });
  expect([steps[0], copy].map((step) => onServer('nutrition_plans', step?.id))).toMatchObject([
    { is_active: false, data: { ...data, waits_for_start: true } },
    { is_active: false, data: expect.not.objectContaining({ waits_for_start: true }) },
  ]);
});

it('changes of a replaced day of eating only what is said', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const plan = { client_contract_id, user_id, start_date: '2030-01-01' };
  const race = { id: 'race', name: 'Lauf', calories: 3500, protein: 150, carbs: 500, fat: 60 };
  const given = (is_active: boolean, data: UnknownRecord) =>
    app.given('nutrition_plans', { ...plan, is_active, data: { type: 'single-day', ...data } });
  await given(true, { calories: 2000 });
  // This plan has targets for calories and carbs but none for protein, which the refusal below
  // depends on. It isn't the active one, so its id in the payload can only come from the
  // replacement.
  const { id: nutrition_plan_id } = await given(false, {
    ...{ calories: 3000, carbs: 300 },
    day_templates: [race],
  });
  const day = { date: '2030-04-04', scope: 'day', feature: 'nutrition', action: 'replace' };
  const item_ref = await ai.ref('nutrition_plans', 'nutrition_plans', nutrition_plan_id);
  // Each call changes the same day and builds on the one before, so the order of the calls below
  // matters.
  const payloadAfter = async (change: UnknownRecord) =>
    (await ai.apply('schedule_change', { ...day, ...change }))[0]?.values.override_payload;
  await payloadAfter({ item_ref });
  // Only the adjustment is named; the plan chosen in the call before has to stay in place.
  await payloadAfter({ adjust: { calories: 100, carbs_g: 25 } });
  // A new adjustment takes the place of the old one and isn't added to it: 100 and then 200 gives
  // 200, not 300, and the 25 g of carbs are gone. The replacing plan stays, although the change
  // doesn't mention it.
  const more = { nutrition_plan_id, adjust: { calories: 200 } };
  expect(await payloadAfter({ adjust: { calories: 200 } })).toEqual(more);
  // The plan sets no target for protein, so there is nothing that 20 g could be added to, and the
  // whole change is refused, its calories included.
  const protein = { calories: 80, protein_g: 20 };
  await expect(payloadAfter({ adjust: protein })).rejects.toThrow('kein solches Ziel');
  // They were to be more than the plan's targets, not than those of a race.
  expect(await payloadAfter({ day_template_id: 'race' })).toEqual({
    nutrition_plan_id,
    day_template: race,
  });
});

const goal = { title: 'Ziel', category: 'weight', unit: 'kg', start_value: 90, target_value: 80 };
const weekly = { weekdays: [1, 3, 5], scheduled_times: ['07:30'] };

// Each row holds an action, its payload, the table to look in and some columns expected there.
// Several of these differ from the payload: a task without a priority gets 'medium', the goal
// category 'weight' is stored as 'progress', a phase without an intent gets 'other', and the value
// 1 of a yes-or-no metric becomes true.
it.each<[AiAction, UnknownRecord, TableName, UnknownRecord]>([
  ['task', { title: 'Anrufen', due_date: '2030-01-02' }, 'tasks', { priority: 'medium' }],
  [
    'goals',
    { ...goal, entry_date: '2030-01-01', deadline: '2030-06-01' },
    'client_goals',
    { category: 'progress', status: 'active' },
  ],
  ['habits', { items: [{ name: 'Gehen', ...weekly }] }, 'habits', { is_active: true }],
  [
    'metric_entry',
    { metric_key: 'body_weight', value: 81.5, measured_at: '2024-05-01T08:00:00+02:00' },
    'metric_entries',
    { value_number: 81.5, source_type: 'trainer' },
  ],
  [
    'metric_entry',
    { metric_key: 'nutrition_logged', value: 1, measured_at: '2024-05-01T08:00:00+02:00' },
    'metric_entries',
    { value_boolean: true },
  ],
  [
    'phase_change',
    { name: 'Aufbau', start_date: '2031-01-01', end_date: null },
    'phases',
    { intent: 'other', end_date: null },
  ],
  [
    'supplement_plan',
    { items: [{ name: 'Kreatin', amount: 5, unit: 'g' }] },
    'supplement_plans',
    { status: 'active' },
  ],
])('%s reaches the server', async (action, payload, table, expected) => {
  const [step] = await ai.apply(action, payload);
  // Where a step has a targetId, that is the id of the row to look up; otherwise the step's own id
  // is.
  expect(onServer(table, step?.targetId ?? step?.id)).toMatchObject(expected);
});

it("books a measurement under the company's own metric", async () => {
  const named = { name: 'Griffkraft', unit: 'kg' };
  // The key exists only through this row. The entry has to point to it by metric_id, and the label
  // takes name and unit from it.
  const metric = await app.given('progress_metrics', { metric_key: 'grip', ...named });
  const entry = { metric_key: 'grip', value: 42, measured_at: '2024-05-01T08:00:00Z' };
  const [step] = await ai.apply('metric_entry', entry);
  expect(onServer('metric_entries', step?.id)).toMatchObject({ metric_id: metric.id });
  expect(step?.label).toBe('Griffkraft · kg');
});

it('corrects what the client has measured since the preview, and what was approved before', async () => {
  const { clientId: user_id } = app.contract;
  const day = '2026-06-03';
  const weight = { metric_key: 'body_weight', measured_at: `${day}T08:00:00Z` };
  // Both previews are made before the client measures anything, and they are approved in reverse
  // order. Neither the time in the payload nor the order of the previews may then decide which
  // value counts.
  const [first, second] = [
    await ai.propose('metric_entry', { ...weight, value: 80 }),
    await ai.propose('metric_entry', { ...weight, value: 81 }),
  ];
  // Ten hours later than the trainer's entries. If the approved value kept its 08:00 unchanged,
  // this 95 would remain the last of the day.
  const measured = { measured_at: `${day}T18:00:00Z`, source_type: 'manual', value_number: 95 };
  await app.given('metric_entries', { user_id, metric_key: 'body_weight', ...measured });
  // After the first approval the series has to end with 81, after the second with 80: what was
  // approved last wins, even over an earlier approval.
  for (const [{ id, approve }, value] of [[second, 81] as const, [first, 80] as const]) {
    await approve();
    expect(await ai.settled(id)).toMatchObject({ status: 'completed' });
    // The upper bound is exclusive, so the period covers just the one day.
    const period = { kind: 'date', from: day, to_exclusive: '2026-06-04' };
    const { items } = await ai.tool('qv_read_metric_series', { series_key: 'body_weight', period });
    expect(items).toMatchObject([{ last: value }]);
  }
});

it.each([
  ['de', ['Plan', 'Tag A', 'Kniebeuge', 'Laufen', 'Taillenumfang · cm', 'Körpergewicht · kg']],
  ['en', ['Plan', 'Tag A', 'Back squat', 'Running', 'Waist · cm', 'Body weight · kg']],
] as const)('names on the card what the %s screens name', async (language, expected) => {
  const { showLanguage, shownLanguage } = await import('../../shown-language');
  // The language is shared by the whole module, so the former one is put back when the test ends,
  // also if it fails.
  const former = shownLanguage();
  onTestFinished(() => showLanguage(former));
  showLanguage(language);
  // The plain name is the English one and the German one sits beside it. The waist metric below
  // has its translation in a table of its own, so both ways of storing a name are covered.
  const squat = await givenExercise('Back squat', { j_name_i18n: { de: 'Kniebeuge' } });
  const waist = { metric_key: 'waist_cm', name: 'Waist', unit: 'cm' };
  const { id: metric_id } = await app.given('progress_metrics', waist);
  const german = { metric_id, language_code: 'de', name: 'Taillenumfang' };
  await app.given('progress_metric_translations', german);
  const run = { kind: 'activity', activity_type: 'running', prescription };
  const entry = { exercise_ref: squat.exercise_ref, prescription };
  const plan = await ai.propose('workout_plan', { ...planOf(entry, run), name: 'Plan' });
  const reading = { metric_key: 'waist_cm', value: 70, measured_at: '2024-05-01T08:00:00Z' };
  const { steps } = await ai.propose('metric_entry', reading);
  // One that the company hasn't named.
  const weight = await ai.propose('metric_entry', { ...reading, metric_key: 'body_weight' });
  // Four labels from the plan, then one from each of the two readings, in the order of the
  // expected list.
  const all = [...plan.steps, ...steps, ...weight.steps];
  expect(all.map(({ label }) => label)).toEqual(expected);
});

// The kept values differ from the defaults on purpose. A new task without a priority gets
// 'medium', so a 'critical' that survives the edit shows that defaults are applied on creation
// only.
it.each<[AiAction, 'tasks' | 'phases', UnknownRecord, UnknownRecord]>([
  ['task', 'tasks', { title: 'Anrufen' }, { priority: 'critical' }],
  [
    'phase_change',
    'phases',
    { name: 'Diät', start_date: '2032-01-01', end_date: '2032-03-01' },
    { intent: 'cut' },
  ],
])('an edit by %s keeps what it leaves out', async (action, table, payload, kept) => {
  const [created] = await ai.apply(action, { ...payload, ...kept });
  await ai.apply(action, payload, await ai.ref(table, table, created?.id));
  expect(onServer(table, created?.id)).toMatchObject(kept);
});

it('sets no task due before it begins', async () => {
  const dates = { start_date: '2031-03-10', due_date: '2031-03-20' };
  const task = await app.given('tasks', { client_id: app.contract.clientId, ...dates });
  // The change names no start. The due date of 1 March has to be compared with the stored start of
  // 10 March, so checking the payload by itself would miss the conflict.
  const change = { title: 'Plan', due_date: '2031-03-01' };
  const target = await ai.ref('tasks', 'tasks', task.id);
  await expect(ai.propose('task', change, target)).rejects.toThrow('vor dem Beginn');
});

it('assigns a survey, and a course once, also after it was withdrawn', async () => {
  await app.given('surveys', { name: 'Check-in', configuration: { pages: [] } });
  const survey_ref = await ai.search('surveys', { kind: 'template', template_kind: 'survey' });
  // A start date makes sense only for a survey that recurs, and this one doesn't.
  const dated = { survey_ref, start_date: '2031-03-10' };
  await expect(ai.propose('survey_assignment', dated)).rejects.toThrow('wiederkehrender');
  const [survey] = await ai.apply('survey_assignment', { survey_ref });
  expect(onServer('surveys', survey?.id)).toMatchObject({ client_contract_id: app.contract.id });
  // Assigning makes a row of the client's own in the same table. That row is no template, so it
  // can't be assigned in turn.
  const again = { survey_ref: await ai.ref('surveys', 'surveys', survey?.id) };
  await expect(ai.propose('survey_assignment', again)).rejects.toThrow('Fragebogenvorlage');

  const course = await app.given('kb_courses', { title: 'Schlaf' });
  const payload = { course_ref: await ai.libraryRef('kb_courses', course.id) };
  const [step] = await ai.apply('knowledge_assignment', payload);
  // While the assignment stands, a second one is refused. After the deletion below the same
  // payload goes through, and the row with the first id is live again.
  await expect(ai.propose('knowledge_assignment', payload)).rejects.toThrow('bereits zugewiesen');
  const assignment = await ai.ref('knowledge', 'kb_assignments', step?.id);
  expect(await ai.apply('record_delete', {}, assignment)).toMatchObject([{ label: 'Schlaf' }]);
  await ai.apply('knowledge_assignment', payload);
  expect(onServer('kb_assignments', step?.id)).toBeTruthy();
});

it('replaces a training day and resets it', async () => {
  const day = { date: '2031-05-05', scope: 'training_day' };
  await ai.apply('schedule_change', { ...day, action: 'skip' });
  // Deleted rows are filtered out, so after the reset the list has to be empty even if the server
  // keeps the row with a deletion date.
  const overrides = () =>
    app.server.database.find(
      'day_overrides',
      (row) => row.override_date === day.date && !row.deleted_at,
    );
  // Who is ill isn't asked to train because of a note.
  await ai.apply('schedule_change', { ...day, action: 'note', note: 'Beine schonen' });
  expect(overrides()).toMatchObject([{ mode: 'skip', note: 'Beine schonen' }]);
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const shown = { client_contract_id, user_id, published_at: '2026-01-05T09:00:00Z' };
  const { id: workout_plan_id } = await app.given('workout_plans', shown);
  const { id } = await app.given('workouts', { workout_plan_id, user_id });
  const item_ref = await ai.ref('workout_plans', 'workouts', id);
  // The client would be let off the day's other workout, too.
  const skip = ai.propose('schedule_change', { ...day, action: 'skip', item_ref });
  await expect(skip).rejects.toThrow('dem ganzen Tag');
  // The replacement changes the mode and adds a payload, but keeps the note written before. It
  // also takes the place of the skipped day, so there is still one row.
  await ai.apply('schedule_change', { ...day, action: 'replace', item_ref });
  const payload = { workout_id: expect.any(String) };
  expect(overrides()).toMatchObject([{ mode: 'replace', note: 'Beine schonen', payload }]);
  await ai.apply('schedule_change', { ...day, action: 'reset' });
  expect(overrides()).toEqual([]);
});

it('writes a note beside the targets that a day has of its own', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const target = { sets: [{ reps: 5, weight_kg: 40 }] };
  // The targets hang under two levels of ids. Their values don't matter here, only that the whole
  // object comes through unchanged.
  const payload = {
    workout_prescriptions: { [crypto.randomUUID()]: { [crypto.randomUUID()]: target } },
  };
  const lighter = { feature: 'workout', override_date: '2031-05-12', mode: 'note', payload };
  const { id } = await app.given('day_overrides', { client_contract_id, user_id, ...lighter });
  const day = { date: '2031-05-12', scope: 'training_day' };
  // The day already has an exception with the mode 'note'. Writing the text must fill in that row
  // and leave its payload alone, or the lighter weights of the day would be lost.
  await ai.apply('schedule_change', { ...day, action: 'note', note: 'Beine schonen' });
  expect(onServer('day_overrides', id)).toMatchObject({ note: 'Beine schonen', payload });
});

it('takes a day template from the plan that the client follows on that day', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  for (const [start_date, calories] of [
    ['2030-01-01', 1800],
    ['2030-02-01', 2000],
  ] as const) {
    // Both plans have a template with the id 'rest', and both are active. Only the calories tell
    // which one was used.
    const rest = { id: 'rest', name: 'Ruhetag', calories, protein: 150, carbs: 180, fat: 60 };
    const data = { day_templates: [rest] };
    const plan = { user_id, client_contract_id, is_active: true, start_date, data };
    await app.given('nutrition_plans', plan);
  }
  // Both plans have begun by 4 March, and the one that began last counts. So 2000 is expected,
  // from the plan of 1 February, and not 1800.
  const day = { date: '2030-03-04', scope: 'day', feature: 'nutrition', action: 'replace' };
  const { steps } = await ai.propose('schedule_change', { ...day, day_template_id: 'rest' });
  expect(steps).toMatchObject([
    { values: { override_payload: { day_template: { calories: 2000 } } } },
  ]);
});

it('sends a message to the client, and sees no group, nor what the trainer has left', async () => {
  for (const [is_group, is_active] of [
    [true, true],
    [false, false],
    [false, true],
  ]) {
    const { id: conversation_id } = await app.given('chat_conversations', { is_group });
    const member = { conversation_id, is_active: true };
    // The trainer's is_active comes after the spread and overrides the true from member. So in the
    // second conversation the trainer has left while the client is still in it.
    const trainer = { ...member, user_id: app.server.account('trainer').userId, is_active };
    for (const each of [{ ...member, user_id: app.contract.clientId }, trainer])
      await app.given('chat_conversation_participants', each);
  }
  // Of the three, only the direct conversation in which the trainer is still active remains. The
  // reference below names no id and relies on that.
  expect(await ai.read('messages')).toHaveLength(1);
  const conversation_ref = await ai.ref('messages', 'chat_conversations');
  const [step] = await ai.apply('message', { conversation_ref, body: 'Stark!' });
  expect(onServer('chat_messages', step?.id)).toMatchObject({ content: 'Stark!' });
});

it("comments on a set's video", async () => {
  const user_id = app.contract.clientId;
  const session = await app.given('workout_sessions', { user_id });
  const exercise = await app.given('workout_session_exercises', { workout_session_id: session.id });
  const video_media_id = crypto.randomUUID();
  await app.given('workout_session_sets', {
    workout_session_exercise_id: exercise.id,
    video_media_id,
  });
  const annotations: unknown[] = [];
  const { answers } = app.server;
  // The two answers share one array: what PUT stores, GET returns. answers.set gives back a
  // function that is run when the test ends, so later tests don't meet these answers.
  onTestFinished(answers.set('GET /api/v2/media/:id/annotations', () => ({ annotations })));
  onTestFinished(
    answers.set('PUT /api/v2/media/:id/annotations/:annotationId', ({ request }) => {
      annotations.push(request.json());
    }),
  );
  const media_ref = await ai.ref('video_feedback', 'set_videos');
  // Cuts off the next call after the route has done its work, so the comment is stored but the
  // reply is missing. apply still has to come to a good end.
  app.server.faults.next('PUT /api/v2/media/:id/annotations/:annotationId', { after: 'cut' });
  await ai.apply('video_feedback', { media_ref, at_ms: 500, comment: 'Rücken gerade' });
  expect((await ai.read('video_feedback'))[1]?.fields).toMatchObject({
    mediaId: video_media_id,
    timestampMs: 500,
    text: 'Rücken gerade',
  });
});

it('decides on the progressions that the trainer is asked about', async () => {
  const [squat, press] = [await givenExercise('Kniebeuge'), await givenExercise('Drücken')];
  const load = { sets: [{ reps: 5, weight_kg: 60 }] };
  const steps = await ai.apply(
    'workout_plan',
    planOf({ exercise_ref: squat.exercise_ref, prescription: load }),
  );
  // Matches the entry in exercise and in weight, 60 kg, and is still open. The cases below each
  // change one of these columns, and that alone must make the suggestion obsolete.
  const suggestion = {
    user_id: app.contract.clientId,
    workout_exercise_id: steps.at(-1)?.id,
    exercise_id: squat.id,
    action: 'increase_weight',
    was_automatic: true,
    old_weight: 60,
  };
  const suggested = async (columns: UnknownRecord = {}) => {
    const { id } = await app.given('progression_history', { ...suggestion, ...columns });
    return { id, progression_ref: await ai.ref('workout_plans', 'progression_history', id) };
  };
  // Another program can have put another exercise in the place of the one that it was made for.
  for (const settled of [{ action: 'hold' }, { exercise_id: press.id }, { old_weight: 55 }]) {
    const { progression_ref } = await suggested(settled);
    // Accepting would act on an entry that no longer fits: nothing to raise with 'hold', another
    // exercise, or a step from 55 kg while the plan says 60.
    const acceptance = ai.propose('progression_decision', { progression_ref, decision: 'accept' });
    await expect(acceptance).rejects.toThrow('nichts mehr zu entscheiden');
  }
  // Without changed columns the suggestion is still open. Its dismissal must succeed although the
  // reply gets cut off after the route has run.
  const { id, progression_ref } = await suggested();
  app.server.faults.next('POST /api/v2/staff/progression-history/:id/dismiss', { after: 'cut' });
  await ai.apply('progression_decision', { progression_ref, decision: 'dismiss' });
  expect(onServer('progression_history', id)).toMatchObject({
    was_accepted: false,
    was_automatic: false,
  });
});

it('carries habits over to the next phase', async () => {
  const own = { user_id: app.contract.clientId, client_contract_id: app.contract.id };
  const past = { start_date: '2026-01-01', end_date: '2026-01-31' };
  const from = await app.given('phases', { ...own, name: 'Eins', ...past });
  const to = await app.given('phases', { ...own, name: 'Zwei', start_date: '2026-02-01' });
  // Only this habit is named in the rollover. The one created next stays behind, and the step has
  // to list it as archived.
  const habit = await app.given('habits', { ...own, name: 'Dehnen', phase_id: from.id });
  await app.given('habits', { ...own, name: 'Gehen', phase_id: from.id });
  const [from_phase_ref, to_phase_ref] = [
    await ai.ref('phases', 'phases', from.id),
    await ai.ref('phases', 'phases', to.id),
  ];
  // The direction is reversed, into the phase that ended on 31 January. That is refused, as is a
  // new habit for that phase below.
  const back = { from_phase_ref: to_phase_ref, to_phase_ref: from_phase_ref, habit_refs: [] };
  // What is left behind would end at once, in the middle of its phase.
  await expect(ai.propose('habit_rollover', back)).rejects.toThrow('zu Ende');
  const late = { items: [{ name: 'Neu', phase_ref: from_phase_ref }] };
  await expect(ai.propose('habits', late)).rejects.toThrow('zu Ende');
  const habit_refs = [await ai.ref('habits', 'habits', habit.id)];
  const carried = { from_phase_ref, to_phase_ref, habit_refs };
  const route = 'POST /api/v2/staff/clients/:clientId/phases/:phaseId/rollover-habits';
  app.server.faults.next(route, { after: 'cut' });
  const [step] = await ai.apply('habit_rollover', carried);
  expect(onServer('habits', habit.id)?.phase_id).toBe(to.id);
  // What ends is listed by name, so that the preview also shows the habits that the payload
  // doesn't mention.
  expect(step?.values.archived_habits).toEqual(['Gehen']);
});

it('ends no habit of a phase that goes on after all', async () => {
  const { clientId: user_id, id: client_contract_id } = app.contract;
  const [from, to] = [
    await app.given('phases', { user_id, start_date: '2026-01-01', end_date: '2026-01-31' }),
    await app.given('phases', { user_id, start_date: '2026-02-01' }),
  ];
  const { id } = await app.given('habits', { user_id, client_contract_id, phase_id: from.id });
  // An empty list carries nothing over, so an approval would end the phase's only habit.
  const { approve } = await ai.propose('habit_rollover', {
    from_phase_ref: await ai.ref('phases', 'phases', from.id),
    to_phase_ref: await ai.ref('phases', 'phases', to.id),
    habit_refs: [],
  });
  // The phase gets a later end between preview and approval. The reason for ending its habit is
  // gone, so the approval has to fail as a conflict instead of acting on the old preview.
  app.server.database.write('phases', { id: from.id, end_date: '2099-01-31' });
  expect(await approve()).toMatchObject({ status: 'failed', error: 'version_conflict' });
  expect(onServer('habits', id)?.archived_at).toBeFalsy();
});

// Each of these is refused on proposing, so there is never anything to approve. The last column is
// an error code or a part of the message.
it.each<[AiAction, UnknownRecord, string]>([
  ['program_assignment', { program_ref: 'x', start_date: '2030-01-01' }, 'unsupported'],
  ['profile_update', { fields: { phone: '0123' } }, 'Keine Schreibberechtigung.'],
  ['profile_update', { fields: {} }, 'Mindestens ein Feld'],
  ['profile_update', { fields: { email: 'a@b.de' } }, 'email'],
  ['profile_update', { fields: { timezone: 'Mars/Olympus' } }, 'Unbekannte Zeitzone.'],
  ['phase_change', { name: 'A', start_date: '2030-02-01', end_date: '2030-01-01' }, 'Das Ende'],
  [
    'metric_entry',
    { metric_key: 'neck_cm', value: 38, measured_at: '2024-05-01T08:00:00Z' },
    'keine Messgröße des Unternehmens',
  ],
  [
    'metric_entry',
    { metric_key: 'mood', value: 70, measured_at: '2024-05-01T08:00:00Z' },
    'zwischen 1 und 10',
  ],
  [
    'metric_entry',
    { metric_key: 'mood', value: 7, measured_at: new Date(Date.now() + DAY_MS).toISOString() },
    'Zukunft',
  ],
])('refuses %s with %j', async (action, payload, message) => {
  await expect(ai.propose(action, payload)).rejects.toThrow(message);
});

it('ends nothing that came since the preview', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const day = { date: '2031-06-02', scope: 'day', feature: 'nutrition' };
  const ofContract = { client_contract_id, user_id };
  const phase = (name: string, start_date: string, end_date?: string) =>
    app.given('phases', { ...ofContract, name, start_date, end_date });
  const from = await phase('Grundlagen', '2026-01-01', '2026-01-31');
  const to = await phase('Kraftblock', '2026-02-01');
  const habit = (name: string) =>
    app.given('habits', { ...ofContract, name, phase_id: from.id, is_active: true });
  const { id: carried } = await habit('Dehnen');
  // All three previews are made first. The rows added by hand afterwards each touch one of them:
  // an exception on the same day, a habit in the phase to be left, and a session in the plan to be
  // deleted.
  const replacing = await ai.propose('schedule_change', { ...day, action: 'skip' });
  const rollover = await ai.propose('habit_rollover', {
    from_phase_ref: await ai.ref('phases', 'phases', from.id),
    to_phase_ref: await ai.ref('phases', 'phases', to.id),
    habit_refs: [await ai.ref('habits', 'habits', carried)],
  });
  const plan = await app.given('workout_plans', ofContract);
  const planRef = await ai.ref('workout_plans', 'workout_plans', plan.id);
  const deletion = await ai.propose('record_delete', {}, planRef);

  const byHand = { feature: 'nutrition', override_date: day.date, mode: 'note', note: 'Feier' };
  const exception = await app.given('day_overrides', { ...ofContract, ...byHand });
  const added = await habit('Gehen');
  await app.given('workouts', { user_id, workout_plan_id: plan.id, name: 'Tag B' });
  // None of the approvals may go through, since the trainer agreed to something that looked
  // different. The checks below make sure that the failure also left the new rows and the plan as
  // they were.
  for (const { approve } of [replacing, rollover, deletion])
    expect(await approve()).toMatchObject({ status: 'failed', error: 'version_conflict' });
  expect(onServer('day_overrides', exception.id)).toMatchObject({ note: 'Feier' });
  expect(onServer('habits', added.id)).toMatchObject({ is_active: true });
  expect(onServer('workout_plans', plan.id)).toBeTruthy();
});

it('shows a plan to its client from the approval on, not from the evening before', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const draft = { client_contract_id, user_id, published_at: null };
  const { id } = await app.given('workout_plans', draft);
  const target = await ai.ref('workout_plans', 'workout_plans', id);
  const { approve } = await ai.propose('plan_lifecycle', { action: 'publish' }, target);
  // The stamps of this test lie ahead: it stays the last one.
  const approvedAt = Date.now() + 20 * 3_600_000;
  // Only Date is replaced. Real timers go on running, so whatever waits on them during the
  // approval isn't held up.
  vi.useFakeTimers({ toFake: ['Date'], now: approvedAt });
  // void drops the return value of useRealTimers, so the callback returns nothing.
  onTestFinished(() => void vi.useRealTimers());
  await approve();
  const { mainSdkService } = await app.modules();
  // Reads the plan from the app's own store. The stamp must not lie before the approval, which
  // comes 20 hours after the preview; one fixed while proposing would be too early.
  const plan = await mainSdkService.getOfflineRepo('workout_plans').getById(id);
  expect(Date.parse(String(plan?.published_at))).toBeGreaterThanOrEqual(approvedAt);
});
