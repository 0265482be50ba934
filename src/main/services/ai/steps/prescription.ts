import { requireAi } from '@shared/ai/ai-error';
import type { PrescriptionPatch } from '@shared/ai/payloads/workouts';
import {
  asRecord,
  isFiniteNumber,
  isRecord,
  isText,
  type UnknownRecord,
} from '@shared/core/guards';
import { jsonList, jsonValue } from '@shared/core/json-column';
import { withActivityChoice } from '@shared/training/activity-entry';
import { parsePrescription, serializePrescription } from '@shared/training/prescription';
import { REST_PAUSE_CONFIG_KEY } from '@shared/training/rest-pause';
import {
  SET_SPEC_COMPOSITE_METRICS,
  SET_SPEC_SET_TYPES,
  SET_SPEC_WIRE_FIELDS,
} from '@shared/training/set-spec';

const omit = (row: UnknownRecord, names: readonly string[]): UnknownRecord =>
  Object.fromEntries(Object.entries(row).filter(([name]) => !names.includes(name)));

const TYPE_FLAGS = SET_SPEC_SET_TYPES.flatMap(({ flag }) => flag || []);

const RANGE = ['reps_min', 'reps_max'];

const METRICS = [
  ...SET_SPEC_WIRE_FIELDS.map(({ key, registry }) => ({ registry, parts: [key] })),
  ...SET_SPEC_COMPOSITE_METRICS,
];

/** Other apps write a target under the name of its metric alone, and would go on reading it there. */
const outdatedBy = (patch: UnknownRecord): string[] =>
  METRICS.filter(({ parts }) => parts.some((part) => part in patch)).map((m) => m.registry ?? '');

function mergeSet(stored: UnknownRecord, patch: UnknownRecord): UnknownRecord {
  // What was asked of a warm-up says nothing about the set in its place.
  const old = stored.is_warmup === true && patch.is_warmup === false ? {} : stored;
  const isExact = 'reps' in patch && !RANGE.some((bound) => bound in patch);
  const kept = omit(old, [...outdatedBy(patch), ...(isExact ? RANGE : [])]);
  const set: Record<string, unknown> = { ...kept, ...patch };
  const { reps_min: min = null, reps_max: max = null } = set;
  if (min !== null || max !== null) {
    requireAi(
      isFiniteNumber(min) && isFiniteNumber(max) && min <= max,
      'invalid_input',
      'Ein Wiederholungsbereich benötigt gültige Unter- und Obergrenze.',
    );
    set.reps = max;
  }
  const [chosen, second] = TYPE_FLAGS.filter((flag) => patch[flag] === true);
  requireAi(!second, 'invalid_input', 'Satztypen sind gegenseitig ausschließend.');
  if (chosen) for (const flag of TYPE_FLAGS) set[flag] = flag === chosen;
  // Mini-sets that all have a target would still ask for the former reps.
  const { target_reps } = asRecord(old[REST_PAUSE_CONFIG_KEY]);
  return set.reps === old.reps || jsonList(target_reps).includes(null)
    ? set
    : omit(set, [REST_PAUSE_CONFIG_KEY]);
}

export function mergePrescription(stored: unknown, patch: PrescriptionPatch): UnknownRecord {
  // Older rows spell its fields differently, or hold only a number of sets.
  const old = serializePrescription(parsePrescription(stored));
  const { metrics, ...others } = old;
  const oldSets = jsonList(old.sets);
  const oldFields = jsonList(old.fields).filter(isRecord);
  const isInPlace = patch.sets.length === oldSets.length;
  requireAi(
    isInPlace ||
      !oldSets.some((set) => 'weight_kg' in asRecord(set)) ||
      patch.sets.every((set) => 'weight_kg' in set),
    'invalid_input',
    'Ändert sich die Zahl der Sätze, nenne jeden ganz, auch mit weight_kg.',
  );
  // Where one is added or left out, others move: they keep only what has no name here.
  const oldFor = (set: UnknownRecord, index: number) => {
    const old = asRecord(oldSets[index]);
    if (isInPlace) return old;
    return set.is_warmup || old.is_warmup
      ? {}
      : omit(
          old,
          METRICS.flatMap(({ parts }) => parts),
        );
  };
  return {
    ...(patch.fields ? others : old),
    ...patch,
    ...(patch.fields && {
      fields: patch.fields.map((field) => ({
        ...oldFields.find(({ key }) => key === field.key),
        ...field,
      })),
    }),
    sets: patch.sets.map((set, index) => mergeSet(oldFor(set, index), set)),
  };
}

/** What another movement takes over from an entry: neither its weights, its own metrics nor its notes. */
export function keptByOtherMovement(old: UnknownRecord, { activity_type }: UnknownRecord): unknown {
  const former = parsePrescription(old.prescription);
  const sets = former.sets.map(({ notes: _, weightKg: __, customMetrics: ___, ...set }) => set);
  const kept = serializePrescription({ ...former, sets, metricKeys: [] });
  return withActivityChoice(kept, old.activity_type, activity_type);
}

function without(prescription: unknown, names: readonly string[]): unknown {
  const parsed = jsonValue(prescription);
  if (!isRecord(parsed) || !names.some((name) => Object.hasOwn(parsed, name))) return prescription;
  const kept = omit(parsed, names);
  return isText(prescription) ? JSON.stringify(kept) : kept;
}

/** JSON text stays text. */
export const detachProgramPrescription = (prescription: unknown): unknown =>
  without(prescription, ['program_context']);

export const withoutCustomName = (prescription: unknown): unknown =>
  without(prescription, ['customName', 'custom_name']);
