import { todayInZone } from '@shared/days/client-day';
import { createNutritionPlan } from '@/features/nutrition/lib/create-plan';
import { createPlan as createSupplementPlan } from '@/features/supplements/lib/plan-writes';
import { assignPlan } from '@/features/workouts/lib/assign-plan';
import { WordedError } from '@/lib/friendly-error';
import type { QueryClient } from '@/lib/query/view-query';
import { useLookupStore } from '@/stores/lookup-store';
import { targetContractId } from './bulk-actions';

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

export type TemplateType = keyof typeof TEMPLATE_ENTITIES;

export interface ChosenTemplate {
  readonly kind: TemplateType;
  readonly id: string;
  readonly name: string;
  readonly description: string | null;
}

type Assign = (
  template: ChosenTemplate,
  target: { contractId: string; today: string; cache: QueryClient },
) => Promise<unknown>;

/** The same paths as in a client's plan panels, so that every plan gets its contents. */
const ASSIGN: Readonly<Record<TemplateType, Assign>> = {
  async workout(template, { contractId, cache }) {
    const result = await assignPlan(
      cache,
      contractId,
      { ...template, mode: 'template' },
      { startDate: '', endDate: '' },
    );
    if ('error' in result) throw new WordedError(result.error);
  },
  nutrition: ({ id, name }, { contractId, today }) =>
    createNutritionPlan(contractId, { name, startDate: today }, id),
  supplement: ({ id }, { contractId }) =>
    createSupplementPlan(contractId, { status: 'active', sourceTemplateId: id }),
};

const todayOf = (clientId: string): string =>
  todayInZone(useLookupStore.getState().profiles.get(clientId)?.timezone);

export async function assignTemplate(
  cache: QueryClient,
  template: ChosenTemplate,
  clientId: string,
): Promise<void> {
  const contractId = await targetContractId(clientId);
  await ASSIGN[template.kind](template, { contractId, today: todayOf(clientId), cache });
}
