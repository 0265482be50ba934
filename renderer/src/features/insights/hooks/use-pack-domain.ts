import type { IpcResponse } from '@shared/core/ipc-response';
import { ipcQueryFn } from '@/hooks/use-ipc-query';
import { hasStatus } from '@/lib/ipc';
import type { QueryKey } from '@/lib/query/keys';
import type { ReadState } from '@/lib/query/read-state';
import { useQuery } from '@/lib/query/view-query';
import { repairNilSlices } from '../lib/repair-nil-slices';

/** The server recomputes for every request, so flipping between tabs must not repeat one. */
const FRESH_MS = 60_000;

export interface PackDomainQuery<Payload> extends ReadState {
  readonly data: Payload | undefined;
}

export const isForbidden = (error: unknown): boolean => hasStatus(error, 403);

/** The query behind every tab and tile. A failed refresh keeps the payload, unless it is a 403. */
export function usePackDomain<Payload>(
  key: QueryKey,
  fetcher: () => Promise<IpcResponse<Payload>>,
  enabled: boolean,
): PackDomainQuery<Payload> {
  const { data, isLoading, error, refetch } = useQuery({
    queryKey: key,
    queryFn: (context) =>
      ipcQueryFn(fetcher)(context).then(repairNilSlices, (failure: unknown) => {
        if (isForbidden(failure))
          context.client.getQueryCache().find({ queryKey: key })?.setState({ data: undefined });
        throw failure;
      }),
    enabled,
    staleTime: FRESH_MS,
    // Each view shows its own error, and the sleep page shows none.
    meta: { background: true, isCostly: true },
  });
  return { data, isLoading, error, refetch: () => void refetch() };
}
