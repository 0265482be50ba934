import { requireAi } from '@shared/ai/ai-error';
import { type AiReadSession, type AiRecord, isInScope, rowsOf } from '../reads/read-session';

function assertContract(record: AiRecord, { context }: AiReadSession): void {
  requireAi(isInScope(record, context), 'scope_denied', 'Falscher Kundenvertrag.');
}

const BELOW_WORKOUT_PLAN = ['workouts', 'workout_exercises', 'progression_rules'];

/** A row must belong to the granted contract, and so must the plan that it is part of. */
export async function assertPlanContract(record: AiRecord, reads: AiReadSession): Promise<void> {
  assertContract(record, reads);
  const { table, row } = record;
  const isItem = table === 'supplement_plan_items';
  if (!isItem && !BELOW_WORKOUT_PLAN.includes(table)) return;

  const dataset = await reads.dataset(isItem ? 'supplements' : 'workout_plans');
  const child =
    table === 'workout_exercises'
      ? rowsOf(dataset, 'workouts').find(({ id }) => id === row.workout_id)
      : row;
  const plans = isItem ? 'supplement_plans' : 'workout_plans';
  const planId = isItem ? row.plan_id : child?.workout_plan_id;
  const plan = rowsOf(dataset, plans).find(({ id }) => id === planId);
  requireAi(plan, 'scope_denied', 'Die Elternbindung ist nicht mehr zugänglich.');
  assertContract({ table: plans, row: plan }, reads);
}
