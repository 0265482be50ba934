/*
 * Converts one stored set into typed slots and back, with `SET_SPEC_WIRE_FIELDS` steering both
 * directions. Reading sorts keys without a fixed meaning by value: finite numbers become
 * `customMetrics`, the rest `extras`. Writing flattens the three groups into one record again.
 */
import { asRecord, isFiniteNumber, isText, type UnknownRecord } from '../core/guards';
import {
  type FlagSlot,
  isReservedSetKey,
  type NumberSlot,
  SET_SPEC_WIRE_FIELDS,
  type SetWireField,
} from './set-spec';

/** The targets of one set. Null means that there is no target, never zero. */
export type SetPrescription = { readonly [Slot in NumberSlot]?: number | null } & {
  readonly [Slot in FlagSlot]?: boolean;
} & {
  readonly notes?: string;
  /** Numeric targets without a slot, such as `pace`. Stored flat. */
  readonly customMetrics?: Readonly<Record<string, number | null>>;
  /** Whatever else another author stored, carried along so that a save here never deletes it. */
  readonly extras?: UnknownRecord;
};

/**
 * Text other than 'true' or '1' reads as false, while null gives undefined and leaves the slot
 * out.
 */
function readFlag(value: unknown): boolean | undefined {
  if (typeof value === 'boolean') return value;
  if (typeof value === 'number') return value !== 0;
  return isText(value) ? ['true', '1'].includes(value.trim().toLowerCase()) : undefined;
}

/**
 * A value of the wrong type is dropped, and weaker spellings aren't tried in its place.
 */
function readField(stored: UnknownRecord, { read, kind }: SetWireField) {
  // A spelling that holds null clears the field: weaker ones are not consulted.
  const value = read.map((spelling) => stored[spelling]).find((found) => found !== undefined);
  if (kind === 'bool') return readFlag(value);
  if (kind === 'string') return isText(value) ? value : undefined;
  return isFiniteNumber(value) ? value : undefined;
}

const isMetric = (entry: [string, unknown]): entry is [string, number] => isFiniteNumber(entry[1]);

export function deserializeSetPrescription(storedSet: unknown): SetPrescription {
  const stored = asRecord(storedSet);
  const slots = SET_SPEC_WIRE_FIELDS.map((field) => [field.ts, readField(stored, field)] as const);
  const legacyBag = Object.entries(asRecord(stored.customMetrics ?? stored.custom_metrics));
  const unmodelled = Object.entries(stored).filter(([key]) => !isReservedSetKey(key));
  // Flat keys come last and win: `pace` 300 in the bag and 290 beside it give 290.
  const metrics = [...legacyBag, ...unmodelled].filter(isMetric);
  const extras = unmodelled.filter((entry) => !isMetric(entry));
  return {
    ...Object.fromEntries(slots.filter(([, value]) => value !== undefined)),
    ...(metrics.length > 0 && { customMetrics: Object.fromEntries(metrics) }),
    ...(extras.length > 0 && { extras: Object.fromEntries(extras) }),
  };
}

/**
 * Zero is a target and is written; false flags and empty notes are left out.
 */
function isWritten(set: SetPrescription, { ts, kind }: SetWireField): boolean {
  const value = set[ts];
  if (kind === 'bool') return value === true;
  return kind === 'string' ? isText(value) && value !== '' : isFiniteNumber(value);
}

export function serializeSetPrescription(set: SetPrescription): Record<string, unknown> {
  const typed = new Map(
    SET_SPEC_WIRE_FIELDS.filter((field) => isWritten(set, field)).map((field) => [
      field.key,
      set[field.ts],
    ]),
  );
  // Later entries replace earlier ones, so metrics override extras. A typed key is protected by
  // the filter: `reps` 8 in the slot beats a custom `reps` of 5.
  return Object.fromEntries([
    ...Object.entries(set.extras ?? {}).filter(([key]) => !isReservedSetKey(key)),
    ...typed,
    ...Object.entries(set.customMetrics ?? {}).filter(
      (entry) => isMetric(entry) && !typed.has(entry[0]),
    ),
  ]);
}
