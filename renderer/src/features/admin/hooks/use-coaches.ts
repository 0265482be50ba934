/*
 * Joins the staff role rows with the profiles of the lookup store into a list of coaches and their
 * select options. The role rows decide whose profiles are looked up. Both sources can arrive late,
 * and the result is rebuilt when either changes or names resolve differently.
 */
import { coachUserIds, selectCoaches } from '@shared/people/coaching-roles';
import { useMemo } from 'react';
import type { SelectOption } from '@/components/ui/select';
import { useCompanyId } from '@/hooks/use-company-id';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { useLookupStore } from '@/stores/lookup-store';
import { useStaffRoles } from './use-members';

/** Everybody who may take a client on, with the role rows that say so. */
export function useCoaches() {
  const profiles = useLookupStore((state) => state.profiles);
  const { data } = useStaffRoles(useCompanyId());
  const nameOf = usePersonNameResolver();
  return useMemo(() => {
    const roleRows = data ?? [];
    // An id without a profile in the store is left out until that profile arrives.
    const staff = [...coachUserIds(roleRows)].flatMap((id) => profiles.get(id) ?? []);
    const coaches = selectCoaches(staff, roleRows);
    const optionsOf = (people: readonly { readonly id: string }[]): SelectOption[] =>
      people.map(({ id }) => ({ value: id, label: nameOf(id) }));
    return {
      coaches,
      roleRows,
      options: optionsOf(coaches),
      optionsOf,
    };
  }, [profiles, data, nameOf]);
}

export type Coaches = ReturnType<typeof useCoaches>;
