/*
 * Turns a value into text that is equal for equal content. A walk through the value looks for
 * studio sources, brings the fields known here to one normal form, then sorts member names and
 * drops undefined ones. Fields not listed here are kept, so a change in them still shows.
 */
import { isRecord, isText, type UnknownRecord } from '../core/guards';

type Shape = (value: unknown) => unknown;
/** Returns the field's normal form, or undefined to drop it. */
type Field = (value: unknown) => unknown;

/**
 * A listed field that is absent is still passed to its function, so a missing list can become an
 * empty one. Those that come back undefined are removed later by `sorted`.
 */
const shape =
  (fields: Readonly<Record<string, Field>>): Shape =>
  (value) => {
    if (!isRecord(value)) return value;
    const normal = Object.entries(fields).map(([name, field]) => [name, field(value[name])]);
    return { ...value, ...Object.fromEntries(normal) };
  };

const mapValues = (record: UnknownRecord, map: Shape) =>
  Object.fromEntries(Object.entries(record).map(([name, value]) => [name, map(value)]));

const listOf =
  (item: Shape): Field =>
  (value) =>
    Array.isArray(value) ? value.map(item) : (value ?? []);

/**
 * Compares as JSON text, since two separate empty arrays or objects are never identical. With
 * `amount`, a 0, a null and a missing value all come out the same.
 */
const unless =
  (empty: unknown, field: Field = (value) => value): Field =>
  (value) =>
    value === undefined || value === null || JSON.stringify(value) === JSON.stringify(empty)
      ? undefined
      : field(value);

const text = unless('');
const amount = unless(0);
const present = unless(null);

const target = shape({
  reference_key: text,
  rounding: text,
  increment_mode: text,
  round_to: amount,
  weekly_increment: amount,
});
const targets: Field = (value) => (isRecord(value) ? mapValues(value, target) : (value ?? {}));
const entry = shape({ exercise_id: text, activity_type: text, notes: text, targets });
const week = shape({ sessions: listOf(shape({ entries: listOf(entry) })) });
const rule = shape({
  metric: text,
  reference_key: text,
  test_entry_id: text,
  increment: amount,
  target_reps: amount,
  rpe_target: amount,
  bands: unless([], listOf(shape({ max_reps: present }))),
});
const exception = shape({
  rule_id: text,
  manual_targets: unless([]),
  targets: unless({}, targets),
  sets: present,
});
const SOURCE_LISTS = {
  references: listOf((reference) => reference),
  blocks: listOf(shape({ weeks: listOf(week) })),
  rules: listOf(rule),
  exceptions: listOf(exception),
};
const source = shape(SOURCE_LISTS);

/**
 * Needs only one of the lists, because the shape fills in the others.
 */
const isSource = (value: UnknownRecord) =>
  value.schema_version === 1 &&
  isText(value.name) &&
  Object.keys(SOURCE_LISTS).some((name) => name in value);

/**
 * Arrays keep their order, which counts as content. Once a source is found the search stops, so
 * nothing inside it is normalized as a source again.
 */
function sorted(value: unknown, findsSources: boolean): unknown {
  if (Array.isArray(value)) return value.map((item) => sorted(item, findsSources));
  if (!isRecord(value)) return value;
  if (findsSources && isSource(value)) return sorted(source(value), false);
  const names = Object.keys(value).filter((name) => value[name] !== undefined);
  return Object.fromEntries(names.sort().map((name) => [name, sorted(value[name], findsSources)]));
}

/** The server omits empty values and reorders members; neither is a change of content. */
export const canonical = (value: unknown): unknown => sorted(value, true);

/** Equal for equal content: this is how an editor tells whether its edit is saved. */
export const studioContentFingerprint = (value: unknown): string =>
  JSON.stringify(canonical(value) ?? null);

/**
 * A target on its own isn't recognized as a source, so it is given its normal form first.
 */
export const studioTargetFingerprint = (value: unknown): string =>
  studioContentFingerprint(target(value));
