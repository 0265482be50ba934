import { useMemo } from 'react';
import { joinedRead } from '@/lib/query/read-state';
import {
  CONTRACT_FILTERS,
  type ContractListView,
  hasStatus,
  matchingContracts,
} from '../lib/contract-list';
import { useCompanyCoaching } from './use-company-coaching';

/** The contracts that the view shows, and how many each status chip would show. */
export function useContractList({ status, trainer, search }: ContractListView) {
  const coaching = useCompanyCoaching();
  const all = coaching.data?.contracts;
  const byStatus = useMemo(() => {
    const matching = all && matchingContracts(all, trainer, search);
    return new Map(CONTRACT_FILTERS.map((each) => [each, matching?.filter(hasStatus(each))]));
  }, [all, trainer, search]);
  const trainerIds = useMemo(() => new Set(all?.flatMap((row) => row.trainerIds)), [all]);
  return {
    read: joinedRead([coaching], byStatus.get(status)),
    all,
    byStatus,
    /** Everybody who is on a contract, also after they have left the team. */
    trainerIds,
    hasAny: Boolean(all?.length),
  };
}
