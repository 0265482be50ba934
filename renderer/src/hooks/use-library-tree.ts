import type { LibraryKind } from '@shared/library/template-folders';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { useSyncStore } from '@/stores/sync-store';
import { useIpcQuery } from './use-ipc-query';
import { useOverdue } from './use-overdue';

/** The server sends no hint when a colleague changes the folders. */
const POLL_MS = 15_000;
/** The templates are on this machine: they wait no longer than this for their folders. */
const PATIENCE_MS = 1500;

/**
 * A library's folder tree. It counts as unavailable once it can't be read, or takes too long; the
 * last known one stays.
 */
export function useLibraryTree(kind: LibraryKind, enabled = true) {
  const { userId, companyId } = useAuthStore();
  const isOnline = useSyncStore((state) => state.isOnline);
  const isOffered = typeof window.desktopApi?.templateFoldersGet === 'function';
  const key = queryKeys.templateFolders.list(userId, companyId, kind);
  const { data, isError, isFetched, isLoading, refetch } = useIpcQuery(
    key,
    () => ipc.templateLibraries.folders(kind, userId ?? ''),
    {
      enabled: enabled && isOffered && Boolean(userId && companyId),
      refetchInterval: isOnline && POLL_MS,
      // Its list waits for it: only the first opening should wait for the network.
      gcTime: Number.POSITIVE_INFINITY,
      meta: { background: true },
    },
  );
  // Unlike `isError`, this doesn't flicker while a failed query runs again.
  const isOverdue = useOverdue(isLoading, PATIENCE_MS);
  const isSettled = isFetched || data !== undefined || !isOffered || isOverdue;
  return { key, tree: data, isSettled, isUnavailable: isError || (isSettled && !data), refetch };
}
