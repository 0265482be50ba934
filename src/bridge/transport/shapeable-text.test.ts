/*
 * Checks what `shapeableMessage` cuts and what it leaves, by encoding a text, shaping the message
 * and decoding it again.
 */
import { decodeValue, encodeValue } from '@shared/bridge/codec';
import { expect, it } from 'vitest';
import { shapeableMessage } from './shapeable-text';

const shapeableText = (text: string) => decodeValue(shapeableMessage(encodeValue(text)));

// The lengths follow from what each pattern keeps. For turns between letters that is the first
// `a`, 200 turns of two characters, the ellipsis and the last letter: 1 + 400 + 1 + 1 = 403.
it.each([
  ['accents', `a${'\u0301'.repeat(100_000)}b`, 10],
  ['shades of a hand', `👍${'🏽'.repeat(100_000)}`, 18],
  ['joined letters', `${'ب'.repeat(100_000)} a`, 503],
  ['tabs', `\\${'\t'.repeat(50_000)}b`, 102],
  ['blanks', `a${' '.repeat(50_000)}b`, 102],
  ['turns between letters', 'aא'.repeat(10_000), 403],
  ['turns between words and numbers', 'ب "٣"\n'.repeat(10_000), 1201],
  ['turns by invisible marks', 'a \u200f'.repeat(10_000), 604],
])('cuts endless %s', (_, text, length) => {
  expect(shapeableText(text)).toHaveLength(length);
});

it.each([
  ['Hebrew with all its marks', 'בְּרֵאשִׁ֖ית בָּרָ֣א אֱלֹהִ֑ים'.repeat(100)],
  ['a long text in Arabic, with numbers', 'تمرين القرفصاء 3 × 12، ثم راحة. '.repeat(400)],
  ['Chinese, which has no blanks', '今天训练很好，膝盖不疼。'.repeat(100)],
  ['an address', `https://storage.example/${'ab12'.repeat(500)}`],
  ['a family, and joy', `👨‍👩‍👧‍👦${'🎉'.repeat(100)}`],
])('leaves as it is %s', (_, text) => {
  expect(shapeableText(text)).toBe(text);
});

// One match takes at most 8 + 100,000 marks, so five million need 50 matches, and each leaves 8:
// 400.
it('opens a message of millions of accents', () => {
  expect(shapeableText('\u0301'.repeat(5_000_000))).toHaveLength(400);
});
