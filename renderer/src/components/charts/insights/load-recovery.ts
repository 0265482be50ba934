import { isFiniteNumber } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import { metricPercentile } from '@shared/metrics/band';
import type { ChartPadding } from '@/lib/chart-geometry';
import { linearScale } from '../drawing/coordinates';

/** So many of the last days count as recent. */
export const RECENT_DAYS = 7;

/** The recovery axis is the same for every client. */
export const SCORE_MAX = 100;

export interface LoadRecoveryDay {
  readonly day: string;
  /** The training load; 0 on a rest day. */
  readonly au: number;
  /** Null is a gap, and never drawn as 0. */
  readonly score: number | null;
  readonly isRecent?: boolean;
}

/** Of the finite values; null when there is none. */
export const medianOf = (values: readonly number[]): number | null =>
  metricPercentile(
    values.filter(isFiniteNumber).sort((a, b) => a - b),
    50,
  );

/** The top of the load axis: 1 when nothing was trained, so that the axis has a length. */
export const loadMax = (days: readonly LoadRecoveryDay[]): number =>
  Math.max(0, ...days.map(({ au }) => au).filter(isFiniteNumber)) || 1;

/** The plot within a fixed drawing, and the height of a recovery score in it. */
export function recoveryPlot(width: number, height: number, pad: ChartPadding) {
  const bottom = height - pad.bottom;
  const scale = linearScale({ min: 0, max: SCORE_MAX }, bottom, pad.top);
  return {
    left: pad.left,
    right: width - pad.right,
    top: pad.top,
    bottom,
    scoreY: (score: number) => scale(clamp(score, 0, SCORE_MAX)),
  };
}
