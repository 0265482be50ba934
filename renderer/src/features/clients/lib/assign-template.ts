/*
 * Gives a client a plan made from a chosen template. `assignTemplate` finds the contract first,
 * then passes it to the writer that `ASSIGN` holds for the template's kind. Workout and supplement
 * plans take their start from the plans already there, while a nutrition plan starts today without
 * reading any.
 */
import { createNutritionPlan } from '@/features/nutrition/lib/create-plan';
import { toWorkoutPlanView } from '@/features/plans/hooks/use-client-workout-plans';
import { followingStart } from '@/features/plans/lib/plan-list';
import { createPlan as createSupplementPlan } from '@/features/supplements/lib/plan-writes';
import { toPlanListItem } from '@/features/supplements/lib/supplement-records';
import { assignPlan } from '@/features/workouts/lib/assign-plan';
import { clientDay } from '@/hooks/use-client-day';
import { readClientRows } from '@/lib/query/client-rows';
import type { QueryClient } from '@/lib/query/view-query';
import { targetContractIds } from './bulk-actions';

export const TEMPLATE_ENTITIES = {
  workout: 'workoutTemplates',
  nutrition: 'nutritionTemplates',
  supplement: 'supplementTemplates',
} as const;

export const PLAN_ENTITIES = {
  workout: 'workoutPlans',
  nutrition: 'nutritionPlans',
  supplement: 'supplementPlans',
} as const;

/**
 * Derived from the table's keys, so a further kind does not compile until `ASSIGN` has a writer
 * for it.
 */
export type TemplateType = keyof typeof TEMPLATE_ENTITIES;

export interface ChosenTemplate {
  readonly kind: TemplateType;
  readonly id: string;
  readonly name: string;
  readonly description: string | null;
}

type Assign = (
  template: ChosenTemplate,
  target: { clientId: string; contractId: string; cache: QueryClient },
) => Promise<unknown>;

/** The same paths as in a client's plan panels, so that every plan gets its contents. */
const ASSIGN: Readonly<Record<TemplateType, Assign>> = {
  async workout(template, { clientId, contractId, cache }) {
    // Asks by client and by contract, since a plan may name its author as the user and be tied to
    // the client by its contract alone. A plan missed here would not count for the start: after
    // one that ends today, the new one starts tomorrow.
    const plans = await readClientRows('workoutPlans', [clientId], [contractId]);
    await assignPlan(
      cache,
      contractId,
      { ...template, mode: 'template' },
      { startDate: followingStart(plans.map(toWorkoutPlanView), clientDay(clientId)), endDate: '' },
    );
  },
  nutrition: ({ id, name }, { clientId, contractId }) =>
    createNutritionPlan(contractId, { name, startDate: clientDay(clientId).today }, id),
  async supplement({ id }, { clientId, contractId }) {
    const plans = await readClientRows('supplementPlans', [clientId], [contractId]);
    const startDate = followingStart(plans.map(toPlanListItem), clientDay(clientId));
    await createSupplementPlan(contractId, { status: 'active', startDate, sourceTemplateId: id });
  },
};

export async function assignTemplate(
  cache: QueryClient,
  template: ChosenTemplate,
  clientId: string,
): Promise<void> {
  // Only the first contract gets the plan, even if others run beside it. With no open contract
  // this throws, before anything is written.
  const [contractId] = await targetContractIds(clientId);
  await ASSIGN[template.kind](template, { clientId, contractId, cache });
}
