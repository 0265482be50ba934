import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireAi } from '@shared/ai/ai-error';
import type { UnknownRecord } from '@shared/core/guards';
import { resolveClientZone } from '@shared/days/client-day';
import { storedPlanSpan } from '@shared/supplements/dose-slots';
import { isDosedTwice, parseUnitInput } from '@shared/supplements/units';
import { key } from '../digests';
import type { AiRecord } from '../reads/read-session';
import { childTarget, parentId } from './parent-rows';
import { moveAlong, phaseFields, withOneRhythm } from './plan-fields';
import { pick, type StepBuilder, withoutUndefined } from './step-builder';

const ITEMS = 'supplement_plan_items';

type SupplementItem = Omit<AiPayloads['supplement_item'], 'plan_ref'>;

export const newSupplementPlan = ({ ofContract, ctx }: StepBuilder) => ({
  ...ofContract,
  status: 'active',
  assigned_by: ctx.identity.actorId,
  assigned_at: new Date().toISOString(),
});

/** Whether the client is to take doses of a plan on a day, or on any up to another. */
export async function isTaken(plan: UnknownRecord, { reads }: StepBuilder, day: string, to = day) {
  const { timezone: timeZone } = resolveClientZone(await reads.timeZone());
  const span = storedPlanSpan({ ...plan, id: key(plan) }, { today: to, timeZone });
  return span !== null && span.from <= to && day <= span.to;
}

function addItem(builder: StepBuilder, given: SupplementItem, plan_id: unknown, target?: AiRecord) {
  requireAi(target || given.name, 'invalid_input', 'Der Name des Supplements fehlt.');
  const item = withoutUndefined({ ...given, unit: given.unit && parseUnitInput(given.unit) });
  const changesDose = ['amount', 'unit', 'dosage'].some((column) => column in item);
  requireAi(
    !changesDose || !isDosedTwice({ ...target?.row, ...item }),
    'invalid_input',
    'Neben dosage zählt amount die Stücke, etwa 2 capsules. Eine Menge in mg, g, ml oder IE steht allein: Setze dosage dann auf null.',
  );
  // Under another name or unit, the preview has to show what stays of the dose.
  const kept = item.name || changesDose ? pick({ ...target?.row }, 'brand dosage amount unit') : {};
  const values = withOneRhythm('rrule_string', { ...kept, ...item }, target?.row);
  builder.add(ITEMS, { ...(!target && { ...builder.ofClient, plan_id }), ...values }, target);
}

export async function buildSupplementPlan(
  payload: AiPayloads['supplement_plan'],
  builder: StepBuilder,
) {
  const { target } = builder;
  const { notes, status, items = [] } = payload;
  requireAi(target || items.length > 0, 'invalid_input', 'Die Supplemente des Plans fehlen.');
  const values = {
    ...(!target && newSupplementPlan(builder)),
    ...withoutUndefined({ notes, status }),
    ...(await phaseFields(payload, builder)),
  };
  const id = builder.add('supplement_plans', values, target);
  for (const { item_ref, ...item } of items)
    addItem(builder, item, id, await childTarget(builder, item_ref, ITEMS, ['plan_id', id]));
  await moveAlong(builder, ['supplements', ITEMS, 'plan_id'], values);
}

export async function buildSupplementItem(
  { plan_ref, ...item }: AiPayloads['supplement_item'],
  builder: StepBuilder,
) {
  const refusal = 'Wähle einen Supplementplan des Klienten über plan_ref.';
  const planId = await parentId(builder, ['plan_id', 'supplement_plans'], plan_ref, refusal);
  addItem(builder, item, planId, builder.target);
}
