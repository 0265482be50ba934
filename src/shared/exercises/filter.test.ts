/*
 * Checks filtering, panel counts, chips and the exercise picker against one small set of
 * exercises. The rows pass through `toExerciseListItem`, so its derived fields are tested along
 * with the filter. `filterOf` and `muscles` state only what differs from the empty filter. Many
 * expected numbers depend on the whole set, so a new exercise in `ITEMS` changes them too.
 */
import { describe, expect, it } from 'vitest';
import { EMPTY_EXERCISE_FILTER, type ExerciseFilter, matchesExerciseFilter } from './filter';
import { activeFilterChips, exerciseFilterChipCount, hasAnyExerciseFilter } from './filter-chips';
import { visibleGearOptions, visibleSourceOptions } from './filter-options';
import { type ExerciseRow, toExerciseListItem } from './list-item';
import { deriveMuscleFilterOptions } from './muscle-selection';
import { panelCounts } from './panel-counts';
import { recentExerciseIds, showPickerHeadSections, swapPreselection } from './picker';

const exercise = (row: ExerciseRow, ...muscles: string[]) =>
  toExerciseListItem({ ...row, j_muscle_engagements: muscles.map((muscleId) => ({ muscleId })) });

/**
 * `mine` and `theirs` name no equipment and count as bodyweight. `gap` has an equipment id without
 * a class, which keeps it out of every gear count. `theirs` and `gap` belong to no source: one is
 * a colleague's, the other another company's.
 */
const ITEMS = [
  exercise(
    { id: 'squat', equipment_classes: ['FREE_WEIGHTS'], movement_pattern: 'squat' },
    'legs.gluteus_maximus',
  ),
  exercise(
    {
      id: 'row',
      company_id: 'us',
      equipment_classes: ['CABLE'],
      movement_pattern: 'horizontal_pull',
    },
    'back.rhomboids',
  ),
  exercise({ id: 'mine', user_id: 'me' }, 'core.rectus_abdominis.lower_fibers'),
  exercise({ id: 'theirs', user_id: 'colleague', company_id: 'us' }, 'neck.scalene'),
  {
    ...exercise({ id: 'gap', company_id: 'other', movement_pattern: 'crawl' }),
    equipmentIds: ['e'],
  },
];
const VIEWER = { viewerUserId: 'me', viewerCompanyId: 'us' };
const filterOf = (fields: Partial<ExerciseFilter>) => ({ ...EMPTY_EXERCISE_FILTER, ...fields });
const muscles = (group: string | null, ...muscleIds: string[]) => ({
  muscleSelection: { group, muscleIds },
});

it.each<[Partial<ExerciseFilter>, string[]]>([
  [{ search: 'zzz' }, ['squat', 'row', 'mine', 'theirs', 'gap']],
  [{ gear: ['BODYWEIGHT'] }, ['mine', 'theirs']],
  [{ gear: ['CABLE', 'FREE_WEIGHTS'], movement: ['squat'] }, ['squat']],
  [{ movement: ['crawl'] }, []],
  [{ source: 'own' }, ['mine']],
  [{ source: 'company' }, ['row']],
  [{ source: 'catalog' }, ['squat']],
  [muscles('back'), ['row']],
  [muscles('unknown'), ['theirs']],
  [
    muscles('back', 'legs.gluteus_maximus.upper_fibers', 'core.rectus_abdominis'),
    ['squat', 'mine'],
  ],
  [muscles(null, 'legs.gluteus'), []],
])('%j matches %j', (fields, ids) => {
  // The search is ignored here, as `zzz` shows. Values within one dimension are alternatives,
  // while dimensions narrow each other. Picked muscles outweigh the group: with `back` chosen,
  // `row` is still not found. A muscle matches its own parts and the muscle it is part of, but
  // only by whole segments of the id, so `legs.gluteus` doesn't find `legs.gluteus_maximus`.
  const found = ITEMS.filter((item) => matchesExerciseFilter(item, filterOf(fields), VIEWER));
  expect(found.map(({ id }) => id)).toEqual(ids);
});

describe('counts', () => {
  it('ignore their own dimension only', () => {
    // The gear counts look past the choice of `CABLE` and cover the other classes too, while
    // movement and source see only `row`.
    expect(panelCounts(ITEMS, filterOf({ gear: ['CABLE'] }), VIEWER)).toEqual({
      gear: { FREE_WEIGHTS: 1, CABLE: 1, BODYWEIGHT: 2 },
      movement: { horizontal_pull: 1 },
      source: { company: 1 },
      sourceTotal: 1,
    });
  });

  it('include exercises of no source in the total', () => {
    const { source, sourceTotal } = panelCounts(ITEMS, filterOf({ source: 'own' }), VIEWER);
    // Each source has one exercise, but the total is 5 because `theirs` and `gap` are in it.
    expect(visibleSourceOptions(source, 'own', 'de', sourceTotal).map((o) => o.count)).toEqual([
      1, 1, 1, 5,
    ]);
  });

  it('keep a selected class without hits on the panel', () => {
    expect(visibleGearOptions({ BODYWEIGHT: 2 }, ['CABLE'], 'en-GB')).toEqual([
      { key: 'BODYWEIGHT', label: 'Bodyweight', count: 2 },
      { key: 'CABLE', label: 'Cable', count: 0 },
    ]);
  });

  it('take an exercise once for each muscle and group', () => {
    // The first exercise lists this muscle twice and still counts once, so the two exercises that
    // have it give 2.
    const quad = 'legs.quadriceps.rectus_femoris';
    const options = deriveMuscleFilterOptions([
      ['legs.soleus', quad, quad],
      [quad, 'chest.pectoralis_minor'],
      ['neck.scalene'],
      [],
    ]);
    expect(options.groups.map(({ group, count }) => [group.key, count])).toEqual([
      ['chest', 1],
      ['legs', 2],
    ]);
    expect(options.groups[1]?.muscles).toEqual([
      { id: quad, label: 'Rectus Femoris', count: 2 },
      { id: 'legs.soleus', label: 'Soleus', count: 1 },
    ]);
    // A muscle outside the known groups is listed apart and forms no group.
    expect(options.unknown.map(({ id }) => id)).toEqual(['neck.scalene']);
  });
});

it('has one removable chip for each choice', () => {
  const filter = filterOf({
    ...muscles('legs', 'legs.soleus', 'legs.piriformis'),
    gear: ['CABLE'],
    movement: ['squat'],
    source: 'own',
  });
  const chips = activeFilterChips(filter, 'de');
  // The filter has six chips. Removing the group takes both muscles along and leaves 3; removing
  // any other chip leaves 5.
  expect(chips.map(({ label, next }) => [label, exerciseFilterChipCount(next)])).toEqual([
    ['Beine', 3],
    ['Schollenmuskel', 5],
    ['Birnenförmiger Muskel', 5],
    ['Kabelzug', 5],
    ['Kniebeuge', 5],
    ['Eigene', 5],
  ]);
  expect(hasAnyExerciseFilter(filterOf({ search: ' ' }))).toBe(false);
  expect(hasAnyExerciseFilter(filterOf({ search: 'a' }))).toBe(true);
});

describe('the picker', () => {
  const baseline = filterOf({ gear: ['CABLE', 'CARDIO'] });

  it.each([
    [' ', filterOf({}), undefined, true],
    ['row', filterOf({}), undefined, false],
    ['', baseline, undefined, false],
    ['', filterOf({ gear: ['CARDIO', 'CABLE'] }), baseline, true],
    ['', filterOf({ gear: ['CABLE'] }), baseline, false],
  ])(
    'shows its suggestions until the trainer narrows the list (%#)',
    (query, filter, base, shown) => {
      // Without a base, any gear counts as narrowing. With one, the order of values doesn't
      // matter, but dropping one of them does.
      expect(showPickerHeadSections(query, filter, base)).toBe(shown);
    },
  );

  it('preselects the group of the strongest muscle and no derived gear', () => {
    // The primary muscle comes second, so taking the first entry would preselect `arms`. The
    // exercise names no equipment either, and the bodyweight class derived from that must not
    // become a gear choice.
    const j_muscle_engagements = [
      { muscleId: 'arms.brachialis', role: 'secondary' },
      { muscleId: 'back.rhomboids', role: 'primary' },
    ];
    expect(swapPreselection(toExerciseListItem({ id: 'e', j_muscle_engagements }))).toEqual({
      ...muscles('back'),
      gear: [],
    });
  });

  it('lists exercises by their latest session', () => {
    const sessions = [
      { id: 'undated' },
      { id: 'old', started_at: '2026-01-01T10:00:00Z' },
      { id: 'new', started_at: '2026-02-01T10:00:00Z' },
    ];
    // `b` occurs in two sessions and must rank by the newer one. The entry of a session that isn't
    // listed and the one without an exercise id are dropped.
    const entries = ['undated:d', 'old:a', 'old:b', 'new:b', 'foreign:x', 'new:'].map((pair) => {
      const [workout_session_id, exercise_id] = pair.split(':');
      return { workout_session_id, exercise_id };
    });
    // The exercise of the undated session comes last, although its entry is first.
    expect(recentExerciseIds(sessions, entries, 5)).toEqual(['b', 'a', 'd']);
    // The limit applies after sorting; cutting the entries first would leave `d`.
    expect(recentExerciseIds(sessions, entries, 1)).toEqual(['b']);
  });
});
