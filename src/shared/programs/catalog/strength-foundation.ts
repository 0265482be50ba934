/*
 * Builds a twelve-week barbell plan from one table of training days and one scheme per phase. Each
 * phase repeats the same three days for four weeks, and only the main lift's sets, repetitions,
 * effort and rest change between phases. The other lifts keep the same assistance scheme
 * throughout.
 */
import type {
  LocalizedText,
  ProgramTemplate,
  TemplateEntry,
  TemplatePhase,
} from '../program-template';
import { PROGRAM_EXERCISE_IDS } from './program-exercises';

type Lift = keyof typeof PROGRAM_EXERCISE_IDS;

interface Scheme {
  readonly sets: number;
  readonly reps: readonly [min: number, max: number];
  readonly rpe: number;
  readonly rest: number;
}

/**
 * Shared by all phases, so a change here alters every lift that is not the first of its day.
 */
const ASSISTANCE: Scheme = { sets: 3, reps: [8, 12], rpe: 7, rest: 90 };
const WARM_UP = { reps: 8, rest_seconds: 60, is_warmup: true };

/** The first lift of a day is its main one. */
const DAYS: readonly (readonly [day: number, name: LocalizedText, ...lifts: Lift[]])[] = [
  [0, { en: 'Squat day', de: 'Kniebeugetag' }, 'squat', 'press', 'row'],
  [2, { en: 'Bench day', de: 'Bankdrücktag' }, 'bench', 'lunge', 'pullup'],
  [4, { en: 'Deadlift day', de: 'Kreuzhebetag' }, 'deadlift', 'bench', 'row'],
];

/**
 * The target is the top of the range, with both ends kept beside it. The squat in the base phase
 * gets a warm-up of 8, then three sets with `reps` 10, `reps_min` 8 and `reps_max` 10.
 */
function entry(lift: Lift, scheme: Scheme, warmUps: readonly object[]): TemplateEntry {
  const [reps_min, reps_max] = scheme.reps;
  const targets = { expected_rpe: scheme.rpe, rest_seconds: scheme.rest };
  const workingSets = Array(scheme.sets).fill({ reps: reps_max, reps_min, reps_max, ...targets });
  const prescription = { sets: [...warmUps, ...workingSets] };
  // The lift serves as the entry's key, so a day must not list the same lift twice. Bench appears
  // on two days, which is fine because keys only have to differ within a workout.
  return { key: lift, exercise_id: PROGRAM_EXERCISE_IDS[lift], prescription };
}

/**
 * The workouts name no `weeks`, so the compiler schedules them in every week of the phase.
 */
const phase = (key: string, name: LocalizedText, main: Scheme): TemplatePhase => ({
  key,
  name,
  weeks: 4,
  workouts: DAYS.map(([day, dayName, ...lifts]) => ({
    key: `day-${day}`,
    name: dayName,
    day,
    notes: {
      en: 'Add weight once every set reaches the top of its range.',
      de: 'Erhöhe das Gewicht, sobald jeder Satz das obere Ende seines Bereichs erreicht.',
    },
    entries: lifts.map((lift, index) =>
      index === 0 ? entry(lift, main, [WARM_UP]) : entry(lift, ASSISTANCE, []),
    ),
  })),
});

export const strengthFoundation: ProgramTemplate = {
  id: 'strength-foundation',
  content_version: 1,
  name: { en: 'Twelve weeks of strength', de: 'Zwölf Wochen Kraft' },
  description: {
    en: 'Three barbell days a week, from volume to heavy sets in three blocks.',
    de: 'Drei Langhanteltage pro Woche, in drei Blöcken vom Volumen zu schweren Sätzen.',
  },
  anchor: 'start_date',
  phases: [
    phase('base', { en: 'Base', de: 'Grundlage' }, { sets: 3, reps: [8, 10], rpe: 7, rest: 120 }),
    phase('build', { en: 'Build', de: 'Aufbau' }, { sets: 4, reps: [5, 7], rpe: 8, rest: 150 }),
    phase(
      'peak',
      { en: 'Peak', de: 'Maximalkraft' },
      { sets: 5, reps: [2, 4], rpe: 8.5, rest: 210 },
    ),
  ],
};
