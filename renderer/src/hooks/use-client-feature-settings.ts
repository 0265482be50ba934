import { useEffect } from 'react';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { useQuery, useQueryClient } from '@/lib/query/view-query';
import { useCompanyId } from './use-company-id';
import { useIpcMutation } from './use-ipc-mutation';
import { ipcQueryFn } from './use-ipc-query';

const FRESH_MS = 30_000;
const keyOf = queryKeys.clientFeatureSettings.detail;

/** Which features the client's app shows. A missing key counts as on. */
export const clientFeatureQuery = (clientId: Id) => ({
  queryKey: keyOf(clientId),
  queryFn: ipcQueryFn(() => ipc.clientFeatureSettings.get(clientId ?? '')),
  staleTime: FRESH_MS,
  // The settings live on the server: working offline is not a reason for a toast per workspace.
  meta: { background: true },
});

export function useClientFeatureSettings(clientId: Id) {
  const cache = useQueryClient();
  const companyId = useCompanyId();
  useEffect(
    () =>
      ipc.clientFeatureSettings.onChanged((changed) => {
        if (changed.clientId !== clientId || changed.companyId !== companyId) return;
        void cache.invalidateQueries({ queryKey: keyOf(clientId) });
      }),
    [cache, clientId, companyId],
  );
  return useQuery({
    ...clientFeatureQuery(clientId),
    enabled: Boolean(clientId),
    // Nothing tells of a colleague's change.
    refetchOnWindowFocus: true,
  });
}

export const useUpdateClientFeatureSettings = (clientId: string) =>
  useIpcMutation(
    (changes: Readonly<Record<string, boolean>>) =>
      ipc.clientFeatureSettings.update(clientId, changes),
    { invalidate: [keyOf(clientId)] },
  );
