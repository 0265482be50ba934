/*
 * Reads a client's rows of one entity in two steps: the contracts load first, then their ids go
 * into both the cache key and the read.
 */
import { type GivenEntity, readClientRows } from '@/lib/query/client-rows';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';
import { useQuery } from '@/lib/query/view-query';
import { useClientContracts } from './use-client-contracts';

/** See `readClientRows`. */
export function useClientPlanRows<E extends GivenEntity>(
  entity: E,
  clientId: Id,
  options: { readonly withPast?: boolean } = {},
) {
  const contracts = useClientContracts(clientId);
  const contractIds = contracts.data?.map(({ id }) => id) ?? [];
  // The ids are also empty while the contracts load, so the query waits for the data itself. A
  // loaded list without contracts still lets it run.
  const plans = useQuery({
    queryKey: queryKeys.entity.library(entity, { clientId, contractIds, ...options }, true),
    queryFn: () => readClientRows(entity, [clientId ?? ''], contractIds, options),
    enabled: Boolean(clientId && contracts.data),
  });
  return { rows: plans.data, ...combineReads(contracts, plans) };
}
