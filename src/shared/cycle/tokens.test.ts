/*
 * Checks that known symptoms are labelled by language and that other texts come back unchanged.
 */
import { expect, it } from 'vitest';
import { cycleSymptomLabel } from './tokens';

// `fr` gets the English label, and `constructor` must not find an inherited member.
it.each([
  ['cramps', 'de-AT', 'Krämpfe'],
  ['cramps', 'fr', 'Cramps'],
  ['Ziehen links', 'en', 'Ziehen links'],
  ['constructor', 'en', 'constructor'],
])('labels %s in %s as %s', (token, locale, label) =>
  expect(cycleSymptomLabel(token, locale)).toBe(label),
);
