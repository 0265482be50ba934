/*
 * Joins a client's dose confirmations within a range of days with the plan items they belong to.
 * Three reads feed it: the confirmations, the items with their past versions, and the deleted
 * items. The confirmations are reduced to the latest ones, each is matched with the item as
 * prescribed, and the result is sorted for display.
 */
import { dateOnly } from '@shared/days/civil-day';
import { doseOutcome, latestConfirmations, prescribedAs } from '@shared/supplements/dose-slots';
import { normalizeSupplementSlotTime } from '@shared/supplements/schedule';
import { useMemo } from 'react';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { whereDays, whereDeleted, whereEquals } from '@/lib/query/filters';
import { combineReads } from '@/lib/query/read-state';
import { toPlanItemView } from '../lib/supplement-records';

export type DoseHistoryRow = ReturnType<typeof useDoseHistory>['doses'][number];

/** The client's confirmed doses, the newest day first. A corrected dose shows as corrected. */
export function useDoseHistory(clientId: string, from: string, to: string) {
  const own = whereEquals('user_id', clientId);
  const confirmations = useCompletePlanRows('supplementCompletions', {
    filters: [own, ...whereDays('scheduled_date', from, to)],
    orderBy: 'scheduled_date',
    orderDir: 'DESC',
  });
  // The items are read without the range of days, and the deleted ones separately, so that an old
  // dose can still find an item that has since been changed or removed.
  const live = useCompletePlanRows('supplementPlanItems', { filters: [own], withPast: true });
  const deleted = useCompletePlanRows('supplementPlanItems', { filters: [own, whereDeleted] });

  const doses = useMemo(() => {
    // A read that has not arrived counts as empty, so a row may for a time lack its item. Callers
    // can tell this state by isRead.
    const items = [...(live.data?.items ?? []), ...(deleted.data?.items ?? [])];
    // Days sort descending, but times within a day ascending: '08:00 Iron' comes before '08:00
    // Zinc', and both before '20:00 Creatine'.
    return latestConfirmations(confirmations.data?.items ?? [])
      .map((row) => {
        const item = prescribedAs(items, row);
        return {
          id: row.id,
          day: dateOnly(row.scheduled_date) ?? '',
          time: normalizeSupplementSlotTime(row.scheduled_time),
          outcome: doseOutcome(row.status) ?? ('open' as const),
          notes: row.notes,
          item: item && toPlanItemView(item),
        };
      })
      .sort(
        (a, b) =>
          b.day.localeCompare(a.day) ||
          // By name at last: the mirror's order is another on each computer.
          `${a.time} ${a.item?.name}`.localeCompare(`${b.time} ${b.item?.name}`),
      );
  }, [confirmations.data, live.data, deleted.data]);
  // One list serves both the combined state and isRead, so a further read added here counts in
  // both. isRead asks only for data, not whether a read has failed.
  const reads = [confirmations, live, deleted];
  return {
    ...combineReads(...reads),
    doses,
    isRead: reads.every(({ data }) => data !== undefined),
  };
}
