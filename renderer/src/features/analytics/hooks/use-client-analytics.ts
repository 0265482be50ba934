import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { useAuthStore } from '@/stores/auth-store';

const FRESH_MS = 5 * 60_000;

export function assertAnalyticsIdentity(identity: string): void {
  if (currentActorScope() !== identity) throw new AnalyticsReadSupersededError('identity');
}

/** All figures of one client. A result that was requested by another account is dropped. */
export function useClientAnalytics(
  clientId: Id,
  options: { readonly skipCache?: boolean; readonly companyId?: string } = {},
) {
  const identity = useActorScope();
  const { userId, companyId: sessionCompanyId } = useAuthStore();
  const companyId = options.companyId ?? sessionCompanyId ?? '';
  return useIpcQuery(
    queryKeys.analytics.clientScoped(
      clientId ?? '',
      userId,
      companyId,
      sessionCompanyId,
      options,
      identity,
    ),
    async () => {
      assertAnalyticsIdentity(identity);
      const reply = await ipc.analytics.computeClientAnalytics(clientId ?? '', {
        ...options,
        liveRead: !options.skipCache,
        companyId,
      });
      assertAnalyticsIdentity(identity);
      return reply;
    },
    { enabled: Boolean(clientId && userId && companyId), staleTime: FRESH_MS },
  );
}
