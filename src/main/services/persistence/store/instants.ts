/** Milliseconds, or NaN for an invalid timestamp. */
export const instantOf = (time: unknown) =>
  typeof time === 'string' ? Date.parse(time) : Number.NaN;

/** One moment has many spellings, so times compare as instants; an invalid one is never later. */
export const isLater = (time: unknown, than: unknown) => instantOf(time) > instantOf(than);
