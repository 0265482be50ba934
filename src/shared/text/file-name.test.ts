/*
 * Pins what `writableFileName` makes of awkward names. In the last case 118 two-byte letters plus
 * four bytes of ending fill exactly 240 bytes.
 */
import { expect, it } from 'vitest';
import { writableFileName } from './file-name';

it.each([
  ['Körper Größe 💪 (1).png', 'Körper Größe 💪 (1).png'],
  ['Blutwerte 3/4.pdf', 'Blutwerte 3-4.pdf'],
  ['../../.profile', 'profile'],
  ['C:\\Users\\Anna\\Plan: "neu"?.pdf', 'C-Users-Anna-Plan- -neu-.pdf'],
  ['Plan\u202efdp.exe', 'Plan-fdp.exe'],
  ['con.tar.gz', '_con.tar.gz'],
  ['..', ''],
  [`${'ä'.repeat(200)}.pdf`, `${'ä'.repeat(118)}.pdf`],
])('saves %j as %j', (given, name) => {
  expect(writableFileName(given)).toBe(name);
});
