/** A value together with its slot on the x axis. */
export interface SlotPoint<T = number> {
  readonly i: number;
  readonly value: T;
}

/** Points in neighbouring slots; never empty. */
export type PointRun<T = number> = readonly SlotPoint<T>[];

type Gappy<T> = readonly (T | null | undefined)[];

const isKnown = <T>(value: T | null | undefined): value is T =>
  typeof value === 'number' ? Number.isFinite(value) : value !== null && value !== undefined;

/** The values that can be drawn. Each keeps its slot, so that a gap never closes up. */
export const knownPoints = <T>(values: Gappy<T>): SlotPoint<T>[] =>
  values.flatMap((value, i) => (isKnown(value) ? [{ i, value }] : []));

/** Splits a series wherever a value is missing. */
export function pointRuns<T>(values: Gappy<T>): PointRun<T>[] {
  const runs: SlotPoint<T>[][] = [];
  for (const point of knownPoints(values)) {
    const run = runs.at(-1);
    if (run?.at(-1)?.i === point.i - 1) run.push(point);
    else runs.push([point]);
  }
  return runs;
}
