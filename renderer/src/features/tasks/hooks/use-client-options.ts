import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { useLookupStore } from '@/stores/lookup-store';

export function useClientOptions() {
  const nameOf = usePersonNameResolver();
  const roles = useLookupStore((state) => state.roles);
  const ids = new Set(roles.flatMap(({ role, user_id }) => (role === 'client' && user_id) || []));
  return [...ids]
    .map((value) => ({ value, label: nameOf(value) }))
    .sort((a, b) => a.label.localeCompare(b.label));
}
