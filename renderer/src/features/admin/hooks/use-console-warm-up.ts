import { useEffect } from 'react';
import { useCompanyId } from '@/hooks/use-company-id';
import { loadAhead } from '@/lib/query/load-ahead';
import { useViewActive } from '@/lib/query/view-activity';
import { type QueryClient, useQueryClient } from '@/lib/query/view-query';

/** The page that opens together with the sidebar goes first. */
const DELAY_MS = 250;

async function prepareLists(cache: QueryClient, companyId: string, signal: AbortSignal) {
  const [{ companyCoachingQuery }, { staffRolesQuery, managerAssignmentsQuery }] =
    await Promise.all([import('./use-company-coaching'), import('./use-members')]);
  void loadAhead(cache, staffRolesQuery(companyId));
  void loadAhead(cache, managerAssignmentsQuery(companyId));
  const coaching = { ...companyCoachingQuery(companyId), meta: { background: true } };
  const lists = await cache.ensureQueryData(coaching);
  await lists.buildAhead(signal);
}

/**
 * Loads the long lists and their pages while the user is still choosing where to go. It stops when
 * the sidebar is hidden, since building the lists would then hold up a page that needs none.
 */
export function useConsoleWarmUp(): void {
  const cache = useQueryClient();
  const companyId = useCompanyId();
  const isShown = useViewActive();
  useEffect(() => {
    if (!companyId || !isShown) return;
    const visit = new AbortController();
    // A page that needs any of this reports its failure.
    const warmUp = () =>
      Promise.allSettled([
        prepareLists(cache, companyId, visit.signal),
        import('../pages/members-page'),
        import('../pages/contracts-list-page'),
        import('../pages/audit-trail-page'),
      ]);
    const timer = setTimeout(warmUp, DELAY_MS);
    return () => {
      clearTimeout(timer);
      visit.abort();
    };
  }, [cache, companyId, isShown]);
}
