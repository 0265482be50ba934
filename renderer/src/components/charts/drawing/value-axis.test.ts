/*
 * Tries the domain on random values and spells out the axis labels of chosen cases.
 */
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { niceDomain } from './domain';
import { type ValueAxisOptions, valueAxis } from './value-axis';

it('fits a domain with room in it around any values', () => {
  // Magnitudes from 1e-4 to about 1e17, so that rounding is tried far beyond everyday numbers.
  const value = fc
    .tuple(fc.integer({ min: -99_999, max: 99_999 }), fc.integer({ min: -4, max: 12 }))
    .map(([digits, power]) => Number(`${digits}e${power}`));
  fc.assert(
    fc.property(fc.array(value, { maxLength: 4 }), fc.boolean(), (values, includeZero) => {
      const { min, max } = niceDomain(values, { includeZero });
      const held = includeZero ? [0, ...values] : values;
      // Must hold for an empty array and for equal values too, where the extent has to be pulled
      // apart.
      return max > min && held.every((each) => each >= min && each <= max);
    }),
  );
});

it.each<[string, number[], Partial<ValueAxisOptions>, string]>([
  ['bars start at zero', [8000, 10_000], { includeZero: true }, '0 2000 4000 6000 8000 10000'],
  ['a flat series sits in the middle', [70, 70], {}, '69 69.5 70 70.5 71'],
  ['close values do not fill the axis', [80, 80.2], { minSpan: 2 }, '79 79.5 80 80.5 81 81.5'],
  ['fractions stay clean', [0.1, 0.3], {}, '0.1 0.15 0.2 0.25 0.3'],
  ['a scale keeps its own ends', [7], { floor: 1, ceil: 10 }, '1 4 6 8 10'],
  ['a stretched scale still names its ceiling', [13], { floor: 1, ceil: 9 }, '1 5 9 15'],
  ['minutes step in hours', [450], { includeZero: true, unit: 60 }, '0 120 240 360 480'],
  ['no number stands on two lines', [0, 2], { format: (value) => value.toFixed(0) }, '0 1 2'],
  ['nothing to hold, nothing to claim', [], { includeZero: true }, ''],
])('%s', (_, values, options, labels) => {
  // 180 pixels allow five intervals. From 1 to 10 that gives steps of 2, and the line at 2 is
  // dropped for standing only half a step from the pinned 1.
  const { ticks } = valueAxis(values, { length: 180, format: String, ...options });
  expect(ticks.flatMap(({ label }) => label ?? []).join(' ')).toBe(labels);
});
