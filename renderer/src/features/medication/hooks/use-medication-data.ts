/*
 * Reads one client's plans, plan items, completions and day overrides and joins them into the data
 * from which doses are worked out. Plans and items are read without a day filter and with their
 * past forms, while completions are limited to the window and its lookback. The memo then works in
 * a fixed order: it keeps the client's own plans, keeps the items of those plans, and derives the
 * prescriptions and the items prescribed last from them.
 */
import { addDays } from '@shared/days/civil-day';
import { heldForms, lastKeptMoment } from '@shared/days/past-rows';
import { useMemo } from 'react';
import { useDayOverrides } from '@/features/day-overrides/hooks/use-day-overrides';
import { whereDays, whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { combineReads } from '@/lib/query/read-state';
import { useQuery } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { lastPrescribed, type MedicationData } from '../lib/dose-sources';
import { readMedicationRows } from '../lib/read-medication-rows';
import { LOOKBACK_DAYS } from '../lib/substance-curve';

/** `data` is there only when all queries are complete. */
export function useMedicationData(clientId: string, fromDay: string, toDay: string) {
  const { userId, companyId } = useAuthStore();
  const enabled = Boolean(clientId && userId && companyId && fromDay && toDay);
  const scope = [userId, companyId, clientId, fromDay, toDay] as const;
  const filters = [whereEquals('user_id', clientId)];
  // A dose taken before the window can still be in the body when it opens, so reading starts
  // LOOKBACK_DAYS earlier.
  const firstDay = addDays(fromDay, -LOOKBACK_DAYS);
  const days = whereDays('scheduled_date', firstDay, toDay);
  const plans = useQuery({
    queryKey: queryKeys.medication.plans(...scope),
    queryFn: ({ signal }) =>
      readMedicationRows('supplementPlans', { filters, withPast: true }, signal),
    enabled,
  });
  const items = useQuery({
    queryKey: queryKeys.medication.items(...scope),
    queryFn: ({ signal }) =>
      readMedicationRows('supplementPlanItems', { filters, withPast: true }, signal),
    enabled,
  });
  const completions = useQuery({
    queryKey: queryKeys.medication.completions(...scope),
    queryFn: ({ signal }) =>
      readMedicationRows('supplementCompletions', { filters: [...filters, ...days] }, signal),
    enabled,
  });
  const overrides = useDayOverrides({ userId: clientId });
  const { lookup } = overrides;
  const { isLoading, error } = combineReads(plans, items, completions, overrides);

  const data = useMemo((): MedicationData | undefined => {
    if (!enabled || isLoading || error || !plans.data || !items.data || !completions.data)
      return undefined;
    // A row without a company counts as one of the signed-in company, but a row without a user
    // never passes.
    const isOwn = (row: { user_id?: string | null; company_id?: string | null }) =>
      row.user_id === clientId && (row.company_id ?? companyId) === companyId;
    const kept = plans.data.filter(isOwn);
    // An item has to hang on a plan that was kept, so dropping a plan also drops its items.
    const own = items.data.filter(
      (item) => item.user_id === clientId && kept.some(({ id }) => id === item.plan_id),
    );
    // Both sides are compared as text. Forms that were last kept before the first day read are
    // left out.
    const prescriptions = heldForms(own).filter((item) => lastKeptMoment(item) >= firstDay);
    return {
      plans: heldForms(kept),
      prescriptions,
      items: lastPrescribed(prescriptions),
      completions: completions.data.filter(isOwn),
      exceptionOn: (day) => lookup('supplement', day),
    };
  }, [
    enabled,
    isLoading,
    error,
    plans.data,
    items.data,
    completions.data,
    lookup,
    firstDay,
    clientId,
    companyId,
  ]);

  // Reads all four sources again, so that none of them stays older than the others.
  const refetch = () =>
    Promise.all([plans, items, completions, overrides].map((read) => read.refetch()));
  return { data, isLoading, error, refetch };
}
