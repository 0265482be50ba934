import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { currentActorScope } from '@/hooks/use-actor-scope';
import type { Id } from '@/lib/query/keys/key';
import { useAuthStore } from '@/stores/auth-store';

/** Computing a client or a portfolio is expensive, and changes to its rows refresh it anyway. */
export const ANALYTICS_FRESH_MS = 5 * 60_000;

/** Options of a query that stays idle until all of its ids are there. */
export const whenKnown = (...ids: readonly Id[]) => ({
  enabled: ids.every(Boolean),
  staleTime: ANALYTICS_FRESH_MS,
});

export function assertSession(userId: Id, companyId: Id): void {
  const now = useAuthStore.getState();
  if (now.userId !== userId || now.companyId !== companyId) throw new Error('Session changed');
}

export function assertAnalyticsIdentity(identity: string): void {
  if (currentActorScope() !== identity) throw new AnalyticsReadSupersededError('identity');
}

/** Runs the call only for `identity`, and drops its result if the account changed meanwhile. */
export async function guardedBy<Reply>(identity: string, call: () => Promise<Reply>) {
  assertAnalyticsIdentity(identity);
  const reply = await call();
  assertAnalyticsIdentity(identity);
  return reply;
}
