/*
 * Renders a client's goals panel on stubbed reads and checks how the card of a race words its
 * distance and its milestones.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientGoalsPanel } from '../../panels/client-goals-panel';

signedIn();

it('shows no race with three decimals, which would read as thousands, nor its former kilograms', async () => {
  stubBridge({ getClientContracts: async () => ok([]) });
  // 21,097.5 m are 21.0975 km, shown as "21,1"; three decimals would give "21,098". The milestone
  // still carries a target of 80, which has no meaning in a race.
  const stored: Record<string, object[]> = {
    clientGoals: [{ id: 'g', user_id: 'kim', goal_kind: 'race', race_distance_m: 21_097.5 }],
    goalMilestones: [{ id: 'm', goal_id: 'g', description: 'Half-way', target_value: 80 }],
  };
  // Entities without stored rows answer with an empty page, so the panel's other reads succeed
  // too.
  const entity = (name: string) => ({
    async getPageAdvanced() {
      const items = stored[name] ?? [];
      return ok({ items, total: items.length });
    },
  });
  vi.stubGlobal('api', { entity });
  render(<ClientGoalsPanel clientId="kim" />, withCache());
  expect(await screen.findByText(/21,1 km/)).toBeVisible();
  expect(await screen.findByText('Half-way')).toBeVisible();
  expect(screen.queryByText(/80/)).toBeNull();
});
