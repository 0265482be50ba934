import { useMemo } from 'react';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import {
  CONTRACT_FILTERS,
  type ContractListView,
  contractListRows,
  hasStatus,
  matchingContracts,
} from '../lib/contract-list';
import { joinedRead } from '../lib/joined-read';
import { useAllAssignments, useAllContracts } from './use-company-contracts';
import { useCompanyId } from './use-company-id';

/** The contracts that the view shows, and how many each status chip would show. */
export function useContractList({ status, trainer, search }: ContractListView) {
  const companyId = useCompanyId();
  const contracts = useAllContracts(companyId);
  const assignments = useAllAssignments(companyId);
  const nameOf = usePersonNameResolver();
  const all = useMemo(
    () =>
      contracts.data &&
      assignments.data &&
      contractListRows(contracts.data, assignments.data, nameOf, new Date()),
    [contracts.data, assignments.data, nameOf],
  );
  const byStatus = useMemo(() => {
    const matching = all && matchingContracts(all, trainer, search);
    return new Map(CONTRACT_FILTERS.map((each) => [each, matching?.filter(hasStatus(each))]));
  }, [all, trainer, search]);
  return {
    read: joinedRead([contracts, assignments], byStatus.get(status)),
    byStatus,
    hasAny: Boolean(all?.length),
  };
}
