import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';
import { ipcQueryFn } from './use-ipc-query';

const FRESH_MS = 60_000;

export const featureFlagsQuery = {
  queryKey: queryKeys.featureFlags.getAll(),
  queryFn: ipcQueryFn(() => ipc.featureFlags.getAll()),
  staleTime: FRESH_MS,
  meta: { background: true },
};

/** Every reader has defaults of its own, so a failure needs no toast. */
export const useFeatureFlags = () => useQuery(featureFlagsQuery);
