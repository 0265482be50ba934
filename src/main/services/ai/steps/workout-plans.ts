/*
 * Turns proposed workout plans, sessions, entries and progression rules into steps on the builder.
 * A plan adds its own step, then its sessions, and a session its entries, each level handing down
 * the id its step returned. The builders for a single session or entry join the same chain lower
 * down, with a parent id from parentId. New parts are placed after those already collected, so
 * they are added one after another and not in parallel.
 */
import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireInput } from '@shared/ai/ai-error';
import type { EntryPayload, SessionPayload } from '@shared/ai/payloads/workouts';
import { jsonList } from '@shared/core/json-column';
import { finiteOrNull } from '@shared/core/numbers';
import {
  defaultConfigForType,
  type ProgressionConfig,
} from '@shared/training/progression-vocabulary';
import { key } from '../digests';
import type { AiRecord } from '../reads/read-session';
import { besidePlace } from './make-room';
import { childTarget, linkOf, parentId } from './parent-rows';
import { moveAlong, phaseFields } from './plan-fields';
import { daysNaming } from './relied-on';
import type { StepBuilder } from './step-builder';
import { appendEntry, entryValues, isOtherMovement } from './workout-entries';

const ENTRIES = 'workout_exercises';
const NO_PLAN = 'Wähle einen Trainingsplan des Klienten über plan_ref.';

/** The client sees nothing of it until the trainer publishes it. */
export const newWorkoutPlan = ({ ofContract }: StepBuilder) => ({
  ...ofContract,
  is_template: false,
  published_at: null,
  archived_at: null,
});

/** The place after the parent's other parts, those of this proposal included. */
async function nextPosition(builder: StepBuilder, table: string, id: unknown, place: string) {
  const { column } = linkOf(table);
  const siblings = (await builder.rowsAfter(table)).filter((row) => row[column] === id);
  // Without siblings the -1 gives place 0; places 0, 1 and 4 give 5, so gaps stay open. A row
  // without a number counts as -1.
  return Math.max(-1, ...siblings.map((row) => finiteOrNull(row[place]) ?? -1)) + 1;
}

/** "At place 2" is before the exercise that stood there when the trainer saw it, wherever that stands now. */
async function placeNow(builder: StepBuilder, workoutId: unknown, place: number) {
  const moved = builder.shown?.steps.find(
    ({ table, before }) => table === ENTRIES && finiteOrNull(before?.order_index) === place,
  );
  if (!moved) return place;
  const rows = await builder.allRows(ENTRIES);
  // If that exercise has gone or now belongs to another workout, the number is taken as it was
  // said.
  const row = rows.find((each) => key(each) === moved.targetId && each.workout_id === workoutId);
  return finiteOrNull(row?.order_index) ?? place;
}

async function addEntry(
  builder: StepBuilder,
  payload: EntryPayload,
  workout_id: unknown,
  target?: AiRecord,
): Promise<void> {
  // isNew is also true for a stored entry whose movement or load scale changes. Such an entry
  // isn't updated: a new one is added and the former one removed.
  const { values, isNew } = await entryValues(payload, builder, target?.row);
  if (target) builder.restOn(target, 'exercise_id activity_type equipment_variant_id');
  const former = finiteOrNull(target?.row.order_index);
  const { order_index: said } = payload;
  const place = said === undefined ? former : await placeNow(builder, workout_id, said);
  // False when no place is known or it stays the same, and spreading false adds nothing. It's
  // spread after values, which still hold order_index as the payload gave it.
  const moved = place !== null && place !== former && { order_index: besidePlace(place, former) };
  if (target && !isNew) {
    const days = await daysNaming(builder, [key(target.row)]);
    await appendEntry(builder, { ...values, ...moved }, target);
    if (days.length > 0) builder.tell(target, 'ownSets', ...days);
    return;
  }
  // An entry that replaces another inherits its place, and a wholly new one goes to the end. Both
  // are defaults that values and moved may override.
  const entry = {
    ...builder.ofClient,
    workout_id,
    order_index: former ?? (await nextPosition(builder, ENTRIES, workout_id, 'order_index')),
    ...values,
    ...moved,
  };
  const id = await appendEntry(builder, entry);
  // Leaves out the entry being replaced: with changed loads it's still the same movement and would
  // be reported as its own duplicate.
  const others = (await builder.allRows(ENTRIES)).filter((row) => row.id !== target?.row.id);
  if (others.some((row) => row.workout_id === workout_id && !isOtherMovement(entry, row)))
    builder.tell({ table: ENTRIES, row: { id } }, 'inWorkout');
  if (target) await builder.remove(target);
}

async function addSession(
  builder: StepBuilder,
  { entries = [], ...fields }: SessionPayload,
  workout_plan_id: unknown,
  target?: AiRecord,
): Promise<void> {
  requireInput(target || fields.name, 'Der Name der Einheit fehlt.');
  // Just for a new session. The payload is spread over these, so it can set its own day_index or
  // rrule.
  const defaults = !target && {
    ...builder.ofClient,
    workout_plan_id,
    day_index: await nextPosition(builder, 'workouts', workout_plan_id, 'day_index'),
    order_in_day: 0,
    rrule: null,
  };
  const { rrule } = fields;
  // A new rule takes the place of fixed dates.
  const isFixed = rrule !== target?.row.rrule && jsonList(target?.row.specific_dates).length > 0;
  // The dates are emptied last, so they win over the payload's. An absent rrule also differs from
  // a stored one, which is why rrule itself is tested too: renaming a session keeps its fixed
  // dates.
  const values = { ...defaults, ...fields, ...(rrule && isFixed && { specific_dates: [] }) };
  // A name that the stored plan already has is reported on the new step, not refused.
  const isThere =
    !target &&
    (await builder.allRows('workouts')).some(
      (row) => row.workout_plan_id === workout_plan_id && row.name === fields.name,
    );
  const id = builder.add('workouts', values, target);
  if (isThere) builder.tell({ table: 'workouts', row: { id } }, 'inPlan');
  // Each entry is awaited before the next, so nextPosition sees the ones before it: three new
  // entries in an empty session get 0, 1 and 2.
  for (const { entry_ref, ...entry } of entries) {
    const old = await childTarget(builder, entry_ref, ENTRIES, id);
    await addEntry(builder, entry, id, old);
  }
}

export async function buildWorkoutPlan(payload: AiPayloads['workout_plan'], builder: StepBuilder) {
  const { target } = builder;
  const { sessions = [], phase_ref: _, ...fields } = payload;
  // A new plan needs all three, while a change to a stored one may name a single field.
  requireInput(
    target || (fields.name && fields.start_date && sessions.length > 0),
    'Planname, start_date oder Einheiten fehlen.',
  );
  // What phaseFields returns wins over the payload's own fields. moveAlong gets these merged
  // values at the end, once all sessions have their steps.
  const values = { ...fields, ...(await phaseFields(payload, builder)) };
  const id = builder.add(
    'workout_plans',
    { ...(!target && newWorkoutPlan(builder)), ...values },
    target,
  );
  for (const { workout_ref, ...session } of sessions) {
    const old = await childTarget(builder, workout_ref, 'workouts', id);
    await addSession(builder, session, id, old);
  }
  await moveAlong(builder, 'workouts', values);
}

export async function buildWorkoutSession(
  { plan_ref, ...session }: AiPayloads['workout_session'],
  builder: StepBuilder,
) {
  const planId = await parentId(builder, 'workouts', plan_ref, NO_PLAN);
  await addSession(builder, session, planId, builder.target);
}

export async function buildWorkoutEntry(
  { workout_ref, ...entry }: AiPayloads['workout_entry'],
  builder: StepBuilder,
) {
  const refusal = 'Wähle eine Einheit des Klienten über workout_ref.';
  const workoutId = await parentId(builder, ENTRIES, workout_ref, refusal);
  await addEntry(builder, entry, workoutId, builder.target);
}

/** As on the screens, a rule is switched on and off, and otherwise another takes its place. */
export async function buildProgressionRule(
  { plan_ref, exercise_ref, is_active, ...rule }: AiPayloads['progression_rule'],
  builder: StepBuilder,
) {
  const { target } = builder;
  const workout_plan_id = await parentId(builder, 'progression_rules', plan_ref, NO_PLAN);
  if (target) {
    // Even a null exercise_ref is refused here, since the test is for undefined.
    requireInput(
      exercise_ref === undefined && Object.keys(rule).length === 0,
      'Von einer Regel ändert sich nur is_active. Lege sonst eine neue an, und lösche diese.',
    );
    builder.restOn(target, 'name type config exercise_id');
    const label = await builder.nameOf(target);
    return void builder.add('progression_rules', { is_active }, target, label);
  }
  const { name, type } = rule;
  requireInput(name && type && rule.config, 'Name, Typ und Einstellungen der Regel fehlen.');
  // Review applies unless the payload's config names a mode of its own.
  const config: ProgressionConfig = { applyMode: 'review', ...rule.config };
  // The defaults serve as a list of required keys; their values aren't filled in, so what is
  // missing has to be stated in the proposal.
  const missing = Object.keys(defaultConfigForType(type)).filter((key) => !(key in config));
  requireInput(missing.length === 0, `Nenne in config auch ${missing.join(', ')}.`);
  // A missing bound doesn't restrict: minReps 8 alone passes, 12 with maxReps 10 is refused.
  requireInput(
    (config.minReps ?? 0) <= (config.maxReps ?? Infinity),
    'minReps darf nicht über maxReps liegen.',
  );
  // Without one, it would raise the loads of all.
  const exercise = await builder.rowOf('exercises', exercise_ref, 'Wähle eine Übung der Regel.');
  builder.add('progression_rules', {
    ...{ workout_plan_id, name, type, config, is_active: is_active ?? true },
    ...{ exercise_id: exercise.id, exercise_name: exercise.name },
  });
}
