import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { useIpcQuery } from './use-ipc-query';

const FRESH_MS = 5 * 60_000;

/** The company's contract templates, which only the server holds. */
export function useContractTemplates() {
  const { userId, companyId } = useAuthStore();
  return useIpcQuery(
    queryKeys.contractTemplates.list(userId, companyId),
    () => ipc.contracts.listTemplates(),
    {
      enabled: Boolean(userId && companyId),
      staleTime: FRESH_MS,
      // Nothing tells of a colleague's change.
      refetchOnWindowFocus: 'always',
      meta: { background: true },
      select: ({ templates }) => templates,
    },
  );
}
