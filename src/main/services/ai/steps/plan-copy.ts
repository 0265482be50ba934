/*
 * Copies one of the client's plans with all its parts and moves its dates to the new period. The
 * plan's row is added first, since the parts need its id, and copyParts then reads and creates
 * them through the builder.
 */
import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireInput } from '@shared/ai/ai-error';
import { isText, type UnknownRecord } from '@shared/core/guards';
import { addDays, dateOnly } from '@shared/days/civil-day';
import { copiedColumns, copyParts } from '@shared/training/copied-plan';
import { daysMoved, scheduleInCopy } from '@shared/training/moved-schedule';
import { newNutritionPlan } from './nutrition-plans';
import { phaseFields } from './plan-fields';
import type { StepBuilder } from './step-builder';
import { newSupplementPlan } from './supplement-plans';
import { appendEntry, canonicalWorkoutValues } from './workout-entries';
import { newWorkoutPlan } from './workout-plans';

/**
 * Also the list of what can be copied: a table that is not in it is refused.
 */
const NEW_PLANS = new Map<string, (builder: StepBuilder) => UnknownRecord>([
  ['workout_plans', newWorkoutPlan],
  // It must not displace the plan that the client follows.
  ['nutrition_plans', (builder) => ({ ...newNutritionPlan(builder), is_active: false })],
  ['supplement_plans', newSupplementPlan],
]);

export async function buildPlanCopy(payload: AiPayloads['plan_copy'], builder: StepBuilder) {
  const { table, row } = await builder.resolve(payload.source_ref);
  // A catalogue entry gives false and an unknown table undefined, so both end in the same refusal.
  const newPlan = !builder.isCatalog(payload.source_ref) && NEW_PLANS.get(table);
  requireInput(newPlan, 'Wähle einen Plan des Klienten.');
  const period = await phaseFields(payload, builder);
  const { timeZone: timezone } = await builder.clientDay();
  const calendarOf = () => ({ timezone });
  const days = daysMoved(row, period, calendarOf);
  // A cure of two weeks must not go on for good.
  const lastDay = dateOnly(row.end_date);
  // The old end moves by as many days as the start, for example from the 14th to the 21st for a
  // week. An end named in the payload comes later and wins.
  const own = {
    ...newPlan(builder),
    end_date: lastDay && addDays(lastDay, days),
    ...period,
    name: payload.name ?? (isText(row.name) ? `${row.name} (Kopie)` : undefined),
  };
  const copyId = builder.add(table, { ...own, ...copiedColumns(table, row) });
  await copyParts(table, row.id, copyId, {
    schedule: scheduleInCopy(row, period, calendarOf),
    read: async (part, column, id) =>
      (await builder.allRows(part)).filter((each) => each[column] === id),
    // Exercises take the same path as newly proposed ones, while other parts are added as they
    // are.
    create: (part, values) =>
      part === 'workout_exercises'
        ? appendEntry(builder, canonicalWorkoutValues(values))
        : builder.add(part, values),
  });
}
