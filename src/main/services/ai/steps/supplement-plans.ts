import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireAi } from '@shared/ai/ai-error';
import type { UnknownRecord } from '@shared/core/guards';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { coversDay } from '@shared/days/day-term';
import { type SupplementPlanFields, storedPlanSpan } from '@shared/supplements/dose-slots';
import { doubledSupplements } from '@shared/supplements/doubled-doses';
import { isPlanOpen } from '@shared/supplements/schedule';
import { isDosedTwice, parseUnitInput } from '@shared/supplements/units';
import { key } from '../digests';
import type { AiRecord } from '../reads/read-session';
import { childTarget, parentId } from './parent-rows';
import { moveAlong, phaseFields, rhythmOf } from './plan-fields';
import { pick, type StepBuilder, withoutUndefined } from './step-builder';

const PLANS = 'supplement_plans';
const ITEMS = 'supplement_plan_items';

type SupplementItem = Omit<AiPayloads['supplement_item'], 'plan_ref'>;

export const newSupplementPlan = ({ ofContract, ctx }: StepBuilder) => ({
  ...ofContract,
  status: 'active',
  assigned_by: ctx.identity.actorId,
});

/** Whether the client is to take doses of a plan on a day. */
export async function isTaken(plan: UnknownRecord, { reads }: StepBuilder, day: string) {
  const { timezone: timeZone } = resolveClientZone(await reads.timeZone());
  return coversDay(storedPlanSpan({ ...plan, id: key(plan) }, { today: day, timeZone }), day);
}

/** A plan may not be copied, moved or opened again beside one that asks for the same doses. */
export async function refuseDoubledDoses(builder: StepBuilder): Promise<void> {
  const step = builder.steps.find(
    ({ table, values }) =>
      table === PLANS && ['status', 'start_date', 'end_date'].some((column) => column in values),
  );
  if (!step || !isPlanOpen(step.values)) return;
  const { id, targetId = id, values } = step;
  const rows = await builder.allRows('supplements', PLANS);
  const plans = rows.map((row): SupplementPlanFields => ({ ...row, id: key(row) }));
  const stored = plans.find((row) => row.id === targetId);
  // What runs again has no end in the past.
  const isOpened = 'status' in values && stored && !isPlanOpen(stored);
  const opened = isOpened && { end_date: null, archived_at: null };
  const now = new Date().toISOString();
  const plan = { assigned_at: now, ...stored, ...opened, ...values, id: targetId };
  const written = builder.steps.filter(({ table }) => table === ITEMS).map((each) => each.values);
  const items = [...(await builder.allRows('supplements', ITEMS)), ...written];
  const { timezone: timeZone } = resolveClientZone(await builder.reads.timeZone());
  const client = { today: todayInZone(timeZone, now), timeZone };
  // Plans that overlap already may be brought apart.
  const known = stored ? doubledSupplements(stored, plans, items, client) : [];
  const doubled = doubledSupplements(plan, plans, items, client).find(
    (name) => !known.includes(name),
  );
  requireAi(
    doubled === undefined,
    'invalid_input',
    `${doubled} stünde in zwei Plänen, die zugleich laufen, und würde doppelt eingenommen. Wähle Tage, an denen der andere nicht läuft.`,
  );
}

async function addItem(
  builder: StepBuilder,
  given: SupplementItem,
  plan_id: unknown,
  target?: AiRecord,
) {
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
  const plan = ['supplements', PLANS, plan_id] as const;
  const values = await rhythmOf(builder, plan, { ...kept, ...item }, target?.row);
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
    await addItem(builder, item, id, await childTarget(builder, item_ref, ITEMS, ['plan_id', id]));
  await moveAlong(builder, ['supplements', ITEMS, 'plan_id'], values);
}

export async function buildSupplementItem(
  { plan_ref, ...item }: AiPayloads['supplement_item'],
  builder: StepBuilder,
) {
  const refusal = 'Wähle einen Supplementplan des Klienten über plan_ref.';
  const planId = await parentId(builder, ['plan_id', 'supplement_plans'], plan_ref, refusal);
  await addItem(builder, item, planId, builder.target);
}
