import { unpackCoaching } from '@shared/people/company-coaching';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';
import { useCompanyId } from './use-company-id';

/** The one query behind the overview, the members page and the contracts list. */
export function useCompanyCoaching() {
  const companyId = useCompanyId();
  return useQuery({
    queryKey: queryKeys.clients.coaching(companyId),
    queryFn: async () => unpackCoaching(unwrap(await ipc.clients.getCompanyCoaching(companyId))),
    enabled: Boolean(companyId),
    // Comparing this many rows deeply costs more than drawing one page of them again.
    structuralSharing: false,
  });
}
