/*
 * Merges a requested change into a stored workout prescription without losing what the request
 * leaves out. mergePrescription brings the stored value into one form, matches fields by key and
 * sets by position, and hands each set to mergeSet. There the patch wins, old spellings of a
 * changed metric go, and the rules on ranges, set types and mini-sets are applied to the result.
 * withoutCustomName stands apart and only strips a name.
 */
import { requireInput } from '@shared/ai/ai-error';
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
import { miniSetReps } from '@shared/training/rest-pause';
import { deserializeSetPrescription } from '@shared/training/set-prescription';
import {
  SET_SPEC_COMPOSITE_METRICS,
  SET_SPEC_SET_TYPES,
  SET_SPEC_WIRE_FIELDS,
} from '@shared/training/set-spec';
import { parseTempo } from '@shared/training/tempo';
import { omit } from './step-builder';

const TYPE_FLAGS = SET_SPEC_SET_TYPES.flatMap(({ flag }) => flag || []);

const RANGE = ['reps_min', 'reps_max'];

/** By the name of each metric, alone under which other apps write its target, that under which it is said. */
const SAID_AS = new Map<string, string>([
  ...SET_SPEC_WIRE_FIELDS.map(({ key, registry }) => [registry ?? key, key] as const),
  ...SET_SPEC_COMPOSITE_METRICS.map(({ registry, parts }) => [registry, parts[0]] as const),
]);
const saidAs = (name: string) => SAID_AS.get(name) ?? name;

const PHASES = SET_SPEC_COMPOSITE_METRICS.flatMap(({ parts }) => parts);

/** Other apps write a tempo as its notation, such as "3-1-1-0", of which one phase may change. */
function withPhases(set: UnknownRecord, patch: UnknownRecord): UnknownRecord {
  const { tempo, ...others } = set;
  if (tempo === undefined || !PHASES.some((phase) => phase in patch)) return set;
  // Seconds and phase names are paired by position, so both must keep the same order. From
  // "3-1-1-0", a patch of the second phase to 2 ends as 3, 2, 1, 0.
  const seconds = Object.values(parseTempo(String(tempo)));
  return { ...Object.fromEntries(PHASES.map((phase, n) => [phase, seconds[n]])), ...others };
}

function mergeSet(stored: UnknownRecord, patch: UnknownRecord): UnknownRecord {
  const old = withPhases(stored, patch);
  // A single rep count ends a stored range: 8 to 12 patched with reps 10 becomes plain 10. With
  // the bounds kept, reps would be set back to 12 below.
  const isExact = 'reps' in patch && !RANGE.some((bound) => bound in patch);
  // Those apps would go on reading the former target.
  const outdated = Object.keys(old).filter((name) => saidAs(name) in patch);
  const kept = omit(old, [...outdated, ...(isExact ? RANGE : [])]);
  const set: Record<string, unknown> = { ...kept, ...patch };
  const { reps_min: min = null, reps_max: max = null } = set;
  // Bounds are checked after the merge, so a patch may move just one: stored 8 to 12 with reps_max
  // 10 gives 8 to 10 and reps 10. A number beside a null is refused; two nulls leave reps alone.
  if (min !== null || max !== null) {
    requireInput(
      isFiniteNumber(min) && isFiniteNumber(max) && min <= max,
      'Ein Wiederholungsbereich benötigt gültige Unter- und Obergrenze.',
    );
    set.reps = max;
  }
  const [chosen, second] = TYPE_FLAGS.filter((flag) => patch[flag] === true);
  requireInput(!second, 'Satztypen sind gegenseitig ausschließend.');
  if (chosen) for (const flag of TYPE_FLAGS) set[flag] = flag === chosen;
  const ofMiniSets = miniSetReps(deserializeSetPrescription(set));
  if (ofMiniSets === null || (ofMiniSets === set.reps && min === null)) return set;
  requireInput(
    !['reps', ...RANGE].some((name) => name in patch),
    'Die Wiederholungen ergeben sich aus den Mini-Sätzen. Diese ändert der Trainer selbst.',
  );
  // Only a patch that turns the set into rest-pause writes the derived count. Another edit, say of
  // the weight, leaves a differing stored count as it was.
  return chosen === 'is_rest_pause' ? { ...omit(set, RANGE), reps: ofMiniSets } : set;
}

const LOADS = ['weight_kg', 'pace', 'power'];

/** Each changes the one at its place, and the last ones go. Only a load can't be guessed from those before. */
function mergeSets(old: readonly UnknownRecord[], sets: PrescriptionPatch['sets']) {
  const names = old.map((set) => Object.keys(set).map(saidAs));
  // A load is needed if every stored set has it. Without stored sets none is, which names[0]
  // ensures, as every is true on an empty list. After three sets with weight_kg, a fourth must
  // name it too.
  const needed = LOADS.filter((name) => names[0] && names.every((each) => each.includes(name)));
  return sets.map((set, index) => {
    const former = old[index];
    const missing = needed.filter((name) => !(name in set));
    requireInput(
      former || (Object.keys(set).length > 0 && missing.length === 0),
      `Nenne, was ein neuer Satz verlangt${missing.map((name) => `, auch ${name}`).join('')}.`,
    );
    return mergeSet(former ?? {}, set);
  });
}

export function mergePrescription(stored: unknown, patch: PrescriptionPatch): UnknownRecord {
  // Older rows spell its fields differently, or hold only a number of sets.
  const old = serializePrescription(parsePrescription(stored));
  const oldSets = jsonList(old.sets).map(asRecord);
  const oldFields = jsonList(old.fields).filter(isRecord);
  // The patch decides which fields remain and in what order. The merged sets come last, or the
  // spread of patch would put its bare sets in their place.
  return {
    ...(patch.fields ? omit(old, ['metrics']) : old),
    ...patch,
    ...(patch.fields && {
      fields: patch.fields.map((field) => ({
        ...oldFields.find(({ key }) => key === field.key),
        ...field,
      })),
    }),
    sets: mergeSets(oldSets, patch.sets),
  };
}

const OWN_NAME = ['customName', 'custom_name'];

/** JSON text stays text. */
export function withoutCustomName(prescription: unknown): unknown {
  const parsed = jsonValue(prescription);
  if (!isRecord(parsed) || !OWN_NAME.some((name) => Object.hasOwn(parsed, name)))
    return prescription;
  const kept = omit(parsed, OWN_NAME);
  return isText(prescription) ? JSON.stringify(kept) : kept;
}
