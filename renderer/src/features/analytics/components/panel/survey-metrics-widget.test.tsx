/*
 * Renders the survey widget for a trainer whose profile asks for imperial units and checks that a
 * value stored in centimetres is converted. The profile and the bridge stub are set before the
 * render.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { SurveyMetricsWidget } from './survey-metrics-widget';

signedIn();

it('reads an answered girth in the inches of a trainer who works in them', async () => {
  await showLanguage('en');
  // Stored under the id of the signed-in account, so the preference is the viewer's and not that
  // of the client "kim".
  useLookupStore.getState().updateProfiles([{ id: ACCOUNT.userId, unit_system: 'imperial' }]);
  const waist = { metricKey: 'waist', metricName: 'Waist', category: 'other', unit: 'cm' };
  const trends = [{ ...waist, dataPoints: [], trend: 'insufficient-data', currentValue: 74 }];
  const result = { trends, completionRates: [], insights: [], lastCompletedDate: null };
  stubBridge({ computeSurveyMetrics: async () => ok(result) });
  render(<SurveyMetricsWidget clientId="kim" companyId="c" />, withCache());
  // 74 cm divided by 2.54 is 29.13, shown to one decimal. The expected text has a decimal comma
  // even though the language is 'en'.
  expect(await screen.findByText('29,1')).toBeVisible();
});
