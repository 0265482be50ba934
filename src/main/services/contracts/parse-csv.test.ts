/*
 * Checks the CSV parser with blank lines, quoted commas and line breaks, short and long records,
 * and a quote that never closes.
 */
import { expect, it } from 'vitest';
import { parseCsvRows } from './parse-csv';

it.each([
  ['', []],
  ['a,b\n \n', []],
  ['a,b\r\n"Doe, ""J""\nx",2\r\n\r\n', [{ a: 'Doe, "J"\nx', b: '2' }]],
  [
    'a,b\n1\n,\n1,2,3',
    [
      { a: '1', b: '' },
      { a: '', b: '' },
      { a: '1', b: '2' },
    ],
  ],
  ['a\nx"1,2"y\n"open,\n', [{ a: 'x1,2y' }, { a: 'open,\n' }]],
])('parses the CSV %j', (text, rows) => {
  expect(parseCsvRows(text)).toEqual(rows);
});
