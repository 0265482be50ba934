import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useIpcQuery } from './use-ipc-query';

const FRESH_MS = 60_000;

/** Every reader has defaults of its own, so a failure needs no toast. */
export const useFeatureFlags = () =>
  useIpcQuery(queryKeys.featureFlags.getAll(), () => ipc.featureFlags.getAll(), {
    staleTime: FRESH_MS,
    meta: { background: true },
  });
