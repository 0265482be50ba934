/*
 * Reads and changes the company's choice on cycle tracking through one cache entry, that of
 * `companySettingsQuery`. The reading hook derives its state and `showSurfaces` from that entry.
 * The writing hook puts the settings from the server's reply into it, so that readers follow
 * without another request.
 */
import { readCycleTrackingState, shouldShowCycleSurfaces } from '@/lib/cycle-tracking-state';
import { IpcError, ipc } from '@/lib/ipc';
import { companySettingsQuery } from '@/lib/query/company-settings-query';
import { useQuery, useQueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { currentActorScope } from './use-actor-scope';
import { useCompanyId } from './use-company-id';

export function useCycleTrackingSetting() {
  const companyId = useCompanyId();
  const { data, isLoading, error, refetch } = useQuery({
    ...companySettingsQuery(companyId),
    meta: { background: true },
  });
  const state = readCycleTrackingState(data);
  return { ...state, showSurfaces: shouldShowCycleSurfaces(state), isLoading, error, refetch };
}

export function useSetCycleTracking() {
  const cache = useQueryClient();
  /** Null removes the company's choice. */
  async function setCycleTracking(enabled: boolean | null): Promise<void> {
    const { companyId } = useAuthStore.getState();
    if (!companyId) throw new Error('No company');
    const scope = currentActorScope();
    const reply = await ipc.companySettings.setCycleTracking(companyId, enabled);
    if (!reply.success) throw new IpcError(reply.error || 'Failed to save', reply);
    // Whoever is signed in may have changed during the request. The save stands, but its reply
    // then no longer touches the cache.
    if (currentActorScope() !== scope) return;
    const { queryKey } = companySettingsQuery(companyId);
    // A reply without settings leaves the entry outdated, so it is read again.
    if (reply.data) cache.setQueryData(queryKey, reply.data);
    else await cache.invalidateQueries({ queryKey });
  }
  return { setCycleTracking };
}
