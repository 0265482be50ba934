import { requireInput } from '@shared/ai/ai-error';
import type { EntryPayload } from '@shared/ai/payloads/workouts';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import {
  canonicalActivityType,
  movementOf,
  resolveActivityType,
} from '@shared/training/activity-catalogue';
import { withActivityChoice } from '@shared/training/activity-entry';
import { isKilogramDenominated } from '@shared/training/load-units';
import { parsePrescription, serializePrescription } from '@shared/training/prescription';
import { withoutLoads } from '@shared/training/set-metrics';
import { isAccessible } from '../reads/catalog';
import type { AiReadSession, AiRecord } from '../reads/read-session';
import { mergePrescription, withoutCustomName } from './prescription';
import { pick, type StepBuilder, withoutUndefined } from './step-builder';

const NO_ACTIVITY = 'Wähle eine echte Aktivitätsart.';
const FOREIGN_VARIANT = 'Variante gehört nicht zur Übung.';

const fits = async (variant: UnknownRecord, exerciseId: unknown, reads: AiReadSession) =>
  (await reads.table('exercise_equipment')).rows.some(
    (link) => link.exercise_id === exerciseId && link.equipment_id === variant.equipment_id,
  );

const libraryRow = async (table: string, id: unknown, reads: AiReadSession) =>
  (await reads.table(table)).rows.find(
    (row) => row.id === id && isAccessible({ table, row }, reads.context),
  );

/** Every entry must be an exercise of the trainer's library or a known kind of activity. It may display the aliases. */
export async function workoutBinding(entry: UnknownRecord, reads: AiReadSession) {
  const { kind, exercise_id: exerciseId, equipment_variant_id: variantId } = entry;
  if (kind === 'activity') {
    const type = resolveActivityType(entry.activity_type);
    requireInput(type && !exerciseId && !variantId, NO_ACTIVITY);
    return { name: type.de, aliases: [type.de, type.en, type.key] };
  }
  requireInput((kind ?? 'exercise') === 'exercise', 'Unbekannter Trainingseintrag.');
  const exercise = await libraryRow('exercises', exerciseId, reads);
  requireInput(exercise, 'Jede Übung muss mit einer verfügbaren Bibliotheksübung verknüpft sein.');
  requireInput(!entry.activity_type, 'Eine Bibliotheksübung ist keine Aktivitätsart.');
  const variant = variantId ? await libraryRow('equipment_variants', variantId, reads) : undefined;
  requireInput(
    !variantId || (variant && (await fits(variant, exerciseId, reads))),
    'Die Gerätevariante muss zur Bibliotheksübung gehören.',
  );
  const name = String(exercise.name);
  return { name, aliases: [name] };
}

function assertWorkoutName(
  { display_name, prescription }: EntryPayload,
  aliases: readonly string[],
) {
  requireInput(
    [display_name, prescription?.customName].every((name) => !name || aliases.includes(name)),
    'Übungsnamen kommen aus der Bibliothek. Freie Ersatznamen sind für KI-Einträge nicht erlaubt.',
  );
}

export const isOtherMovement = (values: UnknownRecord, old: UnknownRecord = {}) =>
  ('exercise_id' in values && textOrNull(values.exercise_id) !== textOrNull(old.exercise_id)) ||
  ('activity_type' in values && movementOf(values.activity_type) !== movementOf(old.activity_type));

/** An entry carries no name of its own, so every screen shows the library's. */
export function canonicalWorkoutValues(given: UnknownRecord, old?: UnknownRecord): UnknownRecord {
  const prescription = withoutCustomName(given.prescription);
  const isChanged = prescription !== old?.prescription;
  return { ...given, display_name: null, prescription: isChanged ? prescription : undefined };
}

async function exerciseValues(payload: EntryPayload, builder: StepBuilder, old?: UnknownRecord) {
  const { exercise_ref, equipment_variant_ref: variantRef } = payload;
  const chosen =
    exercise_ref && (await builder.rowOf('exercises', exercise_ref, 'Wähle eine echte Übung.')).id;
  const exerciseId = chosen === undefined ? old?.exercise_id : chosen;
  requireInput(exerciseId, 'Wähle eine vorhandene Bibliotheksübung über exercise_ref.');
  const values = { activity_type: payload.activity_type ?? null, exercise_id: chosen };
  if (!variantRef) {
    const isCleared = variantRef === null || exerciseId !== old?.exercise_id;
    return { ...values, ...(isCleared && { equipment_variant_id: null }) };
  }
  const variant = await builder.rowOf('equipment_variants', variantRef, FOREIGN_VARIANT);
  requireInput(await fits(variant, exerciseId, builder.reads), FOREIGN_VARIANT);
  return { ...values, equipment_variant_id: variant.id };
}

function activityValues(payload: EntryPayload, old?: UnknownRecord) {
  const { activity_type, exercise_ref, equipment_variant_ref } = payload;
  requireInput(!exercise_ref && !equipment_variant_ref, NO_ACTIVITY);
  requireInput(activity_type ?? old?.activity_type, 'Eine Aktivitätsart ist erforderlich.');
  return { activity_type, exercise_id: null, equipment_variant_id: null };
}

/** Whether the loads of an entry would mean another weight on the machine that it is given. */
async function isRescaled(now: UnknownRecord, old: UnknownRecord, { reads }: StepBuilder) {
  const [next, former] = [now.equipment_variant_id, old.equipment_variant_id];
  if (next === undefined || next === former) return false;
  const { rows } = await reads.table('equipment_variants');
  // A machine that is gone may have counted levels.
  return ![next, former].every((id) => {
    const row = rows.find((machine) => machine.id === id);
    return !id || (row && isKilogramDenominated(textOrNull(row.load_display_unit)));
  });
}

/**
 * The columns of a new entry, or those that change in an old one. Another movement, or the same with other loads,
 * gets an entry of its own: what single days ask for instead, and what is suggested next, is stored by entry and
 * was meant for the former one.
 */
export async function entryValues(
  payload: EntryPayload,
  builder: StepBuilder,
  old?: UnknownRecord,
) {
  const { notes, order_index, prescription } = payload;
  const kind = payload.kind ?? old?.kind ?? 'exercise';
  const isUnnamed = payload.activity_type && !payload.kind && kind !== 'activity';
  requireInput(!isUnnamed, 'Nenne zu activity_type auch kind: activity.');
  const columns = withoutUndefined({
    kind,
    notes,
    order_index,
    ...(kind === 'activity'
      ? activityValues(payload, old)
      : await exerciseValues(payload, builder, old)),
  });
  requireInput(old || prescription, 'Vorgaben fehlen.');
  const [former, next] = [old, columns].map((row) => canonicalActivityType(row?.activity_type));
  const isOther = isOtherMovement(columns, old);
  // An activity that is retyped stays the same entry, as in the workout editor.
  const isExchange = isOther && !(former && next);
  const isRescale = old !== undefined && (await isRescaled(columns, old, builder));
  let kept = old?.prescription;
  // What was asked of one movement says nothing about another, which takes its place in a superset.
  if (isExchange)
    kept = prescription
      ? pick(serializePrescription(parsePrescription(kept)), 'supersetId')
      : withoutLoads(kept, next);
  else if (isOther && prescription) kept = { ...jsonRecord(kept), sets: [] };
  if (next && next !== former) kept = withActivityChoice(jsonRecord(kept), former, next);
  if (kept && isRescale) kept = withoutLoads(kept);
  const values = {
    // How to lift says nothing of another exercise.
    ...(isRescale && !isExchange && pick(old, 'exercise_id notes')),
    ...columns,
    prescription: prescription ? mergePrescription(kept, prescription) : kept,
  };
  const { aliases } = await workoutBinding({ ...old, ...values }, builder.reads);
  assertWorkoutName(payload, aliases);
  return { values: canonicalWorkoutValues(values, old), isNew: !old || isExchange || isRescale };
}

export async function appendEntry(builder: StepBuilder, values: UnknownRecord, target?: AiRecord) {
  const record: AiRecord = { table: 'workout_exercises', row: { ...target?.row, ...values } };
  await workoutBinding(record.row, builder.reads);
  return builder.add(record.table, values, target, await builder.nameOf(record));
}
