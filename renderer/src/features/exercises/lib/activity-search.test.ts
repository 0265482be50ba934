/*
 * Checks when a search text offers an activity: an exact name does at any band, a partial one only
 * above the band of the exercises, and a text too short or unmatched never does.
 */
import { BAND_EXACT, BAND_NONE, BAND_PREFIX, BAND_WEAK } from '@shared/exercises/ranking';
import { expect, it } from 'vitest';
import { bridgeActivityForQuery } from './activity-search';

it.each([
  ['LAUF', BAND_NONE, 'running'],
  ['Lauf', BAND_PREFIX, undefined],
  ['Rudern', BAND_EXACT, 'rowing'],
  ['Curl', BAND_PREFIX, undefined],
  ['Curl', BAND_WEAK, 'curling'],
  ['L', BAND_NONE, undefined],
  ['--', BAND_NONE, undefined],
  ['Sonstiges', BAND_NONE, undefined],
  ['Kniebeuge', BAND_NONE, undefined],
])('"%s" against an exercise of band %i offers %s', (query, band, key) => {
  expect(bridgeActivityForQuery(query, band)?.key).toBe(key);
});
