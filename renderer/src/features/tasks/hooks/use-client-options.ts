import { useClients } from '@/hooks/use-clients';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';

/** Two clients of one name differ in their addresses. */
export function useClientOptions() {
  const nameOf = usePersonNameResolver();
  return useClients().clients.map(({ id, email }) => ({
    value: id,
    label: nameOf(id),
    hint: email,
  }));
}
