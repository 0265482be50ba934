/*
 * Turns a fixed table of training days into rows and hands them to `add`. `fill` has `workoutsOf`
 * build the workouts once, and both halves read the same result: `addTemplate` stores the whole
 * tree inside one template row, while `addLaterPlans` spreads it over rows of plans, workouts and
 * exercises for the second client. Ids are asked of the seed by names from the table, so those
 * names are part of the identity of the rows and not just labels.
 */
import type { Client, DataContext } from '../data/demo-data';
import { EXERCISES, type ExerciseKey, exerciseId } from '../data/exercises.data';
import type { Seed } from '../data/seed';

/**
 * Every slot holds the same object, not a copy, so a change to one set of `times(4, …)` would show
 * in all four.
 */
const times = (count: number, set: object) => Array.from({ length: count }, () => set);
/**
 * The upper end is also the target: `range(8, 10)` gives `reps` 10, `reps_min` 8 and `reps_max`
 * 10.
 */
const range = (reps_min: number, reps: number) => ({ reps, reps_min, reps_max: reps });
/**
 * Only the way down and the pause at the bottom vary: `tempo(3, 1)` gives 3, 1, 1, 0 in the order
 * of the fields.
 */
const tempo = (tempo_down: number, pause_bottom: number) => ({
  tempo_down,
  pause_bottom,
  tempo_up: 1,
  pause_top: 0,
});

/**
 * An activity stands here by its own name because it has no exercise behind it. `workoutsOf` tells
 * the two kinds apart by these same two words, so a further activity has to be added in both
 * places.
 */
type Entry = readonly [
  what: ExerciseKey | 'running' | 'cycling',
  prescription: object,
  notes?: string,
];

/**
 * The position of a day becomes its `day_index`, and that of an entry its `order_index`. The id of
 * an entry is asked for by the day's name and `what`, so a day should list the same exercise only
 * once. The later plans drop days from the front, so the order also decides what the second of
 * them contains.
 */
const DAYS: readonly (readonly [name: string, weekday: string, entries: readonly Entry[]])[] = [
  [
    'Oberkörper und Lauf',
    'WE',
    [
      [
        'bench',
        {
          supersetId: 'superset-A',
          sets: [
            { reps: 10, weight_kg: 30, rest_seconds: 60, is_warmup: true },
            {
              ...range(8, 10),
              weight_kg: 50,
              rest_seconds: 15,
              expected_rpe: 7.5,
              ...tempo(3, 1),
              notes: 'Kurz auf der Brust halten',
            },
            { ...range(8, 10), weight_kg: 52.5, rest_seconds: 15, expected_rpe: 8, ...tempo(3, 1) },
            {
              weight_kg: 45,
              rest_seconds: 15,
              expected_rpe: 9,
              ...tempo(2, 0),
              notes: 'Nur mit Hilfestellung',
              is_amrap: true,
            },
          ],
        },
        'Schulterblätter bleiben auf der Bank',
      ],
      [
        'row',
        {
          supersetId: 'superset-A',
          sets: [
            ...times(2, {
              ...range(10, 12),
              weight_kg: 40,
              rest_seconds: 120,
              expected_rpe: 8,
              ...tempo(2, 0),
            }),
            { reps: 15, weight_kg: 30, rest_seconds: 120, expected_rpe: 9, is_dropset: true },
          ],
        },
      ],
      [
        'running',
        {
          sets: [
            { duration_seconds: 480, is_warmup: true, pace: 405, hr_zone: 1 },
            { rest_seconds: 120, distance_m: 3000, pace: 320, hr_zone: 3 },
          ],
        },
        'Draußen oder auf dem Laufband',
      ],
    ],
  ],
  [
    'Unterkörper',
    'FR',
    [
      ['squat', { sets: times(4, { ...range(5, 7), weight_kg: 70, rest_seconds: 150 }) }],
      ['hipThrust', { sets: times(3, { reps: 10, weight_kg: 80, rest_seconds: 90 }) }],
      [
        'legCurl',
        {
          sets: [
            { reps: 12, weight_kg: 35, rest_seconds: 60 },
            {
              reps: 18,
              weight_kg: 35,
              is_rest_pause: true,
              rest_pause_config: { rest_seconds: 20, target_reps: [10, 5, 3] },
            },
          ],
        },
      ],
    ],
  ],
  [
    'Grundlage',
    'SU',
    [
      [
        'cycling',
        {
          activity_choices: ['cycling', 'running'],
          weekly_sessions: 2,
          sets: [{ duration_seconds: 2700, hr_zone: 2 }],
        },
      ],
    ],
  ],
];

/**
 * Shared by the template's own rule and the free-standing one, so a change here reaches both. Its
 * span of 8 to 10 repetitions is that of the bench sets built with `range(8, 10)`.
 */
const DOUBLE_PROGRESSION = {
  type: 'double_progressive',
  is_active: true,
  config: { minReps: 8, maxReps: 10, weightIncrementKg: 2.5, applyMode: 'review' },
};

/**
 * An activity gets a null `exercise_id` and its `activity_type`; an exercise gets its id and no
 * `activity_type` at all. The weekday is put into a weekly recurrence rule, so 'WE' becomes
 * `FREQ=WEEKLY;BYDAY=WE`.
 */
const workoutsOf = (seed: Seed) =>
  DAYS.map(([name, weekday, entries], day_index) => ({
    id: seed.id('hybrid-day', name),
    name,
    day_index,
    order_in_day: 0,
    rrule: `FREQ=WEEKLY;BYDAY=${weekday}`,
    scheduled_time: '18:00',
    notes: null,
    exercises: entries.map(([what, prescription, notes = null], order_index) => ({
      id: seed.id('hybrid-entry', name, what),
      order_index,
      notes,
      prescription,
      ...(what === 'running' || what === 'cycling'
        ? { exercise_id: null, kind: 'activity', activity_type: what }
        : { exercise_id: exerciseId(seed, what), kind: 'exercise' }),
    })),
  }));

type Workouts = ReturnType<typeof workoutsOf>;

/** A template that uses everything the editor offers, and plans in the states that are rarer. */
export function fill(context: DataContext): void {
  const workouts = workoutsOf(context.seed);
  addTemplate(context, workouts);
  // The second client is taken; with fewer than two there are no later plans, but the template is
  // still added.
  const [, client] = context.people.clients;
  if (client) addLaterPlans(context, client, workouts);
}

function addTemplate({ seed, add, people }: DataContext, workouts: Workouts): void {
  // This rule lives inside the template's `data` and is tied to the bench press, whose name it
  // carries along.
  const rule = {
    id: seed.id('hybrid-rule'),
    name: 'Hauptübung',
    ...DOUBLE_PROGRESSION,
    exercise_id: exerciseId(seed, 'bench'),
    exercise_name: EXERCISES.bench.de,
  };
  const created_by = people.owner.id;
  add(
    'workout_templates',
    {
      id: seed.id('workout-template', 'hybrid'),
      name: 'Kraft und Laufen',
      description: 'Zwei Krafttage mit Supersätzen, dazu Grundlagenausdauer.',
      is_template: true,
      created_by,
      data: { version: 1, progression_rules: [rule], workouts },
    },
    seed.instant(-60),
  );
  // Without an `exercise_id` this rule is bound to no single exercise, unlike the one inside the
  // template.
  add(
    'progression_rules',
    { id: seed.id('rule-template'), name: 'Unser Standard', ...DOUBLE_PROGRESSION, created_by },
    seed.instant(-120),
  );
}

/** Both begin after the current plan has ended, so they add nothing to the coming weeks. */
function addLaterPlans({ seed, add }: DataContext, client: Client, workouts: Workouts): void {
  // The first plan is written by the trainer and the second by the client, which ends up in
  // `created_by`.
  const plans = [
    ['Aufbau im Frühjahr', client.trainerId],
    ['Mein Urlaubsplan', client.id],
  ] as const;
  for (const [index, [name, author]] of plans.entries()) {
    const [workout_plan_id, user_id, at] = [
      seed.id('later-plan', name),
      client.id,
      seed.instant(-2),
    ];
    // The plans do not overlap: the first runs from day 90 to 140, the second from 150 to 200.
    add(
      'workout_plans',
      {
        id: workout_plan_id,
        name,
        user_id,
        client_contract_id: client.contractId,
        start_date: seed.day(90 + 60 * index),
        end_date: seed.day(140 + 60 * index),
        is_template: false,
        is_active: true,
        created_by: author,
      },
      at,
    );
    // The first plan takes all three days, the second leaves out the first day and so starts at
    // `day_index` 1. `exercises` is taken off because the entries get rows of their own.
    for (const { exercises, ...day } of workouts.slice(index)) {
      // `day.id` is the id used in the template. Joined with the plan's name it yields one for
      // this plan, as both plans contain the same days. The new `id` must come after the spread,
      // or the template's would win.
      const workout_id = seed.id('later-day', name, day.id);
      add('workouts', { ...day, id: workout_id, workout_plan_id, user_id }, at);
      for (const entry of exercises)
        add(
          'workout_exercises',
          { ...entry, id: seed.id('later-entry', name, entry.id), workout_id, user_id },
          at,
        );
    }
  }
}
