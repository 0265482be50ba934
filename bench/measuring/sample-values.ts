/**
 * Makes sample values from their arguments alone, so that each run gets the same ones.
 */
export const uuid = (kind: number, n: number) =>
  `${String(kind).padStart(8, '0')}-0000-4000-8000-${String(n).padStart(12, '0')}`;

export const instant = (minutes: number) =>
  new Date(Date.UTC(2025, 0, 1) + minutes * 60_000).toISOString();

export const list = <T>(length: number, item: (n: number) => T): T[] =>
  Array.from({ length }, (_, n) => item(n));
