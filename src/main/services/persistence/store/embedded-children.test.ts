/*
 * Checks how lists embedded in sessions, plans and courses become rows of their own tables when
 * the parents arrive through `storeServerRows`. Most cases set up stored children or pending
 * changes, let a parent arrive, and then read the child tables. What decides is the order of three
 * instants, compared between the stored row, its embedded copy and the parents around it.
 * Announced child rows are collected on the side, to show which writes changed something and when
 * this was reported.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { MirrorRow } from '../sdk-storage';
import { eachTestStore } from '../testing/each-test-store';

const early = '2026-01-01T08:00:00Z';
const noon = '2026-01-01T12:00:00Z';
const late = '2026-01-01T18:00:00Z';

const test = eachTestStore();
let announced: string[];

beforeEach(() => {
  announced = [];
  test.store.onEmbeddedRowsChanged((table, rows) =>
    announced.push(...rows.map(({ id }) => `${table}:${id}`)),
  );
});

/**
 * Marks a row as edited locally by writing the bookkeeping row directly: its id is the table's
 * name, and its changes are a JSON list.
 */
const pending = (table: string, id: string) =>
  test.store.storeRows('_pending_changes', [
    { id: table, changes: JSON.stringify([{ id, timestamp: late }]) },
  ]);

const stored = (table: string, id: string) => test.store.getRawRowById(table, id);

describe('workout sessions', () => {
  // The link to the exercise matters: a set whose link differs from the exercise around it is
  // dropped, so sets under `e2` must name it.
  const set = (id: string, exercise = 'e1'): MirrorRow => ({
    id,
    workout_session_exercise_id: exercise,
  });
  const exercise = (id: string, sets: MirrorRow[] = [], session = 's1'): MirrorRow => ({
    id,
    workout_session_id: session,
    updated_at: early,
    sets,
  });
  const session = (fields: MirrorRow): MirrorRow => ({
    id: 's1',
    user_id: 'client',
    company_id: 'company',
    updated_at: noon,
    ...fields,
  });

  it('stores exercises and sets as rows that name their client', () => {
    // The embedded copy has no `created_at`, so the expected row can only have it from this stored
    // one.
    test.store.storeRows('workout_session_exercises', [{ id: 'e1', created_at: early }]);
    // Four entries must vanish: a set that names another exercise, an exercise that names another
    // session, an object without a string id, and a plain string.
    const row = session({
      exercises: [
        exercise('e1', [set('t1'), set('astray', 'e9'), { no: 'id' }]),
        exercise('astray', [], 's9'),
        'no row',
      ],
    });
    test.store.storeServerRows('workout_sessions', [row]);
    expect(test.store.getRows('workout_session_exercises')).toEqual([
      {
        id: 'e1',
        workout_session_id: 's1',
        user_id: 'client',
        company_id: 'company',
        created_at: early,
        updated_at: early,
      },
    ]);
    expect(test.store.getRows('workout_session_sets')).toEqual([
      { ...set('t1'), user_id: 'client', company_id: 'company' },
    ]);
    expect(stored('workout_sessions', 's1')).toEqual(row);
    expect(announced).toEqual(['workout_session_exercises:e1', 'workout_session_sets:t1']);

    // The same session again leaves its child rows as they are, so nothing may be announced.
    announced.length = 0;
    test.store.storeServerRows('workout_sessions', [row]);
    expect(announced).toEqual([]);
  });

  it('reports exercises when they are committed, and never when they are not', () => {
    const arrive = (id: string) =>
      test.store.storeServerRows('workout_sessions', [session({ exercises: [exercise(id)] })]);
    expect(() =>
      test.store.atomicWrite(() => {
        arrive('e1');
        throw new Error('no');
      }),
    ).toThrow();
    // Announcements wait for the commit, so the list is still empty inside the write. Had `e1`
    // survived the rollback, it would show up in the last list.
    test.store.atomicWrite(() => {
      arrive('e2');
      expect(announced).toEqual([]);
    });
    expect(announced).toEqual(['workout_session_exercises:e2']);
  });

  it('deletes everything stored below a deleted session, also what is no longer embedded', () => {
    test.store.storeServerRows('workout_sessions', [
      session({ exercises: [exercise('e1', [set('t1')]), exercise('e2', [set('t2', 'e2')])] }),
    ]);
    test.store.deleteRows('workout_session_exercises', ['e2']);
    // This session carries no exercises list, so its children can only be found through their
    // stored parent links. The deletion passes from session to exercise and from exercise to set,
    // which is why all four rows end with the session's stamp.
    test.store.storeServerRows('workout_sessions', [
      session({ updated_at: late, deleted_at: late }),
    ]);
    for (const [table, id] of [
      ['workout_session_exercises', 'e1'],
      ['workout_session_exercises', 'e2'],
      ['workout_session_sets', 't1'],
      ['workout_session_sets', 't2'],
    ] as const) {
      expect(stored(table, id)).toMatchObject({ deleted_at: late, updated_at: late });
    }
  });

  it('keeps a set that its own feed has brought in a newer version', () => {
    const logged = (updated_at: string) => ({ ...set('t1'), updated_at });
    test.store.storeServerRows('workout_session_sets', [logged(noon)]);
    const arrive = (sets: MirrorRow[], fields: MirrorRow = {}) =>
      test.store.storeServerRows('workout_sessions', [
        session({ exercises: [exercise('e1', sets)], ...fields }),
      ]);
    arrive([logged(early)]);
    expect(stored('workout_session_sets', 't1')).toMatchObject({ updated_at: noon });
    arrive([logged(late)]);
    expect(stored('workout_session_sets', 't1')).toMatchObject({ updated_at: late });

    // The deletion at noon takes the set although its own version is from the evening. Afterwards
    // the morning copy brings it back, because the session around it is from noon and so no older
    // than the deletion.
    arrive([], { deleted_at: noon });
    expect(test.store.getRows('workout_session_sets')).toEqual([]);
    arrive([logged(early)]);
    expect(test.store.getRows('workout_session_sets')).toHaveLength(1);
  });

  it('leaves a deleted set deleted when an older copy of its session arrives', () => {
    const deleted = { ...set('t1'), updated_at: late, deleted_at: late };
    const arrive = (fields: MirrorRow, exerciseStamp = early) => {
      // Puts the deleted set back before each case, as the case before may have restored it.
      test.store.storeServerRows('workout_session_sets', [deleted]);
      const older = { ...set('t1'), updated_at: early };
      const exercises = [{ ...exercise('e1', [older]), updated_at: exerciseStamp }];
      test.store.storeServerRows('workout_sessions', [session({ exercises, ...fields })]);
      return test.store.getRows('workout_session_sets').length;
    };
    // Set and exercise are from the morning and the session from noon, all before the evening
    // deletion, so the set stays deleted. One parent as late as the deletion is enough to bring it
    // back.
    expect(arrive({ updated_at: noon })).toBe(0);
    // The exercise or the session has been restored since, and its sets with it.
    expect(arrive({ updated_at: noon }, late)).toBe(1);
    expect(arrive({ updated_at: late })).toBe(1);
  });

  it('keeps rows that have a pending local edit', () => {
    const row = session({ exercises: [exercise('e1', [set('t1')]), exercise('e2')] });
    // A pending session is skipped whole, so not even its exercises are stored.
    pending('workout_sessions', 's1');
    test.store.storeServerRows('workout_sessions', [row]);
    expect(test.store.getRows('workout_session_exercises', true)).toEqual([]);

    test.store.clearTable('_pending_changes');
    // Sets are gathered only from exercises that get through, so holding back `e1` holds back `t1`
    // too, while `e2` still arrives.
    pending('workout_session_exercises', 'e1');
    test.store.storeServerRows('workout_sessions', [row]);
    expect(test.store.getRows('workout_session_exercises').map(({ id }) => id)).toEqual(['e2']);
    expect(test.store.getRows('workout_session_sets', true)).toEqual([]);
  });
});

describe('supplement plans', () => {
  const item = (id: string, fields: MirrorRow = {}): MirrorRow => ({
    id,
    plan_id: 'p',
    updated_at: early,
    ...fields,
  });
  const arrive = (fields: MirrorRow) =>
    test.store.storeServerRows('supplement_plans', [{ id: 'p', updated_at: noon, ...fields }]);
  const items = () => test.store.getRows('supplement_plan_items').map(({ id }) => id);

  it('deletes items that a plan no longer lists, unless they changed since', () => {
    arrive({ items: [item('a'), item('b'), item('c', { updated_at: late })] });
    // A plan without a list says nothing about its items, unlike one with an empty list, so all
    // three stay.
    arrive({});
    expect(items()).toEqual(['a', 'b', 'c']);
    // Both `b` and `c` are missing from the list. The plan's noon is later than `b`, which gets it
    // as its deletion stamp, but earlier than `c`, which stays.
    arrive({ items: [item('a')] });
    expect(items()).toEqual(['a', 'c']);
    expect(stored('supplement_plan_items', 'b')).toMatchObject({
      deleted_at: noon,
      updated_at: noon,
    });
  });

  it('restores an item that a live plan lists again, and deletes all with the plan', () => {
    test.store.storeRows('supplement_plan_items', [
      item('back', { updated_at: '2026-01-01T10:00:00Z', deleted_at: early }),
      item('newer', { updated_at: late, deleted_at: late }),
    ]);
    // The copy of `back` is older than the stored row from ten o'clock, but a restored item is
    // measured by its plan's stamp, noon, and passes. The evening version of `newer` is later than
    // noon and wins.
    arrive({ items: [item('back'), item('newer')] });
    expect(items()).toEqual(['back']);
    arrive({ updated_at: late, deleted_at: late });
    expect(items()).toEqual([]);
  });
});

it('takes course modules from their courses', () => {
  // Modules are taken without a look at a parent link. An entry without a string id and a course
  // without a list yield nothing.
  test.store.storeServerRows('kb_courses', [
    { id: 'c', modules: [{ id: 'm' }, { no: 'id' }] },
    { id: 'd' },
  ]);
  expect(test.store.getRows('kb_modules')).toEqual([{ id: 'm' }]);
});

// The embedded copies are a day newer than the stored deletion, so their version alone would bring
// them back. Extraction looks up no pending changes for sets or modules, so `storeChildren` has to
// hold these rows back.
it.each([
  ['kb_modules', 'kb_courses', { modules: [{ id: 'x', updated_at: '2026-01-02T08:00:00Z' }] }],
  [
    'workout_session_sets',
    'workout_sessions',
    {
      exercises: [
        {
          id: 'e',
          workout_session_id: 'p',
          sets: [{ id: 'x', workout_session_exercise_id: 'e', updated_at: '2026-01-02T08:00:00Z' }],
        },
      ],
    },
  ],
])(
  'keeps a row of %s deleted whose deletion waits, whatever comes with its parent',
  (table, parent, fields) => {
    test.store.storeRows(table, [{ id: 'x', updated_at: late, deleted_at: late }]);
    pending(table, 'x');
    test.store.storeServerRows(parent, [{ id: 'p', ...fields }]);
    expect(test.store.getRows(table)).toEqual([]);
  },
);
