import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { SubstitutionState } from '@/lib/substitutions';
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
    useLookupStore.setState({ roles: [{ id: '1', user_id: 'anna', role: 'trainer' }] });
    const row = { id: 's', absent_trainer_id: 'ben', substitute_trainer_id: substitute };
    render(<SubstitutionCard row={row} state={state} onCancel={undefined} />);
    expect(Boolean(screen.queryByText('Die Vertretung ist nicht mehr im Team.'))).toBe(warns);
  },
);
