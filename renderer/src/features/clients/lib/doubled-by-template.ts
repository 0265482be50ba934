/*
 * Tries a template out on each client before it is assigned. Plans and items are read once for
 * all, then the template joins the client's own plans as if it were one of them, and the client is
 * reported if doubledSupplements names that plan.
 */
import { doubledSupplements } from '@shared/supplements/doubled-doses';
import { followingStart } from '@/features/plans/lib/plan-list';
import { toPlanListItem } from '@/features/supplements/lib/supplement-records';
import { clientDay } from '@/hooks/use-client-day';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals, whereIn } from '@/lib/query/filters';

/** Of these clients, those who would take something of the template twice, since another plan has it. */
export async function doubledByTemplate(
  templateId: string,
  clientIds: readonly string[],
): Promise<ReadonlySet<string>> {
  const ofClients = { filters: [whereIn('user_id', clientIds)] };
  const [plans, items, added] = await Promise.all([
    fetchAllEntityRows('supplementPlans', ofClients),
    fetchAllEntityRows('supplementPlanItems', ofClients),
    fetchAllEntityRows('supplementTemplateItems', {
      filters: [whereEquals('template_id', templateId)],
    }),
  ]);
  // The id of the template serves as plan id, which ties these items to the trial plan below.
  const proposed = added.map((item) => ({ ...item, plan_id: templateId }));
  const isDoubled = (clientId: string): boolean => {
    const own = plans.filter(({ user_id }) => user_id === clientId);
    const day = clientDay(clientId);
    // Depends on the client's own plans and day, so it can't be worked out once for all.
    const start_date = followingStart(own.map(toPlanListItem), day);
    return doubledSupplements(
      [...own, { id: templateId, status: 'active', start_date }],
      [...items, ...proposed],
      { today: day.today, timeZone: day.timezone },
    ).some(({ planId }) => planId === templateId);
  };
  return new Set(clientIds.filter(isDoubled));
}
