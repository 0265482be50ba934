/*
 * Renders the notice against a stubbed roster and checks that it counts and names nobody but the
 * client whose standing is 'former'.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { FormerClients } from './former-clients';

signedIn();

it('names only those of many who have left', async () => {
  // One former client, one with no standing at all and one pending: the last two must not be
  // named.
  const items = [
    { id: 'kim', standing: 'former' },
    { id: 'mia' },
    { id: 'ben', standing: 'pending' },
  ];
  stubBridge({ getClientRoster: async () => ok({ items, total: 3 }) });
  // The ids are the lowercased names, which is what ties these people to the roster's entries.
  const among = ['Kim', 'Mia', 'Ben'].map((name) => ({ id: name.toLowerCase(), name }));
  render(<FormerClients among={among} />, withCache());
  // Waits for the text to turn up, as the roster comes asynchronously. The `$` fails the test if
  // another name follows Kim.
  expect((await screen.findByText(/beendet/)).textContent).toMatch(/\(1\): Kim$/);
});
