/*
 * Checks which kind `analyzeClipboard` finds in sample texts, near misses included.
 */
import { expect, it } from 'vitest';
import { analyzeClipboard } from './analyze-clipboard';

// In the last sample two of three lines hold a prescription, which is at least half.
it.each([
  [' \n', { type: 'empty' }],
  ['Anna@Example.com\n', { type: 'email', emails: ['anna@example.com'] }],
  ['Anna Roth <a@x.de>; b@x.de, a@x.de', { type: 'multiple_emails', emails: ['a@x.de', 'b@x.de'] }],
  ['"Groß, Anna" <a@x.de>; Roth, Ben <b@x.de>', { emails: ['a@x.de', 'b@x.de'] }],
  ['Write to a@x.de tomorrow', { type: 'text', emails: [] }],
  [
    'Name\tMail\r\nAnna\ta@x.de\r\n',
    {
      type: 'tabular',
      rows: [
        ['Name', 'Mail'],
        ['Anna', 'a@x.de'],
      ],
    },
  ],
  ['First this; then that\nand no more', { type: 'text' }],
  ['Legs\nSquat 4x8\nAusfallschritte 3 Sätze', { type: 'exercise_like' }],
])('recognises %j', (content, analysis) => {
  // Each sample names only the fields it is about; `content` must come back unchanged.
  expect(analyzeClipboard(content)).toMatchObject({ ...analysis, content });
});
