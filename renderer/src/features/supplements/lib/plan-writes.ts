/** The writes that span a plan and its items. */

import type { IpcResponse } from '@shared/core/ipc-response';
import type { TableRow } from '@shared/sdk/table-row';
import { todayLocalKey } from '@shared/text/format-date';
import { scheduleInCopy } from '@shared/training/moved-schedule';
import { childrenOf } from '@/features/plans/lib/children-of';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { clientDay } from '@/hooks/use-client-day';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { ipc, unwrap } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { refuseEnded } from '@/lib/rrule/ended-rule';
import { useAuthStore } from '@/stores/auth-store';
import type { SupplementPlanFormData } from './supplement-forms';

type ItemPayload = Partial<TableRow<'supplement_plan_items'>>;

const copyOfItem = (row: ItemPayload): ItemPayload => ({
  ...{ name: row.name, brand: row.brand, comment: row.comment, category: row.category },
  ...{ dosage: row.dosage, amount: row.amount, unit: row.unit, rrule_string: row.rrule_string },
  ...{ scheduled_times: row.scheduled_times, specific_dates: row.specific_dates },
});

export class SupplementPlanCleanupError extends Error {
  constructor(
    /** The plan that is left behind. */
    readonly planId: string,
    cause: unknown,
  ) {
    super(`Supplement plan ${planId} could not be removed`, { cause });
  }
}

/** Returns `send`, which refuses every further request once another account is signed in. */
function senderForThisAccount() {
  const scope = currentActorScope();
  return async <Result>(request: () => Promise<IpcResponse<Result>>): Promise<Result> => {
    if (currentActorScope() !== scope) throw new Error('ACTOR_SCOPE_CHANGED');
    return unwrap(await request());
  };
}

type Send = ReturnType<typeof senderForThisAccount>;

/** A row that is gone already counts as deleted. */
export async function deleteSupplementRow(
  entity: 'supplementPlans' | 'supplementPlanItems' | 'supplementTemplateItems',
  id: string,
  send = senderForThisAccount(),
): Promise<void> {
  const rows = ipc.entity(entity);
  if (await send(() => rows.delete(id))) return;
  if (await send(() => rows.get(id))) throw new Error(`${entity} ${id} was not deleted`);
}

/** The main process takes its items along, in one step. */
export const deleteSupplementPlanWithItems = (planId: string): Promise<void> =>
  deleteSupplementRow('supplementPlans', planId);

async function readTemplate(send: Send, templateId: string, startDate: string) {
  const template = await send(() => ipc.entity('supplementTemplates').get(templateId));
  if (!template) throw new Error('Supplement template not found');
  const rows = await fetchAllEntityRows(
    'supplementTemplateItems',
    childrenOf('template_id', templateId),
  );
  for (const { name, rrule_string: rule } of rows) refuseEnded({ name, rule }, startDate);
  const origin = { source_template_id: templateId, source_template_name: template.name };
  return { origin, items: rows.map(copyOfItem) };
}

export const createPlan = (...args: Parameters<typeof createWithItems>) =>
  finishBeforeClosing(createWithItems(...args));

/** Reads the whole source first: a failure must not leave a plan that only looks assigned. */
async function createWithItems(
  clientContractId: string,
  { sourceTemplateId, status, startDate, endDate, notes }: SupplementPlanFormData,
  itemsOf: (plan: TableRow<'supplement_plans'>) => readonly ItemPayload[] = () => [],
  send = senderForThisAccount(),
) {
  const { userId, companyId } = useAuthStore.getState();
  if (!companyId) throw new Error('No company selected');
  const template = sourceTemplateId
    ? await readTemplate(send, sourceTemplateId, startDate || todayLocalKey())
    : undefined;
  const plan = await send(() =>
    ipc.entity('supplementPlans').create({
      client_contract_id: clientContractId,
      company_id: companyId,
      ...template?.origin,
      status,
      ...(startDate && { start_date: startDate }),
      ...(endDate && { end_date: endDate }),
      ...(notes && { notes }),
      ...(userId && { assigned_by: userId }),
    }),
  );
  try {
    for (const item of template?.items ?? itemsOf(plan)) {
      await send(() => ipc.entity('supplementPlanItems').create({ ...item, plan_id: plan.id }));
    }
  } catch (failure) {
    await deleteSupplementRow('supplementPlans', plan.id, send).catch(() => {
      throw new SupplementPlanCleanupError(plan.id, failure);
    });
    throw failure;
  }
  return plan;
}

/** The copy is active, keeps the source's notes and names no template. */
export async function copyPlan(
  clientContractId: string,
  sourcePlanId: string,
  { startDate, endDate }: Pick<SupplementPlanFormData, 'startDate' | 'endDate'>,
) {
  const send = senderForThisAccount();
  await flushPendingEditorWrite(sourcePlanId);
  const source = await send(() => ipc.entity('supplementPlans').get(sourcePlanId));
  if (!source) throw new Error('Supplement plan not found');
  const form = { status: 'active', startDate, endDate, notes: source.notes ?? undefined } as const;
  const rows = await fetchAllEntityRows('supplementPlanItems', childrenOf('plan_id', sourcePlanId));
  const itemsOf = (copy: TableRow<'supplement_plans'>) => {
    const schedule = scheduleInCopy(source, copy, clientDay);
    return rows.map((row) => copyOfItem({ ...row, ...schedule(row) }));
  };
  return createPlan(clientContractId, form, itemsOf, send);
}
