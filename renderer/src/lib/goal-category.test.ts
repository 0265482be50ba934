/*
 * Checks that a goal category gets the catalogue's label, whatever its case or outer spaces, and
 * otherwise its own words with capitals.
 */
import { expect, it } from 'vitest';
import { goalCategoryLabel } from './goal-category';

// The double underscore leaves an empty piece between the words, hence two spaces.
it.each([
  [null, 'de', '—'],
  [' STRENGTH ', 'de', 'Training'],
  ['body_composition', 'de', 'Fortschritt'],
  ['nutrition', 'fr', 'Nutrition'],
  ['first__marathon', 'de', 'First  Marathon'],
  ['constructor', 'de', 'Constructor'],
])('labels the goal category %s in %s as %s', (raw, language, label) => {
  expect(goalCategoryLabel(raw, language)).toBe(label);
});
