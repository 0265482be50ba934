/*
 * Checks what `mergeEdit` writes when a plan is edited in an open editor while its stored version
 * may have moved on. Each test reads a base draft, derives the user's own version from it, reads
 * the latest stored version separately and passes all three on as columns. The result holds
 * `updates` to write and, where both sides changed the same thing, `lost` with what the user
 * wanted. The later tests use meals stored without ids, which can't be matched by a stored id.
 */
import { expect, it } from 'vitest';
import { mergeEdit } from '@/lib/merge-edit';
import { draftColumns, editDraftDay, readDraft } from './editor-draft';
import type { MealSlot } from './meal-slots';

const TABLE = 'nutrition_plans';
const BREAKFAST = { id: 'b', name: 'Breakfast', calories: 400 };
const LUNCH = { id: 'l', name: 'Lunch', calories: 600 };
const DATA = { type: 'single-day', calories: 2000, meals: [BREAKFAST, LUNCH], notes: 'Old' };

/**
 * The spread is shallow: `meals` in the argument replaces the whole list, while keys left out keep
 * their value from `DATA`.
 */
const read = (data: object, name = 'Plan') =>
  readDraft('plan', { name, description: null, data: { ...DATA, ...data } });

/** The breakfast is renamed in an open editor while a colleague stores `theirs`. */
function rename(theirs: object) {
  // Both sides start from this draft, so a difference from it tells who changed what.
  const base = read({});
  const own = editDraftDay(base, 'root', ({ meals }) => ({
    meals: meals.map((meal) => (meal.id === 'b' ? { ...meal, name: 'Mine' } : meal)),
  }));
  // The colleague's version also has another plan name, which the user never touched.
  const latest = draftColumns(read(theirs, 'Theirs'));
  // The new description conflicts with nothing, so it should get through even when the meal's name
  // can't.
  return mergeEdit(
    TABLE,
    draftColumns({ ...own, description: 'Mine' }),
    draftColumns(base),
    latest,
  );
}

it('writes an edited meal on top of what a colleague has changed in the plan', () => {
  const theirs = {
    calories: 2500,
    notes: 'Theirs',
    meals: [
      { ...BREAKFAST, calories: 450 },
      { ...LUNCH, calories: 700 },
      { id: 's', name: 'Snack' },
    ],
  };
  const [breakfast, ...others] = theirs.meals;
  // Only the name comes from the user; the breakfast's 450 kcal, the changed lunch and the added
  // snack are the colleague's.
  const data = { ...theirs, meals: [{ ...breakfast, name: 'Mine' }, ...others] };
  expect(rename(theirs)).toMatchObject({ updates: { description: 'Mine', data } });
  expect(rename(theirs)).not.toHaveProperty('lost');
  // A column that only the colleague changed must stay out of the update.
  expect(rename(theirs)?.updates).not.toHaveProperty('name');
});

it('leaves a name that a colleague has changed as well, and says what was wanted', () => {
  // Both sides rename the same meal here, so the stored name stays and the user's `Mine` is
  // reported under `lost`.
  const meals = [{ ...BREAKFAST, name: 'Theirs' }, LUNCH];
  expect(rename({ meals })).toMatchObject({
    updates: { description: 'Mine' },
    lost: { data: { meals: [{ name: 'Mine' }, { name: 'Lunch' }] } },
  });
});

it('puts no text in the place of one that a colleague has written meanwhile', () => {
  const base = draftColumns(read({}));
  // The two versions differ from the base in the description alone, which leaves nothing to write.
  const [own, latest] = ['Mine', 'Theirs'].map((description) => ({ ...base, description }));
  expect(own && latest && mergeEdit(TABLE, own, base, latest)).toEqual({
    updates: {},
    lost: { description: 'Mine' },
  });
});

// The cases shift positions: after removing breakfast, lunch is at index 0. Each meal must still
// keep its own foods, so the lunch has rice and not oats.
it.each<[string, (meals: readonly MealSlot[]) => readonly MealSlot[], wanted: object[]]>([
  ['removed', ([, ...others]) => others, [{ name: 'Lunch', foods: [{ name: 'Rice' }] }]],
  [
    'moved',
    (meals) => meals.toReversed(),
    [
      { name: 'Lunch', foods: [{ name: 'Rice' }] },
      { name: 'Breakfast', foods: [{ name: 'Oats' }, { name: 'Milk' }] },
    ],
  ],
])(
  'writes a %s meal as it is in the editor where meals are stored without ids',
  (_, change, wanted) => {
    const meals = [
      { name: 'Breakfast', foods: [{ name: 'Oats' }, { name: 'Milk' }] },
      { name: 'Lunch', foods: [{ name: 'Rice' }] },
    ];
    const base = read({ meals });
    const own = editDraftDay(base, 'root', (day) => ({ meals: change(day.meals) }));
    // `Old` means that nobody else changed the plan, `Theirs` that a colleague changed the notes.
    // The reordered meals must be written in both cases, along with the latest notes.
    for (const notes of ['Old', 'Theirs']) {
      const latest = draftColumns(read({ meals, notes }));
      const edit = mergeEdit(TABLE, draftColumns(own), draftColumns(base), latest);
      expect(edit).toMatchObject({ updates: { data: { notes, meals: wanted } } });
      expect(edit).not.toHaveProperty('lost');
    }
  },
);

it('leaves a meal removed where meals are stored without ids and a colleague has changed others', () => {
  const [breakfast, lunch] = [{ name: 'Breakfast', foods: [{ name: 'Oats' }] }, { name: 'Lunch' }];
  const base = read({ meals: [breakfast, lunch] });
  const own = editDraftDay(base, 'root', ({ meals }) => ({ meals: meals.slice(1) }));
  const snack = { name: 'Snack', foods: [{ name: 'Nuts' }] };
  // The colleague changes the lunch, adds a snack at the end, or adds one at the front. In the
  // last case breakfast moves to index 1, so removing by position alone would take the snack.
  for (const [theirs, wanted] of [
    [[breakfast, { ...lunch, calories: 700 }], [{ name: 'Lunch', calories: 700 }]],
    [
      [breakfast, lunch, snack],
      [lunch, snack],
    ],
    [
      [snack, breakfast, lunch],
      [snack, lunch],
    ],
  ]) {
    const latest = draftColumns(read({ meals: theirs }));
    const edit = mergeEdit(TABLE, draftColumns(own), draftColumns(base), latest);
    expect(edit).toMatchObject({ updates: { data: { meals: wanted } } });
    expect(edit).not.toHaveProperty('lost');
  }
});

// The lunch has a stored id and the dinner has none, so one list mixes both kinds.
it.each<[string, (meals: readonly MealSlot[]) => readonly MealSlot[], wanted: object[]]>([
  ['removes', ([lunch]) => (lunch ? [lunch] : []), [LUNCH]],
  [
    'changes',
    (meals) => meals.map((meal) => ({ ...meal, time: '19:00' })),
    [
      { ...LUNCH, time: '19:00' },
      { name: 'Dinner', time: '19:00' },
    ],
  ],
])('%s a meal that another app has added without an id', (_, change, wanted) => {
  const stored = { meals: [LUNCH, { name: 'Dinner' }] };
  const base = read(stored);
  const own = editDraftDay(base, 'root', (day) => ({ meals: change(day.meals) }));
  // The latest version is a fresh read of the same data. Nobody else changed anything, so no edit
  // may be reported as lost.
  const edit = mergeEdit(TABLE, draftColumns(own), draftColumns(base), draftColumns(read(stored)));
  expect(edit).toMatchObject({ updates: { data: { meals: wanted } } });
  expect(edit).not.toHaveProperty('lost');
});
