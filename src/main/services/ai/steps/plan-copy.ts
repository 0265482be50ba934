import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireAi } from '@shared/ai/ai-error';
import type { AiDomain } from '@shared/ai/vocabulary';
import type { UnknownRecord } from '@shared/core/guards';
import { addDays, dateOnly } from '@shared/days/civil-day';
import { resolveClientZone } from '@shared/days/client-day';
import { daysMoved, movedSchedule } from '@shared/training/moved-schedule';
import { newNutritionPlan } from './nutrition-plans';
import { phaseFields } from './plan-fields';
import { pick, type StepBuilder } from './step-builder';
import { newSupplementPlan } from './supplement-plans';
import { appendEntry, canonicalWorkoutValues } from './workout-entries';
import { DRAFT_PLAN } from './workout-plans';

interface Copy {
  readonly builder: StepBuilder;
  readonly source: UnknownRecord;
  readonly name: string;
  /** Dates and phase. */
  readonly period: UnknownRecord;
  /** How much later it begins. */
  readonly days: number;
}

/** They are copied as the preview shows them, or not at all. */
const partsIn =
  (builder: StepBuilder, domain: AiDomain) =>
  async (table: string, column: string, id: unknown): Promise<UnknownRecord[]> => {
    const parts = (await builder.allRows(domain, table)).filter((row) => row[column] === id);
    for (const row of parts) builder.guard({ table, row }, domain, false);
    return parts;
  };

async function copyWorkoutPlan({ builder, source, name, period, days }: Copy): Promise<void> {
  const childrenOf = partsIn(builder, 'workout_plans');
  const workout_plan_id = builder.add('workout_plans', {
    ...builder.ofContract,
    ...DRAFT_PLAN,
    ...pick(source, 'description notes template_id'),
    ...period,
    name,
  });
  for (const stored of await childrenOf('workouts', 'workout_plan_id', source.id)) {
    const workout: UnknownRecord = { ...stored, ...movedSchedule(stored, days) };
    const workout_id = builder.add('workouts', {
      ...builder.ofClient,
      workout_plan_id,
      ...pick(workout, 'name notes rrule scheduled_time day_index order_in_day'),
      // The server's column refuses null.
      specific_dates: workout.specific_dates ?? [],
    });
    for (const entry of await childrenOf('workout_exercises', 'workout_id', stored.id)) {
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
    ...pick(source, 'description data rrule_string scheduled_times specific_dates'),
    ...pick(source, 'activity_allowance_mode activity_allowance_percent'),
    ...period,
    name,
    is_active: false,
  });
}

async function copySupplementPlan({ builder, source, period, days }: Copy): Promise<void> {
  const plan_id = builder.add('supplement_plans', {
    ...newSupplementPlan(builder),
    ...pick(source, 'notes source_template_id source_template_name'),
    ...period,
  });
  const itemsOf = partsIn(builder, 'supplements');
  for (const item of await itemsOf('supplement_plan_items', 'plan_id', source.id))
    builder.add('supplement_plan_items', {
      ...builder.ofClient,
      plan_id,
      ...pick(
        { ...item, ...movedSchedule(item, days) },
        'name brand dosage amount unit comment category rrule_string scheduled_times specific_dates',
      ),
    });
}

const COPIERS = new Map<string, (copy: Copy) => unknown>([
  ['workout_plans', copyWorkoutPlan],
  ['nutrition_plans', copyNutritionPlan],
  ['supplement_plans', copySupplementPlan],
]);

export async function buildPlanCopy(payload: AiPayloads['plan_copy'], builder: StepBuilder) {
  const { table, row: source } = await builder.resolve(payload.source_ref);
  const copy = !builder.isCatalog(payload.source_ref) && COPIERS.get(table);
  requireAi(copy, 'invalid_input', 'Wähle einen Plan des Klienten.');
  const name = payload.name ?? `${source.name} (Kopie)`;
  const period = await phaseFields(payload, builder);
  const zone = resolveClientZone(await builder.reads.timeZone());
  const copied = { created_at: new Date().toISOString(), ...period };
  const days = daysMoved(source, copied, () => zone);
  // A cure of two weeks must not go on for good.
  const lastDay = dateOnly(source.end_date);
  const end_date = period.end_date ?? (lastDay ? addDays(lastDay, days) : undefined);
  await copy({ builder, source, name, period: { ...period, end_date }, days });
}
