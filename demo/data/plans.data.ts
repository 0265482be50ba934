import { currentPhaseId } from './care.data';
import type { Client, DataContext } from './demo-data';
import { EXERCISES, type ExerciseKey, exerciseId } from './exercises.data';

export interface PlannedExercise {
  readonly key: ExerciseKey;
  readonly reps: number;
  /** A man's load at the start of the plan. */
  readonly kg: number | null;
}

export interface PlannedDay {
  readonly name: string;
  /** Weekday as in recurrence rules, and its number (Sunday is 0). */
  readonly weekday: readonly [code: string, number: number];
  readonly exercises: readonly PlannedExercise[];
}

export const SETS = 4;
const PLAN_START = -98;

/** The client's load on a day of the plan: every second week it rises a little. */
export function loadOn(day: number, { gender }: Client, { kg }: PlannedExercise): number | null {
  if (kg === null) return null;
  const start = Math.round((gender === 'female' ? kg * 0.6 : kg) / 2.5) * 2.5;
  return start + Math.floor((day - PLAN_START) / 14) * (start > 40 ? 2.5 : 1);
}

const SQUAT: PlannedExercise = { key: 'squat', reps: 6, kg: 75 };

export const WEEK: readonly PlannedDay[] = [
  {
    name: 'Unterkörper',
    weekday: ['MO', 1],
    exercises: [
      SQUAT,
      { key: 'legCurl', reps: 10, kg: 40 },
      { key: 'lunge', reps: 12, kg: 16 },
      { key: 'calfRaise', reps: 12, kg: 55 },
    ],
  },
  {
    name: 'Oberkörper drücken',
    weekday: ['WE', 3],
    exercises: [
      { key: 'bench', reps: 6, kg: 60 },
      { key: 'press', reps: 8, kg: 35 },
      { key: 'cableFly', reps: 12, kg: 15 },
      { key: 'pushdown', reps: 12, kg: 22.5 },
    ],
  },
  {
    name: 'Rücken und Rumpf',
    weekday: ['FR', 5],
    exercises: [
      { key: 'deadlift', reps: 5, kg: 90 },
      { key: 'pullup', reps: 6, kg: null },
      { key: 'row', reps: 8, kg: 50 },
      { key: 'plank', reps: 1, kg: null },
    ],
  },
];

const prescription = (reps: number, weight_kg: number | null, wantsVideo = false) => ({
  sets: Array.from({ length: SETS }, (_, index) => ({
    reps,
    weight_kg,
    rest_seconds: 120,
    ...(index === 0 && { is_warmup: true }),
    ...(wantsVideo && index === SETS - 1 && { video_required: true }),
  })),
});

export const workoutId = ({ seed }: DataContext, client: Client, day: PlannedDay) =>
  seed.id('workout', client.id, day.name);

export const plannedId = (context: DataContext, client: Client, day: PlannedDay, key: string) =>
  context.seed.id('planned', client.id, day.name, key);

export const clientsWithPlan = ({ people }: DataContext): readonly Client[] =>
  people.clients.filter(({ active }) => active).slice(0, 16);

/** Templates of the company, and the plans that some clients train by. */
export function fill(context: DataContext): void {
  addTemplates(context);
  for (const client of clientsWithPlan(context)) addPlan(context, client);
}

const TEMPLATES = [
  ['Ganzkörper für den Einstieg', 1],
  ['Drei Tage Kraft', 3],
  ['Zwei Tage für Vielbeschäftigte', 2],
] as const;

function addTemplates({ seed, add, people }: DataContext): void {
  for (const [name, days] of TEMPLATES) {
    const workouts = WEEK.slice(0, days).map((day, day_index) => ({
      id: seed.id('template-day', name, day.name),
      name: day.name,
      day_index,
      order_in_day: 0,
      rrule: `FREQ=WEEKLY;BYDAY=${day.weekday[0]}`,
      scheduled_time: null,
      notes: null,
      exercises: day.exercises.map((planned, order_index) => ({
        id: seed.id('template-entry', name, day.name, planned.key),
        exercise_id: exerciseId(seed, planned.key),
        order_index,
        notes: null,
        prescription: prescription(planned.reps, planned.kg),
      })),
    }));
    const id = seed.id('workout-template', name);
    add(
      'workout_templates',
      { id, name, description: null, created_by: people.owner.id, data: { version: 1, workouts } },
      seed.instant(-250),
    );
  }
}

function addPlan(context: DataContext, client: Client): void {
  const { seed, add, people } = context;
  const first = Math.max(client.since, PLAN_START);
  const at = seed.instant(first);
  const planId = seed.id('workout-plan', client.id);
  const featured = people.clients.indexOf(client) < 2;
  add(
    'workout_plans',
    {
      id: planId,
      user_id: client.id,
      client_contract_id: client.contractId,
      phase_id: featured ? currentPhaseId(context, client) : null,
      template_id: seed.id('workout-template', TEMPLATES[1][0]),
      name: 'Drei Tage Kraft',
      start_date: seed.day(first),
      end_date: seed.day(28),
      published_at: at,
      version_no: 1,
      is_template: false,
      is_active: true,
      created_by: client.trainerId,
    },
    at,
  );
  for (const [day_index, day] of WEEK.entries()) {
    const workout_id = workoutId(context, client, day);
    add(
      'workouts',
      {
        id: workout_id,
        workout_plan_id: planId,
        user_id: client.id,
        name: day.name,
        day_index,
        order_in_day: 0,
        rrule: `FREQ=WEEKLY;BYDAY=${day.weekday[0]}`,
      },
      at,
    );
    for (const [order_index, planned] of day.exercises.entries()) {
      add(
        'workout_exercises',
        {
          id: plannedId(context, client, day, planned.key),
          workout_id,
          exercise_id: exerciseId(seed, planned.key),
          user_id: client.id,
          kind: 'exercise',
          order_index,
          prescription: prescription(
            planned.reps,
            loadOn(0, client, planned),
            featured && planned.key === 'squat',
          ),
        },
        at,
      );
    }
  }
  if (featured) addProgression(context, client, planId);
  if (featured) addExceptions(context, client);
}

/** Single days on which the plan does not hold. */
function addExceptions({ seed, add }: DataContext, client: Client): void {
  const days = [
    [4, 'workout', 'skip', 'Auf Dienstreise'],
    [6, 'nutrition', 'note', 'Geburtstag: einfach genießen'],
  ] as const;
  for (const [day, feature, mode, note] of days) {
    const id = seed.id('day-override', client.id, day);
    add(
      'day_overrides',
      {
        id,
        user_id: client.id,
        client_contract_id: client.contractId,
        feature,
        mode,
        note,
        override_date: seed.day(day),
        payload: null,
      },
      seed.instant(-1),
    );
  }
}

function addProgression(context: DataContext, client: Client, workout_plan_id: string): void {
  const { seed, add } = context;
  const squatDay = WEEK.find(({ exercises }) => exercises.includes(SQUAT));
  const workout_exercise_id = squatDay && plannedId(context, client, squatDay, SQUAT.key);
  const rule_id = seed.id('progression-rule', client.id);
  const exercise = { exercise_id: exerciseId(seed, 'squat'), exercise_name: EXERCISES.squat.en };
  const config = { weightIncrementKg: 2.5, repTarget: 6, setTarget: 4, applyMode: 'review' };
  const rule = { workout_plan_id, name: 'Kniebeuge linear', type: 'linear', is_active: true };
  add('progression_rules', { id: rule_id, ...rule, ...exercise, config }, seed.instant(-90));
  add(
    'progression_history',
    {
      id: seed.id('progression-hold', client.id),
      user_id: client.id,
      rule_id,
      rule_name: rule.name,
      workout_exercise_id,
      ...exercise,
      date: seed.day(-7),
      action: 'hold',
      hold_reason: 'target_not_met',
      weakest_set_reps: 4,
      target_reps: 6,
      was_automatic: true,
      was_accepted: false,
    },
    seed.instant(-7, 20),
  );
  for (const day of [-28, -14, 0]) {
    const old_weight = loadOn(day, client, SQUAT) ?? 0;
    add(
      'progression_history',
      {
        id: seed.id('progression', client.id, day),
        user_id: client.id,
        rule_id,
        rule_name: rule.name,
        workout_exercise_id,
        ...exercise,
        date: seed.day(day),
        old_weight,
        new_weight: old_weight + 2.5,
        action: 'weight_increase',
        reasoning: 'Alle Arbeitssätze haben das Ziel erreicht.',
        was_automatic: true,
        was_accepted: day < 0,
      },
      seed.instant(day, 20),
    );
  }
}
