/**
 * Other apps and newer builds put keys into shared JSON that this one doesn't know. A parsed object
 * remembers what it was read from, and is written as changes to that, so those keys survive.
 */
import type { UnknownRecord } from './guards';

/** A spread copies it, JSON ignores it, and the bridge drops it: write before sending. */
export const WIRE_RAW: unique symbol = Symbol('wireRaw');

export interface WireRawCarrier {
  readonly [WIRE_RAW]?: UnknownRecord;
}

/**
 * The stored object with the `typed` fields laid over it, in the stored order. An undefined field
 * is removed, as are the `legacyKeys`; null is a value.
 */
export function overlayOnWireRaw(
  carrier: WireRawCarrier,
  typed: UnknownRecord,
  legacyKeys: readonly string[] = [],
): UnknownRecord {
  const entries = Object.entries({ ...carrier[WIRE_RAW], ...typed });
  return Object.fromEntries(
    entries.filter(([key, value]) => value !== undefined && !legacyKeys.includes(key)),
  );
}
