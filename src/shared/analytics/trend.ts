import { ROUNDING } from '../core/numbers';

/** A relative change below this counts as none: its arrow is flat. */
export const TREND_DEADBAND = 0.01;

/** Whether a change is too small for its arrow to point anywhere. From 0 every change counts. */
export const deltaIsFlat = (current: number, previous: number): boolean =>
  current === previous ||
  Math.abs(current - previous) < (TREND_DEADBAND - ROUNDING) * Math.abs(previous);
