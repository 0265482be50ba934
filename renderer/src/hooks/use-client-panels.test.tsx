/*
 * Checks which panels a trainer gets for a client, depending on the contract and on cover for a
 * colleague, and that toggling another client's panel causes no render. The tests of visible
 * panels go through a stubbed bridge and entity API, and share a helper that waits until the
 * panels are known.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useClientDetailUiStore } from '@/stores/client-detail-ui-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useClientPanelState, useClientPanels } from './use-client-panels';

signedIn();

const ok = (data: unknown) => async () => ({ success: true, data });

async function panelsIn(contracts: readonly object[], coveredUntil: string) {
  stubBridge({
    getClientContracts: ok(contracts),
    getFeatureFlags: ok({}),
    getClientFeatureSettings: ok({}),
    getCompanySettings: ok({}),
  });
  // Apart from the substitution itself, a row comes back only when the query mentions the absent
  // colleague, so an assignment can be found only by way of the cover.
  const rowsOf = (entity: string, query: object) => {
    if (entity === 'trainerSubstitutions')
      return [{ status: 'active', absent_trainer_id: 'colleague', ends_at: coveredUntil }];
    return JSON.stringify(query).includes('colleague') ? [{ id: 'assignment' }] : [];
  };
  vi.stubGlobal('api', {
    entity: (entity: string) => ({
      getPageAdvanced: (query: object) => ok({ items: rowsOf(entity, query) })(),
    }),
  });
  const { result } = renderHook(() => useClientPanels('kim'), withCache());
  await waitFor(() => expect(result.current.isKnown).toBe(true));
  return result.current.panels.map(({ id }) => id);
}

// The first cover still runs and the second has ended. The third runs too, but a pending contract
// is judged by the preparation assignment instead of the ordinary one.
it.each([
  ['active', '2999-01-01', true],
  ['active', '2000-01-01', false],
  ['pending', '2999-01-01', false],
])(
  "on a colleague's %s contract, a cover until %s opens the notes: %s",
  async (status, ends_at, opens) => {
    const contract = { id: 'c', status, client_id: 'kim', company_id: ACCOUNT.companyId };
    const panels = await panelsIn([contract], ends_at);
    expect(panels.includes('notes')).toBe(opens);
    // A contract is enough for this panel, even where the notes stay shut.
    expect(panels).toContain('status');
  },
);

it('keeps no figures of a client whom the trainer has lost', async () => {
  const panels = await panelsIn([], '2000-01-01');
  expect(panels).toContain('information');
  expect(panels).not.toContain('status');
});

it("doesn't render a workspace for another client's panel", () => {
  // The spy wraps the hook, so its calls count the renders.
  const useFlags = vi.fn(() => useClientPanelState('kim', [{ id: 'notes' }]));
  const { result } = renderHook(useFlags);
  const { setPanelOpen } = useClientDetailUiStore.getState();
  act(() => setPanelOpen('lou', 'notes', false));
  expect(useFlags).toHaveBeenCalledOnce();
  act(() => setPanelOpen('kim', 'notes', false));
  expect(result.current).toEqual({ notes: false });
});
