import { sum } from '@shared/core/numbers';
import type { EntityName } from '@shared/sdk/entity-channels';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { showSuccessToast } from '@/lib/feedback';
import { friendlyError } from '@/lib/friendly-error';
import { refreshReads } from '@/lib/query/refresh-reads';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { useMutation, useQueryClient } from '@/lib/query/view-query';
import {
  type BulkResult,
  type ClientAction,
  NO_CONTRACT,
  runForClients,
} from '../lib/bulk-actions';

export interface BulkAction {
  readonly action: ClientAction;
  readonly writes: EntityName;
  readonly toastKey: 'templateAssigned' | 'trainerChanged' | 'trainerAdded' | 'contractsArchived';
}

/** Of a dialog that chooses what such an action assigns. */
export interface BulkPickerProps {
  readonly count: number;
  readonly isBusy: boolean;
  /** Why the last try failed for everybody; empty without one. */
  readonly failure: string;
  readonly onRun: (action: BulkAction) => void;
  readonly onCancel: () => void;
}

/**
 * Runs an action for the clients, reports it, and hands back those for whom it succeeded. When it
 * failed for everybody, `failure` says why until `reset` is called.
 */
export function useBulkAction(
  clientIds: readonly string[],
  onDone: (succeededIds: readonly string[]) => void,
) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const reasonsOf = (results: readonly BulkResult[]) => {
    const reasons = results.flatMap(({ error }) => {
      if (!error) return [];
      return error === NO_CONTRACT ? t('clients.bulk.noContract') : friendlyError(error);
    });
    return [...new Set(reasons)].join(' ');
  };
  const { mutate, isPending, data, reset } = useMutation({
    mutationFn: ({ action }: BulkAction) => runForClients(clientIds, action),
    async onSuccess(results, { writes, toastKey }) {
      await refreshReads(cache, entityInvalidationKeys(writes));
      const count = sum(results.map((result) => result.count));
      const succeeded = results.flatMap(({ success, clientId }) => (success ? clientId : []));
      const failed = results.length - succeeded.length;
      // That there was nothing to do is worth a word too.
      if (count > 0 || failed === 0) showSuccessToast(t(`clients.bulk.${toastKey}`, { count }));
      if (failed > 0)
        toast.error(t('clients.bulk.failedForClients', { count: failed }), {
          description: reasonsOf(results),
        });
      if (succeeded.length > 0) onDone(succeeded);
    },
  });
  const failure = data?.some(({ success }) => success) ? '' : reasonsOf(data ?? []);
  return { run: mutate, isPending, failure, reset };
}
