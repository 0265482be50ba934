/*
 * Turns the text of a row filter into a function that tests rows. Parsing picks one test for each
 * term, so an unknown operator throws before a row is seen; the tests then take the caller's id,
 * ties and read rights from the context given with each row.
 */
import type { Ties } from './relations';
import type { Row } from './stored-table';

export interface FilterContext {
  readonly userId: string;
  readonly ties: Ties;
  /** Whether the caller may read the row of another table that has this key. */
  readonly mayRead: (table: string, key: unknown) => boolean;
}

type Test = (value: unknown, context: FilterContext) => boolean;

/**
 * The patterns are anchored at both ends and exclude each other: the brackets in "IN
 * clients($user_id)" keep it from matching the plain table form at the end.
 */
const OPERATORS: readonly (readonly [RegExp, (word: string) => Test])[] = [
  [
    /^= \$user_id$/,
    () =>
      (value, { userId }) =>
        value === userId,
  ],
  [/^= (true|false)$/, (word) => (value) => value === (word === 'true')],
  [/^IS NULL$/, () => (value) => value === null || value === undefined],
  [
    /^IN clients\(\$user_id\)$/,
    () =>
      (value, { ties }) =>
        ties.clients.has(value),
  ],
  [
    /^IN contracts\(\$user_id\)$/,
    () =>
      (value, { ties }) =>
        ties.contracts.has(value),
  ],
  [
    /^IN conversations\(\$user_id\)$/,
    () =>
      (value, { ties }) =>
        ties.conversations.has(value),
  ],
  [
    /^IN (\w+)$/,
    (table) =>
      (value, { mayRead }) =>
        mayRead(table, value),
  ],
];

function testOf(operator: string): Test {
  for (const [pattern, make] of OPERATORS) {
    const match = pattern.exec(operator);
    // Patterns without a group pass an empty word, which their makers ignore.
    if (match) return make(match[1] ?? '');
  }
  throw new Error(`Row filter not understood: ${operator}`);
}

/** Reads a filter of the permission matrix: terms joined by `OR`, each a column and its test. */
export function parseRowFilter(text: string): (row: Row, context: FilterContext) => boolean {
  // "client_id IN clients($user_id)" gives the column client_id and the operator "IN
  // clients($user_id)".
  const terms = text.split(' OR ').map((term) => {
    const [column = '', ...operator] = term.split(' ');
    return { column, test: testOf(operator.join(' ')) };
  });
  return (row, context) => terms.some(({ column, test }) => test(row[column], context));
}
