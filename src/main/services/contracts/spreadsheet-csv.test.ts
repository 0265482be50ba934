/*
 * Checks that spreadsheetCsv keeps the table as it is for en-GB, changes separators and decimals
 * for de-DE, and only the separators for de-CH.
 */
import { expect, it } from 'vitest';
import { spreadsheetCsv } from './spreadsheet-csv';

const TABLE = 'name,rate,end\r\n"Krämer, ""Anna""; A",0.75,2026-12-21\r\n\'=SUM(A1),-1.5,\r\n';

it.each([
  ['en-GB', TABLE],
  ['de-DE', 'name;rate;end\r\n"Krämer, ""Anna""; A";0,75;2026-12-21\r\n\'=SUM(A1);-1,5;\r\n'],
  ['de-CH', 'name;rate;end\r\n"Krämer, ""Anna""; A";0.75;2026-12-21\r\n\'=SUM(A1);-1.5;\r\n'],
])('writes a table as a spreadsheet in %s reads it', (region, text) => {
  expect(spreadsheetCsv(TABLE, region)).toBe(text);
});
