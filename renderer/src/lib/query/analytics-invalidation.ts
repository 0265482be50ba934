import type { QueryClient } from '@tanstack/react-query';
import { useAuthStore } from '@/stores/auth-store';
import { RefreshBatch } from './refresh-batch';
import { analyticsRoots } from './table-reads';

interface PendingRefresh {
  readonly identity: string;
  readonly batch: RefreshBatch;
}

const pending = new WeakMap<QueryClient, PendingRefresh>();

function currentIdentity(): string {
  const { isAuthenticated, userId, companyId, role } = useAuthStore.getState();
  return JSON.stringify([isAuthenticated, userId, companyId, role]);
}

/**
 * Refetches the computed figures, once per burst from all sources: they are a page's most expensive
 * queries. What was queued under another account or role is dropped.
 */
export function queueAnalyticsRefresh(cache: QueryClient, includeExercises = false): void {
  const identity = currentIdentity();
  let refresh = pending.get(cache);
  if (refresh?.identity !== identity) {
    refresh?.batch.discard();
    const batch = new RefreshBatch(cache, () => currentIdentity() === identity);
    refresh = { identity, batch };
    pending.set(cache, refresh);
  }
  refresh.batch.add(analyticsRoots(includeExercises ? 'figures-and-exercises' : 'figures'));
}

export function cancelQueuedAnalyticsRefresh(cache: QueryClient): void {
  pending.get(cache)?.batch.discard();
}
