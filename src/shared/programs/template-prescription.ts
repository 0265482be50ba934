/*
 * Checks a prescription strictly and hands back the same object, unconverted. The set field table
 * drives both the names that are refused and the type check of each value, so a change to that
 * table changes what passes here. The first violation throws, and later checks rely on the earlier
 * ones having passed.
 */
import { isFiniteNumber, isText, type UnknownRecord } from '../core/guards';
import { RPE_BOUNDS } from '../training/metric-fields';
import { SET_SPEC_SET_TYPES, SET_SPEC_WIRE_FIELDS, type SetWireField } from '../training/set-spec';
import { array, demand, key, object } from './template-checks';

const MAX_SETS = 1000;

const camelCase = (name: string) => name.replace(/_(.)/g, (_, letter) => letter.toUpperCase());

/**
 * The canonical key is filtered out because a one-word key such as `reps` is its own camel case
 * and would otherwise be banned.
 */
const SET_ALIASES = SET_SPEC_WIRE_FIELDS.flatMap((field) =>
  [...field.read, camelCase(field.key), field.registry ?? field.key].filter(
    (name) => name !== field.key,
  ),
);

const BANNED_IN_SET = new Set([
  '__proto__',
  'customMetrics',
  'custom_metrics',
  'metrics',
  'fields',
  ...SET_ALIASES,
]);

/** Targets belong inside the sets. Only a note may be on the entry too. */
const BANNED_ON_ENTRY = new Set([
  ...BANNED_IN_SET,
  'superset_id',
  'custom_name',
  ...SET_SPEC_WIRE_FIELDS.map((field) => field.key).filter((name) => name !== 'notes'),
]);

const isAbsent = (value: unknown) => value === undefined || value === null;

function fitsKind(value: unknown, kind: SetWireField['kind']): boolean {
  if (kind === 'bool') return typeof value === 'boolean';
  if (kind === 'string') return isText(value);
  // Zero passes, while negative numbers, NaN and infinities fail for the numeric kinds.
  return isFiniteNumber(value) && value >= 0 && (kind !== 'int' || Number.isInteger(value));
}

function checkSet(value: unknown): void {
  const set = object(value);
  demand(!Object.keys(set).some((name) => BANNED_IN_SET.has(name)));
  for (const field of SET_SPEC_WIRE_FIELDS) {
    demand(isAbsent(set[field.key]) || fitsKind(set[field.key], field.kind));
  }
  const { reps, reps_min: min, reps_max: max, expected_rpe: rpe } = set;
  demand(!isFiniteNumber(rpe) || rpe <= RPE_BOUNDS.max);
  if (!isAbsent(min) || !isAbsent(max)) {
    // A range needs both ends, and `reps` must repeat the upper one: 8 to 12 is valid only with
    // `reps` 12. Equal ends are refused.
    demand(isFiniteNumber(min) && isFiniteNumber(max) && min < max && reps === max);
  }
  // Flags that are false or absent don't count, so a set may carry several as long as no more than
  // one is true.
  demand(SET_SPEC_SET_TYPES.filter(({ flag }) => flag && set[flag] === true).length <= 1);
}

/** The server's check. Unlike the reader of stored prescriptions, it accepts only the canonical form. */
export function prescription(value: unknown): UnknownRecord {
  const entry = object(value);
  demand(!Object.keys(entry).some((name) => BANNED_ON_ENTRY.has(name)));
  demand([entry.notes, entry.customName].every((text) => isAbsent(text) || isText(text)));
  if (!isAbsent(entry.supersetId)) key(entry.supersetId);
  array(entry.sets, 1, MAX_SETS).forEach(checkSet);
  return entry;
}
