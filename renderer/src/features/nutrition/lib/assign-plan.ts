import { resolveDailyTargets } from '@shared/nutrition/plan-data';
import type { TableRow } from '@shared/sdk/table-row';
import { withoutEmpty } from '@/features/habits/lib/habit-payloads';
import type { PlanPeriod, PlanSource } from '@/features/plans/lib/plan-assignment';
import { i18n } from '@/i18n';
import { type createNutritionPlan, readSource } from './create-plan';
import { resolveDayMeals } from './plan-data';

interface PlanWrites {
  readonly createPlan: typeof createNutritionPlan;
  updatePlan(id: string, updates: Partial<TableRow<'nutrition_plans'>>): Promise<unknown>;
}

interface Assignment extends PlanPeriod {
  readonly contractId: string;
  readonly source: PlanSource;
  /** The client's. */
  readonly today: string;
}

/** `isComplete` is false for a copy that holds only one day of its source. */
export async function assignNutritionPlan(
  { createPlan, updatePlan }: PlanWrites,
  { contractId, source, today, startDate, endDate }: Assignment,
): Promise<{ planId: string; isComplete: boolean }> {
  const firstDay = startDate || today;
  if (source.mode !== 'copy') {
    const form = {
      name: source.name || i18n.t('nutrition.plan.planFallback'),
      description: source.description,
      startDate: firstDay,
      endDate,
    };
    const plan = await createPlan(
      contractId,
      form,
      source.mode === 'template' ? source.id : undefined,
    );
    return { planId: plan.id, isComplete: true };
  }

  const plan = await readSource('nutritionPlans', source.id);
  const { name, description, data } = plan;
  const { activity_allowance_mode, activity_allowance_percent } = plan;
  const copy = await createPlan(contractId, {
    name: name
      ? i18n.t('nutrition.plan.copySuffix', { name })
      : i18n.t('nutrition.plan.planFallback'),
    description,
    startDate,
    endDate,
    isActive: false,
    macros: resolveDailyTargets(data, firstDay, startDate || null) ?? undefined,
    meals: resolveDayMeals(data, firstDay, startDate || null),
  });
  const rest = withoutEmpty({ data, activity_allowance_mode, activity_allowance_percent });
  const isComplete = await updatePlan(copy.id, rest).then(Boolean, () => false);
  return { planId: copy.id, isComplete };
}
