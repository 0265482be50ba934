/** The writes that span a plan and its items. */

import type { UnknownRecord } from '@shared/core/guards';
import { copiedColumns } from '@shared/training/copied-plan';
import { childrenOf } from '@/features/plans/lib/children-of';
import { copyPlanParts, planBeginning } from '@/features/plans/lib/copy-plan-parts';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { ipc, unwrap, WriteSet } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { refuseEnded } from '@/lib/rrule/ended-rule';
import { useAuthStore } from '@/stores/auth-store';
import type { SupplementPlanFormData } from './supplement-forms';

/** A row that is gone already counts as deleted. */
export async function deleteSupplementRow(
  entity: 'supplementPlans' | 'supplementPlanItems' | 'supplementTemplateItems',
  id: string,
): Promise<void> {
  const rows = ipc.entity(entity);
  // A delete that reports nothing deleted is ambiguous, so the row is read again: if it is gone
  // the goal is reached, if it is still there the call fails.
  if (unwrap(await rows.delete(id))) return;
  if (unwrap(await rows.get(id))) throw new Error(`${entity} ${id} was not deleted`);
}

/** The main process takes its items along, in one step. */
export const deleteSupplementPlanWithItems = (planId: string): Promise<void> =>
  deleteSupplementRow('supplementPlans', planId);

/**
 * Shared by createPlan and copyPlan. An empty date or note is left out of the row instead of being
 * sent as an empty text.
 */
function newPlan(
  clientContractId: string,
  { status, startDate, endDate, notes }: SupplementPlanFormData,
) {
  // The store is read at the moment of the call, so the plan belongs to the company that is
  // selected then.
  const { userId, companyId } = useAuthStore.getState();
  if (!companyId) throw new Error('No company selected');
  return {
    client_contract_id: clientContractId,
    company_id: companyId,
    status,
    ...(startDate && { start_date: startDate }),
    ...(endDate && { end_date: endDate }),
    ...(notes && { notes }),
    ...(userId && { assigned_by: userId }),
  };
}

/**
 * Reads everything a plan takes from a template. `start` is the plan's first day, against which
 * each item's rule is checked. One ended rule rejects the whole template.
 */
async function readTemplate(id: string, start: string) {
  const template = unwrap(await ipc.entity('supplementTemplates').get(id));
  if (!template) throw new Error('Supplement template not found');
  const rows = await fetchAllEntityRows('supplementTemplateItems', childrenOf('template_id', id));
  for (const { name, rrule_string: rule } of rows) refuseEnded({ name, rule }, start);
  // The plan keeps the template's name beside its id, and toPlanListItem shows that copy as the
  // plan's name.
  const origin = { source_template_id: id, source_template_name: template.name };
  return { origin, items: rows.map((row) => copiedColumns('supplement_plan_items', row)) };
}

/**
 * The plan must be the first row created in the set, because the first stored row is taken for it.
 */
async function storePlan(writes: WriteSet, id: string) {
  const [plan] = await writes.store();
  return { ...plan, id };
}

/**
 * `copiedItems` counts only without a template. If the form names one, its items are used instead.
 */
export async function createPlan(
  clientContractId: string,
  form: SupplementPlanFormData,
  copiedItems: readonly UnknownRecord[] = [],
) {
  const writes = new WriteSet();
  const plan = newPlan(clientContractId, form);
  const { sourceTemplateId, startDate } = form;
  // The form may come without a start date. The new row then has none either, but the check for
  // ended rules still needs a day.
  const { start_date } = await planBeginning(clientContractId, startDate);
  // The template is read and checked before the first create, so a refusal leaves nothing to
  // store.
  const template = sourceTemplateId && (await readTemplate(sourceTemplateId, start_date));
  const { origin = {}, items } = template || { items: copiedItems };
  // create hands out the id at once, and the items below need it as their plan_id before anything
  // is stored.
  const id = writes.create('supplementPlans', { ...plan, ...origin });
  for (const item of items) writes.create('supplementPlanItems', { ...item, plan_id: id });
  return storePlan(writes, id);
}

/** The copy is active, keeps the source's notes and names no template. */
export async function copyPlan(
  clientContractId: string,
  sourcePlanId: string,
  { startDate, endDate }: Pick<SupplementPlanFormData, 'startDate' | 'endDate'>,
) {
  const writes = new WriteSet();
  const plan = newPlan(clientContractId, { status: 'active', startDate, endDate });
  // Edits of the source that still wait to be saved are written first, or the copy would be made
  // from an older state.
  await flushPendingEditorWrite(sourcePlanId);
  const source = unwrap(await ipc.entity('supplementPlans').get(sourcePlanId));
  if (!source) throw new Error('Supplement plan not found');
  const copied = copiedColumns('supplement_plans', source);
  // The copied columns are laid over the new plan and win where both have a value. They must not
  // include the source's status or dates: a copy of a completed plan starts as active on its own
  // day.
  const id = writes.create('supplementPlans', { ...plan, ...copied });
  const beginning = await planBeginning(clientContractId, startDate);
  // Adds the parts to the same set, so it has to finish before storePlan. The source's start and
  // the new beginning give the distance by which dates move.
  await copyPlanParts(writes, 'supplement_plans', source, id, beginning);
  return storePlan(writes, id);
}
