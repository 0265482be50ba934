import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireInput } from '@shared/ai/ai-error';
import { isText, type UnknownRecord } from '@shared/core/guards';
import { addDays, dateOnly } from '@shared/days/civil-day';
import { partsOf } from '@shared/sdk/schema/references';
import { daysMoved, scheduleInCopy } from '@shared/training/moved-schedule';
import { rowVersion } from '../digests';
import type { AiRecord } from '../reads/read-session';
import { newNutritionPlan } from './nutrition-plans';
import { linkOf } from './parent-rows';
import { phaseFields } from './plan-fields';
import { detachProgramPrescription } from './prescription';
import { pick, type StepBuilder } from './step-builder';
import { newSupplementPlan } from './supplement-plans';
import { appendEntry, canonicalWorkoutValues } from './workout-entries';
import { newWorkoutPlan } from './workout-plans';

/** The columns that a copy takes over, as on the screens. */
const COPIED = new Map([
  ['workout_plans', 'description notes template_id'],
  ['workouts', 'name notes rrule scheduled_time specific_dates day_index order_in_day'],
  [
    'workout_exercises',
    'kind exercise_id equipment_variant_id activity_type notes order_index prescription',
  ],
  ['progression_rules', 'name type config is_active exercise_id exercise_name'],
  ['nutrition_plans', 'description data activity_allowance_mode activity_allowance_percent'],
  ['supplement_plans', 'notes'],
  [
    'supplement_plan_items',
    'name brand dosage amount unit comment category rrule_string scheduled_times specific_dates',
  ],
]);

const NEW_PLANS = new Map<string, (builder: StepBuilder) => UnknownRecord>([
  ['workout_plans', newWorkoutPlan],
  // It must not displace the plan that the client follows.
  ['nutrition_plans', (builder) => ({ ...newNutritionPlan(builder), is_active: false })],
  ['supplement_plans', newSupplementPlan],
]);

/** With its parts, whose fixed dates and last days keep their distance to the first day. */
async function copyRow(
  builder: StepBuilder,
  { table, row }: AiRecord,
  own: UnknownRecord,
  schedule: ReturnType<typeof scheduleInCopy>,
): Promise<void> {
  const copied = pick({ ...row, ...schedule(row) }, COPIED.get(table) ?? '');
  const values = { ...own, ...copied };
  const prescription = detachProgramPrescription(copied.prescription);
  const id =
    table === 'workout_exercises'
      ? await appendEntry(builder, canonicalWorkoutValues({ ...values, prescription }))
      : builder.add(table, values);
  for (const part of partsOf(table)) {
    const { column } = linkOf(part);
    for (const each of await builder.allRows(part)) {
      if (each[column] !== row.id) continue;
      // They are copied as the preview shows them, or not at all.
      builder.guard({ table: part, row: each }, { version: rowVersion(each) });
      await copyRow(builder, { table: part, row: each }, { [column]: id }, schedule);
    }
  }
}

export async function buildPlanCopy(payload: AiPayloads['plan_copy'], builder: StepBuilder) {
  const source = await builder.resolve(payload.source_ref);
  const { table, row } = source;
  const newPlan = !builder.isCatalog(payload.source_ref) && NEW_PLANS.get(table);
  requireInput(newPlan, 'Wähle einen Plan des Klienten.');
  const period = await phaseFields(payload, builder);
  const { timeZone: timezone } = await builder.clientDay();
  const calendarOf = () => ({ timezone });
  const days = daysMoved(row, period, calendarOf);
  // A cure of two weeks must not go on for good.
  const lastDay = dateOnly(row.end_date);
  const own = {
    ...newPlan(builder),
    end_date: lastDay && addDays(lastDay, days),
    ...period,
    name: payload.name ?? (isText(row.name) ? `${row.name} (Kopie)` : undefined),
  };
  await copyRow(builder, source, own, scheduleInCopy(row, period, calendarOf));
}
