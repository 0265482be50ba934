/*
 * Checks the running-total curve against a plain sum of single doses, and the single dose against
 * values that can be worked out by hand. The other cases cover sampling of short peaks, the limits
 * that make the model refuse, and the conversion to milligrams.
 */
import { sum } from '@shared/core/numbers';
import { HOUR_MS } from '@shared/days/civil-day';
import { expect, it } from 'vitest';
import {
  amountInMg,
  calculateMedicationCurve,
  doseValue,
  type MedicationParameters,
  simulationDoses,
} from './dose-model';
import { thinPoints } from './thin-points';

/**
 * Out of order on purpose: one dose before the window, two at hour 30 and one after the end at
 * hour 72.
 */
const DOSES = [30, -40, 0, 30, 7.5, 90].map((hour, index) => ({
  time: hour * HOUR_MS,
  amountMg: 100 + index,
}));
const TO = 72 * HOUR_MS;

it.each<MedicationParameters>([
  { halfLifeHours: 1 / 60 },
  { halfLifeHours: 5, absorptionHalfLifeHours: 0.5 },
  { halfLifeHours: 5, absorptionHalfLifeHours: 5 },
  { halfLifeHours: 2, absorptionHalfLifeHours: 30, bioavailability: 0.5, distributionLitres: 40 },
])('draws the sum of all doses for %o', (parameters) => {
  const errors = calculateMedicationCurve(DOSES, 0, TO, parameters).map(({ time, value }) =>
    Math.abs(value - sum(DOSES.map((dose) => doseValue(dose, time, parameters)))),
  );
  expect(Math.max(...errors)).toBeLessThan(1e-8);
});

// At 0.8 over 40 litres the remaining 50 mg become 1 mg/L. With equal half-lives the share is ln 2
// times one half.
it.each([
  [{ halfLifeHours: 5 }, 50],
  [{ halfLifeHours: 5, bioavailability: 0.8, distributionLitres: 40 }, 1],
  [{ halfLifeHours: 5, absorptionHalfLifeHours: 2.5 }, 50],
  [{ halfLifeHours: 5, absorptionHalfLifeHours: 5 }, 50 * Math.LN2],
])('leaves of 100 mg after five hours with %o', (parameters, value) => {
  expect(doseValue({ time: 0, amountMg: 100 }, 5 * HOUR_MS, parameters)).toBeCloseTo(value);
});

// The even grid alone has a step of 0.48 hours here, more than nine half-lives, and would miss the
// peak.
it('keeps a peak of minutes in a window of weeks, also when thinned for the screen', () => {
  const time = 100.123 * HOUR_MS;
  const points = calculateMedicationCurve([{ time, amountMg: 1 }], 0, 10 * TO, {
    halfLifeHours: 0.05,
  });
  expect(points).toContainEqual({ time: time - 1, value: 0 });
  expect(thinPoints(points, TO)).toContainEqual({ time, value: 1 });
});

// The last case makes 4,236 doses, which is below MAX_DOSES, so it is the sampling that refuses.
it.each([
  ['invalidParameters', DOSES, TO, { halfLifeHours: Number.NaN }],
  ['invalidParameters', DOSES, TO, { halfLifeHours: 5, bioavailability: 1 }],
  [
    'invalidParameters',
    DOSES,
    TO,
    { halfLifeHours: 5, bioavailability: 1, distributionLitres: 100_001 },
  ],
  ['invalidWindow', DOSES, 0, { halfLifeHours: 5 }],
  ['invalidDose', [{ time: 0, amountMg: 0 }], TO, { halfLifeHours: 5 }],
  ['tooManyEvents', simulationDoses(0, TO, 1, 0.017), TO, { halfLifeHours: 5 }],
])('refuses with %s', (key, doses, to, parameters) => {
  expect(() => calculateMedicationCurve(doses, 0, to, parameters)).toThrow(`medication.${key}`);
});

// A strength of NaN gives null and doesn't fall back to the factor of the unit.
it.each([
  [2, ' MG ', undefined, 2],
  [500, '\u00b5g', undefined, 0.5],
  [2, 'capsules', 300, 600],
  [1, 'capsules', undefined, null],
  [1, 'IU', undefined, null],
  [1, 'mg', Number.NaN, null],
  [1, 'mg', 0, null],
  [0, 'mg', undefined, null],
])('makes of %d %s with the strength %s: %s mg', (amount, unit, strength, mg) => {
  expect(amountInMg(amount, unit, strength)).toBe(mg);
});
