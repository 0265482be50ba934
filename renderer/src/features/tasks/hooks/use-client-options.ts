import { useClients } from '@/hooks/use-clients';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';

export function useClientOptions() {
  const nameOf = usePersonNameResolver();
  return useClients().clients.map(({ id }) => ({ value: id, label: nameOf(id) }));
}
