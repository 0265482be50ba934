import { useEffect } from 'react';
import { onServerBack } from '@/stores/sync-store';

/** For queries that need the server: the cache never refetches because of the network. */
export function useRefetchOnReconnect(refetch: () => unknown): void {
  useEffect(() => onServerBack(refetch), [refetch]);
}
