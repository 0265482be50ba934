import { sum } from '@shared/core/numbers';
import type { EntityName } from '@shared/sdk/entity-channels';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { showSuccessToast } from '@/lib/feedback';
import { friendlyError } from '@/lib/friendly-error';
import { refreshReads } from '@/lib/query/refresh-reads';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { useMutation, useQueryClient } from '@/lib/query/view-query';
import { type ClientAction, NO_CONTRACT, runForClients } from '../lib/bulk-actions';

export interface BulkAction {
  readonly action: ClientAction;
  readonly writes: EntityName;
  readonly toastKey: 'templateAssigned' | 'trainerChanged' | 'trainerAdded' | 'contractsArchived';
}

/** Runs an action for the clients, reports it, and hands back those for whom it succeeded. */
export function useBulkAction(
  clientIds: readonly string[],
  onDone: (succeededIds: string[]) => void,
) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  return useMutation({
    mutationFn: ({ action }: BulkAction) => runForClients(clientIds, action),
    async onSuccess(results, { writes, toastKey }) {
      await refreshReads(cache, entityInvalidationKeys(writes));
      const count = sum(results.map((result) => result.count));
      const succeeded = results.filter(({ success }) => success);
      const failed = results.length - succeeded.length;
      const reasons = results.flatMap(({ error }) => {
        if (!error) return [];
        return error === NO_CONTRACT ? t('clients.bulk.noContract') : friendlyError(error);
      });
      if (count > 0) showSuccessToast(t(`clients.bulk.${toastKey}`, { count }));
      if (failed > 0)
        toast.error(t('clients.bulk.failedForClients', { count: failed }), {
          description: [...new Set(reasons)].join(' '),
        });
      onDone(succeeded.map(({ clientId }) => clientId));
    },
  });
}
