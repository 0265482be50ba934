/** The server's weekly volume rows, folded into one bucket for each muscle group. */

import { groupBy } from '../core/group-by';
import { finiteOrNull, percentOf, roundTo, sum } from '../core/numbers';
import type { RowFields } from '../sdk/table-row';
import { UNKNOWN_MUSCLE_GROUP } from '../training/muscle-taxonomy';

/**
 * An alias and not a second constant, so rows without a group share the id that the taxonomy uses.
 */
export const MUSCLE_VOLUME_UNKNOWN_GROUP = UNKNOWN_MUSCLE_GROUP;

export interface MuscleVolumeReading {
  /** A `muscle` row repeats a part of its group's row, so the two must not be added up. */
  readonly grain: 'muscle' | 'group';
  readonly userId: string;
  /**
   * Sorted as text for the weekly trend, which is in order of time only for a format such as
   * 2026-08-03.
   */
  readonly weekStart: string;
  readonly groupId: string;
  readonly muscleId: string | null;
  readonly volumeKg: number;
  readonly sessionCount: number;
  /** Null on rows from before sets were counted: unknown, not 0. */
  readonly setCount: number | null;
}

export interface MuscleBalanceBucket {
  readonly muscleGroup: string;
  readonly volumeKg: number;
  readonly sessionCount: number;
  /**
   * Percent of the volume of all readings that were folded, or 0 if no percentage can be formed.
   */
  readonly sharePct: number;
  /**
   * Null only if no row of the group has a count. If some have one, this is the sum of those.
   */
  readonly setCount: number | null;
  readonly setsPerWeek: number | null;
}

export interface MuscleBalance {
  readonly buckets: readonly MuscleBalanceBucket[];
  readonly weeklyTrend: readonly Pick<MuscleVolumeReading, 'weekStart' | 'volumeKg' | 'setCount'>[];
  readonly totalVolume: number;
  /**
   * Counts the different week starts among the readings. A week without rows is not included,
   * which raises `setsPerWeek`.
   */
  readonly weeks: number;
  readonly hasSetCounts: boolean;
}

/**
 * Gives null for a row that must not count: a deleted one, or one without a week to put it in.
 */
export function readMuscleVolumeRow(
  row: RowFields<
    'client_muscle_volume',
    | 'user_id'
    | 'week_start'
    | 'muscle_group'
    | 'muscle_id'
    | 'volume_kg'
    | 'session_count'
    | 'set_count'
    | 'deleted_at'
  >,
): MuscleVolumeReading | null {
  if (row.deleted_at || !row.week_start) return null;
  // `||` also replaces empty text, so an empty group becomes the unknown one and an empty muscle
  // id makes a `group` row. Missing volume and sessions become 0, but a missing set count stays
  // null.
  return {
    grain: row.muscle_id ? 'muscle' : 'group',
    userId: row.user_id ?? '',
    weekStart: row.week_start,
    groupId: row.muscle_group || MUSCLE_VOLUME_UNKNOWN_GROUP,
    muscleId: row.muscle_id || null,
    volumeKg: finiteOrNull(row.volume_kg) ?? 0,
    sessionCount: finiteOrNull(row.session_count) ?? 0,
    setCount: finiteOrNull(row.set_count),
  };
}

/**
 * 10 sets in 21 days are 70 / 21, rounded to 3.3 a week. A window of no days gives 0 instead of a
 * division by zero.
 */
export const setsPerWeek = (sets: number, windowDays: number): number =>
  windowDays > 0 ? roundTo((sets * 7) / windowDays, 1) : 0;

/**
 * Null counts are left out and a real 0 is kept: 10, null and 5 make 15, while nulls alone make
 * null.
 */
function totalsOf(readings: readonly MuscleVolumeReading[]) {
  const knownSets = readings.flatMap(({ setCount }) => setCount ?? []);
  return {
    volumeKg: sum(readings.map(({ volumeKg }) => volumeKg)),
    setCount: knownSets.length ? sum(knownSets) : null,
  };
}

/** Sets lead the order: the same tonnage can come from three heavy sets or twelve light ones. */
const byWork = (a: MuscleBalanceBucket, b: MuscleBalanceBucket): number =>
  (b.setsPerWeek ?? -1) - (a.setsPerWeek ?? -1) ||
  b.volumeKg - a.volumeKg ||
  (a.muscleGroup < b.muscleGroup ? -1 : 1);

/**
 * Adds up whatever it is given, so the caller must pass rows of one grain. A group row of 100 kg
 * with its muscle row of 60 kg would count as 160 kg. Rows of several users would be merged as
 * well.
 */
export function foldMuscleBalance(readings: readonly MuscleVolumeReading[]): MuscleBalance {
  const total = totalsOf(readings);
  const weeklyTrend = [...groupBy(readings, ({ weekStart }) => weekStart)]
    .map(([weekStart, ofWeek]) => ({ weekStart, ...totalsOf(ofWeek) }))
    .sort((a, b) => a.weekStart.localeCompare(b.weekStart));
  // Needs the finished weekly trend, because each group is divided by the weeks of all readings
  // and not by its own. With 12 sets in one of three weeks, a group has 12 * 7 / 21 = 4 sets a
  // week.
  const buckets = [...groupBy(readings, ({ groupId }) => groupId)].map(([muscleGroup, ofGroup]) => {
    const { volumeKg, setCount } = totalsOf(ofGroup);
    return {
      muscleGroup,
      volumeKg,
      sessionCount: sum(ofGroup.map(({ sessionCount }) => sessionCount)),
      sharePct: percentOf(volumeKg, total.volumeKg) ?? 0,
      setCount,
      setsPerWeek: setCount === null ? null : setsPerWeek(setCount, weeklyTrend.length * 7),
    };
  });
  // In the order of `byWork`, a group with unknown sets comes after one with 0 sets.
  return {
    buckets: buckets.sort(byWork),
    weeklyTrend,
    totalVolume: total.volumeKg,
    weeks: weeklyTrend.length,
    hasSetCounts: total.setCount !== null,
  };
}
