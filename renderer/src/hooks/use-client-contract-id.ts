import { dateOnly } from '@shared/days/civil-day';
import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';
import { useWorkspaceContract } from './use-client-contracts';

/** The server sends an omitted start as the epoch. */
const EARLIEST_REAL_START = '2000-01-01';

/** The contract in view, and the day on which coaching began: a renewal doesn't move that. */
export function useClientContractId(clientId: Id) {
  const { contract, contracts } = useWorkspaceContract(clientId);
  const [contractStart = null] = (contracts.data ?? [])
    .flatMap(({ start_date }) => dateOnly(start_date) ?? [])
    .filter((day) => day >= EARLIEST_REAL_START)
    .sort();
  return { contractId: contract?.id ?? null, contractStart, ...combineReads(contracts) };
}
