/** Turns a template, or another plan, into the rows of a client's plan. */
import { textOrNull } from '@shared/core/guards';
import { slices } from '@shared/core/slices';
import { WIRE_RAW } from '@shared/core/wire-raw';
import type { EntityRows } from '@shared/sdk/table-row';
import { scheduleInCopy } from '@shared/training/moved-schedule';
import { planAnchorDay } from '@shared/training/planned-days';
import { outsideProgram } from '@shared/training/prescription';
import { parseTemplateData, parseTemplateProgressionRules } from '@shared/training/template-data';
import { childrenOf } from '@/features/plans/lib/children-of';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { clientDay } from '@/hooks/use-client-day';
import { i18n } from '@/i18n';
import { dlog } from '@/lib/data-logger';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { friendlyError } from '@/lib/friendly-error';
import { type EntityUpdates, ipc, unwrap } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereIn } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { holdingRefreshes } from '@/lib/query/refresh-batch';
import { refreshReads } from '@/lib/query/refresh-reads';
import type { QueryClient } from '@/lib/query/view-query';
import { refuseEnded } from '@/lib/rrule/ended-rule';
import { useAuthStore } from '@/stores/auth-store';
import { buildExpandedPlanDayPayload, buildExpandedPlanEntryPayload, planDays } from './plan-rows';
import { buildRulePayloadFromTemplateRule } from './progression-rules';

const PLAN_ENTITIES = ['workoutPlans', 'workouts', 'workoutExercises', 'progressionRules'] as const;
type PlanEntity = (typeof PLAN_ENTITIES)[number];

const PLAN_READS = PLAN_ENTITIES.map(queryKeys.entity.all);

/** Saves round trips, yet is too few to keep the main process busy for long. */
const ROWS_AT_ONCE = 6;

/** Remembers the rows that it creates, so that a failed copy can be rolled back whole. */
class RowJournal {
  readonly #rows: { readonly entity: PlanEntity; readonly id: string }[] = [];
  readonly #scope = currentActorScope();

  async create<E extends PlanEntity>(
    entity: E,
    fields: EntityUpdates<EntityRows[E]>,
  ): Promise<EntityRows[E]> {
    if (currentActorScope() !== this.#scope) throw new Error('ACTOR_SCOPE_CHANGED');
    const row = unwrap(await ipc.entity(entity).create(fields));
    this.#rows.push({ entity, id: row.id });
    return row;
  }

  async createAll<E extends PlanEntity>(
    entity: E,
    rows: readonly EntityUpdates<EntityRows[E]>[],
  ): Promise<void> {
    for (const some of slices(rows, ROWS_AT_ONCE)) {
      const writes = some.map((row) => this.create(entity, row));
      // A failure is thrown only once all have ended, or the rollback would miss the late ones.
      await Promise.allSettled(writes);
      await Promise.all(writes);
    }
  }

  /** Children first. After a failure the plan stays, so that what is left can be found. */
  async rollBack(): Promise<boolean> {
    try {
      for (const { entity, id } of this.#rows.toReversed()) {
        if (!unwrap(await ipc.entity(entity).delete(id))) return false;
      }
      return true;
    } catch (error) {
      dlog.error('[WorkoutPlan]', 'rollback failed', error);
      return false;
    }
  }
}

async function readSource(sourceId: string) {
  await flushPendingEditorWrite(sourceId);
  const template = unwrap(await ipc.entity('workoutTemplates').get(sourceId));
  if (template)
    return {
      plan: null,
      days: parseTemplateData(template.data),
      rules: parseTemplateProgressionRules(template.data),
    };

  const ofPlan = childrenOf('workout_plan_id', sourceId);
  const days = await fetchAllEntityRows('workouts', ofPlan);
  const ofDays = {
    filters: [
      whereIn(
        'workout_id',
        days.map(({ id }) => id),
      ),
    ],
    orderBy: 'id',
  };
  const entries = days.length > 0 ? await fetchAllEntityRows('workoutExercises', ofDays) : [];
  const progression_rules = await fetchAllEntityRows('progressionRules', ofPlan);
  return {
    plan: unwrap(await ipc.entity('workoutPlans').get(sourceId)),
    days: planDays(days, entries),
    rules: parseTemplateProgressionRules({ progression_rules }),
  };
}

/** False for a template without days, from which there is nothing to assign. */
async function deepCopy(sourceId: string, copy: EntityRows['workoutPlans'], journal: RowJournal) {
  const { userId } = useAuthStore.getState();
  const { plan, days, rules } = await readSource(sourceId);
  const { today, timezone } = clientDay(copy.user_id);
  const start = planAnchorDay(copy, timezone) ?? today;
  if (!plan) for (const { name, rrule: rule } of days) refuseEnded({ name, rule }, start);
  const schedule = scheduleInCopy(plan, copy, clientDay);
  for (const day of days) {
    const added = { ...day, created_at: textOrNull(day[WIRE_RAW]?.created_at) };
    const row = buildExpandedPlanDayPayload({ ...day, ...schedule(added) }, copy.id);
    const { id: dayId } = await journal.create('workouts', row);
    await journal.createAll(
      'workoutExercises',
      day.exercises.map((entry, place) =>
        buildExpandedPlanEntryPayload(
          {
            ...entry,
            // Two who extend a template at once give one number twice.
            order_index: plan ? entry.order_index : place,
            // What is trained by a copy says nothing about the program, often another client's.
            prescription: outsideProgram(entry.prescription),
          },
          dayId,
        ),
      ),
    );
  }
  for (const rule of rules) {
    await journal.create(
      'progressionRules',
      buildRulePayloadFromTemplateRule(rule, copy.id, userId),
    );
  }
  return plan !== null || days.length > 0;
}

/** The plan's id, or a message that says why there is no plan. */
export type PlanCreation = { readonly planId: string } | { readonly error: string };

/**
 * Creates a plan and copies a template's or plan's days, entries and rules into it; without a
 * source it stays blank. Rejects only when the plan's own row can't be created.
 */
export const createWithDeepCopy = (
  ...args: Parameters<typeof createAndFill>
): Promise<PlanCreation> => finishBeforeClosing(createAndFill(...args));

async function createAndFill(
  cache: QueryClient,
  plan: EntityUpdates<EntityRows['workoutPlans']>,
  sourceId: string | null,
): Promise<PlanCreation> {
  const journal = new RowJournal();
  const copy = await journal.create('workoutPlans', plan);
  const planId = copy.id;
  try {
    if (!sourceId || (await holdingRefreshes(deepCopy(sourceId, copy, journal)))) return { planId };
    const isRemoved = await journal.rollBack();
    return {
      error: i18n.t(
        isRemoved ? 'workouts.plans.templateEmptyRemoved' : 'workouts.plans.templateEmpty',
      ),
    };
  } catch (error) {
    dlog.error('[WorkoutPlan]', 'copy failed', error);
    const isRemoved = await journal.rollBack();
    const key = isRemoved ? 'workouts.plans.copyFailedRemoved' : 'workouts.plans.copyFailedMissing';
    return { error: i18n.t(key, { reason: friendlyError(error) }) };
  } finally {
    await refreshReads(cache, PLAN_READS);
  }
}
