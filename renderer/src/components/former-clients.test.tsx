import { packCoaching } from '@shared/people/company-coaching';
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { FormerClients } from './former-clients';

signedIn();

it('names who has left, but nobody whose contract was renewed', async () => {
  const contracts = [
    { id: '1', client_id: 'kim', status: 'terminated', state: 'terminated' },
    { id: '2', client_id: 'mia', status: 'archived', state: 'archived' },
    { id: '3', client_id: 'mia', status: 'active', state: 'active' },
    // Nobody has closed it.
    { id: '4', client_id: 'ben', status: 'active', state: 'expired' },
  ];
  const coaching = packCoaching({ roles: [], contracts, assignments: [] });
  stubBridge({ getCompanyCoaching: async () => ok(coaching) });
  const among = ['Kim', 'Mia', 'Ben'].map((name) => ({ id: name.toLowerCase(), name }));
  render(<FormerClients among={among} />, withCache());
  expect((await screen.findByText(/beendet/)).textContent).toMatch(/\(2\): Kim, Ben$/);
});
