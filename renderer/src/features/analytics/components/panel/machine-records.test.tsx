/*
 * Checks that a machine record names the exercise together with the machine. One cable tower
 * serves both exercises here, so the machine name alone would give two rows that can't be told
 * apart.
 */
import { render, screen } from '@testing-library/react';
import { it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { MachineRecords } from './machine-records';

signedIn();

it('says which exercise was done on the machine, since a tower serves many', async () => {
  await showLanguage('en');
  // Both records have the same weight and machine and differ only in the exercise, so nothing else
  // could tell the rows apart.
  const records = ['Row', 'Curl'].map((exerciseId) => ({
    ...{ clientId: 'anna', exerciseId, equipmentVariantId: 'tower' },
    ...{ maxWeightKg: 30, repsAtMax: 5, achievedAt: '2026-01-01T00:00:00Z' },
  }));
  stubBridge({
    portfolioRollup: async () => ok({ kind: 'personal-records', records }),
    exerciseCatalogNames: async () => ok({ Row: 'Row', Curl: 'Curl' }),
  });
  const variants = [{ id: 'tower', name: 'Cable tower' }];
  // Only the machine variants return items; reads of other entities succeed with an empty page.
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      getPageAdvanced: async () =>
        ok({ items: name === 'equipmentVariants' ? variants : [], total: 1, hasMore: false }),
    }),
  });
  render(<MachineRecords clientId="anna" unitSystem="metric" />, withCache());
  await screen.findByText(/Row · Cable tower/);
  screen.getByText(/Curl · Cable tower/);
});
