import { isClosed } from '@shared/contracts/contract-changes';
import { groupBy } from '@shared/core/group-by';
import { unpackCoaching } from '@shared/people/company-coaching';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';
import { useCompanyId } from './use-company-id';

const NOBODY: ReadonlySet<string> = new Set();

/** Whose contracts are all over. Empty until they are read. */
export function useFormerClients(): ReadonlySet<string> {
  const companyId = useCompanyId();
  const { data = NOBODY } = useQuery({
    queryKey: queryKeys.clients.former(companyId),
    async queryFn(): Promise<ReadonlySet<string>> {
      const packed = unwrap(await ipc.clients.getCompanyCoaching(companyId));
      const byClient = groupBy(
        unpackCoaching(packed).contracts,
        ({ client_id }) => client_id ?? '',
      );
      return new Set(
        [...byClient].flatMap(([clientId, contracts]) =>
          contracts.every(isClosed) ? clientId : [],
        ),
      );
    },
    enabled: Boolean(companyId),
    structuralSharing: false,
    meta: { background: true },
  });
  return data;
}
