/*
 * Checks how plans and templates are copied and how edits to them are saved. The copying tests run
 * createWithDeepCopy or the payload builders and look at the rows that would be written. The
 * saving tests give writeChangedRows a wanted and a stored state and look at the calls that
 * follow. The page's `api` is replaced by stubs, so the outcome rests on recorded writes and not
 * on a real store.
 */
import { addDays } from '@shared/days/civil-day';
import { tableColumns } from '@shared/sdk/schema/tables';
import { copiedColumns } from '@shared/training/copied-plan';
import {
  parseTemplateData,
  parseTemplateDay,
  parseTemplateProgressionRules,
} from '@shared/training/template-data';
import { afterEach, expect, it, vi } from 'vitest';
import { dayLabels } from '@/features/plans/lib/workout-days';
import { createQueryClient } from '@/lib/query/query-client';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubWrites } from '@/test/page-bridge';
import { createWithDeepCopy } from './deep-copy';
import { buildExpandedPlanDayPayload, buildExpandedPlanEntryPayload, planEntry } from './plan-rows';
import { buildRulePayloadFromTemplateRule } from './progression-rules';
import { structureOperations, type WorkoutStructure } from './structure-operations';
import { planRows, templateRows, templateStructure, writeChangedRows } from './structure-writers';

// Done after each test, so the fixed clock of the date test can't leak into the next one, even if
// that test fails.
afterEach(() => vi.useRealTimers());

/** Logs every write. The create with the number `failing` is refused. */
function stubEntities(failing: number) {
  // The log is returned right away and filled later, so a test can read it after several calls.
  // Refused creates are not logged, but they do count: with `failing` at 2, the second create
  // fails and a retry, being the third, succeeds.
  const log: string[] = [];
  let creates = 0;
  // push returns the new length, which is always above 0, so this logs the line and reports
  // success in one go.
  const done = (line: string, data: unknown) => ({ success: log.push(line) > 0, data });
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      get: async () => ({ success: true, data: {} }),
      create: async () =>
        ++creates === failing
          ? { success: false, error: 'Disk full' }
          : done(`+${name}`, { id: `row-${creates}` }),
      // Logs the names of the changed fields, as in "kept: notes", to show that untouched ones are
      // not sent.
      update: async (id: string, fields: object) => done(`${id}: ${Object.keys(fields)}`, { id }),
      delete: async () => done(`-${name}`, true),
    }),
  });
  return log;
}

it('assigns the exercises of a template in its order, and nothing that ties them to a program', async () => {
  const prescription = { sets: [{ reps: 5 }], program_context: { program_id: 'theirs' } };
  // Two colleagues have added one each.
  const exercises = [
    { exercise_id: 'squat', order_index: 0, prescription },
    { exercise_id: 'row', order_index: 2, prescription },
    { exercise_id: 'curl', order_index: 1, prescription },
    { exercise_id: 'plank', order_index: 2, prescription },
  ];
  // The same answer serves every entity that is read. The outer `data` is the template's own
  // column, which holds its days.
  const get = async () => ok({ data: { workouts: [{ exercises }] } });
  vi.stubGlobal('api', { entity: () => ({ get }) });
  const writes = stubWrites();
  const planId = await createWithDeepCopy(createQueryClient(), {}, 'template');
  // Relies on the order of the writes: the plan, then its day, then the entries, each needing the
  // id of the row above it.
  const [plan, day, ...entries] = writes;
  expect([plan?.id, day?.fields.workout_plan_id]).toEqual([planId, planId]);
  // The place in the list counts, not the stored index: 0, 2, 1, 2 are written as 0, 1, 2, 3,
  // which also resolves the doubled 2.
  expect(entries.map(({ fields }) => fields)).toMatchObject(
    exercises.map(({ exercise_id }, order_index) => ({
      ...{ workout_id: day?.id, exercise_id, order_index },
      prescription: { sets: [{ reps: 5 }] },
    })),
  );
  // toMatchObject ignores extra keys, so this makes sure that the program's id is not left
  // anywhere in the rows.
  expect(JSON.stringify(entries)).not.toContain('theirs');
});

it.each([
  ['workouts', (row) => buildExpandedPlanDayPayload(parseTemplateDay(row, 0), 'plan')],
  ['workout_exercises', (row) => buildExpandedPlanEntryPayload(planEntry(row), 'day')],
  [
    'progression_rules',
    (row) =>
      parseTemplateProgressionRules({ progression_rules: [row] }).map((rule) =>
        buildRulePayloadFromTemplateRule(rule, 'plan'),
      )[0],
  ],
] satisfies [string, (row: object) => object | undefined][])(
  'takes over the same columns of %s from a template as from a plan',
  (table, payloadOf) => {
    // Every column gets a filler that fits its kind, and 'x' where none is listed. All are truthy,
    // so fields that a builder leaves out when empty still appear.
    const values = { number: 1, boolean: true, json: {} } as Record<string, unknown>;
    const columns = tableColumns.get(table) ?? [];
    const row = Object.fromEntries(columns.map(({ name, kind }) => [name, values[kind] ?? 'x']));
    const copied = Object.keys(copiedColumns(table, row));
    // Only the names of the columns are compared. The spread turns a missing payload into an empty
    // object, so a rule that the parser drops shows up as missing columns.
    expect(Object.keys({ ...payloadOf(row) })).toEqual(expect.arrayContaining(copied));
  },
);

it('copies the machine of an entry, whose levels would be kilograms without it', () => {
  const entry = planEntry({ exercise_id: 'leg-curl', equipment_variant_id: 'machine' });
  expect(buildExpandedPlanEntryPayload(entry, 'day').equipment_variant_id).toBe('machine');
});

// In the first case the start moves by 21 days, so 7 December becomes 28 December and the rule's
// end on the 14th becomes 4 January. In the third the start moves by 49 days, which takes the
// fixed date to 25 January. The rule there moves by only 21, counted from 7 December, when its day
// was added, to the copy's start.
it.each([
  [{ start_date: '2026-12-07' }, { start_date: '2026-12-28' }, '2027-01-04', '2026-12-28'],
  // Without a start, each counts from the day on which its own client got it.
  [
    { created_at: '2026-12-06T23:30:00Z', published_at: '2026-12-20T12:00:00Z' },
    {},
    '2027-01-03',
    '2026-12-27',
  ],
  // Its daily week was added after four others, and begins with the copy.
  [
    { start_date: '2026-11-09', created_at: '2026-11-09T12:00:00Z' },
    { start_date: '2026-12-28' },
    '2027-01-04',
    '2027-01-25',
  ],
  // So it does where that week was the plan's last one.
  [
    { start_date: '2026-11-09', created_at: '2026-11-09T12:00:00Z', end_date: '2026-12-14' },
    { start_date: '2026-12-28' },
    '2027-01-04',
    '2027-01-25',
  ],
])(
  'moves the fixed dates of a plan %j along with the start of its copy %j, where its rule ends on %s',
  async (origin, copy, until, first) => {
    // The two clients live in different time zones, which decides the day in the case without a
    // start. 23:30 UTC on 6 December is already the 7th in Berlin.
    useLookupStore.getState().updateProfile({ id: 'anna', timezone: 'Europe/Berlin' });
    useLookupStore.getState().updateProfile({ id: 'ben', timezone: 'America/New_York' });
    // At this moment it is still 27 December in New York, so that copy moves by 20 days, from the
    // 7th to the 27th. Only Date is faked, so real timers keep running.
    vi.useFakeTimers({ now: new Date('2026-12-28T03:00:00Z'), toFake: ['Date'] });
    const source = { id: 'source', user_id: 'anna', ...origin };
    const day = {
      id: 'day',
      workout_plan_id: 'source',
      specific_dates: ['2026-12-07', '2026-12-14'],
      rrule: 'FREQ=DAILY;UNTIL=20261214',
      created_at: '2026-12-07T12:00:00Z',
    };
    // Keyed by the name of the entity. Any other name is answered with null.
    const rows: Record<string, object> = {
      clientContracts: { id: 'contract', client_id: 'ben' },
      workoutPlans: source,
    };
    vi.stubGlobal('api', {
      entity: (name: string) => ({
        get: async () => ok(rows[name] ?? null),
        getPageAdvanced: async () =>
          ok(name === 'workouts' ? { items: [day], total: 1 } : { items: [], total: 0 }),
      }),
    });
    const writes = stubWrites();
    await createWithDeepCopy(createQueryClient(), copy, 'source');
    const rrule = `FREQ=DAILY;UNTIL=${until.replaceAll('-', '')}`;
    // The two fixed dates are a week apart in the source and have to stay so in the copy.
    const specific_dates = [first, addDays(first, 7)];
    // The source has no entries or rules, so the day is the last row written.
    expect(writes.at(-1)?.fields).toMatchObject({ specific_dates, rrule });
  },
);

it('puts a rule in the place of fixed dates, and gives them back when it is taken away again', () => {
  const days = parseTemplateData({ workouts: [{ id: 'day', specific_dates: ['2026-12-28'] }] });
  // Stands in for the editor's state: each edit replaces the days, and the next one starts from
  // the result.
  let plan = { name: '', description: null, rules: [], root: null, days };
  const edit = (change: (before: WorkoutStructure) => WorkoutStructure) => {
    plan = { ...plan, days: [...change(plan).days] };
  };
  const { setDayRrule } = structureOperations(edit);
  setDayRrule('day', null, days[0]);
  expect(plan.days).toEqual(days);
  // The third argument is the day as first loaded. By now the plan itself has lost the fixed
  // dates, so the next call can only get them back from there.
  setDayRrule('day', 'FREQ=WEEKLY;BYDAY=TU', days[0]);
  expect(plan.days).toMatchObject([{ rrule: 'FREQ=WEEKLY;BYDAY=TU', specific_dates: [] }]);
  setDayRrule('day', null, days[0]);
  expect(plan.days).toEqual(days);
});

it('saves only what changed in a plan, and resumes after a failure without writing a row twice', async () => {
  const rowsOf = (workouts: object[]) =>
    planRows('plan', {
      name: 'Plan',
      description: null,
      rules: [],
      root: null,
      days: parseTemplateData({ workouts }),
    });
  const stored = rowsOf([
    { id: 'day', exercises: [{ id: 'kept' }, { id: 'gone' }] },
    { id: 'old', exercises: [{ id: 'goes along' }] },
  ]);
  const wanted = rowsOf([
    { id: 'day', exercises: [{ id: 'kept', notes: 'Slowly' }] },
    { id: 'new', exercises: [{ id: 'added' }] },
  ]);
  // The first create is the day 'new' and passes; the second is its entry 'added' and is refused.
  const log = stubEntities(2);
  await expect(writeChangedRows(wanted, stored)).rejects.toThrow('Disk full');
  // Gets the same two states again. The note and the new day must not be written a second time.
  await writeChangedRows(wanted, stored);
  // Deletes come last, after all that is new has been stored. The entry 'goes along' has no line
  // of its own, since it goes with its day: the one deleted entry is 'gone'.
  expect(log).toEqual([
    ...['kept: notes', '+workouts', '+workoutExercises'],
    ...['-workoutExercises', '-workouts'],
  ]);
});

it.each([
  ['loses nothing when another is moved past it', { order_index: 1 }, 'saved'],
  ['loses a note on it', { notes: 'Slowly' }, 'lost'],
])('an exercise that a colleague has removed %s', async (_, change, outcome) => {
  // Called with the change for the wanted state and with nothing for the stored one, so the change
  // is the only difference between them.
  const rowsOf = (entry: object) => {
    const days = parseTemplateData({
      workouts: [{ id: 'day', exercises: [{ id: 'gone', ...entry }] }],
    });
    return planRows('plan', { name: '', description: null, rules: [], root: null, days });
  };
  // Null data stands for a row that is no longer there.
  vi.stubGlobal('api', { entity: () => ({ get: async () => ({ success: true, data: null }) }) });
  const write = writeChangedRows(rowsOf(change), rowsOf({}));
  // Turns both endings into a word, so that the table can name the expected one: a lost position
  // is let pass, a lost note rejects.
  expect(
    await write.then(
      () => 'saved',
      () => 'lost',
    ),
  ).toBe(outcome);
});

it('keeps an exercise removed from a template that is stored without ids', async () => {
  const data = { workouts: [{ exercises: [{ notes: 'First' }, { notes: 'Second' }] }] };
  const update = vi.fn(async () => ({ success: true, data: {} }));
  const get = async () => ({ success: true, data: { name: 'Push', data } });
  vi.stubGlobal('api', { entity: () => ({ get, update }) });
  // Read once and used for both sides, so the exercise that stays is compared with itself and not
  // with a second reading of entries that have no stored ids.
  const base = templateStructure({ name: 'Push', data });
  const days = base.days.map((day) => ({ ...day, exercises: day.exercises.slice(1) }));
  await writeChangedRows(templateRows('t', { ...base, days }), templateRows('t', base));
  const workouts = [{ exercises: [{ notes: 'Second' }] }];
  // A template is saved as a whole, with one update of its `data`. Arrays have to match in length,
  // so a second call or a leftover exercise would fail.
  expect(update.mock.calls).toMatchObject([['t', { data: { workouts } }, undefined]]);
});

it('tells days of one name apart by their date', () => {
  const days = [
    { name: 'Legs', specific_dates: ['2026-12-28'] },
    { name: 'Legs', specific_dates: ['2027-01-04'] },
    { name: 'Arms', specific_dates: ['2026-12-31'] },
  ];
  // "Arms" occurs once, so it keeps its bare name although it has a date too.
  expect(dayLabels(days.map(parseTemplateDay))).toEqual([
    'Legs · 28.12.2026',
    'Legs · 04.01.2027',
    'Arms',
  ]);
});
