/** A session's pulse, made drawable over the timeline's axis. */
import type { HeartRateReading } from '@shared/activity/session-hr';
import { mean, sum } from '@shared/core/numbers';
import type { SessionTimelineModel } from './timeline-model';

/** A set with no reading this close gets no pulse, instead of borrowing one. */
const SET_TOLERANCE_SEC = 30;
/** Between two readings further apart, nothing was recorded. */
const BREAK_SEC = 90;
const MIN_CURVE_READINGS = 4;

interface Point {
  readonly atSec: number;
  readonly bpm: number;
}

function unbrokenRuns(points: readonly Point[]): Point[][] {
  const runs: Point[][] = [];
  for (const point of points) {
    const run = runs.at(-1);
    const previous = run?.at(-1);
    if (run && previous && point.atSec - previous.atSec <= BREAK_SEC) run.push(point);
    else runs.push([point]);
  }
  return runs;
}

/** A median of three, which removes a sensor's single spikes. */
const smoothed = (run: readonly Point[]): Point[] =>
  run.map(({ atSec, bpm }, index) => {
    const [before, after] = [run[index - 1]?.bpm ?? bpm, run[index + 1]?.bpm ?? bpm];
    return { atSec, bpm: [before, bpm, after].sort((a, b) => a - b)[1] ?? bpm };
  });

export function buildSessionHrLane(
  readings: readonly HeartRateReading[],
  { t0Ms, totalSec, groups }: SessionTimelineModel,
) {
  const raw = readings.map(({ atMs, bpm }) => ({ atSec: (atMs - t0Ms) / 1000, bpm }));
  const rates = raw.map(({ bpm }) => bpm);
  const avgBpm = mean(rates);
  if (avgBpm === null) return null;

  const canDrawCurve = raw.length >= MIN_CURVE_READINGS;
  const segments = unbrokenRuns(raw).map((run) => (canDrawCurve ? smoothed(run) : run));
  const drawn = segments.flat();
  const setMarks = groups
    .flatMap(({ tracks }) => tracks.flatMap(({ marks }) => marks))
    .flatMap(({ key, atSec }) => {
      const distance = (point: Point) => Math.abs(point.atSec - atSec);
      const nearest = drawn.reduce((best, point) =>
        distance(point) < distance(best) ? point : best,
      );
      return distance(nearest) <= SET_TOLERANCE_SEC ? { key, atSec, bpm: nearest.bpm } : [];
    });
  // Unfiltered: the median flattens the very reading that a coach looks for first.
  const peak = raw.reduce((best, point) => (point.bpm > best.bpm ? point : best));
  return {
    segments,
    setMarks,
    peak,
    loBpm: Math.min(...rates),
    hiBpm: peak.bpm,
    avgBpm,
    coverage:
      sum(segments.map((run) => (run.at(-1)?.atSec ?? 0) - (run[0]?.atSec ?? 0))) / totalSec,
    breakCount: segments.length - 1,
    canDrawCurve,
    isSmoothed: drawn.some(({ bpm }, index) => bpm !== rates[index]),
  };
}

export type SessionHrLane = NonNullable<ReturnType<typeof buildSessionHrLane>>;

/** 0 at the bottom of the lane, 1 at its top. */
export const normalizeHrBpm = ({ loBpm, hiBpm }: SessionHrLane, bpm: number): number =>
  hiBpm > loBpm ? (bpm - loBpm) / (hiBpm - loBpm) : 0.5;
