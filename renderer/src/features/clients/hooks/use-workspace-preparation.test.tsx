/*
 * Checks that preparing a workspace fills the query cache for the cockpit, and that a sign-out
 * stops the preparation. The first case runs the hook in a hidden tree, then mounts the cockpit's
 * reads on the same cache and compares the number of requests. The second holds back the contracts
 * until the account is gone and expects the cache to stay empty.
 */
import { act, render, renderHook, waitFor } from '@testing-library/react';
import { Activity } from 'react';
import { expect, it, vi } from 'vitest';
// Loaded with the test: on demand it may take longer than an assertion waits.
import '@/features/cockpit/components/client-cockpit';
import { useClientActivityFeed } from '@/features/cockpit/hooks/use-client-activity-feed';
import { useCockpitReads } from '@/features/cockpit/hooks/use-cockpit-reads';
import { DEFAULT_TRAINER_METRICS } from '@/features/cockpit/lib/trainer-dashboard-store';
import { useHabitsForUser } from '@/features/habits/hooks/use-habits';
import { useMetricTile } from '@/features/metrics/hooks/use-metric-detail';
import { usePhasesForUser } from '@/features/phases/hooks/use-phases';
import { useAuthStore } from '@/stores/auth-store';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useWorkspacePreparation } from './use-workspace-preparation';

signedIn();

/**
 * Passes on the hook's value at each render, so the test sees the first answer as well as the
 * last.
 */
function Preparation({ note }: { note: (isReady: boolean) => unknown }) {
  note(useWorkspacePreparation('kim'));
  return null;
}

it('leaves nothing to request for what the cockpit shows first', async () => {
  // One spy stands behind the stubs except the contracts, so a single count covers the reads. Its
  // data has the fields of several kinds of response at once.
  const request = vi.fn(async () => ({ success: true, data: { items: [], total: 0, rows: [] } }));
  stubBridge({
    getClientContracts: async () => ({ success: true, data: [{ id: 'k', status: 'active' }] }),
    getClientHighlights: request,
    chatGetClients: request,
    getFeatureFlags: request,
    getCompanySettings: request,
    clientActivityList: request,
    clientActivityPeriodGroups: request,
    clientActivityComparisonRail: request,
    clientActivityStatusRail: request,
    clientActivityMetricDetail: request,
  });
  vi.stubGlobal('api', { entity: () => ({ get: request, getPageAdvanced: request }) });
  const { wrapper } = withCache();
  const ahead: boolean[] = [];
  // React runs no effects in a hidden `Activity`, so the preparation has to start while rendering
  // to get anywhere here.
  render(
    <Activity mode="hidden">
      <Preparation note={(isReady) => ahead.push(isReady)} />
    </Activity>,
    { wrapper },
  );
  await waitFor(() => expect(ahead.at(-1)).toBe(true));
  expect(ahead[0]).toBe(false);

  // Taken before the cockpit's hooks mount, so any request of theirs raises the count.
  const requests = request.mock.calls.length;
  const first = renderHook(
    () => {
      const { groups, comparison, rail, scope } = useCockpitReads('kim', 'k');
      return [
        groups,
        comparison,
        rail,
        useClientActivityFeed('kim', 'k', undefined, scope),
        usePhasesForUser('kim'),
        useHabitsForUser('kim'),
        useMetricTile('kim', DEFAULT_TRAINER_METRICS[0] ?? ''),
      ].map(({ isLoading }) => isLoading);
    },
    { wrapper },
  );
  // Nothing may be loading at first sight. The unchanged count below also rules out a silent
  // refetch of data already cached.
  expect(first.result.current).not.toContain(true);
  expect(request).toHaveBeenCalledTimes(requests);

  // Such a client's cockpit is drawn with the workspace, not after it.
  const drawn: boolean[] = [];
  renderHook(() => drawn.push(useWorkspacePreparation('kim')), { wrapper });
  // The first value counts: a later `true` would mean that the cockpit had to wait.
  expect(drawn[0]).toBe(true);
});

it('requests nothing more after a sign-out, which the next account would find in its cache', async () => {
  let respond = (_: unknown) => {};
  // Settled by hand, so that the answer arrives after the sign-out.
  const contracts = new Promise((resolve) => {
    respond = resolve;
  });
  const request = vi.fn(async () => ({ success: true, data: {} }));
  stubBridge({
    getClientContracts: () => contracts,
    getFeatureFlags: request,
    chatGetClients: request,
    getCompanySettings: request,
    getClientHighlights: request,
  });
  vi.stubGlobal('api', { entity: () => ({ get: request, getPageAdvanced: request }) });
  const { cache, wrapper } = withCache();
  // Unmounting does not cancel the preparation, which is still waiting for the contracts.
  renderHook(() => useWorkspacePreparation('kim'), { wrapper }).unmount();
  useAuthStore.getState().clearAuth();
  cache.clear();
  await act(async () => respond({ success: true, data: [] }));
  // The cache also lists pending and failed queries, so an empty list shows that none was even
  // started.
  expect(cache.getQueryCache().getAll()).toEqual([]);
});
