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

/**
 * With a set more or less, none is at its place any more: another one's load would be taken over.
 * So each is said whole, unless all former ones stay, as {}, beside the new, or it doesn't matter
 * which of them go.
 */
function otherSets(old: readonly UnknownRecord[], sets: readonly UnknownRecord[]) {
  const isNew = (set: UnknownRecord) => Object.keys(set).length > 0;
  const added = sets.filter(isNew).length;
  const areAlike = new Set(old.map((set) => JSON.stringify(set))).size === 1;
  const whole = sets.map((set) => mergeSet({}, set));
  const said = sets.map((set, n) => [...Object.keys(whole[n] ?? {}), ...outdatedBy(set), ...RANGE]);
  // What an assistant can't say, such as a pace, would be lost with any of them.
  const isNeeded = (name: string) =>
    old.every((set) => name in set) || !SET_SPEC_WIRE_FIELDS.some(({ key }) => key === name);
  const missing = [...new Set(old.flatMap(Object.keys))].filter(
    (name) => isNeeded(name) && !said.every((names) => names.includes(name)),
  );
  requireAi(
    added === sets.length - old.length ||
      (added === 0 && areAlike && sets.length < old.length) ||
      (added === sets.length && missing.length === 0),
    'invalid_input',
    `${['Nenne jeden Satz ganz', ...missing].join(', auch ')}. Kommen nur welche dazu, steht {} für jeden bisherigen.`,
  );
  const former = old.values();
  return whole.map((set) => (isNew(set) ? set : former.next().value));
}

export function mergePrescription(stored: unknown, patch: PrescriptionPatch): UnknownRecord {
  // Older rows spell its fields differently, or hold only a number of sets.
  const old = serializePrescription(parsePrescription(stored));
  const oldSets = jsonList(old.sets).map(asRecord);
  const oldFields = jsonList(old.fields).filter(isRecord);
  return {
    ...(patch.fields ? omit(old, ['metrics']) : old),
    ...patch,
    ...(patch.fields && {
      fields: patch.fields.map((field) => ({
        ...oldFields.find(({ key }) => key === field.key),
        ...field,
      })),
    }),
    sets:
      patch.sets.length === oldSets.length
        ? oldSets.map((set, index) => mergeSet(set, patch.sets[index] ?? {}))
        : otherSets(oldSets, patch.sets),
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
