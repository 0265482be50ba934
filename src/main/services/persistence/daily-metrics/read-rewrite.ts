import { opensTablePosition, type SqlToken, sqlTokens, tokenName } from '../query/sql-tokens';

export const DAILY_READ_VIEW = '_metric_daily_read_view';
const METRICS = 'metric_entries';

/** Words that can follow a table and are not an alias of it. */
const NO_ALIAS = new Set(
  `where join left right inner cross outer full natural on using group order limit offset union
  except intersect indexed not having window`.split(/\s+/),
);

const isWord = (token: SqlToken | undefined, word: string): boolean =>
  token?.text.toLowerCase() === word;

const isName = (token: SqlToken | undefined): boolean => /^[A-Za-z_"`[]/.test(token?.text ?? '');

/** Whether a WITH statement writes, or gives the name `metric_entries` a meaning of its own. */
function keepsOwnMeaning(tokens: readonly SqlToken[]): boolean {
  let depth = 0;
  return tokens.some((token, index) => {
    if (token.text === '(') depth += 1;
    if (token.text === ')') depth -= 1;
    if (depth > 0) return false;
    const next = tokens[index + 1];
    const word = token.text.toLowerCase();
    if (word === 'replace') return isWord(next, 'into');
    if (word === 'delete' || word === 'insert' || word === 'update') return true;
    const isDefined = isWord(next, 'as') || next?.text === '(';
    return tokenName(token) === METRICS && isDefined && !opensTablePosition(tokens[index - 1]);
  });
}

/** Points one occurrence of the table at the view, under the name that the statement uses. */
function editsAt(tokens: readonly SqlToken[], index: number): readonly SqlToken[] {
  const table = tokens[index];
  if (!table) return [];
  const next = tokens[index + 1];
  const hasAs = isWord(next, 'as');
  const hasAlias = hasAs || (isName(next) && !NO_ALIAS.has(next?.text.toLowerCase() ?? ''));
  const view = { ...table, text: hasAlias ? DAILY_READ_VIEW : `${DAILY_READ_VIEW} AS ${METRICS}` };
  const [hint, by, name] = tokens.slice(index + 1 + (hasAs ? 2 : hasAlias ? 1 : 0));
  if (!hint || !name || !isWord(hint, 'indexed') || !isWord(by, 'by')) return [view];
  return [view, { start: hint.start, end: name.end, text: '' }];
}

/**
 * Makes a query of `metric_entries` see the daily values in place of the raw readings that they
 * summarise. Only what follows FROM or JOIN is a table here, so no query may name it after a comma.
 */
export function dailyMirrorReadSql(sql: string): string {
  const tokens = sqlTokens(sql);
  const isWith = isWord(tokens[0], 'with');
  if (!isWith && !isWord(tokens[0], 'select')) return sql;
  if (isWith && keepsOwnMeaning(tokens)) return sql;
  return tokens
    .flatMap((token, index) =>
      tokenName(token) === METRICS && opensTablePosition(tokens[index - 1])
        ? editsAt(tokens, index)
        : [],
    )
    .reduceRight(
      (text, { start, end, text: by }) => text.slice(0, start) + by + text.slice(end),
      sql,
    );
}
