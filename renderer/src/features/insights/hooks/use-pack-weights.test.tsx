/*
 * Checks that the two weight conversions round differently for a viewer with imperial units.
 */
import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { usePackWeights } from './use-pack-weights';

signedIn();

it('reads a load in pounds as plates weigh, but a body to the tenth', () => {
  // The profile is set before the hook renders, so its first result already uses pounds.
  useLookupStore.getState().updateProfiles([{ id: ACCOUNT.userId, unit_system: 'imperial' }]);
  const { load, weight } = renderHook(usePackWeights).result.current;
  expect([load(65), weight(65)]).toEqual([143.5, 143.3]);
});
