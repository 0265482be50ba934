const WORD = /^[a-z_]+$/;

export const isWordList = (list: unknown): list is readonly string[] =>
  Array.isArray(list) && list.every((word) => typeof word === 'string' && WORD.test(word));

/**
 * Written out, for SQLite takes a partial index only for a query that repeats its predicate, and
 * doesn't look into a bound list. True where there is no value.
 */
export function notAmongWordsSql(expression: string, words: readonly string[]): string {
  if (!isWordList(words)) throw new Error('Anything but plain words must be bound');
  return `(${expression} IN (${words.map((word) => `'${word}'`).join(', ')})) IS NOT 1`;
}
