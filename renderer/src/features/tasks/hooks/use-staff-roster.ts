/*
 * Derives the roster in two memoized steps, so that another choice recomputes the former staff
 * without building the team again.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useLookupStore } from '@/stores/lookup-store';
import { buildStaffRoster, formerStaff, type StaffMember } from '../lib/staff-roster';

/**
 * One array for all renders: a new [] as the default would make the second useMemo run each time.
 */
const NOBODY: readonly string[] = [];

/** The team, followed by those among `chosen` who have left it. */
export function useStaffRoster(chosen = NOBODY): StaffMember[] {
  const { t } = useTranslation();
  const roles = useLookupStore((state) => state.roles);
  const profiles = useLookupStore((state) => state.profiles);
  const roster = useMemo(() => buildStaffRoster(roles, profiles), [roles, profiles]);
  return useMemo(
    () => [...roster, ...formerStaff(roster, chosen, profiles, t('common.unknownPerson'))],
    [roster, chosen, profiles, t],
  );
}
