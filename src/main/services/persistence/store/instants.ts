/** Milliseconds, or NaN for an invalid timestamp. */
export const instantOf = (time: unknown) =>
  typeof time === 'string' ? Date.parse(time) : Number.NaN;

/** The server stamps to the microsecond, and writes a row more than once within a millisecond. */
const fractionOf = (time: unknown) => (/\.(\d+)/.exec(String(time))?.[1] ?? '').padEnd(9, '0');

/** One moment has many spellings, so times compare as instants; an invalid one is never later. */
export function isLater(time: unknown, than: unknown): boolean {
  const [a, b] = [instantOf(time), instantOf(than)];
  return a > b || (a === b && fractionOf(time) > fractionOf(than));
}
