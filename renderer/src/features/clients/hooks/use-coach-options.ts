/*
 * Turns the profiles and roles of the lookup store into select options, one for each coach that
 * `selectCoaches` picks. The list is memoized on both, so it stays the same array until either
 * changes.
 */
import { selectCoaches } from '@shared/people/coaching-roles';
import { displayNameOf } from '@shared/people/display-name';
import { useMemo } from 'react';
import type { SelectOption } from '@/components/ui';
import { useLookupStore } from '@/stores/lookup-store';

/** The company's coaches, for a select. */
export function useCoachOptions(): SelectOption[] {
  const profiles = useLookupStore((state) => state.profiles);
  const roles = useLookupStore((state) => state.roles);
  return useMemo(
    () =>
      selectCoaches([...profiles.values()], roles).map((coach) => ({
        value: coach.id,
        label: displayNameOf(coach) ?? '',
      })),
    [profiles, roles],
  );
}
