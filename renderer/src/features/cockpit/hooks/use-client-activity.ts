/** The activity read models, passed on as the main process computed them. */
import type { ActivityDetailArgs } from '@shared/activity/activity-detail';
import type { IpcResponse } from '@shared/core/ipc-response';
import { periodForSelection, type TimeframeSelection } from '@shared/days/timeframe';
import { useClientDay } from '@/hooks/use-client-day';
import { useCompanyId } from '@/hooks/use-company-id';
import { type IpcQueryOptions, ipcQueryFn, useIpcQuery } from '@/hooks/use-ipc-query';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { useQuery } from '@/lib/query/view-query';

const keys = queryKeys.clientActivity;

/**
 * Fills in missing ids to satisfy the request's type. The hooks below keep their queries disabled
 * by default until both ids are set.
 */
const contractArgs = (clientId: Id, contractId: Id) => ({
  clientUserId: clientId ?? '',
  clientContractId: contractId ?? '',
});

/** Query options, so that feed and calendar share one entry. Narrow it with `select`. */
export const activityDetailQuery = (args: ActivityDetailArgs, language = i18n.language) => ({
  queryKey: keys.detail(args.clientUserId, args.type, args.key, args.slot, language),
  queryFn: ipcQueryFn(() => ipc.clientActivity.detail({ ...args, language })),
});

// The client's day is part of these keys: what was true before their midnight no longer is.

export const statusRailQuery = (clientId: Id, contractId: Id, today: string) => ({
  queryKey: keys.statusRail(clientId, contractId, today),
  queryFn: ipcQueryFn(() => ipc.clientActivity.statusRail(contractArgs(clientId, contractId))),
});

/**
 * Builds the options for a read model that depends on a period, so that the comparison and the
 * groups derive key and request in the same way. The selection is resolved to a period first, and
 * the key holds that period together with `today`. A new client day therefore gets its own cache
 * entry even if the period stays the same. The request carries the period but not `today`.
 */
const periodQuery =
  <Result>(
    keyOf: typeof keys.periodGroups,
    read: (
      request: Parameters<typeof ipc.clientActivity.comparisonRail>[0],
    ) => Promise<IpcResponse<Result>>,
  ) =>
  (clientId: Id, contractId: Id, selection: TimeframeSelection, today: string) => {
    const period = periodForSelection(selection, today);
    return {
      queryKey: keyOf(clientId, contractId, { period, today }),
      queryFn: ipcQueryFn(() => read({ ...contractArgs(clientId, contractId), period })),
    };
  };

/**
 * Taken off their object once, when the module loads, and later called without it, so they must
 * not depend on `this`.
 */
const { comparisonRail, periodGroups } = ipc.clientActivity;
export const comparisonRailQuery = periodQuery(keys.comparisonRail, comparisonRail);
export const periodGroupsQuery = periodQuery(keys.periodGroups, periodGroups);

/**
 * Takes no timeframe: its key changes only with the two ids and the client's day.
 */
export const useClientStatusRail = (clientId: Id, contractId: Id) =>
  useQuery({
    ...statusRailQuery(clientId, contractId, useClientDay(clientId).today),
    enabled: Boolean(clientId && contractId),
  });

/**
 * Turns such a query into a hook. The order of the spreads matters: `options` may replace
 * `enabled`, but key and function come last and cannot be overridden by a caller. An `enabled`
 * among the options replaces the check of the ids and is not combined with it, so a caller who
 * passes one has to include that check.
 */
const periodHook =
  <Result>(queryOf: ReturnType<typeof periodQuery<Result>>) =>
  (
    clientId: Id,
    contractId: Id,
    selection: TimeframeSelection,
    options?: IpcQueryOptions<Result>,
  ) => {
    const { today } = useClientDay(clientId);
    return useQuery({
      enabled: Boolean(clientId && contractId),
      ...options,
      ...queryOf(clientId, contractId, selection, today),
    });
  };

export const useClientComparisonRail = periodHook(comparisonRailQuery);
export const useClientPeriodGroups = periodHook(periodGroupsQuery);

/**
 * The company id is part of both the key and the request, so each company has its own cache entry.
 * Only the client and contract ids hold the query back; it does not wait for the company id.
 */
export function usePlannedActivities(clientId: Id, contractId: Id) {
  const companyId = useCompanyId();
  return useIpcQuery(
    keys.planned(clientId, contractId, companyId),
    () =>
      ipc.clientActivity.plannedActivities({ ...contractArgs(clientId, contractId), companyId }),
    { enabled: Boolean(clientId && contractId) },
  );
}
