/*
 * Plays random histories against the assistant and checks what approvals leave in the server's
 * tables. A run plants a client's plans, turns two of WISHES into proposals, lets up to four of
 * EDITS change rows behind them, then approves the proposals in either order. Snapshots by
 * `stored` carry the proof: one from before the edits stands for what the trainer saw, and a pair
 * around an approval shows what it wrote. A success is measured against the steps of its card, a
 * refusal against an empty list of steps.
 */
import type { AiAction } from '@shared/ai/action-payloads';
import { domainOf } from '@shared/ai/domain-sources';
import type { AiChangeStep } from '@shared/ai/records';
import type { UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { resolveNutritionDay } from '@shared/nutrition/nutrition-day';
import { withWaiting } from '@shared/nutrition/waiting-plan';
import type { TableName } from '@shared/sdk/schema/tables';
import { inEntryOrder } from '@shared/training/workout-order';
import fc from 'fast-check';
import { expect, it, vi } from 'vitest';
import { matchesServerField } from '../server-fields';
import { PLACES } from '../steps/step-builder';
import { eachAssistant } from '../testing/each-assistant';

const ai = eachAssistant();
const { app } = ai;

/**
 * A table that a wish or an edit targets has to be listed here: `stored` reads no other, so a
 * change elsewhere would go unnoticed.
 */
const TABLES = [
  ...(['workout_plans', 'workouts', 'workout_exercises', 'nutrition_plans'] as const),
  ...(['supplement_plans', 'supplement_plan_items', 'day_overrides'] as const),
  ...(['client_goals', 'tasks', 'client_notes', 'phases', 'habits'] as const),
];
type Table = (typeof TABLES)[number];

/**
 * Taken once from the real clock when the module loads. Setting the clock back for a proposal
 * therefore doesn't shift `day`, which keeps counting from the day of the approval.
 */
const NOW = Date.now();
const day = (days: number) => addDays(todayInZone('Europe/Berlin', NOW), days);
/**
 * Strips the dashes for the rule's format: if today is 2026-03-10, `until(5)` ends in
 * `UNTIL=20260315T235959Z`. The date within the rule is what lets `isLate` recognise a schedule
 * that may move along.
 */
const until = (days: number) => `FREQ=DAILY;UNTIL=${day(days).replaceAll('-', '')}T235959Z`;
/**
 * The second set is left empty on purpose of the shape: a wish names a weight for the first set
 * alone, while the planted exercises have two full sets.
 */
const sets = (weight_kg: number) => ({ prescription: { sets: [{ reps: 5, weight_kg }, {}] } });
const calories = (amount: number) => ({ data: { type: 'single-day', calories: amount } });

/** What a trainer has planned: all of it has begun, but for what is called next. */
async function planned(exercises: readonly string[]) {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  // Spread before the columns of a row, so these win: `next` starts tomorrow, while a row that
  // names no first day started nine days ago.
  const own = { user_id, client_contract_id, start_date: day(-9) };
  const given = async (table: TableName, columns: UnknownRecord) =>
    (await app.given(table, { ...own, ...columns })).id;
  const plan = await given('workout_plans', {
    name: 'Kraft',
    published_at: '2026-01-01T08:00:00Z',
  });
  const workout = (name: string, rrule: string | null) =>
    given('workouts', { workout_plan_id: plan, name, rrule });
  // One workout recurs daily, the other has no rule. The latter is what wishes and edits put on a
  // single day by an exception.
  const [main, rehab] = [await workout('Tag A', 'FREQ=DAILY'), await workout('Reha', null)];
  const entry = (n: number) =>
    given('workout_exercises', {
      ...{ workout_id: main, kind: 'exercise', exercise_id: exercises[n], order_index: n },
      ...{
        prescription: {
          sets: [
            { reps: 5, weight_kg: 60 },
            { reps: 5, weight_kg: 60 },
          ],
        },
      },
    });
  const doses = await given('supplement_plans', { status: 'active' });
  // Ends in five days, so the wish for `until(8)` prolongs it, and a plan put off by two days
  // still overlaps it.
  const item = { plan_id: doses, name: 'Zink', amount: 10, unit: 'mg', rrule_string: until(5) };
  return {
    plan,
    main,
    rehab,
    entries: [await entry(0), await entry(1)],
    doses,
    item: await given('supplement_plan_items', item),
    diet: await given('nutrition_plans', { name: 'Diät', is_active: true, ...calories(2500) }),
    next: await given('nutrition_plans', {
      ...{ name: 'Danach', is_active: false, start_date: day(1) },
      data: withWaiting(calories(2200).data, true),
    }),
    note: await given('client_notes', { content: 'Alt' }),
    task: await given('tasks', { client_id: user_id, title: 'Anruf', status: 'todo' }),
    phase: await given('phases', { name: 'Aufbau', end_date: null }),
  };
}
type Planned = Awaited<ReturnType<typeof planned>>;

/**
 * Action, payload and, where an existing row is meant, its table and id. Without a target the wish
 * creates something or concerns a day.
 */
type Asked = readonly [AiAction, UnknownRecord, target?: readonly [Table, string]];
/**
 * Ids in a payload must pass through this, since the assistant knows rows by reference. The target
 * is turned into one later, by the test itself.
 */
type Refs = (table: Table, id: string) => Promise<string>;

const ofDay = { scope: 'day', action: 'replace' };

/** What an assistant is asked for; `today` is the day on which it is. */
const WISHES: readonly ((rows: Planned, today: string, refOf: Refs) => Promise<Asked> | Asked)[] = [
  ({ plan }) => ['workout_plan', { end_date: day(20) }, ['workout_plans', plan]],
  ({ plan }) => ['workout_plan', { start_date: day(3) }, ['workout_plans', plan]],
  ({ plan }) => ['plan_lifecycle', { action: 'unpublish' }, ['workout_plans', plan]],
  (_, start_date) => [
    'workout_plan',
    { name: 'Neu', start_date, sessions: [{ name: 'B', rrule: until(9), entries: [] }] },
  ],
  ({ main }) => ['workout_session', { rrule: 'FREQ=WEEKLY;BYDAY=MO' }, ['workouts', main]],
  ({ rehab }) => ['record_delete', {}, ['workouts', rehab]],
  ({ main }) => ['record_delete', {}, ['workouts', main]],
  ({ plan }) => ['record_delete', {}, ['workout_plans', plan]],
  ({ entries: [id = ''] }) => ['workout_entry', sets(70), ['workout_exercises', id]],
  ({ entries: [id = ''] }) => ['workout_entry', { notes: 'Tief' }, ['workout_exercises', id]],
  async ({ main, entries }, _, refOf) => {
    // Lists the exercises last to first with new weights. The payload has no `order_index` of its
    // own, so `expectOrder` exempts nobody and the stored order has to survive this reversed list.
    const heavier = [];
    for (const id of entries.toReversed())
      heavier.push({ entry_ref: await refOf('workout_exercises', id), ...sets(65) });
    return ['workout_session', { name: 'Tag A', entries: heavier }, ['workouts', main]];
  },
  ({ entries: [, id = ''] }) => ['workout_entry', { order_index: 0 }, ['workout_exercises', id]],
  ({ entries: [, id = ''] }) => ['record_delete', {}, ['workout_exercises', id]],
  async ({ main }, _, refOf) => [
    'workout_entry',
    {
      ...{ workout_ref: await refOf('workouts', main), order_index: 1 },
      ...{ kind: 'activity', activity_type: 'rowing' },
      prescription: { sets: [{ duration_seconds: 600 }] },
    },
  ],
  ({ item }) => ['supplement_item', { amount: 15 }, ['supplement_plan_items', item]],
  ({ item }) => ['supplement_item', { rrule_string: until(8) }, ['supplement_plan_items', item]],
  ({ item }) => ['record_delete', {}, ['supplement_plan_items', item]],
  async ({ doses }, _, refOf) => [
    'supplement_item',
    { plan_ref: await refOf('supplement_plans', doses), name: 'Eisen', rrule_string: until(4) },
  ],
  ({ doses }) => ['supplement_plan', { status: 'completed' }, ['supplement_plans', doses]],
  ({ doses }) => ['supplement_plan', { start_date: day(2) }, ['supplement_plans', doses]],
  async ({ doses }, start_date, refOf) => [
    'plan_copy',
    { source_ref: await refOf('supplement_plans', doses), start_date: addDays(start_date, 30) },
  ],
  ({ diet }) => ['nutrition_plan', { data: { calories: 2300 } }, ['nutrition_plans', diet]],
  ({ diet }) => ['nutrition_plan', { start_date: day(4) }, ['nutrition_plans', diet]],
  ({ next }) => ['nutrition_plan', { data: { protein: 150 } }, ['nutrition_plans', next]],
  ({ next }) => ['nutrition_plan', { is_active: false }, ['nutrition_plans', next]],
  (_, start_date) => ['nutrition_plan', { name: 'Neu', start_date, data: { calories: 1500 } }],
  (_, today) => [
    'nutrition_plan',
    { name: 'Neu', start_date: addDays(today, 1), data: { calories: 1500 } },
  ],
  () => ['nutrition_plan', { name: 'Neu', start_date: day(5), data: { calories: 1500 } }],
  () => [
    'schedule_change',
    { ...ofDay, feature: 'nutrition', date: day(6), adjust: { calories: -500 } },
  ],
  async ({ rehab }, _, refOf) => [
    'schedule_change',
    { ...ofDay, date: day(6), item_ref: await refOf('workouts', rehab) },
  ],
  async ({ doses }, _, refOf) => [
    'schedule_change',
    {
      ...ofDay,
      feature: 'supplement',
      date: day(6),
      item_ref: await refOf('supplement_plans', doses),
    },
  ],
  () => ['schedule_change', { scope: 'day', action: 'skip', date: day(6) }],
  ({ note }) => ['note', { is_pinned: true }, ['client_notes', note]],
  ({ task }) => ['task', { title: 'Rückruf' }, ['tasks', task]],
  ({ phase }) => ['phase_change', { end_date: day(9) }, ['phases', phase]],
  async ({ phase }, start_date, refOf) => [
    'habits',
    { items: [{ name: 'Gehen', start_date, phase_ref: await refOf('phases', phase) }] },
  ],
];

/**
 * Falls on `day(6)`, the very day that the `schedule_change` wishes ask for, so edit and proposal
 * meet in one place. The fresh id makes it a new row.
 */
const exception = (feature: string, payload: UnknownRecord) =>
  [
    'day_overrides',
    crypto.randomUUID(),
    { feature, payload, mode: 'replace', override_date: day(6) },
  ] as const;

/** What a colleague or the client may do until the approval. */
const EDITS: readonly ((rows: Planned) => readonly [Table, string, UnknownRecord])[] = [
  ({ plan }) => ['workout_plans', plan, { name: 'Kraft II' }],
  ({ plan }) => ['workout_plans', plan, { end_date: day(-1) }],
  ({ plan }) => ['workout_plans', plan, { archived_at: '2026-12-30T08:00:00Z' }],
  ({ main }) => ['workouts', main, { name: 'Oberkörper', rrule: 'FREQ=WEEKLY;BYDAY=FR' }],
  ({ rehab }) => ['workouts', rehab, { notes: 'Nur ohne Schmerz' }],
  ({ entries: [id = ''] }) => ['workout_exercises', id, { notes: 'Nach der OP nur so' }],
  ({ entries: [id = ''] }) => ['workout_exercises', id, sets(40)],
  ({ entries: [id = ''] }) => ['workout_exercises', id, { order_index: 3 }],
  ({ doses }) => ['supplement_plans', doses, { end_date: day(5) }],
  ({ item }) => ['supplement_plan_items', item, { amount: 20, comment: 'Abends' }],
  ({ diet }) => ['nutrition_plans', diet, calories(1800)],
  ({ diet }) => ['nutrition_plans', diet, { end_date: day(2) }],
  ({ next }) => ['nutrition_plans', next, { start_date: day(6) }],
  ({ note }) => ['client_notes', note, { content: 'Neu' }],
  ({ task }) => ['tasks', task, { status: 'done' }],
  ({ phase }) => ['phases', phase, { end_date: day(-1) }],
  ({ main }) => [
    'workout_exercises',
    crypto.randomUUID(),
    { workout_id: main, kind: 'activity', activity_type: 'rowing', order_index: 2 },
  ],
  () => [
    'nutrition_plans',
    crypto.randomUUID(),
    { name: 'Von Hand', is_active: true, start_date: day(-1), ...calories(1900) },
  ],
  ({ rehab, plan }) => exception('workout', { workout_id: rehab, workout_plan_id: plan }),
  ({ doses }) => exception('supplement', { supplement_plan_id: doses }),
  () => exception('nutrition', { adjust: { calories: -300 } }),
];

type Rows = ReadonlyMap<string, UnknownRecord & { readonly table: Table }>;

/**
 * Live rows by id, with their table added. Withdrawn rows are left out, so for the checks below a
 * row is gone once it has `deleted_at`. Ids serve as keys across tables and must not repeat
 * between them.
 */
const stored = (): Rows =>
  new Map(
    TABLES.flatMap((table) =>
      app.server.database
        .find(table, (row) => !row.deleted_at)
        .map((row) => [String(row.id), { ...row, table }] as const),
    ),
  );

/**
 * Works out the calories of a day from a snapshot instead of asking the app, so the same rule can
 * be applied to the state before and after an approval. It gives undefined where the day has no
 * targets.
 */
const targetsOn = (rows: Rows, date: string) => {
  const all = [...rows.values()];
  const plans = all.flatMap((row) =>
    row.table === 'nutrition_plans' && row.user_id === app.contract.clientId
      ? { ...row, id: String(row.id), data: row.data }
      : [],
  );
  // The snapshot isn't narrowed to one date here; `resolveNutritionDay` is given the date along
  // with the exceptions.
  const exceptions = all
    .filter(({ feature }) => feature === 'nutrition')
    .map(({ override_date, payload }) => ({
      ...{ override_date: String(override_date), mode: 'replace', payload },
    }));
  return resolveNutritionDay(plans, date, exceptions).targets?.calories;
};

/** What stamps itself, and what a card needn't say: a plan that is replaced or put off goes off. */
const SILENT = new Set([
  ...[...PLACES, 'updated_at', 'sync_version', 'created_at', 'assigned_at', 'published_at'],
  ...['archived_at', 'user_id', 'company_id', 'created_by', 'table', 'id'],
]);

/** The steps as they hold if what was to begin has waited until today. */
const isLate = (name: string, said: unknown, now: unknown) =>
  (name === 'start_date' && String(said) < day(0) && String(now).startsWith(day(0))) ||
  (/^(rrule|rrule_string|end_date)$/.test(name) && said !== now && /20\d\d/.test(String(said)));

/**
 * Goes through the rows as they are afterwards and demands a reason for every column that differs
 * and isn't in SILENT. With an empty list of steps, as after a refusal, no step can supply that
 * reason.
 */
function expectOnly(steps: readonly AiChangeStep[], before: Rows, after: Rows): void {
  for (const [id, row] of after) {
    // Undefined for a new row. Its former values then count as null, so whatever it was filled
    // with has to be accounted for as well.
    const old = before.get(id);
    // A step that creates a row has no `targetId`, and the row bears the id of the step.
    const step = steps.find((each) => (each.targetId ?? each.id) === id);
    for (const name of Object.keys(row)) {
      // Whether a nutrition plan waits for its first day is no part of it.
      const [was = null, now = null] = [old, row].map((each) =>
        each?.table === 'nutrition_plans' && name === 'data'
          ? withWaiting(each.data, false)
          : each?.[name],
      );
      if (SILENT.has(name) || matchesServerField(row.table, name, was, now)) continue;
      // Kept apart from `said`, since a step may set a column to null. `isLate` excuses a
      // difference only in a column that the step does name.
      const isSaid = step && name in step.values;
      const said = step?.values[name];
      // Compared by the server's rules for the field, as the stored form may differ from the one
      // in the step.
      const isStored = matchesServerField(row.table, name, said ?? null, now);
      // Switching one nutrition plan on or putting it off also touches its neighbours: their
      // `is_active` and `end_date` may change without being named on the card.
      const isWaiting = row.table === 'nutrition_plans' && /^(is_active|end_date)$/.test(name);
      const isClosed = row.table === 'supplement_plans' && name === 'end_date';
      // Passes exceptions for a day as a whole, and those columns of a new row that the step left
      // to defaults. A column of a new row that the step did name must still match.
      const isException = row.table === 'day_overrides' || (!old && !isSaid);
      if (isStored || isException || isWaiting || isClosed || (isSaid && isLate(name, said, now)))
        continue;
      throw new Error(`${row.table}.${name} is ${now}, and the card said ${said}`);
    }
  }
  // The loop above can't see a row that has vanished, so this one starts from the earlier
  // snapshot. A delete step may take parts along, which the test then compares with what the
  // trainer saw. Day exceptions may go without a word.
  for (const [id, { table }] of before) {
    const isPart = steps.some(({ operation }) => operation === 'delete');
    if (!after.has(id) && !isPart && table !== 'day_overrides')
      throw new Error(`${table} ${id} is gone, of which the card said nothing`);
  }
}

/** Nobody who changes an exercise, or adds one, moves the others about. */
function expectOrder(before: Rows, after: Rows, movedId?: string): void {
  // Keeps the exercises found in both snapshots, less the one that was to move. Additions and
  // deletions thus drop out, and only the relative order counts: numbers may go from 0, 1 to 0, 2
  // without harm.
  const orderOf = (rows: Rows, others: Rows) =>
    inEntryOrder(
      [...rows].flatMap(([id, { table, order_index, created_at }]) =>
        table === 'workout_exercises' && others.has(id) && id !== movedId
          ? { id, order_index: Number(order_index), created_at: String(created_at) }
          : [],
      ),
    ).map(({ id }) => id);
  expect(orderOf(after, before)).toEqual(orderOf(before, after));
}

/** A coming day that was given something else still has it. */
function expectKept(rows: Rows): void {
  // Past days and exceptions other than `replace` are passed over. In the rest, a name ending in
  // `_id`, such as `workout_id`, must lead to a row that is still live.
  for (const { table, mode, payload, override_date } of rows.values()) {
    if (table !== 'day_overrides' || mode !== 'replace' || String(override_date) < day(0)) continue;
    for (const [name, id] of Object.entries(jsonRecord(payload)))
      if (name.endsWith('_id') && !rows.has(String(id)))
        throw new Error(`${override_date} was given ${name} ${id}, which is gone`);
  }
}

it('stores what the cards say, or nothing, whatever was changed or approved before', async () => {
  // Created once for the whole test, outside the client's plans, so the clearing at the start of a
  // run leaves them in place.
  const exercises: string[] = [];
  for (const name of ['Kniebeuge', 'Rudern'])
    exercises.push((await app.given('exercises', { name })).id);
  // Without `noBias`, fast-check would favour values near the ends of the range, and the wishes in
  // the middle of the list would come up less often.
  const wish = fc.noBias(fc.nat(WISHES.length - 1));
  const history = fc.record({
    wishes: fc.tuple(wish, wish),
    edits: fc.array(fc.noBias(fc.nat(EDITS.length - 1)), { maxLength: 4 }),
    isNextDay: fc.boolean(),
    isReversed: fc.boolean(),
  });
  // Counted over all runs, for the final comparison.
  const outcomes = { approved: 0, refused: 0 };
  await fc.assert(
    fc.asyncProperty(history, async ({ wishes, edits, isNextDay, isReversed }) => {
      // Runs share one server, so what the last one left to this client is withdrawn first. Tasks
      // are found by `client_id`, the others by `user_id`.
      const deleted_at = new Date().toISOString();
      for (const [id, { table, user_id, client_id }] of stored())
        if (user_id === app.contract.clientId || client_id === app.contract.clientId)
          await app.given(table, { id, deleted_at });
      const rows = await planned(exercises);
      // Puts the clock back a day for the proposals only. They are then a day old when approved,
      // and a plan that was to begin "today" has to begin one day later. The rows were planted
      // before, on real dates.
      if (isNextDay) vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - DAY_MS });
      const waiting = [];
      const refOf: Refs = (table, id) => ai.ref(domainOf(table), table, id);
      for (const index of wishes) {
        // Reads the clock that may be set back, unlike `day`. On such a run a wish with
        // `start_date` set to its today asks for `day(-1)`.
        const asked = WISHES[index]?.(rows, todayInZone('Europe/Berlin'), refOf);
        if (!asked) continue;
        const [action, payload, target] = await asked;
        // The first may make the second pointless.
        const proposal = await ai
          .propose(action, payload, target && (await refOf(...target)))
          .catch((error) => {
            // Such a wish is skipped, leaving `proposal` undefined; a different error fails the
            // run.
            if (!/invalid_input/.test(String(error))) throw error;
          });
        // The id is remembered only if the payload itself sets `order_index`, for then that
        // exercise may change its place among the others.
        if (proposal)
          waiting.push({
            ...proposal,
            movedId: 'order_index' in payload ? target?.[1] : undefined,
          });
      }
      // Edits and approvals happen on the real day again.
      vi.useRealTimers();
      if (isReversed) waiting.reverse();
      // Taken after the proposals but before the edits: this is the state that the cards were
      // drawn from.
      const seen = stored();
      for (const index of edits) {
        const edit = EDITS[index]?.(rows);
        if (!edit) continue;
        const [table, id, columns] = edit;
        const { companyId: company_id, database } = app.server;
        const { id: client_contract_id, clientId: user_id } = app.contract;
        // An edit with an id that isn't live makes a new row, which needs its owner. For an
        // existing row just the changed columns are written.
        const isNew = !database.live(table, id);
        const own = isNew && { company_id, client_contract_id, user_id };
        // Goes straight into the server's database, as a change from another device would, so the
        // app isn't told by this call.
        database.write(table, { id, ...own, ...columns });
      }
      for (const { id, steps, approve, movedId } of waiting) {
        // Taken anew for each approval, so what an earlier one wrote isn't held against the next.
        const before = stored();
        const { error } = await approve();
        const outcome = await ai.settled(id);
        const after = stored();
        // Counted before the checks of a refusal, which end this turn of the loop early.
        outcomes[error ? 'refused' : 'approved']++;
        if (error) {
          // Where nothing has changed, nothing is refused, not even on the next day.
          expect([edits.length, id]).not.toEqual([0, waiting[0]?.id]);
          // The empty list of steps means that a refused proposal can't justify a half-finished
          // write.
          expectOnly([], before, after);
          continue;
        }
        // An approval without an error must also have settled, not merely have been accepted.
        expect(outcome?.status).toBe('completed');
        expectOnly(steps, before, after);
        expectKept(after);
        expectOrder(before, after, movedId);
        // Takes the rows that went with a deletion and compares their notes with the earlier
        // snapshot. If an edit wrote "Nach der OP nur so" on an exercise, deleting its workout
        // must be refused, or the two notes differ here. Rows that were added after the proposal
        // are left out by `seen.has`.
        for (const { operation, table, targetId = '' } of steps) {
          if (operation !== 'delete') continue;
          // Nothing went that the trainer hadn't seen.
          const parts = [...before].filter(([each]) => !after.has(each) && seen.has(each));
          for (const [each, row] of parts)
            expect([table, targetId, row.notes]).toEqual([table, targetId, seen.get(each)?.notes]);
        }
        // Concerns the wish that takes 500 calories off a day. If the trainer saw 2500 for it,
        // 2000 must be stored. As the base is `seen`, not `before`, an edit that changed the day's
        // target has to lead to a refusal.
        const { date, override_payload } = steps[0]?.values ?? {};
        if (jsonRecord(override_payload).adjust)
          expect(targetsOn(after, String(date))).toBe(Number(targetsOn(seen, String(date))) - 500);
      }
    }),
    { numRuns: Number(process.env.APPROVALS ?? 30), endOnFailure: true },
  );
  // Refusing everything would satisfy the checks on stored rows, so approvals have to outnumber
  // refusals.
  expect(outcomes.approved).toBeGreaterThan(outcomes.refused);
}, 3_600_000);
