/*
 * Checks which references a guard refuses when built from denied media and withheld sharing media,
 * and that a cached file is judged by its origin too.
 */
import { afterEach, expect, it } from 'vitest';
import { parseHealthState } from './health-state';
import {
  healthCacheKeyAllowed,
  healthMediaAllowed,
  mediaGuardOf,
  rememberHealthCacheReference,
  setHealthMediaGuard,
} from './media-guard';

const ID = '0f8fad5b-d9cb-469f-a165-70867728950e';
const guard = mediaGuardOf(
  parseHealthState({
    deniedMedia: [ID, 'https://a/photo'],
    sharingMedia: { 'client/body': ['x'] },
  }),
);
/**
 * The guard is module state, so each test hands back one that allows everything.
 */
const allowAll = () => true;

afterEach(() => setHealthMediaGuard(allowAll));

// Ids are found inside longer runs of hex digits and hyphens, but in their exact case; other
// references must match whole, so `axb` passes although `x` is denied.
it.each([
  [ID, false],
  [`https://files/${ID}/thumb?signature=abc`, false],
  [`https://files/ab-${ID}-12`, false],
  [ID.toUpperCase(), true],
  [ID.slice(1), true],
  ['https://a/photo', false],
  ['https://a/photo?size=2', true],
  ['x', false],
  ['axb', true],
])('%s may be shown: %s', (reference, allowed) => {
  expect(guard(reference)).toBe(allowed);
});

it('rejects a cached file by its origin, even though its key is opaque', () => {
  setHealthMediaGuard(guard, () => guard);
  rememberHealthCacheReference('c0ffee', `https://files/${ID}`);
  expect(healthMediaAllowed('c0ffee')).toBe(true);
  expect(healthCacheKeyAllowed('c0ffee')).toBe(false);
  expect(healthCacheKeyAllowed('decade')).toBe(true);
});
