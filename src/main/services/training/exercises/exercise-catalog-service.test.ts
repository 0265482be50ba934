/*
 * Runs the exercise catalogue service against a test store with eight exercises, six of them live
 * and not retired. The tests cover pages and their counts, the life of the cached catalogue, the
 * refusal of requests for another account, and the lookups by name. Most expectations are German
 * because the shared scope asks for that language.
 */
import { EMPTY_EXERCISE_FILTER } from '@shared/exercises/filter';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { eachTestStore } from '../../persistence/testing/each-test-store';
import { ExerciseCatalogService } from './exercise-catalog-service';

const test = eachTestStore();
const SCOPE = { actorId: 'me', companyId: 'us', language: 'de' };
let catalog: ExerciseCatalogService;

/**
 * Rows without an id get one from the table and their position in the call. A second call for the
 * same table starts at 0 again, so it needs ids of its own to add rows beside the first ones.
 */
const store = (table: string, ...rows: object[]) =>
  test.store.storeRows(
    table,
    rows.map((row, index) => ({ id: `${table}-${index}`, ...row })),
  );

/**
 * `more` is spread last, so a test can replace the scope, the offset or the limit.
 */
const page = (search = '', more = {}) =>
  catalog.page({
    ...SCOPE,
    filter: { ...EMPTY_EXERCISE_FILTER, search },
    offset: 0,
    limit: 50,
    ...more,
  });

const idsOf = (items: readonly { id: string }[]) => items.map(({ id }) => id);

// The exercises differ in what makes them findable or hides them: a German name, an alias, a
// muscle, an owner, a deletion, a retirement. Their order matters too, since it settles ties among
// duplicates.
beforeEach(() => {
  catalog = new ExerciseCatalogService(test.store, () => SCOPE);
  store(
    'exercises',
    { id: 'romanian', name: 'Romanian deadlift', j_name_i18n: { de: 'Kreuzheben rumänisch' } },
    { id: 'deadlift', name: 'Deadlift', j_aliases: ['Kreuzheben'], instructions: 'Brace' },
    { id: 'squat', name: 'Squat', j_name_i18n: { de: 'Kniebeuge' }, is_foundational: true },
    {
      id: 'row',
      name: 'Nord 12 Row',
      equipment_classes: [],
      j_muscle_engagements: [{ muscle_id: 'arms.biceps_brachii.long_head' }],
    },
    { id: 'mine', name: 'Zercher', user_id: 'me' },
    { id: 'theirs', name: 'Squab', user_id: 'colleague' },
    { id: 'gone', name: 'Old', deleted_at: '2026-01-01T00:00:00Z' },
    { id: 'retired', name: 'Older', is_retired: true },
  );
  store('equipment', { id: 'tower', name: 'Tower', category: 'CABLE', image_url: 'tower.png' });
  store('exercise_equipment', { exercise_id: 'row', equipment_id: 'tower' });
  store('brands', { id: 'nord', name: 'Nord' });
  store('exercise_brands', { exercise_id: 'row', brand_id: 'nord' });
});

describe('a page', () => {
  // The viewer's own exercise leads the unfiltered list. "kreuzheben" finds one exercise by its
  // alias and one by its German name; "kabelzug" finds the row through the class of its linked
  // tower, and "bizeps" through its muscle.
  it.each([
    ['', ['mine', 'squat', 'deadlift', 'romanian', 'row', 'theirs']],
    ['kreuzheben', ['deadlift', 'romanian']],
    ['kabelzug', ['row']],
    ['bizeps', ['row']],
  ])('for %j holds %j', async (search, ids) => {
    expect(idsOf((await page(search)).items)).toEqual(ids);
  });

  // Hints come only with an empty result, hence the total of 0.
  it.each([
    ['knibeuge', 'Kniebeuge'],
    ['dedlift', 'Deadlift'],
  ])('for %j hints at %j', async (search, name) => {
    expect(await page(search)).toMatchObject({ total: 0, hints: [{ name }] });
  });

  it('holds one page of the matches, and counts over the whole catalogue', async () => {
    // The exclusion lowers `total` but not the counts: the excluded exercise is still the one
    // counted as `own`. The six sources are one own, four of the catalogue and one of a colleague.
    const found = await page('e', { excludeIds: ['mine'], offset: 1, limit: 1 });
    expect(found).toMatchObject({
      items: [{ id: 'deadlift', displayInstructions: 'Brace' }],
      total: 4,
      catalogTotal: 6,
      counts: { gear: { BODYWEIGHT: 5, CABLE: 1 }, source: { own: 1, catalog: 4 }, sourceTotal: 6 },
    });
  });

  it('brings names of variants, translations and pictures', async () => {
    store('exercise_translations', { exercise_id: 'row', language_code: 'de', description: 'Zug' });
    // The pictures are stored out of order, and the recipe's would come first if the type were
    // ignored.
    store(
      'entity_media',
      { entity_id: 'row', entity_type: 'exercise', media_id: 'second', sort_order: 2 },
      { entity_id: 'row', entity_type: 'exercise', media_id: 'first', sort_order: 1 },
      { entity_id: 'row', entity_type: 'recipe', media_id: 'foreign', sort_order: 0 },
    );
    expect(await page('row')).toMatchObject({
      items: [{ displayName: 'Row', displaySubtitle: 'Tower • Nord', displayDescription: 'Zug' }],
      media: { row: 'first' },
      equipmentImages: { row: 'tower.png' },
    });
  });
});

describe('the cached catalogue', () => {
  it('is built once for concurrent queries, and again after a change', async () => {
    // Counts the query for the ids, which each build sends once.
    const builds = vi.spyOn(test.store, 'rawSelect');
    const count = () => builds.mock.calls.filter(([sql]) => sql.includes('FROM exercises')).length;
    await Promise.all([page(), page('a')]);
    await page('b');
    expect(count()).toBe(1);
    store('exercises', { id: 'new', name: 'New' });
    expect((await page()).catalogTotal).toBe(7);
  });

  it('is not kept when a change overtakes its build', async () => {
    // The build has already read its ids when the new exercise is stored, so only a second build
    // can count seven.
    const overtaken = page();
    store('exercises', { id: 'new', name: 'New' });
    await overtaken;
    expect((await page()).catalogTotal).toBe(7);
  });

  it('serves no other account, and no query that a clearing has interrupted', async () => {
    await expect(page('', { companyId: 'them' })).rejects.toThrow('Catalog scope changed');
    const interrupted = page();
    // The clearing comes while the build waits for its next turn of the event loop, where the
    // check then fails.
    catalog.clearCache();
    await expect(interrupted).rejects.toThrow('Catalog scope changed');
    expect((await page()).total).toBe(6);
  });
});

it('names either live or deleted exercises', () => {
  const ids = ['squat', 'gone'];
  // Both ids are asked for each time, and the flag picks the side that is answered.
  expect(catalog.names({ ...SCOPE, ids })).toEqual({ squat: 'Kniebeuge' });
  expect(catalog.names({ ...SCOPE, ids, deletedOnly: true })).toEqual({ gone: 'Old' });
});

it('gives a retired exercise to the plans that have it, and to nobody who chooses one', () => {
  const request = { ...SCOPE, ids: ['retired', 'squat'] };
  expect(idsOf(catalog.details(request))).toEqual(['squat']);
  expect(idsOf(catalog.details({ ...request, includeDeleted: true }))).toContain('retired');
  // Names are given for retired exercises without any flag, unlike details.
  expect(catalog.names(request)).toMatchObject({ retired: 'Older' });
});

// "Squad" is one letter away from both names, so the mirror's order decides. An excluded exercise
// is left out even if its name matches exactly. "Kniebeugen" is found by the German name, which is
// then the matched value.
it.each([
  ['Squad', undefined, ['Squat', 'Squab']],
  ['squab', undefined, ['Squab', 'Squat']],
  ['Squat', 'squat', ['Squab']],
  ['Kniebeugen', undefined, ['Kniebeuge']],
])(
  'finds duplicates of %j, best first and then in mirror order',
  async (queryName, excludeId, names) => {
    const { matches } = await catalog.duplicates({ ...SCOPE, queryName, excludeId });
    expect(matches.map(({ matchedValue }) => matchedValue)).toEqual(names);
  },
);

// "kabelzug" finds nothing here, though a page finds the row by it, because class labels aren't
// names. "--" has two characters, but the length is measured after folding.
it.each([
  ['kreuzheben', ['deadlift', 'romanian']],
  ['kabelzug', []],
  ['k', []],
  ['--', []],
])('searches names alone for %j', async (query, ids) => {
  expect(idsOf(await catalog.globalSearch({ ...SCOPE, query }))).toEqual(ids);
});
