/*
 * Maps stored nutrition templates and plans to the objects the screens use, and a template form to
 * a new row. Each kind has a list item and a detail, and the detail is the list item plus the raw
 * `data` and its creator. Calories and macros are not columns of their own: they are read out of
 * `data` by shared helpers. Missing columns become null, except that a name becomes empty text and
 * a missing active flag false.
 */
import { resolveDailyTargets } from '@shared/nutrition/plan-data';
import { readTemplateMacros } from '@shared/nutrition/template-data';
import type { TableRow } from '@shared/sdk/table-row';
import { z } from 'zod';

export const NUTRITION_CATEGORIES = [
  'General',
  'Weight Loss',
  'Muscle Gain',
  'Maintenance',
  'Performance',
  'High Protein',
  'Low Carb',
  'Keto',
  'Vegetarian',
  'Vegan',
] as const;

export const MAX_TEMPLATE_NAME_LENGTH = 100;

/**
 * Trimming comes before the length checks, so a name of spaces fails and outer spaces don't count
 * towards the 100 characters.
 */
export const nutritionTemplateFormSchema = z.object({
  name: z.string().trim().min(1).max(MAX_TEMPLATE_NAME_LENGTH),
  description: z.string().trim().optional(),
  category: z.string().optional(),
});

export type NutritionTemplateFormData = z.output<typeof nutritionTemplateFormSchema>;

/**
 * An empty description is stored as null, while an empty category is kept as it is. Without a user
 * id, `created_by` is left out altogether. The template starts with an empty `daily` record and no
 * targets.
 */
export const nutritionTemplateFormToPayload = (
  { name, description, category }: NutritionTemplateFormData,
  companyId: string,
  userId?: string,
) => ({
  name,
  description: description || null,
  category: category ?? null,
  company_id: companyId,
  ...(userId && { created_by: userId }),
  data: { daily: {} },
});

/**
 * `??` keeps a stored target of 0 and turns only an absent one into null.
 */
export function toTemplateListItem(row: TableRow<'nutrition_templates'>) {
  const macros = readTemplateMacros(row.data);
  return {
    id: row.id,
    name: row.name ?? '',
    description: row.description ?? null,
    category: row.category ?? null,
    calories: macros.calories ?? null,
    protein_g: macros.protein_g ?? null,
    carbs_g: macros.carbs_g ?? null,
    fat_g: macros.fat_g ?? null,
    createdAt: row.created_at ?? null,
    updatedAt: row.updated_at ?? null,
  };
}

export type NutritionTemplateListItem = ReturnType<typeof toTemplateListItem>;

export const toTemplateDetail = (row: TableRow<'nutrition_templates'>) => ({
  ...toTemplateListItem(row),
  data: row.data ?? null,
  createdBy: row.created_by ?? null,
});

export type NutritionTemplateDetail = ReturnType<typeof toTemplateDetail>;

/**
 * Start and end are cut to their day, so `2026-03-01T00:00:00Z` becomes `2026-03-01`. The daily
 * calories are null where the data yields no targets.
 */
export const toPlanListItem = (row: TableRow<'nutrition_plans'>) => ({
  id: row.id,
  name: row.name ?? '',
  description: row.description ?? null,
  clientContractId: row.client_contract_id ?? null,
  userId: row.user_id ?? null,
  sourceTemplateId: row.source_template_id ?? null,
  isActive: row.is_active ?? false,
  startDate: row.start_date?.slice(0, 10) ?? null,
  endDate: row.end_date?.slice(0, 10) ?? null,
  phaseId: row.phase_id ?? null,
  activityAllowanceMode: row.activity_allowance_mode ?? null,
  activityAllowancePercent: row.activity_allowance_percent ?? null,
  dailyCalories: resolveDailyTargets(row.data)?.calories ?? null,
  createdAt: row.created_at ?? null,
});

export type NutritionPlanListItem = ReturnType<typeof toPlanListItem>;

export const toPlanDetail = (row: TableRow<'nutrition_plans'>) => ({
  ...toPlanListItem(row),
  data: row.data ?? null,
  createdBy: row.created_by ?? null,
});

export type NutritionPlanDetail = ReturnType<typeof toPlanDetail>;
