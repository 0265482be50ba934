/** A relative change below this counts as none: its arrow is flat. */
export const TREND_DEADBAND = 0.01;
