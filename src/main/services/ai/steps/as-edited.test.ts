/*
 * Checks that a change said by an assistant leaves a stored row as the same edit in the app's
 * editor would. Most tests draw a stored state and an edit, apply the edit once through the
 * editor's own functions and once through the merge functions or the steps, and compare both after
 * reading them back the same way. `changed` is the shared route for single rows: it builds the
 * steps beside the rows in `PARENTS` and lays the first step's values over the row.
 * `unlessRefused` turns a refusal into undefined, which several tests accept, while other errors
 * still fail.
 */
import { ACTION_PAYLOADS, type AiAction } from '@shared/ai/action-payloads';
import { AiError } from '@shared/ai/ai-error';
import type { PrescriptionPatch } from '@shared/ai/payloads/workouts';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { WIRE_RAW } from '@shared/core/wire-raw';
import type { TableRow } from '@shared/sdk/table-row';
import { canonicalActivityType } from '@shared/training/activity-catalogue';
import { resolveMetricFields } from '@shared/training/metric-schema';
import { withSetType } from '@shared/training/rest-pause';
import { setFieldUpdate } from '@shared/training/set-metrics';
import {
  deserializeSetPrescription,
  type SetPrescription,
  serializeSetPrescription,
} from '@shared/training/set-prescription';
import type { SetType } from '@shared/training/set-types';
import { inEntryOrder } from '@shared/training/workout-order';
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { goalChanges, goalValues, prefillFromMetric } from '@/features/clients/lib/goal-form';
import { draftColumns, editDraftDay, readDraft } from '@/features/nutrition/lib/editor-draft';
import { entryFromPick, withQuantity } from '@/features/nutrition/lib/food-entries';
import { applyMacroEdit, isCaloriesTypedByHand } from '@/features/nutrition/lib/macro-coupling';
import { itemPayload, toItemForm } from '@/features/supplements/lib/item-form';
import { toPlanItemView } from '@/features/supplements/lib/supplement-records';
import { planDays } from '@/features/workouts/lib/plan-rows';
import {
  toSetColumn,
  withNumberText,
  withRepsText,
  withTempoText,
} from '@/features/workouts/lib/set-cells';
import {
  structureOperations,
  type WorkoutStructure,
} from '@/features/workouts/lib/structure-operations';
import { stepsBesideRows } from '../testing/steps-beside-rows';
import { mergePlanData } from './nutrition-data';
import { mergePrescription } from './prescription';

const oneOf = fc.constantFrom;
const some = <Model extends Record<string, fc.Arbitrary<unknown>>>(model: Model) =>
  fc.record(model, { requiredKeys: [] });

/** What a trainer types into a cell of the set table, and what an assistant says for the same. */
const CELLS: Record<string, (value: number) => [SetEdit, UnknownRecord]> = {
  // Where the text helper gives nothing back for what was typed, the set stays as it was.
  reps: (n) => [(set) => withRepsText(set, `${n}`) ?? set, { reps: n }],
  // With 5 the cell gets the text `5-9`, and the assistant says a minimum of 5 and a maximum of 9.
  range: (n) => [
    (set) => withRepsText(set, `${n}-${n + 4}`) ?? set,
    { reps_min: n, reps_max: n + 4 },
  ],
  // Clearing the cell corresponds to an explicit null. Leaving `reps` out of a patch means
  // something else: no change.
  noReps: () => [(set) => withRepsText(set, '') ?? set, { reps: null }],
  weight: (n) => [(set) => ({ ...set, ...setFieldUpdate('weight', n, set) }), { weight_kg: n }],
  rest: (n) => [(set) => ({ ...set, ...setFieldUpdate('rest', n, set) }), { rest_seconds: n }],
  rpe: () => [(set) => ({ ...set, ...setFieldUpdate('rpe', 8, set) }), { expected_rpe: 8 }],
  // The text runs down, bottom, up, top: with 3 it is `3-1-0-2`, which the assistant says as four
  // separate figures.
  tempo: (n) => [
    (set) => withTempoText(set, `${n}-1-0-2`) ?? set,
    { tempo_down: n, pause_bottom: 1, tempo_up: 0, pause_top: 2 },
  ],
  notes: (n) => [(set) => ({ ...set, notes: `${n}` }), { notes: `${n}` }],
  warmup: () => typed('warmup', { is_warmup: true }),
  dropset: () => typed('dropset', { is_dropset: true }),
  // The assistant has no word for a normal set here and only denies the warm-up.
  normal: () => typed('normal', { is_warmup: false }),
  restPause: () => typed('rest_pause', { is_rest_pause: true }),
};
type SetEdit = (set: SetPrescription) => SetPrescription;
/**
 * Declared after `CELLS`, which uses it. That works because the functions there call it only when
 * a test runs, after the module has loaded.
 */
const typed = (type: SetType, said: UnknownRecord): [SetEdit, UnknownRecord] => [
  (set) => withSetType(set, type),
  said,
];

/**
 * Weight and tempo can be stored under two names, even both at once. An edit that changed one and
 * left the other to be read back would show up as a difference. The last step also draws sets with
 * a range of reps beside a single figure.
 */
const storedSet = some({
  reps: fc.nat(20),
  weight_kg: fc.nat(200),
  weight: fc.nat(200),
  rest_seconds: fc.nat(300),
  tempo_down: fc.nat(5),
  tempo: oneOf('3-1-1-0'),
  pace: fc.nat(400),
  is_warmup: oneOf(true),
  // Of a set that was rest-pause before.
  rest_pause_config: oneOf({ rest_seconds: 20, target_reps: [8, 4, 3] }),
  notes: oneOf('Tief'),
}).chain((set) => oneOf(set, { ...set, reps_min: 3, reps_max: 30, reps: 30 }));

it('changes of a set what its cells change', () => {
  // At most one edit per group: the cells for reps share a group, as do those for the set type.
  // The patches of a set are merged into one object, so two edits of one group would mix, such as
  // a range with a single figure, while the screen applies them one after the other.
  const edits = fc.uniqueArray(
    fc.tuple(oneOf(...Object.keys(CELLS)), fc.integer({ min: 1, max: 20 })),
    {
      selector: ([cell]) =>
        ({
          range: 'reps',
          noReps: 'reps',
          dropset: 'warmup',
          normal: 'warmup',
          restPause: 'warmup',
        })[cell] ?? cell,
    },
  );
  fc.assert(
    fc.property(fc.array(fc.tuple(storedSet, edits), { minLength: 1, maxLength: 3 }), (sets) => {
      const cells = sets.map(([, edited]) => edited.map(([cell, n]) => CELLS[cell]?.(n) ?? []));
      // The screen's side: each stored set is read as the table reads it, then its edits are
      // applied in the order drawn.
      const screen = sets.map(([set], index) =>
        (cells[index] ?? []).reduce(
          (now, [edit]) => edit?.(now) ?? now,
          deserializeSetPrescription(set),
        ),
      );
      // The assistant's side: all patches of a set become one, and a set without edits gets an
      // empty object, which keeps its place in the list.
      const said = cells.map((each) => Object.assign({}, ...each.map(([, patch]) => patch)));
      // Beside mini-sets, the cell for the reps can't be typed into.
      fc.pre(said.every((set) => !set.is_rest_pause || !('reps' in set || 'reps_min' in set)));
      // The context beside the sets is not mentioned in the patch, so it has to survive the merge.
      const stored = { sets: sets.map(([set]) => set), program_context: { week: 1 } };
      const merged = mergePrescription(stored, { sets: said });
      expect(merged.program_context).toEqual({ week: 1 });
      // Both sides are compared after the same reading and writing, so different spellings of
      // equal sets don't count.
      const after = jsonList(merged.sets).map(deserializeSetPrescription);
      expect(after.map(serializeSetPrescription)).toEqual(screen.map(serializeSetPrescription));
    }),
  );
});

it.each([
  ['weight', 'weight_kg'],
  ['rest', 'rest_seconds'],
  ['duration', 'duration_seconds'],
  ['calories', 'calories_kcal'],
  ['distance', 'distance_m'],
  ['rpe', 'expected_rpe'],
])('takes for %s the figures that its cell takes', (metric, name) => {
  const [field] = resolveMetricFields({ metrics: [metric] });
  // Without this a metric that yields no field would fail further down with a less telling error.
  if (!field) throw new Error(`No column for ${metric}`);
  const column = toSetColumn(field, 'set', 'metric');
  // Negative, zero, fractional and whole figures, so that both the lower bound and the handling of
  // decimals are compared.
  for (const figure of [-20, 0, 1.5, 8, 90, 90.5]) {
    const payload = { prescription: { sets: [{ [name]: figure }] } };
    // Typed with a decimal comma, so 90.5 goes in as `90,5`. Null from the cell means that it
    // doesn't take the text, and the payload's schema must then refuse the same figure.
    const isTyped = withNumberText({}, column, String(figure).replace('.', ',')) !== null;
    expect(ACTION_PAYLOADS.workout_entry.safeParse(payload).success, `${figure}`).toBe(isTyped);
  }
});

const plainSet = fc.record(
  {
    ...{ reps: fc.nat(9), weight_kg: fc.nat(200), rest_seconds: oneOf(90), pace: oneOf(240) },
    ...{ is_warmup: oneOf(true), notes: oneOf('Tief') },
  },
  { requiredKeys: ['reps'] },
);

// Sets are matched by position, so the length of the patch says how many remain: a longer list
// adds, a shorter one cuts off the end.
it('adds and removes the sets that its buttons do', () => {
  const targets = { reps: 10, weight_kg: 40, rest_seconds: 90, pace: 240, notes: 'Tief' } as const;
  const warmup = { ...targets, is_warmup: true } as const;
  const shown = (sets: unknown) =>
    jsonList(sets).map((set) => serializeSetPrescription(deserializeSetPrescription(set)));
  fc.assert(
    fc.property(fc.array(plainSet, { minLength: 2, maxLength: 4 }), fc.nat(), (sets, at) => {
      const merged = (patch: PrescriptionPatch['sets']) =>
        shown(mergePrescription({ sets }, { sets: patch }).sets);
      // An empty object for each stored set keeps it unchanged, and the one entry beyond them is
      // appended as a new set.
      expect(merged([...sets.map(() => ({})), warmup])).toEqual(shown([...sets, warmup]));
      // At least one set stays. With three sets, a draw of 4 gives 1 + 4 % 3 = 2, so the last is
      // removed; a draw of 5 keeps all three.
      const left = sets.slice(0, 1 + (at % sets.length));
      expect(merged(left.map(() => ({})))).toEqual(shown(left));
    }),
  );
});

/** By target, the field of the editor and what an assistant says. */
const TARGETS = [
  ['protein', 'protein_g'],
  ['fat', 'fat_g'],
  ['fiber', 'fiber_g'],
  ['water', 'water_l'],
  ['calories', 'calories'],
] as const;
const amounts = fc.integer({ min: 1, max: 20 });
const storedMeal = some({ calories: amounts, time: oneOf('08:00'), photo: oneOf('x') });
/**
 * A day comes with or without meals. Where it has them, `a` carries the drawn columns and `b` is
 * bare, so dropping `a` later leaves one meal to compare.
 */
const storedDay = fc
  .tuple(some({ protein: amounts, fiber: amounts, notes: oneOf('Viel trinken') }), storedMeal)
  .chain(([day, meal]) =>
    oneOf<UnknownRecord>(
      { ...day, calories: 2000 },
      {
        ...day,
        calories: 2000,
        meals: [
          { ...meal, id: 'a', name: 'Früh' },
          { id: 'b', name: 'Spät' },
        ],
      },
    ),
  );
/**
 * A plan in another shape, with its targets nested under `macros` and the protein under
 * `protein_g`.
 */
const older = { macros: { calories: 2000, protein_g: 150 }, meals: [] };

/** Stored plans, with the place of a day as the editor names it and as an assistant does. */
type DayPatch = (day: UnknownRecord) => UnknownRecord;
/**
 * Each draw is the stored plan, the editor's key for the day, and a function that wraps a patch
 * for that day. The editor counts from zero and the assistant from one, so `day:2` is `dayNumber:
 * 3`, also where the stored days carry no number. A date's own targets are reached through
 * `overrides`.
 */
const dayPlans = fc.oneof(
  fc.tuple(
    fc.oneof(
      storedDay.map((day) => ({ type: 'single-day', day_templates: [], ...day })),
      fc.constant<UnknownRecord>(older),
    ),
    oneOf('root'),
    oneOf<DayPatch>((day) => day),
  ),
  fc.tuple(
    fc
      .array(storedDay, { minLength: 7, maxLength: 7 })
      .chain((days) =>
        oneOf<UnknownRecord>(
          { type: 'weekly-pattern', days },
          { type: 'custom-daily', days },
          { type: 'custom-daily', days: days.map((day, n) => ({ ...day, dayNumber: n + 1 })) },
        ),
      ),
    oneOf('day:2'),
    oneOf<DayPatch>((day) => ({ days: [{ dayNumber: 3, ...day }] })),
  ),
  fc.tuple(
    storedDay.map((day) => ({ calories: 1, overrides: [{ date: '2031-01-05', ...day }] })),
    oneOf('date:2031-01-05'),
    oneOf<DayPatch>((day) => ({ calories: 1, overrides: [{ date: '2031-01-05', ...day }] })),
  ),
);

// Compares whole days, not just the edited one, so a change that spilled into a neighbouring day
// would fail too.
it('changes of a day what the plan editor changes', async () => {
  const targets = some({
    calories: amounts,
    protein: amounts,
    fat: amounts,
    fiber: amounts,
    water: amounts,
  });
  await fc.assert(
    fc.asyncProperty(
      dayPlans,
      targets,
      fc.boolean(),
      async ([stored, key, patchOf], said: UnknownRecord, dropsMeal) => {
        const draft = readDraft('plan', { name: 'Plan', data: stored });
        const day = draft.days.find((each) => each.key === key);
        // A meal can only be dropped where the day has some; other draws are thrown away.
        fc.pre(!dropsMeal || Boolean(day?.meals.length));
        // Calories always take part: where none are said, the day's present figure is typed again.
        // They stand last in `TARGETS`, so they are set after the other edits. With 2000 stored
        // and only protein said, the protein is applied first and then 2000.
        const edited = editDraftDay(draft, key, ({ macros, meals }) => ({
          // The editor computes the calories, unless they are typed as well.
          macros: TARGETS.filter(([name]) => name in { calories: 0, ...said }).reduce(
            (now, [name, field]) =>
              applyMacroEdit(
                now,
                field,
                Number(said[name] ?? macros.calories),
                isCaloriesTypedByHand(now),
              ).macros,
            macros,
          ),
          meals: dropsMeal ? meals.filter(({ id }) => id !== 'a') : meals,
        }));
        // The list of meals names those that stay, so leaving out `a` removes it, and `b` needs
        // nothing but its id. Without a dropped meal the list isn't mentioned at all.
        const patch = patchOf({ ...said, ...(dropsMeal && { meals: [{ id: 'b' }] }) });
        const source = { rowOf: async () => ({}) };
        // A refusal is accepted only when no calories were said; refusing a patch that does say
        // them fails on the next check.
        const merged = await unlessRefused(mergePlanData(stored, patch, source));
        // What the editor would compute is said.
        if (!merged) return void expect(said).not.toHaveProperty('calories');
        // Read as the editor shows it: it numbers no days, and leaves out what has no value.
        const shown = (plan: unknown) =>
          readDraft('plan', { data: JSON.stringify(plan) }).days.map(({ macros, meals }) => ({
            macros,
            meals: meals.map(({ [WIRE_RAW]: _, ...meal }) => meal),
          }));
        expect(shown(merged)).toEqual(shown(draftColumns(edited).data));
      },
    ),
  );
});

/**
 * The food that an exchange brings in. The editor picks this very row, and the lookup on the
 * assistant's side returns it as well.
 */
const TOFU = { id: 'tofu', name: 'Tofu', source: 'custom', energy_kcal: 120, protein_g: 12 };
const nutrients = { calories: 300, protein_g: 30, carbs_g: 0, fat_g: 9, fiber_g: 0 };
const basis = { ...nutrients, serving_size_g: 50 };

it('changes of a meal what the plan editor changes', async () => {
  // The first food has the same figures at 100 g as its basis, 300 kcal. By that measure 50 g
  // would be 150, but the last one is stored with 151, and both sides must treat such a rounded
  // figure alike. The food in `Stück` has no basis to compute from.
  const food = oneOf<UnknownRecord>(
    { quantity: 100, unit: 'g', ...nutrients, basis },
    { quantity: 2, unit: 'serving', ...nutrients, basis, notes: 'Gedünstet' },
    { quantity: 3, unit: 'Stück', ...nutrients, brand: 'B' },
    // As another app has rounded them.
    { quantity: 50, unit: 'g', ...nutrients, calories: 151, basis },
  );
  const edits = fc.array(fc.tuple(food, oneOf('keep', 'drop', 'less', 'swap')), { minLength: 1 });
  await fc.assert(
    fc.asyncProperty(edits, async (list) => {
      // The id is the position in the list, which lets the editor's side find the edit for an
      // entry by its id.
      const foods = list.map(([columns], n) => ({ id: `${n}`, food_id: 'rice', ...columns }));
      const stored = {
        type: 'single-day',
        calories: 2000,
        meals: [{ id: 'a', foods }, { id: 'b' }],
      };
      const picked = entryFromPick(TOFU, 70, 'g');
      const edited = editDraftDay(readDraft('plan', { data: stored }), 'root', ({ meals }) => ({
        meals: meals.map((meal) => ({
          ...meal,
          foods: meal.foods?.flatMap((entry) => {
            const edit = list[Number(entry.id)]?.[1];
            if (edit === 'drop') return [];
            // The exchanged food takes over the id of the entry it replaces, as the assistant also
            // names that entry with a new `food_ref`.
            if (edit === 'swap') return { ...picked, id: entry.id };
            return edit === 'less' ? withQuantity(entry, 1) : entry;
          }),
        })),
      }));
      // What is kept is said again with its stored quantity and unit, which must not make its
      // figures be computed anew in another way than the editor does. What is dropped is simply
      // missing from the list.
      const said = foods.flatMap(({ id, ...columns }, n) => {
        const { quantity, unit } = asRecord(columns);
        const edit = list[n]?.[1];
        if (edit === 'drop') return [];
        if (edit === 'swap') return { id, food_ref: 'tofu', quantity: 70, unit: 'g' };
        return { id, quantity: edit === 'less' ? 1 : Number(quantity), unit: String(unit) };
      });
      const patch = { meals: [{ id: 'a', foods: said }, { id: 'b' }] };
      const merged = await mergePlanData(stored, patch, { rowOf: async () => TOFU });
      // Only what an entry shows is compared, with its notes taken from the raw stored form. Other
      // raw fields may differ.
      const shown = (data: unknown) =>
        readDraft('plan', { data }).days[0]?.meals.map(({ foods }) =>
          (foods ?? []).map(({ id, foodId, quantity, unit, macros, [WIRE_RAW]: raw }) => [
            ...[id, foodId, quantity, unit, macros, raw?.notes],
          ]),
        );
      const expected = shown(draftColumns(edited).data);
      expect(shown(merged)).toEqual(expected);
    }),
  );
});

type Item = TableRow<'supplement_plan_items'>;

const METRICS = [
  { id: 'a', metric_key: 'body_weight', unit: 'kg' },
  { id: 'b', metric_key: 'steps', unit: 'steps' },
  { id: 'c', metric_key: 'waist_cm', unit: 'cm' },
];

/**
 * The rows around the one being changed, as the steps look them up: its client, its plan and the
 * library. Of the two machines only `stack` shows its load in levels, which the test on entries
 * relies on to tell one scale from another.
 */
const PARENTS: Record<string, UnknownRecord[]> = {
  client_contracts: [{ id: 'contract', client_id: 'client' }],
  supplement_plans: [{ id: 'plan', user_id: 'client', start_date: '2026-01-01', status: 'active' }],
  progress_metrics: METRICS,
  workout_plans: [
    {
      ...{ id: 'plan', client_contract_id: 'contract', start_date: '2026-01-01' },
      published_at: '2026-01-01T09:00:00Z',
    },
  ],
  workouts: [{ id: 'workout', workout_plan_id: 'plan', name: 'A' }],
  exercises: [
    { id: 'squat', name: 'Kniebeuge' },
    { id: 'press', name: 'Beinpresse' },
  ],
  exercise_equipment: [
    { exercise_id: 'squat', equipment_id: 'rack' },
    { exercise_id: 'press', equipment_id: 'rack' },
  ],
  equipment_variants: [
    { id: 'bar', name: 'Stange', equipment_id: 'rack' },
    { id: 'stack', name: 'Turm', equipment_id: 'rack', load_display_unit: 'level' },
  ],
};

/** Undefined for what is refused, which must be told from a failure. */
const unlessRefused = <Result>(result: Promise<Result>): Promise<Result | undefined> =>
  result.catch((error) => {
    if (error instanceof AiError && error.code === 'invalid_input') return undefined;
    throw error;
  });

/** The row after an approved change; undefined where that is refused. */
async function changed<Row extends object>(
  action: AiAction,
  table: string,
  row: Row,
  payload: UnknownRecord,
): Promise<Row | undefined> {
  // A copy as a plain record, so the steps work on an object of their own and `row` can still be
  // laid under their values at the end.
  const stored: UnknownRecord = Object.fromEntries(Object.entries(row));
  const steps = await unlessRefused(
    stepsBesideRows(
      { table, row: stored },
      (name) => (name === table ? [stored] : (PARENTS[name] ?? [])),
      (targetRef) => ({ action, payload, targetRef }),
    ),
  );
  // Only the first step counts. Columns it doesn't name keep their stored values, and an empty
  // list of steps gives the row back unchanged.
  return steps && { ...row, ...steps[0]?.values };
}

it('changes of a supplement what its form changes, and takes no figure over to another one', async () => {
  const stored = some({
    amount: oneOf(1, 400),
    unit: oneOf('capsules', 'mg'),
    dosage: oneOf('200 mg'),
    comment: oneOf('Zum Essen'),
    scheduled_times: oneOf(['08:00']),
  });
  // Empty text stands for a cleared field. The name has none, so it is only ever changed to
  // another name.
  const texts = {
    name: oneOf('Neu'),
    amount: oneOf('2', ''),
    unit: oneOf('Kapseln', 'mg', ''),
    dosage: oneOf('300 mg', ''),
    comment: oneOf('Abends', ''),
  };
  // Either some fields or all of them: the second form makes edits of every field at once common,
  // which optional keys alone would seldom give.
  const typed = fc.oneof(some(texts), fc.record(texts));
  await fc.assert(
    fc.asyncProperty(stored, typed, async (columns, texts) => {
      const row: Item = { id: 'item', plan_id: 'plan', name: 'Alt', ...columns };
      // Empty text becomes null. For the amount, `'2'` becomes 2, while `''` becomes 0 and then
      // null as well.
      const payload = Object.fromEntries(
        Object.entries(texts).map(([name, text]) => [
          name,
          name === 'amount' ? Number(text) || null : text || null,
        ]),
      );
      const after = await changed('supplement_item', 'supplement_plan_items', row, payload);
      if (!after) return;
      const formOf = (item: Item) => toItemForm(toPlanItemView(item), 'de');
      // Both sides are brought through the form and back into columns, so only differences the
      // form itself would keep are counted.
      expect(itemPayload(formOf(after), 'plan')).toEqual(
        itemPayload({ ...formOf(row), ...texts }, 'plan'),
      );
      // No figure stays that would be one of another supplement or unit.
      const isOther = after.name !== row.name || after.unit !== row.unit;
      // Reached only for an accepted change. If 400 mg were turned into capsules without naming an
      // amount, 400 would now count capsules, so a change like that must have been refused before
      // this point.
      expect(isOther && row.amount && !('amount' in texts)).toBeFalsy();
    }),
    { numRuns: 500 },
  );
});

const bodyMetrics = [[], ['body_weight'], ['waist_cm', 'body_weight']];

it('changes of a goal what its form changes', async () => {
  const common = { start_value: oneOf(90, '90.00', 0), current_value: oneOf(85, '85.5') };
  // Linked metrics are drawn as null, as a bare key and as a JSON list, and start values as a
  // number, as text and as zero. The second kind of goal sums over a window of days.
  const stored = fc.oneof(
    fc.record({
      ...common,
      unit: oneOf('kg'),
      linked_metric_keys: oneOf(null, 'body_weight', '["waist_cm","body_weight"]'),
      reducer: oneOf('latest', null),
    }),
    fc.record({
      ...common,
      unit: oneOf('steps'),
      linked_metric_keys: oneOf('["steps"]'),
      reducer: oneOf('sum'),
      reducer_window_days: oneOf(1, 7),
    }),
  );
  const typed = some({
    title: oneOf('Neu'),
    target_value: oneOf('70'),
    start_value: oneOf('95'),
    deadline: oneOf('2032-01-01'),
    linked_metric_keys: oneOf(...bodyMetrics, ['steps']),
  });
  await fc.assert(
    fc.asyncProperty(stored, typed, async (columns, edits) => {
      const row: TableRow<'client_goals'> = {
        ...{ id: 'goal', user_id: 'client', title: 'Alt', category: 'progress' },
        ...{ target_value: 80, deadline: '2031-01-01', ...columns },
      };
      const initial = goalValues(row);
      const draft = { ...initial, ...edits };
      // The first key decides which metric a goal follows. Going from `["waist_cm","body_weight"]`
      // to `['body_weight']` changes it; reordering nothing and only adding a second key does not.
      const [key] = draft.linked_metric_keys;
      const linked = METRICS.find(({ metric_key }) => metric_key === key);
      const isOther = linked && key !== initial.linked_metric_keys[0];
      // A goal that turns to another metric takes the reducer and window that the form prefills
      // for it. Otherwise, or where the prefill leaves one undefined, the draft's own value
      // stands.
      const { reducer = draft.reducer, reducer_window_days = draft.reducer_window_days } = isOther
        ? prefillFromMetric(draft, {}, { ...linked, latest: null }, false)
        : {};
      const { start_value } = draft;
      // Its form shows the value of the former metric, to be corrected.
      const begins = isOther && start_value !== initial.start_value;
      // If the metric changes and a new start is typed, the current value follows it: a start
      // moved from 90 to 95 also expects 95 as current. Without a new start the draft's value
      // stays.
      const current_value = begins ? start_value : draft.current_value;
      const values = { ...draft, current_value, reducer, reducer_window_days };
      // Title, category and unit are said even when unchanged, and the figures go in as numbers
      // where the form has text.
      const said = { ...edits, title: values.title, category: values.category, unit: values.unit };
      const after = await changed('goals', 'client_goals', row, {
        ...{ ...said, deadline: values.deadline, entry_date: '2030-01-01' },
        ...{ start_value: Number(values.start_value), target_value: Number(values.target_value) },
      });
      // A refused change is passed over without a comparison.
      if (after)
        expect(goalValues(after)).toEqual(
          goalValues({ ...row, ...goalChanges(values, initial, row) }),
        );
    }),
    { numRuns: 300 },
  );
});

// The last column is what remains of the fixed dates once the rhythm changes: a supplement keeps
// them, a workout loses them.
it.each([
  // Its client is asked for a dose on the fixed dates as well: the form leaves them to the phone.
  ['supplement_item', 'supplement_plan_items', 'rrule_string', ['2031-01-05']],
  ['workout_session', 'workouts', 'rrule', []],
] as const)(
  '%s changes the rhythm, and the rest stays as it was',
  async (...[action, table, column, dates]) => {
    const [rule, other] = ['FREQ=DAILY', 'FREQ=WEEKLY'];
    const stored = some({
      [column]: oneOf(rule),
      specific_dates: oneOf(['2031-01-05']),
      notes: oneOf('x'),
    });
    await fc.assert(
      fc.asyncProperty(stored, some({ [column]: oneOf(other) }), async (columns, rhythm) => {
        // Carries the parent's key for both tables, so one row serves either case.
        const row: UnknownRecord = {
          ...{ id: 'row', name: 'A', plan_id: 'plan', workout_plan_id: 'plan' },
          ...columns,
        };
        // Naming only the unchanged `name` must leave the whole row alone. The dates are expected
        // to change only if a rhythm was said and the row had dates to begin with.
        expect(await changed(action, table, row, { name: 'A', ...rhythm })).toEqual({
          ...row,
          ...rhythm,
          ...(column in rhythm && 'specific_dates' in row && { specific_dates: dates }),
        });
      }),
    );
  },
);

/**
 * Reps run from the given start to nine above it. Stored sets start at 1 and patches at 20, so
 * reps of 1 to 10 can't be mistaken for ones of 20 to 29.
 */
const figures = (from: number) =>
  fc.record(
    {
      reps: fc.integer({ min: from, max: from + 9 }),
      weight_kg: fc.integer({ min: from, max: 99 }),
    },
    { requiredKeys: ['reps'] },
  );
/**
 * Compares activities by their canonical type, so a stored `RUNNING` and a said `running` are one
 * movement and not an exchange.
 */
const movementOf = ({ exercise_id, activity_type }: UnknownRecord) =>
  exercise_id ?? canonicalActivityType(activity_type);
const twoSets = (from: number) => fc.tuple(figures(from), figures(from));

it('changes of an entry what is named, and takes no figure over to another exercise or scale', async () => {
  const entries = fc.oneof(
    some({ notes: oneOf('Tief'), equipment_variant_id: oneOf('bar', 'stack') }).map((columns) => ({
      ...{ kind: 'exercise', exercise_id: 'squat' },
      ...columns,
    })),
    some({ notes: oneOf('Locker') }).map((columns) => ({
      ...{ kind: 'activity', activity_type: 'RUNNING' },
      ...columns,
    })),
  );
  // The three groups keep a single payload from naming both an exercise and an activity, though
  // either may meet a stored entry of the other kind.
  const said = fc.oneof(
    some({ kind: oneOf('exercise'), exercise_id: oneOf('squat', 'press'), notes: oneOf('Neu') }),
    some({ equipment_variant_id: oneOf('bar', 'stack', null), exercise_id: oneOf('press') }),
    some({ kind: oneOf('activity'), activity_type: oneOf('running', 'rowing') }),
  );
  const sets = fc.option(twoSets(20), { nil: undefined });
  await fc.assert(
    fc.asyncProperty(entries, twoSets(1), said, sets, async (columns, before, named, patch) => {
      const row: UnknownRecord = {
        ...{ id: 'entry', workout_id: 'workout', order_index: 0, equipment_variant_id: null },
        ...columns,
        prescription: { sets: before },
      };
      // Exercise and machine are said by reference, so their ids are taken out of the plain
      // columns. A machine of null is passed on as null, to clear it, while an undefined one is
      // left out of the payload.
      const { exercise_id, equipment_variant_id: machine, ...plain }: UnknownRecord = named;
      const steps = await unlessRefused(
        stepsBesideRows(
          { table: 'workout_exercises', row },
          (name) => (name === 'workout_exercises' ? [row] : (PARENTS[name] ?? [])),
          (targetRef, libraryRef) => ({
            action: 'workout_entry',
            targetRef,
            payload: {
              ...plain,
              ...(exercise_id
                ? { exercise_ref: libraryRef('exercises', String(exercise_id)) }
                : {}),
              ...(machine !== undefined && {
                equipment_variant_ref: machine && libraryRef('equipment_variants', String(machine)),
              }),
              ...(patch && { prescription: { sets: patch } }),
            },
          }),
        ),
      );
      const [step, removed] = steps ?? [];
      if (!step) return;
      // An entry may be changed in place or replaced by a new row plus a removal. A created step
      // holds the whole row; otherwise its values go over the stored one.
      const after = step.operation === 'create' ? step.values : { ...row, ...step.values };
      expect(after).toMatchObject(named);
      const isActivity = row.activity_type && after.activity_type;
      // Notes that nobody named stay with the same movement, and also when one activity replaces
      // another. For an exchanged exercise they are not checked.
      const isKept = !named.notes && (isActivity || movementOf(after) === movementOf(row));
      if (isKept) expect(after.notes).toBe(row.notes);
      // The trainer sees which one goes, and of which day.
      const name = row.exercise_id ? /^Kniebeuge.* · A$/ : /^Laufen · A$/;
      if (removed) expect(removed.label).toMatch(name);
      const isSame = movementOf(after) === movementOf(row);
      const isLevel = (id: unknown) => id === 'stack';
      // Weights in kilograms and in levels can't be compared. Moving between `stack` and `bar`, or
      // between `stack` and no machine, changes the scale.
      const isRescaled = isLevel(after.equipment_variant_id) !== isLevel(row.equipment_variant_id);
      // For the same movement, 5 reps with 40 kg on the bar keep only the 5 reps on `stack`,
      // unless the patch names a new weight.
      const kept = before.map(({ weight_kg, ...set }) =>
        weight_kg === undefined || isRescaled ? set : { ...set, weight_kg },
      );
      // For another movement, sets that are named replace the old ones entirely. Where none are
      // named, an activity passes on its sets whole, but an exercise only the number of reps.
      const exchanged = patch ?? (isActivity ? before : before.map(({ reps }) => ({ reps })));
      const expected = isSame ? kept.map((set, n) => ({ ...set, ...patch?.[n] })) : exchanged;
      expect(asRecord(after.prescription).sets).toEqual(expected);
    }),
    { numRuns: 500 },
  );
});

it('leaves each exercise its place, whatever is exchanged, moved or added beside it', async () => {
  const workout = { id: 'workout', workout_plan_id: 'plan', name: 'A' };
  // `a` to `d` are the stored exercises, `e` to `h` their replacements by position, and `x` the
  // added one, so the final order can be read as a word.
  const exercises = [...'abcdefghx'].map((id) => ({ id, name: id }));
  const sets = { prescription: { sets: [{ reps: 9 }] } };
  await fc.assert(
    fc.asyncProperty(
      // Colleagues may have added two at the same place.
      fc.array(fc.nat(9), { minLength: 2, maxLength: 4 }).map((places) => places.sort()),
      fc.array(fc.boolean(), { minLength: 4, maxLength: 4 }),
      fc.option(fc.tuple(fc.nat(3), fc.nat(3))),
      fc.boolean(),
      async (places, exchanged, move, isAdded) => {
        // Two rows may share an `order_index`; the rising `created_at` still tells them apart by
        // age.
        const rows = places.map((order_index, n) => ({
          ...{ id: `${n}`, workout_id: 'workout', order_index, created_at: `2026-01-0${n + 1}` },
          ...{ exercise_id: 'abcd'[n], ...sets },
        }));
        // There are at most four rows, so index 9 finds nothing and stands for no move. A drawn
        // index past the end does the same.
        const [from, to] = [rows[move?.[0] ?? 9], rows[move?.[1] ?? 9]];
        const isMoved = from && to && from.order_index !== to.order_index;
        // The rows are handed over in reverse, so the steps can't get the order right merely by
        // keeping the one they receive.
        const steps = await stepsBesideRows(
          { table: 'workouts', row: workout },
          (name) =>
            ({ workouts: [workout], workout_exercises: rows.toReversed(), exercises })[name] ??
            PARENTS[name] ??
            [],
          (targetRef, libraryRef, refOf) => {
            // A moved entry only says the place of the one it moves to. Entries that are neither
            // moved nor exchanged send nothing but their reference.
            const entries = rows.map((row, n) => ({
              entry_ref: refOf('workout_exercises', row),
              ...(exchanged[n] && {
                ...sets,
                exercise_ref: libraryRef('exercises', `${'efgh'[n]}`),
              }),
              ...(isMoved && row === from && { order_index: to.order_index }),
            }));
            const added = isAdded ? [{ ...sets, exercise_ref: libraryRef('exercises', 'x') }] : [];
            const payload = { name: 'A', entries: [...entries, ...added] };
            return { action: 'workout_session', targetRef, payload };
          },
        );
        const after = new Map<string, UnknownRecord>(rows.map((row) => [row.id, row]));
        // Replays the steps on the stored rows. A step without `targetId` goes by its own id, and
        // the late `created_at` is only a default: a row that exists keeps its own, while a new
        // one counts as the youngest.
        for (const { table, id, targetId = id, operation, values } of steps) {
          if (table !== 'workout_exercises') continue;
          if (operation === 'delete') after.delete(targetId);
          else after.set(targetId, { created_at: '2031', ...after.get(targetId), ...values });
        }
        const names = rows.map((_, n) => (exchanged[n] ? 'efgh' : 'abcd')[n]);
        if (isMoved) {
          // The expected order: moving down puts an entry behind the last one at the target place,
          // moving up before the first. With places 0, 1, 1, 2, moving `a` to 1 gives `bcad`, and
          // moving `d` to 1 gives `adbc`. Both positions come from the rows before the removal,
          // which is what makes the downward case land behind.
          const [name] = names.splice(rows.indexOf(from), 1);
          const later = rows.findLastIndex(({ order_index }) => order_index === to.order_index);
          const first = rows.findIndex(({ order_index }) => order_index === to.order_index);
          names.splice(from.order_index < to.order_index ? later : first, 0, name);
        }
        const order = inEntryOrder([...after.values()]).map(({ exercise_id }) => exercise_id);
        expect(order.join('')).toBe([...names, ...(isAdded ? 'x' : '')].join(''));
      },
    ),
    { numRuns: 300 },
  );
});

it('exchanges an activity as the workout editor does, but for its sets', async () => {
  const extras = some({
    ...{ activity_choices: oneOf(['running', 'rowing']), weekly_sessions: oneOf(3) },
    ...{ supersetId: oneOf('superset-A'), program_context: oneOf({ week: 1 }) },
  });
  await fc.assert(
    fc.asyncProperty(
      extras,
      oneOf('cycling', 'running_treadmill'),
      async (columns, activity_type) => {
        const prescription = { sets: [{ duration_seconds: 1800 }], ...columns };
        const activity = { id: 'entry', workout_id: 'workout', order_index: 0, kind: 'activity' };
        const row = { ...activity, activity_type: 'running', prescription };
        const payload = { activity_type, prescription: { sets: [{ duration_seconds: 900 }] } };
        const after = await changed('workout_entry', 'workout_exercises', row, payload);
        // The editor's side works on the same row, turned into the days of a structure as its
        // screen holds them.
        const days = planDays([{ id: 'workout' }], [row]);
        let screen: WorkoutStructure = { name: '', description: null, days, rules: [], root: null };
        // The operations hand over a function from the old structure to the new one. Keeping its
        // result in `screen` stands in for the editor's state.
        structureOperations((change) => {
          screen = change(screen);
        }).setActivityType('workout', 'entry', activity_type);
        const [entry] = screen.days[0]?.exercises ?? [];
        // Whatever the editor keeps or drops beside the sets must be the same here. The sets come
        // from the payload, since the assistant named new ones.
        expect(after?.prescription).toEqual({ ...entry?.prescription, ...payload.prescription });
      },
    ),
  );
});

it.each<[AiAction, string, UnknownRecord, string]>([
  // No app asks for a nutrition plan on some days only.
  ['nutrition_plan', 'nutrition_plans', { rrule_string: 'FREQ=WEEKLY;BYDAY=MO' }, 'rrule_string'],
  ['supplement_item', 'supplement_plan_items', { rrule_string: 'FREQ=DAILY;COUNT=10' }, 'UNTIL'],
  [
    'workout_entry',
    'workout_exercises',
    { prescription: { sets: [{}], fields: [{ key: 'weight_kg' }] } },
    'ohne Einheit',
  ],
])('%s refuses what would come to nothing: %j', async (action, table, payload, message) => {
  // Has the parent's key for each of the three tables, so that the refusal comes from the payload
  // and not from a row that can't be placed.
  const row = { id: 'row', plan_id: 'plan', workout_id: 'workout', user_id: 'client' };
  const steps = stepsBesideRows(
    { table, row },
    (name) => (name === table ? [row] : (PARENTS[name] ?? [])),
    (targetRef) => ({ action, payload, targetRef }),
  );
  // The text is matched as a part of the error's message, so any other failure doesn't pass for
  // the refusal.
  await expect(steps).rejects.toThrow(message);
});

it('names on the card of a day what takes its place', async () => {
  const [row = {}] = PARENTS.workouts ?? [];
  const day = { date: '2031-05-05', scope: 'day', action: 'replace' };
  const [step] = await stepsBesideRows(
    { table: 'workouts', row },
    (name) => PARENTS[name] ?? [],
    (item_ref) => ({ action: 'schedule_change', payload: { ...day, item_ref } }),
  );
  expect(step?.label).toBe('2031-05-05 · A');
  // A skipped day names no workout in its payload. The label still has to say which one is
  // dropped, which here follows from a daily rhythm in a plan that began on 1 January 2026.
  const daily = { id: 'daily', workout_plan_id: 'plan', name: 'Lauf', rrule: 'FREQ=DAILY' };
  const [skipped] = await stepsBesideRows(
    { table: 'workouts', row },
    (name) => (name === 'workouts' ? [daily] : (PARENTS[name] ?? [])),
    () => ({ action: 'schedule_change', payload: { ...day, date: '2026-05-05', action: 'skip' } }),
  );
  expect(skipped?.label).toBe('2026-05-05 · entfällt: Lauf');
});
