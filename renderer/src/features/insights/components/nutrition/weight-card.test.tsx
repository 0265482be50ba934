/*
 * Renders the weight card for a trainer with imperial units and checks that weights, changes and
 * headings are all converted.
 */
import type { InsightsNutritionPayload } from '@shared/insights/nutrition';
import { render } from '@testing-library/react';
import { expect, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { WeightCard } from './weight-card';

signedIn();

it('reads a weight and its trend in the pounds of a trainer who works in them', async () => {
  await showLanguage('en');
  useLookupStore.getState().updateProfiles([{ id: ACCOUNT.userId, unit_system: 'imperial' }]);
  // 80 kg is 176.37 lb and shows as 176,4.
  const points = [{ day: '2026-08-26', value: 80 }];
  const goal = { basis: 'goal', target_value: 75, deadline: null, on_pace: null };
  const pace = { required_per_week: null, observed_per_week: null };
  const weight = { points, smoothed: points, trend_per_week: -0.1, goal: { ...goal, ...pace } };
  // The cast lets the pack hold just the fields that the card reads.
  const pack = { body_consent: 'granted', weight } as unknown as InsightsNutritionPayload;
  const { container } = render(<WeightCard pack={pack} />);
  // The matches follow the order on the card: trend (-0.1 kg as -0,22 lb), target (75 kg as
  // 165,3), then the reading.
  expect(container.textContent).toMatch(/Body weight \(lb\).*-0,22.*165,3.*176,4/);
});
