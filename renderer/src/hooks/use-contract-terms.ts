import { type ContractTerms, contractTerms } from '@shared/contracts/contract-life';
import { useMemo } from 'react';
import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';
import { useClientContracts } from './use-client-contracts';
import { useClientDay } from './use-client-day';

/** The days on which the client's contracts bind, and with them every plan that names one. */
export function useContractTerms(clientId: Id) {
  const contracts = useClientContracts(clientId);
  const { today } = useClientDay(clientId);
  const terms = useMemo(
    (): ContractTerms => contractTerms(contracts.data ?? [], today),
    [contracts.data, today],
  );
  return { terms, ...combineReads(contracts) };
}
