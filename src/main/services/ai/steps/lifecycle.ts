import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireAi } from '@shared/ai/ai-error';
import type { AiDomain } from '@shared/ai/vocabulary';
import type { UnknownRecord } from '@shared/core/guards';
import type { AiRecord } from '../reads/read-session';
import { replaceNutritionPlans } from './nutrition-plans';
import type { StepBuilder } from './step-builder';

type Transitions = Partial<Record<AiPayloads['plan_lifecycle']['action'], UnknownRecord>>;

/** What is published or archived already stays so since then. */
const transitionsOf = (row: UnknownRecord, now: string): Readonly<Record<string, Transitions>> => ({
  workout_plans: {
    publish: { published_at: row.published_at ?? now },
    unpublish: { published_at: null },
    archive: { archived_at: row.archived_at ?? now },
    restore: { archived_at: null },
  },
  nutrition_plans: {
    activate: { is_active: true },
    deactivate: { is_active: false },
    archive: { is_active: false },
    restore: { is_active: true },
  },
  supplement_plans: {
    activate: { status: 'active' },
    deactivate: { status: 'completed' },
    archive: { status: 'archived' },
    restore: { status: 'active' },
  },
});

export async function buildPlanLifecycle(
  { action }: AiPayloads['plan_lifecycle'],
  builder: StepBuilder,
) {
  const { target } = builder;
  requireAi(target, 'invalid_input', 'Wähle einen Plan des Klienten über target_ref.');
  const values = transitionsOf(target.row, new Date().toISOString())[target.table]?.[action];
  requireAi(values, 'invalid_input', 'Diese Aktion passt nicht zu diesem Datensatz.');
  requireAi(
    !('published_at' in values) || target.row.created_by !== builder.ctx.clientId,
    'invalid_input',
    'Der Klient hat diesen Plan erstellt und sieht ihn immer.',
  );
  if (values.is_active) await replaceNutritionPlans(builder, target.row);
  builder.add(target.table, values, target);
}

type Child = readonly [domain: AiDomain, table: string, column: string];

/** What a trainer prescribes may be deleted, with its parts. What the client recorded may not. */
export const DELETABLE = new Map<string, readonly Child[]>([
  [
    'workout_plans',
    [
      ['workout_plans', 'workouts', 'workout_plan_id'],
      ['workout_plans', 'progression_rules', 'workout_plan_id'],
    ],
  ],
  ['workouts', [['workout_plans', 'workout_exercises', 'workout_id']]],
  ['supplement_plans', [['supplements', 'supplement_plan_items', 'plan_id']]],
  ['client_goals', [['goals', 'goal_milestones', 'goal_id']]],
  ...[
    ...['workout_exercises', 'progression_rules', 'nutrition_plans', 'supplement_plan_items'],
    ...['goal_milestones', 'client_notes', 'habits', 'tasks', 'phases', 'kb_assignments'],
  ].map((table) => [table, []] as const),
]);

/** The record first: what is left of a deleted plan has no past to keep. */
async function removeWithChildren(record: AiRecord, builder: StepBuilder): Promise<void> {
  builder.remove(record);
  for (const [domain, table, column] of DELETABLE.get(record.table) ?? []) {
    const rows = await builder.allRows(domain, table);
    for (const row of rows.filter((each) => each[column] === record.row.id))
      await removeWithChildren({ table, row }, builder);
  }
}

export function buildRecordDelete(_: unknown, builder: StepBuilder): Promise<void> {
  const { target } = builder;
  requireAi(target, 'invalid_input', 'Wähle den Datensatz über target_ref.');
  requireAi(
    DELETABLE.has(target.table) && !target.row.is_system,
    'unsupported',
    'Dieser Datensatz kann nicht über die KI gelöscht werden.',
  );
  return removeWithChildren(target, builder);
}
