/*
 * Checks how mergeRows joins edits of one table row under the column rules of the real schema. The
 * first table compares both halves of the outcome: what is left to save on top of `latest`, and
 * what the user wanted but lost to a colleague's edit. The property test then merges random
 * versions and checks that a load never ends up beside an exercise, activity or machine it wasn't
 * given for, in plain rows as well as inside template documents.
 */
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { mergeRows, valuesOf } from './merge-rows';

/**
 * Returns the merged values that differ from `latest`, then the wanted values that had to give
 * way. `isOlder` keeps its default, so own edits count as the later ones.
 */
const merged = (table: string, ...versions: [own: object, base: object, latest: object]) => {
  const [own, base, latest] = versions.map((version) => ({ ...version }));
  const { left, lost } = mergeRows(table, own ?? {}, base ?? {}, latest ?? {});
  return [valuesOf(left, 'merged'), valuesOf(lost, 'wanted')];
};

// An empty first object means that `latest` stands unchanged, an empty second one that nothing was
// lost. Columns that belong together go as a whole: an own end of 15 March joined with a
// colleague's start of 23 March would end before it begins, so both own dates are lost together.
// `difficulty` asks nobody, and the later `hard` replaces `medium`.
it.each<
  [string, string, [own: object, base: object, latest: object], [left: object, lost: object]]
>([
  [
    'the later choice, and asks about words',
    'exercises',
    [
      { difficulty: 'hard', name: 'Mine' },
      { difficulty: 'easy', name: 'Squat' },
      { difficulty: 'medium', name: 'Theirs' },
    ],
    [{ difficulty: 'hard' }, { name: 'Mine' }],
  ],
  [
    "a colleague's word in a list beside an own one",
    'tasks',
    [{ tags: ['a', 'mine'] }, { tags: ['a'] }, { tags: '{a,theirs}' }],
    [{ tags: ['a', 'theirs', 'mine'] }, {}],
  ],
  [
    'no contract that ends before it begins',
    'client_contracts',
    [
      { start_date: '2026-03-02', end_date: '2026-03-15' },
      { start_date: '2026-03-02', end_date: '2026-03-29' },
      { start_date: '2026-03-23', end_date: '2026-03-29' },
    ],
    [{}, { start_date: '2026-03-02', end_date: '2026-03-15' }],
  ],
  [
    'a load in the unit in which it was logged',
    'workout_session_sets',
    [
      { actual_weight_kg: 60, load_display_unit: null },
      { actual_weight_kg: null, load_display_unit: null },
      { actual_weight_kg: null, load_display_unit: 'level' },
    ],
    [{}, { actual_weight_kg: 60, load_display_unit: null }],
  ],
  [
    'when the client began, not when a trainer logged the first set',
    'workout_sessions',
    [
      { status: 'in_progress', started_at: '2026-03-02T10:05:00Z' },
      { status: 'planned', started_at: null },
      { status: 'in_progress', started_at: '2026-03-02T10:00:00Z' },
    ],
    [{}, {}],
  ],
  [
    'how far the client has run, and asks how long',
    'workout_session_sets',
    [
      { actual_metrics: { duration: 1800 } },
      { actual_metrics: null },
      { actual_metrics: { duration: 1660, distance: 5200 } },
    ],
    [{}, { actual_metrics: { duration: 1800, distance: 5200 } }],
  ],
  [
    'no dose of one product under the name of another',
    'supplement_plan_items',
    [
      { name: 'Zinc', amount: 25 },
      { name: 'Magnesium', amount: 400 },
      { name: 'Magnesium', amount: 300 },
    ],
    [{}, { name: 'Zinc', amount: 25 }],
  ],
  [
    'the new end of a plan that was closed by mistake and opened again',
    'supplement_plans',
    [
      { status: 'active', end_date: '2026-04-20' },
      { status: 'active', end_date: '2026-03-20' },
      { status: 'active', end_date: '2026-03-20' },
    ],
    [{ end_date: '2026-04-20' }, {}],
  ],
  [
    'the sets of two authors on the same machine',
    'workout_exercises',
    [
      { equipment_variant_id: 'press', prescription: { sets: [{ reps: 8 }, { reps: 5 }] } },
      { equipment_variant_id: 'press', prescription: { sets: [{ reps: 5 }, { reps: 5 }] } },
      { equipment_variant_id: 'press', prescription: { sets: [{ reps: 5 }, { reps: 9 }] } },
    ],
    [{ equipment_variant_id: 'press', prescription: { sets: [{ reps: 8 }, { reps: 9 }] } }, {}],
  ],
  [
    "nobody's number under another name",
    'profiles',
    [
      { emergency_contact_name: 'Paul', emergency_contact_phone: '0171 3' },
      { emergency_contact_name: 'Paul', emergency_contact_phone: '0171 1' },
      { emergency_contact_name: 'Aylin', emergency_contact_phone: '0171 2' },
    ],
    [{}, { emergency_contact_name: 'Paul', emergency_contact_phone: '0171 3' }],
  ],
  [
    'nothing where others have only spelt it differently',
    'habits',
    [
      { cue_text: 'After work', weekdays: [1, 4] },
      { cue_text: null, weekdays: [1, 3] },
      { cue_text: '', weekdays: '{1,3}' },
    ],
    [{ cue_text: 'After work', weekdays: [1, 4] }, {}],
  ],
])('keeps %s', (_, table, versions, wanted) => {
  expect(merged(table, ...versions)).toEqual(wanted);
});

/**
 * The ids are the same in every version, so the merge descends through both lists to the entry
 * itself.
 */
const inTemplate = (entry: object) => ({
  data: { workouts: [{ id: 1, exercises: [{ id: 2, ...entry }] }] },
});
const inRow = (entry: object) => entry;

it.each([
  ['workout_exercises', 'exercise_id', inRow],
  ['workout_exercises', 'activity_type', inRow],
  ['workout_exercises', 'equipment_variant_id', inRow],
  ['workout_templates', 'exercise_id', inTemplate],
  ['workout_templates', 'activity_type', inTemplate],
])(
  'leaves in %s no load to another %s than it was given for, whoever edits',
  (table, name, put) => {
    // The doubled 1 makes versions agree more often, so that sets of the same exercise get joined
    // too.
    const version = fc
      .record({
        given: fc.constantFrom(1, 1, 2, 3),
        loads: fc.array(fc.integer({ max: 3, min: 1 })),
      })
      .map(({ given, loads }) => {
        // The tens digit records what the load was given for: load 3 for `of 2` weighs 23.
        const sets = loads.map((load) => ({ weight_kg: given * 10 + load }));
        return { ...put({ [name]: `of ${given}`, prescription: { sets } }) };
      });
    fc.assert(
      fc.property(version, version, version, fc.boolean(), (own, base, latest, isOlder) => {
        // All edited columns are checked, including those that equal `latest`.
        const { fields } = mergeRows(table, own, base, latest, { isOlder });
        // What is offered to the user as lost has to be as consistent as what is saved.
        for (const side of ['merged', 'wanted'] as const) {
          const text = JSON.stringify(valuesOf(fields, side));
          const [, given] = /"of (.)"/.exec(text) ?? [];
          // Compares the first digit of each weight with the number in the name. A result without
          // sets passes, having no load to misplace.
          for (const [, load] of text.matchAll(/weight_kg":(.)/g)) expect(load).toBe(given);
        }
      }),
    );
  },
);
