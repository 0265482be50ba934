/*
 * Adds up the distance and climb of the recordings matched to one session, and tells whether such
 * totals carry a figure.
 */
import { finiteOrNull, sum } from '../core/numbers';
import type { RowFields } from '../sdk/table-row';

/** A barometer drifts by this much on level ground. */
export const ELEVATION_FLOOR_M = 5;

/** What the recordings that are matched to one session add up to. */
export interface SessionRecordingTotals {
  readonly recording_count: number;
  readonly distance_m: number | null;
  readonly elevation_gain_m: number | null;
}

export const NO_SESSION_RECORDING: SessionRecordingTotals = {
  recording_count: 0,
  distance_m: null,
  elevation_gain_m: null,
};

/**
 * Recordings alone do not suffice: a count of 2 with both figures null gives false.
 */
export const hasRecordingFigures = (totals: SessionRecordingTotals | null | undefined): boolean =>
  (totals?.distance_m ?? totals?.elevation_gain_m ?? null) !== null;

type Recording = RowFields<
  'external_workouts',
  'matched_session_id' | 'deleted_at' | 'distance_m' | 'elevation_gain_m'
>;

export function sessionRecordingTotals(
  rows: readonly Recording[],
  sessionId: string,
): SessionRecordingTotals {
  if (!sessionId) return NO_SESSION_RECORDING;
  const own = rows.filter((row) => !row.deleted_at && row.matched_session_id === sessionId);
  // A negative or missing figure counts as 0, so it cannot shrink what the other recordings add.
  const total = (column: 'distance_m' | 'elevation_gain_m') =>
    sum(own.map((row) => Math.max(0, finiteOrNull(row[column]) ?? 0)));
  const climb = total('elevation_gain_m');
  // The floor applies to the sum, not to single rows: climbs of 3 m and 2 m give 5, while 3 m and
  // 1 m give null. A distance of 0 becomes null too.
  return {
    recording_count: own.length,
    distance_m: total('distance_m') || null,
    elevation_gain_m: climb >= ELEVATION_FLOOR_M ? climb : null,
  };
}
