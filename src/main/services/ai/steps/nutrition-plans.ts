/*
 * Turns a proposed nutrition plan into steps for the builder: any needed deactivations of other
 * plans first, then the new or changed plan. What is written and what decides about the other
 * plans are kept apart, because a plan may wait for its first day. Afterwards the builder is told
 * which adjusted days come out differently. A separate guard goes over the collected steps and
 * checks every food, so it has to run after they are built.
 */
import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireInput } from '@shared/ai/ai-error';
import type { AiClientContext } from '@shared/ai/records';
import { exceptionsByDay } from '@shared/contracts/day-overrides';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { resolveNutritionDay } from '@shared/nutrition/nutrition-day';
import { isWaiting, withWaiting } from '@shared/nutrition/waiting-plan';
import { editRulesOf } from '../../sdk/offline/edits/rules-by-table';
import { key, keyed } from '../digests';
import { foodsByIds, isAccessible } from '../reads/catalog';
import {
  canonicalNutritionFoods,
  emptyPlan,
  mergePlanData,
  nutritionFoodIds,
} from './nutrition-data';
import { momentOf, phaseFields, refuseOver, storedChange } from './plan-fields';
import type { StepBuilder } from './step-builder';

const TABLE = 'nutrition_plans';

/** A client follows one plan. These steps come before the one that activates. */
export async function deactivateNutritionSiblings(builder: StepBuilder, keepId?: unknown) {
  // The rules are asked as if an active plan were being added. A new plan has no id yet, so the
  // text passed for it matches no row.
  const edit = { before: null, change: { ...builder.ofContract, is_active: true } };
  const others = editRulesOf(TABLE).others?.(String(keepId), edit, await momentOf(builder));
  const replaced = new Set<unknown>(others?.map(({ id }) => id));
  const { rows } = await builder.reads.table(TABLE);
  for (const row of rows)
    if (row.is_active && replaced.has(row.id))
      builder.add(TABLE, { is_active: false }, { table: TABLE, row });
}

/**
 * Spread first by its users, so whatever the proposal says wins over these defaults.
 */
export const newNutritionPlan = ({ ofContract, ctx }: StepBuilder) => ({
  ...ofContract,
  created_by: ctx.identity.actorId,
  is_template: false,
  is_active: true,
  rrule_string: '',
  scheduled_times: [],
  specific_dates: [],
  activity_allowance_mode: 'off',
  activity_allowance_percent: 100,
});

/**
 * The order matters: the data is merged and the dates are checked before any step is added, and
 * the siblings are switched off before the plan itself is written.
 */
export async function buildNutritionPlan(
  payload: AiPayloads['nutrition_plan'],
  builder: StepBuilder,
) {
  const { target } = builder;
  // The phase reference is taken out because it is no column; phaseFields resolves it to phase_id.
  const { data, phase_ref: _, ...fields } = payload;
  requireInput(!target || target.table === TABLE, 'Falsches Ernährungsplanziel.');
  // A change may name just one of the two, but a new plan needs both.
  requireInput(target || (fields.name && data), 'Planname und Daten fehlen.');
  // Whether it waits for its first day is no part of the plan, and may have changed by the approval.
  const old = target ? withWaiting(target.row.data, false) : emptyPlan(data ?? {});
  const values: UnknownRecord = {
    ...(!target && newNutritionPlan(builder)),
    ...fields,
    ...(data && { data: await mergePlanData(old, data, builder) }),
    ...(await phaseFields(payload, builder)),
  };
  const { today } = await builder.reads.clientDay();
  // Only a change of the contents is refused on a plan that is over. The new dates count already,
  // so a proposal that also extends end_date goes through.
  if (target && data) refuseOver({ ...target.row, ...values }, today);
  // As the repository will store it: only a plan that is on from today replaces the others.
  const stored = await storedChange(builder, TABLE, values);
  const waits = isWaiting({ ...target?.row, ...stored });
  // For a waiting plan the step says what was proposed, not what the rules make of it for now. In
  // all other cases the value from the rules is written.
  const { is_active } = waits ? values : stored;
  if (stored.is_active) await deactivateNutritionSiblings(builder, target?.row.id);
  // Who calls off one that waits for its first day has to read that it was on.
  const wasOn = (!is_active && isWaiting({ ...target?.row })) || target?.row.is_active;
  // The old data is shown without its waiting mark, so that the mark does not appear as a change
  // of the plan.
  const shown = target && { table: TABLE, row: { ...target.row, is_active: wasOn, data: old } };
  const id = builder.add(TABLE, { ...values, is_active }, shown);
  const plan = { table: TABLE, row: { id } };
  // A plan that was active and now has to wait is off until its first day, which the reader would
  // not expect from a mere change of date.
  if (waits && target?.row.is_active) builder.tell(plan, 'offUntilThen');
  // Has to follow the adding of the steps, since it compares the plans as they are with the plans
  // as they will be.
  const adjusted = await adjustedDays(builder);
  if (adjusted.length > 0) builder.tell(plan, 'adjusted', ...adjusted);
}

/** "500 kcal less" on a coming day is taken off whichever plan the client follows then. */
async function adjustedDays(builder: StepBuilder): Promise<string[]> {
  // Today still counts as coming; only earlier days are skipped.
  const { today } = await builder.clientDay();
  const exceptions = exceptionsByDay(await builder.allRows('day_overrides'), 'nutrition');
  const [now, next] = [await builder.allRows(TABLE), await builder.rowsAfter(TABLE)];
  return [...exceptions].flatMap(([day, { override_date: _, ...row }]) => {
    if (day < today || !jsonRecord(row.payload).adjust) return [];
    const exception = { override_date: day, mode: textOrNull(row.mode), payload: row.payload };
    // The same exception is resolved against both lists. With 500 kcal less, a change from a 2000
    // to a 2500 plan moves the day from 1500 to 2000, and 2000 is reported.
    const [before, after] = [now, next].map(
      (plans) => resolveNutritionDay(plans.map(keyed), day, [exception]).targets?.calories,
    );
    // Without a plan on that day afterwards, 0 kcal is reported.
    return before === after ? [] : `${after ?? 0} kcal (${day})`;
  });
}

async function nutritionCatalog(data: UnknownRecord, ctx: AiClientContext) {
  const ids = nutritionFoodIds(data);
  // Rows that were not asked for are dropped, as they would distort the count below.
  const usable = (await foodsByIds(ids)).filter(
    (row) => ids.includes(key(row)) && isAccessible({ table: 'food_database', row }, ctx),
  );
  const catalogue = new Map(usable.map((row) => [key(row), row]));
  // The ids are unique, so equal counts mean that every food was found and may be used. One
  // missing food refuses the whole plan.
  requireInput(
    catalogue.size === ids.length,
    'Ein verordnetes Lebensmittel ist nicht mehr im freigegebenen Katalog verfügbar.',
  );
  return catalogue;
}

/** Checks every prescribed food against the server's catalogue, the unchanged ones included. */
export async function guardNutrition(builder: StepBuilder): Promise<void> {
  // Steps that leave the data alone are passed over, so renaming a plan does not fail because of a
  // food that has since been withdrawn.
  for (const { table, id, targetId = id, values } of builder.steps) {
    if (table !== TABLE || !values.data) continue;
    const data = jsonRecord(values.data);
    const catalogue = await nutritionCatalog(data, builder.ctx);
    const named = canonicalNutritionFoods(data, catalogue);
    // The step is amended with the names from the catalogue, so a name made up in the proposal is
    // not stored.
    await builder.amend({ table, row: { id: targetId } }, { data: named });
  }
}
