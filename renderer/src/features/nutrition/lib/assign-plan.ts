/*
 * Assigns a plan to a contract, either by copying an existing plan or by filling a form from a
 * template or from nothing. Both ways end in the creation function that is passed in, and differ
 * in their defaults for name, dates and active state.
 */
import { copiedColumns } from '@shared/training/copied-plan';
import type { PlanPeriod, PlanSource } from '@/features/plans/lib/plan-assignment';
import { i18n } from '@/i18n';
import { type createNutritionPlan, readSource } from './create-plan';

interface Assignment extends PlanPeriod {
  readonly contractId: string;
  readonly source: PlanSource;
  /** The client's. */
  readonly today: string;
}

/** Returns the new plan's id. */
export async function assignNutritionPlan(
  createPlan: typeof createNutritionPlan,
  { contractId, source, today, startDate, endDate }: Assignment,
): Promise<string> {
  // Only a template passes its id on; any other source that isn't a copy starts blank.
  if (source.mode !== 'copy') {
    const form = {
      name: source.name || i18n.t('nutrition.plan.planFallback'),
      description: source.description,
      startDate: startDate || today,
      endDate,
    };
    const templateId = source.mode === 'template' ? source.id : undefined;
    return (await createPlan(contractId, form, templateId)).id;
  }
  // Read again by id, so the copy has the stored columns and not just the summary in the source.
  const plan = await readSource('nutritionPlans', source.id);
  const name = plan.name
    ? i18n.t('nutrition.plan.copySuffix', { name: plan.name, lng: source.language })
    : i18n.t('nutrition.plan.planFallback', { lng: source.language });
  const copied = copiedColumns('nutrition_plans', plan);
  // The dates go on as entered, without today as the default, and the copy starts inactive.
  const copy = { name, startDate, endDate, isActive: false, copied };
  return (await createPlan(contractId, copy)).id;
}
