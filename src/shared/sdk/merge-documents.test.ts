/*
 * Checks how mergeDocuments joins the edits that two people made from one base. The first table
 * holds edits that can both stand, so a row must give the same result whichever side is the
 * winner. The second holds edits that can't be combined, where one version has to come out whole.
 * A property test then spreads edits over generated items, with and without ids, and expects to
 * find them all in the result. The rows derive their versions from the shared sets and meals by
 * copying, so the originals stay as they are.
 */
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { isSameDocument, mergeDocuments } from './merge-documents';

const set = (reps: number, weight_kg: number) => ({ reps, weight_kg });
/**
 * Sets have no id or other naming member, so the merge pairs them by place. Where `latest` puts a
 * set of 12 x 20 in front, the four known sets are matched from the end and keep the keys #0 to
 * #3. An edit of the last one still reaches it, although it now stands at index 4.
 */
const SETS = [set(10, 40), set(8, 60), set(8, 60), set(6, 70)];
/**
 * Meals are paired by their ids and so are found again after a move.
 */
const MEALS = [
  { id: 'b', name: 'Breakfast', calories: 400 },
  { id: 'l', name: 'Lunch', calories: 600, foods: [{ id: 'f', grams: 100 }] },
];
/**
 * Its id is missing from MEALS, so a version that holds it has added it.
 */
const SNACK = { id: 's', name: 'Snack' };
const [BREAKFAST, LUNCH] = MEALS;
/**
 * The default time keeps versions alike in it unless a row names another.
 */
const schedule = (frequency: string, specific_days: number[], time_of_day = '08:00') => ({
  frequency,
  specific_days,
  time_of_day,
});

// Rows list base, own, latest and the expected result. With the changed macros, the calories of
// both versions equal 4 x protein + 4 x carbs + 9 x fat, so they are summed again for the joined
// figures: 720 + 1200 + 630 = 2550. The typed 600 matches neither version's figures, which give
// 430 and 500, and therefore stays.
it.each<[string, base: unknown, own: unknown, latest: unknown, merged: unknown]>([
  [
    'different sets, which have no ids',
    SETS,
    SETS.with(1, set(8, 62.5)),
    SETS.with(3, set(5, 70)),
    [SETS[0], set(8, 62.5), SETS[2], set(5, 70)],
  ],
  [
    'an edited set below one that was added, another having been removed',
    SETS,
    SETS.with(3, set(6, 75)),
    [set(12, 20), ...SETS.slice(0, 3), SETS[3]],
    [set(12, 20), ...SETS.slice(0, 3), set(6, 75)],
  ],
  [
    'what both have written alike',
    SETS,
    SETS.map((each) => ({ ...each, rest: 90 })).with(1, { reps: 9, weight_kg: 60, rest: 90 }),
    SETS.map((each) => ({ ...each, rest: 90 })).with(1, { reps: 8, weight_kg: 60, rest: 90 }),
    SETS.map((each) => ({ ...each, rest: 90 })).with(1, { reps: 9, weight_kg: 60, rest: 90 }),
  ],
  [
    'different fields of a meal, and a new one',
    { notes: 'Old', meals: MEALS },
    { notes: 'Old', meals: [BREAKFAST, { ...LUNCH, name: 'Mine' }] },
    { notes: 'New', meals: [SNACK, BREAKFAST, { ...LUNCH, calories: 700 }] },
    { notes: 'New', meals: [SNACK, BREAKFAST, { ...LUNCH, name: 'Mine', calories: 700 }] },
  ],
  [
    "a template's goal that was renamed, which a colleague has moved below a new one",
    [
      { metric_key: 'weight', title: 'Weight' },
      { metric_key: 'waist', title: 'Waist' },
    ],
    [
      { metric_key: 'weight', title: 'Mine' },
      { metric_key: 'waist', title: 'Waist' },
    ],
    [
      { metric_key: 'hips' },
      { metric_key: 'waist', title: 'Theirs' },
      { metric_key: 'weight', title: 'Weight' },
    ],
    [
      { metric_key: 'hips' },
      { metric_key: 'waist', title: 'Theirs' },
      { metric_key: 'weight', title: 'Mine' },
    ],
  ],
  [
    'the label of a clip that a colleague has moved below another',
    [{ media_id: 'a' }, { url: 'b' }],
    [{ media_id: 'a', label: 'Side' }, { url: 'b' }],
    [{ url: 'b' }, { media_id: 'a' }],
    [{ url: 'b' }, { media_id: 'a', label: 'Side' }],
  ],
  [
    'macros that each have changed, with the calories that follow from them',
    { calories: 2560, protein: 160, carbs: 300, fat: 80 },
    { calories: 2640, protein: 180, carbs: 300, fat: 80 },
    { calories: 2470, protein: 160, carbs: 300, fat: 70 },
    { calories: 2550, protein: 180, carbs: 300, fat: 70 },
  ],
  [
    'macros that each have changed beside calories that were typed',
    { calories: 600, protein_g: 30, carbs_g: 50, fat_g: 10 },
    { calories: 600, protein_g: 35, carbs_g: 50, fat_g: 10 },
    { calories: 600, protein_g: 30, carbs_g: 50, fat_g: 20 },
    { calories: 600, protein_g: 35, carbs_g: 50, fat_g: 20 },
  ],
  [
    'a new order and an edit',
    MEALS,
    [LUNCH, BREAKFAST],
    [BREAKFAST, SNACK, LUNCH],
    [LUNCH, BREAKFAST, SNACK],
  ],
  [
    'an item that was added or removed beside a new order',
    ['a', 'b', 'c', 'd'],
    ['a', 'b', 'c', 'mine'],
    ['c', 'a', 'd', 'b'],
    ['c', 'mine', 'a', 'b'],
  ],
  ['days that were added and removed', ['Mo', 'We'], ['Mo', 'We', 'Fr'], ['We'], ['We', 'Fr']],
  [
    'meals whose ids are made up at each reading',
    [
      { id: 1, name: 'a' },
      { id: 2, name: 'b' },
    ],
    [
      { id: 1, name: 'a' },
      { id: 2, name: 'mine' },
    ],
    [{ name: 'theirs' }, { name: 'b' }],
    [
      { id: 1, name: 'theirs' },
      { id: 2, name: 'mine' },
    ],
  ],
  [
    'the removal of a meal that was stored without an id, and an edit of the next',
    [{ name: 'a' }, { name: 'b', calories: 1 }],
    [{ id: 2, name: 'b', calories: 1 }],
    [{ name: 'a' }, { name: 'b', calories: 2 }],
    [{ id: 2, name: 'b', calories: 2 }],
  ],
  [
    'another time of day and another frequency with its days',
    schedule('weekly', [1]),
    schedule('weekly', [1], '09:00'),
    schedule('monthly', [15]),
    schedule('monthly', [15], '09:00'),
  ],
  [
    'a document that travels as its text',
    { a: 1, b: 1 },
    { a: 2, b: 1 },
    '{"b":3,"a":1}',
    { a: 2, b: 3 },
  ],
])('merges %s', (_, base, own, latest, merged) => {
  // Nothing here is a conflict, so the winner must make no difference.
  expect(mergeDocuments(own, base, latest, 'own')).toEqual(merged);
  expect(mergeDocuments(own, base, latest, 'latest')).toEqual(merged);
});

// Joining these field by field would give something that neither person meant: 12 x 40 and 10 x 45
// would become 12 x 45, and weekly days 1 and 3 beside a monthly schedule would become the 1st and
// 3rd of the month.
it.each<[string, base: unknown, own: unknown, latest: unknown]>([
  ['field of a meal', MEALS, [{ ...BREAKFAST, name: 'Mine' }], [{ ...BREAKFAST, name: 'Theirs' }]],
  ['set, although in different fields', SETS, SETS.with(0, set(12, 40)), SETS.with(0, set(10, 45))],
  ['type of a set, marked in two ways', [{}], [{ is_dropset: true }], [{ is_amrap: true }]],
  [
    'schedule, since a weekday is no day of the month',
    schedule('weekly', [1]),
    schedule('weekly', [1, 3]),
    schedule('monthly', [1]),
  ],
  [
    'plan, since the days of a week are no numbered days',
    { type: 'weekly-pattern', days: [{ calories: 2000 }, { calories: 2000 }] },
    { type: 'weekly-pattern', days: [{ calories: 2000 }, { calories: 1800 }] },
    { type: 'custom-daily', days: [{ calories: 2000 }, { calories: 2000 }] },
  ],
  [
    'food, since 200 g are not 200 servings',
    { unit: 'g', quantity: 150, calories: 300 },
    { unit: 'g', quantity: 200, calories: 400 },
    { unit: 'serving', quantity: 1, calories: 300 },
  ],
  [
    'food, since 200 g of tofu have other nutrients than 200 g of salmon',
    { food_id: 'salmon', name: 'Salmon', quantity: 150, calories: 300, fat_g: 20 },
    { food_id: 'salmon', name: 'Salmon', quantity: 200, calories: 400, fat_g: 27 },
    { food_id: 'tofu', name: 'Tofu', quantity: 150, calories: 216, fat_g: 13 },
  ],
  [
    'food, since 100 g of tofu have other nutrients than 200 g',
    { food_id: 'salmon', quantity: 200, calories: 400, fat_g: 18 },
    { food_id: 'tofu', quantity: 200, calories: 288, fat_g: 18 },
    { food_id: 'tofu', quantity: 100, calories: 144, fat_g: 9 },
  ],
  [
    'trigger, since its thresholds belong to its type',
    { trigger_type: 'no_workout', thresholds: { days: 3 } },
    { trigger_type: 'no_workout', thresholds: { days: 5 } },
    { trigger_type: 'client_inactive', thresholds: { days: 14 } },
  ],
  [
    'meal, which one of them has removed',
    MEALS,
    [BREAKFAST],
    [BREAKFAST, { ...LUNCH, name: 'New' }],
  ],
])('leaves the choice where both changed the same %s', (_, base, own, latest) => {
  expect(mergeDocuments(own, base, latest, 'own')).toEqual(own);
  expect(mergeDocuments(own, base, latest, 'latest')).toEqual(latest);
  // With the sides swapped the winner still gets its own version, so the outcome doesn't depend on
  // who is called `own`.
  expect(mergeDocuments(latest, base, own, 'own')).toEqual(latest);
});

it('loses no edit of two people who change different items', () => {
  // Unique numbers give distinct ids and distinct texts; two items at least leave room for two
  // editors.
  const items = fc.uniqueArray(fc.nat(20), { minLength: 2 });
  const withIds = fc.boolean();
  fc.assert(
    fc.property(
      items,
      withIds,
      fc.infiniteStream(fc.constantFrom('own', 'latest', '')),
      (ids, named, turns) => {
        // Without `id` the items can only be paired by place, which works here because no version
        // adds, removes or moves one.
        const base = ids.map((id) => ({ ...(named && { id }), text: `${id}` }));
        // One editor per item, or none for the empty text, so the two never touch the same item.
        const editors = ids.map(() => turns.next().value ?? '');
        // The version of one editor: their items carry the editor's name as text, the others are
        // as in `base`.
        const by = (editor: string) =>
          base.map((item, index) => (editors[index] === editor ? { ...item, text: editor } : item));
        // `latest` wins, so an own edit wrongly taken for a conflict would vanish and fail the
        // comparison.
        const merged = mergeDocuments(by('own'), base, by('latest'), 'latest');
        // The empty text of an item without an editor falls back to the original one.
        const expected = base.map((item, index) => ({
          ...item,
          text: editors[index] || item.text,
        }));
        expect(isSameDocument(merged, expected)).toBe(true);
      },
    ),
  );
});
