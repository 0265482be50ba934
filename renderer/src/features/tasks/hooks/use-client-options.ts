/*
 * Builds select options from the client list, each with the person's name as label, and hands them
 * to withNamedPeople together with the chosen id.
 */
import { useClients } from '@/hooks/use-clients';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { withNamedPeople } from '@/lib/person-options';

/** Two clients of one name differ in their addresses. */
export function useClientOptions(chosenId?: string) {
  const nameOf = usePersonNameResolver();
  const options = useClients().clients.map(({ id, email }) => ({
    value: id,
    label: nameOf(id),
    hint: email,
  }));
  return withNamedPeople(options, [chosenId], nameOf);
}
