/*
 * Checks the merging of an assistant's partial changes into stored prescriptions and nutrition
 * plans, and the comparison of a value sent with the one the server returns. Most cases are tables
 * in which a stored value and a patch lead either to a merged result or to a fragment of the
 * German refusal. The prescription cases call mergePrescription directly. The nutrition cases
 * share one week of seven equal days and one source that stands for the catalogue.
 */
import { ACTION_PAYLOADS } from '@shared/ai/action-payloads';
import type { DataPatch, FoodPatch } from '@shared/ai/payloads/nutrition';
import type { UnknownRecord } from '@shared/core/guards';
import { describe, expect, it } from 'vitest';
import { matchesServerField } from '../server-fields';
import { emptyPlan, mergePlanData } from './nutrition-data';
import { mergePrescription } from './prescription';

// Sets are matched by position: an empty object keeps the old set in that place, and a place that
// the patch does not list is dropped.
describe('a prescription patch', () => {
  // The range is in camel case here while the patches write reps_min and reps_max, so these cases
  // also cover the change between the two spellings.
  const old = {
    supersetId: 's',
    sets: [{ reps: 12, repsMin: 8, repsMax: 12, is_warmup: true, weight_kg: 40 }, { reps: 5 }],
  };

  // In the first case reps follows the new upper end, from 12 to 9, while the weight of 40 stays.
  // In the third, is_amrap switches off is_warmup, and the old lower end of 8 lives on as
  // reps_min.
  it.each([
    [
      { reps_min: 6, reps_max: 9 },
      { reps: 9, weight_kg: 40 },
    ],
    [{ reps: 5, reps_min: null, reps_max: null }, { reps: 5 }],
    [{ is_amrap: true }, { is_amrap: true, is_warmup: false, reps_min: 8 }],
  ])('%j is merged over the old set and drops the others', (set, expected) => {
    // The second entry is empty, so the set with 5 reps has to survive. The supersetId does too,
    // although the patch never names it.
    expect(mergePrescription(old, { sets: [set, {}] })).toMatchObject({
      supersetId: 's',
      sets: [expected, { reps: 5 }],
    });
  });

  // Each patch is judged together with what it leaves standing: a lower end of 13 exceeds the kept
  // upper end of 12, and removing the upper end alone leaves a lower end of 8 without a partner.
  it.each([
    [{ reps_min: 13 }, 'Wiederholungsbereich'],
    [{ reps_max: null }, 'Wiederholungsbereich'],
    [{ is_amrap: true, is_failure: true }, 'gegenseitig ausschließend'],
  ])('%j is refused', (set, message) => {
    expect(() => mergePrescription(old, { sets: [set, {}] })).toThrow(message);
  });

  const [warmup, light, heavy] = [
    { reps: 10, weight_kg: 40, is_warmup: true },
    { reps: 8, reps_min: 6, reps_max: 8, weight: 90, rest_seconds: 90 },
    { reps: 5, weight_kg: 100, rest_seconds: 120 },
  ];
  // Sets without reps or weight show that what a new set must name depends on the sets already
  // there: pace here, weight_kg for the lifted ones.
  const paced = { duration_seconds: 60, pace: 240 };
  const work = { reps: 5, weight_kg: 100 };
  // An entry beyond the old sets makes a new one and has nothing to inherit, so an empty one is
  // refused. With two old sets, a third entry of only 8 reps is refused for want of weight_kg.
  it.each([
    // The last ones go, whatever was before them.
    [
      [warmup, light, heavy],
      [{}, {}],
      [warmup, light],
    ],
    [
      [warmup, light, heavy],
      [{}, { weight_kg: 95 }],
      [warmup, { reps: 8, weight_kg: 95 }],
    ],
    [
      [light, heavy],
      [{}, {}, work],
      [light, heavy, work],
    ],
    [[light, heavy], [{}, {}, {}], 'was ein neuer Satz verlangt'],
    [[light, heavy], [{}, {}, { reps: 8 }], 'auch weight_kg.'],
    [[paced, paced], [{}, {}, { duration_seconds: 90 }], 'auch pace'],
    [[], [{}, {}], 'was ein neuer Satz verlangt.'],
  ])('makes of the sets %j with %j: %j', (sets, patch, expected) => {
    // The call is wrapped in a function because toThrow has to run it itself; a direct call would
    // throw before the expectation exists.
    const merged = () => mergePrescription({ sets }, { sets: patch }).sets;
    if (typeof expected === 'string') expect(merged).toThrow(expected);
    else expect(merged()).toMatchObject(expected);
  });

  // A patch that brings its own fields replaces the stored metrics list; with both kept, the entry
  // would have two lists of what to record.
  it('leaves one list of the metrics that an entry asks for', () => {
    const fields = [{ key: 'grip', label: 'Griff' }];
    const stored = { sets: [{ reps: 5 }], metrics: ['rir'] };
    expect(mergePrescription(stored, { sets: [{}], fields })).not.toHaveProperty('metrics');
  });

  // The mini-sets add up to 5 + 4 + 3 = 12. Repeating 12 beside a new weight is accepted, while 20
  // would contradict them and is refused.
  it('leaves the reps of a rest-pause set to its mini-sets', () => {
    const rest_pause_config = { rest_seconds: 20, target_reps: [5, 4, 3] };
    const restPause = { reps: 12, is_rest_pause: true, rest_pause_config };
    const merged = (set: UnknownRecord) =>
      mergePrescription({ sets: [restPause] }, { sets: [set] });
    const change = { reps: 12, weight_kg: 50 };
    expect(merged(change).sets).toEqual([{ ...restPause, ...change }]);
    expect(() => merged({ reps: 20 })).toThrow('Mini-Sätzen');
  });

  // The old weight, rpe and tempo go once the patch gives the same targets under other keys. The
  // rest of 90 stays because the patch does not mention it. Here toEqual is needed, as
  // toMatchObject would overlook a leftover key.
  it('leaves no other target under the name of the metric, as other apps write it', () => {
    const sets = [{ reps: 5, weight: 60, rpe: 9, rest: 90, tempo: '3-1-1-0' }];
    const tempo = { tempo_down: 4, pause_bottom: 0, tempo_up: 1, pause_top: 0 };
    const patch = { weight_kg: 40, expected_rpe: 7, ...tempo };
    expect(mergePrescription({ sets }, { sets: [patch] })).toEqual({
      sets: [{ reps: 5, rest: 90, ...patch }],
    });
  });

  // The text 3-1-1-0 is read as down, bottom, up and top. Changing only the first phase to 5 gives
  // 5, 1, 1, 0, the same as for a set that already stores four fields.
  it('changes one phase of a tempo, also of one that another app has written', () => {
    const merged = (set: UnknownRecord) =>
      mergePrescription({ sets: [set] }, { sets: [{ tempo_down: 5 }] }).sets;
    const phases = { tempo_down: 5, pause_bottom: 1, tempo_up: 1, pause_top: 0 };
    expect(merged({ tempo: '3-1-1-0' })).toEqual([phases]);
    expect(merged({ ...phases, tempo_down: 3 })).toEqual([phases]);
  });

  // The old id is stored as superset_id and the new one as supersetId. Only the latter may remain,
  // or the entry would belong to two supersets.
  it('leaves one superset, whatever it was called', () => {
    const stored = { superset_id: 'A', sets: [{ reps: 5 }] };
    const supersetId = 'superset-B';
    const merged = mergePrescription(stored, { supersetId, sets: [{ reps: 5 }] });
    expect(merged).toEqual({ supersetId, sets: [{ reps: 5 }] });
  });
});

describe('a nutrition patch', () => {
  // Whatever the table and reference, this returns the same row with 370 kcal, which counts per
  // 100 g: 200 g make 740 and 50 g make 185.
  const source = { rowOf: async () => ({ id: 'oats', name: 'Hafer', energy_kcal: 370 }) };
  // The first food has a basis from which it can be worked out in another unit. The second has
  // none, so only its quantity can be scaled.
  const foods = [
    { id: 'based', quantity: 100, unit: 'g', calories: 200, basis: { calories: 200 } },
    { id: 'plain', quantity: 2, unit: 'Stück', calories: 150 },
  ];
  // The days carry no dayNumber on purpose: a weekly pattern is numbered by position, so patching
  // day 3 has to reach index 2.
  const week = {
    type: 'weekly-pattern',
    days: Array.from({ length: 7 }, () => ({ calories: 2000, meals: [{ id: 'm', foods }] })),
  };
  const onDay3 = (...patched: FoodPatch[]): DataPatch => ({
    days: [{ dayNumber: 3, meals: [{ id: 'm', foods: patched }] }],
  });

  // Halving 100 g turns 200 kcal into 100, and going from 2 to 3 pieces turns 150 into 225. The
  // patched meal ends up with only the named food, since a list in a patch replaces the old one.
  it.each([
    [{ id: 'based', quantity: 50, unit: 'g' }, 100],
    [{ id: 'plain', quantity: 3, unit: 'Stück' }, 225],
    [{ id: 'new', food_ref: 'r', quantity: 200, unit: 'g' }, 740],
  ])('%j changes only its day', async (food, calories) => {
    const days = week.days.map((day, index) =>
      index === 2 ? { calories: 2000, meals: [{ foods: [{ id: food.id, calories }] }] } : day,
    );
    expect(await mergePlanData(week, onDay3(food), source)).toMatchObject({ days });
  });

  // Day 7 is said first and the calories are 1000 times the day number, so a merge by position
  // instead of by number would put 7000 on day 1.
  it('gives a new plan all its days', async () => {
    const days = [7, 1, 2, 3, 4, 5, 6].map((n) => ({ dayNumber: n, calories: 1000 * n }));
    const patch = { type: 'weekly-pattern', days } as const;
    const byNumber = days.toSorted((a, b) => a.dayNumber - b.dayNumber);
    expect(await mergePlanData(emptyPlan(patch), patch, source)).toEqual({
      type: 'weekly-pattern',
      days: byNumber,
    });
  });

  // Seven entries are not enough when 6 occurs twice, because day 7 is then missing. Without a
  // type the plan counts as single-day, which takes no days.
  it.each([
    ['weekly-pattern', [1, 2, 3, 4, 5, 6], 'sieben eindeutige Tage'],
    ['weekly-pattern', [1, 2, 3, 4, 5, 6, 6], 'sieben eindeutige Tage'],
    ['custom-daily', [], 'mindestens einen Tag'],
    ['custom-daily', [1, 3], 'lückenlos'],
    [undefined, [1, 2, 3, 4, 5, 6, 7], 'Nenne auch type'],
  ] as const)('makes no new %s of the days %j', (type, numbers, message) => {
    const days = numbers.map((dayNumber) => ({ dayNumber, calories: 2000 }));
    expect(() => emptyPlan({ type, days })).toThrow(message);
  });

  // The calories are looked for in the merged day, which still has its 2000, so the patch need not
  // repeat them.
  it('takes more water without the calories, which it leaves as they are', async () => {
    const day = { type: 'single-day', calories: 2000, protein: 150 };
    const patch = { water: 3, fiber: 30 };
    expect(await mergePlanData(day, patch, source)).toEqual({ ...day, ...patch });
  });

  // A single-day plan may still hold a list of days from elsewhere. It is ignored, so day 1 is not
  // found and the change is refused instead of being stored where it has no effect.
  it('changes no days that nobody reads', async () => {
    const days = [{ dayNumber: 1, calories: 3000 }];
    const merged = mergePlanData({ ...week, type: 'single-day', calories: 2000 }, { days }, source);
    await expect(merged).rejects.toThrow('Diesen Tag hat der Plan nicht');
  });

  // The meal's old macros are lifted to its top level, where the patch's 400 replaces 370 and
  // protein_g stays 13. The check on the JSON text makes sure that no key of the older form is
  // left at any depth.
  it('leaves no figures where an older editor kept them', async () => {
    const macros = { calories: 370, protein_g: 13 };
    const old = { id: 'f', portion: 100, portionUnit: 'g', macros };
    const stored = { type: 'single-day', days: [], meals: [{ id: 'm', macros, foods: [old] }] };
    const foods = [{ id: 'f', food_ref: 'r', quantity: 50, unit: 'g' }];
    const patch = { meals: [{ id: 'm', calories: 400, foods }] };
    const { meals } = await mergePlanData(stored, patch, source);
    const food = { quantity: 50, calories: 185 };
    expect(meals).toMatchObject([{ calories: 400, protein_g: 13, foods: [food] }]);
    expect(JSON.stringify(meals)).not.toMatch(/macros|portion/);
  });

  // Both foods have the id f, but the catalogue row behind it changes, so neither notes nor
  // figures of the old food may be carried over.
  it('swaps a food without what was said of the former one', async () => {
    const salmon = { id: 'f', food_id: 'salmon', notes: 'Auf der Haut braten', iodine: 50 };
    const stored = { calories: 2000, meals: [{ id: 'm', foods: [salmon] }] };
    const tofu = { id: 'f', food_ref: 'r', quantity: 150, unit: 'g' };
    const merged = await mergePlanData(stored, { meals: [{ id: 'm', foods: [tofu] }] }, source);
    expect(JSON.stringify(merged)).not.toMatch(/braten|iodine/);
  });

  // Valid as it stands; the refused cases below change one thing about it or name it twice.
  const grams = { id: 'based', quantity: 1, unit: 'g' };
  const own = { calories: 2500 };
  it.each<[DataPatch, string]>([
    [{ days: [{ dayNumber: 8, ...own }] }, 'sieben eindeutige Tage'],
    // On a day of its own, the client would have only what is said of it.
    [{ overrides: [{ date: '2031-01-05', ...own }] }, 'schedule_change'],
    [{ days: [{ dayNumber: 1, meals: [{ id: 'm' }, { id: 'm' }] }] }, 'Doppelte Mahlzeiten-ID.'],
    [{ days: [{ dayNumber: 1, meals: [{ id: 'Abends' }] }] }, 'mit ihrer id'],
    [onDay3(grams, grams), 'Doppelte Lebensmittel-ID.'],
    [onDay3({ ...grams, id: 'new' }), 'Katalogreferenz'],
    [onDay3({ ...grams, id: 'plain' }), 'Ohne Mengenbasis'],
    [onDay3({ ...grams, unit: 'serving' }), 'keine Portionsgröße'],
    [onDay3({ ...grams, unit: 'kg' }), 'g, ml oder serving'],
  ])('%j is refused', async (patch, message) => {
    // The patch goes through the payload schema first, as a refusal can come from there or from
    // the merge. The async wrapper turns an error thrown by parse into a rejection, which rejects
    // can catch.
    const merge = async () =>
      mergePlanData(week, ACTION_PAYLOADS.nutrition_plan.parse({ data: patch }).data ?? {}, source);
    await expect(merge()).rejects.toThrow(message);
  });
});

// What is sent and what the column returns may differ in form only: array literals, the offset of
// a time, a number as text, the order of JSON keys. Zero against null is a real difference.
it.each([
  ['habits', 'weekdays', '{1,3,5}', [1, 3, 5], true],
  ['habits', 'scheduled_times', '{"07:30"}', ['07:30'], true],
  ['phases', 'start_date', '2024-05-01', '2024-05-01T00:00:00Z', true],
  ['metric_entries', 'measured_at', '2024-05-01T08:00:00+02:00', '2024-05-01T06:00:00Z', true],
  ['client_goals', 'target_value', 80, '80.00', true],
  ['client_goals', 'target_value', 0, null, false],
  ['nutrition_plans', 'data', { a: 1, b: 2 }, '{"b":2,"a":1}', true],
  ['workout_plans', 'published_at', null, '2024-05-01T06:00:00Z', false],
])('%s.%s written as %j and returned as %j matches: %s', (table, field, sent, held, matches) => {
  expect(matchesServerField(table, field, sent, held)).toBe(matches);
});
