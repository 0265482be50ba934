/*
 * Reads and writes supplement plans and their items. Lists come from all of a client's rows, while
 * the detail joins one plan with its own items. The writes are thin wrappers that stay silent, so
 * that the calling screen words the failure. Deletes and assignments bypass the entity mutations
 * and rely on the refreshing helper to bring the reads up to date.
 */
import { doubledSupplements } from '@shared/supplements/doubled-doses';
import { useMemo } from 'react';
import { childrenOf } from '@/features/plans/lib/children-of';
import { useClientDay } from '@/hooks/use-client-day';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { useEntityCreate, useEntityDetail, useEntityUpdate } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { deleteSupplementPlanWithItems } from '../lib/plan-writes';
import {
  type SupplementPlanDetail,
  toPlanItemView,
  toPlanListItem,
} from '../lib/supplement-records';
import { SILENT } from './use-supplement-templates';

/** By client, not by contract: plans from the phone or from a phase have no contract. */
const useRowsOfClient = <E extends 'supplementPlans' | 'supplementPlanItems'>(entity: E, id: Id) =>
  useCompletePlanRows(
    entity,
    { filters: [whereEquals('user_id', id)], orderBy: 'updated_at', orderDir: 'DESC' },
    Boolean(id),
  );

export function useClientSupplementPlans(clientUserId: Id) {
  const { data, isLoading, error, refetch } = useRowsOfClient('supplementPlans', clientUserId);
  // The plans stay undefined until they are read, so a caller can tell that from a client without
  // plans.
  return { plans: data?.items.map(toPlanListItem), isLoading, error, refetch };
}

/** What a plan asks for while another one runs that does so, too. */
export function useDoubledSupplements(clientId: string, ofPlan: string): readonly string[] {
  // What counts as running depends on the client's own day and time zone.
  const { today, timezone: timeZone } = useClientDay(clientId);
  // Missing data counts as no rows, so nothing is reported as doubled until both reads are in.
  const plans = useRowsOfClient('supplementPlans', clientId).data?.items ?? [];
  const items = useRowsOfClient('supplementPlanItems', clientId).data?.items ?? [];
  // The comparison needs all of the client's plans, and only then is the result narrowed to one.
  // flatMap drops the empty arrays and keeps each name whole.
  return doubledSupplements(plans, items, { today, timeZone }).flatMap(({ planId, name }) =>
    planId === ofPlan ? name : [],
  );
}

export function useSupplementPlanDetail(planId: string | undefined) {
  const row = useEntityDetail('supplementPlans', planId);
  const rows = useCompletePlanRows(
    'supplementPlanItems',
    childrenOf('plan_id', planId, 'name'),
    Boolean(planId),
  );
  const plan = useMemo((): SupplementPlanDetail | null => {
    // Both reads have to be in. A plan without its items would look like an empty one.
    if (!row.data || !rows.data) return null;
    const items = rows.data.items.map(toPlanItemView);
    // The count comes after the spread, so it replaces the list item's own and matches the items
    // that were read.
    return { ...toPlanListItem(row.data), items, itemCount: items.length };
  }, [row.data, rows.data]);
  // The time is that of the plan's row alone; a newer read of the items doesn't change it.
  return { ...combineReads(row, rows), plan, readAt: row.dataUpdatedAt };
}

export const useUpdateSupplementPlan = () => useEntityUpdate('supplementPlans', SILENT);
export const useCreateSupplementPlanItem = () => useEntityCreate('supplementPlanItems', SILENT);
export const useUpdateSupplementPlanItem = () => useEntityUpdate('supplementPlanItems', SILENT);

export function useDeleteSupplementPlan() {
  const refreshing = useRefreshingWrite('supplementPlanItems');
  // Removes the plan together with its items, which is why the reads of both tables are refreshed.
  return (planId: string) => refreshing(deleteSupplementPlanWithItems(planId));
}

/** Waits for a write and then for the screens that show its rows, however it ended. */
export function useRefreshingWrite(entity: 'supplementPlanItems' | 'supplementTemplateItems') {
  const cache = useQueryClient();
  // Only these are waited for: calendar and feed follow the mirror's own announcement.
  const parent = entity === 'supplementPlanItems' ? 'supplementPlans' : 'supplementTemplates';
  // The parent is included because lists and details of plans or templates show data about their
  // items.
  const keys = [queryKeys.entity.all(entity), queryKeys.entity.all(parent)];
  // A failed refresh is swallowed. Inside finally it would otherwise replace the result of a write
  // that had succeeded.
  const refresh = () => refreshReads(cache, keys).catch(() => {});
  // Takes a promise that is already running and passes its value or its error through unchanged,
  // only later.
  return <Result>(write: Promise<Result>): Promise<Result> => write.finally(refresh);
}
