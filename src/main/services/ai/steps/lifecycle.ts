import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireAi, requireInput } from '@shared/ai/ai-error';
import type { UnknownRecord } from '@shared/core/guards';
import { dateOnly, earlierDay } from '@shared/days/civil-day';
import { key } from '../digests';
import { storedChange, validatePlanDates } from './plan-fields';
import type { StepBuilder } from './step-builder';

/** As on the screen, where only its days tell whether a plan runs. What is published stays so since then. */
const transitionsOf = (
  { published_at = null, end_date, archived_at }: UnknownRecord,
  today: string,
): Readonly<Record<AiPayloads['plan_lifecycle']['action'], UnknownRecord>> => ({
  publish: { published_at: published_at ?? new Date().toISOString() },
  unpublish: { published_at: null },
  archive: { end_date: earlierDay(dateOnly(end_date) ?? today, dateOnly(archived_at) ?? today) },
  restore: { end_date: (dateOnly(end_date) ?? '') > today ? end_date : null },
});

export async function buildPlanLifecycle(
  { action }: AiPayloads['plan_lifecycle'],
  builder: StepBuilder,
) {
  const { target } = builder;
  requireInput(
    target?.table === 'workout_plans',
    'Wähle einen Trainingsplan. Ein Ernährungsplan hat is_active, ein Supplementplan status.',
  );
  const { today } = await builder.clientDay();
  const values = transitionsOf(target.row, today)[action];
  requireInput(
    !('published_at' in values) || target.row.created_by !== builder.ctx.clientId,
    'Der Klient hat diesen Plan erstellt und sieht ihn immer.',
  );
  validatePlanDates({ start_date: target.row.start_date, ...values });
  builder.add(target.table, values, target);
}

/** A plan that runs again loses its end, or gets back the agreed one: the trainer is to see that before. */
export async function showNewEnd(builder: StepBuilder): Promise<void> {
  const { target, steps } = builder;
  const change = steps.find(({ targetId }) => target && targetId === key(target.row))?.values;
  if (!target || !change) return;
  const { today } = await builder.clientDay();
  const { end_date = today, archived_at } = await storedChange(builder, target.table, change);
  if (target.row.archived_at && archived_at === null) builder.amend(target, { archived_at });
  if (end_date === null || String(end_date) > today) builder.amend(target, { end_date });
}

/** What a trainer prescribes may be deleted, and takes its parts along. What the client recorded may not. */
const DELETABLE: readonly string[] = [
  ...['workout_plans', 'workouts', 'workout_exercises', 'progression_rules', 'nutrition_plans'],
  ...['supplement_plans', 'supplement_plan_items', 'client_goals', 'goal_milestones'],
  ...['client_notes', 'habits', 'tasks', 'phases', 'kb_assignments'],
];

export async function buildRecordDelete(_: unknown, builder: StepBuilder): Promise<void> {
  const { target } = builder;
  requireInput(target, 'Wähle den Datensatz über target_ref.');
  requireAi(
    DELETABLE.includes(target.table) && !target.row.is_system,
    'unsupported',
    'Dieser Datensatz kann nicht über die KI gelöscht werden.',
  );
  await builder.remove(target);
}
