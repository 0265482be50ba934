import { expect, it } from 'vitest';
import { isWholeDay } from './unreadable-entry';

it.each([
  ['2026-12-27', true],
  ['0026-12-27', false],
  ['2026-02-30', false],
  ['', false],
])('whether "%s" is a whole day: %s', (day, isWhole) => {
  expect(isWholeDay(day)).toBe(isWhole);
});
