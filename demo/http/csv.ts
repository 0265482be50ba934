import type { UnknownRecord } from '@shared/core/guards';
import type { Reply } from './reply';

function field(value: unknown): string {
  // A spreadsheet would run a name that begins like a formula.
  const text = typeof value === 'string' ? value.replace(/^[=+@-]/, "'$&") : String(value ?? '');
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

/** A table with a header line, quoted as RFC 4180 has it. */
export const csv = (columns: readonly string[], rows: readonly UnknownRecord[]): Reply => ({
  status: 200,
  headers: { 'Content-Type': 'text/csv; charset=utf-8' },
  body: [columns, ...rows.map((row) => columns.map((column) => row[column]))]
    .map((record) => `${record.map(field).join(',')}\r\n`)
    .join(''),
});
