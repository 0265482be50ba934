/*
 * Reads the company and client recipe lists through the query cache and wraps the recipe writes.
 * Lists are keyed by company and kind, and a write names the kind that it affects so that the
 * matching list is refreshed.
 */
import type { IpcResponse } from '@shared/core/ipc-response';
import { useCompanyId } from '@/hooks/use-company-id';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';

export const useCompanyRecipes = () =>
  useIpcQuery(queryKeys.recipes.list(useCompanyId(), 'company'), () => ipc.recipes.listCompany());

export const useClientRecipes = () =>
  useIpcQuery(queryKeys.recipes.list(useCompanyId(), 'client'), () => ipc.recipes.listClient());

/** Each rejects with the reply's status, and resolves once the list on screen shows the write. */
export function useRecipeMutations() {
  const cache = useQueryClient();
  const companyId = useCompanyId();
  // Argument and result types are inferred from `call`, so each wrapper takes what the ipc method
  // takes but returns the unwrapped result.
  const writing =
    <Args extends unknown[], Result>(
      kind: 'company' | 'client',
      call: (...args: Args) => Promise<IpcResponse<Result>>,
    ) =>
    async (...args: Args) => {
      // A failed reply throws here, which skips the refresh.
      const result = unwrap(await call(...args));
      await refreshReads(cache, [queryKeys.recipes.list(companyId, kind)]);
      return result;
    };
  return {
    create: writing('company', ipc.recipes.createCompany),
    update: writing('company', ipc.recipes.updateCompany),
    publish: writing('company', ipc.recipes.publishCompany),
    delete: writing('company', ipc.recipes.deleteCompany),
    assign: writing('client', ipc.recipes.assign),
  };
}
