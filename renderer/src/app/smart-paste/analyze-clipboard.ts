export type ClipboardContentType =
  'email' | 'multiple_emails' | 'tabular' | 'exercise_like' | 'text' | 'empty';

export interface ClipboardAnalysis {
  readonly type: ClipboardContentType;
  readonly content: string;
  /** In lower case, each once; filled for the two e-mail kinds. */
  readonly emails: readonly string[];
  /** Filled for a table. */
  readonly rows: readonly (readonly string[])[];
}

/** The lengths are bounded, or a long run of letters would take quadratic time. */
const EMAIL = /[\w.+-]{1,64}@[\w-]{1,63}(?:\.[\w-]{1,63})+/g;
/** "3x10", "4 × 8", "3 sets", "12 Wdh". */
const PRESCRIPTION = /\d\s?[x×]\s?\d|\d\s?(?:sets?|reps?|sätze|wdh)\b/i;

/** A comma within a name, as in "Roth, Anna <anna@example.com>", separates nothing. */
const BETWEEN_ADDRESSES = /[\n;]|,(?![^\n;<]{0,64}<)/;

/** Nothing but addresses, bare or behind a name. */
const isAddressList = (text: string): boolean =>
  text
    .split(BETWEEN_ADDRESSES)
    .map((entry) => entry.replace(EMAIL, '').trim())
    .every((rest) => rest === '' || rest.endsWith('<>'));

function tableOf(lines: readonly string[]): string[][] | undefined {
  if (lines.length < 2) return undefined;
  return ['\t', ';']
    .map((separator) => lines.map((line) => line.split(separator).map((cell) => cell.trim())))
    .find((rows) => rows.every(({ length }) => length > 1 && length === rows[0]?.length));
}

/** Recognises what a coach may have copied. Prose that merely mentions an address stays text. */
export function analyzeClipboard(content: string): ClipboardAnalysis {
  const plain = { content, emails: [], rows: [] };
  const lines = content.split(/\r?\n/).filter((line) => line.trim());
  if (lines.length === 0) return { ...plain, type: 'empty' };

  const emails = isAddressList(content) ? [...new Set(content.toLowerCase().match(EMAIL))] : [];
  if (emails.length > 0) {
    return { ...plain, emails, type: emails.length > 1 ? 'multiple_emails' : 'email' };
  }
  const rows = tableOf(lines);
  if (rows) return { ...plain, rows, type: 'tabular' };
  const prescriptions = lines.filter((line) => PRESCRIPTION.test(line));
  return { ...plain, type: prescriptions.length * 2 >= lines.length ? 'exercise_like' : 'text' };
}
