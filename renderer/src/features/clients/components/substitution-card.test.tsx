/*
 * Tests when the card warns that a substitute has left, and when an absence of the substitute
 * falls into the days they should cover.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { absenceOfSubstitute, type SubstitutionState } from '@/lib/substitutions';
import { useLookupStore } from '@/stores/lookup-store';
import { SubstitutionCard } from './substitution-card';

it.each<[SubstitutionState, string, boolean]>([
  ['active', 'anna', false],
  ['active', 'left', true],
  ['upcoming', 'left', true],
  ['ended', 'left', false],
])(
  'says of a substitution that is %s by %s whether nobody covers: %s',
  (state, substitute, warns) => {
    // Only `anna` has a role here, so `left` counts as gone. Once the substitution has ended, that
    // no longer matters and no warning is expected.
    useLookupStore.setState({ roles: [{ id: '1', user_id: 'anna', role: 'trainer' }] });
    const row = { id: 's', absent_trainer_id: 'ben', substitute_trainer_id: substitute };
    render(<SubstitutionCard row={row} state={state} onCancel={undefined} />);
    expect(Boolean(screen.queryByText('Die Vertretung ist nicht mehr im Team.'))).toBe(warns);
  },
);

it.each([
  ['nora', '2027-02-08', '2027-02-12', true],
  ['nora', '2027-02-28', '2027-03-05', true],
  ['nora', '2027-03-01', '2027-03-05', false],
  ['anna', '2027-02-08', '2027-02-12', false],
])('knows whether %s, away from %s to %s, leaves Nora’s substitution open', (who, from, to, is) => {
  // Both ends count: an absence from 28 February still touches this period, one from 1 March
  // doesn't.
  const row = {
    id: 's',
    substitute_trainer_id: 'nora',
    starts_at: '2027-02-07',
    ends_at: '2027-02-28',
  };
  const other = { id: 'o', absent_trainer_id: who, starts_at: from, ends_at: to };
  // The list also holds the row itself, which must not be taken for the absence.
  expect(absenceOfSubstitute(row, [row, other]) === other).toBe(is);
});
