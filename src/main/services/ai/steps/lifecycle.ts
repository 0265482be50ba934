import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireAi, requireInput } from '@shared/ai/ai-error';
import { key } from '../digests';
import { storedChange } from './plan-fields';
import type { StepBuilder } from './step-builder';

/** What is published already stays so since then. */
export function buildPlanLifecycle({ action }: AiPayloads['plan_lifecycle'], builder: StepBuilder) {
  const { target, ctx } = builder;
  requireInput(target?.table === 'workout_plans', 'Wähle einen Trainingsplan des Klienten.');
  requireInput(
    target.row.created_by !== ctx.clientId,
    'Der Klient hat diesen Plan erstellt und sieht ihn immer.',
  );
  const since = target.row.published_at ?? builder.createdAt;
  builder.add(target.table, { published_at: action === 'publish' ? since : null }, target);
}

/** A plan that runs again loses its end, or gets back the agreed one: the trainer is to see that before. */
export async function showNewEnd(builder: StepBuilder): Promise<void> {
  const { target, steps } = builder;
  const change = steps.find(({ targetId }) => target && targetId === key(target.row))?.values;
  if (!target || !change) return;
  const { today } = await builder.clientDay();
  const stored = await storedChange(builder, target.table, change);
  const { end_date = today, archived_at, is_active } = stored;
  if (target.row.archived_at && archived_at === null) await builder.amend(target, { archived_at });
  if (target.table === 'workout_plans' && target.row.is_active === false && is_active)
    await builder.amend(target, { is_active });
  if (end_date === null || String(end_date) > today) await builder.amend(target, { end_date });
}

/** Parts go along. What the client recorded may not go, nor a habit, which keeps its history if archived. */
const DELETABLE: readonly string[] = [
  ...['workout_plans', 'workouts', 'workout_exercises', 'progression_rules', 'nutrition_plans'],
  ...['supplement_plans', 'supplement_plan_items', 'client_goals', 'goal_milestones'],
  ...['client_notes', 'tasks', 'phases', 'kb_assignments'],
];

export async function buildRecordDelete(_: unknown, builder: StepBuilder): Promise<void> {
  const { target } = builder;
  requireInput(target, 'Wähle den Datensatz über target_ref.');
  requireAi(
    DELETABLE.includes(target.table),
    'unsupported',
    'Dieser Datensatz kann nicht über die KI gelöscht werden.',
  );
  await builder.remove(target);
}
