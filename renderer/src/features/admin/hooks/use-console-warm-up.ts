import { useEffect } from 'react';
import { useCompanyId } from '@/hooks/use-company-id';
import { useQueryClient } from '@/lib/query/view-query';

/** The page that opens together with the sidebar goes first. */
const DELAY_MS = 250;

/** Loads the long lists and their pages while the user is still choosing where to go. */
export function useConsoleWarmUp(): void {
  const cache = useQueryClient();
  const companyId = useCompanyId();
  useEffect(() => {
    if (!companyId) return;
    // A page that needs any of this reports its failure.
    const warmUp = () =>
      Promise.allSettled([
        import('./use-company-coaching').then(({ companyCoachingQuery }) =>
          cache
            .fetchQuery({ ...companyCoachingQuery(companyId), meta: { background: true } })
            .then((lists) => lists.buildAhead()),
        ),
        import('../pages/members-page'),
        import('../pages/contracts-list-page'),
        import('../pages/audit-trail-page'),
      ]);
    const timer = setTimeout(warmUp, DELAY_MS);
    return () => clearTimeout(timer);
  }, [cache, companyId]);
}
