import { SET_SPEC_RANGES, setSpecRangeFor } from './set-spec';

/** In a range `reps` mirrors the upper bound; a single target has no bounds. */
export interface RepRange {
  readonly reps: number | null;
  readonly min: number | null;
  readonly max: number | null;
}

export type RepRangeVerdict = 'unknown' | 'under' | 'in' | 'over';

export const EMPTY_REP_RANGE: RepRange = { reps: null, min: null, max: null };
export const REP_RANGE_SEPARATORS = ['bis', 'to', '..', '-', '–', '—'] as const;
export const REP_RANGE_DISPLAY_SEPARATOR = '–';

function parseCount(text: string): number | null {
  const count = /^\d+$/.test(text.trim()) ? Number(text) : null;
  return Number.isSafeInteger(count) ? count : null;
}

function splitBounds(text: string): [string, string] {
  for (const separator of REP_RANGE_SEPARATORS) {
    // At position 0 it would be a sign.
    const at = text.indexOf(separator, 1);
    if (at > 0) return [text.slice(0, at), text.slice(at + separator.length)];
  }
  return [text, text];
}

/** Null for what can't be read; the caller then keeps the previous value. Blank clears. */
export function parseRepRange(text: string): RepRange | null {
  const typed = text.trim().toLowerCase();
  if (typed === '') return EMPTY_REP_RANGE;
  const [left, right] = splitBounds(typed);
  const [first, second] = [parseCount(left), parseCount(right)];
  if (first === null || second === null) return null;
  if (first === second) return { ...EMPTY_REP_RANGE, reps: first };
  const max = Math.max(first, second);
  return { reps: max, min: Math.min(first, second), max };
}

/** Every reader goes through these bounds, so a stale `reps` loses to them. */
export function effectiveRepRange(range: RepRange): [lower: number, upper: number] | null {
  const bounds = [range.min ?? range.reps, range.max ?? range.reps].filter((n) => n !== null);
  return bounds.length === 0 ? null : [Math.min(...bounds), Math.max(...bounds)];
}

export function formatRepRange(range: RepRange): string {
  return [...new Set(effectiveRepRange(range))].join(REP_RANGE_DISPLAY_SEPARATOR);
}

export function judgeRepRange(logged: number, range: RepRange): RepRangeVerdict {
  const bounds = effectiveRepRange(range);
  if (!bounds) return 'unknown';
  if (logged < bounds[0]) return 'under';
  return logged > bounds[1] ? 'over' : 'in';
}

/** The goal of a range is its upper bound: that is when the load goes up. */
export function repRangeGoalReached(logged: number, range: RepRange): boolean {
  const bounds = effectiveRepRange(range);
  return bounds !== null && logged >= bounds[1];
}

export const metricAcceptsRange = (registryKey: string): boolean =>
  setSpecRangeFor(registryKey) !== undefined;

export const isRepRangeBoundKey = (wireKey: string): boolean =>
  SET_SPEC_RANGES.some(({ min, max }) => wireKey === min || wireKey === max);
