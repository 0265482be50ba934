import { useCompanyId } from '@/hooks/use-company-id';
import { usePagedRead } from '@/hooks/use-paged-read';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQuery } from '@/lib/query/view-query';
import { type AuditFilter, auditQueryOf } from '../lib/audit-events';

const PAGE_SIZE = 50;
const PULL_EVERY_MS = 30_000;

/** One page of the company's log. It comes from the mirror, so it doesn't wait for `pull`. */
export function useAuditLog(filter: AuditFilter) {
  const companyId = useCompanyId();
  const page = usePagedRead({
    params: auditQueryOf(filter),
    pageSize: PAGE_SIZE,
    enabled: Boolean(companyId),
    keyOf: (query) => queryKeys.audit.log(companyId, query),
    read: ipc.auditTrail.getPage,
  });
  return { page, pull: useAuditPull() };
}

/** The log is not synchronised with the other tables, so a screen that shows it polls it. */
export function useAuditPull(enabled = true) {
  const companyId = useCompanyId();
  return useQuery({
    queryKey: queryKeys.audit.pull(companyId),
    async queryFn({ client }) {
      const reply = await ipc.auditTrail.pull();
      // Whatever the outcome: a failed pull keeps its first pages, and other screens pull too.
      await refreshReads(client, [queryKeys.audit.pages()]);
      return unwrap(reply);
    },
    enabled: enabled && Boolean(companyId),
    staleTime: 0,
    refetchInterval: PULL_EVERY_MS,
    refetchOnWindowFocus: true,
    meta: { background: true },
  });
}
