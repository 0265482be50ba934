import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';
import { useEntityDetail } from './use-entity';

/** Null until the contract is read, and for one that is gone. */
export function useClientOfContract(contractId: Id) {
  const read = useEntityDetail('clientContracts', contractId);
  return { clientId: read.data?.client_id ?? null, ...combineReads(read) };
}
