import { unpackCoaching } from '@shared/people/company-coaching';
import { useCompanyId } from '@/hooks/use-company-id';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { queryOptions, useQuery } from '@/lib/query/view-query';
import { useLookupStore } from '@/stores/lookup-store';
import { contractListRows } from '../lib/contract-list';
import { buildMembers } from '../lib/member-list';

const KEPT_MS = 60 * 60_000;

/** Lets the page handle input between two long steps. */
const nextTask = () => new Promise((resolve) => setTimeout(resolve));

/**
 * The company's members and contracts, named and in order. They are built in the query, so that
 * every page shares the work and it can be done ahead of a visit.
 */
export const companyCoachingQuery = (companyId: string | undefined) =>
  queryOptions({
    queryKey: queryKeys.clients.coaching(companyId),
    async queryFn() {
      const coaching = unpackCoaching(unwrap(await ipc.clients.getCompanyCoaching(companyId)));
      const people = { ...coaching, profiles: useLookupStore.getState().profiles };
      const members = buildMembers(people);
      await nextTask();
      return { members, contracts: contractListRows(people, new Date()) };
    },
    enabled: Boolean(companyId),
    gcTime: KEPT_MS,
    // Comparing this many rows deeply costs more than drawing one page of them again.
    structuralSharing: false,
  });

export const useCompanyCoaching = () => useQuery(companyCoachingQuery(useCompanyId()));
