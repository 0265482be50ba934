/*
 * Checks which replacement payloads count as readable, that replacing a day keeps its adjusted
 * targets, and that key order doesn't matter when drafts are compared.
 */
import { withAdjustedTargets } from '@shared/training/workout-occurrence';
import { expect, it } from 'vitest';
import { stableSnapshot } from './override-draft';
import { isReadableReplacePayload } from './replace-payload';

/**
 * Has the form of a UUID, which workout and workout plan ids need. "x" is refused as a plan id,
 * while an empty one counts as no plan.
 */
const ID = '0b9f6a52-3c1d-4e7f-8a90-1b2c3d4e5f60';

// The refused rows each break one rule, such as a number given as text, a blank id, or the key of
// another feature.
it.each([
  ['workout', { workout_id: ID, workout_plan_id: '' }, true],
  ['workout', { workout_id: ID, workout_plan_id: 'x' }, false],
  ['workout', { workout_plan_id: ID }, false],
  ['nutrition', { adjust: null }, true],
  ['nutrition', { adjust: { calories: -300 } }, true],
  ['nutrition', { adjust: { calories: '300' } }, false],
  ['nutrition', { adjust: [] }, false],
  ['nutrition', { nutrition_plan_id: null }, false],
  ['nutrition', { nutrition_plan_id: ID, day_template: {} }, false],
  ['supplement', { survey_id: ID }, false],
  ['survey', { survey_id: ' ' }, false],
] as const)('a %s payload %j is readable: %s', (feature, payload, readable) => {
  expect(isReadableReplacePayload(feature, payload)).toBe(readable);
});

// Spreading null adds nothing, so in the first case only the stored targets are expected.
it.each([null, { workout_id: ID }])("saving %j keeps the day's adjusted targets", (replacement) => {
  const stored = { workout_prescriptions: { [ID]: {} } };
  expect(withAdjustedTargets(replacement, stored)).toEqual({ ...replacement, ...stored });
});

it('ignores key order when comparing drafts', () => {
  expect(stableSnapshot({ p: { a: 1, b: 2 } })).toBe(stableSnapshot({ p: { b: 2, a: 1 } }));
});
