import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';

/** The overview's counts that come from the mirror. */
export const adminOverviewQuery = (companyId: string | undefined) => ({
  queryKey: queryKeys.clients.adminOverview(companyId),
  queryFn: async () => unwrap(await ipc.clients.getAdminOverview(companyId)),
  enabled: Boolean(companyId),
  // Its tiles show the failure.
  meta: { background: true },
});
