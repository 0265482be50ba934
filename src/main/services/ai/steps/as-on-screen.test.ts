/*
 * Puts rows of a client in place, lets an assistant change them, and checks what is stored then or
 * how the change is refused. `given` writes a row with its parents, and `refOf` turns its id into
 * the reference that a change names. `ai.apply` serves where the outcome counts, while
 * `ai.propose` hands back the steps and an `approve` that can be called later, after something
 * else has changed. One `ai` and one `app` serve the whole module, so a case that alters how the
 * server or the clock behaves has to undo it.
 */
import type { AiAction } from '@shared/ai/action-payloads';
import type { AiDomain } from '@shared/ai/domain-sources';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { todayInZone } from '@shared/days/client-day';
import { withWaiting } from '@shared/nutrition/waiting-plan';
import type { TableName } from '@shared/sdk/schema/tables';
import { inEntryOrder } from '@shared/training/workout-order';
import { expect, it, onTestFinished, vi } from 'vitest';
import { eachAssistant } from '../testing/each-assistant';

const ai = eachAssistant();
const { app } = ai;

/**
 * The domain under which a reference to a row is asked for. A plan and what lies below it share
 * one domain, so an exercise of a workout is found under `workout_plans`. A table without an entry
 * is looked up under `notes` by `refOf`, which suits `client_notes` alone. Any other table needs
 * its entry here before a case can refer to it.
 */
const DOMAINS: Partial<Record<TableName, AiDomain>> = {
  supplement_plans: 'supplements',
  supplement_plan_items: 'supplements',
  workout_plans: 'workout_plans',
  workouts: 'workout_plans',
  workout_exercises: 'workout_plans',
  progression_rules: 'workout_plans',
  nutrition_plans: 'nutrition_plans',
  client_goals: 'goals',
  habits: 'habits',
};

/** A row of the client, below the plan or workout that it needs. */
async function given(table: TableName, columns: UnknownRecord): Promise<string> {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  // Parents are made by recursion: an exercise asks for a workout, and that for a plan, so one
  // call writes three rows. Each call makes parents of its own, and two exercises from here never
  // share a workout. Cases that need siblings make the workout once and write its exercises
  // through `app.given`.
  const parents: Partial<Record<TableName, readonly [TableName, string]>> = {
    supplement_plan_items: ['supplement_plans', 'plan_id'],
    workouts: ['workout_plans', 'workout_plan_id'],
    progression_rules: ['workout_plans', 'workout_plan_id'],
    workout_exercises: ['workouts', 'workout_id'],
  };
  const [parent, column] = parents[table] ?? [];
  // A row below a parent is tied to the client's contract through that parent and gets no
  // `client_contract_id` of its own. Only a row without a parent names the contract directly.
  const own = column && parent ? { [column]: await given(parent, {}) } : { client_contract_id };
  // Goals name their contract in another column, `contract_id`, so the usual one must not be
  // written for them.
  const owner = table === 'client_goals' ? { contract_id: client_contract_id } : own;
  // The columns of the case come last and win over the defaults. That is how a case stores a row
  // with `client_contract_id: null`, although a contract was filled in above.
  return (await app.given(table, { user_id, ...owner, ...columns })).id;
}

const refOf = (table: TableName, id: string) => ai.ref(DOMAINS[table] ?? 'notes', table, id);

const exercise = async (name: string) => (await app.given('exercises', { name })).id;
/**
 * Spread into a change or a row: `sets({ reps: 5 })` gives `{ prescription: { sets: [{ reps: 5 }]
 * } }`. A later `prescription` in the same literal would replace the whole of it, not merge with
 * it.
 */
const sets = (...list: UnknownRecord[]) => ({ prescription: { sets: list } });
const superset = {
  prescription: { supersetId: 'superset-A', sets: [{ duration_seconds: 600 }] },
};
/**
 * Days are numbered from 1, so `week(2000)` holds the days 1 to 7 with 2000 calories each.
 */
const week = (calories: number) =>
  Array.from({ length: 7 }, (_, n) => ({ dayNumber: n + 1, calories }));

/**
 * Leaves out the date, which each case adds, as well as what the day is replaced by: an `item_ref`
 * or an `adjust`.
 */
const ofDay = (feature: string) => ({ scope: 'day', feature, action: 'replace' });

/**
 * Two pieces of 1000 IE each. Here `amount` counts capsules and `dosage` is the strength of one,
 * so an amount in IE can't simply take the place of the 2 while the old strength stays beside it.
 */
const capsules = { amount: 2, unit: 'capsules', dosage: '1000 IE' };
const daily = { rrule_string: 'FREQ=DAILY', specific_dates: [] };
/**
 * The rule ends on 15 February 2031 and the plan begins on 1 March, 14 days later. Neither is
 * wrong alone; only together do they leave no day on which anything is due.
 */
const [march, rrule_string] = [{ start_date: '2031-03-01' }, 'FREQ=DAILY;UNTIL=20310215T235959Z'];
const kilos = {
  title: 'Ziel',
  category: 'progress',
  unit: 'kg',
  start_value: 90,
  target_value: 80,
};
/**
 * Spread into each change of a goal here, next to `kilos`, so that a refusal comes from the value
 * under test and not from a date that is absent.
 */
const days = { entry_date: '2030-01-01', deadline: '2030-06-01' };
/**
 * A note whose address carries a token. Pinning the note must leave this text whole. A body that
 * has `[entfernt]` in the address's place is refused, because saving it would overwrite the
 * address for good.
 */
const link = 'Kursraum: https://raum.test/beitreten?token=abc123';

/** What is stored, what the assistant changes, and what its client is asked for then. */
it.each<[AiAction, TableName, UnknownRecord, UnknownRecord, UnknownRecord]>([
  [
    'supplement_item',
    'supplement_plan_items',
    capsules,
    { amount: 4000, unit: 'IE', dosage: null },
    { amount: 4000, unit: 'IU', dosage: null },
  ],
  [
    'supplement_item',
    'supplement_plan_items',
    capsules,
    { ...capsules, unit: 'Kapseln', brand: '' },
    { ...capsules, brand: null },
  ],
  [
    'supplement_item',
    'supplement_plan_items',
    { ...capsules, scheduled_times: ['08:00'], comment: 'Zum Essen' },
    { amount: 1, scheduled_times: ['09:00'] },
    { ...capsules, amount: 1, comment: 'Zum Essen' },
  ],
  [
    'nutrition_plan',
    'nutrition_plans',
    { data: { type: 'single-day', calories: 2000, protein: 150 } },
    { data: { protein: 160, meals: [{ id: 'm', name: 'Abends' }] }, schedule_start: '2031-01-01' },
    { data: { calories: 2000, protein: 160, meals: [{ name: 'Abends' }] } },
  ],
  [
    'supplement_plan',
    'supplement_plans',
    { status: 'completed', start_date: '2026-01-01', end_date: '2026-06-01' },
    // Without the end that it repeats, the plan would run for good.
    { status: 'active', end_date: '2026-06-01' },
    { status: 'active', end_date: '2026-06-01' },
  ],
  [
    'workout_session',
    'workouts',
    { name: 'A', rrule: null, specific_dates: ['2031-05-05'] },
    { rrule: 'FREQ=WEEKLY;BYDAY=MO' },
    { rrule: 'FREQ=WEEKLY;BYDAY=MO', specific_dates: [] },
  ],
  [
    'workout_session',
    'workouts',
    { name: 'A', rrule: 'FREQ=WEEKLY;BYDAY=MO' },
    { rrule: 'RRULE:freq=weekly; byday=th' },
    { rrule: 'FREQ=WEEKLY;BYDAY=TH' },
  ],
  [
    'workout_entry',
    'workout_exercises',
    // As a phone names it.
    { kind: 'activity', activity_type: 'BIKING', ...sets({ duration_seconds: 600 }) },
    { notes: 'Locker' },
    { activity_type: 'BIKING', notes: 'Locker' },
  ],
  [
    'workout_entry',
    'workout_exercises',
    { kind: 'activity', activity_type: 'rowing', ...superset },
    { prescription: { supersetId: null, sets: [{}] } },
    { prescription: expect.not.objectContaining({ supersetId: expect.anything() }) },
  ],
  [
    'progression_rule',
    'progression_rules',
    { type: 'linear', config: { repTarget: 10 }, is_active: true },
    { is_active: false },
    { config: { repTarget: 10 }, is_active: false },
  ],
  [
    'nutrition_plan',
    'nutrition_plans',
    { name: 'Alt', data: { macros: { calories: 2000, protein_g: 150 } } },
    { data: { calories: 2200 } },
    { data: { calories: 2200, protein: 150 } },
  ],
  [
    'nutrition_plan',
    'nutrition_plans',
    { data: { type: 'single-day', calories: 2000, sugar: 30 } },
    { data: { calories: 2000, sugar: 0 } },
    { data: expect.not.objectContaining({ sugar: expect.anything() }) },
  ],
  [
    'nutrition_plan',
    'nutrition_plans',
    { data: { type: 'single-day', calories: 2000 } },
    { data: { meals: [{ id: 'm', calories: 512.5 }] } },
    { data: { meals: [{ calories: 513 }] } },
  ],
  [
    'goals',
    'client_goals',
    { ...kilos, start_value: 90, consent_state: 'consent_missing' },
    { ...kilos, ...days, start_value: 0 },
    { start_value: 90, deadline: days.deadline },
  ],
  [
    'goals',
    'client_goals',
    { ...kilos, start_value: 0, current_value: 0 },
    { ...kilos, ...days },
    { start_value: 90, current_value: 90 },
  ],
  ['note', 'client_notes', { content: link }, { is_pinned: true }, { content: link }],
  [
    'goals',
    'client_goals',
    { ...kilos, unit: 'steps' },
    { ...kilos, ...days, unit: 'steps', linked_metric_keys: ['steps'] },
    { reducer: 'sum', reducer_window_days: 1 },
  ],
  [
    'goals',
    'client_goals',
    { ...kilos, linked_metric_keys: '["volume"]', reducer: 'sum', reducer_window_days: 1 },
    { ...kilos, ...days, linked_metric_keys: ['body_weight'] },
    { reducer: 'latest', reducer_window_days: null },
  ],
])('%s changes %s of %j by %j', async (action, table, stored, change, expected) => {
  // Several stored rows are in a form that the change doesn't share. Calories and `protein_g: 150`
  // under `macros` come out as `calories: 2200, protein: 150` after a change of the calories
  // alone. A rule sent as `RRULE:freq=weekly; byday=th` is stored in capitals, without prefix or
  // blank, and 512.5 calories of a meal become 513.
  const id = await given(table, stored);
  // Zero isn't taken at face value in two places. A `start_value` of 0 sent over a stored 90
  // leaves the 90, while 90 sent over a stored 0 replaces it and takes `current_value` along.
  // Sugar sent as 0 drops the 30 that was stored. For goals, the reducer follows the metric:
  // `steps` are summed over a window of 1 day, whereas `body_weight` takes the latest value and
  // clears the window.
  await ai.apply(action, change, await refOf(table, id));
  // `toMatchObject` looks at the named columns only, so a column that must be emptied has to be
  // listed as null or as an empty list. Within `data`, `expect.anything()` matches neither null
  // nor undefined, and the negated form therefore accepts a key that is gone as well as one that
  // is null.
  expect(app.server.database.live(table, id)).toMatchObject(expected);
});

// What is stored, what the assistant asks for, and a piece of the message that it gets back. The
// messages are part of what is checked, since they tell the assistant which field to add: `auch
// amount` where new times leave it open whether 400 mg is meant per dose, or `: kg.` where a goal
// in lb is linked to a metric kept in kg. `BYDAY=MO,DO` is refused because DO is no day code of a
// recurrence rule; Thursday is TH.
it.each<[AiAction, TableName | null, UnknownRecord, UnknownRecord, string]>([
  [
    'supplement_item',
    'supplement_plan_items',
    { amount: 400, unit: 'mg' },
    { dosage: '200 mg' },
    'steht die Stärke',
  ],
  [
    'supplement_item',
    'supplement_plan_items',
    capsules,
    { amount: 4000, unit: 'IE' },
    'steht die Stärke',
  ],
  [
    'supplement_item',
    'supplement_plan_items',
    // By day, and not in each of two capsules.
    { dosage: '250 mg' },
    { amount: 2, unit: 'capsules' },
    'Nenne auch dosage',
  ],
  ['supplement_item', 'supplement_plan_items', {}, { amount: 400 }, 'je Einnahme'],
  [
    'supplement_item',
    'supplement_plan_items',
    // Twice 400 mg, or twice 200?
    { amount: 400, unit: 'mg', scheduled_times: ['08:00'] },
    { scheduled_times: ['08:00', '20:00'] },
    'auch amount',
  ],
  [
    'supplement_item',
    'supplement_plan_items',
    { name: 'Eisen', amount: 1, unit: 'capsules', comment: 'Zwei am ersten Tag' },
    { name: 'Zink', amount: 2, unit: 'capsules' },
    'auch comment',
  ],
  [
    'supplement_item',
    'supplement_plan_items',
    { name: 'Vitamin D', amount: 1000, unit: 'IU' },
    { unit: 'mg' },
    'auch amount',
  ],
  [
    'supplement_item',
    'supplement_plan_items',
    daily,
    { rrule_string: 'FREQ=DAILY;BYDAY=MO,WE,FR' },
    'Wochentage gelten nicht bei DAILY',
  ],
  ['supplement_item', 'supplement_plan_items', daily, { rrule_string: 'FREQ=HOURLY' }, 'versteht'],
  ['supplement_item', 'supplement_plan_items', daily, { rrule_string: '' }, 'versteht'],
  [
    'nutrition_plan',
    null,
    {},
    { name: 'A', data: { calories: 1 }, end_date: '2026-01-31' },
    'vor dem Beginn',
  ],
  // It is published later, and its days would count from the day of the proposal.
  [
    'workout_plan',
    null,
    {},
    { name: 'A', sessions: [{ name: 'A', rrule: 'FREQ=WEEKLY;INTERVAL=2', entries: [] }] },
    'start_date',
  ],
  ['plan_copy', null, {}, { source_ref: 'plan' }, 'start_date'],
  [
    'schedule_change',
    null,
    {},
    { date: '2031-01-07', ...ofDay('nutrition'), adjust: { carbs_g: 100 } },
    'calories',
  ],
  ['workout_session', 'workouts', { name: 'A' }, { rrule: 'Montags und donnerstags' }, 'versteht'],
  ['workout_session', 'workouts', { name: 'A' }, { rrule: 'FREQ=WEEKLY;BYDAY=MO,DO' }, 'versteht'],
  [
    'nutrition_plan',
    null,
    {},
    { name: 'Woche', data: { calories: 2000, days: week(2000) } },
    'Nenne auch type',
  ],
  [
    'nutrition_plan',
    'nutrition_plans',
    { name: 'Woche', data: { type: 'weekly-pattern', days: week(2000) } },
    { data: { calories: 2200 } },
    'Nenne sie in days',
  ],
  ['nutrition_plan', null, {}, { name: 'A', data: { water: 2500 } }, 'water'],
  ['nutrition_plan', null, {}, { name: 'A', data: {} }, 'Nenne auch calories'],
  ['nutrition_plan', null, {}, { name: 'A', data: { protein: 150 } }, 'Nenne auch calories'],
  [
    'nutrition_plan',
    'nutrition_plans',
    // The editor would raise the calories along with the protein.
    { data: { type: 'single-day', calories: 2000, protein: 150, meals: [{ id: 'm' }] } },
    { data: { meals: [{ id: 'm', protein_g: 40 }] } },
    'Nenne auch calories',
  ],
  [
    'nutrition_plan',
    'nutrition_plans',
    { name: 'Woche', data: { type: 'weekly-pattern', days: week(2000) } },
    { data: { type: 'single-day', calories: 2000 } },
    'behält seinen type',
  ],
  [
    'nutrition_plan',
    'nutrition_plans',
    { name: 'Tage', data: { type: 'custom-daily', days: [{ dayNumber: 1, calories: 2000 }] } },
    { data: { days: [{ dayNumber: 3, calories: 3000 }] } },
    'Diesen Tag hat der Plan nicht',
  ],
  ['supplement_plan', 'supplement_plans', {}, { end_date: '2026-01-31' }, 'vor dem Beginn'],
  [
    'supplement_item',
    'supplement_plan_items',
    daily,
    { rrule_string: 'FREQ=DAILY;UNTIL=20260131T235959Z' },
    'endet vor',
  ],
  // In a plan that begins later, it would never come.
  ['supplement_plan', null, {}, { ...march, items: [{ name: 'Zink', rrule_string }] }, 'endet vor'],
  [
    'workout_plan',
    null,
    {},
    { ...march, name: 'A', sessions: [{ name: 'A', rrule: rrule_string, entries: [] }] },
    'endet vor',
  ],
  [
    'habits',
    null,
    {},
    { items: [{ name: 'A', rrule_string: 'FREQ=DAILY;UNTIL=20260131T235959Z' }] },
    'endet vor',
  ],
  // Its history would go with it. Archived, it keeps that.
  ['record_delete', 'habits', { name: 'A' }, {}, 'nicht über die KI gelöscht'],
  // The client would have missed every day since.
  ['habits', null, {}, { items: [{ name: 'A', start_date: '2026-01-05' }] }, 'ab heute'],
  [
    'progression_rule',
    'progression_rules',
    { type: 'linear', config: { repTarget: 10 } },
    { config: { repTarget: 12 } },
    'nur is_active',
  ],
  [
    'goals',
    'client_goals',
    { title: 'Marathon', goal_kind: 'race' },
    { ...kilos, ...days },
    'Strecke und Zeit',
  ],
  [
    'goals',
    'client_goals',
    { ...kilos, current_value: 85 },
    { ...kilos, ...days, unit: 'lb' },
    'Lege für eine andere',
  ],
  ['goals', null, {}, { ...kilos, ...days, linked_metric_keys: ['gewicht'] }, 'keine Messgröße'],
  [
    'goals',
    null,
    {},
    { ...kilos, ...days, unit: 'lb', linked_metric_keys: ['body_weight'] },
    ': kg.',
  ],
  [
    'habits',
    null,
    {},
    { items: [{ name: 'A', weekly_target_count: 3, weekdays: [1] }] },
    'Nenne nur eines',
  ],
  [
    'phase_change',
    null,
    {},
    { name: 'A', start_date: '2031-01-01', end_date: '2031-02-01', intent: 'Aufbau' },
    'intent',
  ],
  ['note', 'client_notes', { content: link }, { body: 'Kursraum: [entfernt]' }, 'verloren'],
])('%s refuses for %s of %j: %j', async (action, table, stored, change, message) => {
  // Without a table the action creates something: nothing is stored first, no target is named, and
  // the third column stays unused. An empty object with a table is different, as it still writes a
  // row with its defaults and parents.
  const target = table ? await refOf(table, await given(table, stored)) : undefined;
  // The refusal has to come from the proposal itself, before there is anything to approve.
  // `toThrow` with a string asks only that the message contains it, so the rest of the sentence
  // may change freely.
  await expect(ai.propose(action, change, target)).rejects.toThrow(message);
});

it('exchanges an exercise without its load, and changes what is asked for alone', async () => {
  // Carries one of everything that could wrongly outlive an exchange: a note, a metric, a place in
  // a superset, a range of repetitions and a load. The checks below go through these one by one.
  const deadlift = {
    exercise_id: await exercise('Kreuzheben'),
    notes: 'Rücken gerade',
    prescription: {
      metrics: ['duration'],
      supersetId: 'superset-A',
      sets: [{ reps: 12, reps_min: 8, reps_max: 12, weight_kg: 60 }],
    },
  };
  // Three rows in three workouts, since `given` makes new parents each time. So none of the three
  // changes below can move or renumber the entry of another.
  const [exchanged, heavier, rowing] = [
    await given('workout_exercises', deadlift),
    await given('workout_exercises', deadlift),
    await given('workout_exercises', deadlift),
  ];
  const raise = await ai.libraryRef('exercises', await exercise('Seitheben'));
  const former = await refOf('workout_exercises', exchanged);
  // Only proposed and never approved, so the entry stays as it was and the same reference can
  // serve the real exchange further down.
  const { steps } = await ai.propose('workout_entry', { exercise_ref: raise }, former);
  // By hand, the sets stay as well, but their load doesn't.
  const [set] = jsonList(asRecord(steps[0]?.values.prescription).sets).map(asRecord);
  // The 8 to 12 repetitions are kept for the new exercise, but the 60 kg were chosen for the
  // former one and would be wrong for it.
  expect(set).toMatchObject({ reps: 12, reps_min: 8 });
  expect(set).not.toHaveProperty('weight_kg');
  // This time the sets are given along with the exercise, and they stand in place of the former
  // ones. The id is taken from the step because an exchange stores a new row.
  const [next] = await ai.apply(
    'workout_entry',
    { exercise_ref: raise, ...sets({ reps: 12 }) },
    former,
  );
  await ai.apply(
    'workout_entry',
    sets({ reps: 5, weight_kg: 100 }),
    await refOf('workout_exercises', heavier),
  );
  const [activity] = await ai.apply(
    'workout_entry',
    { kind: 'activity', activity_type: 'rowing', ...sets({ duration_seconds: 600 }) },
    await refOf('workout_exercises', rowing),
  );
  // Takes an unknown id, as a step may be absent. `String(undefined)` then finds no row, and the
  // expectation on it fails instead of being skipped.
  const stored = (id: unknown) => app.server.database.live('workout_exercises', String(id));
  // It takes the other one's place in the superset, too.
  expect(stored(activity?.id)?.prescription).toEqual({
    supersetId: 'superset-A',
    sets: [{ duration_seconds: 600 }],
  });
  expect(stored(next?.id)).toMatchObject({ prescription: { sets: [{ reps: 12 }] } });
  // Searches the row as text, which also finds a leftover in a column or a nested key that no
  // other expectation names.
  expect(JSON.stringify(stored(next?.id))).not.toMatch(/weight_kg|Rücken|duration/);
  expect(stored(heavier)?.prescription).toMatchObject({ sets: [{ reps: 5, weight_kg: 100 }] });
});

it('leaves the load of a single day to the exercise that it was meant for', async () => {
  const workout_id = await given('workouts', { name: 'Tag A' });
  const { clientId: user_id } = app.contract;
  const [first, second] = [await exercise('Kreuzheben'), await exercise('Rudern')];
  // Writes through `app.given` with a shared `workout_id`, because `given` would put each exercise
  // into a workout of its own.
  const added = async (exercise_id: string, order_index: number) =>
    (await app.given('workout_exercises', { workout_id, user_id, exercise_id, order_index })).id;
  const [entry, other] = [await added(first, 0), await added(second, 1)];
  const raise = await exercise('Seitheben');
  const exercise_ref = await ai.libraryRef('exercises', raise);
  const change = { exercise_ref, ...sets({ reps: 15 }) };
  const { id, approve } = await ai.propose(
    'workout_entry',
    change,
    await refOf('workout_exercises', entry),
  );
  // Set while the proposal waits: it names the entry.
  const own = { [workout_id]: { [entry]: { sets: [{ weight_kg: 100 }] } } };
  const day = { feature: 'workout', override_date: '2031-09-09', mode: 'note' };
  await given('day_overrides', { ...day, payload: { workout_prescriptions: own } });
  // The load came after the proposal and touches another table, so it must not stop the approval.
  // `completed` is expected below, not a conflict.
  await approve();
  expect(await ai.settled(id)).toMatchObject({ status: 'completed' });
  const entries = app.server.database
    .find('workout_exercises', (row) => row.workout_id === workout_id)
    .sort((a, b) => Number(a.order_index) - Number(b.order_index));
  // Exactly two rows are expected, so the former entry is no longer among them. The new one takes
  // over place 0, and the sibling keeps its row.
  expect(entries).toMatchObject([{ exercise_id: raise, order_index: 0 }, { id: other }]);
  // The id has to be new. The stored load of the day goes on naming the former entry and thus
  // reaches nobody.
  expect(entries[0]?.id).not.toBe(entry);
});

it("ends nothing of an earlier contract, which it can't show", async () => {
  const { clientId: client_id } = app.contract;
  const ended = { client_id, status: 'archived', start_date: '2025-01-01', end_date: '2025-12-31' };
  const { id: client_contract_id } = await app.given('client_contracts', ended);
  const day = { feature: 'workout', override_date: '2031-10-10', mode: 'note', note: 'Leicht' };
  // The exception lies on the same day as the note proposed below but under the archived contract.
  // Saving the new note would have to replace it.
  await app.given('day_overrides', { user_id: client_id, client_contract_id, ...day });
  const note = { date: '2031-10-10', scope: 'day', action: 'note', note: 'Beine' };
  await expect(ai.propose('schedule_change', note)).rejects.toThrow('aus einem anderen Vertrag');

  // A habit goes on after a renewal, and so does its phase.
  const phase = (start_date: string, end_date?: string) =>
    app.given('phases', { user_id: client_id, start_date, end_date });
  // Two phases back to back, the first ending on 31 January and the second beginning on 1
  // February, so the rollover between them is in order as far as dates go.
  const [from, to] = [await phase('2026-01-01', '2026-01-31'), await phase('2026-02-01')];
  const habit = { user_id: client_id, client_contract_id, phase_id: from.id, name: 'Gehen' };
  await app.given('habits', habit);
  // An empty `habit_refs` carries nothing over, which would end the habit `Gehen` with its phase.
  // As the habit belongs to the archived contract, the whole rollover is refused rather than
  // passing over it in silence.
  const rollover = {
    from_phase_ref: await ai.ref('phases', 'phases', from.id),
    to_phase_ref: await ai.ref('phases', 'phases', to.id),
    habit_refs: [],
  };
  await expect(ai.propose('habit_rollover', rollover)).rejects.toThrow('aus einem anderen Vertrag');
});

it('goes by what its client still follows of an earlier contract', async () => {
  const { clientId: user_id } = app.contract;
  const ended = { client_id: user_id, status: 'archived', end_date: '2025-12-31' };
  const { id: client_contract_id } = await app.given('client_contracts', ended);
  // Rows under the archived contract that begin in 2033. The contract has ended, yet its plans
  // still count for the client, both as a duplicate and as the basis of an adjustment.
  const running = { user_id, client_contract_id, start_date: '2033-01-01' };
  const { id: plan_id } = await app.given('supplement_plans', { ...running, status: 'active' });
  await app.given('supplement_plan_items', { user_id, plan_id, name: 'Eisen' });
  const again = { start_date: '2033-01-01', items: [{ name: 'Eisen' }] };
  // The new plan repeats a supplement for the same time. If only plans of the current contract
  // were compared, the client would be asked for it twice.
  await expect(ai.propose('supplement_plan', again)).rejects.toThrow('doppelt');

  const data = { type: 'single-day', calories: 2000 };
  await app.given('nutrition_plans', { ...running, is_active: true, data });
  const day = { date: '2033-04-04', scope: 'day', feature: 'nutrition', action: 'replace' };
  const adjust = { calories: 200 };
  const steps = await ai.apply('schedule_change', { ...day, adjust });
  // The adjustment is stored as the difference of 200 and not as the 2200 that it makes with the
  // plan's 2000.
  expect(steps).toMatchObject([{ values: { override_payload: { adjust } } }]);
});

it('puts a draft off with its last days, though its start has passed', async () => {
  const workout = await given('workouts', { rrule: 'FREQ=DAILY;UNTIL=20260114T235959Z' });
  const plan = String(app.server.database.live('workouts', workout)?.workout_plan_id);
  // Written once more under its own id, to give the plan that `given` made a start in the past and
  // to leave it unpublished.
  await app.given('workout_plans', { id: plan, start_date: '2026-01-01', published_at: null });
  const target = await refOf('workout_plans', plan);
  await ai.apply('workout_plan', { start_date: '2031-01-01' }, target);
  // The last day keeps its distance from the start. It was 14 January for a start on the 1st, 13
  // days later, so a start on 1 January 2031 puts it on 14 January 2031.
  expect(app.server.database.live('workouts', workout)?.rrule).toContain('UNTIL=20310114');
});

it('places an exercise before the one whose place it takes', async () => {
  const workout_id = await given('workouts', { name: 'Tag A' });
  // Leads from an exercise's id back to its letter, so that the order of a workout can be read as
  // one word.
  const byName = new Map<unknown, string>();
  for (const [order_index, name] of ['A', 'B', 'C', 'D', 'E', 'F'].entries()) {
    const exercise_id = await exercise(name);
    byName.set(exercise_id, name);
    // Only A, B and C enter the workout. D, E and F merely exist in the library, to be added or
    // exchanged later.
    if (order_index > 2) continue;
    const { clientId: user_id } = app.contract;
    const entry = { workout_id, user_id, order_index, exercise_id, ...sets({ reps: 5 }) };
    await app.given('workout_exercises', entry);
  }
  const entries = () =>
    app.server.database
      .find('workout_exercises', (row) => row.workout_id === workout_id)
      .sort((a, b) => Number(a.order_index) - Number(b.order_index));
  const order = () =>
    entries()
      .map((row) => byName.get(row.exercise_id))
      .join('');
  const first = await refOf('workout_exercises', String(entries()[0]?.id));
  await ai.apply('workout_entry', { order_index: 2 }, first);
  // The index counts without the moved entry: A is taken out of ABC, and place 2 of the remaining
  // BC is the end.
  expect(order()).toBe('BCA');

  const added = async (name: string) => {
    const [id = ''] = [...byName].find((each) => each[1] === name) ?? [];
    return { exercise_ref: await ai.libraryRef('exercises', id), ...sets({ reps: 5 }) };
  };
  const session = { workout_ref: await refOf('workouts', workout_id), name: 'Tag A' };
  // D names no place and goes to the end, while E asks for place 0 and pushes the others back. BCA
  // thus becomes EBCAD.
  const both = [await added('D'), { ...(await added('E')), order_index: 0 }];
  const plan = String(app.server.database.live('workouts', workout_id)?.workout_plan_id);
  const payload = { sessions: [{ ...session, entries: both }] };
  await ai.apply('workout_plan', payload, await refOf('workout_plans', plan));
  expect(order()).toBe('EBCAD');

  const [e = '', b = ''] = entries().map(({ id }) => String(id));
  // Both changes refer to the order before them, EBCAD. E moves to place 1, which puts B first,
  // and B is then exchanged for F where it stands. F names no index because it inherits that
  // place.
  const moved = { entry_ref: await refOf('workout_exercises', e), order_index: 1 };
  const exchanged = { entry_ref: await refOf('workout_exercises', b), ...(await added('F')) };
  const changed = { ...session, workout_ref: await refOf('workouts', workout_id) };
  const swap = { sessions: [{ ...changed, entries: [moved, exchanged] }] };
  await ai.apply('workout_plan', swap, await refOf('workout_plans', plan));
  expect(order()).toBe('FECAD');

  // Two new entries ask for the same place. Both go before E, which held place 1, and keep the
  // order in which they were listed, so FECAD becomes FBAECAD and not FABECAD.
  const pair = [await added('B'), await added('A')].map((each) => ({ ...each, order_index: 1 }));
  const workout = await refOf('workouts', workout_id);
  const steps = await ai.apply('workout_session', { entries: pair }, workout);
  expect(order()).toBe('FBAECAD');
  const labels = steps.map(({ label }) => label).join('');
  // With the additions to the labels stripped, one letter per step is left. B and A are new, and
  // E, C, A and D move back by two. F stays at place 0 and so gets no step.
  expect(labels.replaceAll(/ · (is in the workout already|Tag A)/g, '')).toBe('BAECAD');
});

it('counts with what was just saved, which the server still holds back', async () => {
  const { pulls } = app.server;
  // The lag set below acts on the shared server. It is taken back here even when an expectation
  // fails halfway, as otherwise later cases would run with it.
  onTestFinished(() => {
    pulls.watermarkMs = 0;
  });
  const plan_id = await given('supplement_plans', { end_date: '2026-01-31' });
  const item = (name: string) =>
    app.given('supplement_plan_items', { plan_id, user_id: app.contract.clientId, name });
  const [zinc] = [await item('Zink'), await item('Eisen')];
  const override = { feature: 'workout', override_date: '2031-07-07', mode: 'note' };
  await given('day_overrides', { ...override, note: 'Nach der OP: nichts über Kopf' });

  // From here on, pulls hold back what was written in the last 15 seconds, which includes the
  // plan, its items and the exception above.
  pulls.watermarkMs = 15_000;
  const day = { date: '2031-07-07', scope: 'day', action: 'note', note: 'Beine' };
  const { steps } = await ai.propose('schedule_change', day);
  // The note about the operation has to appear as what stood there before. Without it, the trainer
  // would approve `Beine` without seeing that it replaces a warning.
  expect(steps).toMatchObject([{ before: { note: 'Nach der OP: nichts über Kopf' } }]);
  const source_ref = await refOf('supplement_plans', plan_id);
  const copied = async () => {
    const copy = await ai.propose('plan_copy', { source_ref, start_date: '2031-01-06' });
    // The first step is the new plan and the rest are its items, hence `slice(1)`.
    return { ...copy, names: copy.steps.slice(1).map(({ values }) => values.name) };
  };
  const outdated = await copied();
  expect(outdated.names).toEqual(['Zink', 'Eisen']);

  const { mainSdkService } = await app.modules();
  // Changes the item the way the app itself does, through the offline repository, so that the edit
  // is known locally before the server hands it out.
  await mainSdkService.getOfflineRepo('supplement_plan_items').update(zinc.id, { name: 'Zink 25' });
  expect((await copied()).names).toEqual(['Zink 25', 'Eisen']);
  // This copy was shown with `Zink`, and its source is called `Zink 25` by now. Approving it would
  // store something other than what the source holds.
  expect(await outdated.approve()).toMatchObject({ error: 'version_conflict' });
  const { storedOutbox } = await import('../../sdk/offline/queues/stored-outbox');
  // Waits until the edit has left the outbox. The copy below is then made from a row that is saved
  // on the server but still held back from pulls, which is the state in question.
  await vi.waitFor(() =>
    expect(storedOutbox.isPending('supplement_plan_items', zinc.id)).toBe(false),
  );
  const latest = await copied();
  // By now the server hands out what it held back, and nothing has changed.
  pulls.watermarkMs = 0;
  await latest.approve();
  // The row that arrives late is the one the proposal already counted with. Its mere arrival must
  // not pass for a change and raise a conflict.
  expect(await ai.settled(latest.id)).toMatchObject({ status: 'completed' });
});

it('leaves out what was deleted elsewhere, though the mirror still has it', async () => {
  const { id } = await app.given('client_notes', {
    user_id: app.contract.clientId,
    content: 'Alt',
  });
  const isRead = async () => (await ai.read('notes')).some(({ fields }) => fields.id === id);
  // Makes sure that the note was readable at all. Otherwise the second expectation would also hold
  // for a note that never arrived.
  expect(await isRead()).toBe(true);
  // Deletes on the server only, without telling the local copy.
  app.server.database.delete('client_notes', id);
  expect(await isRead()).toBe(false);
});

it('books a corrected measurement after those of its day, under the spelling of the others', async () => {
  const { clientId: user_id } = app.contract;
  const old = { user_id, metric_key: 'health.hip_cm', value_number: 108, source_type: 'manual' };
  await app.given('metric_entries', { ...old, measured_at: '2026-01-05T17:30:00.000Z' });
  // Belongs to the day of the stored 108, but at noon, hours before it. Booked at that time, the
  // correction would lie behind the wrong value and change nothing.
  const entry = { metric_key: 'hip_cm', measured_at: '2026-01-05T12:00:00Z' };
  await expect(ai.propose('metric_entry', { ...entry, value: -101 })).rejects.toThrow('negativ');
  const [step] = await ai.apply('metric_entry', { ...entry, value: 101 });
  // Moved to one second after the last entry of the day, from 17:30:00 to 17:30:01, so that the
  // correction is the latest.
  expect(step?.values).toMatchObject({
    metric_key: 'hip_cm',
    measured_at: '2026-01-05T17:30:01.000Z',
  });
  // Both spellings, with and without `health.`, are read as one series. Its only day closes with
  // 101 and no longer with 108.
  expect(await ai.tool('qv_read_metric_series', { series_key: 'hip_cm' })).toMatchObject({
    items: [{ start: '2026-01-05', last: 101 }],
  });
  const ofScale = { ...old, metric_key: 'body_fat_pct', source_type: 'device' };
  await app.given('metric_entries', { ...ofScale, measured_at: '2026-01-05T17:30:00.000Z' });
  const typed = { ...entry, metric_key: 'body_fat_pct', value: 20 };
  // The same kind of correction is refused where the day's value comes from a device: what is
  // typed in takes the place only of what was entered by hand.
  await expect(ai.propose('metric_entry', typed)).rejects.toThrow('von Hand');
});

it('replaces a day by a plan that runs on it only', async () => {
  const ended = { start_date: '2026-01-01', end_date: '2026-01-31' };
  const day = { date: '2031-08-08', scope: 'day', action: 'replace' };
  for (const [feature, table, columns] of [
    ['supplement', 'supplement_plans', ended],
    ['nutrition', 'nutrition_plans', { ...ended, data: { calories: 2000 } }],
    // Without targets, it would leave the day its usual plan.
    ['nutrition', 'nutrition_plans', { is_active: false, data: { meals: [{ id: 'm' }] } }],
  ] as const) {
    // Each round makes a plan of its own. The first two ended in January 2026, years before the
    // day in question, and the third has a meal but no calories to go by.
    const item_ref = await refOf(table, await given(table, columns));
    await expect(ai.propose('schedule_change', { ...day, feature, item_ref })).rejects.toThrow(
      'gibt an diesem Tag nichts vor',
    );
  }
  // What an assistant has just drafted for that day, its client can't open.
  const item_ref = await refOf('workouts', await given('workouts', { name: 'Leicht' }));
  await expect(ai.propose('schedule_change', { ...day, item_ref })).rejects.toThrow(
    'sieht diesen Plan noch nicht',
  );
});

it('changes the exception of a day that holds, with the sets that it asks for', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const day = { user_id, feature: 'workout', override_date: '2031-11-11', mode: 'note' };
  // The inner key stands for an entry and the outer one for its workout. Both are random, since
  // the payload must pass through untouched, whatever it names.
  const lighter = { [crypto.randomUUID()]: { sets: [{ reps: 5, weight_kg: 40 }] } };
  const payload = { workout_prescriptions: { [crypto.randomUUID()]: lighter } };
  await app.given('day_overrides', {
    ...day,
    client_contract_id,
    updated_at: '2026-01-01T00:00:00Z',
  });
  // The client's own names no contract.
  await app.given('day_overrides', { ...day, payload, updated_at: '2026-06-01T00:00:00Z' });
  const note = { date: '2031-11-11', scope: 'day', action: 'note', note: 'Beine' };
  const { steps } = await ai.propose('schedule_change', note);
  // Of the two exceptions, the one updated in June holds over the one from January. A note from
  // the trainer is added to it, and the sets that the client asked for must survive that.
  expect(steps).toMatchObject([{ values: { override_payload: payload } }]);
  // The trainer was shown the client's alone.
  await ai.apply('schedule_change', { date: '2031-11-11', scope: 'day', action: 'reset' });
  // A reset may leave the row behind with `deleted_at` set, so such rows have to be left out
  // before counting.
  const isOfDay = (row: UnknownRecord) => row.override_date === '2031-11-11' && !row.deleted_at;
  expect(app.server.database.find('day_overrides', isOfDay)).toMatchObject([
    { client_contract_id },
  ]);
});

it('ends the running nutrition plan only for one that begins, and shows it', async () => {
  // Takes the last step, because a step that ends the running plan may come before the one that
  // stores the new plan.
  const plan = async (name: string, period: UnknownRecord = {}) =>
    (await ai.apply('nutrition_plan', { name, data: { calories: 2000 }, ...period })).at(-1)?.id;
  const isOn = (id: unknown) => app.server.database.live('nutrition_plans', String(id))?.is_active;
  const running = await plan('Aufbau');
  const past = { start_date: '2026-01-01', end_date: '2026-01-31', is_active: true };
  // The plan asks to be active but was over at the end of January 2026. It is stored switched off,
  // and the running one isn't ended for it.
  expect([isOn(await plan('Januar', past)), isOn(running)]).toEqual([false, true]);

  const next = await plan('Diät', { start_date: '2099-01-01' });
  const target = await refOf('nutrition_plans', String(next));
  // Moves the start from 2099 to a day that has passed. The plan thus begins with this change, and
  // only now does the running one have to give way.
  const steps = await ai.apply('nutrition_plan', { start_date: '2026-02-01' }, target);
  // The ended plan comes first and is listed as a step of its own, so that whoever approves the
  // change sees what it replaces.
  expect(steps.map(({ targetId }) => targetId)).toEqual([running, next]);
  expect([isOn(running), isOn(next)]).toEqual([false, true]);
});

it.each([
  ['that a phone has made', [{ client_contract_id: null }, {}]],
  ['in the place of one that a phone has made', [{}, { client_contract_id: null }]],
] as const)('switches on a nutrition plan %s', async (_, [off, on]) => {
  // In each of the two cases one plan names the contract and the other doesn't. If the former plan
  // were looked for by contract alone, both would be switched on in the end.
  const [id, former] = [
    await given('nutrition_plans', { ...off, is_active: false, data: {} }),
    await given('nutrition_plans', { ...on, is_active: true, data: {} }),
  ];
  await ai.apply('nutrition_plan', { is_active: true }, await refOf('nutrition_plans', id));
  const isOn = (each: string) => app.server.database.live('nutrition_plans', each)?.is_active;
  expect([isOn(id), isOn(former)]).toEqual([true, false]);
});

it('asks for a dose once at a time', async () => {
  // The item has no amount, so new times leave nothing open. With a stored amount, the change
  // would have to say it again.
  const id = await given('supplement_plan_items', { name: 'Vitamin D' });
  const change = { scheduled_times: ['20:00', '08:00', '20:00'] };
  const item = await refOf('supplement_plan_items', id);
  const [step] = await ai.apply('supplement_item', change, item);
  // The times are sorted, and the repeated 20:00 is dropped. `toEqual` also shows that no other
  // column is written.
  expect(step?.values).toEqual({ scheduled_times: ['08:00', '20:00'] });
});

it('begins a progression with the steps that are said, not with kilograms for a dial', async () => {
  const plan_ref = await refOf('workout_plans', await given('workout_plans', {}));
  const rule = { plan_ref, name: 'Linear', type: 'linear', config: { repTarget: 8 } };
  const config = { repTarget: 8, setTarget: 3, weightIncrementKg: 2.5 };
  // All the steps are there, but the rule is for the plan as a whole, and an increment in
  // kilograms needs an exercise that it applies to.
  await expect(ai.propose('progression_rule', { ...rule, config })).rejects.toThrow('eine Übung');
  const incomplete = ai.propose('progression_rule', rule);
  // Only the repetitions are given. The message names both values that are absent, so the
  // assistant can ask for them at once.
  await expect(incomplete).rejects.toThrow('weightIncrementKg, setTarget');
  const range = { minReps: 14, maxReps: 12, weightIncrementKg: 1 };
  const reversed = { ...rule, type: 'double_progressive', config: range };
  // The range is turned around, from 14 to 12, so no number of repetitions could satisfy it.
  await expect(ai.propose('progression_rule', reversed)).rejects.toThrow('nicht über maxReps');
});

it('says what a supplement, a plan of them and a moved exercise are', async () => {
  const plan_id = await given('supplement_plans', { start_date: '2033-01-01' });
  const { clientId: user_id } = app.contract;
  const weekly = { name: 'Vitamin D', amount: 20000, unit: 'IU', rrule_string: 'FREQ=WEEKLY' };
  // The times are stored as JSON text here and not as a list, and the label below must still read
  // them as 08:00.
  const days = { specific_dates: ['2033-01-05'], scheduled_times: '["08:00"]' };
  const stored = { plan_id, user_id, ...weekly, ...days };
  const { id } = await app.given('supplement_plan_items', stored);
  const item = () => refOf('supplement_plan_items', id);
  const daily = { rrule_string: 'FREQ=DAILY' };
  // The 20000 IU are meant for once a week. Taken daily at the same amount, they would add up to
  // 140000, so the amount has to be said anew.
  await expect(ai.propose('supplement_item', daily, await item())).rejects.toThrow('auch amount');
  const less = await ai.propose('supplement_item', { amount: 2000, unit: 'IU' }, await item());
  // The label names the whole dose, including the rhythm, the extra date and the time that the
  // change leaves alone. A lower amount can only be judged along with how often it is taken.
  expect(less.steps[0]?.label).toBe('Vitamin D 2000 IU FREQ=WEEKLY 2033-01-05 08:00');
  const unsaid = { plan_ref: await refOf('supplement_plans', plan_id), name: 'Chrom' };
  // No rhythm was given, so the label spells out the daily one that will apply.
  expect((await ai.propose('supplement_item', unsaid)).steps[0]?.label).toBe('Chrom FREQ=DAILY');

  const plan = await refOf('supplement_plans', plan_id);
  const day = { date: '2033-02-01', scope: 'day', feature: 'supplement', action: 'replace' };
  const proposed = [
    await ai.propose('supplement_plan', { end_date: '2033-03-01' }, plan),
    await ai.propose('record_delete', {}, plan),
    await ai.propose('schedule_change', { ...day, item_ref: plan }),
  ];
  const labels = proposed.map(({ steps }) => steps[0]?.label);
  // The plan has no name of its own in this case and is called by what it contains. Otherwise the
  // label couldn't tell which plan is ended, deleted or put on a day.
  expect(labels).toEqual(['Vitamin D', 'Vitamin D', '2033-02-01 · Vitamin D']);
});

it('asks for a supplement in one plan, also where two proposals waited side by side', async () => {
  // Proposed twice in the same words. Neither proposal sees the other, as nothing is stored until
  // one is approved.
  const plan = { start_date: '2034-01-01', items: [{ name: 'Kupfer', amount: 1, unit: 'mg' }] };
  const waiting = [
    await ai.propose('supplement_plan', plan),
    await ai.propose('supplement_plan', plan),
  ];
  const outcomes = [];
  // Approved one after the other and not with `Promise.all`, so that it is settled which of them
  // comes first and which has to fail.
  for (const { approve } of waiting) outcomes.push(await approve());
  expect(outcomes).toMatchObject([
    { error: null },
    { status: 'failed', error: 'version_conflict' },
  ]);
});

it('holds what was judged by other rows when it is approved, too', async () => {
  const { clientId: user_id } = app.contract;
  const [doses, training] = [
    await given('supplement_plans', { start_date: '2035-01-01' }),
    await given('workout_plans', { start_date: '2035-01-01', published_at: '2026-01-01' }),
  ];
  const { id } = await app.given('workouts', { user_id, workout_plan_id: training, name: 'Lauf' });
  const [plan, target] = [
    await refOf('supplement_plans', doses),
    await refOf('workout_plans', training),
  ];
  const item = { name: 'Bor', rrule_string: 'FREQ=DAILY;UNTIL=20350107T235959Z' };
  const item_ref = await refOf('workouts', id);
  const diet = await ai.apply('nutrition_plan', { name: 'Aufbau', data: { calories: 2500 } });
  const food = await refOf('nutrition_plans', String(diet.at(-1)?.id));
  const adjust = { calories: -500 };
  // The list is built in full before the loop starts, so all eight proposals are made against the
  // same state, with a running plan of 2500 calories. Within a pair, the first changes a row that
  // the second doesn't write but was judged by.
  for (const [first, second] of [
    [
      await ai.propose('supplement_item', { plan_ref: plan, ...item }),
      // Its last day would not go along, and lie before its first.
      await ai.propose('supplement_plan', { start_date: '2035-02-01' }, plan),
    ],
    [
      await ai.propose('plan_lifecycle', { action: 'unpublish' }, target),
      await ai.propose('schedule_change', { date: '2035-01-08', ...ofDay('workout'), item_ref }),
    ],
    [
      await ai.propose('nutrition_plan', { data: { calories: 1500 } }, food),
      await ai.propose('schedule_change', { ...ofDay('nutrition'), date: '2031-01-09', adjust }),
    ],
    [
      await ai.propose('nutrition_plan', { name: 'Diät', data: { calories: 1500 } }),
      // Meant for a day of 2500.
      await ai.propose('schedule_change', { ...ofDay('nutrition'), date: '2031-01-08', adjust }),
    ],
  ] as const) {
    await first.approve();
    // Take the third pair: 500 less was meant to leave 2000 of 2500. With the plan lowered to
    // 1500, the same adjustment would leave 1000, which nobody was shown.
    expect(await second.approve()).toMatchObject({ status: 'failed', error: 'version_conflict' });
  }
});

it('applies one after another what was proposed side by side for one plan', async () => {
  const { clientId: user_id } = app.contract;
  const since = { start_date: '2036-01-01' };
  const doses = await refOf('supplement_plans', await given('supplement_plans', since));
  // Switched off but marked as waiting for its first day, which is in 2036.
  const diet = { ...since, is_active: false, data: withWaiting({ calories: 2000 }, true) };
  const food = await refOf('nutrition_plans', await given('nutrition_plans', diet));
  const id = await given('workout_plans', { ...since, published_at: '2026-01-01' });
  const run = await app.given('workouts', { user_id, workout_plan_id: id, name: 'Lauf' });
  const [plan_ref, item_ref] = [await refOf('workout_plans', id), await refOf('workouts', run.id)];
  const until = { ...since, end_date: '2036-06-01' };
  const [phase] = await ai.apply('phase_change', { ...since, name: 'Aufbau', end_date: null });
  const phase_ref = await ai.ref('phases', 'phases', phase?.id);
  // The day lies between the start on 1 January and the end on 1 June that is proposed for the
  // plans. Ending them therefore doesn't affect what is planned for this day.
  const [date, later] = ['2036-01-08', { start_date: '2036-02-01' }];
  const running = {
    kind: 'activity',
    activity_type: 'running',
    ...sets({ duration_seconds: 600 }),
  };
  // All made before the first approval, so each later one finds rows that have changed since. None
  // of the changes alters what another was judged by: the phase moves but still exists for the
  // habit, and the diet gets an end while its calories stay.
  const waiting = [
    await ai.propose('phase_change', { ...until, ...later, name: 'Aufbau II' }, phase_ref),
    await ai.propose('habits', { items: [{ name: 'Dehnen', phase_ref }] }),
    await ai.propose('supplement_item', { plan_ref: doses, name: 'Lithium' }),
    await ai.propose('supplement_plan', until, doses),
    await ai.propose('workout_plan', until, plan_ref),
    await ai.propose('schedule_change', { date, ...ofDay('workout'), item_ref }),
    await ai.propose('workout_session', { name: 'Runde' }, item_ref),
    await ai.propose('workout_entry', { workout_ref: item_ref, ...running }),
    await ai.propose('workout_session', { plan_ref, name: 'Kraft', entries: [] }),
    await ai.propose('nutrition_plan', until, food),
    await ai.propose('schedule_change', { date, ...ofDay('nutrition'), adjust: { calories: 400 } }),
  ];
  // Approved in the order in which they were made. An error from any of them would mean that a
  // mere change of a row counts as a conflict, whatever was changed in it.
  for (const { approve } of waiting) expect(await approve()).toMatchObject({ error: null });
});

it('puts exercises between others whose changes waited side by side, but in the order that was shown', async () => {
  const workout_id = await given('workouts', { name: 'Tag A' });
  const { clientId: user_id } = app.contract;
  const names = new Map<unknown, string>();
  const known = async (name: string) => {
    const id = await exercise(name);
    names.set(id, name);
    return id;
  };
  const rows: UnknownRecord[] = [];
  for (const [order_index, name] of ['A', 'B', 'C', 'D'].entries()) {
    const entry = { workout_id, user_id, order_index, exercise_id: await known(name) };
    const planned = { kind: 'exercise', ...entry, ...sets({ reps: 5 }) };
    rows.push(await app.given('workout_exercises', planned));
  }
  // C is the entry that is changed twice and D the one that is deleted; A and B only hold their
  // places.
  const [, , third, last] = rows;
  const workout_ref = await refOf('workouts', workout_id);
  const added = async (name: string, order_index: number) => {
    const exercise_ref = await ai.libraryRef('exercises', await known(name));
    const entry = { workout_ref, exercise_ref, order_index, ...sets({ reps: 9 }) };
    return ai.propose('workout_entry', entry);
  };
  const entry = (row: UnknownRecord = {}) => refOf('workout_exercises', String(row.id));
  // The places refer to ABCD as it was shown: X goes before B, and Y before C. Once X is in, C has
  // moved from 2 to 3.
  const waiting = [
    await ai.propose('workout_entry', sets({ reps: 8 }), await entry(third)),
    await added('X', 1),
    await added('Y', 2),
    await ai.propose('workout_entry', { notes: 'Tief' }, await entry(third)),
    await ai.propose('record_delete', {}, await entry(last)),
  ];
  const outcomes = [];
  for (const { approve } of waiting) outcomes.push((await approve()).error);
  expect(outcomes).toEqual(waiting.map(() => null));
  // An approval can return before the server has everything, so each proposal is awaited before
  // the rows are read.
  for (const { id } of waiting) await ai.settled(id);
  const stored = app.server.database
    .find('workout_exercises', (row) => row.workout_id === workout_id && !row.deleted_at)
    .map(({ exercise_id, order_index, created_at }) => ({
      name: names.get(exercise_id),
      order_index: Number(order_index),
      created_at: String(created_at),
    }));
  const order = inEntryOrder(stored).map(({ name }) => name);
  // Y stands directly before C, as shown. Counting place 2 again after X had come in would have
  // put it before B, as AXYBC.
  expect(order.join('')).toBe('AXBYC');
});

it('dates, names and publishes a plan by changes that waited side by side', async () => {
  const draft = { name: 'Kraft', start_date: '2036-01-01', published_at: null };
  const id = await given('workout_plans', draft);
  const plan = await refOf('workout_plans', id);
  // The last two leave the start alone. Yet an end on 31 January fits only the old start on 1
  // January and not the new one on 1 February, whereas a new name fits both.
  const waiting = [
    await ai.propose('workout_plan', { start_date: '2036-02-01' }, plan),
    await ai.propose('plan_lifecycle', { action: 'publish' }, plan),
    await ai.propose('workout_plan', { name: 'Kraft II' }, plan),
    await ai.propose('workout_plan', { end_date: '2036-01-31' }, plan),
  ];
  const outcomes = [];
  for (const { approve } of waiting) outcomes.push((await approve()).error);
  // The last would end it before it begins.
  expect(outcomes).toEqual([null, null, null, 'version_conflict']);
  const drafted = await refOf('workout_plans', await given('workout_plans', draft));
  // Publishing and adding a session also get along, on a second draft that none of the changes
  // above has touched.
  const publish = await ai.propose('plan_lifecycle', { action: 'publish' }, drafted);
  const added = await ai.propose('workout_session', { plan_ref: drafted, name: 'Lauf' });
  for (const { approve } of [publish, added])
    expect(await approve()).toMatchObject({ error: null });
});

it('lets a nutrition plan wait for its first day though its switch is repeated, unless it is called off', async () => {
  const waits = { is_active: false, data: withWaiting({ calories: 2000 }, true) };
  const id = await given('nutrition_plans', { ...waits, start_date: '2037-01-01' });
  const stored = () => app.server.database.live('nutrition_plans', id);
  const read = (await ai.read('nutrition_plans')).find(({ fields }) => fields.id === id);
  // Sends back the switch exactly as it was read, the way an assistant does that repeats a record
  // in full to change its name.
  const repeated = { name: 'Neu', is_active: read?.fields.is_active };
  await ai.apply('nutrition_plan', repeated, read?.record_ref);
  // Still switched off and still marked as waiting. Had the repeated switch been taken as an
  // order, the plan would have begun years before its first day.
  expect(stored()).toMatchObject({ name: 'Neu', ...waits });
  const ref = await refOf('nutrition_plans', id);
  const [step] = await ai.apply('nutrition_plan', { is_active: false }, ref);
  // The step shows the plan as switched on before, though its column holds false. While it waits
  // it counts as on, which makes switching it off a real change.
  expect(step).toMatchObject({ before: { is_active: true }, values: { is_active: false } });
  // The mark is gone from the data, so the plan won't begin by itself in 2037.
  expect(stored()?.data).toEqual({ calories: 2000 });
});

it('leaves the running nutrition plan on while one waits that was put off before it is switched on', async () => {
  const running = await given('nutrition_plans', { is_active: true });
  const next = await refOf('nutrition_plans', await given('nutrition_plans', { name: 'Neu' }));
  const later = await ai.propose('nutrition_plan', { start_date: '2037-01-01' }, next);
  // Judged while the new plan has no later start, so switching it on means replacing the running
  // one at once.
  const on = await ai.propose('nutrition_plan', { is_active: true }, next);
  await later.approve();
  // The preview named the running one as replaced.
  expect(await on.approve()).toMatchObject({ error: 'version_conflict' });
  expect(app.server.database.live('nutrition_plans', running)?.is_active).toBe(true);
});

it('begins a nutrition plan that is approved only on its first day', async () => {
  const plan = { name: 'Läuft', data: { calories: 2000 } };
  const running = (await ai.apply('nutrition_plan', plan)).at(-1)?.id;
  const start_date = todayInZone('Europe/Berlin');
  // Fakes the date alone, so that timers still run and nothing awaited gets stuck.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 23 * 3_600_000 });
  // Also covers a failure while the proposal is made, where the line that brings back the real
  // clock is never reached.
  onTestFinished(() => void vi.useRealTimers());
  const next = await ai.propose('nutrition_plan', { ...plan, name: 'Ab heute', start_date });
  // The real clock has to be back before the approval, since that is where it is decided whether
  // the first day has come.
  vi.useRealTimers();
  expect(await next.approve()).toMatchObject({ error: null });
  const isOn = (id: unknown) => app.server.database.live('nutrition_plans', String(id))?.is_active;
  await ai.settled(next.id);
  // The plan takes over when it is approved, and the running one ends with that. Judged by the day
  // of the proposal alone, it would merely have been left waiting.
  expect([isOn(running), isOn(next.steps.at(-1)?.id)]).toEqual([false, true]);
});

it('brings two plans apart that ask for the same supplement', async () => {
  const plans = ['2032-01-01', '2032-02-01'].map((start_date) =>
    given('supplement_plans', { start_date }),
  );
  const [first = '', second = ''] = await Promise.all(plans);
  for (const plan_id of [first, second]) {
    const item = { plan_id, user_id: app.contract.clientId, name: 'Jod' };
    await app.given('supplement_plan_items', item);
  }
  const target = await refOf('supplement_plans', first);
  // Both plans run without an end. Ending the first on 10 February still leaves ten shared days
  // from 1 February on, but fewer than before, so the change is let through.
  await ai.apply('supplement_plan', { end_date: '2032-02-10' }, target);
  const ended = await refOf('supplement_plans', first);
  // With an end on 31 January, the first plan stops the day before the second begins, and they no
  // longer meet.
  await ai.apply('supplement_plan', { end_date: '2032-01-31' }, ended);
  const apart = await refOf('supplement_plans', first);
  // One day longer would bring back a shared day, 1 February. This overlap would be new, unlike
  // the one that was being reduced, and is refused.
  const again = ai.propose('supplement_plan', { end_date: '2032-02-01' }, apart);
  await expect(again).rejects.toThrow('Jod');

  // So does whatever comes to one of two that run side by side.
  const third = await given('supplement_plans', { start_date: '2032-01-01' });
  // Written in lower case, to show that `jod` and `Jod` count as the same supplement.
  const dose = { name: 'jod', amount: 1, unit: 'capsules' };
  const added = ai.propose('supplement_item', {
    ...dose,
    plan_ref: await refOf('supplement_plans', third),
  });
  await expect(added).rejects.toThrow(/Jod/i);
});

it('adds no second dose of what a plan asks for already, but both doses of a new supplement', async () => {
  const plan_id = await given('supplement_plans', { start_date: '2034-01-01' });
  const creatine = { plan_id, user_id: app.contract.clientId, name: 'Kreatin', amount: 5 };
  await app.given('supplement_plan_items', { ...creatine, unit: 'g' });
  const plan_ref = await refOf('supplement_plans', plan_id);
  const less = { name: 'Kreatin', amount: 3, unit: 'g', rrule_string: 'FREQ=DAILY' };
  const added = ai.propose('supplement_item', { ...less, plan_ref });
  // The message points to `item_ref`: to take 3 g instead of 5, the existing item has to be
  // changed, as a second one would make it 8 g.
  await expect(added).rejects.toThrow('item_ref');
  const zinc = (day: string) => ({ name: 'Zink', rrule_string: `FREQ=WEEKLY;BYDAY=${day}` });
  // Applied, so Monday and Wednesday are taken from here on. Sunday shares no day with them and
  // passes, while another Wednesday is refused.
  await ai.apply('supplement_item', { ...zinc('MO,WE'), plan_ref });
  await ai.propose('supplement_item', { ...zinc('SU'), plan_ref });
  await expect(ai.propose('supplement_item', { ...zinc('WE'), plan_ref })).rejects.toThrow('Zink');
  const doses = [1, 2].map((amount) => ({ ...less, name: 'Ingwer', amount }));
  // Two amounts of one supplement in a single change are meant as two doses, as the plan has none
  // of it yet. There is nothing to expect here; the case fails if the proposal throws.
  await ai.propose('supplement_plan', { items: doses }, plan_ref);
});

it.each([
  ['workout_plan', 'workout_plans', { end_date: '2040-01-01' }, {}],
  ['nutrition_plan', 'nutrition_plans', { is_active: true, end_date: '2040-01-01' }, {}],
  ['supplement_plan', 'supplement_plans', { status: 'active', end_date: '2040-01-01' }, {}],
  [
    'supplement_plan',
    'supplement_plans',
    { status: 'completed', end_date: '2026-02-01' },
    { status: 'active' },
  ],
] as const)('%s of %s, %j, runs on without its last day', async (...row) => {
  const [action, table, columns, expected] = row;
  const id = await given(table, { start_date: '2026-01-01', ...columns });
  await ai.apply(action, { end_date: null }, await refOf(table, id));
  // In the last row, removing the end also has to bring the plan back from `completed` to
  // `active`, though the change doesn't mention the status.
  expect(app.server.database.live(table, id)).toMatchObject({ end_date: null, ...expected });
});

it('begins a habit or a plan on the day on which it is applied', async () => {
  const [step] = await ai.apply('habits', { items: [{ name: 'Wasser', weekdays: [3, 1, 3] }] });
  // Weekdays are sorted, freed of the repeated 3 and written as a Postgres array, so `[3, 1, 3]`
  // becomes `{1,3}`.
  expect(step?.values).toMatchObject({ schedule_kind: 'weekdays', weekdays: '{1,3}' });
  // The step carries no start, because a proposal may be approved days later. The date is filled
  // in when it is applied, and the same goes for `assigned_at` of the plan below.
  expect(step?.values).not.toHaveProperty('start_date');
  const today = todayInZone('Europe/Berlin');
  expect(app.server.database.live('habits', step?.id)?.start_date).toContain(today);
  const [plan] = await ai.apply('supplement_plan', { items: [{ name: 'Selen' }] });
  expect(plan?.values).not.toHaveProperty('assigned_at');
  expect(app.server.database.live('supplement_plans', plan?.id)?.assigned_at).toBeTruthy();
});

it('hides no plan that its client made, and lets an ended plan run without its end', async () => {
  const created_by = app.contract.clientId;
  const own = await refOf('workout_plans', await given('workout_plans', { created_by }));
  await expect(ai.propose('plan_lifecycle', { action: 'unpublish' }, own)).rejects.toThrow(
    'sieht ihn immer',
  );
  // Without a start, it is in force since then.
  const published_at = '2026-01-05T09:00:00.000Z';
  const shown = await refOf('workout_plans', await given('workout_plans', { published_at }));
  const { steps } = await ai.propose('plan_lifecycle', { action: 'publish' }, shown);
  // Publishing again keeps the moment of the first publication. A new one would shift the
  // beginning of a plan that has no start of its own.
  expect(steps).toMatchObject([{ values: { published_at } }]);
  // Also where another program has ended it.
  for (const archived_at of ['2026-02-01T00:00:00Z', null]) {
    const ended = { published_at, archived_at, is_active: false, end_date: '2026-02-01' };
    const over = await given('workout_plans', ended);
    // Only the end is sent. For the plan to run again, `archived_at` and `is_active` have to
    // change with it, whether or not the former was set.
    await ai.apply('workout_plan', { end_date: null }, await refOf('workout_plans', over));
    const running = { archived_at: null, is_active: true, end_date: null };
    expect(app.server.database.live('workout_plans', over)).toMatchObject(running);
  }
  const ended = await given('nutrition_plans', { is_active: false, end_date: '2026-01-31' });
  // The reverse for nutrition: only the switch is sent, and the end in January 2026 has to go, as
  // a plan that is past its last day wouldn't run.
  await ai.apply('nutrition_plan', { is_active: true }, await refOf('nutrition_plans', ended));
  expect(app.server.database.live('nutrition_plans', ended)).toMatchObject({
    is_active: true,
    end_date: null,
  });
});
