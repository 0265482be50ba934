/*
 * Finds the templates that clients already follow or are about to. CURRENT_TEMPLATES has a reader
 * for each type of template, and all go through readCurrent: contracts first, then plans, then a
 * filter over the plans of all clients together, and last a choice per client by that client's own
 * day. A client without plans after the filter has no entry in the map.
 */
import { groupBy } from '@shared/core/group-by';
import { todayInZone, type Zone } from '@shared/days/client-day';
import { hasEnded } from '@shared/days/day-term';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import type { EntityRows } from '@shared/sdk/table-row';
import { isPlanRunning } from '@shared/supplements/schedule';
import { workoutPlanTerm } from '@shared/training/planned-days';
import { type GivenEntity, readClientRows } from '@/lib/query/client-rows';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereIn } from '@/lib/query/filters';
import { useLookupStore } from '@/stores/lookup-store';
import type { TemplateType } from './assign-template';

type TemplateId = string | null | undefined;

/**
 * By client, the templates of the plans that run or are to begin: the same once more would double the
 * doses. Only one nutrition plan is ever followed. A plan may have no template.
 */
type CurrentTemplates = ReadonlyMap<unknown, readonly TemplateId[]>;

async function readCurrent<E extends GivenEntity>(
  entity: E,
  clientIds: readonly string[],
  templatesOf: (plans: readonly EntityRows[E][], today: string, timeZone: Zone) => TemplateId[],
  countedOf = async (plans: readonly EntityRows[E][]) => plans,
): Promise<CurrentTemplates> {
  const contracts = await fetchAllEntityRows('clientContracts', {
    filters: [whereIn('client_id', clientIds)],
  });
  const clientOf = new Map(contracts.map(({ id, client_id }) => [id, client_id]));
  // The filter runs before the grouping, so a look at the contents of plans takes one read for all
  // clients and not one for each.
  const plans = await countedOf(await readClientRows(entity, clientIds, [...clientOf.keys()]));
  // The client of the contract comes first. The user of the plan counts only if there is no
  // contract or it wasn't among those read.
  const byClient = groupBy(
    plans,
    ({ user_id, client_contract_id }) => clientOf.get(client_contract_id ?? '') ?? user_id,
  );
  const { profiles } = useLookupStore.getState();
  return new Map(
    [...byClient].map(([clientId, own]) => {
      // Today differs between clients: at 23:30 UTC it is already tomorrow in Berlin.
      const timeZone = profiles.get(clientId ?? '')?.timezone;
      return [clientId, templatesOf(own, todayInZone(timeZone), timeZone)];
    }),
  );
}

/** Of an empty plan, which another program or a refusal has left, its client still needs the template. */
async function withParts<
  Plan extends { readonly id: string },
  E extends 'workouts' | 'supplementPlanItems',
>(plans: readonly Plan[], entity: E, column: string & keyof EntityRows[E]): Promise<Plan[]> {
  const ofPlans = whereIn(
    column,
    plans.map(({ id }) => id),
  );
  const parts = await fetchAllEntityRows(entity, { filters: [ofPlans] });
  // One part is enough to make a plan count.
  const filled = new Set<unknown>(parts.map((part) => part[column]));
  return plans.filter(({ id }) => filled.has(id));
}

export const CURRENT_TEMPLATES: Readonly<
  Record<TemplateType, (clientIds: readonly string[]) => Promise<CurrentTemplates>>
> = {
  // Drafts and archived plans go before their workouts are read. Plans that haven't ended stay,
  // including those yet to begin.
  workout: (clientIds) =>
    readCurrent(
      'workoutPlans',
      clientIds,
      (plans, today, timeZone) =>
        plans
          .filter((plan) => !hasEnded(workoutPlanTerm(plan, timeZone), today))
          .map(({ template_id }) => template_id),
      (plans) =>
        withParts(
          plans.filter((plan) => plan.published_at && !plan.archived_at),
          'workouts',
          'workout_plan_id',
        ),
    ),
  nutrition: (clientIds) =>
    readCurrent('nutritionPlans', clientIds, (plans, today) => {
      const plan = selectNutritionPlanForDay(plans, today);
      // No plan gives an empty list, whereas a plan without a template still gives one entry.
      return plan ? [plan.source_template_id] : [];
    }),
  supplement: (clientIds) =>
    readCurrent(
      'supplementPlans',
      clientIds,
      (plans, today) =>
        plans
          .filter((plan) => isPlanRunning(plan, today))
          .map(({ source_template_id }) => source_template_id),
      (plans) => withParts(plans, 'supplementPlanItems', 'plan_id'),
    ),
};
