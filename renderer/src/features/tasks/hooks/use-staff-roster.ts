import { useMemo } from 'react';
import { useLookupStore } from '@/stores/lookup-store';
import { buildStaffRoster, type StaffMember } from '../lib/staff-roster';

export function useStaffRoster(): StaffMember[] {
  const roles = useLookupStore((state) => state.roles);
  const profiles = useLookupStore((state) => state.profiles);
  return useMemo(() => buildStaffRoster(roles, profiles), [roles, profiles]);
}
