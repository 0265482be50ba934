/*
 * Creates a nutrition plan for a client from form values, a stored template or both; a value in
 * the form wins over the template's. The author is checked first, then the template is read with
 * its pending edits saved, and last the row is sent over IPC. `readSource` serves templates and
 * plans alike, and a missing source stops the creation before anything is written.
 */
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import type { MacroTargets } from '@shared/nutrition/macro-targets';
import { readTemplateMacros, readTemplateMeals } from '@shared/nutrition/template-data';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { ipc, unwrap } from '@/lib/ipc';
import { IpcError } from '@/lib/ipc/ipc-error';
import { readLatestRow } from '@/lib/query/latest-row';
import { useAuthStore } from '@/stores/auth-store';
import { type MealSlot, wireMealsToSlots } from './meal-slots';
import { buildSingleDayPlanData } from './plan-data';

export interface NutritionPlanFormData {
  readonly name: string;
  readonly description?: string | null | undefined;
  readonly startDate?: string | undefined;
  readonly endDate?: string | undefined;
  readonly isActive?: boolean;
  readonly macros?: MacroTargets | undefined;
  readonly meals?: readonly MealSlot[];
  /** What a copy takes over of its source. */
  readonly copied?: UnknownRecord;
}

export function currentAuthor() {
  // Reads the store once, outside React. A missing company throws; a missing user is passed on,
  // and the plan is then created without `created_by`.
  const { companyId, userId } = useAuthStore.getState();
  if (!companyId) throw new Error('No company selected');
  return { companyId, userId };
}

/** The row with its editor's last keystroke in it. Rejects when the row is gone. */
export async function readSource<E extends 'nutritionTemplates' | 'nutritionPlans'>(
  entity: E,
  id: string,
) {
  // Taken before the first await, so the read uses the scope in which the call began.
  const scope = currentActorScope();
  // Has to finish before the read, or the row could lack the edit still waiting to be saved.
  await flushPendingEditorWrite(id);
  const row = await readLatestRow(entity, id, scope);
  if (!row) throw new IpcError('The source of the plan no longer exists', { status: 404 });
  return row;
}

/** The repository deactivates the client's other plans in the same commit. */
export async function createNutritionPlan(
  clientContractId: string,
  form: NutritionPlanFormData,
  sourceTemplateId?: string,
) {
  const { companyId, userId } = currentAuthor();
  const { isActive = true } = form;
  const template = sourceTemplateId
    ? (await readSource('nutritionTemplates', sourceTemplateId)).data
    : null;
  // Only undefined macros or meals fall back to the template: an empty meal list in the form stays
  // empty. `form.copied` is spread last, so its keys replace the columns above it, even `data` and
  // `is_active`.
  const reply = await ipc.entity('nutritionPlans').create({
    name: form.name,
    description: form.description || null,
    client_contract_id: clientContractId,
    company_id: companyId,
    ...(userId && { created_by: userId }),
    ...(sourceTemplateId && { source_template_id: sourceTemplateId }),
    is_active: isActive,
    is_template: false,
    start_date: form.startDate || null,
    end_date: form.endDate || null,
    data: buildSingleDayPlanData({
      macros: form.macros ?? readTemplateMacros(template),
      meals: form.meals ?? wireMealsToSlots(readTemplateMeals(template)),
      notes: textOrNull(jsonRecord(template).notes) ?? undefined,
      previous: template,
    }),
    ...form.copied,
  });
  return unwrap(reply);
}
