import { DESKTOP_PERFORMANCE_TABLES } from '@shared/bridge/performance-names';

/** A name, a word or a single other character of a statement, with its place in the text. */
export interface SqlToken {
  readonly text: string;
  readonly start: number;
  readonly end: number;
}

const PIECES = [
  /--[^\n]*/, // line comment
  /\/\*[\s\S]*?(?:\*\/|$)/, // block comment
  /'(?:[^']|'')*'?/, // text
  /"(?:[^"]|"")*"/, // quoted names
  /`(?:[^`]|``)*`/,
  /\[(?:[^\]]|\]\])*\]/,
  /[A-Za-z_][A-Za-z0-9_]*/,
  /\S/,
];
const PIECE = new RegExp(PIECES.map(({ source }) => source).join('|'), 'g');
const SKIPPED = /^(?:--|\/\*|')/;

/** Splits a statement into tokens. Comments and string literals are left out: they name nothing. */
export const sqlTokens = (sql: string): readonly SqlToken[] =>
  [...sql.matchAll(PIECE)]
    .filter(([text]) => !SKIPPED.test(text))
    .map(({ 0: text, index }) => ({ text, start: index, end: index + text.length }));

/** The word or name of a token, without its quotes, in lower case. */
export const tokenName = (token: SqlToken | undefined): string =>
  (token?.text ?? '')
    .replace(/^["`[]/, '')
    .replace(/["`\]]$/, '')
    .toLowerCase();

/** Whether a table's name is expected after this token. */
export const opensTablePosition = (token: SqlToken | undefined): boolean =>
  /^(?:from|join)$/i.test(token?.text ?? '');

/** How a raw query is labelled in performance records: by the first mirrored table it reads. */
export function rawQueryPerformanceMetadata(sql: string): {
  readonly table?: string;
  readonly phase: 'query';
} {
  const tokens = sqlTokens(sql);
  const table = tokens
    .filter((_, index) => opensTablePosition(tokens[index - 1]))
    .map(tokenName)
    .find((name) => DESKTOP_PERFORMANCE_TABLES.has(name));
  return table === undefined ? { phase: 'query' } : { table, phase: 'query' };
}
