/*
 * Renders one client's row against a prepared lookup store, to check how it names a trainer who no
 * longer belongs to the team.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { MemberRow } from './member-row';

signedIn();

it('says of a client’s trainer that they have left the team', () => {
  const profile = { id: 'kim' };
  // The trainer has a profile here but no role; the only role belongs to someone else. So the name
  // can still be found, while the membership can't.
  useLookupStore.setState({
    profiles: new Map([['sofia', { id: 'sofia', first_name: 'Sofia' }]]),
    roles: [{ id: 'r', user_id: 'emre', role: 'trainer' }],
  });
  // The client's list still points to that trainer, which is what makes the row show the name.
  const lists = { roles: ['client'], clientIds: [], trainerIds: ['sofia'] };
  const member = { id: 'kim', name: 'Kim', profile, lacksTrainer: false, contract: undefined };
  const coaches = { coaches: [], roleRows: [], options: [], optionsOf: () => [] };
  render(
    <MemberRow
      member={{ ...member, ...lists }}
      coaches={coaches}
      listedAs="client"
      onChangeRole={() => {}}
    />,
    withCache(),
  );
  expect(screen.getByText('Sofia (ausgeschieden)')).toBeVisible();
});
