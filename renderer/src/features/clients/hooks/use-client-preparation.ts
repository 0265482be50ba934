/*
 * Prepares a client through one mutation, and follows it with a delayed second call if the result
 * says that the roster isn't synced yet. The result of the first starts the timer in the effect.
 * The outcome of both is merged into `isSynced` and `error`, so the caller sees one process.
 */
import type { ClientPreparationInput, ClientPreparationResult } from '@shared/clients/preparation';
import { useEffect } from 'react';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { useCompanyId } from '@/hooks/use-company-id';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useUsageFlow } from '@/hooks/use-usage-flow';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useMutation, useQueryClient } from '@/lib/query/view-query';
import { trackUsage, usageOutcomeOf } from '@/lib/usage/reporting';

/** The server holds new rows back from pulls for 15 seconds. */
export const PREPARATION_ROSTER_REFRESH_DELAY_MS = 17_000;

/**
 * The duplicates belong here because the next duplicate check must already find the client who was
 * just prepared.
 */
const CLIENT_LISTS = [
  queryKeys.clients.all(),
  queryKeys.profiles.all(),
  queryKeys.entity.all('profiles'),
  queryKeys.duplicates.profiles(),
];

export type PreparationFields = Omit<ClientPreparationInput, 'company_id'>;

/** Creates the account and contract on the server, then waits for them to reach the mirror. */
export function useClientPreparation() {
  const cache = useQueryClient();
  const companyId = useCompanyId() ?? '';
  const flow = useUsageFlow('client_prepare', true);

  const prepare = useMutation({
    meta: { silent: true },
    async mutationFn(fields: PreparationFields) {
      // Taken before the call, to be compared after it. If the scope changed meanwhile, no usage
      // is reported and no list refreshed on behalf of the new one, but the result or error still
      // reaches the caller.
      const scope = currentActorScope();
      try {
        const result = unwrap(await ipc.clients.prepare({ company_id: companyId, ...fields }));
        if (currentActorScope() === scope) {
          trackUsage('client_prepared', { outcome: 'ok' });
          flow().complete();
          // Not awaited: whatever the lists do, the client exists and must not be sent again.
          void refreshReads(cache, CLIENT_LISTS);
        }
        return result;
      } catch (error) {
        if (currentActorScope() === scope) {
          trackUsage('client_prepared', { outcome: usageOutcomeOf(error) });
          flow().fail(usageOutcomeOf(error));
        }
        // Thrown on so that the mutation ends as failed and `prepare.error` is set.
        throw error;
      }
    },
  });
  const refresh = useIpcMutation(
    ({ user_id, contract_id }: ClientPreparationResult) =>
      ipc.clients.refreshPrepared(companyId, user_id, contract_id),
    { invalidate: CLIENT_LISTS, meta: { silent: true } },
  );

  const result = prepare.data;
  const isSynced = Boolean(result?.roster_synced || refresh.data?.roster_synced);
  const { mutate: refreshRoster } = refresh;
  useEffect(() => {
    if (!result || result.roster_synced) return;
    const timer = setTimeout(() => refreshRoster(result), PREPARATION_ROSTER_REFRESH_DELAY_MS);
    // Drops a pending refresh on unmount, and also when `startAgain` clears the result.
    return () => clearTimeout(timer);
  }, [result, refreshRoster]);

  // Both must be reset: a `roster_synced` left over from the last refresh would make the next
  // client look synced at once.
  const startAgain = () => {
    prepare.reset();
    refresh.reset();
  };
  return { prepare, refresh, result, isSynced, error: prepare.error ?? refresh.error, startAgain };
}
