import { type ListedContract, unpackCoaching } from '@shared/people/company-coaching';
import { useCallback } from 'react';
import { useCompanyId } from '@/hooks/use-company-id';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { queryOptions, useQuery } from '@/lib/query/view-query';
import { whenCalm } from '@/lib/when-calm';
import { useLookupStore } from '@/stores/lookup-store';
import { type ContractListRow, contractListRows } from '../lib/contract-list';
import { buildMembers, type CompanyPeople, type Member } from '../lib/member-list';

const KEPT_MS = 60 * 60_000;

/** Each list is built when a page first needs it, and kept for the others. */
class CoachingLists {
  #members: readonly Member[] | undefined;
  #contracts: readonly ContractListRow[] | undefined;
  #contractStates: ReadonlyMap<unknown, ListedContract['state']> | undefined;
  #renamed: CoachingLists | undefined;

  constructor(private readonly people: CompanyPeople) {}

  /** The same company with the latest names, which arrive on their own. */
  naming(profiles: CompanyPeople['profiles']): CoachingLists {
    if (profiles === this.people.profiles) return this;
    if (profiles !== this.#renamed?.people.profiles)
      this.#renamed = new CoachingLists({ ...this.people, profiles });
    return this.#renamed;
  }

  get members() {
    this.#members ??= buildMembers(this.people);
    return this.#members;
  }

  get contracts() {
    this.#contracts ??= contractListRows(this.people, new Date());
    return this.#contracts;
  }

  /** By the contract's id, also for lists whose rows come from a report with the stored status. */
  get contractStates() {
    this.#contractStates ??= new Map(this.people.contracts.map(({ id, state }) => [id, state]));
    return this.#contractStates;
  }

  /** In steps, each while the page rests: whatever was clicked meanwhile is drawn first. */
  async buildAhead(signal: AbortSignal): Promise<void> {
    for (const build of [() => this.members, () => this.contracts]) {
      await whenCalm();
      if (signal.aborted) return;
      build();
    }
  }
}

/** The company's members and contracts, named and in order. */
export const companyCoachingQuery = (companyId: string | undefined) =>
  queryOptions({
    queryKey: queryKeys.clients.coaching(companyId),
    async queryFn() {
      const coaching = unpackCoaching(unwrap(await ipc.clients.getCompanyCoaching(companyId)));
      return new CoachingLists({ ...coaching, profiles: useLookupStore.getState().profiles });
    },
    enabled: Boolean(companyId),
    gcTime: KEPT_MS,
    // Comparing this many rows deeply costs more than drawing one page of them again.
    structuralSharing: false,
  });

export function useCompanyCoaching() {
  const companyId = useCompanyId();
  const profiles = useLookupStore((state) => state.profiles);
  const select = useCallback((lists: CoachingLists) => lists.naming(profiles), [profiles]);
  return useQuery({ ...companyCoachingQuery(companyId), select });
}
