/*
 * Checks that hyphen, blank and neither match one another, while a blank between words still
 * separates letters.
 */
import { expect, it } from 'vitest';
import { containsText } from './contains-text';

it.each([
  ['anna lena', 'Anna-Lena Vogt', true],
  ['Anna-Lena', 'Anna Lena Vogt', true],
  ['omega3', 'Omega-3', true],
  ['nav', 'Anna Vogt', false],
])('searches for "%s" in "%s"', (search, text, isFound) =>
  expect(containsText(search, text)).toBe(isFound),
);
