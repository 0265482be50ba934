/*
 * Reads the program catalog and a contract's adoptions over IPC, and adopts, discards or retries
 * an adoption. The list is queried per actor scope and contract, and is read again after a refresh
 * attempt and on each change event. Adopting and discarding name the cached reads of four entities
 * besides those of the programs; a retry names the programs' alone.
 */
import type { ProgramAdoptionInput } from '@shared/programs/program-adoption';
import { useEffect } from 'react';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { useQueryClient } from '@/lib/query/view-query';

const ADOPTED = ['phases', 'workoutPlans', 'workouts', 'workoutExercises'] as const;

export const useProgramCatalog = () =>
  useIpcQuery(queryKeys.programs.catalog(), () => ipc.programs.catalog());

/** This device's records at once; those made elsewhere follow when the server can be reached. */
export function useProgramAdoptions(contractId: string) {
  const cache = useQueryClient();
  const scope = useActorScope();
  useEffect(() => {
    const refresh = () =>
      void refreshReads(cache, [queryKeys.programs.adoptions(scope, contractId)]);
    // Passed for success and failure alike: a refresh that fails still ends in a reread, and
    // leaves no unhandled rejection.
    void ipc.programs.refresh(contractId).then(refresh, refresh);
    // What this returns is the effect's cleanup, which React runs before subscribing for another
    // scope or contract.
    return ipc.programs.onChanged(refresh);
  }, [cache, scope, contractId]);
  return useIpcQuery(queryKeys.programs.adoptions(scope, contractId), () =>
    ipc.programs.list(contractId),
  );
}

const WITH_ROWS = {
  invalidate: [
    queryKeys.programs.all(),
    ...ADOPTED.flatMap((entity) => entityInvalidationKeys(entity)),
  ],
};

export const useAdoptProgram = (contractId: string) =>
  useIpcMutation(
    (request: ProgramAdoptionInput) => ipc.programs.adopt(contractId, request),
    WITH_ROWS,
  );

export const useDiscardAdoption = () =>
  useIpcMutation((id: string) => ipc.programs.discard(id), WITH_ROWS);

export const useRetryAdoption = () =>
  useIpcMutation((id: string) => ipc.programs.retry(id), {
    invalidate: [queryKeys.programs.all()],
  });
