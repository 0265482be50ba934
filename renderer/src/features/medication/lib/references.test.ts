/*
 * Checks the reference catalogue for consistent values, for names that may be mapped without
 * asking, and for its search. The last test uses the old compound table to check that its days are
 * converted correctly for the dose model. All of them run on the real data, so a new reference or
 * compound can make them fail.
 */
import { expect, it } from 'vitest';
import { STEROID_COMPOUNDS, SteroidCalculator } from './legacy-compounds';
import {
  MEDICATION_REFERENCES,
  matchMedicationReference,
  medicationReferenceOptions,
} from './references';

it('holds consistent values, and offers no concentration of a salt', () => {
  const wrong = MEDICATION_REFERENCES.filter(
    ({ name, halfLifeHours, rangeHours, valueType, concentrationSupported }) => {
      // Without a range, the half-life serves as both bounds, and the three comparisons below pass
      // by themselves.
      const [low, high] = rangeHours ?? [halfLifeHours, halfLifeHours];
      return (
        halfLifeHours < low ||
        halfLifeHours > high ||
        (valueType === 'rangeMidpoint' && Math.abs((low + high) / 2 - halfLifeHours) > 1e-9) ||
        (/hydrochloride|sodium|fumarate|potassium|tartrate|sulfate/i.test(name) &&
          concentrationSupported !== false)
      );
    },
  );
  // Comparing the list itself, not its length, makes a failure print the offending references.
  expect(wrong).toEqual([]);
});

// A wrong automatic match would draw a curve for the wrong substance, so a general name such as
// "Melatonin" has to stay unmapped. " Circadin " also shows that spaces and capitals do not
// matter.
it('maps only exact, unambiguous names by itself', () => {
  const names = [
    'Melatonin',
    'Metformin',
    'Koffein',
    'Caffeine + Taurine',
    'HCT',
    ' Circadin ',
    'loratadine',
  ];
  expect(names.flatMap((name) => matchMedicationReference(name)?.id ?? [])).toEqual([
    'melatonin-prolonged',
    'loratadine-oral',
  ]);
});

// Each row holds the query, the selected id and the expected ids. "HCT" is found here although the
// test above leaves it unmapped: searching is lenient, mapping is not. The last row keeps the
// selected reference although no term fits it.
it.each([
  ['Venlafaxin retard', '', ['venlafaxine-prolonged']],
  ['HCT', '', ['hydrochlorothiazide-oral']],
  ['Pramipexol Senioren', '', ['pramipexole-immediate-elderly']],
  ['Olanzapin Senioren', '', []],
  ['no such product', 'metformin-immediate', ['metformin-immediate']],
])('finds for "%s"', (query, selected, ids) => {
  expect(medicationReferenceOptions(query, selected, 'de').map(({ id }) => id)).toEqual(ids);
});

// A dose of 2 at day 0 must have fallen to 1 at the end of a window as long as the half-life. If
// the days were taken for hours, a whole day would hold 24 half-lives and the level would be close
// to 0.
it('halves every compound of the old table in its half-life, counted in days', () => {
  for (const compound of STEROID_COMPOUNDS) {
    const levels = SteroidCalculator.levels(
      { compound, doses: [{ day: 0, amount: 2 }] },
      compound.halfLife,
    );
    expect(levels.at(-1)?.level).toBeCloseTo(1);
  }
});
