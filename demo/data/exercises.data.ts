/*
 * Defines the exercises of the demo and writes one row for each into the exercises table. Names,
 * movement, gear and muscles stand in one record, while aliases and descriptions are kept in
 * others under the same keys. Other data refer to an exercise through exerciseId, which needs only
 * the seed and the key, so it doesn't matter whether the rows exist yet. The order of the entries
 * carries meaning: fill derives difficulty, the foundational mark and the owner from the position.
 */
import { PROGRAM_EXERCISE_IDS } from '@shared/programs/catalog/program-exercises';
import { muscleFullName } from '@shared/training/muscle-taxonomy';
import type { DataContext } from './demo-data';
import type { Seed } from './seed';

/**
 * The English name becomes the row's name; the German one is stored only as a translation, and
 * only for shared exercises.
 */
interface Exercise {
  readonly en: string;
  readonly de: string;
  readonly movement: string;
  readonly gear: string;
  /** Muscle id and how much it works, in percent. */
  readonly muscles: Readonly<Record<string, number>>;
}

/**
 * Takes its values by position to keep the table below compact. English comes before German, and a
 * swap would go unnoticed by the compiler, as both are strings.
 */
const exercise = (
  en: string,
  de: string,
  movement: string,
  gear: string,
  muscles: Exercise['muscles'],
): Exercise => ({ en, de, movement, gear, muscles });

/**
 * These ids are stored as muscle_id and also passed to muscleFullName for the readable name, so
 * they have to be spelled as in the muscle taxonomy.
 */
const CHEST = 'chest.pectoralis_major';
const LATS = 'back.latissimus_dorsi';
const TRAPS = 'back.trapezius';
const SPINE = 'back.erector_spinae';
const DELTS = 'shoulders.deltoid';
const BICEPS = 'arms.biceps_brachii';
const TRICEPS = 'arms.triceps_brachii';
const QUADS = 'legs.quadriceps';
const GLUTES = 'legs.gluteus_maximus';
const HAMSTRINGS = 'legs.hamstrings';
const CALVES = 'legs.gastrocnemius';
const ABS = 'core.rectus_abdominis';

/** The catalogue that every company shares. */
export const EXERCISES = {
  squat: exercise('Back squat', 'Kniebeuge', 'squat', 'FREE_WEIGHTS', {
    [QUADS]: 85,
    [GLUTES]: 70,
  }),
  bench: exercise('Bench press', 'Bankdrücken', 'horizontal_push', 'FREE_WEIGHTS', {
    [CHEST]: 85,
    [TRICEPS]: 45,
  }),
  deadlift: exercise('Deadlift', 'Kreuzheben', 'hinge', 'FREE_WEIGHTS', {
    [HAMSTRINGS]: 75,
    [SPINE]: 70,
  }),
  press: exercise('Overhead press', 'Schulterdrücken', 'vertical_push', 'FREE_WEIGHTS', {
    [DELTS]: 85,
    [TRICEPS]: 45,
  }),
  row: exercise('Barbell row', 'Langhantelrudern', 'horizontal_pull', 'FREE_WEIGHTS', {
    [LATS]: 75,
    [BICEPS]: 40,
  }),
  pullup: exercise('Pull-up', 'Klimmzug', 'vertical_pull', 'BODYWEIGHT', {
    [LATS]: 85,
    [BICEPS]: 50,
  }),
  lunge: exercise('Walking lunge', 'Ausfallschritt im Gehen', 'lunge', 'FREE_WEIGHTS', {
    [QUADS]: 75,
    [GLUTES]: 65,
  }),
  legCurl: exercise('Leg curl', 'Beinbeuger', 'isolation', 'SELECTORIZED', { [HAMSTRINGS]: 90 }),
  pulldown: exercise('Lat pulldown', 'Latzug', 'vertical_pull', 'CABLE', {
    [LATS]: 85,
    [BICEPS]: 40,
  }),
  cableFly: exercise('Cable fly', 'Fliegende am Kabelzug', 'isolation', 'CABLE', { [CHEST]: 80 }),
  facePull: exercise('Face pull', 'Face Pull', 'horizontal_pull', 'CABLE', {
    [DELTS]: 65,
    [TRAPS]: 45,
  }),
  plank: exercise('Plank', 'Unterarmstütz', 'core', 'BODYWEIGHT', { [ABS]: 75 }),
  calfRaise: exercise('Calf raise', 'Wadenheben', 'isolation', 'SELECTORIZED', { [CALVES]: 90 }),
  curl: exercise('Dumbbell curl', 'Kurzhantelcurl', 'isolation', 'FREE_WEIGHTS', { [BICEPS]: 90 }),
  pushdown: exercise('Triceps pushdown', 'Trizepsdrücken am Kabel', 'isolation', 'CABLE', {
    [TRICEPS]: 90,
  }),
  hipThrust: exercise('Hip thrust', 'Hüftheben', 'hinge', 'BENCH_RACK', {
    [GLUTES]: 90,
    [HAMSTRINGS]: 45,
  }),
  pushup: exercise('Push-up', 'Liegestütz', 'horizontal_push', 'BODYWEIGHT', {
    [CHEST]: 75,
    [TRICEPS]: 45,
  }),
  legPress: exercise('Leg press', 'Beinpresse', 'squat', 'SELECTORIZED', {
    [QUADS]: 85,
    [GLUTES]: 50,
  }),
} as const;

/**
 * Derived from the table, so a new entry without a description fails to compile, whereas aliases
 * may be left out.
 */
export type ExerciseKey = keyof typeof EXERCISES;

/**
 * The wider type allows a lookup with every key; those without a fixed id give undefined.
 */
const FIXED_IDS: Readonly<Partial<Record<ExerciseKey, string>>> = PROGRAM_EXERCISE_IDS;

/**
 * An exercise that the shared programs refer to keeps their fixed id, so that those references
 * hold in every demo. The others get an id derived from the seed and the key.
 */
export const exerciseId = (seed: Seed, key: ExerciseKey) =>
  FIXED_IDS[key] ?? seed.id('exercise', key);

/**
 * Further names for an exercise. Keys that are absent here are stored with an empty list.
 */
const ALIASES: Readonly<Partial<Record<ExerciseKey, readonly string[]>>> = {
  squat: ['Squat', 'Langhantelkniebeuge'],
  bench: ['Flachbankdrücken'],
  deadlift: ['Kreuzheben', 'Conventional deadlift'],
  press: ['Überkopfdrücken', 'Military press', 'OHP'],
  pulldown: ['Latziehen'],
  plank: ['Planke'],
};

const DESCRIPTIONS: Readonly<Record<ExerciseKey, string>> = {
  squat: 'Bar on the upper back. Sit down until the hips are below the knees.',
  bench: 'Lower the bar to the breastbone with the shoulder blades drawn together.',
  deadlift: 'Lift the bar from the floor with a long spine and finish standing tall.',
  press: 'Press from the collarbones to straight arms, ribs down.',
  row: 'Hinge forward and pull the bar to the lower ribs.',
  pullup: 'From a full hang until the chin clears the bar.',
  lunge: 'Long steps with a dumbbell in each hand.',
  legCurl: 'Curl the heels in and keep the hips on the pad.',
  pulldown: 'Pull the bar to the collarbones, elbows down.',
  cableFly: 'Bring the handles together in a wide arc.',
  facePull: 'Pull the rope to the forehead and turn the hands outwards.',
  plank: 'Hold one line from head to heels.',
  calfRaise: 'From a deep stretch up onto the toes.',
  curl: 'Elbows at the sides, palms turning up.',
  pushdown: 'Straighten the arms without moving the elbows.',
  hipThrust: 'Shoulders on a bench. Drive the hips up and pause.',
  pushup: 'Chest to the floor, body in one line.',
  legPress: 'Lower the sled as far as the back stays on the pad.',
};

/** The exercise library; `training/catalogue.data.ts` links its equipment, texts and pictures. */
export function fill({ seed, add, people }: DataContext): void {
  const at = seed.instant(-400);
  // Object.keys returns the entries in the order in which they are written, on which the rules by
  // index below depend. It is typed as string[], hence the cast.
  const keys = Object.keys(EXERCISES) as ExerciseKey[];
  // Of 18 exercises, 0 to 5 (squat to pull-up) are foundational, and every third from 0 on is
  // intermediate: squat, press, lunge, cable fly, calf raise, hip thrust. Indexes 16 and 17,
  // push-up and leg press, belong to the company. Appending an entry would therefore make the
  // push-up a shared one; insert new ones further up, knowing that this shifts the difficulty of
  // those behind.
  for (const [index, key] of keys.entries()) {
    const { en, de, movement, gear, muscles } = EXERCISES[key];
    // The last two were made by the company itself; a translated name would hide their renaming.
    const isShared = index < keys.length - 2;
    // From 60 percent on a muscle counts as primary. For the bench press that makes the chest with
    // 85 primary and the triceps with 45 secondary.
    const engagements = Object.entries(muscles).map(([muscle_id, engagement_percentage]) => ({
      muscle_id,
      muscle_name: muscleFullName(muscle_id),
      role: engagement_percentage >= 60 ? 'primary' : 'secondary',
      engagement_percentage,
    }));
    // The null in company_id has to be written out for shared exercises: rowAdder puts in the
    // company's id first and lets these columns replace it, so leaving it out would make the
    // exercise the company's own.
    add(
      'exercises',
      {
        id: exerciseId(seed, key),
        company_id: isShared ? null : people.companyId,
        name: en,
        description: DESCRIPTIONS[key],
        categories: [movement === 'core' ? 'stability' : 'strength'],
        instructions: null,
        difficulty: index % 3 === 0 ? 'intermediate' : 'beginner',
        movement_pattern: movement,
        modality: 'strength',
        equipment_classes: [gear],
        is_foundational: index < 6,
        is_template: true,
        is_retired: false,
        tags: [],
        j_name_i18n: isShared ? { de, en } : null,
        j_aliases: ALIASES[key] ?? [],
        j_muscle_engagements: { muscle_engagements: engagements },
      },
      at,
    );
  }
}
