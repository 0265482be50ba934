import { parseCsvTable } from './parse-csv';

/** Switzerland writes "1.5", but lists "a;b" all the same. */
const LISTS_BY_SEMICOLON = /-(CH|LI)$/;

/**
 * The table as a spreadsheet on this machine reads it. One that expects "1,5" splits lines at
 * semicolons: it would show the server's form in a single column, and take "1.5" for a day in May.
 */
export function spreadsheetCsv(csv: string, region?: string): string {
  const numbers = new Intl.NumberFormat(region);
  const hasDecimalComma = numbers.format(1.5).includes(',');
  if (!hasDecimalComma && !LISTS_BY_SEMICOLON.test(numbers.resolvedOptions().locale)) return csv;
  const field = (text: string) => {
    if (hasDecimalComma && /^-?\d+\.\d+$/.test(text)) return text.replace('.', ',');
    return /[;"\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
  };
  return parseCsvTable(csv)
    .map((record) => `${record.map(field).join(';')}\r\n`)
    .join('');
}
