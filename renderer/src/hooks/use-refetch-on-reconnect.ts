import { useEffect } from 'react';
import { useSyncStore } from '@/stores/sync-store';

/** For queries that need the server: the cache never refetches because of the network. */
export function useRefetchOnReconnect(refetch: () => unknown): void {
  useEffect(
    () =>
      useSyncStore.subscribe((now, before) => {
        if (now.isOnline && !before.isOnline) refetch();
      }),
    [refetch],
  );
}
