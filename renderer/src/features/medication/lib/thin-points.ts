import type { MedicationPoint } from './dose-model';

/** The curve's ends, and the lowest and the highest point of each `span` of time: no peak is lost. */
export function thinPoints(points: readonly MedicationPoint[], span: number): MedicationPoint[] {
  const columns: { index: number; low: MedicationPoint; high: MedicationPoint }[] = [];
  for (const point of points.slice(1, -1)) {
    const index = Math.floor(point.time / span);
    const column = columns.at(-1);
    if (column?.index !== index) columns.push({ index, low: point, high: point });
    else if (point.value < column.low.value) column.low = point;
    else if (point.value > column.high.value) column.high = point;
  }
  const kept = points.slice(0, 1);
  for (const { low, high } of columns) {
    kept.push(low.time < high.time ? low : high);
    if (low !== high) kept.push(low.time < high.time ? high : low);
  }
  return kept.concat(points.slice(1).slice(-1));
}
