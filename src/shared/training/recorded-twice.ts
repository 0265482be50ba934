import { finiteOrNull } from '../core/numbers';
import { DAY_MS } from '../days/civil-day';
import { instantMs } from '../days/client-day';
import type { RowFields } from '../sdk/table-row';

type Recording = RowFields<
  'external_workouts',
  'started_at' | 'duration_s' | 'hr_summary' | 'matched_session_id' | 'deleted_at'
>;

interface Timed<Row> {
  readonly row: Row;
  readonly start: number;
  readonly length: number;
}

/** Two that only touch, such as a run and the stretching after it, are two workouts. */
function isSameWorkout(a: Timed<unknown>, b: Timed<unknown>): boolean {
  const shared = Math.min(a.start + a.length, b.start + b.length) - Math.max(a.start, b.start);
  return shared >= Math.min(a.length, b.length) / 2;
}

/** Heart rates make up for some missing time, but not for a watch that stopped after a few minutes. */
const worthOf = ({ row, length }: Timed<Recording>): number => (row.hr_summary ? 2 : 1) * length;

/**
 * One client's recordings without those that show a workout once more: watch and phone each record
 * the same run. One that is claimed stays.
 */
export function withoutRepeats<Row extends Recording>(
  recordings: readonly Row[],
  isClaimed: (row: Row) => boolean = (row) => Boolean(row.matched_session_id),
): Row[] {
  const byWorth = recordings
    .filter(({ deleted_at }) => !deleted_at)
    .map((row) => {
      const length = (finiteOrNull(row.duration_s) ?? 0) * 1000;
      return { row, start: instantMs(row.started_at) ?? Number.NaN, length };
    })
    .sort((a, b) => Number(isClaimed(b.row)) - Number(isClaimed(a.row)) || worthOf(b) - worthOf(a));
  // Of years of recordings, none repeats one that is two days away.
  const kept = new Map<number, Timed<Row>[]>();
  for (const each of byWorth) {
    const day = Math.floor(each.start / DAY_MS);
    const near = [day - 1, day, day + 1].flatMap((other) => kept.get(other) ?? []);
    if (near.some((other) => isSameWorkout(each, other))) continue;
    kept.set(day, [...(kept.get(day) ?? []), each]);
  }
  const rows = new Set([...kept.values()].flat().map(({ row }) => row));
  return recordings.filter((row) => rows.has(row));
}
