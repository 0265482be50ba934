import { useMemo } from 'react';
import { useClients } from './use-clients';

/** Whose contracts are all over. Empty until the clients are read. */
export function useFormerClients(): ReadonlySet<string> {
  const { clients } = useClients();
  return useMemo(
    () => new Set(clients.flatMap(({ id, standing }) => (standing === 'former' ? id : []))),
    [clients],
  );
}
