import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientGoalsPanel } from '../../panels/client-goals-panel';

signedIn();

it('shows no race with three decimals, which would read as thousands', async () => {
  stubBridge({ getClientContracts: async () => ok([]) });
  const race = { id: 'g', user_id: 'kim', goal_kind: 'race', race_distance_m: 21_097.5 };
  const getPageAdvanced = async () => ok({ items: [race], total: 1 });
  const none = async () => ok({ items: [], total: 0 });
  const entity = (name: string) => ({
    getPageAdvanced: name === 'clientGoals' ? getPageAdvanced : none,
  });
  vi.stubGlobal('api', { entity });
  render(<ClientGoalsPanel clientId="kim" />, withCache());
  expect(await screen.findByText(/21,1 km/)).toBeVisible();
});
