import type { QueryClient } from '@tanstack/react-query';
import { currentActorScope } from '@/stores/auth-store';
import { RefreshBatch } from './refresh-batch';
import { analyticsRoots } from './table-reads';

interface PendingRefresh {
  readonly scope: string;
  readonly batch: RefreshBatch;
}

const pending = new WeakMap<QueryClient, PendingRefresh>();

/**
 * Refetches the computed figures, once per burst from all sources: they are a page's most expensive
 * queries. What was queued under another account or role is dropped.
 */
export function queueAnalyticsRefresh(cache: QueryClient, includeExercises = false): void {
  const scope = currentActorScope();
  let refresh = pending.get(cache);
  if (refresh?.scope !== scope) {
    refresh?.batch.discard();
    const batch = new RefreshBatch(cache, () => currentActorScope() === scope);
    refresh = { scope, batch };
    pending.set(cache, refresh);
  }
  refresh.batch.add(analyticsRoots(includeExercises ? 'figures-and-exercises' : 'figures'));
}

export function cancelQueuedAnalyticsRefresh(cache: QueryClient): void {
  pending.get(cache)?.batch.discard();
}
