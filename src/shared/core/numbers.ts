/** Far below any change that matters, far above what binary fractions get wrong. */
export const ROUNDING = 1e-9;

/** A finite number, or text that is one as a whole: decimal columns may arrive as text. */
export function finiteOrNull(value: unknown): number | null {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : null;
}

/** Never returns -0, which would be printed with its sign. */
export function roundTo(value: number, decimals = 0): number {
  const scale = 10 ** decimals;
  return Math.round(value * scale) / scale + 0;
}

export const clamp = (value: number, min: number, max: number): number =>
  Math.min(max, Math.max(min, value));

export function sum(values: Iterable<number>): number {
  let total = 0;
  for (const value of values) total += value;
  return total;
}

/** Null without values: no basis is not the same as zero. */
export const mean = (values: readonly number[]): number | null =>
  values.length ? sum(values) / values.length : null;

/** A whole percentage; null when the total is zero. */
export const percentOf = (part: number, whole: number): number | null =>
  whole === 0 ? null : roundTo((part / whole) * 100);
