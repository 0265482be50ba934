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
import { parsePrescription, serializePrescription } from '@shared/training/prescription';
import { miniSetReps, REST_PAUSE_CONFIG_KEY } from '@shared/training/rest-pause';
import { deserializeSetPrescription } from '@shared/training/set-prescription';
import {
  SET_SPEC_COMPOSITE_METRICS,
  SET_SPEC_SET_TYPES,
  SET_SPEC_WIRE_FIELDS,
} from '@shared/training/set-spec';
import { omit } from './step-builder';

const TYPE_FLAGS = SET_SPEC_SET_TYPES.flatMap(({ flag }) => flag || []);

const RANGE = ['reps_min', 'reps_max'];
const REPS = ['reps', ...RANGE];

/** Other apps write a target under the name of its metric alone, and would go on reading it there. */
const outdatedBy = (patch: UnknownRecord): string[] => [
  ...SET_SPEC_WIRE_FIELDS.flatMap(({ key, registry }) => (key in patch && registry) || []),
  ...SET_SPEC_COMPOSITE_METRICS.flatMap(({ parts, registry }) => {
    const named = parts.filter((part) => part in patch);
    requireAi(
      named.length === 0 || named.length === parts.length,
      'invalid_input',
      `Nenne ${registry} ganz: ${parts.join(', ')}.`,
    );
    return named.length > 0 ? registry : [];
  }),
];

function mergeSet(old: UnknownRecord, patch: UnknownRecord): UnknownRecord {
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
  const ofMiniSets = miniSetReps(deserializeSetPrescription(set)) ?? set.reps;
  return ofMiniSets === set.reps ? set : omit(set, [REST_PAUSE_CONFIG_KEY]);
}

/** With a set more or less, none is at its place any more: another one's load would be taken over. */
function wholeSet(old: UnknownRecord, set: UnknownRecord): UnknownRecord {
  if (Object.keys(set).length === 0) return old;
  const isSaid = (name: string) => (REPS.includes(name) ? REPS : [name]).some((n) => n in set);
  requireAi(
    Object.keys(old).every(isSaid),
    'invalid_input',
    'Mit einem Satz mehr oder weniger nenne jeden Satz ganz, oder als {} einen, der an seiner Stelle bleibt.',
  );
  return mergeSet({}, set);
}

export function mergePrescription(stored: unknown, patch: PrescriptionPatch): UnknownRecord {
  // Older rows spell its fields differently, or hold only a number of sets.
  const old = serializePrescription(parsePrescription(stored));
  const oldSets = jsonList(old.sets).map(asRecord);
  const oldFields = jsonList(old.fields).filter(isRecord);
  const merge = patch.sets.length === oldSets.length ? mergeSet : wholeSet;
  return {
    ...(patch.fields ? omit(old, ['metrics']) : old),
    ...patch,
    ...(patch.fields && {
      fields: patch.fields.map((field) => ({
        ...oldFields.find(({ key }) => key === field.key),
        ...field,
      })),
    }),
    sets: patch.sets.map((set, index) => merge(oldSets[index] ?? {}, set)),
  };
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
