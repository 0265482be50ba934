import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireAi } from '@shared/ai/ai-error';
import type { UnknownRecord } from '@shared/core/guards';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { planToRunAgain, SUCCESSOR_BASE, successorId } from '@shared/supplements/plan-changes';
import { movedDates } from '@shared/training/moved-dates';
import type { AiRecord } from '../reads/read-session';
import { newNutritionPlan } from './nutrition-plans';
import { phaseFields } from './plan-fields';
import type { StepBuilder } from './step-builder';
import { newSupplementPlan } from './supplement-plans';
import { appendEntry, canonicalWorkoutValues } from './workout-entries';
import { DRAFT_PLAN } from './workout-plans';

interface Copy {
  readonly builder: StepBuilder;
  readonly source: UnknownRecord;
  readonly name: string;
  /** Dates and phase. */
  readonly period: UnknownRecord;
}

const pick = (row: UnknownRecord, columns: string): UnknownRecord =>
  Object.fromEntries(
    columns.split(' ').flatMap((column) => (row[column] == null ? [] : [[column, row[column]]])),
  );

async function copyWorkoutPlan({ builder, source, name, period }: Copy): Promise<void> {
  const childrenOf = async (table: string, column: string, id: unknown) =>
    (await builder.allRows('workout_plans', table)).filter((row) => row[column] === id);
  const workout_plan_id = builder.add('workout_plans', {
    ...builder.ofContract,
    ...DRAFT_PLAN,
    ...pick(source, 'description notes template_id'),
    ...period,
    name,
  });
  for (const workout of await childrenOf('workouts', 'workout_plan_id', source.id)) {
    const workout_id = builder.add('workouts', {
      ...builder.ofClient,
      workout_plan_id,
      ...pick(workout, 'name notes rrule scheduled_time day_index order_in_day'),
      specific_dates: movedDates(workout.specific_dates, source, period.start_date),
    });
    for (const entry of await childrenOf('workout_exercises', 'workout_id', workout.id)) {
      const values = pick(
        entry,
        'kind exercise_id equipment_variant_id activity_type notes order_index prescription',
      );
      await appendEntry(
        builder,
        canonicalWorkoutValues({ ...builder.ofClient, workout_id, ...values }),
      );
    }
  }
  for (const rule of await childrenOf('progression_rules', 'workout_plan_id', source.id)) {
    const values = pick(rule, 'name type config is_active exercise_id exercise_name');
    builder.add('progression_rules', { workout_plan_id, ...values });
  }
}

/** Inactive: a copy must not displace the plan that the client follows. */
function copyNutritionPlan({ builder, source, name, period }: Copy): void {
  builder.add('nutrition_plans', {
    ...newNutritionPlan(builder),
    ...pick(source, 'description data rrule_string scheduled_times specific_dates schedule_start'),
    ...pick(source, 'activity_allowance_mode activity_allowance_percent'),
    ...period,
    name,
    is_active: false,
  });
}

async function copySupplementPlan(
  { builder, source, period }: Copy,
  idOf: (id: unknown) => string | undefined = () => undefined,
): Promise<void> {
  const plan_id = builder.add('supplement_plans', {
    id: idOf(source.id),
    ...(idOf(source.id) && SUCCESSOR_BASE),
    ...newSupplementPlan(builder),
    ...pick(source, 'notes source_template_id source_template_name'),
    ...period,
  });
  const items = await builder.allRows('supplements', 'supplement_plan_items');
  for (const item of items.filter((each) => each.plan_id === source.id)) {
    builder.add('supplement_plan_items', {
      id: idOf(item.id),
      ...builder.ofClient,
      plan_id,
      ...pick(item, 'name brand dosage amount unit comment category'),
      ...pick(item, 'rrule_string scheduled_times specific_dates'),
    });
  }
}

/** What a trainer's screen does with a supplement plan that is to run again. */
export async function runSupplementPlanAgain(
  builder: StepBuilder,
  target: AiRecord,
): Promise<void> {
  const { timezone } = resolveClientZone(await builder.reads.timeZone());
  // All plans that an assistant is given belong to the granted contract.
  const calendar = { today: todayInZone(timezone), timezone, terms: new Map() };
  const plans = await builder.allRows('supplements', target.table);
  const { plan, period, isRunning } = planToRunAgain(
    target.row,
    plans,
    builder.ctx.contractId,
    calendar,
  );
  if (period) {
    const copy = {
      builder,
      source: plan,
      name: '',
      period: { ...pick(plan, 'phase_id'), ...period },
    };
    await copySupplementPlan(copy, (id) => successorId(String(id)));
    return;
  }
  requireAi(!isRunning, 'invalid_input', 'Der Plan läuft bereits als neuerer Plan weiter.');
  builder.add(target.table, { status: 'active' }, { ...target, row: plan });
}

const COPIERS = new Map<string, (copy: Copy) => unknown>([
  ['workout_plans', copyWorkoutPlan],
  ['nutrition_plans', copyNutritionPlan],
  ['supplement_plans', (copy) => copySupplementPlan(copy)],
]);

export async function buildPlanCopy(payload: AiPayloads['plan_copy'], builder: StepBuilder) {
  const { table, row: source } = await builder.resolve(payload.source_ref);
  const copy = !builder.isCatalog(payload.source_ref) && COPIERS.get(table);
  requireAi(copy, 'invalid_input', 'Wähle einen Plan des Klienten.');
  const name = payload.name ?? `${source.name} (Kopie)`;
  await copy({ builder, source, name, period: await phaseFields(payload, builder) });
}
