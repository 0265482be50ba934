// @vitest-environment jsdom
import type { EntityWrite } from '@shared/bridge/entity-access';
import { asArray, type UnknownRecord } from '@shared/core/guards';
import { todayInZone } from '@shared/days/client-day';
import type { PageFilter } from '@shared/mirror/page-query';
import { type EntityName, tableOfEntity } from '@shared/sdk/entity-channels';
import { canonicalActivityType } from '@shared/training/activity-catalogue';
import fc from 'fast-check';
import { expect, it, vi } from 'vitest';
import { copyPlan } from '@/features/supplements/lib/plan-writes';
import { copyForClient, newSurveyColumns } from '@/features/surveys/lib/survey-columns';
import { toSurveyDetail } from '@/features/surveys/lib/survey-records';
import { assignPlan } from '@/features/workouts/lib/assign-plan';
import { createQueryClient } from '@/lib/query/query-client';
import { useAuthStore } from '@/stores/auth-store';
import { stepsBesideRows } from '../testing/steps-beside-rows';

/**
 * Rows by table name, as both routes are to find them stored.
 */
type Tables = Readonly<Record<string, readonly UnknownRecord[]>>;
/**
 * One inserted row, cut down to what the two routes can be compared by: where it goes, its id, and
 * the columns written.
 */
interface Created {
  readonly table: string;
  readonly id: string;
  readonly values: UnknownRecord;
}

/**
 * Only the route through the steps looks here, after the tables of the test itself. The stubbed
 * bridge of the screen sees nothing but the tables it is given.
 */
const LIBRARY: Tables = {
  client_contracts: [{ id: 'contract', client_id: 'client' }],
  exercises: [{ id: 'squat', name: 'Kniebeuge' }],
  exercise_equipment: [{ exercise_id: 'squat', equipment_id: 'bar' }],
  equipment_variants: [{ id: 'olympic', name: 'Olympia', equipment_id: 'bar' }],
};
/**
 * Begins after the January of the stored plan, so a route that kept the old dates would differ
 * from one that took these. The two spellings below feed the same days to both routes.
 */
const PERIOD = { start_date: '2031-02-03', end_date: '2031-12-31' };
const [startDate, endDate] = [PERIOD.start_date, PERIOD.end_date];

/**
 * The first row of the table is the plan to be copied, and the reference made for it goes back in
 * as `source_ref`. A table found neither in the test nor in the library reads as empty.
 */
const copiedByStep = (table: string, tables: Tables): Promise<readonly Created[]> =>
  stepsBesideRows(
    { table, row: { ...tables[table]?.[0] } },
    (name) => tables[name] ?? LIBRARY[name] ?? [],
    (source_ref) => ({ action: 'plan_copy', payload: { source_ref, ...PERIOD } }),
  );

/**
 * Runs the app's own copy against a stubbed bridge. Nothing is stored: each write is noted in the
 * order it arrives, and that list is the result.
 */
async function copiedOnScreen(copy: () => Promise<unknown>, tables: Tables) {
  const created: Created[] = [];
  const done = (data: unknown) => ({ success: true, data });
  vi.stubGlobal('api', {
    entity(name: EntityName) {
      const table = tableOfEntity(name);
      const rows = tables[table] ?? [];
      return {
        get: async (id: string) => done(rows.find((row) => row.id === id) ?? null),
        async getPageAdvanced({ filters }: { readonly filters: readonly PageFilter[] }) {
          // A row must pass each filter. A filter's value may be one value or a list, so it is
          // flattened to a list and one equal entry is enough: `['a', 'b']` lets through rows with
          // `a` or `b`, `'a'` only those with `a`.
          const items = rows.filter((row) =>
            filters.every(({ field, value }) => [value].flat().some((each) => each === row[field])),
          );
          return done({ items, total: items.length });
        },
      };
    },
  });
  vi.stubGlobal('desktopApi', {
    async writeTogether(writes: readonly EntityWrite[]) {
      // Entity names are turned into table names here, because the steps name tables and the two
      // results are compared by them.
      for (const { entity, id, fields: values } of writes)
        created.push({ table: tableOfEntity(entity), id, values });
      return done(writes);
    },
  });
  const account = { userId: 'trainer', companyId: 'company', role: 'trainer' } as const;
  // Must happen before `copy` runs, so that code reading the store finds a trainer signed in.
  useAuthStore.getState().setAuth(account);
  await copy();
  return created;
}

/** Whose they are, and what the plan is called, differs. */
const OWN =
  /^(user_id|company_id|created_by|assigned_by|client_contract_id|is_template|name|display_name)$/;

/** Each row by its place: rows of one table are copied in their order. */
function shown(rows: readonly Created[]) {
  // Ids are made anew on each route, so a row is named by its position within its own table: the
  // second workout created becomes `workouts 1`, whatever was written between the two.
  const placeOf = ({ table, id }: Created) =>
    `${table} ${rows.filter((row) => row.table === table).findIndex((row) => row.id === id)}`;
  // Lets a column that points to another created row be compared too: a `workout_plan_id` holding
  // a fresh id reads `workout_plans 0` on both sides.
  const places = new Map(rows.map((row) => [row.id, placeOf(row)]));
  return Object.fromEntries(
    rows.map((row) => {
      // Taken out to be put back in its canonical spelling, so that two spellings of one activity
      // count as equal.
      const { activity_type, ...values } = row.values;
      const columns = { ...values, activity_type: canonicalActivityType(activity_type) };
      // A column left out equals one that is null, empty text, zero, false or an empty list. An
      // `order_index` of 0 on one side therefore matches none at all on the other.
      const filled = Object.entries(columns).flatMap(([name, value]) =>
        OWN.test(name) || !(value ?? '') || (Array.isArray(value) && asArray(value).length === 0)
          ? []
          : [[name, places.get(String(value)) ?? value]],
      );
      return [placeOf(row), Object.fromEntries(filled)];
    }),
  );
}

const oneOf = fc.constantFrom;
/**
 * No key is required, so the draws also cover rows in which some or all of these columns are
 * missing.
 */
const some = <Model extends Record<string, fc.Arbitrary<unknown>>>(model: Model) =>
  fc.record(model, { requiredKeys: [] });
/**
 * The second rule ends on 10 January 2031, within the stored plan but before the new period starts
 * on 3 February. Both routes have to treat such an end alike.
 */
const rules = oneOf('FREQ=WEEKLY;BYDAY=MO', 'FREQ=DAILY;UNTIL=20310110T235959Z');
const plan = {
  ...{
    id: 'plan',
    user_id: 'client',
    client_contract_id: 'contract',
    name: 'Plan',
    notes: 'Langsam',
  },
  ...{ start_date: '2031-01-01', end_date: '2031-01-31', phase_id: 'phase' },
  created_at: '2031-01-01T09:00:00Z',
};

it('copies of a supplement plan what its form copies', async () => {
  const item = some({
    ...{ amount: oneOf(2), unit: oneOf('capsules'), dosage: oneOf('200 mg'), brand: oneOf('B') },
    ...{ comment: oneOf('Zum Essen'), category: oneOf('Vitamine'), rrule_string: rules },
    ...{ specific_dates: oneOf(['2031-01-05']), scheduled_times: oneOf(['08:00']) },
    created_at: oneOf('2031-01-04T09:00:00Z'),
  });
  await fc.assert(
    fc.asyncProperty(fc.array(item, { minLength: 1, maxLength: 3 }), async (items) => {
      // The plan has no name here. Names are left out by `OWN` in any case, so items are matched
      // by their place and their other columns.
      const tables = {
        supplement_plans: [{ ...plan, name: null, status: 'active' }],
        supplement_plan_items: items.map((columns, n) => ({
          ...{ id: `item-${n}`, plan_id: 'plan', name: `Supplement ${n}` },
          ...columns,
        })),
      };
      // Passed as a function, not as a running promise: the stubs and the account have to be in
      // place before it starts.
      const copy = () => copyPlan('contract', 'plan', { startDate, endDate });
      expect(shown(await copiedByStep('supplement_plans', tables))).toEqual(
        shown(await copiedOnScreen(copy, tables)),
      );
    }),
  );
});

it('copies of a workout plan what its form copies', async () => {
  const program_context = { week: 1 };
  // Covers the shapes an entry may be stored in: with context beside the sets, with an equipment
  // variant, with the prescription as JSON text, and as an activity in an older-looking spelling
  // that `shown` evens out.
  const entry = oneOf<UnknownRecord>(
    { exercise_id: 'squat', notes: 'Tief', prescription: { sets: [{ reps: 5 }], program_context } },
    { exercise_id: 'squat', equipment_variant_id: 'olympic', prescription: { sets: [] } },
    { exercise_id: 'squat', prescription: JSON.stringify({ sets: [], program_context }) },
    { kind: 'activity', activity_type: 'BIKING', prescription: { sets: [{ pace: 240 }] } },
  );
  const day = fc.record({
    columns: some({
      ...{ rrule: rules, specific_dates: oneOf(['2031-01-05']), scheduled_time: oneOf('08:00') },
      ...{ notes: oneOf('Leicht'), order_in_day: oneOf(1) },
      created_at: oneOf('2031-01-04T09:00:00Z'),
    }),
    entries: fc.array(entry, { maxLength: 2 }),
  });
  const rule = { type: 'linear', config: { repTarget: 8 }, exercise_id: 'squat', is_active: true };
  await fc.assert(
    fc.asyncProperty(fc.array(day, { minLength: 1, maxLength: 2 }), async (days) => {
      // Ids are built from positions so the rows link up: `entry-0-1` is the second entry of
      // `day-0`. The default kind stands before the drawn columns, so an activity overrides it.
      const tables = {
        workout_plans: [plan],
        workouts: days.map(({ columns }, day_index) => ({
          ...{ id: `day-${day_index}`, workout_plan_id: 'plan', name: 'Tag', day_index },
          ...columns,
        })),
        workout_exercises: days.flatMap(({ entries }, n) =>
          entries.map((columns, order_index) => ({
            ...{ id: `entry-${n}-${order_index}`, workout_id: `day-${n}`, order_index },
            ...{ kind: 'exercise', ...columns },
          })),
        ),
        progression_rules: [{ id: 'rule', workout_plan_id: 'plan', name: 'Regel', ...rule }],
      };
      const copy = () =>
        assignPlan(
          createQueryClient(),
          'contract',
          { mode: 'copy', id: 'plan', language: 'en' },
          { startDate, endDate },
        );
      expect(shown(await copiedByStep('workout_plans', tables))).toEqual(
        shown(await copiedOnScreen(copy, tables)),
      );
    }),
  );
});

it('copies of a questionnaire what its dialog copies', async () => {
  const timezone = 'Europe/Berlin';
  // Taken from the clock when the test runs, and handed to the dialog's side below.
  const today = todayInZone(timezone);
  // The rules include some that run out: ten daily times counted from 5 January 2026 end on 14
  // January, and the first `UNTIL` falls on that start day itself.
  const columns = some({
    ...{
      description: oneOf('Kurz'),
      survey_type: oneOf('custom'),
      start_date: oneOf('2026-01-05'),
    },
    rrule_string: oneOf(
      ...['FREQ=DAILY', 'FREQ=DAILY;COUNT=10', 'FREQ=DAILY;UNTIL=20260105T235959Z'],
      'FREQ=WEEKLY;BYDAY=MO;UNTIL=20260301T235959Z',
    ),
    ...{ scheduled_times: oneOf(['08:00']), specific_dates: oneOf(['2031-01-05']) },
  });
  await fc.assert(
    fc.asyncProperty(columns, async (stored) => {
      const row = {
        ...{ id: 's', name: 'Check-in', created_at: '2026-01-01T09:00:00Z' },
        ...{ configuration: { pages: [] }, ...stored },
      };
      // The dialog's columns are computed without being written, so no bridge is stubbed; they are
      // wrapped as a single created row. Being async turns a throw into a rejection, which the
      // comparison below can catch.
      const onScreen = async () => {
        const copy = copyForClient(toSurveyDetail(row), { today, timezone });
        const values = { ...newSurveyColumns({ ...copy, clientContractId: 'contract' }) };
        return shown([{ table: 'surveys', id: 'copy', values }]);
      };
      const steps = stepsBesideRows(
        { table: 'surveys', row },
        (name) => (name === 'surveys' ? [row] : (LIBRARY[name] ?? [])),
        (_, libraryRef) => ({
          action: 'survey_assignment',
          payload: { survey_ref: libraryRef('surveys', 's') },
        }),
      );
      // Neither assigns one whose rhythm has ended.
      const refused = () => 'refused';
      // A rejection on either side becomes the same word, so the test fails if one route refuses
      // what the other copies. An error inside `shown` on the steps' side is not caught.
      expect(await steps.then(shown, refused)).toEqual(await onScreen().catch(refused));
    }),
  );
});
