/**
 * The last instant of a day as inclusive upper bound. Date columns hold full timestamps and are
 * compared as text: a bare day sorts before its own rows and would drop the newest day.
 */
export const dateColumnUpperBound = (date: string): string =>
  date.includes('T') ? date : `${date}T23:59:59.999Z`;
