import { usePagedRead } from '@/hooks/use-paged-read';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQuery } from '@/lib/query/view-query';
import { type AuditFilter, auditQueryOf } from '../lib/audit-events';
import { useCompanyId } from './use-company-id';

const PAGE_SIZE = 50;
const PULL_EVERY_MS = 30_000;

/**
 * One page of the company's log. It comes from the mirror, so it neither waits for the server nor
 * needs it. The log is not synchronised with the other tables: `pull` polls it while it is shown.
 */
export function useAuditLog(filter: AuditFilter) {
  const companyId = useCompanyId();
  const page = usePagedRead({
    params: auditQueryOf(filter),
    pageSize: PAGE_SIZE,
    enabled: Boolean(companyId),
    keyOf: (query) => queryKeys.audit.log(companyId, query),
    read: ipc.auditTrail.getPage,
  });
  const pull = useQuery({
    queryKey: queryKeys.audit.pull(companyId),
    async queryFn({ client }) {
      const reply = await ipc.auditTrail.pull();
      // Whatever the outcome: a failed pull keeps its first pages, and other screens pull too.
      await refreshReads(client, [queryKeys.audit.pages()]);
      return unwrap(reply);
    },
    enabled: Boolean(companyId),
    staleTime: 0,
    refetchInterval: PULL_EVERY_MS,
    refetchOnWindowFocus: true,
    meta: { background: true },
  });
  return { page, pull };
}
