import { expect, it } from 'vitest';
import { shapeableText } from './shapeable-text';

it.each([
  ['accents', `a${'\u0301'.repeat(100_000)}b`, 10],
  ['shades of a hand', `👍${'🏽'.repeat(100_000)}`, 18],
  ['joined letters', `${'ب'.repeat(100_000)} a`, 503],
])('cuts endless %s', (_, text, length) => {
  expect(shapeableText(text)).toHaveLength(length);
});

it.each([
  ['Hebrew with all its marks', 'בְּרֵאשִׁ֖ית בָּרָ֣א אֱלֹהִ֑ים'.repeat(100)],
  ['Chinese, which has no blanks', '今天训练很好，膝盖不疼。'.repeat(100)],
  ['an address', `https://storage.example/${'ab12'.repeat(500)}`],
  ['a family, and joy', `👨‍👩‍👧‍👦${'🎉'.repeat(100)}`],
])('leaves as it is %s', (_, text) => {
  expect(shapeableText(text)).toBe(text);
});
