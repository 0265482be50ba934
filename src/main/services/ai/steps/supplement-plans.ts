/*
 * Turns a proposed supplement plan, or a single item of one, into steps on the builder. Both
 * builders end in addItem, which lays the payload over the stored row and checks the result, so a
 * partial change is judged as the whole dose it leads to. A plan adds its own step first, because
 * the id that returns is what its items are attached to. refuseDoubledDoses reads the steps
 * already collected, so it has to run after them.
 */
import { type AiPayloads, DOSE_RULE } from '@shared/ai/action-payloads';
import { requireInput } from '@shared/ai/ai-error';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { parseRRuleString } from '@shared/rrule/rule-text';
import { doubledSupplements } from '@shared/supplements/doubled-doses';
import { doseTimes, parseSpecificDates } from '@shared/supplements/schedule';
import { isDosedTwice, parseUnitInput } from '@shared/supplements/units';
import { key } from '../digests';
import type { AiRecord } from '../reads/read-session';
import { childTarget, parentId } from './parent-rows';
import { moveAlong, phaseFields } from './plan-fields';
import { pick, type StepBuilder } from './step-builder';

const PLANS = 'supplement_plans';
const ITEMS = 'supplement_plan_items';

type SupplementItem = Omit<AiPayloads['supplement_item'], 'plan_ref'>;

export const newSupplementPlan = ({ ofContract, ctx }: StepBuilder) => ({
  ...ofContract,
  status: 'active',
  assigned_by: ctx.identity.actorId,
});

/**
 * Plans that overlap already may be brought apart. What is added counts as a plan of its own: 3 g beside the 5 g
 * of the same plan make 8 g.
 */
export async function refuseDoubledDoses(builder: StepBuilder): Promise<void> {
  if (!builder.steps.some(({ table }) => table === PLANS || table === ITEMS)) return;
  const [client, assigned_at] = [await builder.clientDay(), builder.createdAt];
  // A step that creates a row shares its id with that row, so this set tells new items from stored
  // ones.
  const added = new Set(builder.steps.map(({ id }) => id));
  const doubledIn = (rows: readonly UnknownRecord[], items: readonly UnknownRecord[]) => {
    // Lists each plan twice, as "7" and "+7". An item added to plan 7 is moved to "+7" below, so
    // it's compared with the plan's stored items as if it stood in another plan. A plan row's own
    // assigned_at wins over the default before it.
    const plans = rows.flatMap((plan) =>
      ['', '+'].map((mark) => ({ assigned_at, ...plan, id: mark + key(plan) })),
    );
    const doses = items.map((item) =>
      added.has(key(item)) ? { ...item, plan_id: `+${item.plan_id}` } : item,
    );
    return doubledSupplements(plans, doses, client);
  };
  // A clash passes if the same plan id and name clashed in the stored rows already, so an old
  // overlap doesn't block an unrelated change.
  const known = doubledIn(await builder.allRows(PLANS), await builder.allRows(ITEMS));
  const doubled = doubledIn(await builder.rowsAfter(PLANS), await builder.rowsAfter(ITEMS)).find(
    ({ planId, name }) => !known.some((each) => each.planId === planId && each.name === name),
  );
  // The message is built even when nothing is doubled, hence the optional access to the name.
  requireInput(
    !doubled,
    `${doubled?.name} steht schon in einem Plan, der dann läuft, und würde doppelt verlangt. Ändere es dort über item_ref, oder wähle andere Tage.`,
  );
}

const DOSE = ['amount', 'unit', 'dosage', 'brand', 'comment'];
const WHEN = 'rrule_string specific_dates scheduled_times';

/** What an amount is counted in: a capsule, each time, or each week. */
const countedBy = ({ unit, scheduled_times, rrule_string }: UnknownRecord): string =>
  JSON.stringify([
    unit && parseUnitInput(String(unit)),
    Math.max(1, doseTimes(scheduled_times).length),
    parseRRuleString(textOrNull(rrule_string) ?? 'FREQ=DAILY').freq,
  ]);

/** What would mean something else if it stayed: the weekly dose each day, or "1" of another unit. */
function outdatedBy(item: SupplementItem, row: UnknownRecord): readonly string[] {
  // The payload wins over the row. A changed name makes the whole stored dose stale; going from
  // FREQ=WEEKLY to FREQ=DAILY makes just amount and dosage stale.
  const now: UnknownRecord = { ...row, ...item };
  if (now.name !== row.name) return DOSE;
  if (countedBy(now) !== countedBy(row)) return ['amount', 'dosage'];
  return item.amount && !row.amount ? ['dosage'] : [];
}

async function addItem(
  builder: StepBuilder,
  item: SupplementItem,
  plan_id: unknown,
  target?: AiRecord,
) {
  const dose: UnknownRecord = { ...target?.row, ...item };
  // Names the stored fields that the checks and the label below draw on.
  if (target) builder.restOn(target, `name ${DOSE.join(' ')} ${WHEN}`);
  requireInput(target || item.name, 'Der Name des Supplements fehlt.');
  // Asks just for stored values that aren't empty and that the payload leaves out. An explicit
  // null counts as said, because the test is for the key.
  const unsaid = outdatedBy(item, { ...target?.row }).filter(
    (name) => target?.row[name] && !(name in item),
  );
  requireInput(
    unsaid.length === 0,
    `Nenne auch ${unsaid.join(', ')}: Sonst hieße es etwas anderes. ${DOSE_RULE}`,
  );
  // An amount needs a unit, but a unit may stand without an amount.
  requireInput((!dose.amount || dose.unit) && !isDosedTwice(dose), DOSE_RULE);
  // Each day what was meant for a week would be an overdose: the trainer must see both.
  const taken = Object.values(pick(dose, 'name amount unit dosage comment'));
  // With neither rule nor dates the label says FREQ=DAILY, the same default that countedBy uses.
  const days = [dose.rrule_string, ...parseSpecificDates(dose.specific_dates)].filter(Boolean);
  const when = [...(days[0] ? days : ['FREQ=DAILY']), ...doseTimes(dose.scheduled_times)];
  const label = [...taken, ...when].filter(Boolean).join(' ');
  builder.add(ITEMS, { ...(!target && { ...builder.ofClient, plan_id }), ...item }, target, label);
}

export async function buildSupplementPlan(
  payload: AiPayloads['supplement_plan'],
  builder: StepBuilder,
) {
  const { target } = builder;
  const { items = [], phase_ref: _, ...fields } = payload;
  requireInput(target || items.length > 0, 'Die Supplemente des Plans fehlen.');
  // Later spreads win: a status in the payload overrides the one set for an open end, and what
  // phaseFields returns overrides both.
  const values = {
    ...(!target && newSupplementPlan(builder)),
    // A closed one would keep its last day.
    ...(fields.end_date === null && { status: 'active' }),
    ...fields,
    ...(await phaseFields(payload, builder)),
  };
  const id = builder.add(PLANS, values, target, target && (await builder.nameOf(target)));
  for (const { item_ref, ...item } of items)
    await addItem(builder, item, id, await childTarget(builder, item_ref, ITEMS, id));
  await moveAlong(builder, ITEMS, values);
}

export async function buildSupplementItem(
  { plan_ref, ...item }: AiPayloads['supplement_item'],
  builder: StepBuilder,
) {
  const refusal = 'Wähle einen Supplementplan des Klienten über plan_ref.';
  const planId = await parentId(builder, ITEMS, plan_ref, refusal);
  await addItem(builder, item, planId, builder.target);
}
