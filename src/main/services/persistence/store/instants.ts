/** Milliseconds, or NaN for what is no time. */
export const instantOf = (time: unknown) =>
  typeof time === 'string' ? Date.parse(time) : Number.NaN;

/** One moment has many texts, so times compare as instants; what is no time is never later. */
export const isLater = (time: unknown, than: unknown) => instantOf(time) > instantOf(than);
