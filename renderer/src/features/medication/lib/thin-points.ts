import type { MedicationPoint } from './dose-model';

/** The ends, the lowest and the highest point of each `span` of time: no peak is lost. */
export function thinPoints(points: readonly MedicationPoint[], span: number): MedicationPoint[] {
  const columns = new Map<number, Record<'first' | 'low' | 'high' | 'last', MedicationPoint>>();
  for (const point of points) {
    const index = Math.floor(point.time / span);
    const column = columns.get(index);
    if (!column) {
      columns.set(index, { first: point, low: point, high: point, last: point });
      continue;
    }
    if (point.value < column.low.value) column.low = point;
    if (point.value > column.high.value) column.high = point;
    column.last = point;
  }
  return [...columns.values()].flatMap((column) =>
    [...new Set(Object.values(column))].sort((a, b) => a.time - b.time),
  );
}
