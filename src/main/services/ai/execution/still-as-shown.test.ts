/*
 * Checks that an approval goes through only if the data behind a proposal hasn't changed in a way
 * that matters to it. Each case names a change, the edits by others that may happen between
 * proposal and approval, and those that must stop it. For each edit, plannedRows plants a new set
 * of rows, the change is proposed, the edit is written to the server's database, and the
 * approval's error is compared with null. A separate test moves the clock instead of a row.
 */
import type { AiAction } from '@shared/ai/action-payloads';
import { domainOf } from '@shared/ai/domain-sources';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { expect, it, onTestFinished, vi } from 'vitest';
import { eachAssistant } from '../testing/each-assistant';

const ai = eachAssistant();
const { app } = ai;

/**
 * Calls differ in the weight alone: 100 is planted, 110 is proposed, and 90 is what somebody else
 * writes meanwhile.
 */
const sets = (weight_kg: number) => ({ prescription: { sets: [{ reps: 5, weight_kg }] } });
/**
 * Used both for a new entry and over an existing one, where it replaces the kind of the entry and
 * not just its load.
 */
const rowing = {
  ...{ kind: 'activity', activity_type: 'rowing' },
  prescription: { sets: [{ duration_seconds: 600 }] },
};
/**
 * The plan is planted with 2000 calories and the proposal asks for 2500, so an edit to 1500
 * changes the very figure that the trainer saw.
 */
const data = (calories: number) => ({ data: { type: 'single-day', calories } });
/**
 * Takes the day without dashes: until('20410110') ends a daily rule with 10 January 2041, that day
 * included.
 */
const until = (day: string) => `FREQ=DAILY;UNTIL=${day}T235959Z`;
const kilos = { category: 'progress', unit: 'kg', start_value: 90, target_value: 80 };
/**
 * Both the planted row and the proposal are built from this, so in the goal case they differ in
 * the deadline alone.
 */
const goal = { ...kilos, title: 'Abnehmen', entry_date: '2030-01-01' };
/**
 * Two months after the planned start. This harms a session that ends on 31 January, which would be
 * over before its plan begins, but not a load, which is the same on whatever day it is lifted.
 */
const later = { start_date: '2041-03-01' };

/** What a trainer has planned for the client, from 2041 on, each plan with its parts. */
async function plannedRows() {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const own = { user_id, client_contract_id, start_date: '2041-01-01' };
  const published_at = '2026-01-01T00:00:00Z';
  // Only the squat is planned. The press is there so that an edit can put another exercise into
  // the same entry.
  const [squat, press] = [await app.given('exercises', {}), await app.given('exercises', {})];
  const training = await app.given('workout_plans', { ...own, name: 'Kraft', published_at });
  // Parents are planted before their parts, because each part needs the id of the row above it.
  const ofTraining = { user_id, workout_plan_id: training.id };
  const day = await app.given('workouts', { ...ofTraining, name: 'A', rrule: 'FREQ=DAILY' });
  // Starts at position 0, so the edits to 1 or 2 move the entry without touching what is to be
  // done.
  const entry = {
    ...{ user_id, workout_id: day.id, exercise_id: squat.id, order_index: 0 },
    display_name: 'Kniebeuge',
  };
  const doses = await app.given('supplement_plans', { ...own, status: 'active' });
  // The plan's id in the name tells this item from those of other plantings, as the rows are
  // planted again for each edit.
  const zinc = { name: `Zink ${doses.id}`, amount: 1, unit: 'mg', rrule_string: 'FREQ=DAILY' };
  // Apart from press, each key is the name of the row's table. Table is derived from these keys,
  // and the test uses them to find the row to edit, so a new key has to be a table's name as well.
  return {
    press,
    workout_plans: training,
    workouts: day,
    workout_exercises: await app.given('workout_exercises', { ...entry, ...sets(100) }),
    supplement_plans: doses,
    supplement_plan_items: await app.given('supplement_plan_items', {
      ...{ user_id, plan_id: doses.id },
      ...zinc,
    }),
    nutrition_plans: await app.given('nutrition_plans', { ...own, ...data(2000), name: 'Diät' }),
    client_goals: await app.given('client_goals', { ...goal, user_id, deadline: '2031-01-01' }),
    tasks: await app.given('tasks', { client_id: user_id, title: 'Anruf', status: 'todo' }),
    client_notes: await app.given('client_notes', { user_id, content: 'Alt' }),
    phases: await app.given('phases', { user_id, name: 'Aufbau', start_date: '2041-01-01' }),
  };
}
type Table = Exclude<keyof Awaited<ReturnType<typeof plannedRows>>, 'press'>;
/**
 * An object holds the columns to overwrite. The two words stand for edits that fixed columns can't
 * express: removing the row, and pointing it to the press, whose id is known only once it is
 * planted.
 */
type Edit = readonly [Table, UnknownRecord | 'deleted' | 'another exercise'];

/** A payload names a row by its table: the one that changes, or the one that the change is for. */
type Change = readonly [AiAction, UnknownRecord, { target?: Table; [ref: `${string}_ref`]: Table }];

/**
 * The day lies inside the plans as planted. A supplement plan cut to end on 2041-07-01 still
 * covers it, one cut to end on 2041-05-01 doesn't.
 */
const replaced = (feature: string) => ({ feature, date: '2041-06-01', scope: 'day' });

/** What is approved although others have edited this meanwhile, and what isn't. */
it.each<[string, Change, readonly Edit[], readonly Edit[]]>([
  [
    "a plan's first day",
    ['workout_plan', { start_date: '2041-02-01' }, { target: 'workout_plans' }],
    [
      ['workout_plans', { name: 'Neu' }],
      ['workouts', { rrule: 'FREQ=WEEKLY;BYDAY=MO' }],
    ],
    [
      ['workout_plans', later],
      ['workout_plans', { end_date: '2041-01-15' }],
      // It would not go along.
      ['workouts', { rrule: until('20410110') }],
      ['workout_plans', 'deleted'],
    ],
  ],
  [
    "a plan's last day",
    ['workout_plan', { end_date: '2041-12-31' }, { target: 'workout_plans' }],
    [['workout_plans', { name: 'Neu' }]],
    // Its client would get it back.
    [['workout_plans', { archived_at: '2026-12-01T00:00:00Z' }]],
  ],
  [
    'unpublishing',
    ['plan_lifecycle', { action: 'unpublish' }, { target: 'workout_plans' }],
    [
      ['workout_plans', { ...later, name: 'Neu' }],
      // Somebody else did the same.
      ['workout_plans', { published_at: null }],
    ],
    [['workout_plans', { published_at: '2026-02-01T00:00:00Z' }]],
  ],
  [
    "a session's days",
    ['workout_session', { rrule: until('20410131') }, { target: 'workouts' }],
    [['workouts', { name: 'Neu' }]],
    [
      ['workouts', { rrule: 'FREQ=WEEKLY;BYDAY=MO' }],
      // It would never take place.
      ['workout_plans', later],
    ],
  ],
  [
    'a new session',
    ['workout_session', { name: 'B', entries: [] }, { plan_ref: 'workout_plans' }],
    [['workout_plans', { ...later, published_at: null }]],
    [['workout_plans', 'deleted']],
  ],
  [
    'a load',
    ['workout_entry', sets(110), { target: 'workout_exercises' }],
    [
      // As an exercise that is put before it does.
      ['workout_exercises', { order_index: 1, notes: 'Tief' }],
      // As another approved change of it does.
      ['workout_exercises', { display_name: null }],
      ['workouts', { name: 'Neu', rrule: 'FREQ=WEEKLY' }],
      ['workout_plans', later],
    ],
    [
      ['workout_exercises', sets(90)],
      ['workout_exercises', 'another exercise'],
      ['workout_exercises', 'deleted'],
    ],
  ],
  [
    'an exercise before another',
    ['workout_entry', { ...rowing, order_index: 0 }, { workout_ref: 'workouts' }],
    [
      ['workout_exercises', sets(90)],
      // It still comes before that one.
      ['workout_exercises', { order_index: 2 }],
    ],
    [['workouts', 'deleted']],
  ],
  [
    "an exercise in another's place",
    ['workout_entry', rowing, { target: 'workout_exercises' }],
    [
      ['workouts', { name: 'Neu' }],
      ['workout_exercises', { order_index: 2 }],
    ],
    [['workout_exercises', { notes: 'Nach der OP nur so' }]],
  ],
  [
    'a dose',
    ['supplement_item', { amount: 2, unit: 'mg' }, { target: 'supplement_plan_items' }],
    [['supplement_plans', { ...later, notes: 'Neu' }]],
    [
      ['supplement_plan_items', { rrule_string: 'FREQ=WEEKLY' }],
      ['supplement_plan_items', { comment: 'Dreimal täglich' }],
    ],
  ],
  [
    'a new supplement until a day',
    [
      'supplement_item',
      { name: 'Eisen', rrule_string: until('20410131') },
      { plan_ref: 'supplement_plans' },
    ],
    [['supplement_plans', { start_date: '2041-01-08' }]],
    [
      ['supplement_plans', later],
      ['supplement_plans', { status: 'completed' }],
    ],
  ],
  [
    'targets',
    ['nutrition_plan', { data: { calories: 2500 } }, { target: 'nutrition_plans' }],
    [['nutrition_plans', { ...later, name: 'Neu' }]],
    [['nutrition_plans', data(1500)]],
  ],
  [
    'a single day of training',
    ['schedule_change', { ...replaced('workout'), action: 'replace' }, { item_ref: 'workouts' }],
    [['workouts', { name: 'Neu', rrule: 'FREQ=WEEKLY' }]],
    [['workout_plans', { published_at: null }]],
  ],
  [
    'a single day of supplements',
    [
      'schedule_change',
      { ...replaced('supplement'), action: 'replace' },
      { item_ref: 'supplement_plans' },
    ],
    [['supplement_plans', { end_date: '2041-07-01' }]],
    // Its client would be asked for nothing.
    [['supplement_plans', { end_date: '2041-05-01' }]],
  ],
  [
    'a goal',
    ['goals', { ...goal, deadline: '2032-01-01' }, { target: 'client_goals' }],
    [['client_goals', { current_value: 87 }]],
    [
      ['client_goals', { target_value: 75 }],
      // The assistant only repeated it, but meant its figures in it.
      ['client_goals', { unit: 'lb' }],
    ],
  ],
  [
    'a task',
    ['task', { title: 'Rückruf' }, { target: 'tasks' }],
    [['tasks', { status: 'done' }]],
    [['tasks', { title: 'Besuch' }]],
  ],
  [
    'a pinned note',
    ['note', { is_pinned: true }, { target: 'client_notes' }],
    [],
    [['client_notes', { content: 'Neu' }]],
  ],
  [
    'a phase',
    [
      'phase_change',
      { name: 'Aufbau', start_date: '2041-01-01', end_date: '2041-06-01' },
      { target: 'phases' },
    ],
    [['phases', { notes: 'Neu' }]],
    [['phases', { end_date: '2041-07-01' }]],
  ],
  [
    'a new habit',
    ['habits', { items: [{ name: 'Gehen' }] }, { phase_ref: 'phases' }],
    [['phases', { ...later, name: 'Neu' }]],
    [['phases', { start_date: '2026-01-01', end_date: '2026-01-31' }]],
  ],
  [
    'a deletion',
    ['record_delete', {}, { target: 'workout_exercises' }],
    [
      ['workouts', { name: 'Neu' }],
      ['workout_exercises', { order_index: 2 }],
    ],
    [
      ['workout_exercises', sets(90)],
      ['workout_exercises', { notes: 'Nach der OP nur so' }],
    ],
  ],
  [
    "a task's deletion",
    ['record_delete', {}, { target: 'tasks' }],
    [['tasks', { status: 'done', completed_at: '2026-01-01T00:00:00Z' }]],
    [['tasks', { description: 'Mit Befund' }]],
  ],
  [
    "a plan's deletion",
    ['record_delete', {}, { target: 'workout_plans' }],
    [['workout_exercises', { order_index: 2 }]],
    [
      ['workout_plans', { published_at: null }],
      ['workouts', { name: 'Neu' }],
      ['workout_exercises', { notes: 'Nach der OP nur so' }],
    ],
  ],
])('%s is approved only as it was shown', async (_, change, harmless, harmful) => {
  // What remains in refs are the rows that the change is for, such as the plan of a new session. A
  // change has a target or such a reference.
  const [action, payload, { target, ...refs }] = change;
  // Gives the error of the approval, or null if it went through. The edit has to fall between
  // propose and approve: any earlier, and the proposal would already show it.
  const outcomeAfter = async ([table, edit]: Edit) => {
    // Planted anew for each edit, so that no edit meets the traces of the one before.
    const rows = await plannedRows();
    const refOf = (name: Table) => ai.ref(domainOf(name), name, rows[name].id);
    // Takes the first reference only. For { plan_ref: 'workout_plans' } the name is plan_ref and
    // named is workout_plans; without any, named and link stay undefined, and spreading link adds
    // nothing.
    const [[name = '', named] = []] = Object.entries(refs);
    const link = named && { [name]: await refOf(named) };
    const items = jsonList(payload.items).map((item) => ({ ...asRecord(item), ...link }));
    // A payload with items carries the reference in each item, as the new habit does with its
    // phase_ref. Any other payload carries it at the top, beside its own fields.
    const whole = items[0] ? { items } : { ...payload, ...link };
    const { approve } = await ai.propose(action, whole, target && (await refOf(target)));
    const { id } = rows[table];
    // The edits go straight into the server's database and not through the assistant, as if they
    // came from somebody else.
    const { database } = app.server;
    if (edit === 'deleted') database.delete(table, id);
    else if (edit === 'another exercise') database.write(table, { id, exercise_id: rows.press.id });
    else database.write(table, { id, ...edit });
    return (await approve()).error;
  };
  // Each outcome is compared together with its edit, so that a failing case shows which edit
  // caused it. Whatever error a harmful edit leads to will do, as long as it isn't null.
  for (const edit of harmful) expect([edit, await outcomeAfter(edit)]).not.toEqual([edit, null]);
  for (const edit of harmless) expect([edit, await outcomeAfter(edit)]).toEqual([edit, null]);
});

it('prolongs a phase whose last day has passed meanwhile', async () => {
  const { clientId: user_id } = app.contract;
  // Yesterday in Berlin, so by the real clock the phase is already over.
  const end_date = addDays(todayInZone('Europe/Berlin'), -1);
  const phase = { name: 'Aufbau', start_date: '2026-01-01', end_date };
  const { id } = await app.given('phases', { ...phase, user_id });
  // Proposes in the past: if it is really noon, the faked clock shows 12:06 of the day before,
  // which is still the phase's last day. Only Date is faked, so that timers keep running and
  // awaited work can finish.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 23.9 * 3_600_000 });
  // Brings the real clock back even if the proposal throws before the call further down.
  onTestFinished(() => void vi.useRealTimers());
  const target = await ai.ref('phases', 'phases', id);
  const longer = await ai.propose('phase_change', { end_date: null }, target);
  // The approval has to see the real date, on which the phase has ended since it was proposed.
  vi.useRealTimers();
  expect(await longer.approve()).toMatchObject({ error: null });
});
