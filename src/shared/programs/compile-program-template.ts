/*
 * Turns a program template into a dated snapshot for one language and one start or race date. The
 * template is checked while it is walked from phases through workouts to entries, and a place
 * carrying the path and the day range is handed down at each level. Ids come from the operation id
 * and that path, so the same input yields the same ids. Phases are laid end to end, and those left
 * without workouts are dropped.
 */
import { derivedId } from '../core/derived-id';
import { isText, type UnknownRecord } from '../core/guards';
import { sum } from '../core/numbers';
import { activityMetricKeys } from '../training/activity-catalogue';
import { parsePrescription } from '../training/prescription';
import { setCarriesMetric } from '../training/set-metrics';
import { SET_SPEC_TYPED_REGISTRY_KEYS } from '../training/set-spec';
import type {
  ProgramEntry,
  ProgramPhase,
  ProgramSnapshot,
  ProgramWorkout,
} from './program-snapshot';
import {
  array,
  assertJson,
  date,
  dateString,
  demand,
  integer,
  key,
  localized,
  notes,
  object,
  uuid,
} from './template-checks';
import { prescription } from './template-prescription';

export interface CompileOptions {
  /**
   * The root of every id in the snapshot, so compiling again with the same one repeats the ids.
   */
  readonly operation_id: string;
  readonly locale: string;
  readonly exercise_ids: readonly string[];
  readonly activity_types: readonly string[];
  /**
   * Only the date that the template's anchor names is read.
   */
  readonly start_date?: string;
  readonly race_date?: string;
  /** Whatever would fall before this day is left out. */
  readonly not_before?: string;
}

/**
 * Limits each list of phases, workouts or entries separately, not their total.
 */
const MAX_PARTS = 100;
const MAX_WEEKS = 104;

/** A part's place in the template, and the days (as day numbers) that its phase covers. */
interface Place {
  readonly options: CompileOptions;
  readonly path: string;
  /**
   * Moves on from phase to phase, whereas `earliestDay` is the same for the whole program.
   */
  readonly firstDay: number;
  readonly earliestDay: number;
  readonly weeks: number;
}

const idAt = ({ options, path }: Place) => derivedId(options.operation_id, path);

/**
 * Paths grow by one key per level, as in `base/plan/easy-1/run`. Renaming a key in a template
 * therefore changes the ids of that part and of everything below it.
 */
const within = (place: Place, name: unknown): Place => ({
  ...place,
  path: `${place.path}/${name}`,
});

/** Ids derive from the keys, so siblings must not share one. */
function keyedParts(list: unknown, fields: readonly string[]): UnknownRecord[] {
  const parts = array(list, 1, MAX_PARTS).map((part) => object(part, ['key', ...fields]));
  demand(new Set(parts.map((part) => key(part.key))).size === parts.length);
  return parts;
}

/**
 * A set may leave any metric out, but a metric that it does carry must be one that the activity
 * type allows.
 */
function assertWithinTier(activityType: string, stored: UnknownRecord): void {
  const allowed = activityMetricKeys(activityType);
  for (const set of parsePrescription(stored).sets) {
    const metrics = [...SET_SPEC_TYPED_REGISTRY_KEYS, ...Object.keys(set.customMetrics ?? {})];
    demand(metrics.every((metric) => allowed.includes(metric) || !setCarriesMetric(set, metric)));
  }
}

async function compileEntry(
  entry: UnknownRecord,
  index: number,
  place: Place,
): Promise<ProgramEntry> {
  const { exercise_id, activity_type } = entry;
  const { options } = place;
  const checked = prescription(entry.prescription);
  // The clone keeps the snapshot independent of the checked prescription.
  const common = {
    id: await idAt(place),
    order_index: index,
    prescription: structuredClone(checked),
    notes: notes(entry.notes, options.locale),
  };
  // An entry names either an exercise or an activity. Without an activity type it needs a valid
  // exercise id, and with one it must not have an exercise id at all.
  if (activity_type === undefined) {
    demand(uuid(exercise_id));
    demand(options.exercise_ids.includes(exercise_id), 'exercise_unavailable');
    return { ...common, kind: 'exercise', exercise_id, activity_type: null };
  }
  demand(isText(activity_type) && exercise_id === undefined);
  demand(options.activity_types.includes(activity_type), 'activity_unavailable');
  assertWithinTier(activity_type, checked);
  return { ...common, kind: 'activity', exercise_id: null, activity_type };
}

/** Empty when all its dates fall before the earliest day. */
async function compileWorkout(workout: UnknownRecord, place: Place): Promise<ProgramWorkout[]> {
  const day = integer(workout.day, 0, 6);
  const everyWeek = Array.from({ length: place.weeks }, (_, index) => index + 1);
  // Weeks count from 1 and days from 0: with a first day of 100, week 2 and day 3 give 100 + 7 + 3
  // = 110. Without `weeks` the workout falls in every week of the phase.
  const specific_dates = array(workout.weeks ?? everyWeek, 1, place.weeks)
    .map((week) => place.firstDay + (integer(week, 1, place.weeks) - 1) * 7 + day)
    .filter((dayNumber) => dayNumber >= place.earliestDay)
    .map(dateString);
  const fields = ['exercise_id', 'activity_type', 'prescription', 'notes'];
  // Entries are compiled even if no date is left, so a faulty entry is refused whatever the dates.
  // `Promise.all` keeps the template's order.
  const entries = await Promise.all(
    keyedParts(workout.entries, fields).map((entry, index) =>
      compileEntry(entry, index, within(place, entry.key)),
    ),
  );
  const compiled = {
    id: await idAt(place),
    name: localized(workout.name, place.options.locale),
    day_index: day,
    order_in_day: 0,
    specific_dates,
    notes: notes(workout.notes, place.options.locale),
    entries,
  };
  return specific_dates.length > 0 ? [compiled] : [];
}

async function compilePhase(phase: UnknownRecord, place: Place): Promise<ProgramPhase[]> {
  // Each phase gets exactly one plan, and the extra path segment gives it an id other than the
  // phase's own.
  const planPlace = within(place, 'plan');
  const compiled = await Promise.all(
    keyedParts(phase.workouts, ['name', 'day', 'weeks', 'notes', 'entries']).map((workout) =>
      compileWorkout(workout, within(planPlace, workout.key)),
    ),
  );
  const workouts = compiled.flat();
  // Both ends are inclusive: four weeks from day 100 end on day 127. If the whole phase lies
  // before the earliest day, the start would fall after the end, but such a phase has no workouts
  // left and is dropped below.
  const span = {
    name: localized(phase.name, place.options.locale),
    start_date: dateString(Math.max(place.firstDay, place.earliestDay)),
    end_date: dateString(place.firstDay + place.weeks * 7 - 1),
  };
  const plan = { id: await idAt(planPlace), ...span, workouts };
  return workouts.length > 0 ? [{ id: await idAt(place), ...span, plans: [plan] }] : [];
}

/** The server runs the same compiler, and its result must equal this one field for field. */
export async function compileProgramTemplate(
  source: unknown,
  options: CompileOptions,
): Promise<ProgramSnapshot> {
  assertJson(source, 'invalid_template');
  demand(uuid(options.operation_id), 'invalid_options');
  const fields = ['id', 'content_version', 'name', 'description', 'anchor', 'phases'];
  const template = object(source, fields);
  // The results are discarded, because the snapshot carries neither text. The calls only check
  // them.
  for (const text of [template.name, template.description]) localized(text, options.locale);
  const parts = keyedParts(template.phases, ['name', 'weeks', 'workouts']);
  const weeksOf = (phase: UnknownRecord) => integer(phase.weeks, 1, MAX_WEEKS);

  demand(template.anchor === 'start_date' || template.anchor === 'race_date');
  // The race is the last day of the last week, hence the + 1: for a race on day 170 after ten
  // weeks, the first day is 170 - 70 + 1 = 101, and 101 + 69 is the race day again.
  let firstDay =
    template.anchor === 'start_date'
      ? date(options.start_date)
      : date(options.race_date) - sum(parts.map(weeksOf)) * 7 + 1;
  const earliestDay = options.not_before === undefined ? firstDay : date(options.not_before);

  const phases: ProgramPhase[] = [];
  // The phases run one after another because each starts where the previous one ended. The start
  // moves on even when a phase is dropped, so later dates do not shift.
  for (const phase of parts) {
    const weeks = weeksOf(phase);
    const place = { options, path: key(phase.key), firstDay, earliestDay, weeks };
    phases.push(...(await compilePhase(phase, place)));
    firstDay += weeks * 7;
  }
  // Taken from the first phase that is left, so it can be later than the anchor implies. If every
  // date falls before `not_before`, there is none and the template is refused.
  const start_date = phases[0]?.start_date;
  demand(start_date, 'invalid_date');
  const content_version = integer(template.content_version, 1, Number.MAX_SAFE_INTEGER);
  return { source: { id: key(template.id), content_version }, start_date, phases };
}
