const instantOf = (time: unknown) => (typeof time === 'string' ? Date.parse(time) : Number.NaN);

/** Compares as instants, since one moment has many texts; what is no time is never later. */
export const isLater = (time: unknown, than: unknown) => instantOf(time) > instantOf(than);
