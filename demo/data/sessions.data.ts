/*
 * Builds three months of training for the first two clients: gym sessions on planned weekdays,
 * runs on Sundays, and a record per weighted exercise. Control goes from `fill` down through
 * session, exercise and set, while volumes come back up, so each parent row is added after its
 * children. One dice per client is shared by all of these steps, and an extra or reordered roll
 * changes everything rolled after it. The `records` map is shared in the same way: `addSet`
 * updates it, and `fill` writes it out once all days are done.
 */
import { sum } from '@shared/core/numbers';
import { MINUTE_MS } from '@shared/days/civil-day';
import { sessionVolumeCountsSet } from '@shared/training/session-volume';
import { type Instant, instantOf } from '../clock';
import type { Client, DataContext } from './demo-data';
import { EXERCISES, exerciseId } from './exercises.data';
import { filmedDay, filmedSet } from './filmed-set';
import {
  loadOn,
  type PlannedDay,
  type PlannedExercise,
  plannedId,
  SETS,
  WEEK,
  workoutId,
} from './plans.data';
import { addPulse } from './pulse';
import { between, type Dice } from './seed';

const DAYS = 90;
/** Before that the clients trained without a watch. */
const PULSE_DAYS = 21;
const PLATES = 8;
/**
 * Spread last over a finished set in `addSet`, so that these values replace the ones already
 * rolled. A field not listed here keeps its value.
 */
const SKIPPED_SET = {
  status: 'skipped',
  actual_reps: null,
  actual_weight_kg: null,
  actual_rpe: null,
  reps_variance: null,
  weight_variance_kg: null,
  volume_kg: null,
  completed_at: null,
} as const;

/** What the two featured clients have trained, and their records. */
export function fill(context: DataContext): void {
  for (const client of context.people.clients.slice(0, 2)) {
    const dice = context.seed.dice('sessions', client.name);
    const records = new Map<string, BestSet>();
    // Runs from the oldest day to yesterday; today is left out. A record therefore carries the
    // time when its best set was first reached, since a later equal set doesn't replace it.
    for (let day = -DAYS; day < 0; day += 1) {
      const weekday = new Date(context.seed.time(day)).getUTCDay();
      // The second item of `weekday` has to follow getUTCDay, where Sunday is 0. Without a match
      // it is a rest day, and no attendance roll is made.
      const planned = WEEK.find((entry) => entry.weekday[1] === weekday);
      // About 88 of 100 planned days are trained, and the filmed day is trained whatever the roll,
      // as the video needs its set. The roll comes first in the condition, so the filmed day uses
      // one up like any other.
      if (planned && (dice() < 0.88 || day === filmedDay(context.seed))) {
        addSession(context, client, planned, day, dice, records);
      }
      if (weekday === 0 && dice() < 0.7) addRun(context, client, day, dice);
    }
    for (const record of records.values()) addRecord(context, client, record);
  }
}

/** The heaviest set of an exercise so far. */
interface BestSet {
  readonly exercise: PlannedExercise;
  readonly kg: number;
  readonly reps: number;
  readonly at: Instant;
}

/**
 * What stays the same throughout one session, handed down so that exercises and sets can derive
 * their ids and times. `dice` and `records` are the client's own objects, not copies.
 */
interface Performed {
  readonly client: Client;
  readonly planned: PlannedDay;
  readonly date: string;
  readonly sessionId: string;
  readonly start: number;
  readonly minutes: number;
  /** The filmed session carries everything that a review can show. */
  readonly isFilmed: boolean;
  readonly day: number;
  readonly dice: Dice;
  readonly records: Map<string, BestSet>;
}

function addSession(
  context: DataContext,
  client: Client,
  planned: PlannedDay,
  day: number,
  dice: Dice,
  records: Performed['records'],
): void {
  const { seed, add } = context;
  const date = seed.day(day);
  // The latest start is 17:59 and the longest session 72 minutes, so a session ends by 19:11 UTC
  // on the day it began.
  const start = seed.time(day, between(dice, 5, 17), between(dice, 0, 59));
  const minutes = between(dice, 48, 72);
  // Client and date alone make the id, which allows one session per client and day.
  const id = seed.id('session', client.id, date);
  const isFilmed = client === context.people.clients[0] && day === filmedDay(seed);
  const performed = { client, planned, date, sessionId: id, start, minutes, day, dice, records };
  const volumes = planned.exercises.map((_, index) =>
    addExercise(context, { ...performed, isFilmed }, index),
  );
  const total_volume_kg = sum(volumes);
  const completed_at = instantOf(start + minutes * MINUTE_MS);
  add(
    'workout_sessions',
    {
      id,
      user_id: client.id,
      client_contract_id: client.contractId,
      workout_id: workoutId(context, client, planned),
      status: 'completed',
      scheduled_date: date,
      started_at: instantOf(start),
      completed_at,
      duration_minutes: minutes,
      overall_rpe: between(dice, 6, 9),
      total_volume_kg,
      pause_periods: [],
      notes: dice() < 0.15 ? 'Lief heute richtig gut.' : null,
      ...(isFilmed && { overall_rating: 4, trainer_notes: 'Nächste Woche 2,5 kg mehr.' }),
    },
    completed_at,
  );
  // The pulse gets the planned number of sets, for instance 5 exercises times SETS, and the same
  // start and length as the session row.
  if (day >= -PULSE_DAYS)
    addPulse(context, client, { id, start, minutes }, planned.exercises.length * SETS);
}

/** In the filmed session one machine has a numbered stack instead of kilograms. */
const isOnPlates = ({ isFilmed }: Performed, { key }: PlannedExercise) =>
  isFilmed && key === 'calfRaise';

function addExercise(context: DataContext, performed: Performed, order_index: number): number {
  const { seed, add } = context;
  const { client, planned, date, sessionId, start, minutes, day, isFilmed } = performed;
  const exercise = planned.exercises[order_index];
  if (!exercise) return 0;
  const { key } = exercise;
  const id = seed.id('session-exercise', client.id, date, key);
  // `loadOn` may give null for an exercise without a weight. On plates the number is a count, not
  // kilograms, which is why `addSet` leaves out its volume.
  const weight = isOnPlates(performed, exercise) ? PLATES : loadOn(day, client, exercise);
  const inSuperset = isFilmed && (order_index === 1 || order_index === 2);
  let volume = 0;
  for (let number = 1; number <= SETS; number += 1) {
    // The two exercises of the superset take turns.
    const turn = inSuperset ? SETS + 2 * (number - 1) + order_index : order_index * SETS + number;
    // Turns number the sets of the whole session from 1 without gaps. In the superset, index 1
    // takes SETS + 1, SETS + 3 and so on, index 2 the turns between, and together they fill the
    // same slots as two exercises in a row. The last turn gives a part of 1, the end of the
    // session.
    const part = turn / (planned.exercises.length * SETS);
    const at = instantOf(start + part * minutes * MINUTE_MS);
    volume += addSet(context, performed, exercise, id, number, weight, at);
  }
  const completed_at = instantOf(start + minutes * MINUTE_MS);
  add(
    'workout_session_exercises',
    {
      id,
      workout_session_id: sessionId,
      exercise_id: exerciseId(seed, key),
      planned_exercise_id: plannedId(context, client, planned, key),
      user_id: client.id,
      exercise_snapshot: { name: EXERCISES[key].en },
      order_index,
      ...(inSuperset && { superset_id: seed.id('superset', sessionId) }),
      status: 'completed',
      total_volume_kg: volume,
      completed_at,
    },
    completed_at,
  );
  return volume;
}

/**
 * Added to plank sets next to their reps: the hold was planned for 60 and ended at 45.
 */
const HOLD = { planned_metrics: { duration: 60 }, actual_metrics: { duration: 45 } };

function addSet(
  { seed, add }: DataContext,
  performed: Performed,
  exercise: PlannedExercise,
  workout_session_exercise_id: string,
  set_number: number,
  weight: number | null,
  completed_at: Instant,
): number {
  const { client, planned, date, dice, records, isFilmed } = performed;
  const { key, reps } = exercise;
  const load_display_unit = isOnPlates(performed, exercise) ? 'plate' : 'kg';
  const actual_reps = Math.max(1, reps + between(dice, -1, 1));
  const is_warmup = set_number === 1;
  // The first set is a warm-up at half the load: 80 kg becomes 40, and 8 plates become 4. It is
  // also stored as the planned weight, so the variance of a weighted set is 0.
  const actual_weight_kg = is_warmup && weight !== null ? weight / 2 : weight;
  const volume_kg = load_display_unit === 'kg' ? actual_reps * (actual_weight_kg ?? 0) : null;
  if (actual_weight_kg !== null) {
    const { kg, reps } = records.get(key) ?? { kg: 0, reps: 0 };
    // The weight decides, and only a difference of 0 lets the reps decide. Against 80 kg for 8
    // reps, 80 for 9 wins (0, then 1), but 75 for 12 loses (-5). The inner `reps` are those of the
    // record and hide the planned ones.
    if ((actual_weight_kg - kg || actual_reps - reps) > 0)
      records.set(key, { exercise, kg: actual_weight_kg, reps: actual_reps, at: completed_at });
  }
  const id = seed.id('set', client.id, date, key, set_number);
  const filmed = isFilmed && filmedSet(seed, client);
  // Only the warm-up of the last exercise in the filmed session. Its values are rolled all the
  // same, so skipping it doesn't shift later rolls.
  const isSkipped = isFilmed && is_warmup && exercise === planned.exercises.at(-1);
  // The video is attached only where `filmedSet` names this very id, so the words of the id can't
  // change on one side alone. The actual RPE is rolled from 13 to 18 and halved, which gives half
  // steps from 6.5 to 9.
  add(
    'workout_session_sets',
    {
      id,
      ...(filmed &&
        filmed.set_id === id && {
          video_media_id: filmed.media_id,
          notes: 'Knie bleiben jetzt außen.',
        }),
      ...(isFilmed && { planned_tempo: '3-1-1-0' }),
      workout_session_exercise_id,
      user_id: client.id,
      set_number,
      status: 'completed',
      planned_reps: reps,
      planned_weight_kg: actual_weight_kg,
      planned_rest_seconds: 120,
      planned_rpe: is_warmup ? null : 7.5,
      actual_reps,
      actual_weight_kg,
      actual_rest_seconds: between(dice, 95, 150),
      actual_rpe: between(dice, 13, 18) / 2,
      reps_variance: actual_reps - reps,
      weight_variance_kg: weight === null ? null : 0,
      volume_kg,
      load_display_unit,
      ...(key === 'plank' && HOLD),
      is_warmup,
      is_dropset: false,
      is_failure: false,
      is_amrap: false,
      is_rest_pause: false,
      completed_at,
      ...(isSkipped && SKIPPED_SET),
    },
    completed_at,
  );
  // The shared rule decides whether a warm-up counts. A set on plates has no volume and adds 0.
  return sessionVolumeCountsSet({ status: 'completed', is_warmup }) ? (volume_kg ?? 0) : 0;
}

/** A steady run: a short warm-up, most of it in zone 3, and a faster finish. */
const zoneSeconds = (seconds: number) =>
  Object.fromEntries(
    [0.05, 0.2, 0.55, 0.2].map((share, index) => [`z${index + 1}`, Math.round(seconds * share)]),
  );

function addRun({ seed, add }: DataContext, client: Client, day: number, dice: Dice): void {
  const start = seed.time(day, between(dice, 7, 10));
  const distance_m = between(dice, 50, 140) * 100;
  // The second roll is the pace in seconds per kilometre: 10,000 m at 350 take 3500 s, with zones
  // of 175, 700, 1925 and 700 s. Each zone is rounded by itself, so their sum may miss the
  // duration by a second or so.
  const duration_s = Math.round((distance_m / 1000) * between(dice, 320, 380));
  const end = instantOf(start + duration_s * 1000);
  add(
    'external_workouts',
    {
      id: seed.id('run', client.id, day),
      user_id: client.id,
      title: 'Lauf an der Elbe',
      activity_type: 'running',
      source_type: 'health_connect',
      source_name: 'Uhr',
      started_at: instantOf(start),
      ended_at: end,
      duration_s,
      distance_m,
      elevation_gain_m: between(dice, 10, 90),
      avg_hr: between(dice, 142, 158),
      max_hr: between(dice, 168, 182),
      hr_summary: { zone_seconds: zoneSeconds(duration_s) },
      has_route: false,
    },
    end,
  );
}

/**
 * Takes the time of the set itself, not of the session's end. The id has no date, so there is one
 * record per client and exercise.
 */
function addRecord({ seed, add }: DataContext, client: Client, best: BestSet): void {
  const { exercise, kg, reps, at } = best;
  add(
    'client_personal_records',
    {
      id: seed.id('record', client.id, exercise.key),
      user_id: client.id,
      exercise_id: exerciseId(seed, exercise.key),
      max_weight_kg: kg,
      reps_at_max: reps,
      achieved_at: at,
    },
    at,
  );
}
